/*
 * Runs the console as a separate process, types commands into it and judges its output, exit
 * status and log. Typed covers one whole session from start to end, and sessions given the same
 * folder share a player, which is how the tests see what was kept. The last test also runs a game
 * in this process, whose player and server the console then meets.
 */
#include <gmock/gmock.h>

#include "platform/base/file.h"
#include "platform/base/folders.h"
#include "sdk/user/user.h"
#include "server/server.h"
#include "support/console_process.h"
#include "support/started_game.h"
#include "support/temporary_folder.h"

namespace {

using testing::HasSubstr;
using testing::Not;

ConsoleProcess::Ending Typed(const std::filesystem::path& folder, const std::string& lines,
                             std::vector<std::string> arguments = {}) {
  ConsoleProcess console(folder, std::move(arguments));
  console.Write(lines);
  return console.Finish();
}

TEST(Console, ShowsStatesAndAnswersAndKeepsThePlayer) {
  TemporaryFolder folder;
  // The empty line must pass without any output, and the alias asked for after the restart must
  // still be the one set before it.
  auto first = Typed(folder.Path(), "setalias Robin en\n\nsettings\nwait SettingsMenuState\nback\nrestart\nalias");
  EXPECT_EQ(first.status, 0);
  EXPECT_EQ(first.output,
            "-- ZarnMenuState\n-- ZarnMenuState > SettingsMenuState\n-- ZarnMenuState\n"
            "warning: RESTART requested!\nwarning: RESTART NOW!!\n-- ZarnMenuState\nCurrent Alias: Robin\n");

  // A wait for an unknown state is answered with a usage sample and does not block the session.
  // The sr after quit must not run, hence no skill rating in the output.
  auto second = Typed(folder.Path(), "loginemail a@b.example hunter22\nwait nothing\nalias\nquit\nsr\n");
  EXPECT_EQ(second.status, 0);
  EXPECT_THAT(second.output, HasSubstr("Sample: wait"));
  EXPECT_THAT(second.output, HasSubstr("Current Alias: Robin"));
  EXPECT_THAT(second.output, Not(HasSubstr("skill rating")));

  std::filesystem::path profile = folder.Path() / "zarnvorda";
  std::string log = base::ReadFile(profile / "console.log").value();
  // The log keeps the typed command but with the password masked, and the device id must not
  // appear in it either.
  EXPECT_THAT(log, HasSubstr("[INPUT] loginemail a@b.example ***"));
  EXPECT_THAT(log, Not(HasSubstr("hunter22")));
  EXPECT_THAT(log, Not(HasSubstr(base::DeviceId(profile))));
}

TEST(Console, PassesNoControlCharactersOfPlayersToTheTerminal) {
  TemporaryFolder folder;
  // The escape character that would let the description clear the screen comes out as U+FFFD,
  // while the two-byte ż before it stays whole.
  EXPECT_THAT(Typed(folder.Path(), "createclan Owls \"ż\x1b[2J\" true 0\nshowuserclan\n").output,
              HasSubstr("Description: ż\uFFFD[2J"));
}

TEST(Console, JoinsTheServerOfAnotherProgramStepByStep) {
  StartedGame game;
  std::string rivalId = game.Other("rival").Id();
  ConsoleProcess rival(game.Folder(), {"--profile", "rival", "--stepped"});
  rival.Send("acceptfriendrequest " + game.User().PlayFabId());
  // Twenty short waits, sent one by one, keep the rival running for a while after the command
  // before its input ends.
  for (int i = 0; i < 20; ++i) rival.Send("wait 0.05");
  EXPECT_EQ(rival.Finish().status, 0);

  auto friends = game.Await(game.User().GetFriendList());
  ASSERT_EQ(friends.size(), 1u);
  EXPECT_EQ(friends[0].accountId, rivalId);

  // The ban is set while the rival's console is not running; its next start must show the reason
  // and end with status 1.
  game.WithServer([&](services::IBackend& backend) { server::Ban(backend, rivalId, "Cheating", 0); });
  auto banned = Typed(game.Folder(), "alias\n", {"--profile", "rival"});
  EXPECT_EQ(banned.status, 1);
  EXPECT_THAT(banned.output, HasSubstr("This account is banned.\nCheating"));
}

}  // namespace
