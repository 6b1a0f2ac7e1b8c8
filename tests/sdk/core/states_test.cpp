/*
 * Checks how instructions are split, masked, queued and passed along the chain of game states. An
 * instruction goes to the deepest state first, which hands it to its parent when it has no such
 * command and allows passing up. The fixture hangs a probe state below the menu, whose commands
 * count, wait, fail or log, so that a test can tell what has run. Instructions from outside the
 * app enter through a stricter method than typed ones. The last tests cover replacing states and
 * closing them.
 */
#include <gmock/gmock.h>

#include "platform/base/logger.h"
#include "sdk/core/core_builders.h"
#include "sdk/core/settings_states.h"
#include "sdk/user/user.h"
#include "support/started_game.h"

namespace Kalvon::SDK {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using Words = std::vector<std::string>;

class CommandProbe : public CommandDef {
 public:
  // Suspends until the test sets release and counts only afterwards, so a test decides how long
  // the command is running.
  base::Task<> Wait() {
    co_await release.GetTask();
    ++calls;
  }

  base::TaskSource<> release;
  int calls = 0;
};

class ProbeState : public CoreState {
 public:
  explicit ProbeState(Core& core) : CoreState(core) {
    // The words in the first text all call the same command. The two numbers are the required and
    // the optional arguments: 1, 1 lets count take one or two. count gathers its complaints, so
    // that two bad arguments are reported together, and changes calls only after Check has passed.
    static const CommandInfo rows[] = {
        {"count Tally b", "Counts", "count <n> [<twice>]", 1, 1,
         [](CommandProbe& probe, Arguments args) {
           args.CollectComplaints();
           int count = args.Int(1, "n is a number");
           bool twice = args.Has(2) && args.Bool(2, "twice is true or false");
           args.Check();
           probe.calls += twice ? 2 * count : count;
         }},
        {"rr", "Has a word that links may use", "", 0, 2, [](Core&) { base::Logger::Log("ran"); }},
        {"fail le", "Fails", "", 0, 2, [](Core&) { throw std::runtime_error("no"); }},
        {"slow", "Waits", "", 0, 0, [](CommandProbe& probe) { return probe.Wait(); }},
    };
    AddCommands(rows);
  }

  // The cast is valid only for words whose handler takes a CommandProbe, such as count and slow.
  // The word must exist, since the result is dereferenced.
  CommandProbe& Probe(std::string_view word) const { return static_cast<CommandProbe&>(*FindCommand(word)); }
  bool AllowInstructionsUp() const override { return passesUp; }
  // Set to false, it cuts the probe off from the commands of the states above it.
  bool passesUp = true;
};

struct States : testing::Test {
  // game and manager are initialized before this body runs, so the menu exists when the probe is
  // hung below it.
  States() {
    game.State<MenuState>()->InitNewChildState(manager.BuildGameState<ProbeState>());
    probe = game.State<ProbeState>();
  }

