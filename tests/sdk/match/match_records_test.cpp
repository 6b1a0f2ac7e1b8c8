/*
 * Checks the records that are kept about matches: the running counts of a team's members, the
 * completed record with its JSON form, and the list of matches played. The team tests build a
 * MatchTeam by hand and need no game; they mostly compare the counts as written JSON. A sound
 * MatchStats has to come back from its text unchanged, and a damaged one has to throw from the
 * constructor. The tracker test takes its core and the rematch cap from a PlainGame.
 */
#include "plain_game.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/match/match_tracker.h"
#include "support/json_text.h"
#include "support/log_lines.h"

namespace Kalvon::SDK {
namespace {

// Always adds the user "ann", so a second call for the same team is the duplicate that must throw.
// The stats are the counts the member starts with.
MatchTeamMember& Join(MatchTeam& team, const Value& stats = {}) {
  return team.AddMember(std::make_unique<DummyUserController>("ann", "Ann"), "park", stats);
}

TEST(MatchTeam, ViewsThatWereTakenEarlierShowEveryLaterCount) {
  MatchTeam team(0);
  MatchTeamMember& member = Join(team);
  // Both values are taken while nothing has been counted yet. They have to share their contents
  // with the team, or the counts collected below would be missing from them.
  const Value stats = team.Stats(), sums = team.StatsSum();

  member.UnitStats().CollectStat("a", "tackle", 1);
  member.UnitStats().CollectStat("b", "tackle", 2);
  for (int i = 0; i < 2; ++i) {
    // A number is added each time, so two rounds give 2. The value true is only a mark: set twice,
    // it still reads 1.
    member.CollectStat("rarityOther", 1);
    member.CollectStat("winAFriend", true);
  }
  EXPECT_EQ(base::WriteJson(stats), R"({"ann":{"cards":{},"units":{"a":{"tackle":1},"b":{"tackle":2}},)"
                                    R"("other":{"rarityOther":2,"winAFriend":1}}})");
  // The sums run over all units of a member, here 1 + 2 = 3 for tackle, and leave "other" out.
  EXPECT_EQ(base::WriteJson(sums), R"({"ann":{"cards":{},"units":{"tackle":3}}})");
  EXPECT_THROW(Join(team), std::invalid_argument);
}

TEST(MatchTeam, CountsOfTheOtherPlayerGoOnWhateverHeHasSent) {
  MatchTeam team(0);
  MatchTeamMember& member =
      Join(team, Json(R"({"cards": {"a": {"play": 2147483647, "x": "y"}, "b": 7}, "units": [], "other": {"n": []}})"));
  // 2147483647 is the largest 32-bit integer, so one more must leave it there and not wrap round
  // to a negative number. The entries of the wrong kind that came with the stats are dropped, and
  // "n", sent as a list, starts again and reaches 4.
  member.CardStats().CollectStat("a", "play", 1);
  member.CollectStat("n", 4);
  EXPECT_EQ(base::WriteJson(member.Stats()), R"({"cards":{"a":{"play":2147483647}},"units":{},"other":{"n":4}})");
}

TEST(MatchTeam, EnergyIsAnnouncedWhenItsWholePartChanges) {
  MatchTeam team(0);
  MatchTeamMember& member = Join(team);
  std::vector<std::int32_t> heard;
  base::Subscription listening = member.OnManaUpdated.Add([&](auto&, std::int32_t mana) { heard.push_back(mana); });
  // 0.4 and -0.5 announce nothing: both have the whole part 0, whereas rounding down would turn
  // -0.5 into -1. Then 2.1 announces 2, 2.9 stays within 2, and 3.0 announces 3.
  for (float mana : {0.4f, -0.5f, 2.1f, 2.9f, 3.0f}) member.UpdateMana(mana);
  EXPECT_THAT(heard, ElementsAre(2, 3));
}

TEST(MatchStats, ACompletedRecordComesBackFromItsText) {
  const Value json = Json(R"({"matchId": "m", "event": "e", "matchType": "t", "playerId": "ann",
      "startedAt": "2026-03-11T12:00:00.0000000Z",
      "teams": [{"members": [{"id": "ann", "alias": "Änn", "cards": [{"id": "c", "level": 3}]}]},
                {"members": [{"id": "bob", "alias": "Bob"}]}],
      "finishedAt": "2026-03-11T12:05:00.0000000Z", "teamResults": [7, 3], "teamStatChestPoints": [1, 0],
      "statistics": {"teams": {"0": {"ann": {"other": {"n": 1}}}, "1": 5}},
      "hasOvertime": true, "opponentIsAFriend": true})");
  MatchStats stats(json);
  EXPECT_EQ(base::WriteJson(stats.ToJson()), base::WriteJson(json));
  EXPECT_EQ(stats.GetUserStatistics("0", "ann")["other"]["n"].As<int>(), 1);
  // The 5 in place of a map is kept when the record is written back, yet reading that team's
  // statistics gives none.
  EXPECT_TRUE(stats.GetTeamStatistics("1").IsNone());
  // A record that has "_id" takes its matchId from there, even when "matchId" is present as well.
  EXPECT_EQ(MatchStats(Json(R"({"_id": "stored", "matchId": "m", "matchType": "t"})")).matchId, "stored");
}

TEST(MatchStats, DamagedRecordsAreRefused) {
  LogLines log;
  // One fault each: no map, an empty id, a fractional result, a team without members, a member
  // that is no map, a card without a level. The empty "id" is not passed over in favour of the
  // "matchId" beside it.
  for (const char* text : {
           R"([])",
           R"({"id": "", "matchId": "m"})",
           R"({"id": "m", "teamResults": [1.5]})",
           R"({"id": "m", "teams": [{}]})",
           R"({"id": "m", "teams": [{"members": [3]}]})",
           R"({"id": "m", "teams": [{"members": [{"id": "a", "alias": "A", "cards": [{"id": "c"}]}]}]})",
       }) {
    EXPECT_ANY_THROW(MatchStats{Json(text)}) << text;
    EXPECT_THAT(log.Take(), Contains(HasSubstr("Failed to deserialize matchStats: "))) << text;
  }
}

TEST(MatchTracker, CountsTheRematchesInARowAgainstOneOpponent) {
  PlainGame game;
  const EventDefinition& ladder = *game->GameData()->events.definitions.Find("ladderOnline");
  ASSERT_EQ(ladder.rematchCap, 3);
  struct Case {
    std::string history;  // an opponent for each match, in capitals for a rematch
    std::int32_t leftAgainstA, inARow;
  };
  // The cap is 3. "aAA" holds two rematches, which leaves 1, and three matches in a row. In "AbA"
  // the match against b breaks the row, so only the last A counts. "AAa" ends in a match that is
  // no rematch, so all 3 are left although the row is 3. "AAAA" goes past the cap and leaves 0,
  // not -1.
  for (const Case& c : {Case{"", 3, 0}, {"aAA", 1, 3}, {"AbA", 2, 1}, {"AAb", 3, 0}, {"AAa", 3, 3}, {"AAAA", 0, 4}}) {
    MatchTracker tracker(game.GetCore());
    for (char letter : c.history) {
      tracker.RegisterNewMatch({.matchType = "ladderOnline",
                                .matchId = std::to_string(tracker.Count()),
                                .opponentId = letter == 'b' ? "b" : "a",
                                .stadiumId = "",
                                .isRematch = letter == 'A'});
    }
    EXPECT_EQ(tracker.RematchesLeft(ladder, "a"), c.leftAgainstA) << c.history;
    EXPECT_EQ(tracker.ConsecutiveSameOpponentMatches("a"), c.inARow) << c.history;
  }

  // Limited to two matches, the tracker keeps the latest, 2 and 3, and prints the older one first.
  // The event of a match may be null.
  MatchTracker tracker(game.GetCore(), 2);
  for (const char* id : {"1", "2", "2", "3"}) tracker.RegisterNewMatch({nullptr, "t", id, "a", "s"});
  EXPECT_THAT(tracker.ToString(), testing::MatchesRegex("MatchTracker:\nMatchId: 2 [^\n]*\nMatchId: 3 [^\n]*\n"));
}

}  // namespace
}  // namespace Kalvon::SDK
