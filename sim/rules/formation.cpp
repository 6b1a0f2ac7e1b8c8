/*
 * Works out who carries, who snaps and where each player of a team stands, on copies that leave
 * the units untouched. The constructor copies the living units at their present positions. From
 * there either the parts are chosen anew and everybody is placed, or a newcomer joins the players
 * as they stand. A place is free when no placed player is near it, so the order of placing decides
 * who gets the better point. The parts are kept as indices into the player list, which is why one
 * who leaves is marked and not removed.
 */
#include "sim/rules/formation.h"

#include "sim/rules/field_areas.h"
#include "sim/rules/match_data.h"
#include "sim/schema/frame.h"
#include "sim/units/play_field.h"
#include "sim/units/unit_attributes.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr FP PersonalSpace = FP_0_50;

std::size_t Rank(std::span<const ZarnPosition> priority, ZarnPosition role) {
  // A role that isn't listed gets the length of the list and so ranks behind all listed ones.
  return static_cast<std::size_t>(std::find(priority.begin(), priority.end(), role) - priority.begin());
}

}  // namespace

bool ComesFirst(std::span<const ZarnPosition> priority, ZarnPosition role, std::optional<ZarnPosition> present) {
  // Equal ranks don't come first, so the present one keeps his part. An unlisted role doesn't even
  // come before nobody: in a list of three that is 3 < 3.
  return Rank(priority, role) < (present ? Rank(priority, *present) : priority.size());
}

Formation::Player Formation::PlayerFor(const ZarnUnit& unit) {
  // Filled in the order of Player's members, so a change there has to be made here too. The player
  // counts as placed where the unit stands now, and x is where it was deployed.
  return {unit.Ref(),
          unit.GetAttributes()->Role(),
          unit.deploymentPosition.x,
          unit.IsFreeUnit(),
          unit.orderPlayed,
          unit.GetXZPosition(),
          true,
          false};
}

Formation::Formation(Frame& f, const Coach& coach, const ZarnUnit* except) : m_f(f), m_coach(coach) {
  const ZarnGameData& data = f.GetGameData();
  for (EntityRefOf<ZarnUnit> reference : f.GetGameData().GetTeamGameData(coach.team).GetAllUnits()) {
    const ZarnUnit* unit = f.Get(reference);
    if (!unit || unit == except || unit->IsDead()) continue;
    // Count is the index that the unit gets from the Add below, so both checks have to come before
    // it.
    if (reference == data.currentState.ballCarrier) m_carrier = m_players.Count();
    if (reference == data.currentState.ballSnapper) m_snapper = m_players.Count();
    m_players.Add(PlayerFor(*unit));
  }
}

void Formation::ChooseBallCarrierAndSnapper() {
  const ZarnMatchData& rules = *m_f.GetGameData().matchData;
  m_carrier = FirstBy(rules.carrierPriority, -1);
  // Needs the carrier first, so that nobody gets both parts; with a single player there is no
  // snapper.
  m_snapper = FirstBy(rules.snapperPriority, m_carrier);
}

// Among players of one role cards come before stand-ins, and the one played last before the others.
int Formation::FirstBy(std::span<const ZarnPosition> priority, int except) const {
  auto comesBefore = [&](const Player& a, const Player& b) {
    if (Rank(priority, a.role) != Rank(priority, b.role)) return Rank(priority, a.role) < Rank(priority, b.role);
    if (a.isFreeUnit != b.isFreeUnit) return b.isFreeUnit;
    return a.orderPlayed > b.orderPlayed;
  };
  int first = -1;
  for (int i = 0; i < m_players.Count(); ++i) {
    // Unlisted roles are not ruled out, only taken last. Of players equal in everything the
    // earlier one stays.
    if (i != except && (first < 0 || comesBefore(m_players[i], m_players[first]))) first = i;
  }
  return first;
}

void Formation::PlaceEverybody() {
  // All old places are given up first, or they would block points for those who are placed early.
  for (Player& player : m_players) player.isPlaced = false;
  // Carrier and snapper take fixed places without asking whether they are free, so the others have
  // to come after them.
  if (m_carrier >= 0) Place(m_carrier, m_coach.GetBallCarrierFormationPosition(m_f));
  if (m_snapper >= 0) Place(m_snapper, m_coach.GetBallSnapperFormationPosition(m_f));
  for (int i = 0; i < m_players.Count(); ++i) {
    const Player& player = m_players[i];
    if (!player.isPlaced && !player.leaves) Place(i, TakePoint(player.role, player.x));
  }
}

