// Running a route, waypoint by waypoint.

#include <algorithm>

#include "sim/behaviours/archetypes_data.h"
#include "sim/positions/base_position.h"
#include "sim/positions/position_moves.h"
#include "sim/positions/receiver_data.h"
#include "sim/positions/waypoints.h"
#include "sim/rules/match_type.h"
#include "sim/rules/receivers.h"
#include "sim/units/unit_attributes.h"

namespace Kalvon::ZarnVorda {

namespace {

// Man and zone coverage keep their CoverState inside different entities, so the behaviour decides
// which one to open. The pointer leads into that entity, and changes through it take effect there.
// Null means that the unit covers nobody and no zone, or that its state is gone.
CoverState* CoverStateOf(Frame& f, const ZarnUnit& unit) {
  const EntityRef state = unit.behaviourController.behaviourState;
  if (unit.IsCoveringAUnit()) {
    auto* manState = f.Get<CoverManState>(state);
    return manState ? &manState->coverState : nullptr;
  }
  if (unit.IsCoveringAZone()) {
    auto* zoneState = f.Get<CoverZoneState>(state);
    return zoneState ? &zoneState->coverState : nullptr;
  }
  return nullptr;
}

// A leg that is run whoever covers it and wherever it ends.
WaypointCoverage UncountedLeg(Frame& f, const ZarnUnit& unit, bool firstWaypoint, FieldDirection direction) {
  return {GetWaypointForDirection(f, unit, firstWaypoint, direction), direction, 0};
}

// May the runner mislead the opponent who marks him? One draw.
bool RollDeception(Frame& f, const ZarnUnit& unit, const ZarnUnit& opponent) {
  // The odds are looked up for the opponent, then the runner's DeceptionSkill is set against the
  // opponent's InsightSkill. A result of zero counts as success.
  const RatingsList odds =
      f.Globals().archetypesData->InteractionsData().GetInteractionOdds(f, Interaction::Deception, &opponent);
  const FP deception = unit.GetMutableAttributeValue(UnitAttributeEnum::DeceptionSkill);
  const FP insight = opponent.GetMutableAttributeValue(UnitAttributeEnum::InsightSkill);
  return RandomnessData::RollInteractionSuccess(f, odds, deception, insight) >= 0;
}

// A turn costs the runner and his markers strength, and may shake them off.
void OnWaypointReached(Frame& f, ZarnUnit& unit, const WaypointState& state, FieldDirection previousDirection) {
  // Only a change of direction counts as a turn: two legs straight ahead in a row cost nothing and
  // draw nothing.
  if (previousDirection == state.currentDirection) return;
  for (EntityRefOf<ZarnUnit> reference : unit.unitMarkManager.markers) {
    ZarnUnit* marker = f.Get(reference);
    if (!marker) continue;
    UnitStamina::ReceiveWaypointReachDamage(f, *marker, unit);
    // Inside the loop, so the runner pays once per marker: twice with two markers, not at all with
    // none.
    UnitStamina::ReceiveWaypointReachDamage(f, unit, *marker);
    // Drawn even for a marker without a cover state, so the number of draws depends only on the
    // markers.
    const bool deceived = RollDeception(f, unit, *marker);
    if (CoverState* cover = CoverStateOf(f, *marker)) {
      const int looseness = static_cast<int>(cover->looseness) + (deceived ? 1 : -1);
      // One step looser when deceived, one tighter when not, within the range of the enumeration.
      // A marker already at High stays there, and one at 0 cannot get tighter.
      cover->looseness = static_cast<Looseness>(std::clamp(looseness, 0, static_cast<int>(Looseness::High)));
    }
  }
}

}  // namespace

std::optional<WaypointCoverage> ZarnBasePosition::GetWaypointLowestCoverage(Frame& f, ZarnUnit& unit, int,
                                                                            FieldDirection) const {
  // The default ignores both the receivers nearby and the current direction.
  return UncountedLeg(f, unit, false, FieldDirection::StraightAhead);
}

// Prescribed legs come first, and all of them have the length of a later leg.
WaypointCoverage ZarnBasePosition::GetNewWaypoint(Frame& f, ZarnUnit& unit, const WaypointState& state) const {
  const std::span<const FieldDirection> prescribed = f.Globals().archetypesData->ArchetypeWaypoint().Find(
      f.Globals().matchTypeData->matchTypeId, unit.GetAttributes()->Archetype());
  // Fetched once and kept, because a second call would skip an entry. With three prescribed legs,
  // 0 to 2 select one, while 3 or a negative index falls through to the choices below.
  const std::int32_t index = GetCurrentPositionWaypoint(f, unit);
  const bool isPrescribed = index >= 0 && index < std::ssize(prescribed);
  const bool firstWaypoint = !state.hasWaypoint;

  std::optional<WaypointCoverage> next;
  if (isPrescribed) {
    next = UncountedLeg(f, unit, false, prescribed[index]);
  } else if (firstWaypoint) {
    const FieldDirection direction = unit.GetReceiverArchetypeData(f).firstWaypointDirection;
    next = GetWaypointCoverageForDirection(f, unit, true, direction);
  } else {
    const int receiversInSide = GetReceiversCountInCurrentSide(f, unit.GetXZPosition(), unit.team);
    next = GetWaypointLowestCoverage(f, unit, receiversInSide, state.currentDirection);
  }
  if (next && next->coverageScore != WaypointCoverage::Unusable) return *next;
  return UncountedLeg(f, unit, firstWaypoint, FieldDirection::StraightAhead);  // into the end zone, and no farther
}

void ZarnBasePosition::MoveToWaypoint(Frame& f, ZarnUnit& unit, WaypointState& state) const {
  // No waypoint is chosen before the line of scrimmage, so none of the prescribed legs is used up
  // there.
  if (!unit.IsPastLineOfScrimmage(f)) return MoveToPosition(f, unit, unit.GetPointToOpponentEndzone(f));

  if (!state.hasWaypoint || unit.IsAtPosition(state.currentWaypoint)) {
    // Saved now because the state is overwritten below, and OnWaypointReached needs the old
    // direction to recognise a turn.
    const FieldDirection previousDirection = state.currentDirection;
    // Must run before the state is written: it reads hasWaypoint to recognise the first leg, and
    // the direction of the leg just finished.
    const WaypointCoverage next = GetNewWaypoint(f, unit, state);
    state.hasWaypoint = true;
    state.currentWaypoint = next.waypoint;
    state.currentDirection = next.direction;
    f.Raise<EventShowWaypoint>(unit.Ref(), state.currentWaypoint);
    OnWaypointReached(f, unit, state, previousDirection);
  }
  MoveToPosition(f, unit, state.currentWaypoint);
}

}  // namespace Kalvon::ZarnVorda
