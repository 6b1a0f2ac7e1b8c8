// The SDK's scenarios in the whole game: each starts the app core in its first scene, and all of it is torn down after.

#include <dlfcn.h>
#include <gmock/gmock.h>

#include "client/app/core/app_core.h"
#include "client/devtools/click_emulator.h"
#include "client/devtools/test_log_handler.h"
#include "client/started_client.h"
#include "game/devtools/self_tests.h"
#include "platform/base/main_queue.h"
#include "sdk/match/match_controller.h"

namespace Kalvon::SDK::Tests {
namespace {

using ZarnVorda::ClientProgram;
using ZarnVorda::UnityCore;

// The scenarios of TestsLogic are coroutines that move on only while the game runs. This fixture
// supplies their hooks, InitCore and RunLogout, and Play turns the end of a scenario into a test
// result.
class TestsMain : public testing::Test, public TestsLogic {
 protected:
  static constexpr double kTimeoutSeconds = 200;

  TestsMain() {
    // Set before Begin, so that the first scene waits for InitCore and does not start the app core
    // on its own.
    ClientProgram::Get().startsByHand = true;
    game.Begin();
  }
  ~TestsMain() override { EndLifetime(); }

  void TearDown() override {
    Play(RunLogout());
    EXPECT_EQ(Core::Instance(), nullptr);
  }

  // A lone "-offlinemode" means offline; of two arguments the second is the device id; otherwise
  // the id is empty. Both choices are written at each start, so none is left over from the one
  // before, and they must stand before InitUnityCore is called.
  base::Task<> InitCore(InitArgs args) override {
    if (Core::Instance()) co_await RunLogout();
    do {
      co_await base::MainQueue::Delay(50);
    } while (!UnityCore::HasInstance());
    ClientProgram& program = ClientProgram::Get();
    program.choices.offline = args == InitArgs{"-offlinemode"};
    program.choices.deviceId = args.size() == 2 ? args[1] : "";
    UnityCore::Instance()->InitUnityCore();
    while (!program.GameInitFinished()) co_await base::MainQueue::Delay(50);
  }

  // A reset ends every system, and opens the first scene again, whose app core now waits to be started.
  base::Task<> RunLogout() override {
    co_await UnityCore::ResetGame();
    co_await TestsLogic::RunLogout();
  }

  template <class T>
  void Play(const base::Task<T>& scenario) {
    // Runs the game until the coroutine is done or 200 seconds are over. Result throws again what
    // the scenario threw, and the catch makes a failure of it. ASSERT and FAIL leave only Play, so
    // a test with several scenarios goes on to the next.
    ASSERT_TRUE(game.WaitUntil([&] { return scenario.Done(); }, kTimeoutSeconds)) << "The scenario has not ended";
    try {
      scenario.Result();
    } catch (const std::exception& error) {
      FAIL() << "TestException: " << error.what();
    }
  }

