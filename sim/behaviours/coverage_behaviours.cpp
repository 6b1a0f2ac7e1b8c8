/*
 * Moves defenders who cover one man or a zone. The decision phase chooses a point to stand on and
 * stores it with the direction to it; the action phase runs there, stops on arrival and turns the
 * defender to his man. Both behaviours share CoverState and the helpers for marking, moving and
 * facing. Marks live on the unit and not in the state, so they have to be released explicitly when
 * the man is lost or changes.
 */
#include "sim/behaviours/coverage_behaviours.h"

#include "sim/positions/position.h"
#include "sim/rules/constants_data.h"
#include "sim/rules/field_areas.h"
#include "sim/units/unit_attributes.h"
#include "sim/units/unit_search.h"

namespace Kalvon::ZarnVorda {
namespace {

void ReleaseMarks(Frame& f, ZarnUnit& unit) {
  if (unit.IsMarking()) unit.unitMarkManager.ReleaseAllMarkedUnits(f, unit);
}

// Where to stand next to the man, who is marked as soon as he is near.
FPVector2 GetCoverPoint(Frame& f, ZarnUnit& unit, const CoverState& cover, ZarnUnit& target) {
  unit.TryMarkUnit(f, target, f.Globals().constants->markDistance);
  return unit.GetCoverManPoint(f, cover.looseness, target);
}

// Sets point and direction together: the action phase tests arrival by the point but runs by the
// direction, so changing only one would send the unit astray.
void GoTo(ZarnUnit& unit, CoverState& cover, FPVector2 point) {
  cover.targetPoint = point;
  unit.intendedDirection = Normalize(point - unit.GetXZPosition());
}

// Eye to eye with the man, but side by side with one who runs deep.
void FaceMan(Frame& f, ZarnUnit& unit, const ZarnUnit& target) {
  // Holds when the man is past the line of scrimmage by 10 and less than 2 away. The defender then
  // faces the way the man runs, not the man.
  const bool runsAlong = target.IsPastLineOfScrimmage(f, 10) && unit.DistanceFromUnit(target) < 2;
  unit.SetFacingDirection(runsAlong ? target.intendedDirection
                                    : Normalize(target.GetXZPosition() - unit.GetXZPosition()));
}

// Other roles and immobilized units are ignored, so they neither draw the defender nor count as
// being in the zone.
ListOfUnits GetPossibleReceivers(Frame& f, const ZarnUnit& unit) {
  return FindOpponents(f, unit, [](const ZarnUnit& other) {
    const ZarnPosition role = other.GetAttributes()->Role();
    return (role == ZarnPosition::OWideReceiver || role == ZarnPosition::ORunningBack) && !other.IsImmobilized();
  });
}

// The list must not be empty, as the sum is divided by its count, and its units must still exist.
// The one caller passes two or more.
FPVector2 MiddleOf(Frame& f, const ListOfUnits& units) {
  FPVector2 sum{};
  for (EntityRefOf<ZarnUnit> unit : units) sum += f.Get(unit)->GetXZPosition();
  return sum / FP(units.Count());
}

}  // namespace

// ---- Man to man

void CoverManBehaviour::OnStart(Frame& f, ZarnUnit& unit, CoverManState& state) const {
  unit.SetFacing(FacingState::Movement);
  state.targetPositionOffset = unit.GetMarkPositionOffset(f);
  state.coverState.looseness = Looseness::None;
}

void CoverManBehaviour::OnStop(Frame& f, ZarnUnit& unit, CoverManState* state) const {
  // The state may be null here, but the facing and the marks of the unit need clearing in either
  // case.
  if (state) state->coverState.target = {};
  unit.SetFacing(FacingState::None);
  unit.targetLooker.bodyFacingTarget = unit.targetLooker.headFacingTarget = {};
  ReleaseMarks(f, unit);
}

void CoverManBehaviour::OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, CoverManState& state) const {
  CoverState& cover = state.coverState;
  // Without a man the old point stays; the action phase notices the loss itself and stops the
  // unit.
  if (ZarnUnit* target = f.Get(cover.target)) GoTo(unit, cover, GetCoverPoint(f, unit, cover, *target));
}

void CoverManBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, CoverManState& state) const {
  const ZarnUnit* target = f.Get(state.coverState.target);
  // Looked up again, as the man may have gone since the decision. The defender then stands and
  // watches the ball.
  if (!target) {
    ReleaseMarks(f, unit);
    unit.StopMovement();
    return unit.SetFacing(FacingState::Ball);
  }
  if (unit.IsAtPosition(state.coverState.targetPoint)) return unit.StopMovement();
  unit.AttemptToMove(f, unit.intendedDirection);
  FaceMan(f, unit, *target);
}

// ---- Zone

void CoverZoneBehaviour::OnStart(Frame& f, ZarnUnit& unit, CoverZoneState& state) const {
  // The zone is chosen once, from where the unit starts, and kept for the whole behaviour.
  state.zoneToCover = {RefToAsset(unit.positionController.position->GetClosestCoverageArea(f, unit)).id};
  state.coverState.looseness = Looseness::None;
  // Without a zone no decision changes this point, so the unit holds the place where it started.
  state.coverState.targetPoint = unit.GetXZPosition();
  unit.PlayAnimation(f, UnitAnimationTrigger::Idle);
}

// A single receiver in the zone is covered like a man. Of several none is marked: the defender stands between them.
void CoverZoneBehaviour::OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, CoverZoneState& state) const {
  const FieldArea* zone = state.zoneToCover.Get();
  if (!zone) return;  // the role has none: hold the place
  // An empty size leaves the area its own; an override applies to the test, the centre and the
  // clamping alike.
  const std::optional<FPVector2> size =
      state.overrideZoneSize ? std::optional(state.zoneSizeOverride) : std::optional<FPVector2>();
  const ListOfUnits receivers = GetPossibleReceivers(f, unit);
  const ListOfUnits inZone = zone->GetUnitsInArea(f, unit.team, receivers, size);
  CoverState& cover = state.coverState;

  FPVector2 point;
  if (inZone.Count() == 1) {
    // Drops the marks on the former man before the new one is marked. The same man keeps his.
    if (inZone[0] != cover.target) ReleaseMarks(f, unit);
    cover.target = inZone[0];
    point = GetCoverPoint(f, unit, cover, *f.Get(cover.target));
  } else {
    cover.target = {};
    ReleaseMarks(f, unit);
    unit.SetFacing(FacingState::Ball);
    if (inZone.IsEmpty()) {
      point = zone->GetFieldCenterAndSize(f, unit.team, false, size).center;
      const ZarnUnit* closest = zone->GetClosestUnitToArea(f, unit.team, receivers);
      // Leans towards the nearest threat: a centre of (0, 10) and a receiver at (8, 20) give (4,
      // 15).
      if (closest) point = (point + closest->GetXZPosition()) / 2;
    } else {
      // Receivers at (-2, 10) and (4, 14) put the defender at (1, 12).
      point = MiddleOf(f, inZone);
    }
  }
  // Limits every choice to the zone, so a man who leaves is followed no farther than its edge.
  GoTo(unit, cover, zone->ClampPosition(f, unit.team, point, size));
}

void CoverZoneBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, CoverZoneState& state) const {
  if (unit.IsAtPosition(state.coverState.targetPoint)) return unit.StopMovement();
  unit.AttemptToMove(f, unit.intendedDirection, false);
  // With no single man the facing towards the ball, set by the decision phase, stays.
  if (const ZarnUnit* target = f.Get(state.coverState.target)) FaceMan(f, unit, *target);
}

}  // namespace Kalvon::ZarnVorda
