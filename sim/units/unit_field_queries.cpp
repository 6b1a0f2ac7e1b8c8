// Where a unit stands: seen from the line of scrimmage, the end zones, the side lines and the ball.

#include "sim/rules/constants_data.h"
#include "sim/rules/match_data.h"
#include "sim/schema/frame.h"
#include "sim/units/field_queries.h"
#include "sim/units/play_field.h"
#include "sim/units/unit.h"
#include "sim/units/unit_attributes.h"
#include "sim/units/unit_search.h"

namespace Kalvon::ZarnVorda {
namespace {

// The result of the lookup is used directly, so callers may ask only while the match has a line of
// scrimmage.
FP LineOfScrimmageZ(Frame& f) { return f.GetGameData().GetLineOfScrimmage(f)->transform.position.z; }

}  // namespace

// This and the next few queries add the unit's own position and team and leave the rule to the
// game data, where it can also be asked for a bare position.
bool ZarnUnit::IsPastLineOfScrimmage(Frame& f, FP extraYards) const {
  return f.GetGameData().IsPastLineOfScrimmage(f, GetXZPosition(), team, extraYards);
}
bool ZarnUnit::IsInBackfield(Frame& f) const {
  return f.GetGameData().IsInBackfield(f, GetAttributes()->Role(), GetXZPosition(), team);
}
bool ZarnUnit::IsBehindUnit(Frame& f, const ZarnUnit& unit) const {
  return f.GetGameData().IsBehindUnit(f, *this, unit);
}
// Takes the team that belongs to the position, not the unit's own, so the caller decides from
// whose view behind is meant.
bool ZarnUnit::IsBehindPosition(Frame& f, FPVector2 position, EntityRefOf<Team> positionTeam) const {
  return f.GetGameData().IsBehindPosition(GetXZPosition(), position, positionTeam);
}

// Both crossing tests pass the opponent's data, because that team's end zone is the one this unit
// runs towards.
bool ZarnUnit::CrossedInitialLoS(Frame& f) const {
  return f.GetGameData().CrossedInitialLoS(f, GetOpponentTeamGameData(f), GetXZPosition());
}
bool ZarnUnit::CrossedLoS(Frame& f) const {
  return f.GetGameData().CrossedLoS(f, GetOpponentTeamGameData(f), GetXZPosition());
}
// Has no sign: a unit 5 in front of the line and one 5 behind it get the same distance. The result
// is in field units; YardsFromLoS converts it.
FP ZarnUnit::DistanceFromLoS(Frame& f) const { return Abs(transform.position.z - LineOfScrimmageZ(f)); }
FP YardsFromLoS(Frame& f, const ZarnUnit& unit) { return f.FieldUnitsToYards(unit.DistanceFromLoS(f)); }

// ---- End zones. The unit attacks the opponent's; its goal line is 0 as long as no end zone is set.

FP ZarnUnit::OpponentGoalMiddlePositionOnZ(Frame& f) const {
  return GetOpponentTeamGameData(f).GetEndZoneZMidPosition(f);
}
// Takes the sign of the end zone's own z, not of the way from the unit to it. The result therefore
// stays the same after the unit has run past the end zone's middle.
FP ZarnUnit::GetZDirectionToGoal(Frame& f) const { return Sign(OpponentGoalMiddlePositionOnZ(f)); }
FPVector2 ZarnUnit::GetPointToOpponentEndzone(Frame& f) const {
  // Keeps the unit's x, so the point lies straight ahead on the near edge of the end zone.
  return {transform.position.x, GetOpponentTeamGameData(f).GetEndZoneClosestZ(f)};
}

bool ZarnUnit::OverMidOpponentEndZone(Frame& f) const {
  FP goalLine = GetOpponentTeamGameData(f).GetEndZoneClosestZ(f);
  // The sign lets one comparison serve both directions of play. With the goal line at -50, the
  // middle at -55 and the unit at -57, (-57 + 55) * -1 = 2 is above 0, so the unit is over the
  // middle.
  return (transform.position.z - OpponentGoalMiddlePositionOnZ(f)) * Sign(goalLine) > 0;
}

// Measures to the end zone of the unit's own team, while DistanceFromOpponentGoal uses the other
// one. Both ignore x and grow again once the unit is beyond the line.
FP ZarnUnit::DistanceFromGoal(Frame& f) const {
  return Abs(transform.position.z - GetTeamGameData(f).GetEndZoneClosestZ(f));
}
FP ZarnUnit::DistanceFromOpponentGoal(Frame& f) const {
  return Abs(transform.position.z - GetOpponentTeamGameData(f).GetEndZoneClosestZ(f));
}
FP ZarnUnit::YardsFromOpponentGoal(Frame& f) const { return f.FieldUnitsToYards(DistanceFromOpponentGoal(f)); }

// ---- Units and ball

FP ZarnUnit::DistanceFromUnit(const ZarnUnit& otherUnit) const {
  return Distance(GetXZPosition(), otherUnit.GetXZPosition());
}
FP ZarnUnit::DistanceFromPassTargetPosition(Frame& f) const {
  // Reads the target stored in the current state without checking whether a pass is on its way.
  return Distance(GetXZPosition(), f.GetGameData().currentState.ballTargetPosition);
}

FP DistanceFromBall(Frame& f, const ZarnUnit& unit) {
  // Needs a ball in the match, as do the two functions below.
  return Distance(unit.GetXZPosition(), f.GetGameData().GetBall(f)->Position());
}
FPVector2 GetDirectionToBall(Frame& f, const ZarnUnit& unit) {
  return Normalize(f.GetGameData().GetBall(f)->Position() - unit.GetXZPosition());
}
bool IsLookingBall(Frame& f, const ZarnUnit& unit) {
  ZarnGameData& game = f.GetGameData();
  // Compares with the direction of the ball's movement, not with the way to the ball, so a large
  // angle means looking at it. A ball flying along (0, 1) and a unit facing (0, -1) are 180
  // degrees apart.
  return Angle(unit.intendedDirection, game.GetBall(f)->movement.Direction()) > game.matchData->minAngleToLookTheBall;
}

ListOfUnits CloseUnitsOnBlockInteraction(Frame& f, const ZarnUnit& unit, FP distance) {
  // Takes both sides of a block, from either team, but neither the unit itself nor the dead. A
  // unit at exactly the given distance still counts.
  return FindUnits(f, [&](const ZarnUnit& other) {
    return &other != &unit && !other.IsDead() && (other.IsBlocked() || other.IsBlocking()) &&
           unit.DistanceFromUnit(other) <= distance;
  });
}
bool GetAnimationDirectionBlockInteraction(FPVector2 pos1, const ZarnUnit& unit, FPVector2 pos2) {
  // Tells whether pos1 lies further left. The teams treat equal x differently, so two opponents
  // asking with the positions swapped get opposite answers even when they stand at the same x.
  return TeamNumber(unit.team) == 0 ? pos1.x < pos2.x : pos1.x <= pos2.x;
}

// ---- Since when

bool WasPlayedAfterSnap(Frame& f, const ZarnUnit& unit) {
  // Strictly later: a unit created at the very moment of the snap counts as played before it.
  // WasPlayedAfterDown treats the start of the down the same way.
  return unit.createTime > f.GetGameData().currentState.snapStartTime;
}
bool WasPlayedAfterDown(Frame& f, const ZarnUnit& unit) {
  return unit.createTime > f.GetGameData().currentState.lastDownStartTime;
}

// ---- Side lines and pocket

bool ZarnUnit::CloseToFieldBorder(Frame& f, FP distance) const {
  const PlayField& field = *f.Globals().playField;
  // Looks at the side lines only, never at the ends of the field. A unit that is already outside
  // counts as close.
  return transform.position.x < field.GetMin(f).x + distance || transform.position.x > field.GetMax(f).x - distance;
}

FP ZarnUnit::DistanceToClosestBorder(Frame& f) const {
  const PlayField& field = *f.Globals().playField;
  // Without a sign, so a unit 2 outside a side line gets the same result as one 2 inside it.
  return Min(Abs(transform.position.x - field.GetMin(f).x), Abs(transform.position.x - field.GetMax(f).x));
}

bool ZarnUnit::IsOnLeftSideOfField(Frame& f) const { return f.GetGameData().IsOnLeftSideOfField(f, GetXZPosition()); }
bool ZarnUnit::IsOnRightSideOfField(Frame& f) const { return f.GetGameData().IsOnRightSideOfField(f, GetXZPosition()); }
bool ZarnUnit::IsUnitOutsideHorizontally(Frame& f) const {
  return f.GetGameData().IsPositionOutsideHorizontally(f, GetXZPosition());
}
bool ZarnUnit::IsUnitOutsideHorizontally(Frame& f, FP distance) const {
  return f.GetGameData().IsPositionOutsideHorizontally(f, GetXZPosition(), distance);
}
bool ZarnUnit::IsOutsidePocket(Frame& f) const {
  // The depth counts in both directions, so running far enough past the line also leaves the
  // pocket. DistanceFromLoS is in field units, and pocketAreaDepth has to be as well.
  return IsUnitOutsideHorizontally(f) || DistanceFromLoS(f) >= f.Globals().constants->pocketAreaDepth;
}

}  // namespace Kalvon::ZarnVorda
