/*
 * Chooses a route's next leg from how many receivers share the side: the first direction tried is
 * straight ahead for one and a diagonal for more, turned towards the side of the field the runner
 * is on.
 */
#include "sim/positions/route_choice.h"

#include "sim/positions/waypoints.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

using enum FieldDirection;

std::optional<WaypointCoverage> ChooseAllPurposeLeg(Frame& f, const ZarnUnit& unit, int receiversInSideCount) {
  if (receiversInSideCount == 1) {
    auto ahead = CheckCoverageInDirections(f, unit, StraightAhead, {AheadCenter, AheadOutside});
    // Only a way with no opponent near is taken at once. A score of 1 already leads to the wider
    // search, which adds Outside and Center and settles for the least covered.
    if (ahead && ahead->coverageScore == 0) return ahead;
    return GetWaypointWithLowestCoverage(f, unit, {AheadCenter, AheadOutside, StraightAhead, Outside, Center});
  }
  const bool outside = unit.IsUnitOutsideHorizontally(f);
  const FieldDirection diagonal = outside ? AheadOutside : AheadCenter, across = outside ? Outside : Center;
  if (receiversInSideCount == 2) {
    return CheckCoverageInDirections(f, unit, diagonal, {StraightAhead, diagonal, across});
  }
  // Reached by every other count, 0 as well as 3; straight ahead is no longer among the choices.
  return GetWaypointWithLowestCoverage(f, unit, {diagonal, across});
}

std::optional<WaypointCoverage> ChooseDeepLeg(Frame& f, const ZarnUnit& unit, int receiversInSideCount) {
  if (receiversInSideCount == 1) {
    return CheckCoverageInDirections(f, unit, StraightAhead, {StraightAhead, AheadCenter, AheadOutside});
  }
  const FieldDirection diagonal = unit.IsUnitOutsideHorizontally(f) ? AheadOutside : AheadCenter;
  if (receiversInSideCount == 2) return CheckCoverageInDirections(f, unit, diagonal, {StraightAhead, diagonal});
  // One direction and no alternatives: on a crowded side he takes the diagonal however well it is
  // covered.
  return GetWaypointCoverageForDirection(f, unit, false, diagonal);
}

}  // namespace Kalvon::ZarnVorda
