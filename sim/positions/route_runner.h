/*
 * Keeps the route of a receiver or running back in its state and answers questions about it,
 * coping with units that have no such state.
 */
#pragma once
// What receivers and running backs share: their State keeps a route.

#include "sim/positions/base_position.h"

namespace Kalvon::ZarnVorda {

// The using declaration below is needed because the base depends on the template parameters, so a
// bare StateOf would not be found there.
template <class Self, class State>
class RouteRunnerOf : public FamilyOf<Self, ZarnBasePosition, State> {
 public:
  using FamilyOf<Self, ZarnBasePosition, State>::StateOf;

  bool CanDeceiveAsBallRunner(Frame&) const override { return true; }

  std::optional<FPVector2> GetCurrentWaypoint(Frame& f, const ZarnUnit& unit) const override {
    const State* state = StateOf(f, unit);
    return state && state->waypointState.hasWaypoint ? std::optional(state->waypointState.currentWaypoint)
                                                     : std::nullopt;
  }
  // Not a plain getter: each call uses up an entry, giving 0, then 1, then 2. It gives -1 without
  // a state.
  std::int32_t GetCurrentPositionWaypoint(Frame& f, ZarnUnit& unit) const override {
    State* state = StateOf(f, unit);
    return state ? state->waypointState.currentPositionWaypoint++ : -1;
  }

 protected:
  // Clearing the flag is enough to hide the old waypoint from GetCurrentWaypoint. The current
  // direction is left alone.
  static void ResetRoute(State& state) {
    state.waypointState.hasWaypoint = false;
    state.waypointState.currentPositionWaypoint = 0;
  }
};

}  // namespace Kalvon::ZarnVorda
