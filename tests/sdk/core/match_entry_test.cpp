/*
 * Checks what may happen before, during and after a match. A restart and a main menu callback
 * asked for during a match are held back until it has been exited, whereas a shutdown completes in
 * the middle of one. The last test has the core run named match tests, which a builder supplies,
 * and looks at the results and at how overlapping or unknown runs are refused.
 */
#include "game/console/headless_app.h"
#include "platform/base/main_queue.h"
#include "sdk/core/base_match_test.h"
#include "sdk/core/connection_monitor.h"
#include "sdk/match/plain_game.h"

namespace Kalvon::SDK {
namespace {

using AppPhase = ZarnVorda::HeadlessApp::Phase;

TEST(MatchEntry, ARestartAndALinkWaitForTheEndOfTheMatch) {
  PlainGame game;
  ASSERT_TRUE(game->RequestNewMatch("localTraining"));
  // The first request already blocks a second one, before the match has reached Playing.
  EXPECT_FALSE(game->RequestNewMatch("localTraining"));
  EXPECT_THAT(game.TakeErrors(), ElementsAre("Cannot request new match before exiting previous match!"));
  game.WaitFor(EState::Playing);

  int links = 0;
  game->ExecuteAtMainMenu([&] { ++links; });
  game->RequestRestart();
  game.Run(1000);
  EXPECT_EQ(game.App().GetPhase(), AppPhase::Running);
  EXPECT_EQ(game->ConnectionMonitor()->Status(), ConnectionMonitor::EState::Offline);
  EXPECT_EQ(links, 0);

  game->ExitCurrentMatch();
  // One frame after the exit is enough for both: the callback has run once and the app is
  // stopping.
  game.Frame();
  EXPECT_EQ(links, 1);
  EXPECT_EQ(game.App().GetPhase(), AppPhase::Stopping);
}

TEST(MatchEntry, AShutdownSucceedsInTheMiddleOfAMatch) {
  for (bool offline : {false, true}) {
    PlainGame game({.offline = offline});
    game->RequestNewMatch("localTraining");
    game.WaitFor(EState::Playing);
    // The awaited shutdown must also have removed the core, with and without offline mode.
    EXPECT_TRUE(game.Await(game->Shutdown()));
    EXPECT_EQ(Core::Instance(), nullptr);
  }
}

// Does what its name says.
class NamedMatchTest : public BaseMatchTest {
 public:
  using BaseMatchTest::BaseMatchTest;

  bool Init() override { return GetCore().RequestNewMatch("localTraining"); }
  base::Task<> Run() override {
    co_await base::MainQueue::Delay(100);
    Verify(TestName() == "passes", "its name");
  }
};

class BuildersWithMatchTests : public PlainBuilders {
  std::vector<MatchTestDefinition> GetMatchTestDefinitions() override {
    // Both definitions share this factory; the name passed on decides whether Verify succeeds.
    auto create = [](Core& core, std::string name) { return std::make_unique<NamedMatchTest>(core, name); };
    return {{"fails", create}, {"passes", create}};
  }
};

TEST(MatchEntry, RunsOneMatchTestAtATimeAndCountsTheResults) {
  StartedGame game({.offline = true, .builders = [] { return std::make_unique<BuildersWithMatchTests>(); }});
  // The task is kept without being awaited, so the run is still going when the next line asks for
  // another test and gets an exception.
  base::Task<bool> all = game->RunAllMatchTests();
  EXPECT_THROW(game.Await(game->RunMatchTest("passes")), std::exception);
  // One failure makes the whole result false, but the other test still runs and is counted.
  EXPECT_FALSE(game.Await(all));
  EXPECT_THAT(game.TakeLog(), HasSubstr("TOTAL TESTS OK: 1  FAILED: 1"));
  EXPECT_THAT(game.TakeErrors(), ElementsAre("[TEST-fails] [FAIL] its name"));

  EXPECT_THROW(game.Await(game->RunMatchTest("unknown")), std::exception);
  EXPECT_TRUE(game.Await(game->RunMatchTest("passes")));
  EXPECT_TRUE(game.InState<MenuState>());
}

}  // namespace
}  // namespace Kalvon::SDK
