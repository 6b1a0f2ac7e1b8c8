/*
 * Declares the two ways of defending against receivers: following one man, or guarding an area and
 * picking up a man only while he is alone in it. Both decide on a point first and move to it in
 * the action phase.
 */
#pragma once
// Defenders who cover a man or a zone.

#include "sim/behaviours/behaviour.h"

namespace Kalvon::ZarnVorda {

class CoverManBehaviour : public BehaviourOf<CoverManBehaviour, CoverManState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, CoverManState& state) const override;
  // The state is a pointer and is checked before use, so the cleanup of the unit also works
  // without one.
  void OnStop(Frame& f, ZarnUnit& unit, CoverManState* state) const override;
  void OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, CoverManState& state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, CoverManState& state) const override;
};

class CoverZoneBehaviour : public BehaviourOf<CoverZoneBehaviour, CoverZoneState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, CoverZoneState& state) const override;
  void OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, CoverZoneState& state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, CoverZoneState& state) const override;
};

}  // namespace Kalvon::ZarnVorda
