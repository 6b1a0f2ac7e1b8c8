#include <gmock/gmock.h>

#include "game/match/house_opponents.h"
#include "platform/base/file.h"
#include "support/console_process.h"
#include "support/log_lines.h"
#include "support/temporary_folder.h"

namespace {

// Both programs live by the real clock here: this test takes as long as the player waits.
TEST(HouseOpponent, MeetsEveryLonePlayerAndEndsWithHim) {
  TemporaryFolder folder;
  auto awaitLog = [&](const std::string& profile, const std::string& text) {
    const std::filesystem::path file = folder.Path() / "zarnvorda" / profile / "console.log";
    auto isThere = [&] { return base::ReadFile(file).value_or("").find(text) != std::string::npos; };
    EXPECT_NO_THROW(RunUntil(isThere, [] { usleep(100'000); })) << text << " in " << file;
  };
  {
    ConsoleProcess player(folder.Path(), {});
    player.Write("playmatch ladderOnline\n");
    awaitLog("", "WarmUp -> Playing");
    awaitLog("profiles/bot-rookie2", "WarmUp -> Playing");
    ConsoleProcess second(folder.Path(), {"--profile", "second"});
    second.Write("playmatch ladderOnline\n");
    awaitLog("profiles/bot-rookie2-2", "WarmUp -> Playing");
    player.Write("leave\n");
    awaitLog("profiles/bot-rookie2", "Shutdown_End");  // he plays one match
  }                                                    // killed
  awaitLog("profiles/bot-rookie2-2", "Shutdown_End");  // before its folder goes
}

TEST(HouseOpponent, ThatCannotBeStartedIsOneError) {
  LogLines log;
  EXPECT_FALSE(Kalvon::ZarnVorda::HouseOpponents({.console = "no such program"}).Start("ladderOnline", {}));
  EXPECT_THAT(log.Take(), testing::ElementsAre(testing::HasSubstr("No house opponent for ladderOnline")));
}

}  // namespace
