/*
 * Seats human players in groups for a season, ranks them and moves them between divisions at its
 * end. FollowSeasons drives this: it settles a group whose end has passed and then seats the
 * player in the season that runs. Points of members are stored, while those of house players are
 * worked out from the clock whenever a ranking is asked for. Settling writes the new division and
 * mails the reward, which DivisionClaimReward pays out later.
 */
#include "server/divisions.h"

#include "platform/base/date_time.h"
#include "platform/base/text.h"
#include "server/ledger.h"
#include "server/mail.h"

namespace server {
namespace {

constexpr std::int64_t GroupSeats = 10;

// The start belongs to the season and the end does not. Where two seasons overlap, the first in
// the table counts.
const SDK::DivisionAnnouncement* RunningSeason(const Player& player) {
  for (const SDK::DivisionAnnouncement& season : player.tables.divisions.announcements) {
    if (season.startDate <= player.Now() && player.Now() < season.endDate.value_or(INT64_MAX)) return &season;
  }
  return nullptr;
}

std::string RunningSeasonId(const Player& player) {
  const SDK::DivisionAnnouncement* season = RunningSeason(player);
  return season ? IsoDate(season->startDate) : "";
}

// His row of division_groups until its season is settled for him.
Value OpenGroupOf(const Player& player) {
  return player.world.db.Row(
      "SELECT g.* FROM division_members JOIN division_groups g ON g.id = division_group "
      "WHERE player = ? AND settled = 0",
      {player.id});
}

// Each seat has a steady pace of its own, and the higher divisions the faster ones.
std::int64_t HousePoints(const Value& group, std::int64_t seat, std::int64_t now) {
  // In division 3 the pace stays below 30 + 20 * 3 = 90 points a day. A seat with 40 a day has 40
  // * 2.5 = 100 points after two and a half days.
  std::int64_t fastest = 30 + 20 * std::max<std::int64_t>(0, Number(group["division"]));
  std::int64_t pointsADay = base::HashOf(fmt::format("{} of {}", seat, Number(group["id"]))) % fastest;
  // The clamp stops the count at the end of the season, so a player who comes back weeks later is
  // settled against the points of that moment.
  std::int64_t played = std::clamp(now, Number(group["starts"]), Number(group["ends"])) - Number(group["starts"]);
  return pointsADay * played / base::DayMs;
}

// {"playerId", "alias", "skillRating": the season's points, "rank"}, the best first. Of equals the lower seat leads.
std::vector<Value> RankingOf(const Player& viewer, const Value& group) {
  Database& db = viewer.world.db;
  std::vector<Value> ranking = db.Rows(
      "SELECT id AS playerId, alias, points AS skillRating FROM division_members JOIN players ON id = player "
      "WHERE division_group = ? ORDER BY seat",
      {group["id"]});
  // ?1 is the number of seats and ?2 the id of the group, which shifts the choice from group to
  // group. Of 50 house players group 7 skips 7 * 10 % (50 - 10 + 1) = 29 and gets the 30th to the
  // 39th; the remainder leaves room for a full ten. With fewer than ten the offset is 0.
  std::vector<Value> house = db.Rows(
      "SELECT id AS playerId, alias FROM players WHERE kind = 2 ORDER BY id LIMIT ?1 "
      "OFFSET ?2 * ?1 % max(1, (SELECT count(*) FROM players WHERE kind = 2) - ?1 + 1)",
      {GroupSeats, group["id"]});
  // A member pushes out the house player of his own seat. With three members the first three of
  // the house are left out and seats 3 to 9 stay as they were, so their points do not jump when
  // someone joins.
  for (std::size_t seat = ranking.size(); seat < house.size(); ++seat) {
    house[seat].Set("skillRating", HousePoints(group, static_cast<std::int64_t>(seat), viewer.Now()));
    ranking.push_back(house[seat]);
  }
  std::ranges::stable_sort(ranking, std::greater(), [](const Value& row) { return Number(row["skillRating"]); });
  std::int64_t rank = 0;
  for (Value& row : ranking) row.Set("rank", ++rank);
  return ranking;
}

// The divisions stand in their table from the lowest to the highest.
std::vector<std::int32_t> DivisionLadder(const Player& player) {
  std::vector<std::int32_t> ladder;
  for (const SDK::DivisionDefinition& division : player.tables.divisions.definitions) ladder.push_back(division.id);
  return ladder;
}

// Of ten ranks, with a promotion zone of 2 and a demotion zone of 3, ranks 1 and 2 go up and 8 to
// 10 go down. The highest and the lowest division have nowhere further to go and keep the player.
// The division must stand in the player's tables, or place would point past the end.
std::int32_t DivisionAfter(const Player& player, const SDK::DivisionDefinition& division, std::int64_t rank,
                           std::int64_t ranks) {
  std::vector<std::int32_t> ladder = DivisionLadder(player);
  auto place = std::ranges::find(ladder, division.id);
  if (rank <= division.promotionZone) return place + 1 == ladder.end() ? *place : place[1];
  if (rank > ranks - division.demotionZone && place != ladder.begin()) return place[-1];
  return *place;
}

void SettleSeason(Player& player, const Value& group) {
  // This comes before the early return, or a group whose division has left the tables would be
  // settled again at each call.
  player.world.db.Run("UPDATE division_members SET settled = 1 WHERE division_group = ? AND player = ?",
                      {group["id"], player.id});
  player.Section("division").Set("groupId", "");
  const SDK::DivisionDefinition* division = player.tables.divisions.definitions.Find(Number(group["division"]));
  if (!division) return;

  Value ranking = Value::List(RankingOf(player, group));
  std::int64_t rank = Number(FindBy(ranking, "playerId", player.id)["rank"]);
  std::int32_t next = DivisionAfter(player, *division, rank, std::ssize(ranking.Items()));
  auto band = std::ranges::find_if(division->rewards, [&](const SDK::DivisionReward& reward) {
    return reward.fromRank <= rank && rank <= reward.toRank;
  });
  std::string reward = band == division->rewards.end() ? "" : band->reward;

  player.Section("division").Set("divisionId", next);
  Badge(player.world, player.id, "DIVISION_UPDATE",
        Value::Map({{"newDivision", next},
                    {"previousDivision", division->id},
                    {"rank", rank},
                    {"previousReward", reward},
                    {"previousSeasonId", group["season"]},
                    {"newSeasonId", RunningSeasonId(player)}}));
  if (reward.empty()) return;

  Value mailed = Value::Map({{"groupId", std::to_string(Number(group["id"]))},
                             {"rewardId", reward},
                             {"divisionId", division->id},
                             {"rank", rank},
                             {"newSeasonId", RunningSeasonId(player)},
                             {"previousSeasonId", group["season"]},
                             {"claimed", false}});
  // The id of the mail is also the key under divisionRewards, by which DivisionClaimReward finds
  // the reward again.
  std::string message =
      Mail(player.world, player.id, "DIVISION_REWARD", Value::Map({{"rewards", Value::List({mailed})}}));
  player.Section("divisionRewards")
      .Set(message, Value::Map({{"division", division->id}, {"claimed", false}, {"reward", reward}, {"rank", rank}}));
}

void JoinSeason(Player& player, const SDK::DivisionAnnouncement& season) {
  Database& db = player.world.db;
  // The ids are ISO dates, whose order as text is their order in time; the query below compares
  // them that way.
  std::string seasonId = IsoDate(season.startDate);
  // A clock that is set back must not bring a season, and its reward, a second time.
  if (db.Has(
          "SELECT 1 FROM division_members JOIN division_groups ON id = division_group WHERE player = ? AND season >= ?",
          {player.id, seasonId})) {
    return;
  }
  std::vector<std::int32_t> ladder = DivisionLadder(player);
  if (ladder.empty()) return;
  Value place = player.Section("division");
  std::int64_t division = Number(place["divisionId"]);
  if (std::ranges::count(ladder, division) == 0) division = ladder.front();

  // The next seat is one above the highest taken, or 0 in an empty group. Seats run from 0 to 9,
  // so a highest of 9 gives 10 and opens a new group.
  Value newest = db.Row(
      "SELECT id, (SELECT coalesce(max(seat) + 1, 0) FROM division_members WHERE division_group = id) AS seat "
      "FROM division_groups WHERE season = ? AND division = ? ORDER BY id DESC LIMIT 1",
      {seasonId, division});
  std::int64_t group = Number(newest["id"]), seat = Number(newest["seat"]);
  if (newest.IsNone() || seat >= GroupSeats) {
    // The group keeps its own start and end, so it can be settled after the announcement has left
    // the tables.
    group = db.Insert("INSERT INTO division_groups (season, division, starts, ends) VALUES (?, ?, ?, ?)",
                      {seasonId, division, season.startDate, season.endDate.value_or(INT64_MAX)});
    seat = 0;
  }
  db.Run("INSERT INTO division_members (division_group, player, seat) VALUES (?, ?, ?)", {group, player.id, seat});
  place.Set("divisionId", division);
  place.Set("groupId", std::to_string(group));
}

Reply CheckActiveDivisionSeason(Call& call, const Arguments&) {
  std::string season = RunningSeasonId(call.Me());
  return ReplyWith(
      {{"activeSeason", !season.empty()},
       {"seasonCount", call.db.Cell("SELECT count(*) FROM division_members WHERE player = ?", {call.playerId})},
       {"id", season}});
}

Reply GetDivisionGroupLeaderboard(Call& call, const Arguments& arguments) {
  Value group = OpenGroupOf(call.Me());
  bool isOwn = arguments.Text("groupId") == std::to_string(Number(group["id"])) && !group.IsNone();
  return {Value::List(isOwn ? RankingOf(call.Me(), group) : std::vector<Value>())};
}

std::string MessageOfGroup(Player& me, const std::string& groupId) {
  for (const auto& [message, pending] : me.document["divisionRewards"].Entries()) {
    if (!FindBy(FindMail(me, message)["payload"]["rewards"], "groupId", groupId).IsNone()) return message;
  }
  return "";
}

Reply DivisionClaimReward(Call& call, const Arguments& arguments) {
  Player& me = call.Me();
  std::string message = arguments.TextOrEmpty("inboxMessageId");
  if (message.empty()) message = MessageOfGroup(me, arguments.Text("groupId"));
  Value pending = me.document["divisionRewards"][message];
  if (pending.IsNone()) Refuse(Code::NOT_FOUND, "There is no such reward");
  if (IsTrue(pending["claimed"])) Refuse(Code::CONFLICT, "The reward has been claimed");
  // pending shares its data with the document, so this mark is what a second claim runs into.
  pending.Set("claimed", true);
  MarkMailClaimed(me, message);
  return ReplyWithProfile(me, {{"rewards", ToList(OpenBundle(me, Text(pending["reward"])))}});
}

}  // namespace

// Settles before it joins, because JoinSeason starts from the divisionId that SettleSeason has
// written. While the season of his group runs, nothing happens.
void FollowSeasons(Player& player) {
  if (Value group = OpenGroupOf(player); !group.IsNone()) {
    if (player.Now() < Number(group["ends"])) return;
    SettleSeason(player, group);
  }
  const SDK::DivisionAnnouncement* season = RunningSeason(player);
  if (season && player.kind == PlayerKind::Human) JoinSeason(player, *season);
}

// Without an unsettled group this changes nothing, as for players who are not human and get no
// seat.
void AddSeasonPoints(Player& player, std::int64_t points) {
  player.world.db.Run("UPDATE division_members SET points = points + ? WHERE player = ? AND settled = 0",
                      {points, player.id});
}

NamedRequests DivisionRequests() {
  return {{"CheckActiveDivisionSeason", NamedRequest::Function, CheckActiveDivisionSeason},
          {"GetDivisionGroupLeaderboard", NamedRequest::Function, GetDivisionGroupLeaderboard},
          {"DivisionClaimReward", NamedRequest::Script, DivisionClaimReward}};
}

}  // namespace server
