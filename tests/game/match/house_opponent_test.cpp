/*
 * Checks the opponent that the house sends when a player finds nobody to play with: when it comes,
 * how long it stays and what happens if it cannot start. The first test starts real consoles and
 * follows them through their log files. The next two use a pair of consoles at one table, where
 * bob is started again as the house. The last two call HouseOpponents directly.
 */
#include <gmock/gmock.h>

#include "game/match/house_opponents.h"
#include "platform/base/file.h"
#include "platform/services/state_folder.h"
#include "support/console_process.h"
#include "support/log_lines.h"
#include "support/temporary_folder.h"
#include "two_consoles.h"

namespace {

// Both programs live by the real clock here: this test takes as long as the player waits.
TEST(HouseOpponent, MeetsEveryLonePlayerAndEndsWithHim) {
  TemporaryFolder folder;
  auto awaitLog = [&](const std::string& profile, const std::string& text) {
    const std::filesystem::path file = folder.Path() / "zarnvorda" / profile / "console.log";
    auto isThere = [&] { return base::ReadFile(file).value_or("").find(text) != std::string::npos; };
    // Looks every 100 milliseconds. RunUntil throws when the text does not come in time, which is
    // reported with the text and the file.
    EXPECT_NO_THROW(RunUntil(isThere, [] { usleep(100'000); })) << text << " in " << file;
  };
  {
    ConsoleProcess player(folder.Path(), {});
    player.Write("playmatch ladderOnline\n");
    awaitLog("", "WarmUp -> Playing");
    awaitLog("profiles/bot-rookie2", "WarmUp -> Playing");
    // The first bot is still in its match, so the second player gets another one, with a profile
    // folder of its own ending in -2.
    ConsoleProcess second(folder.Path(), {"--profile", "second"});
    second.Write("playmatch ladderOnline\n");
    awaitLog("profiles/bot-rookie2-2", "WarmUp -> Playing");
    player.Write("leave\n");
    awaitLog("profiles/bot-rookie2", "Shutdown_End");  // he plays one match
  }                                                    // killed
  awaitLog("profiles/bot-rookie2-2", "Shutdown_End");  // before its folder goes
}

TEST(HouseOpponent, WaitsAMinuteForAPlayerWhoseProgramHasDied) {
  TwoConsoles table(300);
  // Bob's ordinary program is ended and started again with --house before the match begins.
  table.bob.Kill();
  table.bob.Start({"--house"});
  table.StartMatch();
  table.ann.Kill();
  // Ann is away for 50 seconds, comes back, and is away again for 55. Together that is more than a
  // minute, so bob still playing shows that the wait begins anew with her return. Another 10
  // seconds make 65, and he gives up with one report.
  table.Run(50'000);
  table.ann.Start();
  table.RunUntil(&ConsolePlayer::IsPlaying, 10'000);
  table.ann.Kill();
  table.Run(55'000);
  EXPECT_TRUE(table.bob.IsPlaying());
  table.Run(10'000);
  EXPECT_TRUE(table.bob.HasFinished());
  EXPECT_EQ(table.reports.size(), 1u);
}

TEST(HouseOpponent, ReportsAtOnceWhenThePlayerHasClosedHisGame) {
  TwoConsoles table(300);
  table.bob.Kill();
  table.bob.Start({"--house"});
  table.StartMatch();
  // A proper quit, unlike a kill, is noticed at once: the report is there after one second, not
  // after a minute.
  table.ann.Quit();
  table.Run(1000);
  EXPECT_EQ(table.reports.size(), 1u);
  table.Run(3000);
  const std::string profile = base::WriteJson(table.game.Other("ann").Request("GetPlayer"));
  // The player who left takes the loss, seen in her own profile as asked from the server.
  EXPECT_THAT(profile, testing::HasSubstr(R"("streak":{"win":0,"lose":1})"));
}

TEST(HouseOpponent, OfAnotherVersionWillNotCome) {
  TemporaryFolder folder;
  const services::StateFolder state(folder.Path() / "zarnvorda/services");
  // Holding the lock under another version's name and listening on the socket makes this test pass
  // for a server of that version.
  const base::Descriptor lock = state.Lock("the version before"), socket = state.Listen();
  Kalvon::ZarnVorda::HouseOpponents opponents({CONSOLE_PROGRAM, folder.Path()});
  const auto bot = base::Value::Map({{"id", "rookie1"}, {"name", "Ann"}});
  // The first call succeeds because the program itself can be started. Only once it has given up
  // does a later call return false, which the loop waits for.
  EXPECT_TRUE(opponents.Start("ladderOnline", bot));
  EXPECT_NO_THROW(RunUntil([&] { return !opponents.Start("ladderOnline", bot); }, [] { usleep(10'000); }));
}

TEST(HouseOpponent, ThatCannotBeStartedIsOneErrorAndMayComeLaterUnlessItsProgramIsGone) {
  using Kalvon::ZarnVorda::HouseOpponents;
  // One names a program that does not exist, the other a real program with a folder that cannot be
  // one. Both log the same single error, but only the second may be tried again, which Start tells
  // by returning true.
  const HouseOpponents::Options gone{.console = "no such program"}, withoutSettings{CONSOLE_PROGRAM, "/dev/null"};
  for (const auto& [options, mayComeLater] : {std::pair(gone, false), std::pair(withoutSettings, true)}) {
    LogLines log;
    EXPECT_EQ(HouseOpponents(options).Start("ladderOnline", {}), mayComeLater);
    EXPECT_THAT(log.Take(), testing::ElementsAre(testing::HasSubstr("No house opponent for ladderOnline")));
  }
}

}  // namespace
