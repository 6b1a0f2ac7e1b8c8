/*
 * Runs one hand-written statistics document through GetMatchStats and checks the list that it
 * gives for both teams, including what becomes of missing numbers and of a card that the
 * definitions do not know.
 */
#include "game/match/match_stats_utils.h"

#include <gmock/gmock.h>

#include "platform/base/json_tools.h"
#include "support/started_game.h"

namespace Kalvon::ZarnVorda {
namespace {

TEST(MatchStatsUtils, SumsUnitsAndCountsTheKnownCardsOfEachTeam) {
  using Data = MatchAnalyticsData;
  StartedGame game;
  // Team 0's one member has an empty card set and no units, and that team's list comes out empty.
  const base::Value stats = *base::ParseJson(R"({"teams": {"0": {"absent": {"cards": {}}}, "1": {"me": {
      "units": {"a": {"yards": 5}, "b": {"yards": 7}, "c": {}}, "cards": {"c910010": {}, "c910013": {}, "unknown": {}}}}}})");
  const Data ofUnits[] = {{"yards", "Yards"}, {"sack", "Sacks"}}, ofMembers[] = {{"cards", "Cards"}, {"none", "None"}};

  const Data::List teams = MatchStatsUtils::GetMatchStats(stats, *game->CardDef(), 1, ofUnits, ofMembers);
  ASSERT_EQ(teams.size(), 2u);
  EXPECT_EQ(teams[0].statName, "botStatistics");
  EXPECT_TRUE(std::get<Data::List>(teams[0].statsValue).empty());
  EXPECT_EQ(teams[1].statName, "playerStatistics");
  const Data::List& own = std::get<Data::List>(teams[1].statsValue);
  // Two unit sums, one card count and two tallies make five: "sack", which no unit has, still
  // yields 0, while "none" adds no entry.
  ASSERT_EQ(own.size(), 5u);
  EXPECT_EQ(std::get<std::int32_t>(own[0].statsValue), 12);
  EXPECT_EQ(std::get<std::int32_t>(own[1].statsValue), 0);
  // The unknown card is counted here but left out of both tallies below.
  EXPECT_EQ(std::get<std::int32_t>(own[2].statsValue), 3);
  EXPECT_EQ(std::get<Data::Counts>(own[3].statsValue), (Data::Counts{{"dropped_rb", 2}}));
  EXPECT_EQ(std::get<Data::Counts>(own[4].statsValue), (Data::Counts{{"Common", 1}, {"Epic", 1}}));
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
