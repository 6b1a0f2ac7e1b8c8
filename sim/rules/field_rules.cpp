// Distances and directions on the field, as each team sees them.

#include "platform/simulation/vectors.h"
#include "sim/rules/constants_data.h"
#include "sim/rules/game_data.h"
#include "sim/rules/list_of_units.h"
#include "sim/rules/match_data.h"
#include "sim/schema/frame.h"
#include "sim/units/play_field.h"

namespace Kalvon::ZarnVorda {
namespace {

// Z of the line that lies this many rows inside the field, counted from the team's own end.
FP OwnRowZ(Frame& f, EndZone endZone, int rows) {
  const PlayField& field = *f.Globals().playField;
  // The end zone at the far end counts backwards: with 60 rows, 5 rows inside is row 5 for
  // EndZone0 and row 55 for the other.
  return field.GetZPosition(endZone == EndZone::EndZone0 ? rows : field.Rows - rows);
}

// Has no sideways part, however far to the side the position lies.
FPVector2 DirectionAlongField(FP fromZ, FP toZ) { return {0, Sign(toZ - fromZ)}; }

}  // namespace

// ---- A team's end of the field

FP TeamGameData::GetEndZoneClosestZ(Frame& f) const {
  // Border and end zone rows together lead to the inner edge of the end zone, the one that faces
  // the field.
  return OwnRowZ(f, endZone, f.GetGameDataInstance()->matchData->BorderAndEndZoneRows());
}

FP TeamGameData::GetEndZoneZPosition(Frame& f) const {
  // The border rows alone lead to the outer edge, so the end zone lies between this Z and the
  // closest one.
  return OwnRowZ(f, endZone, f.GetGameDataInstance()->matchData->fieldBorderCellSize);
}

FP TeamGameData::GetEndZoneZMidPosition(Frame& f) const {
  return (GetEndZoneClosestZ(f) + GetEndZoneZPosition(f)) * FP_0_50;
}

FPVector2 TeamGameData::GetDirectionToEndZone(Frame& f, FPVector2 position) const {
  // The target is the middle of the end zone, so the direction turns round there. With edges at 4
  // and 14 the middle is 9: from 12 it points to smaller Z, from 6 to larger.
  return DirectionAlongField(position.y, GetEndZoneZMidPosition(f));
}

FPVector2 ZarnGameData::GetDirectionToEndZone(Frame& f, const ZarnUnit& unit) {
  return GetTeamGameData(f, unit).GetDirectionToEndZone(f, unit.GetXZPosition());
}

FPVector2 ZarnGameData::GetDirectionToOpponentEndZone(Frame& f, const ZarnUnit& unit) {
  return GetOpponentTeamGameData(unit.team).GetDirectionToEndZone(f, unit.GetXZPosition());
}

FP ZarnGameData::GetDistanceToGoal(Frame& f, EntityRefOf<Team> team, FPVector2 position) {
  // Measured to the inner edge without a sign, so the distance grows again for a position deeper
  // in the end zone.
  return Abs(position.y - GetTeamGameData(team).GetEndZoneClosestZ(f));
}

FP ZarnGameData::GetDistanceToOpponentGoal(Frame& f, EntityRefOf<Team> team, FPVector2 position) {
  return Abs(position.y - GetOpponentTeamGameData(team).GetEndZoneClosestZ(f));
}

FP ZarnGameData::GetDistanceToOpponentGoal(Frame& f, const ZarnUnit& unit) {
  return GetDistanceToOpponentGoal(f, unit.team, unit.GetXZPosition());
}

bool ZarnGameData::IsPlayerOverEndZone(Frame& f, const ZarnUnit& unit) {
  const TeamGameData& own = GetTeamGameData(f, unit);
  // Multiplying by the direction lets one comparison serve both teams. With direction 1 and the
  // edge at 14, y = 10 gives 4; with direction -1 and the edge at 106, y = 110 gives 4 too. The
  // edge itself counts, and there is no outer limit.
  return (own.GetEndZoneClosestZ(f) - unit.GetXZPosition().y) * own.Direction() >= 0;
}

bool ZarnGameData::IsPlayerOverOpponentEndZone(Frame& f, const ZarnUnit& unit) {
  const TeamGameData& opponent = GetOpponentTeamGameData(unit.team);
  // The end zone is the opponent's, so his direction is the one that fits, not the unit's.
  return (opponent.GetEndZoneClosestZ(f) - unit.GetXZPosition().y) * opponent.Direction() >= 0;
}

bool ZarnGameData::IsPointOverOpponentEndZone(Frame& f, const ZarnUnit& unit, FPVector2 point) {
  const TeamGameData& opponent = GetOpponentTeamGameData(unit.team);
  // Unlike the test for units this one has an outer limit. With direction -1 and edges at 106 and
  // 116, y = 110 passes both parts, while 118 fails the second with -2.
  return (opponent.GetEndZoneClosestZ(f) - point.y) * opponent.Direction() >= 0 &&
         (point.y - opponent.GetEndZoneZPosition(f)) * opponent.Direction() >= 0;
}

bool ZarnGameData::IsPointPastOpponentEndZone(Frame& f, const ZarnUnit& unit, FPVector2 point) {
  const TeamGameData& opponent = GetOpponentTeamGameData(unit.team);
  // True as soon as the point is beyond the inner edge, so points within the end zone count too;
  // the edge itself doesn't.
  return (opponent.GetEndZoneClosestZ(f) - point.y) * opponent.Direction() > 0;
}

// ---- The line of scrimmage

int ScrimmageLine::GetRow(Frame& f) const { return f.Globals().playField->GetRowByFieldPosition(Z()); }

bool ZarnGameData::IsPastLineOfScrimmage(Frame& f, FPVector2 position, EntityRefOf<Team> team, FP extraYards) {
  // Exactly on the limit is not past it. Negative extra yards put the limit behind the line.
  return (position.y - GetLineOfScrimmage(f)->Z()) * GetTeamGameData(team).Direction() >
         f.YardsToFieldUnits(extraYards);
}

bool ZarnGameData::CrossedLoS(Frame& f, const TeamGameData& opponent, FPVector2 position) {
  // Seen from the opponent: with his direction -1 and the line at 50, y = 53 gives 3 and has
  // crossed to his side.
  return (GetLineOfScrimmage(f)->Z() - position.y) * opponent.Direction() > 0;
}

bool ZarnGameData::CrossedInitialLoS(Frame&, const TeamGameData& opponent, FPVector2 position) {
  // Compares with the Z kept in the state, not with where the line stands now.
  return (currentState.loSInitialZPosition - position.y) * opponent.Direction() > 0;
}

bool ZarnGameData::IsInBackfield(Frame& f, ZarnPosition role, FPVector2 position, EntityRefOf<Team> team) {
  // Asks for more than one field unit behind the line: with the line at 50 and direction 1, y = 49
  // is not enough and 48 is. Defence roles are never in the backfield.
  return !ZarnUnit::IsDefensePosition(role) &&
         (GetLineOfScrimmage(f)->Z() - position.y) * GetTeamGameData(team).Direction() > 1;
}

// Behind a runner is where he has already been, for his pursuers too: what counts is the way he plays.
bool ZarnGameData::IsBehindPosition(FPVector2 position1, FPVector2 position2, EntityRefOf<Team> team2) {
  return (position1.y - position2.y) * GetTeamGameData(team2).Direction() < 0;
}

bool ZarnGameData::IsBehindUnit(Frame&, const ZarnUnit& unit, const ZarnUnit& otherUnit) {
  return IsBehindPosition(unit.GetXZPosition(), otherUnit.GetXZPosition(), otherUnit.team);
}

// ---- Sides, borders and the field goal

bool ZarnGameData::IsOnLeftSideOfField(Frame& f, FPVector2 position) const {
  return position.x < f.Globals().playField->Center.x;
}

bool ZarnGameData::IsOnRightSideOfField(Frame& f, FPVector2 position) const {
  return position.x > f.Globals().playField->Center.x;
}

bool ZarnGameData::IsPositionOutsideHorizontally(Frame& f, FPVector2 position, std::optional<FP> distance) const {
  // A given distance is measured from the middle to one side, while the pocket width spans both
  // sides and is halved.
  FP width = distance ? *distance : f.Globals().constants->pocketAreaWidth * FP_0_50;
  return Abs(position.x - f.Globals().playField->Center.x) > width;
}

bool ZarnGameData::IsPositionInsideBorders(Frame& f, FPVector2 position) const {
  const PlayField& field = *f.Globals().playField;
  int border = matchData->fieldBorderCellSize;
  // Looks along the field only; x plays no part.
  return position.y >= field.GetZPosition(border) && position.y <= field.GetZPosition(field.Rows - border);
}

bool ZarnGameData::IsPositionInsideGoalZone(Frame& f, FPVector2 position) const {
  const PlayField& field = *f.Globals().playField;
  // The zone's width is given in cells, so NodeSize turns it into field units; half of it lies on
  // each side of the centre.
  return Abs(position.x - field.Center.x) <= FP(matchData->fieldGoalZoneGridWidth * field.NodeSize) * FP_0_50;
}

bool ZarnGameData::IsFieldGoal(Frame& f, FPVector2 position) const {
  // Holds at both ends of the field, so the result doesn't tell whose end it was.
  return !IsPositionInsideBorders(f, position) && IsPositionInsideGoalZone(f, position);
}

// ---- Geometry

FPVector2 ZarnGameData::GetOpponentsAwayDirection(Frame& f, FPVector2 unitPosition, const ListOfUnits& opponents) {
  FPVector2 sum{};
  for (EntityRefOf<ZarnUnit> opponent : opponents) {
    // Each opponent counts the same, near or far, because his direction is normalized before it is
    // added. Two on opposite sides cancel each other out.
    if (const ZarnUnit* unit = f.Get(opponent)) sum += Normalize(unitPosition - unit->GetXZPosition());
  }
  return Normalize(sum);
}

}  // namespace Kalvon::ZarnVorda