  StartedGame game{{.offline = true}};
  GameStateManager& manager = *game->GameStateManager();
  ProbeState* probe;
};

TEST(InstructionText, SplitsAtBlanksOutsideQuotes) {
  // A quote may open inside a word, and closing it ends the word: a"b c"d gives "ab c" and "d".
  // Blanks alone give an empty list, but an empty text or an unclosed quote gives no result at
  // all.
  const std::pair<const char*, std::optional<Words>> cases[] = {{" a \"b c\"\td", Words{"a", "b c", "d"}},
                                                                {"a\"b c\"d", Words{"ab c", "d"}},
                                                                {"a \"\"", Words{"a", ""}},
                                                                {"  ", Words{}},
                                                                {"", std::nullopt},
                                                                {"a \"b", std::nullopt},
                                                                {"a \"", std::nullopt}};
  for (const auto& [text, words] : cases) EXPECT_EQ(ParseText(text), words) << text;
}

TEST(InstructionText, HidesSecretsHoweverTheyAreTyped) {
  // The command word is recognized after its quotes are removed, and a secret reaches to the end
  // of the text, so "my secret" becomes one ***. Where a quote is left open or encloses the whole
  // line, everything behind the command word is hidden. Instructions without a secret are shown as
  // typed.
  const std::pair<const char*, const char*> cases[] = {{"loginemail a@b.c secret", "loginemail a@b.c ***"},
                                                       {" \"LP\" a@b.c my secret", "LP a@b.c ***"},
                                                       {"re robin a@b.c \"my secret\"", "re robin a@b.c ***"},
                                                       {"addpwd a@b.c secret", "addpwd a@b.c ***"},
                                                       {"le a@b.c \"secret", "le ***"},
                                                       {"\"le a@b.c secret", "le ***"},
                                                       {"\"le a@b.c secret\"", "le ***"},
                                                       {"login\"email\" a@b.c \"secret", "loginemail ***"},
                                                       {"linkfacebook secret", "linkfacebook ***"},
                                                       {"le", "le"},
                                                       {"setalias \"Rob in\" en", "setalias \"Rob in\" en"}};
  for (const auto& [text, shown] : cases) EXPECT_EQ(MaskInstruction(text), shown);
}

TEST_F(States, BadArgumentsGetTheUsageAndChangeNothing) {
  probe->passesUp = false;
  // Wrong numbers of arguments also raise an error, while wrong values only print the usage. 1.5
  // is not whole, 99999999999 does not fit an int and 2 is no truth value.
  for (const char* instruction : {"count", "count 1 true 3", "count 1.5", "count 99999999999", "count 1 2"}) {
    EXPECT_THAT(game.Do(instruction),
                HasSubstr("count: Counts\nSample: count <n> [<twice>]\nAliases: count, Tally, b"));
  }
  EXPECT_THAT(game.Do("count x y"), HasSubstr("n is a number\ntwice is true or false\ncount: Counts"));
  EXPECT_THAT(game.TakeErrors(), ElementsAre("count - Not enough arguments", "count - Too many arguments"));
  EXPECT_EQ(probe->Probe("count").calls, 0);

  // Case does not matter for the word or for True, and a plus sign is accepted: 2 * 3 = 6.
  game.Do("TALLY +3 True");
  EXPECT_EQ(probe->Probe("count").calls, 6);
}

TEST_F(States, AnInstructionGoesUpUntilAStateTakesIt) {
  game.Do("Nonsense");
  // Both states complain, the probe first and then the one above it, and they name the word in
  // lower case.
  EXPECT_THAT(game.TakeErrors(), ElementsAre("Unknown command 'nonsense' in state ProbeState",
                                             HasSubstr("Unknown command 'nonsense' in state ")));
  EXPECT_THAT(game.Do("help setalias"), HasSubstr("Sample: setalias"));
  EXPECT_THAT(game.Do("help SetAl"), HasSubstr("Matching commands for SetAl\nsetalias: "));
  EXPECT_THAT(game.Do("?"), HasSubstr("\nlogindevice: "));

  probe->passesUp = false;
  EXPECT_THAT(game.Do("?"), Not(HasSubstr("logindevice")));
  EXPECT_THAT(game.Do("alias"), Not(HasSubstr("Current Alias")));
  EXPECT_EQ(game.TakeErrors().size(), 1u);

  // count lists b as an alias too, yet b leaves the probe here. The second b is given in the menu,
  // which has no parent to go back to.
  game.Do("b");  // the built-in command keeps its word
  EXPECT_FALSE(game.InState<ProbeState>());
  EXPECT_THAT(game.Do("b"), HasSubstr("Can't go back if there is no parent state"));
}

TEST_F(States, TheQueueWaitsForACommandEvenWhenItsStateHasGone) {
  // Fetched while the state is still there; the command goes on waiting on this object after the
  // probe has exited.
  CommandProbe& slow = probe->Probe("slow");
  base::Task<bool> first = manager.EnqueueInstructionAwaitExecution("slow");
  base::Task<bool> second = manager.EnqueueInstructionAwaitExecution("settings");
  game.Run(500);
  probe->Exit();
  game.Run(500);
  EXPECT_FALSE(second.Done());

  // Lets the first instruction finish. Only then does the second run, and it finds its command
  // although the probe is gone.
  slow.release.Set();
  EXPECT_TRUE(game.Await(first));
  EXPECT_TRUE(game.Await(second));
  EXPECT_TRUE(game.InState<SettingsMenuState>());
}

TEST_F(States, TheQueueOutlivesWhatFailsOrIsDropped) {
  // A thrown exception, an open quote and a text without words all give false and one error, and
  // the queue goes on. le is another word for the failing command, which brings a masked text into
  // the error path.
  for (const char* instruction : {"fail", "le a@b.c secret", "count \"1", "  "}) {
    EXPECT_FALSE(game.Await(manager.EnqueueInstructionAwaitExecution(instruction)));
    EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("Error during command input handling: ")));
  }
  EXPECT_THAT(game.TakeLog(), Not(HasSubstr("secret")));

  probe->CanProcessInstructions = [] { return false; };
  // An instruction that the state refuses is dropped, not kept for later: calls ends at 2 from
  // "count 2" alone, not at 3.
  EXPECT_FALSE(game.Await(manager.EnqueueInstructionAwaitExecution("count 1")));
  probe->CanProcessInstructions = [] { return true; };
  game.Do("count 2");
  EXPECT_EQ(probe->Probe("count").calls, 2);
}