  StartedClient game{{.start = false}};
  TestRunnerLogHandler logHandler;
};

using ClanTests = TestsMain;
using CoreBasicTests = TestsMain;
using UnityMouseTests = TestsMain;

class OfflineBasicTests : public TestsMain {
  void TearDown() override {
    TestsMain::TearDown();
    // Checked after the base has logged out, so errors from the logout count too. Each also
    // accepts an empty list.
    EXPECT_THAT(game.TakeErrors(), testing::Each("No stores to show!"));
  }
};

// One test: its steps share two players and a clan, and tests may run in any order and process.
TEST_F(ClanTests, LifeOfAClan) {
  Play(CreateClanLogic());
  Play(SecondUserSearchAndJoinClanLogic());
  Play(GetClanMembersLogic());
  Play(FirstPlayerQuitClanLogic());
  Play(SecondPlayerQuitClanLogic());
  Play(SearchEmptyClanLogic());
}

TEST_F(CoreBasicTests, TestInitGameState) { Play(TestInitGameStateLogic()); }
TEST_F(CoreBasicTests, TestOfflineModeNotSet) { Play(TestOfflineModeNotSetLogic()); }
TEST_F(CoreBasicTests, TestInitCore) { Play(TestInitCoreLogic()); }
TEST_F(CoreBasicTests, TestStartLocalMatch) { Play(TestStartLocalMatchLogic()); }
TEST_F(CoreBasicTests, TestExitLocalMatch) { Play(TestExitLocalMatchLogic()); }
TEST_F(CoreBasicTests, TestStartBotVsBotMatch) { Play(TestStartBotVsBotMatchLogic()); }
TEST_F(CoreBasicTests, TestSetAlias) { Play(TestSetAliasLogic()); }

TEST_F(OfflineBasicTests, TestOfflineModeSet) { Play(TestOfflineModeSetLogic()); }
TEST_F(OfflineBasicTests, TestInitCore) { Play(TestOfflineInitCoreLogic()); }

TEST_F(UnityMouseTests, StartAMatch) {
  ZarnVorda::UIPointerClickEmulator clickEmulator;
  Play(WaitInitMainMenu());
  game.Wait(3);
  EXPECT_THROW(clickEmulator.PressButton("PlayLocalButton", false), std::runtime_error) << "it knows no button yet";

  // A canvas of a higher order is laid over the menu, and the step lets it take effect before the
  // click. Once it is inactive, the same press has to go through.
  engine::Object& panel = game.OpenObject("ui/Dim");
  engine::Canvas& over = panel.Add<engine::Canvas>();
  over.overrideSorting = true;
  over.sortingOrder = 5000;
  game.Step();
  EXPECT_THROW(clickEmulator.PressButton("PlayLocalButton", true), std::runtime_error) << "it is covered";
  panel.SetActive(false);

  ASSERT_TRUE(clickEmulator.PressButton("PlayLocalButton", true)) << "The button is duplicated!";
  game.Wait(3);
  ASSERT_TRUE(GetCore().MatchController()) << "MatchController is null!";
  EXPECT_EQ(GetCore().MatchController()->State(), MatchController::EState::Playing) << "Match State is not Playing!";
}

// Only a release passes. Which build this is, the running program tells, not the flag that the scenario goes by.
TEST(ReleaseModeTestsUnity, TestReleaseMode) {
  // The symbol belongs to the runtime of AddressSanitizer, so finding it in the process marks a
  // checked build.
  if (dlsym(RTLD_DEFAULT, "__asan_init")) {
    ASSERT_THROW(ReleaseModeTests::TestReleaseModeLogic(), TestFailure) << "A checked build passes for a release";
    GTEST_SKIP() << "Build is in debug mode!";
  }
  ReleaseModeTests::TestReleaseModeLogic();
}

TEST(TestRunnerLogHandler, PassesErrorsOnAsWarnings) {
  struct Former : engine::LogHandler {
    void LogFormat(engine::LogKind kind, const engine::Object*, const std::string& text) override {
      lines.push_back(fmt::format("{}: {}", base::NameOf(kind), text));
    }
    void LogException(const std::string&, const engine::Object*) override { ADD_FAILURE(); }
    std::vector<std::string> lines;
  } former;
  engine::Harness engine;
  // Former has to be in place before the handler is made, since the handler passes its lines on to
  // it. It is replaced only after the inner scope has ended the handler.
  engine::LogHandler* before = engine::SetLogHandler(&former);
  {
    TestRunnerLogHandler handler;
    handler.LogFormat(engine::LogKind::Error, nullptr, "[Error] a");
    handler.LogFormat(engine::LogKind::Log, nullptr, "[Error] b");
    handler.LogException("c", nullptr);
  }
  engine::SetLogHandler(before);
  // The error becomes a warning with a coloured mark, while the plain line keeps its text although
  // it begins with the same [Error]. The exception has to come through LogFormat, as Former fails
  // on LogException.
  EXPECT_THAT(former.lines, testing::ElementsAre("Warning: <color=red><b>[Error]</b></color> a", "Log: [Error] b",
                                                 "Warning: <color=red><b>[Exception]</b></color> c"));
}

}  // namespace
}  // namespace Kalvon::SDK::Tests
