/*
 * Runs the ball carrier through a decision phase and an action phase, and takes him over with a
 * lock while he jukes or dives for the end zone. The tackling system puts him into the juke after
 * a dodge, and its steps for the runner pause as long as he holds a lock.
 */
#pragma once
// The ball runner.

#include "sim/behaviours/behaviour.h"

namespace Kalvon::ZarnVorda {

class BallRunnerBehaviour : public BehaviourOf<BallRunnerBehaviour, BallRunnerState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, BallRunnerState& state) const override;
  // The state is a pointer here, so allow for null before reading it.
  void OnStop(Frame& f, ZarnUnit& unit, BallRunnerState* state) const override;
  void OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, BallRunnerState& state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, BallRunnerState& state) const override;
};

// Evades a tackler.
class JukeBehaviour : public LockBehaviourOf<JukeBehaviour, JukeState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, JukeState& state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, JukeState& state) const override;
};

// Dives for the end zone.
class AnticipatedTouchdownBehaviour : public LockBehaviourOf<AnticipatedTouchdownBehaviour, AnticipatedTouchdownState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, AnticipatedTouchdownState& state) const override;
  void OnStop(Frame& f, ZarnUnit& unit, AnticipatedTouchdownState* state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, AnticipatedTouchdownState& state) const override;
};

}  // namespace Kalvon::ZarnVorda
