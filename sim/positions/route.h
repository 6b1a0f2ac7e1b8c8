#pragma once
// What a pass route is made of: legs in one of eight directions, and how far a runner has come.

#include <cstdint>

#include "platform/simulation/vectors.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

// Seen by the runner: "center" leads to the middle of the field, "outside" to the nearer sideline.
enum class FieldDirection : std::int32_t {
  StraightAhead,
  AheadCenter,
  Center,
  BackCenter,
  Back,
  BackOutside,
  Outside,
  AheadOutside
};
inline constexpr int FieldDirectionCount = 8;

struct WaypointState {
  FieldDirection currentDirection;  // survives from play to play
  FPVector2 currentWaypoint;
  bool hasWaypoint;                      // false until the play's first waypoint is taken
  std::int32_t currentPositionWaypoint;  // next entry of the match type's prescribed directions

  using Fields = FieldList<&WaypointState::currentDirection, &WaypointState::currentWaypoint,
                           &WaypointState::hasWaypoint, &WaypointState::currentPositionWaypoint>;
};

// A waypoint that a runner could take next.
struct WaypointCoverage {
  static constexpr std::int32_t Unusable = 100;  // score of a waypoint outside the field

  FPVector2 waypoint;
  FieldDirection direction;
  std::int32_t coverageScore;  // opponents near it that could intercept
};

}  // namespace Kalvon::ZarnVorda
