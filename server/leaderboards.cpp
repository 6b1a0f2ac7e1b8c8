/*
 * Reads pages of a ranking straight from the statistics table, either from a given position or
 * around one player. The second way counts who stands before the player, turns that into a start
 * and hands it to the first, so both must keep the same order of value and player id. Both refuse
 * a page size outside 1 to 100 and a statistic that the game's tables do not define.
 */
#include "server/leaderboards.h"

namespace server {
namespace {

using LeaderboardPage = std::vector<services::LeaderboardEntry>;

constexpr std::int32_t LongestPage = 100;

void CheckLeaderboard(Call& call, const std::string& statistic, std::int32_t maximum) {
  if (maximum < 1 || maximum > LongestPage) RefuseArgument("maximum");
  const std::vector<SDK::StatDefinition>& known = call.world.content.GetTables().statsData.statsData;
  if (std::ranges::count(known, statistic, &SDK::StatDefinition::playFabName) == 0) {
    Refuse(Code::NOT_FOUND, "There is no such statistic");
  }
}

LeaderboardPage GetLeaderboard(Call& call, const std::string& statistic, std::int32_t start, std::int32_t maximum) {
  CheckLeaderboard(call, statistic, maximum);
  if (start < 0) RefuseArgument("start");
  LeaderboardPage page;
  // The inner query cuts out the page before players are joined, and the outer one sorts again
  // because a join promises no order. The avatar is read only from a document that is valid JSON,
  // as the operator would fail on another.
  for (const Value& row : call.db.Rows(
           "SELECT player, value, alias, iif(json_valid(document), document ->> 'avatar', '') AS avatar FROM "
           "(SELECT player, value FROM statistics WHERE name = ? ORDER BY value DESC, player LIMIT ? OFFSET ?) "
           "JOIN players ON id = player ORDER BY value DESC, player",
           {statistic, maximum, start})) {
    services::LeaderboardEntry& entry = page.emplace_back();
    entry.accountId = Text(row["player"]);
    entry.displayName = Text(row["alias"]);
    entry.avatarUrl = Text(row["avatar"]);
    // The start serves as a running position: a page from 40 numbers its entries 40, 41, 42.
    entry.position = start++;
    entry.value = static_cast<std::int32_t>(Number(row["value"]));
    for (const Value& other : call.db.Rows("SELECT name, value FROM statistics WHERE player = ?", {row["player"]})) {
      entry.statistics.push_back({Text(other["name"]), static_cast<std::int32_t>(Number(other["value"]))});
    }
  }
  return page;
}

LeaderboardPage GetLeaderboardAround(Call& call, const std::string& statistic, const std::string& accountId,
                                     std::int32_t maximum) {
  CheckLeaderboard(call, statistic, maximum);
  const std::string& player = accountId.empty() ? call.playerId : accountId;
  Value value = call.db.Cell("SELECT value FROM statistics WHERE player = ? AND name = ?", {player, statistic});
  if (value.IsNone()) Refuse(Code::NOT_FOUND, "The player is not on this leaderboard");

  // Higher values count first, then equal ones with a smaller id. With 90, 70 and 70 the last
  // player gets 1 + 1 = 2.
  std::int64_t position =
      Number(call.db.Cell("SELECT (SELECT count(*) FROM statistics WHERE name = ?1 AND value > ?2) + "
                          "(SELECT count(*) FROM statistics WHERE name = ?1 AND value = ?2 AND player < ?3)",
                          {statistic, value, player}));
  std::int64_t players = Number(call.db.Cell("SELECT count(*) FROM statistics WHERE name = ?", {statistic}));
  // Puts the player in the middle, but keeps the page full at the end of the list: position 48 of
  // 50 with a maximum of 10 gives min(43, 40) = 40. With 5 players it would be -5, which becomes
  // 0.
  std::int64_t start = std::max<std::int64_t>(0, std::min(position - maximum / 2, players - maximum));
  return GetLeaderboard(call, statistic, static_cast<std::int32_t>(start), maximum);
}

}  // namespace

Routes LeaderboardRoutes() {
  return {Handle(op::GetLeaderboard, GetLeaderboard), Handle(op::GetLeaderboardAround, GetLeaderboardAround)};
}

}  // namespace server
