/*
 * Declares the behaviours of a tackle from the chase to the ground. In the action phase the unit
 * moves or its timers run, while the decision phase, where there is one, only picks a direction.
 * The classes keep no fields, so targets, timers and flags live in the state object that is passed
 * in.
 */
#pragma once
// Tacklers, and whom they have brought down.

#include "sim/behaviours/behaviour.h"

namespace Kalvon::ZarnVorda {

// Picks its target again whenever the game's current state changes, so it follows the ball from
// one unit to another.
class TackleUnitBehaviour : public BehaviourOf<TackleUnitBehaviour, TackleUnitState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, TackleUnitState& state) const override;
  void OnStop(Frame& f, ZarnUnit& unit, TackleUnitState* state) const override;
  void OnGameDataCurrentStateChange(Frame& f, ZarnUnit& unit, TackleUnitState& state) const override;
  void OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, TackleUnitState& state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, TackleUnitState& state) const override;
};

// Leaves its lock in two ways: when the timer after the dive runs out, or when the game phase
// changes to something other than the resolution of the play.
class TackleFailedBehaviour : public LockBehaviourOf<TackleFailedBehaviour, TackleFailedState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, TackleFailedState& state) const override;
  void OnGameDataCurrentStateChange(Frame& f, ZarnUnit& unit, TackleFailedState& state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, TackleFailedState& state) const override;
};

// Holds on to the runner.
class RunStrugglingBehaviour : public LockBehaviourOf<RunStrugglingBehaviour, RunStruggleState> {
 protected:
  void OnStop(Frame& f, ZarnUnit& unit, RunStruggleState* state) const override;
  void OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, RunStruggleState& state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, RunStruggleState& state) const override;
};

// Lies on the ground; so does the tackler.
class TackledBehaviour : public BehaviourOf<TackledBehaviour, TackledState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, TackledState& state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, TackledState& state) const override;
};

}  // namespace Kalvon::ZarnVorda
