/*
 * Ties each of the two behaviours to its state type through BehaviourOf, which casts the state
 * entity and calls the overrides declared here.
 */
#pragma once
// Standing, and walking to a point.

#include "sim/behaviours/behaviour.h"

namespace Kalvon::ZarnVorda {

class IdleBehaviour : public BehaviourOf<IdleBehaviour, IdleState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, IdleState& state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, IdleState& state) const override;
};

class MoveToPositionBehaviour : public BehaviourOf<MoveToPositionBehaviour, MoveToPositionState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, MoveToPositionState& state) const override;
  // The state may be null here, when its entity is gone before the behaviour stops.
  void OnStop(Frame& f, ZarnUnit& unit, MoveToPositionState* state) const override;
  void OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, MoveToPositionState& state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, MoveToPositionState& state) const override;
};

}  // namespace Kalvon::ZarnVorda