int Formation::Join(Player newcomer, bool tryBallCarrier, bool tryBallSnapper) {
  const ZarnMatchData& rules = *m_f.GetGameData().matchData;
  auto roleOf = [](const Player* player) { return player ? std::optional<ZarnPosition>(player->role) : std::nullopt; };
  // While he looks for a point the newcomer must not count as placed, or he could block himself.
  newcomer.isPlaced = newcomer.leaves = false;
  const int index = m_players.Count();
  m_players.Add(newcomer);

  bool isQuarterback = newcomer.role == ZarnPosition::OQuarterback;
  if (m_coach.isPlayingOffense && tryBallCarrier &&
      (isQuarterback || ComesFirst(rules.carrierPriority, newcomer.role, roleOf(BallCarrier())))) {
    TakePart(index, m_carrier, m_coach.GetBallCarrierFormationPosition(m_f));
  } else if (m_coach.isPlayingOffense && tryBallSnapper &&
             ComesFirst(rules.snapperPriority, newcomer.role, roleOf(BallSnapper()))) {
    TakePart(index, m_snapper, m_coach.GetBallSnapperFormationPosition(m_f));
  } else {
    Place(index, TakePoint(newcomer.role, newcomer.x));
  }
  return index;
}

// The one who had the part finds another place, but a stand-in quarterback leaves when a real one comes.
void Formation::TakePart(int newcomer, int& part, FPVector2 place) {
  // The part is a reference to the member, so its old value has to be saved before it is
  // overwritten.
  const int former = part;
  part = newcomer;
  // Frees the former's place before anyone looks for a new one; if he leaves, he stays unplaced
  // and blocks nothing.
  if (former >= 0) m_players[former].isPlaced = false;
  Place(newcomer, place);
  if (former < 0) return;
  Player& player = m_players[former];
  player.leaves = player.isFreeUnit && player.role == ZarnPosition::OQuarterback &&
                  m_players[newcomer].role == ZarnPosition::OQuarterback;
  if (!player.leaves) Place(former, TakePoint(player.role, player.x));
}

void Formation::Place(int player, FPVector2 place) {
  m_players[player].place = m_f.Globals().playField->ClampPosition(m_f, place);
  m_players[player].isPlaced = true;
}

bool Formation::IsFree(FPVector2 point) const {
  return std::none_of(m_players.begin(), m_players.end(), [&](const Player& player) {
    return player.isPlaced && IsWithin(player.place, point, PersonalSpace);
  });
}

FPVector2 Formation::TakePoint(ZarnPosition role, FP x) const {
  const PositionAreaGroup::Areas& all = m_coach.GetFormation(m_f).AreasOf(role);
  FixedList<const FieldPositionArea*, 10> areas;  // nearest first
  for (const FieldPositionArea* area : all) areas.Add(area);
  // A copy is sorted, since the group's own order has to stay. Equally near areas keep that order,
  // as the sort is stable.
  SortStable(areas.Items(), [&](const FieldPositionArea* a, const FieldPositionArea* b) {
    return a->GetHorizontalDistance(m_f, m_coach.team, x) < b->GetHorizontalDistance(m_f, m_coach.team, x);
  });

  for (const FieldPositionArea* area : areas) {
    for (FPVector2 point : area->points) {
      FPVector2 place = m_coach.LineRelativeToFieldPosition(m_f, point);
      if (IsFree(place)) return place;
    }
  }

  // Reached when no area has a free point: without points in the nearest area he stands 1.5 behind
  // the line at the x where he was dropped.
  FPVector2 place = m_coach.LineRelativeToFieldPosition(m_f, {0, -(1 + FP_0_50)});
  if (areas.IsEmpty() || areas[0]->points.empty()) {
    place.x = x;
  } else {
    // Starts from the nearest area's first point, which is taken, and lets the walk below lead
    // away from it.
    place = m_coach.LineRelativeToFieldPosition(m_f, areas[0]->points[0]);
  }
  const PlayField& field = *m_f.Globals().playField;
  // Walks in steps of 1 towards the nearer side: with the centre at 10, a taken 12 leads to 13,
  // then 14. From the centre itself it goes to larger x. The walk also ends once it leaves the
  // field without borders.
  const FP outwards = place.x < field.Center.x ? -1 : 1;
  while (!IsFree(place) && field.FieldWithoutBordersContainsPoint(m_f, place)) place.x += outwards;
  return place;
}

}  // namespace Kalvon::ZarnVorda
