// Stuns, struggles and marks, and where a defender stands to cover his man.

#include "sim/behaviours/archetypes_data.h"
#include "sim/behaviours/behaviours.h"
#include "sim/rules/constants_data.h"
#include "sim/schema/frame.h"
#include "sim/units/field_queries.h"
#include "sim/units/play_field.h"
#include "sim/units/unit.h"

namespace Kalvon::ZarnVorda {

void ZarnUnit::Stun(Frame& f, FP duration, FP pushDuration, FP pushDistance, const ZarnUnit& byUnit,
                    bool applyDirectionPenalty, UnitAnimationTrigger animationOverride) {
  if (applyDirectionPenalty) {  // the full push for a head-on collision, little for units that run the same way
    const ConstantsData& constants = *f.Globals().constants;
    // The angle between the two running directions sets the share, capped at 1. At half of the
    // maximum angle and a minimum multiplier of 0.2, a push of 10 becomes 2 + 0.5 * (10 - 2) = 6.
    // The stun's own duration isn't reduced.
    FP share = Min(1, Angle(intendedDirection, byUnit.intendedDirection) / constants.stunAngleForMaxPush);
    auto penalize = [&](FP value) {
      FP least = value * constants.stunMinPushMultiplier;
      return least + share * (value - least);
    };
    pushDuration = penalize(pushDuration);
    pushDistance = penalize(pushDistance);
  }
  // Written before the check below, so a unit that is already stunned takes over the new durations
  // and push without entering the state again. Its earlier animation override stays in that case.
  stunParameters = {duration, pushDistance, pushDuration, byUnit.GetXZPosition()};
  fallenType = FallenType::Stun;

  if (GetCurrentBehaviourType() == &StunBehaviour::Class) return;
  // Drops the state the unit is locked into before StunState takes its place.
  RemoveLockBehaviourState(f);
  if (auto* state = LockInto<StunState>(f, *this, "stunState")) state->animationOverride = animationOverride;
}

void ZarnUnit::StartRunStruggle(Frame& f, const ZarnUnit& target) {
  // LockInto may give no state, and then there is nowhere to store the target.
  if (auto* state = LockInto<RunStruggleState>(f, *this, "runStruggleState")) state->target = target.Ref();
}

bool ZarnUnit::TryMarkUnit(Frame& f, ZarnUnit& target, FP markDistance) {
  // One mark at a time: a unit that already marks someone has to be released first. A target at
  // exactly markDistance is too far.
  if (IsMarking() || DistanceFromUnit(target) >= markDistance) return false;
  unitMarkManager.MarkUnit(f, *this, target);
  return true;
}

// ---- Coverage

FP ZarnUnit::GetMarkPositionOffset(Frame& f) const { return GetArchetypeData(f).markPositionOffset; }

FPVector2 ZarnUnit::GetDirectionToCenter(Frame& f) const {
  // Only x differs from zero, so the direction runs straight across the field, whatever the unit's
  // depth.
  return Normalize({f.Globals().playField->Center.x - transform.position.x, 0});
}

FPVector2 GetCoverPoint(Frame& f, const ZarnUnit& unit, const ZarnUnit& target, FP markPositionOffset, bool isMarking,
                        bool forceQBMidPoint) {
  const FPVector2 position = target.GetXZPosition();
  // The point lies on the line from the target to the ball carrier, markPositionOffset away from
  // the target. Without a carrier, the covering unit itself gives the direction. The other two
  // cases don't use the offset.
  if (forceQBMidPoint) {
    const ZarnUnit* carrier = f.GetGameData().GetBallCarrier(f);
    return position + Normalize((carrier ? *carrier : unit).GetXZPosition() - position) * markPositionOffset;
  }
  // Without a mark the unit keeps its own depth and just follows the target sideways.
  if (!isMarking) return {position.x, unit.GetXZPosition().y};
  const FP depth = f.YardsToFieldUnits(f.Globals().constants->coverUnitYards);
  // Team 0 stands on the side of lower y, the other team on the higher one. For a target at y 20
  // and a depth of 5 that gives 15 or 25.
  return {position.x, position.y + (TeamNumber(unit.team) == 0 ? -depth : depth)};
}

FPVector2 ZarnUnit::GetCoverManPoint(Frame& f, Looseness looseness, const ZarnUnit& target) const {
  FPVector2 position = target.GetXZPosition();
  FP offset = GetMarkPositionOffset(f);
  FPVector2 point;
  // Once the target is more than 10 yards past the line, looseness and marker order no longer
  // count: the unit stays on its own side of him, at twice the offset.
  if (target.IsPastLineOfScrimmage(f, 10)) {
    point = position + Normalize(GetXZPosition() - position) * offset * 2;
  } else {
    // Several markers spread around their man: the first inside, the second goal-side, the third outside.
    FPVector2 direction = target.GetDirectionToCenter(f);
    int marker = target.unitMarkManager.GetMarkerIndex(Ref());
    if (marker == 1) direction = f.GetGameData().GetDirectionToOpponentEndZone(f, target);
    if (marker == 2) direction = -direction;
    // The enum's number sets the distance: 0 gives one offset, 2 gives three. New looseness values
    // therefore have to be ordered from tight to loose.
    point = position + direction * offset * FP(static_cast<int>(looseness) + 1);
  }
  // Spreading markers outwards near a side line could place one off the field, so the point is
  // pulled back in.
  return f.Globals().playField->ClampPosition(f, point);
}

ZarnUnit* ZarnUnit::GetBallKicker(Frame& f) const {
  EntityRefOf<Team> opponents = f.GetGameData().GetOpponentTeam(team);
  for (ZarnUnit& unit : f.All<ZarnUnit>()) {
    if (unit.team == opponents && unit.GetCurrentBehaviourType() == &KickerBehaviour::Class) return &unit;
  }
  return nullptr;
}

// False as well when this unit doesn't run the given behaviour itself, since just those that do
// are compared.
bool ZarnUnit::IsUnitTheClosestTackerToTarget(Frame& f, const ZarnUnit& target, const AssetClass& behaviourType) const {
  const ZarnUnit* closest = nullptr;
  FP closestDistance;
  for (ZarnUnit& unit : f.All<ZarnUnit>()) {
    if (unit.GetCurrentBehaviourType() != &behaviourType) continue;
    FP distance = unit.DistanceFromUnit(target);
    // The distance has no meaning until a first unit is found, hence the test for closest. At
    // equal distances the unit visited first wins, so two units never both get true.
    if (closest && distance >= closestDistance) continue;
    closest = &unit;
    closestDistance = distance;
  }
  return closest == this;
}

}  // namespace Kalvon::ZarnVorda
