/*
 * Scores the possible ends of a route's next leg by the defenders around them. A direction becomes
 * a point, the point gets a coverage score, and the choosing functions compare those scores, where
 * lower is better. Both choosers measure with the length of a later leg, so they do not suit a
 * route's first one.
 */
#include "sim/positions/waypoints.h"

#include "sim/positions/position.h"
#include "sim/positions/position_moves.h"
#include "sim/positions/receiver_data.h"
#include "sim/rules/constants_data.h"
#include "sim/rules/list_of_units.h"
#include "sim/schema/frame.h"
#include "sim/units/play_field.h"

namespace Kalvon::ZarnVorda {

FPVector2 GetWaypointForDirection(Frame& f, const ZarnUnit& unit, bool firstWaypoint, FieldDirection direction) {
  const ReceiverArchetypeData& data = unit.GetReceiverArchetypeData(f);
  const FP length = f.YardsToFieldUnits(firstWaypoint ? data.firstWaypointYards : data.waypointYards);
  return unit.GetXZPosition() + GetDirection(f, direction, unit) * length;
}

std::int32_t GetWaypointCoverage(Frame& f, const ZarnUnit& unit, FPVector2 waypoint) {
  if (f.Globals().playField->IsOutOfBounds(f, waypoint)) return WaypointCoverage::Unusable;

  const EntityRefOf<Team> opponents = f.GetGameData().GetOpponentTeam(unit.team);
  const FP radius = f.Globals().constants->waypointCheckRadius;
  std::int32_t count = 0;
  for (const ZarnUnit& other : f.All<ZarnUnit>()) {
    // The radius is measured from where opponents stand now, not from where they are heading.
    if (other.team != opponents || !IsWithin(waypoint, other.GetXZPosition(), radius) || other.IsImmobilized()) {
      continue;
    }
    const Position* position = other.positionController.position.Get();
    // Each such defender adds one, however close he is to the point.
    if (position && position->CanInterceptAPass(f)) ++count;
  }
  return count;
}

WaypointCoverage GetWaypointCoverageForDirection(Frame& f, const ZarnUnit& unit, bool firstWaypoint,
                                                 FieldDirection direction) {
  const FPVector2 waypoint = GetWaypointForDirection(f, unit, firstWaypoint, direction);
  return {waypoint, direction, GetWaypointCoverage(f, unit, waypoint)};
}

// Keeps all directions that share the lowest score so far. Scores 2, 1, 1, 3 drop the first at the
// second and leave two to draw from. A direction listed twice would be twice as likely in that
// draw. An empty "without" equals no direction and so excludes none.
std::optional<WaypointCoverage> GetWaypointWithLowestCoverage(Frame& f, const ZarnUnit& unit,
                                                              std::initializer_list<FieldDirection> directions,
                                                              std::optional<FieldDirection> without) {
  FixedList<WaypointCoverage, FieldDirectionCount> lowest;
  for (FieldDirection direction : directions) {
    if (direction == without) continue;
    const WaypointCoverage candidate = GetWaypointCoverageForDirection(f, unit, false, direction);
    if (!lowest.IsEmpty() && candidate.coverageScore > lowest[0].coverageScore) continue;
    if (!lowest.IsEmpty() && candidate.coverageScore < lowest[0].coverageScore) lowest.Clear();
    lowest.Add(candidate);
  }
  if (lowest.IsEmpty()) return {};
  // A random number is drawn only for a real tie. Drawing for a single candidate, too, would shift
  // the results of later draws from the same generator.
  return lowest[lowest.Count() == 1 ? 0 : f.RNG().NextInt(0, lowest.Count())];
}

std::optional<WaypointCoverage> CheckCoverageInDirections(Frame& f, const ZarnUnit& unit, FieldDirection mainDirection,
                                                          std::initializer_list<FieldDirection> fallbackDirections) {
  // The main direction does not compete with the fallbacks: with a score of 1 it loses even to a
  // best fallback of 2. List it among them if it should stay in the running. Without fallbacks a
  // covered main direction gives none.
  const WaypointCoverage main = GetWaypointCoverageForDirection(f, unit, false, mainDirection);
  return main.coverageScore == 0 ? main : GetWaypointWithLowestCoverage(f, unit, fallbackDirections);
}

bool IsCloseToDeceiveInterceptor(Frame& f, const ZarnUnit& unit, const ZarnUnit& opponent) {
  return unit.DistanceFromUnit(opponent) <= f.YardsToFieldUnits(f.Globals().constants->routeDeceptionYardsDistance);
}

}  // namespace Kalvon::ZarnVorda
