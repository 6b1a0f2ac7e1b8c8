#include <gmock/gmock.h>

#include "game/match/house_opponents.h"
#include "platform/base/file.h"
#include "support/console_process.h"
#include "support/log_lines.h"
#include "support/temporary_folder.h"

namespace {

// Both programs live by the real clock here: this test takes as long as the player waits.
TEST(HouseOpponent, MeetsALonePlayerAndEndsWithHim) {
  TemporaryFolder folder;
  auto waitForLog = [&](const std::string& profile, const std::string& text) {
    const std::filesystem::path file = folder.Path() / "zarnvorda" / profile / "console.log";
    for (int looks = 0; looks < 600; ++looks, usleep(100'000)) {
      if (base::ReadFile(file).value_or("").find(text) != std::string::npos) return true;
    }
    return false;
  };
  {
    ConsoleProcess player(folder.Path(), {});
    player.Write("playmatch ladderOnline\n");
    ASSERT_TRUE(waitForLog("", "WarmUp -> Playing"));
    ASSERT_TRUE(waitForLog("profiles/bot-ladderOnline", "WarmUp -> Playing"));
    player.Write("leave\n");
    EXPECT_TRUE(waitForLog("profiles/bot-ladderOnline", "Playing -> Exited")) << "he is free for the next match";
  }  // killed
  EXPECT_TRUE(waitForLog("profiles/bot-ladderOnline", "Shutdown Core!"));
  waitForLog("profiles/bot-ladderOnline", "Shutdown_End");  // before its folder goes
}

TEST(HouseOpponent, ThatCannotBeStartedIsOneError) {
  LogLines log;
  EXPECT_FALSE(Kalvon::ZarnVorda::HouseOpponents({.console = "no such program"}).Start("ladderOnline"));
  EXPECT_THAT(log.Take(), testing::ElementsAre(testing::HasSubstr("No house opponent for ladderOnline")));
}

}  // namespace
