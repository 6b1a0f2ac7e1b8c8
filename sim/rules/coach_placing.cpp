// Where a coach lines his units up.

#include "sim/rules/coach.h"
#include "sim/rules/field_areas.h"
#include "sim/rules/formation.h"
#include "sim/rules/match_data.h"
#include "sim/schema/frame.h"
#include "sim/units/unit_attributes.h"

namespace Kalvon::ZarnVorda {
namespace {

// Areas of the role that hold no points are passed over, and the first point of the first area
// that has one wins. `otherwise` goes through the same conversion, so callers give it relative to
// the line as well. The areas come from the offense's group whichever side the coach plays.
FPVector2 FirstPoint(Frame& f, const Coach& coach, ZarnPosition role, FPVector2 otherwise) {
  for (const FieldPositionArea* area : f.Globals().fieldAreasData->PreSnapOffense().AreasOf(role)) {
    if (!area->points.empty()) return coach.LineRelativeToFieldPosition(f, area->points[0]);
  }
  return coach.LineRelativeToFieldPosition(f, otherwise);
}

// A unit already in its place is left alone, so its movement is not stopped and no event is raised
// for it.
void Relocate(Frame& f, ZarnUnit& unit, FPVector2 place) {
  if (unit.GetXZPosition() == place) return;
  unit.StopMovement(true);
  // Ground positions have two axes: their y is the world's z, and the height becomes 0.
  unit.transform.position = {place.x, 0, place.y};
  f.Raise<EventRelocateUnit>(unit.Ref(), place);
}

}  // namespace

const PositionAreaGroup& Coach::GetFormation(Frame& f) const {
  const FieldAreasData& areas = *f.Globals().fieldAreasData;
  return isPlayingOffense ? areas.PreSnapOffense() : areas.PreSnapDefense();
}

// For the second team both axes are mirrored, which turns the formation half round. With the line
// at (0, 20), position (3, -2) becomes (3, 18) for team 1 and (-3, 22) for the other, so a
// negative y is behind the line for both.
FPVector2 Coach::LineRelativeToFieldPosition(Frame& f, FPVector2 position) const {
  FPVector2 line = Ground(f.GetGameData().GetLineOfScrimmage(f)->transform.position);
  return isTeam1 ? line + position : line - position;
}

CardUnitPlay Coach::GetCardUnitPlayType(Frame& f) const {
  const ZarnGameData& data = f.GetGameData();
  if (data.IsLive()) return CardUnitPlay::Deploy;
  bool formsUp = data.currentState.gamePhase == GamePhase::PreSnap && data.OnSnapTypeMainPhase();
  return formsUp ? CardUnitPlay::Relocate : CardUnitPlay::DeployImmediately;
}

FPVector2 Coach::GetBallCarrierFormationPosition(Frame& f) const {
  // Without an area point the carrier stands 1.5 behind the line.
  return FirstPoint(f, *this, ZarnPosition::OQuarterback, {0, -(1 + FP_0_50)});
}

FPVector2 Coach::GetBallSnapperFormationPosition(Frame& f) const {
  return FirstPoint(f, *this, ZarnPosition::OLine, {0, -FP_0_50});
}

bool Coach::CanReplaceBallCarrier(Frame& f, ZarnPosition role, bool overrideQB) const {
  if (!isPlayingOffense) return false;
  const ZarnGameData& data = f.GetGameData();
  const ZarnUnit* carrier = data.GetBallCarrier(f);
  std::optional<ZarnPosition> present;
  // With no carrier on the field `present` stays empty, and ComesFirst has to judge the role
  // against nobody.
  if (carrier) present = carrier->GetAttributes()->Role();
  return ComesFirst(data.matchData->carrierPriority, role, present) ||
         (overrideQB && role == ZarnPosition::OQuarterback);
}

// Gives the moves back as relocations for the caller, and refreshes `linemen` and
// `unitsInFieldArea` on the way. Both are emptied first, so nothing from an earlier line-up stays
// in them.
Coach::LineUp Coach::PlaceUnits(Frame& f) {
  Formation formation(f, *this);
  if (isPlayingOffense) formation.ChooseBallCarrierAndSnapper();
  formation.PlaceEverybody();

  linemen = {};
  unitsInFieldArea = {};
  int lineman = 0;
  LineUp lineUp;
  for (const Formation::Player& player : formation.GetPlayers()) {
    ZarnUnit& unit = *f.Get(player.unit);
    // Carrier and snapper are recognised by address, so the loop has to take the players by
    // reference; a copy would match neither.
    const bool isCarrier = &player == formation.BallCarrier(), isSnapper = &player == formation.BallSnapper();
    if (isPlayingOffense && isCarrier) lineUp.ballCarrier = &unit;
    if (isPlayingOffense && isSnapper) lineUp.ballSnapper = &unit;
    bool isLineman = player.role == ZarnPosition::OLine || player.role == ZarnPosition::DLine;
    // Linemen beyond the size of the array are not listed, but they are still counted in their
    // area and relocated.
    if (isLineman && lineman < linemen.Size()) linemen[lineman++] = player.unit;
    CountUnitInArea(f, player.role, player.place.x);
    if (player.place != unit.GetXZPosition()) {
      lineUp.relocations.Add({player.unit, Ground(unit.deploymentPosition), player.place, isCarrier, isSnapper});
    }
  }
  return lineUp;
}

void Coach::SetPlayerInArea(Frame& f, ZarnUnit& unit, bool tryReplaceBallCarrier, bool tryReplaceBallSnapper,
                            bool relocateUnits) {
  ZarnGameData& data = f.GetGameData();
  Formation formation(f, *this, &unit);
  // The newcomer is kept as an index and looked up again after everybody has been placed.
  const int newcomer = formation.Join(Formation::PlayerFor(unit), tryReplaceBallCarrier, tryReplaceBallSnapper);
  if (relocateUnits) formation.PlaceEverybody();

  const Formation::Player* joined = &formation.GetPlayers()[newcomer];
  if (joined == formation.BallCarrier()) data.SetBallCarrier(f, &unit);
  if (joined == formation.BallSnapper()) data.SetBallSnapper(f, &unit);
  for (const Formation::Player& player : formation.GetPlayers()) {
    ZarnUnit& member = *f.Get(player.unit);
    if (player.leaves) {
      // Both calls need the living entity, so they come before Destroy.
      member.SetInactive(f);
      member.OnDestroy(f);
      f.Destroy(&member);
    } else {
      Relocate(f, member, player.place);
    }
  }
}

void Coach::GetAreaPositionsForPlayers(Frame& f, std::span<const PositionRole> newPlayers,
                                       std::span<FPVector2> positions, ListOfRelocations& relocations) const {
  Formation formation(f, *this);
  const int present = formation.GetPlayers().Count();
  for (const PositionRole& player : newPlayers) {
    // The newcomers exist only in this trial formation and carry an empty unit reference.
    formation.Join({{}, player.role, player.position.x, false, 0, player.position, false, false}, true, true);
  }

  const Formation::Players& players = formation.GetPlayers();
  for (std::size_t i = 0; i < newPlayers.size() && i < positions.size(); ++i) {
    // Newcomers follow those already present: with 5 present, the second new player (i = 1) is
    // players[6].
    positions[i] = players[present + static_cast<int>(i)].place;
  }
  // Stops at `present`, because the newcomers behind it have no entity to fetch.
  for (int i = 0; i < present; ++i) {
    const ZarnUnit& unit = *f.Get(players[i].unit);
    if (players[i].leaves || players[i].place == unit.GetXZPosition()) continue;
    relocations.Add({players[i].unit, Ground(unit.deploymentPosition), players[i].place, false, false});
  }
}

PositionRoleUnit PositionRoleUnit::Of(const ZarnUnit& unit) {
  const UnitAttributes& attributes = *unit.GetAttributes();
  return {{unit.GetXZPosition(), attributes.Role(), attributes.Archetype()}, unit.Ref()};
}

}  // namespace Kalvon::ZarnVorda
