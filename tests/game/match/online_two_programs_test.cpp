#include "sdk/match/match_controller.h"
#include "sdk/match/match_states.h"
#include "sdk/user/user.h"
#include "two_consoles.h"

namespace {

using base::Value;
using testing::HasSubstr;

constexpr std::int32_t ShortMatchSeconds = 20;

// This process takes the player's place after him, and looks at what he has got.
void ExpectSettledOnceAndReplayable(TwoConsoles& table, ConsolePlayer& player, const std::string& matchId) {
  SCOPED_TRACE(player.Profile());
  player.Kill();
  StartedGame& game = table.game;
  game.SwitchTo(player.Profile());
  const MatchReport& report = table.reports.at(matchId).at(game.User().UserID());
  const Kalvon::SDK::MatchStats stats(report.stats);
  const std::size_t own = stats.teams[0].members[0].id == stats.playerId ? 0 : 1;
  const bool won = stats.teamResults[own] > stats.teamResults[1 - own];

  EXPECT_EQ(game.User().Statistics()["matches.played"].As<int>(), 1);
  EXPECT_EQ(game.User().Statistics()["matches.won"].As<int>().value_or(0), won);
  EXPECT_EQ(game.User().SkillRating() > 0, won);
  const Value counts = stats.GetUserStatistics(std::to_string(own), stats.playerId);
  int cardsPlayed = 0;
  for (const auto& [card, deeds] : counts["cards"].Entries()) cardsPlayed += deeds["play"].As<int>().value_or(0);
  EXPECT_GT(cardsPlayed, 0);
  EXPECT_EQ(game.User().Statistics()["play"].As<int>(), cardsPlayed);

  game.Await(game.User().RequestMatchesReplay({}));
  ASSERT_EQ(game.User().Matches()->size(), 1u);
  EXPECT_EQ(game.User().Matches()->front().matchId, matchId);

  ASSERT_TRUE(report.replay && game->ReplayMatch(report.replay));
  game->MatchController()->SetSimulationSpeed(50);
  ASSERT_TRUE(game.RunUntil([&] { return game.InState<Kalvon::SDK::MatchFinishedState>(); }));
  const Kalvon::SDK::MatchController& replayed = *game->MatchController();
  EXPECT_EQ(replayed.Teams()[0]->Score(), stats.teamResults[0]);
  EXPECT_EQ(replayed.Teams()[1]->Score(), stats.teamResults[1]);
  EXPECT_EQ(base::WriteJson(replayed.Teams()[own]->Stats()[stats.playerId]["units"]), base::WriteJson(counts["units"]));
}

struct Disturbance {
  const char* name;
  std::function<void(TwoConsoles&)> happen;
};

class TwoPrograms : public testing::TestWithParam<Disturbance> {};

TEST_P(TwoPrograms, PlayOneMatchAndBothAreSettledOnce) {
  TwoConsoles table(ShortMatchSeconds);
  table.StartMatch();
  table.Run(15'000);
  GetParam().happen(table);
  table.PlayToTheEnd();

  ASSERT_EQ(table.reports.size(), 1u) << table.Output();
  const std::string matchId = table.reports.begin()->first;
  EXPECT_GT(table.ExpectAgreement(table.reports[matchId]), 0);
  for (ConsolePlayer& player : table.players) ExpectSettledOnceAndReplayable(table, player, matchId);
}

void CutEachLink(TwoConsoles& table) {
  for (ConsolePlayer& player : table.players) {
    table.CutLinks(player);
    table.Run(3000);
  }
}

// The second is brought up to date by one who has himself come back.
void KillEachProgram(TwoConsoles& table) {
  for (ConsolePlayer& player : table.players) {
    player.Kill();
    table.Run(2000);
    player.Start();
    table.RunUntil(&ConsolePlayer::IsPlaying, 10'000);
  }
}

const Disturbance Disturbances[] = {
    {"Undisturbed", [](TwoConsoles&) {}}, {"LinksAreCut", CutEachLink}, {"ProgramsAreKilled", KillEachProgram}};
INSTANTIATE_TEST_SUITE_P(, TwoPrograms, testing::ValuesIn(Disturbances), [](auto& row) { return row.param.name; });

TEST(TwoProgramsAfterwards, PlayARematch) {
  TwoConsoles table(ShortMatchSeconds / 2);
  table.StartMatch();
  table.PlayToTheEnd();
  table.Tell("rematch");  // at the same moment
  table.RunUntil(&ConsolePlayer::IsPlaying, 10'000);
  table.PlayToTheEnd();

  ASSERT_EQ(table.reports.size(), 2u);
  for (const auto& [id, reports] : table.reports) table.ExpectAgreement(reports);
  table.ann.Send("rematchesleft");
  table.Step();
  EXPECT_THAT(table.ann.output, HasSubstr("Rematches left:2"));
  EXPECT_THAT(table.ann.output + table.bob.output, testing::Not(HasSubstr("error: ")));
}

TEST(TwoProgramsAfterwards, PlayAgainWhenTheOneThatRanTheServerHasDied) {
  TwoConsoles table;
  table.StartMatch();
  table.Run(3000);
  table.ann.Kill();
  table.RunUntil([&](const ConsolePlayer&) { return table.bob.IsAtTheMenu(); }, 5000);

  table.ann.Start();  // and finds that her match has gone
  table.Run(3000);
  table.StartMatch();
}

// A long run: --gtest_also_run_disabled_tests. Links are cut from the request to the result.
TEST(TwoProgramsAfterwards, DISABLED_NeverDisagreeInAHundredMatchesWithCutLinks) {
  auto setting = [](const char* name, int otherwise) {
    return std::getenv(name) ? std::atoi(std::getenv(name)) : otherwise;
  };
  TwoConsoles table(setting("MATCH_SECONDS", 240));
  std::mt19937 random(static_cast<std::uint32_t>(setting("SEED", 1)));
  std::map<std::string, int> counts;
  table.afterStep = [&] {
    for (ConsolePlayer& player : table.players) {
      // The few seconds before and after a match would seldom be hit otherwise.
      if (player.IsAtTheMenu() || random() % (player.IsPlaying() ? 200 : 100) != 0) continue;
      table.CutLinks(player);
      ++counts[player.IsPlaying() ? "cuts during play" : "cuts before and after"];
    }
  };

  while (std::ssize(table.reports) < setting("MATCHES", 100)) {
    ++counts["requests"];
    table.Tell("playmatch ladderOnline");
    table.Run(1000);
    // Whoever has lost his opponent before the start would search for ever.
    std::int64_t waited = 0;
    table.RunUntil([&](const ConsolePlayer& player) {
      if (player.IsWaiting() && (waited += table.StepMs) % 90'000 == 0)
        table.players[&player - table.players].Send("cancel");
      return player.IsAtTheMenu() || player.HasFinished();
    });
    table.Run(8000);
    for (ConsolePlayer& player : table.players) {
      if (player.HasFinished()) player.Send("exit");
      EXPECT_THAT(std::exchange(player.output, {}), testing::Not(HasSubstr("CHECKSUM")));
    }
    table.RunUntil(&ConsolePlayer::IsAtTheMenu);
    table.Run(2000);
  }

  for (const auto& [id, reports] : table.reports) {
    SCOPED_TRACE(id);
    ++counts[reports.size() == 2 ? "matches that both have reported" : "matches that one has finished alone"];
    if (reports.size() == 2) counts["checksums compared"] += table.ExpectAgreement(reports);
    for (const auto& [user, report] : reports) counts["reports sent"] += report.timesSent, ++counts["reports"];
  }
  for (ConsolePlayer& player : table.players) {
    Value profile = table.game.Other(player.Profile()).Request("GetPlayer")["payload"]["profile"];
    counts["settlements"] += profile["statistics"]["matches"]["played"].As<int>().value_or(0);
  }
  EXPECT_EQ(counts["settlements"], counts["reports"]);
  for (const auto& [what, count] : counts) fmt::print("{:6} {}\n", count, what);
}

}  // namespace
