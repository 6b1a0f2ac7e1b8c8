/*
 * Steers running backs by where they stand relative to the ball carrier. InitUnit fixes that
 * placement before the snap; during the play it sends each back to OnFront or OnBackfield, which
 * the archetypes fill in differently. A back in the backfield may stay near the carrier, block, or
 * walk to a wide receiver's place and run a route from there. Once the play resolves, they all
 * block.
 */
#include "sim/positions/running_backs/running_backs.h"

#include "sim/positions/position_moves.h"
#include "sim/positions/receiver_data.h"
#include "sim/positions/route_choice.h"
#include "sim/rules/field_areas.h"

namespace Kalvon::ZarnVorda {

namespace {

// True only for the very back whom the coach's run play names; a run called for another back does
// not hold this one up.
bool WaitToHandoff(Frame& f, const ZarnUnit& unit) {
  const Coach* coach = unit.GetCoach(f);
  return coach && coach->playType == PlayType::Run && coach->playTargetUnit == unit.Ref();
}

bool IsOpponentCloseToCarrier(Frame& f, const ZarnUnit& unit) {
  const ZarnUnit* carrier = f.GetGameData().GetBallCarrier(f);
  if (!carrier) return false;
  const EntityRefOf<Team> opponents = f.GetGameData().GetOpponentTeam(unit.team);
  // The limit comes from this back's archetype, but it is measured around the carrier, not around
  // the back.
  const FP distance = unit.GetReceiverArchetypeData(f).maxDistanceChangeBlocker;
  for (const ZarnUnit& other : f.All<ZarnUnit>()) {
    if (other.team == opponents && IsWithin(carrier->GetXZPosition(), other.GetXZPosition(), distance)) return true;
  }
  return false;
}

}  // namespace

void RunningBack::OnInit(Frame& f, ZarnUnit& unit) const {
  RouteRunnerOf::OnInit(f, unit);
  if (RBState* state = StateOf(f, unit)) InitUnit(f, unit, *state);
}

void RunningBack::OnPreSnapPhase(Frame& f, ZarnUnit& unit) const {
  if (RBState* state = StateOf(f, unit)) InitUnit(f, unit, *state);
  SetDefaultPreSnapBehaviour(f, unit);
}

void RunningBack::OnPickAPlayPhase(Frame& f, ZarnUnit& unit) const {
  RBState* state = StateOf(f, unit);
  if (!state) return;
  // Placement is tested before the hand-off, so a back in front plays OnFront even when the run is
  // meant for him.
  if (state->frontPlacement) return OnFront(f, unit, *state);
  // A back who is waiting for the ball gets no new order here and keeps the behaviour he has.
  if (!WaitToHandoff(f, unit)) OnBackfield(f, unit, *state);
}

void RunningBack::OnBallFlyingPhase(Frame& f, ZarnUnit& unit) const {
  RBState* state = StateOf(f, unit);
  // Only a back in front goes on with his own play here; one in the backfield, or without a state,
  // turns to blocking.
  if (state && state->frontPlacement) return OnFront(f, unit, *state);
  unit.ChangeBehaviour(f, BlockUnitBehaviour::Class);
}

void RunningBack::OnPlayResolutionPhase(Frame& f, ZarnUnit& unit) const {
  unit.ChangeBehaviour(f, BlockUnitBehaviour::Class);
}

void RunningBack::InitUnit(Frame& f, ZarnUnit& unit, RBState& state) const {
  ResetRoute(state);
  const ZarnUnit* carrier = f.GetGameData().GetBallCarrier(f);
  // Without a carrier the back counts as being in the backfield, and the direction below keeps its
  // old value.
  state.frontPlacement = carrier && !unit.IsBehindUnit(f, *carrier);
  // Length 1, pointing from the carrier to the back: a carrier at (0, 0) and a back at (3, -4)
  // give (0.6, -0.8). StayNearQB scales it to find the back's place.
  if (carrier) state.initialDirection = Normalize(unit.GetXZPosition() - carrier->GetXZPosition());
}

void RunningBack::OnFront(Frame& f, ZarnUnit& unit, RBState& state) const {
  MoveToWaypoint(f, unit, state.waypointState);
}

// Finds where a back begins a receiver's route: the first point of the wide receiver area closest
// to his x, or his own position if there is no coach, area or point. The random shift spreads the
// starts: with an offset of 10, an x of 20 ends up between 10 and 30. Every call draws a random
// number, so an extra call changes the draws that follow.
FPVector2 RunningBack::GetWaypointsRoot(Frame& f, const ZarnUnit& unit) {
  FPVector2 root = unit.GetXZPosition();
  if (const Coach* coach = unit.GetCoach(f)) {
    const FieldPositionArea* area =
        coach->GetFormation(f).GetClosestAreaToPosition(f, unit.team, ZarnPosition::OWideReceiver, root.x);
    if (area && !area->points.empty()) root = coach->LineRelativeToFieldPosition(f, area->points[0]);
  }
  const FP offset = unit.GetReceiverArchetypeData(f).wrWaypointXOffset;
  root.x += f.RNG().NextFP(-offset, offset);
  return root;
}

void RunningBack::StayNearQB(Frame& f, ZarnUnit& unit, const RBState& state) {
  const ZarnUnit* carrier = f.GetGameData().GetBallCarrier(f);
  if (!carrier) return;
  const FPVector2 center = carrier->GetXZPosition();
  const FP distance = unit.GetReceiverArchetypeData(f).stayNearQBDistance;
  // Both conditions count: a back who is near but no longer behind the carrier is sent back to his
  // place.
  if (unit.IsBehindUnit(f, *carrier) && IsWithin(center, unit.GetXZPosition(), distance)) {
    return unit.ChangeBehaviour(f, IdleBehaviour::Class);
  }
  // Worked out from the carrier's present position, so the place moves with him. With the
  // direction (0.6, -0.8) and a distance of 10 it lies at (6, -8) from him.
  MoveToPosition(f, unit, center + state.initialDirection * distance);
}

void RunningBack::ActAsWR(Frame& f, ZarnUnit& unit, RBWaypointsRootState& root, RBState& state) const {
  // Once set, the flag stays until the next InitUnit, so leaving the root on his route does not
  // call him back.
  if (root.reachedWaypointsRoot) return MoveToWaypoint(f, unit, state.waypointState);
  // In the tick of arrival he gets no order; the route starts with the next call.
  root.reachedWaypointsRoot = unit.IsAtPosition(root.waypointsRoot);
  if (!root.reachedWaypointsRoot) MoveToPosition(f, unit, root.waypointsRoot);
}

// ---- All-purpose back

void RunningBackAllPurpose::InitUnit(Frame& f, ZarnUnit& unit, RBState& state) const {
  RunningBack::InitUnit(f, unit, state);
  RBAllPurposeState* own = ArchetypeStateOf(f, unit);
  if (!own) return;
  // Replaces the root and clears the arrival flag together, so the walk to the new root starts
  // afresh.
  own->waypointsRootState = {false, GetWaypointsRoot(f, unit)};
  own->actAsBlocker = own->actAsWideReceiver = false;
  own->changeBehaviourTime = unit.GetReceiverArchetypeData(f).minTimeChangeReceiver;
}

void RunningBackAllPurpose::OnBackfield(Frame& f, ZarnUnit& unit, RBState& state) const {
  RBAllPurposeState* own = ArchetypeStateOf(f, unit);
  if (!own) return;
  // The role is chosen once and then kept until the next InitUnit. While it is open, an opponent
  // near the carrier makes him a blocker, even if the time has run out in the same tick.
  if (!own->actAsBlocker && !own->actAsWideReceiver) {
    own->actAsBlocker = IsOpponentCloseToCarrier(f, unit);
    // Tested before the tick is subtracted: with a time of 1 and ticks of 0.5, the third call
    // makes him a receiver.
    own->actAsWideReceiver = !own->actAsBlocker && own->changeBehaviourTime <= 0;
    own->changeBehaviourTime -= f.DeltaTime();
  }
  if (own->actAsBlocker) return unit.ChangeBehaviour(f, BlockUnitBehaviour::Class);
  if (own->actAsWideReceiver) return ActAsWR(f, unit, own->waypointsRootState, state);
  StayNearQB(f, unit, state);
}

std::optional<WaypointCoverage> RunningBackAllPurpose::GetWaypointLowestCoverage(Frame& f, ZarnUnit& unit,
                                                                                 int receiversInSideCount,
                                                                                 FieldDirection) const {
  return ChooseAllPurposeLeg(f, unit, receiversInSideCount);
}

// ---- Power runner

void RunningBackPowerRunner::OnBackfield(Frame& f, ZarnUnit& unit, RBState& state) const { StayNearQB(f, unit, state); }

// Overrides the route of the base class, so this back blocks from in front both before the throw
// and while the ball flies.
void RunningBackPowerRunner::OnFront(Frame& f, ZarnUnit& unit, RBState&) const {
  unit.ChangeBehaviour(f, BlockUnitBehaviour::Class);
}

// ---- Satellite back

void RunningBackSatelliteBack::InitUnit(Frame& f, ZarnUnit& unit, RBState& state) const {
  RunningBack::InitUnit(f, unit, state);
  if (RBSatelliteBackState* own = ArchetypeStateOf(f, unit)) {
    own->waypointsRootState = {false, GetWaypointsRoot(f, unit)};
  }
}

// No waiting near the carrier and no blocking: he heads for the root from the first tick of the
// play.
void RunningBackSatelliteBack::OnBackfield(Frame& f, ZarnUnit& unit, RBState& state) const {
  if (RBSatelliteBackState* own = ArchetypeStateOf(f, unit)) ActAsWR(f, unit, own->waypointsRootState, state);
}

std::optional<WaypointCoverage> RunningBackSatelliteBack::GetWaypointLowestCoverage(Frame& f, ZarnUnit& unit,
                                                                                    int receiversInSideCount,
                                                                                    FieldDirection) const {
  return ChooseDeepLeg(f, unit, receiversInSideCount);
}

}  // namespace Kalvon::ZarnVorda
