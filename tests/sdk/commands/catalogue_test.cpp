/*
 * Runs the commands that the menu state offers through the game, with nonsense or with no
 * arguments at all. The commands are read from the state itself, so one that is added to the menu
 * is tested without an entry here. The last test checks what some developer commands print and
 * set.
 */
#include <gmock/gmock.h>

#include <set>

#include "platform/base/text.h"
#include "sdk/core/core_config.h"
#include "sdk/user/user.h"
#include "support/started_game.h"

namespace Kalvon::SDK {
namespace {

using testing::HasSubstr;

// The pointers are borrowed from the state's commands and last no longer than those.
std::vector<const CommandInfo*> CommandsOfTheMenu(StartedGame& game) {
  std::vector<const CommandInfo*> commands;
  for (const auto& command : game.State<MenuState>()->Commands()) commands.push_back(&command->Info());
  return commands;
}

std::string WithArguments(const CommandInfo& command, int count, const std::string& argument) {
  // For a count of 2 and the argument 7 this gives the name followed by 7 7; a count of zero gives
  // the bare name.
  std::string instruction(command.Name());
  while (count-- > 0) instruction += " " + argument;
  return instruction;
}

TEST(Catalogue, GivesEveryWordOfTheMenuOneMeaningAndOpensOnlyTheLinksToTheOutside) {
  StartedGame game({.offline = true});
  std::set<std::string_view> external;
  for (const CommandInfo* command : CommandsOfTheMenu(game)) {
    for (std::string_view word : command->Words()) {
      // Compares addresses, so a word claimed by two commands fails for one of them.
      EXPECT_EQ(&game.State<MenuState>()->FindCommand(base::ToLower(word))->Info(), command) << word;
    }
    if (command->allowExternal == AllowExternal::Yes) external.insert(command->Name());
  }
  // The set is sorted, so the names must be listed in alphabetical order.
  EXPECT_THAT(external, testing::ElementsAre("acceptfriendrequest", "joinclan", "rreplay"));
}

// Whatever a command makes of nonsense, it ends, throws nothing, and costs the player nothing.
class Nonsense : public testing::TestWithParam<std::tuple<bool, std::string>> {};

TEST_P(Nonsense, HarmsNoCommandOfTheMenu) {
  auto [offline, argument] = GetParam();
  StartedGame game({.offline = offline, .established = true});
  std::int64_t gems = game.User().Currency().GetCurrencyValue("LG");
  for (const CommandInfo* command : CommandsOfTheMenu(game)) {
    int most = command->minArgsCount + command->optArgsCount;
    std::string usage = fmt::format("{}: {}", command->Name(), command->description);
    // One argument too many must bring up the usage text.
    EXPECT_THAT(game.Do(WithArguments(*command, most + 1, argument)), HasSubstr(usage));
    // Commands without arguments have their turn in the next suite. The command remotefailrate is
    // left out because it would make requests of later commands fail.
    if (most == 0 || command->Name() == "remotefailrate") continue;

    std::string instruction = WithArguments(*command, most, argument);
    SCOPED_TRACE(instruction);
    EXPECT_TRUE(game.Await(game->GameStateManager()->EnqueueInstructionAwaitExecution(instruction))) << game.TakeLog();
  }
  // Lets requests that outlive their command finish before the gems are compared.
  game.Run(2000);
  EXPECT_EQ(game.User().Currency().GetCurrencyValue("LG"), gems);
  game.TakeErrors();
}

// The arguments are an empty text, the smallest 32-bit integer, a mix of format marks, a path and
// a byte that is invalid in UTF-8, and a plain number offline.
INSTANTIATE_TEST_SUITE_P(Catalogue, Nonsense,
                         testing::Values(std::tuple(false, "\"\""), std::tuple(false, "-2147483648"),
                                         std::tuple(false, "\"{}%s/../\xff\""), std::tuple(true, "7")));

class WithoutArguments : public testing::TestWithParam<bool> {};

TEST_P(WithoutArguments, EveryCommandOfTheMenuThatNeedsNoneEnds) {
  // The loop needs the menu and its commands to the end, so those that would leave it are skipped.
  const std::set<std::string_view> leaveTheMenu = {"settings", "play", "rejoinmatch", "shutdown", "restart"};
  StartedGame game({.offline = GetParam()});
  for (const CommandInfo* command : CommandsOfTheMenu(game)) {
    if (command->minArgsCount > 0 || leaveTheMenu.contains(command->Name())) continue;
    // Empties the log, so that a failure shows what this command wrote.
    game.TakeLog();
    EXPECT_TRUE(game.Await(game->GameStateManager()->EnqueueInstructionAwaitExecution(std::string(command->Name()))))
        << game.TakeLog();
  }
  game.Run(2000);
  game.TakeErrors();
}

INSTANTIATE_TEST_SUITE_P(Catalogue, WithoutArguments, testing::Bool());

TEST(DeveloperCommands, ShowTablesAndSetTheFailRate) {
  StartedGame game;
  EXPECT_THAT(game.Do("showstats"), HasSubstr("Stats:  \n GameName: "));
  EXPECT_THAT(game.Do("showstats nothing"), HasSubstr("Stats: nothing \n\n"));
  EXPECT_THAT(game.Do("request.player.segments"), HasSubstr("Segments:\n\n- all\n"));
  EXPECT_THAT(game.Do("compare.stats " + game.Other("rival").Id()), HasSubstr(";0;0"));
  EXPECT_THAT(game.Do("alltests"), HasSubstr("FAILED: 0\nTests result: SUCCESS"));

  game.Do("remotefailrate 30");
  game.Do("remotefailrate abc");
  // The abc must leave the 30 in place. The exchange also sets the rate back to 0.
  EXPECT_EQ(std::exchange(game->Config().remoteFunctionFailRate, 0), 30);
  EXPECT_THAT(game.TakeErrors(), testing::Contains("Couldn't parse abc to int"));
}

}  // namespace
}  // namespace Kalvon::SDK
