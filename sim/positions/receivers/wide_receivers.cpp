/*
 * Takes wide receivers through the phases of a play: the route is reset before the snap, run while
 * the play is picked and while the ball flies, and dropped for blocking once the play resolves.
 * The archetypes supply only the choice of the next leg, two of them through the choosers that
 * running backs use as well.
 */
#include "sim/positions/receivers/wide_receivers.h"

#include "sim/positions/route_choice.h"
#include "sim/positions/waypoints.h"

namespace Kalvon::ZarnVorda {

using enum FieldDirection;

void WideReceiver::OnPreSnapPhase(Frame& f, ZarnUnit& unit) const {
  // Without this reset the receiver would start the new play with the last one's waypoint.
  if (WRState* state = StateOf(f, unit)) ResetRoute(*state);
  SetDefaultPreSnapBehaviour(f, unit);
}

void WideReceiver::OnPickAPlayPhase(Frame& f, ZarnUnit& unit) const {
  if (WRState* state = StateOf(f, unit)) MoveToWaypoint(f, unit, state->waypointState);
}

// The throw changes nothing for him: he carries on from the same waypoint state.
void WideReceiver::OnBallFlyingPhase(Frame& f, ZarnUnit& unit) const { OnPickAPlayPhase(f, unit); }

void WideReceiver::OnPlayResolutionPhase(Frame& f, ZarnUnit& unit) const {
  unit.ChangeBehaviour(f, BlockUnitBehaviour::Class);
}

std::optional<WaypointCoverage> WideReceiverAllPurpose::GetWaypointLowestCoverage(Frame& f, ZarnUnit& unit,
                                                                                  int receiversInSideCount,
                                                                                  FieldDirection) const {
  return ChooseAllPurposeLeg(f, unit, receiversInSideCount);
}

std::optional<WaypointCoverage> WideReceiverDeepReceiver::GetWaypointLowestCoverage(Frame& f, ZarnUnit& unit,
                                                                                    int receiversInSideCount,
                                                                                    FieldDirection) const {
  return ChooseDeepLeg(f, unit, receiversInSideCount);
}

std::optional<WaypointCoverage> WideReceiverPossessionReceiver::GetWaypointLowestCoverage(
    Frame& f, ZarnUnit& unit, int, FieldDirection currentDirection) const {
  // Unmarked, he may go on in his current direction, so it is not handed to the search; the marked
  // cases below pass it along.
  if (!unit.IsMarked()) {
    return GetWaypointWithLowestCoverage(f, unit, {StraightAhead, AheadCenter, AheadOutside, Center, Outside});
  }
  if (!unit.IsUnitOutsideHorizontally(f)) {
    return GetWaypointWithLowestCoverage(f, unit, {StraightAhead, AheadCenter, AheadOutside}, currentDirection);
  }
  // A probe for the sideline. The search returns the lowest score, so if even that is Unusable,
  // which is 100, no outside way it considered stays in the field, and he turns back. Otherwise
  // the probe's result is dropped and the last search runs with StraightAhead added.
  auto outside = GetWaypointWithLowestCoverage(f, unit, {Outside, AheadOutside}, currentDirection);
  if (outside && outside->coverageScore == WaypointCoverage::Unusable) {
    return GetWaypointWithLowestCoverage(f, unit, {Back, BackCenter, BackOutside});
  }
  return GetWaypointWithLowestCoverage(f, unit, {Outside, AheadOutside, StraightAhead}, currentDirection);
}

}  // namespace Kalvon::ZarnVorda
