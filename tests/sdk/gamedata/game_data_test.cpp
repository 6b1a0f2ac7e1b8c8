/*
 * Loads the game's tables and checks both what comes out and how broken ones are reported. The
 * first tests swap single tables in a copy of the shipped data, build GameData from it and compare
 * the exception's text and the log; the others give small JSON texts straight to one part, such as
 * stadiums, matchmaking or favorite teams. Many expected values sit right at a limit, where a
 * changed comparison would show.
 */
#include "sdk/gamedata/game_data.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/services/title_data.h"
#include "sdk/gamedata/custom_game_data.h"
#include "support/json_text.h"
#include "support/log_lines.h"

namespace Kalvon::SDK {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

// The files are read once. Copies of a Value share their content, so without Clone an edit in one
// test would reach the next.
Value Shipped() {
  static const Value data = services::ReadTitleData(DATA_FOLDER "/gamedata", 0);
  return data.Clone();
}
// How the title data fails to load when one table is another; empty when it loads.
std::string Failure(const std::string& table, const Value& content) {
  Value data = Shipped();
  data.Set(table, content);
  try {
    // The object is dropped at once; what counts is whether its constructor throws. Anything not
    // derived from std::exception would pass through and fail the test.
    GameData gameData(data);
    return "";
  } catch (const std::exception& failure) {
    return failure.what();
  }
}

TEST(GameData, AFailureNamesTableRowAndKey) {
  LogLines log;
  Value withoutCost = Shipped()["cards"];
  // The temporary shares the row with withoutCost, so the key is gone from the table as well.
  // Index 1 is the row that messages call row 2, since they count from 1.
  Value(withoutCost.Items()[1]).Erase("manaCost");
  std::string failure = Failure("cards", withoutCost);
  EXPECT_THAT(failure, HasSubstr("Failed to get value missing object key: [manaCost] (row 2 of \"cards\": "));
  EXPECT_THAT(failure, HasSubstr("c910002"));
  // The failure is logged at each stage on its way out, from the card to the table to the whole of
  // the game data. Other lines may stand between.
  EXPECT_THAT(log.Take(), testing::IsSupersetOf({"Exception: Error while processing card [c910002] json gamedata",
                                                 "Exception: Failed to load Cards data",
                                                 "Exception: Error while processing received GameData"}));
  // The error logged last carries the code that is checked here.
  EXPECT_EQ(Logger::GetErrorCode(Logger::GetLastErrors().back().errorCode), "CORE_004");
}

TEST(GameData, BrokenTablesFailWithTheirOwnWords) {
  // "failure" is a part of the exception's text, "logged" a part of some line in the log. They
  // differ because the log also tells which stage was at work.
  struct Case {
    const char* table;
    const char* content;
    const char* failure;
    const char* logged;
  };
  // Just one table is replaced per case while the shipped ones stay, so a row can be well formed
  // and still break others: with no decks, the shipped bot "rookie1" names one that is gone.
  // Values are not bent into shape either: "true" as a text is no boolean, and index 3 is too high
  // for a single stadium.
  for (const Case& c : {
           Case{"generalParameters", "null", "missing object key: [generalParameters]", "received GameData"},
           {"stadiums", R"([{"index": 3, "skillRating": 0, "id": "a", "name": "a", "victoryCurrency": 0}])",
            "stadium index greater than stadium count", "Failed to load stadiums data"},
           {"userLevels", R"([{"index": 1}])", "[experience] (row 1 of \"userLevels\"", "User Levels data"},
           {"countries", R"([{"country": "Norvale", "enabled": "true"}])", "[enabled]",
            "Failed to load country definition data!"},
           {"VirtualCurrencies",
            R"([{"CurrencyCode": "CM", "DisplayName": "a"}, {"CurrencyCode": "CM", "DisplayName": "b"}])",
            "The key [CM] has already been added (row 2", "Failed to load currency definition data"},
           {"cardUnits", R"([{"card": "c910001", "unit": "nobody", "deploymentPositionOffset": {"x": 0, "y": 0}}])",
            "There is no unit [nobody], which card [c910001] names", "initializing gamedata references"},
           {"cardUnits", "[]", "Card [c910001] has no row in \"cardUnits\"", "initializing gamedata references"},
           // A broken rarity is told in the log; the cards of the missing ones then fail.
           {"rarities", R"([{"_id": "Common", "name": "Common", "minLevel": 1, "maxLevel": 3, "upgrade": {}}])",
            "There is no rarity [Common], which card [c910001] names", "Failed to load rarities data"},
           {"rarities",
            R"([{"_id": "Common", "name": "Common", "minLevel": 1, "maxLevel": 2147483647, "upgrade": {}}])",
            "There is no rarity [Common]", "Failed to deserialize Rarity: Common;Common"},
           {"botDecks", "[]", "There is no deck [rookie], which bot [rookie1] names", "gamedata references"},
           {"matchTypes", R"([{"id": "x", "mode": "Online"}])", "data key gridRows from a null dictionary (row 1",
            "Failed to load Matches GameData"},
           {"matchTypes",
            R"([{"id": "x", "mode": "Online", "matchData": {"gridRows": 24, "gridColumns": 12, "gridCellSize": 0}}])",
            "No field has a grid of 0", "Failed to load Matches GameData"},
           {"matchTypes", R"([{"id": "x", "matchData": {"gridRows": 24}}])", "[gridColumns]",
            R"(PlayFieldSetup data : {"gridRows":24})"},
           {"stats", "[5]", "(row 1 of \"stats\"", "Failed to deserialize Stats: "},
           {"supportLinks", R"([{"id": "a", "url": ""}, {"id": "a", "url": ""}])", "two support links [a]", ""},
       }) {
    SCOPED_TRACE(c.content);
    LogLines log;
    // Data that loads gives an empty text, so a case that wrongly succeeds fails here. The log
    // must be read after this call, which fills it.
    EXPECT_THAT(Failure(c.table, Json(c.content)), HasSubstr(c.failure));
    EXPECT_THAT(log.Take(), Contains(HasSubstr(c.logged)));
  }
}

// Whatever stands in a table, loading ends with tables or with an exception.
TEST(GameData, NoTableCanCrashTheLoad) {
  LogLines log;
  // Named, so that the entries stay alive during the loop. Failure works on its own clone and
  // doesn't disturb them.
  Value shipped = Shipped();
  for (const auto& [table, content] : shipped.Entries()) {
    // A number, a list of things that are no objects, a row without keys, and an object where a
    // list may be expected, with a null further down.
    for (const char* other : {"5", "[5, null]", "[{}]", R"({"a": [{"b": null}]})"}) {
      // The text is not looked at: loading may succeed or throw, as long as it ends in one of the
      // two.
      Failure(table, Json(other));
      Value customData = Value::Map({{"favoriteTeams", Value::List()}, {table, Json(other)}});
      try {
        ZarnVorda::ZarnCustomGameData custom(customData);
      } catch (const std::exception&) {
      }
    }
  }
}

TEST(GameData, GeneralParametersKeepTheirDefaults) {
  LogLines log;
  GeneralGameData general(
      Json(R"({"LongTimeout": 9000, "baseBackendRetryDelayMS": 250, "defaultTimeZone": " -05:00:00"})"));
  EXPECT_EQ(general.longTimeout, 9000);
  // Not in the JSON, so the built-in value stays.
  EXPECT_EQ(general.defaultTimeout, 1500);
  EXPECT_EQ(general.backendParameters.requestRetryDelay, std::chrono::milliseconds(250));
  // The blank in front does not hinder parsing, and the text itself is kept with it, as the next
  // check shows.
  EXPECT_EQ(general.intervalDefaultTimeZone, std::chrono::hours(-5));
  EXPECT_EQ(general.defaultTimeZone, " -05:00:00");
  // Missing keys don't stop the load. Depending on the key they are logged as an error or as a
  // warning.
  EXPECT_THAT(log.Take(),
              testing::IsSupersetOf({"Error: Failed to get value from object current key: [freeChestCount]",
                                     "Warning: Failed to get value from object current key: [defaultLanguageCode]"}));

  // One day and two hours are 26 * 3,600,000 = 93,600,000 ms. Hours above 23 and a text without
  // seconds are no valid span and give 0, like "EST".
  for (const auto& [text, span] :
       {std::pair("1.02:00:00", 93600000), {"00:00:01.5", 1500}, {"EST", 0}, {"25:00:00", 0}, {"1:2", 0}}) {
    GeneralGameData zone(Value::Map({{"defaultTimeZone", text}}));
    EXPECT_EQ(zone.intervalDefaultTimeZone.count(), span) << text;
  }
  EXPECT_THAT(log.Take(), Contains("Error: Error: parse DefaultTimeZone value: EST"));
}

TEST(GameData, ClimbingLooksAtWhatEachStepAsksFor) {
  StadiumGameData stadiums(Json(R"([
      {"index": 0, "skillRating": 0, "id": "a", "name": "A", "victoryCurrency": 0},
      {"index": 1, "skillRating": 400, "id": "b", "name": "B", "victoryCurrency": 0},
      {"index": 2, "skillRating": 800, "id": "c", "name": "C", "victoryCurrency": 0, "skillRatingFloor": 1}])"));
  // A rating equal to what a stadium asks for is enough: 400 is in B, 399 still in A. Below the
  // first step the first stadium is given, not null.
  for (const auto& [rating, name] : {std::pair(399, "A"), {400, "B"}, {5000, "C"}, {-1, "A"}}) {
    EXPECT_EQ(stadiums.GetHighestStadium(rating)->name, name) << rating;
  }
  // The row has the number 1 here, which does not count as true.
  EXPECT_FALSE(stadiums.Stadiums()[2].skillRatingFloor);

  UserProfileGameData levels(Json(R"([{"index": 1, "experience": 0}, {"index": 2, "experience": 100}])"));
  EXPECT_EQ(levels.GetHighestLevel(99)->level, 1);
  EXPECT_EQ(levels.GetHighestLevel(100)->level, 2);
  // Levels count from 1, so 0 must throw instead of reading in front of the list.
  EXPECT_THROW(levels.GetExperienceForLevel(0), std::out_of_range);

  UnlockThresholds locks(Json(
      R"({"unlockThresholds": [{"feature": "a", "levelUnlock": 10}, {"feature": "a", "levelUnlock": 5}, {"feature": "b", "levelUnlock": -1}]})"));
  // Feature "a" has two rows, for 10 and for 5, and opens at 5.
  EXPECT_TRUE(locks.IsUnlock("a", 5));
  // A level of -1 keeps a feature locked however high the player is, and one without a row is
  // locked too.
  EXPECT_FALSE(locks.IsUnlock("b", 99));
  EXPECT_FALSE(locks.IsUnlock("c", 99));
}

TEST(GameData, DivisionsCollectTheirRewardsAndSeasons) {
  LogLines log;
  DivisionsGameData divisions(Json(R"({"divisions": [{"id": 4, "name": "Top"}],
      "divisionsRewards": [{"id": 4, "fromRank": 1, "toRank": 2, "reward": "r", "asset": "a"}, {"id": 9, "fromRank": 1, "toRank": 2, "reward": "r", "asset": "a"}],
      "divisionsComingSoon": [{"id": 4, "name": "late", "startDate": "2024-02-01"}, {"id": 4, "name": "early", "startDate": "2024-01-01T00:00:00Z", "endDate": "soon"}]})"));
  // The reward for division 9 has no division to go to. It stays in allRewards, which therefore
  // holds two, and is logged.
  EXPECT_EQ(divisions.definitions.GetValue(4).rewards.size(), 1u);
  EXPECT_EQ(divisions.allRewards.size(), 2u);
  // Announcements are sorted by start date: "early" is the second row but comes first. Its
  // unreadable end date costs a warning, not the row.
  EXPECT_EQ(divisions.announcements[0].name, "early");
  EXPECT_EQ(divisions.announcements[0].startDate, 1704067200000);
  EXPECT_THAT(log.Take(), ElementsAre("Error: Got division reward data not matching any division. division id: 9",
                                      "Warning: [DivisionsGameData] Failed to parse end datetime: soon"));
}

TEST(GameData, MatchmakingReadsWaitsLevelsAndStreaks) {
  LogLines log;
  // Level 5 has two rows for "l", the first without matchBotSeconds. The row for level 6 belongs
  // to another id.
  Value levels =
      Json(R"([{"id": "l", "level": 5}, {"id": "l", "level": 5, "matchBotSeconds": 9}, {"id": "x", "level": 6}])");
  // Offset and factor go to both the winning and the losing streak, so differing results come from
  // the breakers themselves.
  auto parameters = [&](const char* waits, int offset, int factor) {
    return MatchmakingParameters(Value::Map({{"Id", "l"},
                                             {"MatchBotSeconds", 7},
                                             {"TicketDurationSeconds", 60},
                                             {"AlwaysBotsTrophiesThreshold", 0},
                                             {"TicketQueryTimeUser", waits},
                                             {"TicketQueryTimeBot", 4000},
                                             {"WinStreakSkillOffset", offset},
                                             {"WinStreakSkillFactor", factor},
                                             {"LoseStreakSkillOffset", offset},
                                             {"LoseStreakSkillFactor", factor}}),
                                 levels);
  };
  MatchmakingParameters ladder = parameters("2000| 6500|9000", 10, 90);
  // Positions count from 0, so 1 is the second wait. Past the end the last one is repeated, and
  // bots have a single wait at any position.
  EXPECT_EQ(ladder.GetTicketQueryTime(1, false), 6500);
  EXPECT_EQ(ladder.GetTicketQueryTime(7, false), 9000);
  EXPECT_EQ(ladder.GetTicketQueryTime(3, true), 4000);
  // The first row for level 5 decides, and its missing value counts as 0; the 9 in the second is
  // not used. Level 6 has no row for "l", so the general 7 applies.
  EXPECT_EQ(ladder.MatchBotSeconds(5), 0);
  EXPECT_EQ(ladder.MatchBotSeconds(6), 7);
  EXPECT_EQ(ladder.FakeLevelParameter(5), 5);
  // A streak of 3 changes nothing yet.
  EXPECT_EQ(ladder.winStreakBreaker.Calculate(1000, 3), 1000);
  EXPECT_EQ(ladder.winStreakBreaker.Calculate(1000, 5), 1028);
  EXPECT_EQ(ladder.loseStreakBreaker.Calculate(1000, 4), 981);
  // A factor of 0 doesn't wipe out the offset: the streak adds 30, more than the 28 it adds with a
  // factor of 90.
  EXPECT_EQ(parameters("1", 10, 0).winStreakBreaker.Calculate(1000, 5), 1030);
  // The two directions are no mirror images: five wins add 11, five losses take 12, so each needs
  // its own check.
  EXPECT_EQ(parameters("1", 7, 33).winStreakBreaker.Calculate(1000, 5), 1011);
  EXPECT_EQ(parameters("1", 7, 33).loseStreakBreaker.Calculate(1000, 5), 988);

  // One unreadable part is enough to drop the given waits: 6500 is not in this text and comes from
  // the built-in ones.
  EXPECT_EQ(parameters("2000|x", 1, 1).GetTicketQueryTime(1, false), 6500);
  EXPECT_THAT(log.Take(), ElementsAre("Error: could not parse time \"x\" in TicketQueryTimeUser:2000|x"));
}

TEST(GameData, MatchTypesLimitCardLevels) {
  MatchSetup setup;
  EXPECT_EQ(setup.GetCardLevel(7), 7);
  // The limits are set on the same object one after the other. The maximum only lowers, so 2 stays
  // 2, and a fixed level wins over both the card's level and the maximum.
  setup.maxCardLevel = 5;
  EXPECT_EQ(setup.GetCardLevel(7), 5);
  EXPECT_EQ(setup.GetCardLevel(2), 2);
  setup.fixedCardLevel = 3;
  EXPECT_EQ(setup.GetCardLevel(7), 3);
}

TEST(GameData, SupportTagsTestBothValues) {
  // The mode's case does not matter, a number may be a text, and a range without an upper end is
  // open. The row without modes must not match everybody.
  HelpshiftTags tags(Json(R"({"helpshiftTags": [
      {"name": "spender", "currencyMode": "InclusiveRange", "currencyFrom": 10, "currencyTo": 50},
      {"name": "anyone", "currencyMode": "inclusiverange", "currencyFrom": "10"},
      {"name": "regular", "sessionsMode": "GreaterThan", "sessionsFrom": 5}, {}]})"));
  // Both ends of a range belong to it, so 50 is in and 50.01 is out. GreaterThan is strict: 5
  // sessions are too few, 6 are enough. The tags come out sorted.
  EXPECT_THAT(tags.GetTags(50, 5), ElementsAre("anyone", "spender"));
  EXPECT_THAT(tags.GetTags(50.01f, 6), ElementsAre("anyone", "regular"));
}