TEST_F(States, FromOutsideOnlyTheLinksOfTheAppRun) {
  // None of these gets into the queue. Besides words that links may not use, this turns down
  // quoted or joined spellings such as "r"r and rr;quit, and an open quote.
  for (const char* text :
       {"shutdown", "afr X", "rreplay X", "\"\" rr", "\"rr shutdown\"", "\"r\"r", "rr \"X", "", "rr;quit"}) {
    EXPECT_FALSE(manager.EnqueueExternalInstruction(text, "deep link")) << text;
  }
  EXPECT_TRUE(manager.AllInstructionsDone());

  // The first word is allowed, so these are accepted, but a line break or semicolon starts no
  // second command. The rest stays an argument, which is why JoinClan complains of too many.
  for (const char* text : {"rr X play", " JoinClan X\nshutdown", "friendrequest X; shutdown"}) {
    EXPECT_TRUE(manager.EnqueueExternalInstruction(text, "deep link")) << text;
  }
  game.Run(1000);
  // rr got in as a word for links, but the probe's own rr is refused when its turn comes, so "ran"
  // is not logged.
  EXPECT_THAT(game.TakeLog(), Not(HasSubstr("\nran\n")));
  EXPECT_FALSE(game->ShutdownRequested());
  EXPECT_THAT(game.TakeErrors(), testing::IsSupersetOf({"Command 'rr' is not allowed from outside the app",
                                                        "JoinClan - Too many arguments"}));
}

TEST_F(States, TheDeepestExitsFirstAndAnExitedStateHasNoSay) {
  MenuState& menu = *game.State<MenuState>();
  probe->InitNewChildState(manager.BuildGameState<LoginState>());
  Words seen;
  auto login = probe->ChildState()->EventOnExitState.Add([&] { seen.push_back("login exits"); });
  auto own = probe->EventOnExitState.Add([&] { seen.push_back("probe exits"); });
  auto child = menu.EventChildChanged.Add([&](CoreState* state) { seen.push_back(state ? state->Name() : "none"); });
  // The login state is the deepest one and thus nobody's parent.
  EXPECT_EQ(manager.GetParentState<LoginState>(), nullptr);

  // Called on the login state but naming ProbeState, this removes both, the deeper one first. The
  // probe's parent, the menu, stays and gets the settings as its child.
  probe->ChildState()->ChangeStateKeepParent<ProbeState>(manager.BuildGameState<SettingsMenuState>());
  // The probe has already exited, so its request has no effect and the login state does not
  // appear.
  probe->ChangeStateKeepParent(manager.BuildGameState<LoginState>());
  EXPECT_THAT(seen, ElementsAre("login exits", "probe exits", "none", "SettingsMenuState", "SettingsMenuState"));
  EXPECT_EQ(manager.GetDeepestState(), game.State<SettingsMenuState>());
}

TEST(StateBuilder, PutsTheGamesClassWithItsViewInPlaceOfTheSdks) {
  struct OwnSettings : SettingsMenuState {
    using SettingsMenuState::SettingsMenuState;
  };
  int views = 0;
  auto prepare = [&](Core& core) {
    core.Builders().SetupGameStateBuilderEvent.Add(core, [&](GameStateBuilder& builder) {
      builder.RegisterBuilder<SettingsMenuState>([](Core& owner) { return std::make_unique<OwnSettings>(owner); });
      // The view follows the class that was built, not the one that was asked for. If this one ran
      // as well, views would end above 100.
      builder.SetViewInitialization<SettingsMenuState>([&](SettingsMenuState&) { views += 100; });
      builder.SetViewInitialization<OwnSettings>([&](OwnSettings&) { ++views; });
    });
  };
  // Queued before there is a game, and carried out once it has started.
  GameStateManager::QueueBootInstruction("settings");
  StartedGame game({.offline = true, .prepare = prepare});
  EXPECT_TRUE(game.InState<OwnSettings>());
  EXPECT_EQ(views, 1);
}

TEST(PlayerSettings, CloseWhenANewAliasHasBeenAccepted) {
  StartedGame game;
  game.Do("settings");
  game.Do("playersettings");
  // This alias is not accepted, so the state stays open; only the next one closes it.
  game.Do("setalias ab en");
  EXPECT_TRUE(game.InState<PlayerSettingsState>());
  game.Do("setalias Robin en");
  EXPECT_FALSE(game.InState<PlayerSettingsState>());
  game.Do("paysetalias Robina en");
  EXPECT_TRUE(game.InState<SettingsMenuState>());
  // Each also holds for an empty list, so this only rules out errors of another kind.
  EXPECT_THAT(game.TakeErrors(), testing::Each(HasSubstr("Unknown command")));
}

}  // namespace
}  // namespace Kalvon::SDK
