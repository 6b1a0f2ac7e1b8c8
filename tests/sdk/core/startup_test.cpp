/*
 * Drives a complete game from its launch to the menu or to one of its endings. The tests steer it
 * through two hooks: prepare gets each new core, and intercept sees the backend requests and may
 * answer in the server's place, while an empty answer lets a request pass. Launch only sets the
 * start going and needs Run or RunUntil to move it along; Start goes on to the menu. Hooks that
 * must see the start itself are set on a game made with start = false.
 */
#include <gmock/gmock.h>

#include "game/console/headless_app.h"
#include "platform/base/clock.h"
#include "platform/base/json.h"
#include "platform/base/json_tools.h"
#include "platform/services/hub.h"
#include "sdk/backend/backend_client.h"
#include "sdk/core/clock.h"
#include "sdk/core/connection_monitor.h"
#include "sdk/core/core_config.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/user.h"
#include "server/server.h"
#include "support/started_game.h"

namespace Kalvon::SDK {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using Ending = ZarnVorda::HeadlessApp::Ending;
using Phase = ZarnVorda::HeadlessApp::Phase;
using Answered = std::optional<services::Outcome<Value>>;

// Reads the number behind each mark in log order. atoi stops at the first character that is no
// digit, so "100% Shutdown_End" gives 100.
std::vector<int> StagesIn(const std::string& log) {
  std::vector<int> stages;
  const std::string mark = "[CORE STATUS] ";
  for (std::size_t at = log.find(mark); at != log.npos; at = log.find(mark, at + 1)) {
    stages.push_back(std::atoi(log.c_str() + at + mark.size()));
  }
  return stages;
}

// Returns only when the app has ended, so the test must have caused an ending. It also checks that
// the core is gone by then, for every ending that is tested through it.
Ending RunToTheEnd(StartedGame& game) {
  game.RunUntil([&] { return game.App().GetPhase() == Phase::Ended; });
  EXPECT_EQ(Core::Instance(), nullptr);
  return game.App().GetEnding();
}

Ending LaunchAndRunToTheEnd(StartedGame& game) {
  game.Launch();
  return RunToTheEnd(game);
}

bool Asks(const services::Request& request, std::string_view name) {
  return request.arguments["name"].As<std::string_view>() == name;
}

// The JSON travels as text inside the answer, not as a nested value.
Answered Envelope(const std::string& json) { return Value::Map({{"returnText", json}}); }

TEST(StartUp, TakesANewPlayerToTheMenuAndKnowsHimAfterARestart) {
  StartedGame game;
  EXPECT_TRUE(game.InState<MenuState>());
  // The order matters as much as the numbers: 74 comes after 75 and 76, and 57 is not reached.
  EXPECT_THAT(StagesIn(game.TakeLog()), ElementsAre(1, 42, 43, 44, 45, 46, 47, 48, 49, 50, 51, 52, 53, 54, 55, 56, 58,
                                                    59, 60, 61, 62, 63, 70, 71, 72, 75, 76, 74, 83));
  EXPECT_EQ(game->ConnectionMonitor()->Status(), ConnectionMonitor::EState::Healthy);
  std::string id = game.User().PlayFabId();

  game.Do("setalias Robin en");
  // The old core is gone afterwards, so alias and id must have been loaded again.
  game.Restart();
  EXPECT_EQ(game.User().Alias(), "Robin");
  EXPECT_EQ(game.User().PlayFabId(), id);

  std::string otherId = game.Other("second").Id();
  EXPECT_NE(otherId, id);
  game.SwitchTo("second");
  EXPECT_EQ(game.User().PlayFabId(), otherId);
}

TEST(StartUp, AsksNobodyInOfflineMode) {
  StartedGame game({.offline = true, .start = false});
  int requests = 0;
  // Counts the request and gives no answer of its own. It is set before Start, so requests made
  // while starting would count too.
  game.intercept = [&](const services::Request&) { return ++requests, Answered(); };
  game.Start();
  // Lets a whole day pass, so that work done at intervals would show up as requests.
  game.JumpDays(1);
  EXPECT_TRUE(game.InState<MenuState>());
  EXPECT_EQ(game->OnlineMatchSession(), nullptr);
  EXPECT_GT(game.User().GetDeckCount(), 0);
  EXPECT_EQ(requests, 0);
}

TEST(StartUp, EndsForABannedAccountBeforeItLoadsAnything) {
  int failures = 0;
  StartedGame game({.prepare = [&](Core& core) { core.OnCoreInitializationFailed.Add(core, [&] { ++failures; }); }});
  // The account has to exist before it can be banned, so the first run creates it and is then
  // stopped.
  std::string id = game.User().PlayFabId();
  game.Stop();
  game.WithServer([&](services::IBackend& backend) { server::Ban(backend, id, "Cheating", 0); });
  // Throws away the log of the first run, whose stages would otherwise be found below.
  game.TakeLog();

  EXPECT_EQ(LaunchAndRunToTheEnd(game), Ending::Banned);
  EXPECT_THAT(game.App().EndingText(), HasSubstr("Cheating"));
  // Start-up breaks off after 45 and goes straight to the shutdown stages 99 and 100. A ban is no
  // failed initialization, so the failure event stays silent.
  EXPECT_THAT(StagesIn(game.TakeLog()), ElementsAre(1, 42, 43, 44, 45, 99, 100));
  EXPECT_EQ(failures, 0);
  game.TakeErrors();
}

TEST(StartUp, IsRefusedBySettings) {
  struct Case {
    const char* settings;
    Ending ending;
    const char* error;
  };
  // A null error means that no error text is checked. The last two cases differ only in the
  // upgrade messages, and that alone turns the ending from UpgradeNeeded into InvalidConfig.
  const Case cases[] = {
      {R"({"maintenancestarttime": "2026-03-11T11:00:00Z", "maintenanceendtime": "2026-03-11T13:00:00Z"})",
       Ending::Maintenance, nullptr},
      {R"({"upgradeprompt": {"hardPrompt": true}})", Ending::UpgradeNeeded, nullptr},
      {R"({"chatappid": null})", Ending::UpgradeNeeded, "Invalid ChatAppId: "},  // the settings have a message for it
      {R"({"chatappid": null, "upgrademessages": null})", Ending::InvalidConfig,
       "Could not get remote config... max tries reached!!!"},
  };
  for (const Case& refusal : cases) {
    SCOPED_TRACE(refusal.settings);
    StartedGame game({.settings = *base::ParseJson(refusal.settings), .start = false});
    EXPECT_EQ(LaunchAndRunToTheEnd(game), refusal.ending);
    if (refusal.error) {
      EXPECT_THAT(game.TakeErrors(), Contains(refusal.error));
    }
  }
}

TEST(StartUp, TriesAgainWithPausesUntilTheBackendAnswers) {
  StartedGame game({.start = false});
  int signIns = 0, profiles = 0;
  game.intercept = [&](const services::Request& request) -> Answered {
    // The counter rises only for sign-ins, because && stops at the first false operand. Attempts 1
    // to 3 fail and the fourth passes to the server.
    if (request.operation == "SignInWithCustomId" && ++signIns <= 3) return services::ServiceError();
    // This failure arrives inside an answer that succeeded as a request, with the code in the
    // wrapped JSON. It must be retried like the failed sign-in.
    if (Asks(request, "InitPlayer") && ++profiles <= 3) return Envelope(R"({"code": 500, "message": "later"})");
    return {};
  };
  game.Launch();
  game.Run(1000);
  // Only two attempts fit into the first second, which shows the pauses between them.
  EXPECT_EQ(signIns, 2);
  game.RunUntil([&] { return game.App().GetPhase() == Phase::Running; });
  EXPECT_EQ(signIns, 4);
  EXPECT_EQ(profiles, 4);
  game.TakeErrors();
}

TEST(StartUp, AnnouncesItsFailureAndCanStillBeShutDown) {
  int failures = 0;
  auto prepare = [&](Core& core) {
    core.OnCoreInitializationFailed.Add(core, [&] { ++failures; });
    // Every local file comes back as an empty object, which makes the offline start fail.
    core.LocalFileLoader = [](std::string) -> base::Task<std::string> { co_return "{}"; };
  };
  StartedGame game({.offline = true, .start = false, .prepare = prepare});
  EXPECT_EQ(LaunchAndRunToTheEnd(game), Ending::Failed);
  EXPECT_EQ(failures, 1);
  EXPECT_THAT(game.TakeErrors(), Contains("Failed to complete core initialization"));
}

TEST(StartUp, GoesOnAfterASubscriberHasFailed) {
  auto prepare = [](Core& core) {
    // Both subscribers throw. Each exception is reported under the name of its event, and the
    // start still reaches stage 74.
    core.OnGameDataLoaded.Add(core, [] { throw std::runtime_error("no"); });
    core.CoreInitializationFinished.Add(core, [] { throw std::runtime_error("no"); });
  };
  StartedGame game({.prepare = prepare});
  EXPECT_THAT(game.TakeErrors(),
              ElementsAre("Exception on OnGameDataLoaded callback",
                          "Exception in CoreInitializationFinished event, trying to continue initialization"));
  EXPECT_THAT(StagesIn(game.TakeLog()), Contains(74));
}

// What is left behind, the address checks report.
TEST(StartUp, CanBeEndedInEveryFrame) {
  StartedGame game({.start = false});
  game.Other("keeps the server");
  int framesAtTheMenu = 0;
  // Round n interrupts the start after n frames, first by a restart and then, n frames into the
  // next start, by a kill. The loop ends when four rounds have found the app running, so it covers
  // the whole start-up and a little beyond, however many frames that takes.
  for (int frames = 0; framesAtTheMenu < 4; ++frames) {
    SCOPED_TRACE(frames);
    game.Launch();
    for (int i = 0; i < frames; ++i) game.Frame();
    framesAtTheMenu += game.App().GetPhase() == Phase::Running;

    game.App().Restart();
    game.RunUntil([&] { return game.App().GetPhase() == Phase::Starting; });
    ASSERT_EQ(Core::Instance(), nullptr);
    for (int i = 0; i < frames; ++i) game.Frame();
    game.Kill();
    ASSERT_EQ(Core::Instance(), nullptr);
    // Gives work left over from the killed run a second in which to show itself while there is no
    // core.
    game.Run(1000);
  }
  game.Start();
  EXPECT_TRUE(game.InState<MenuState>());
}

TEST(Running, RestartsAndShutsDownOnRequest) {
  int cores = 0;
  StartedGame game({.prepare = [&](Core&) { ++cores; }});
  game.Do("restart");
  game.RunUntil([&] { return game.App().GetPhase() == Phase::Running; });
  EXPECT_EQ(cores, 2);
  EXPECT_TRUE(game.InState<MenuState>());

  game->RequestRestart();
  // The shutdown wins over the restart requested just before it, so no third core is made.
  game->RequestShutdown();
  EXPECT_EQ(RunToTheEnd(game), Ending::Shutdown);
  EXPECT_EQ(cores, 2);
}

TEST(Running, RunsQueuedAndOneShotActionsOnce) {
  StartedGame game;
  std::string ran;
  game->EnqueueAction([&](Core& core) {
    ran += "a";
    // Queued while the queue is being worked off, and still run in the same frame.
    core.EnqueueAction([&](Core&) { ran += "b"; });
  });
  game.Frame();
  EXPECT_EQ(ran, "ab");

  // Runs at once because the menu is already open. The two once-only actions below wait for a
  // match exit even so, and the second exit finds nothing left to run. The one that throws is
  // reported and does not disturb the others.
  game->ExecuteAtMainMenu([&] { ran += "c"; });
  game->ExecuteOnceAtMainMenu([&] { ran += "d"; });
  game->ExecuteOnceAtMainMenu([] { throw std::runtime_error("no"); });
  EXPECT_EQ(ran, "abc");
  game->InvokeOnMatchExited();
  game->InvokeOnMatchExited();
  EXPECT_EQ(ran, "abcd");
  EXPECT_THAT(game.TakeErrors(), ElementsAre("Exception in callback!"));
}

TEST(Running, KeepsTheServersTimeAndAsksAgainWhenTheFocusReturns) {
  // This is 13:00 UTC on 2026-03-11.
  constexpr std::int64_t ServerTime = 1'773'234'000'000;  // an hour later on the game's day
  StartedGame game;
  int asked = 0;
  game.intercept = [&](const services::Request& request) {
    return request.operation == "GetTime" ? (++asked, Answered(Value(ServerTime))) : Answered();
  };
  // If each true asked for the time, there would be three requests. Two show that repeating the
  // same focus does not ask again.
  for (bool focus : {true, true, false, true}) {
    game->ApplicationFocus(focus);
    game.Frame();
  }
  game.Run(3000);
  EXPECT_EQ(asked, 2);
  // The clock runs on from the server's answer, so after 3000 ms it should be that far ahead; 130
  // ms are allowed for frames and waiting.
  EXPECT_NEAR(game->Clock()->Time().milliseconds - ServerTime, 3000, 130);
}

TEST(Running, AsksForTheServersTimeUntilThereHasBeenOneAnswer) {
  StartedGame game({.start = false});
  const std::int64_t ServerTime = base::UtcNow();
  int asked = 0;
  game.intercept = [&](const services::Request& request) {
    if (request.operation != "GetTime") return Answered();
    // Requests 1 and 2 are lost and the third is answered. The count then stays at 3 for the rest
    // of the five seconds.
    return ++asked < 3 ? Answered(services::MakeError(services::ErrorCode::ConnectionError, "lost"))
                       : Answered(Value(ServerTime));
  };
  game.Start();
  game.Run(5000);
  game.TakeErrors();
  EXPECT_EQ(asked, 3);
  EXPECT_LT(game->Clock()->Time().milliseconds - ServerTime, 10'000);
}

TEST(Running, FollowsUpdatedGameDataAndKeepsTheOldRowsAlive) {
  StartedGame game;
  const GameData* before = game->GameData();
  // Sets a delay that can be told apart from the one in the game data. Finding the old delay again
  // below shows that the update has applied the data's parameters.
  game->BackendClient()->SetParameters({.requestRetryDelay = std::chrono::milliseconds(1)});
  game.Await(game->UpdateGameData());
  EXPECT_NE(game->GameData(), before);
  // before is a plain pointer to data that has been replaced, and it can be read here only because
  // the core keeps the old rows.
  EXPECT_EQ(game->GameData()->dataVersion, before->dataVersion);
  EXPECT_EQ(BackendClient::Parameters().requestRetryDelay, before->general.backendParameters.requestRetryDelay);
  game.Run(6000);
}

}  // namespace
}  // namespace Kalvon::SDK
