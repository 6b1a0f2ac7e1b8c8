/*
 * Plays matches between two separate programs, ann and bob, which TwoConsoles steps in turn, and
 * checks that links cut or programs killed midway cost neither of them the result. Where the
 * server runs in this process, the requests of both are overheard and gathered in table.reports by
 * match id and user id. The checks then go from those reports to the stored profiles, and in the
 * parameterized test on to a replay of the match. The programs have to be killed before this
 * process takes over a player's profile.
 */
#include "sdk/match/match_controller.h"
#include "sdk/match/match_states.h"
#include "sdk/user/user.h"
#include "two_consoles.h"

namespace {

using base::Value;
using testing::HasSubstr;

// Becomes the startTime of the match types. The rematch test divides it by 6 and so plays two
// matches of 5.
constexpr std::int32_t ShortMatchSeconds = 30;

// This process takes the player's place after both programs have ended, and looks at what he has got.
void ExpectSettledOnceAndReplayable(TwoConsoles& table, const ConsolePlayer& player, const std::string& matchId) {
  SCOPED_TRACE(player.Profile());
  StartedGame& game = table.game;
  game.SwitchTo(player.Profile());
  const MatchReport& report = table.reports.at(matchId).at(game.User().UserID());
  const Kalvon::SDK::MatchStats stats(report.stats);
  // The report may list either player first, so the own index is found by id; with two teams, 1 -
  // own is the other.
  const std::size_t own = stats.teams[0].members[0].id == stats.playerId ? 0 : 1;
  const bool won = stats.teamResults[own] > stats.teamResults[1 - own];

  EXPECT_EQ(game.User().Statistics()["matches.played"].As<int>(), 1);
  // The bool compares as 0 or 1, and a missing entry reads as no win. With an equal score neither
  // player has won.
  EXPECT_EQ(game.User().Statistics()["matches.won"].As<int>().value_or(0), won);
  EXPECT_EQ(game.User().SkillRating() > 0, won);
  EXPECT_EQ(game.User().ChestCollection().GetTimedChests().size(), won ? 1u : 0u);
  const Value counts = stats.GetUserStatistics(std::to_string(own), stats.playerId);
  int cardsPlayed = 0;
  // Two cards played 2 and 3 times make 5, which has to be the profile's total under "play". A
  // card without that deed adds 0.
  for (const auto& [card, deeds] : counts["cards"].Entries()) cardsPlayed += deeds["play"].As<int>().value_or(0);
  EXPECT_GT(cardsPlayed, 0);
  EXPECT_EQ(game.User().Statistics()["play"].As<int>(), cardsPlayed);

  game.Await(game.User().RequestMatchesReplay({}));
  ASSERT_EQ(game.User().Matches()->size(), 1u);
  EXPECT_EQ(game.User().Matches()->front().matchId, matchId);

  // The && keeps a missing replay from reaching ReplayMatch. A failed ASSERT leaves only this
  // function, so the caller still goes on to the other player.
  ASSERT_TRUE(report.replay && game->ReplayMatch(report.replay));
  game->MatchController()->SetSimulationSpeed(50);
  ASSERT_TRUE(game.RunUntil([&] { return game.InState<Kalvon::SDK::MatchFinishedState>(); }));
  const Kalvon::SDK::MatchController& replayed = *game->MatchController();
  EXPECT_EQ(replayed.Teams()[0]->Score(), stats.teamResults[0]);
  EXPECT_EQ(replayed.Teams()[1]->Score(), stats.teamResults[1]);
  // Equal scores could come about by chance; the same figures for the player's units show that the
  // replay took the same course.
  EXPECT_EQ(base::WriteJson(replayed.Teams()[own]->Stats()[stats.playerId]["units"]), base::WriteJson(counts["units"]));
}

// The name ends up in the name of the test, so it has to be unique and made of letters and digits.
// The action gets the table in the middle of play and may step it itself.
struct Disturbance {
  const char* name;
  std::function<void(TwoConsoles&)> happen;
};

class TwoPrograms : public testing::TestWithParam<Disturbance> {};

TEST_P(TwoPrograms, PlayOneMatchAndBothAreSettledOnce) {
  TwoConsoles table(ShortMatchSeconds);
  table.StartMatch();
  table.Run(20'000);
  GetParam().happen(table);
  table.PlayToTheEnd();

  ASSERT_EQ(table.reports.size(), 1u) << table.Output();
  const std::string matchId = table.reports.begin()->first;
  // ExpectAgreement gives 0 when a replay is missing or the two share no tick, so a positive
  // number shows that something was really compared.
  EXPECT_GT(table.ExpectAgreement(table.reports[matchId]), 0);
  for (ConsolePlayer& player : table.players) player.Kill();  // or one would run the server while this process restarts
  for (ConsolePlayer& player : table.players) ExpectSettledOnceAndReplayable(table, player, matchId);
}

void CutEachLink(TwoConsoles& table) {
  for (ConsolePlayer& player : table.players) {
    // An absence of 1500 ms costs 8 steps of 200 ms. Of the 15 steps that follow, 7 are left for
    // the player to catch up before the other link is cut.
    table.CutLinks(player, 1500);
    table.Run(3000);
  }
}

// The second is brought up to date by one who has himself come back.
void KillEachProgram(TwoConsoles& table) {
  for (ConsolePlayer& player : table.players) {
    player.Kill();
    table.Run(2000);
    player.Start();
    // Start sets the state back to the menu, so this waits until the restarted program reports
    // play again. Only then is the next one killed, and the two are never down together.
    table.RunUntil(&ConsolePlayer::IsPlaying, 10'000);
  }
}

const Disturbance Disturbances[] = {
    {"Undisturbed", [](TwoConsoles&) {}}, {"LinksAreCut", CutEachLink}, {"ProgramsAreKilled", KillEachProgram}};
INSTANTIATE_TEST_SUITE_P(, TwoPrograms, testing::ValuesIn(Disturbances), [](auto& row) { return row.param.name; });

TEST(TwoProgramsAfterwards, PlayARematch) {
  TwoConsoles table(ShortMatchSeconds / 6);
  table.StartMatch();
  table.PlayToTheEnd();
  table.Tell("rematch");  // at the same moment
  // The finished state of the first match may still hold here. Without this wait PlayToTheEnd
  // could take it for the end of the rematch.
  table.RunUntil(&ConsolePlayer::IsPlaying, 10'000);
  table.PlayToTheEnd();

  ASSERT_EQ(table.reports.size(), 2u);
  for (const auto& [id, reports] : table.reports) table.ExpectAgreement(reports);
  table.ann.Send("rematchesleft");
  table.Step();
  EXPECT_THAT(table.ann.output, HasSubstr("Rematches left:2"));
}

TEST(TwoProgramsAfterwards, PlayAgainWhenTheOneThatRanTheServerHasDied) {
  TwoConsoles table;
  table.StartMatch();
  table.Run(3000);
  table.ann.Kill();
  // Asks bob alone and ignores the argument: Kill has emptied ann's state, so a condition on both
  // would never hold and RunUntil would throw.
  table.RunUntil([&](const ConsolePlayer&) { return table.bob.IsAtTheMenu(); }, 5000);

  table.ann.Start();  // and finds that her match has gone
  table.Run(3000);
  table.StartMatch();
}

// ---- A long run, with --gtest_also_run_disabled_tests. The environment may change its figures.

int Setting(const char* name, int otherwise) { return std::getenv(name) ? std::atoi(std::getenv(name)) : otherwise; }

// From the request until both are back at the menu. Whoever has the result leaves, without waiting for the other.
void PlayWhateverHappens(TwoConsoles& table) {
  table.Tell("playmatch ladderOnline");
  // Both may still stand at the menu right after the request, and then the loop below would end
  // before anything had begun.
  table.Run(4000);
  for (std::int64_t time = 0; !table.ann.IsAtTheMenu() || !table.bob.IsAtTheMenu(); time += 4000) {
    ASSERT_LT(time, table.Patience) << table.Output();
    for (ConsolePlayer& player : table.players) {
      if (player.HasFinished()) player.Send("sf");
      // The time grows by 4000 and meets 60'000 exactly after 15 rounds, so a waiting player
      // cancels once. A step that does not divide 60'000 would skip this.
      if (player.IsWaiting() && time == 60'000) player.Send("cancel");  // the other has given up: nobody will come
    }
    table.Run(4000);
  }
  table.Run(6000);
}

TEST(TwoProgramsAfterwards, DISABLED_NeverDisagreeInAHundredMatchesWithCutLinks) {
  TwoConsoles table(Setting("MATCH_SECONDS", 240));
  std::mt19937 random(static_cast<std::uint32_t>(Setting("SEED", 1)));
  // With the defaults 90 * 1000 / 200 = 450, so a playing program is cut about once in 90 seconds.
  // The 150 used outside play comes to about 30 seconds.
  const auto stepsBetweenCuts = static_cast<std::uint32_t>(Setting("CUT_SECONDS", 90) * 1000 / table.StepMs);
  std::map<std::string, int> counts;
  table.afterStep = [&] {
    for (ConsolePlayer& player : table.players) {
      // The few seconds before and after a match would seldom be hit otherwise.
      if (player.IsAtTheMenu() || random() % (player.IsPlaying() ? stepsBetweenCuts : 150) != 0) continue;
      table.CutLinks(player, random() % 3000);
      ++counts[player.IsPlaying() ? "cuts during play" : "cuts before and after"];
    }
  };

  // Only matches that reached play are counted, so a request given up is tried again. A failed
  // ASSERT in PlayWhateverHappens leaves only that function; HasFatalFailure is what stops the
  // loop.
  for (int played = 0; played < Setting("MATCHES", 100) && !HasFatalFailure();) {
    const std::size_t reported = table.reports.size();
    PlayWhateverHappens(table);
    auto foundNoRoom = [](const ConsolePlayer& player) {
      return player.output.find("OnJoinRoomFailed 32758") != std::string::npos;
    };
    const bool bothWereAway = std::ranges::all_of(table.players, foundNoRoom);
    // Empties both outputs, so that the next round searches only its own text. The search for the
    // failed join has to come before this.
    const std::string output = std::exchange(table.ann.output, {}) + std::exchange(table.bob.output, {});
    EXPECT_THAT(output, testing::Not(HasSubstr("CHECKSUM")));
    const bool hasBegun = output.find("MatchGameState\n") != output.npos;
    played += hasBegun;
    if (!hasBegun) ++counts["requests given up before play"];
    if (hasBegun && table.reports.size() == reported) {
      ++counts["matches that ended without a result"];
      EXPECT_TRUE(bothWereAway) << "Only a room that has ended with its last player may cost the result.\n" << output;
    }
  }
  for (const auto& [id, reports] : table.reports) {
    SCOPED_TRACE(id);
    ++counts[reports.size() == 2 ? "matches that both have reported" : "matches that one has reported"];
    if (reports.size() == 2) counts["checksums compared"] += table.ExpectAgreement(reports);
    counts["reports"] += static_cast<int>(reports.size());
  }
  for (ConsolePlayer& player : table.players) {
    Value profile = table.game.Other(player.Profile()).Request("GetPlayer")["payload"]["profile"];
    counts["settlements"] += profile["statistics"]["matches"]["played"].As<int>().value_or(0);
  }
  // Each overheard report must have settled one match in a profile: one too many means a match
  // settled twice, one too few a result that was lost.
  EXPECT_EQ(counts["settlements"], counts["reports"]);
  for (const auto& [what, count] : counts) fmt::print("{:6} {}\n", count, what);
}

}  // namespace