TEST(GameData, NoChoiceIsNotTheTeamWithoutAnId) {
  LogLines log;
  // The second row has no id_team; a lookup for no choice must not come upon it.
  ZarnVorda::FavoriteTeamData teams(Json(R"({"favoriteTeams": [{"id_team": "a"}, {"category": "nameless"}]})"));
  EXPECT_NE(teams.GetTeam("a"), nullptr);
  EXPECT_EQ(teams.GetTeam(""), nullptr);
}

TEST(GameData, WhoeverNeverChoseATeamGetsAnyOne) {
  ZarnVorda::FavoriteTeamData teams(
      Json(R"({"favoriteTeams": [{"id_team": "a"}, {"id_team": "b"}, {"id_team": "c"}]})"));
  // A stored choice is returned as it is, even though the table has no team "x".
  EXPECT_EQ(teams.GetFavoriteTeamId(Json(R"({"favTeam": "x"})")), "x");
  EXPECT_EQ(teams.GetFavoriteTeamId(Json(R"({"favTeam": 5})")), "");
  std::set<std::string> drawn;
  // If the three teams are equally likely, the chance that 200 draws miss one is below 1 in 10^34,
  // so this does not fail by luck.
  for (int i = 0; i < 200; ++i) drawn.insert(teams.GetFavoriteTeamId({}));
  EXPECT_EQ(drawn.size(), 3u);
  std::vector<std::string> ignored = {"a", "c"};
  // Just one team is left, which makes the random choice certain.
  EXPECT_EQ(teams.GetRandomTeam(ignored)->id, "b");
  ignored.push_back("b");
  // With every team ignored the search has to end with null, not go on drawing.
  EXPECT_EQ(teams.GetRandomTeam(ignored), nullptr);

  std::vector<std::vector<std::string>> match = {{"me", "friend"}, {}, {"opponent"}};
  // "friend" shares a team with "me" and is no opponent, and the empty team is passed over. Once
  // the last team is gone nobody is left.
  EXPECT_EQ(ZarnVorda::GetOpponentId(match, "me"), "opponent");
  match.pop_back();
  EXPECT_EQ(ZarnVorda::GetOpponentId(match, "me"), std::nullopt);
}

}  // namespace
}  // namespace Kalvon::SDK
