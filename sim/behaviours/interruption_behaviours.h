/*
 * Declares three behaviours that lock a unit for a time and one that places a deep defender. The
 * methods are const and get the data of the unit they work on as a state argument; the classes
 * declare no fields, so whatever must last from one tick to the next belongs in that state or in
 * the unit.
 */
#pragma once
// What keeps a unit from playing on for a moment, and the deep safety's way back.

#include "sim/behaviours/behaviour.h"

namespace Kalvon::ZarnVorda {

class StunBehaviour : public LockBehaviourOf<StunBehaviour, StunState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, StunState& state) const override;
  void OnStop(Frame& f, ZarnUnit& unit, StunState* state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, StunState& state) const override;
};

// Runs the wrong way.
class DeceivedBehaviour : public LockBehaviourOf<DeceivedBehaviour, DeceivedState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, DeceivedState& state) const override;
  void OnStop(Frame& f, ZarnUnit& unit, DeceivedState* state) const override;
  void OnGameDataCurrentStateChange(Frame& f, ZarnUnit& unit, DeceivedState& state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, DeceivedState& state) const override;
};

// The delay has to be in the state before OnStart, which copies it into the countdown.
class ReactionDelayBehaviour : public LockBehaviourOf<ReactionDelayBehaviour, ReactionDelayState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, ReactionDelayState& state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, ReactionDelayState& state) const override;
};

// Not a lock: the action phase follows whatever target the last decision phase stored.
class PreventBehaviour : public BehaviourOf<PreventBehaviour, PreventState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, PreventState& state) const override;
  void OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, PreventState& state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, PreventState& state) const override;
};

}  // namespace Kalvon::ZarnVorda
