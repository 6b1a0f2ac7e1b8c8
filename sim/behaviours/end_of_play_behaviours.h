#pragma once
// What units do when the play or the match is over.

#include "sim/behaviours/behaviour.h"

namespace Kalvon::ZarnVorda {

// Out of stamina: fades out and leaves the field.
class DeadBehaviour : public BehaviourOf<DeadBehaviour, DeadState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, DeadState& state) const override;
  void OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, DeadState& state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, DeadState& state) const override;
};

class DefeatBehaviour : public BehaviourOf<DefeatBehaviour, DefeatState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, DefeatState& state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, DefeatState& state) const override;
};

class CelebrateBehaviour : public BehaviourOf<CelebrateBehaviour, CelebrateState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, CelebrateState& state) const override;
  void OnStop(Frame& f, ZarnUnit& unit, CelebrateState* state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, CelebrateState& state) const override;
};

}  // namespace Kalvon::ZarnVorda
