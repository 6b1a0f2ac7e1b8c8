/*
 * Takes the client through its start and through whatever can stop it: silent servers, useless
 * settings, upgrade prompts, maintenance, bans and lost links, and then through resets and the end
 * of the program. Most tests hold the start back, change settings or data files or place an
 * `intercept` before the requests, and only then let it begin. An intercept that returns nullopt
 * lets a request through. The clock starts at 12:00 UTC on a fixed day, which the maintenance and
 * ban texts rely on. Errors that a test provokes must be taken before it ends.
 */
#include <gmock/gmock.h>

#include "client/app/core/app_core.h"
#include "client/app/core/log_listener.h"
#include "client/app/core/startup_road.h"
#include "client/devtools/debug_config.h"
#include "client/started_client.h"
#include "platform/services/device.h"
#include "sdk/user/chest_unlock_result.h"
#include "sdk/user/user.h"
#include "server/server.h"
#include "support/json_text.h"

namespace Kalvon::ZarnVorda {
namespace {

using testing::HasSubstr;

// Takes hours and minutes, as in "12:05", which becomes 2026-01-05T12:05:00Z.
base::Value MaintenanceWindow(std::string_view start, std::string_view end) {  // on the day on which tests begin
  return base::Value::Map({{"maintenancestarttime", fmt::format("2026-01-05T{}:00Z", start)},
                           {"maintenanceendtime", fmt::format("2026-01-05T{}:00Z", end)}});
}

// Has the form of an intercept and answers every request with a connection error, so none reaches
// the server.
std::optional<services::Outcome<base::Value>> NoLink(const services::Request&) {
  return services::MakeError(services::ErrorCode::ConnectionError, "no link");
}

TEST(Start, ReachesTheMenuAsANewPlayerAndOffline) {
  for (bool offline : {false, true}) {
    StartedClient game({.established = false, .offline = offline});
    EXPECT_EQ(engine::Scenes::ActiveName(), "MainMenu");
    EXPECT_EQ(ZarnConfig::Config()->localTrainingMatchTypeId, "localTraining");
    game.Wait(3);
    EXPECT_THAT(game.TakeWarnings(), testing::IsEmpty()) << "offline: " << offline;
    // Each also accepts an empty list, so the one tolerated message may appear but need not.
    EXPECT_THAT(game.TakeErrors(), testing::Each("No stores to show!")) << "offline: " << offline;
  }
}

TEST(Start, SaysThatTheServerIsSilentAndGoesOnWhenItAnswers) {
  StartedClient game({.start = false});
  game.intercept = [](const services::Request& request) {
    // The core is created after the settings are read. Requests pass until it exists and fail from
    // then on; cutting the link earlier would test another failure.
    return SDK::Core::Instance() ? NoLink(request) : std::nullopt;  // the settings have come
  };
  game.Begin();
  game.Play(R"(until "No answer from the server")");
  game.intercept = nullptr;
  game.Play("menu\n tap PlayLocalButton\n until Percentage");
  EXPECT_FALSE(game.Shows("No answer from the server"));
  game.TakeErrors();  // of each sign-in that failed
}

TEST(Start, EndsAtSettingsThatAreOfNoUseAndSaysSoOnce) {
  StartedClient game({.settings = Json(R"({"chatappid": ""})"), .start = false});
  game.Begin();
  game.Play(R"(until "Update needed")");
  EXPECT_THAT(game.TakeErrors(), testing::Contains("Failed to get a valid CONFIG!!"));
  game.Wait(1);  // any further error fails the test
}

TEST(Start, LoadsOneMenuWhenAnUnfinishedMatchCannotBeRejoined) {
  StartedClient game({.start = false});
  // Edited before Begin, so that the very first sign-in finds the unfinished match.
  game.EditData("profiles/established_player.json", [](base::Value& profile) {
    profile.Set("lastMatchInfo", Json(R"({"matchId": "gone", "matchType": "ladderOnline", "finishedAt": 0})"));
  });
  int menus = 0;
  const auto counting =
      engine::Scenes::Loaded().Add([&](const std::string& scene, auto) { menus += scene == "MainMenu"; });
  game.Begin();
  ASSERT_TRUE(game.WaitUntil([] { return SDK::Core::Instance() && SDK::Core::Instance()->MatchController(); }));
  game.AwaitMenu();
  // Leaves time for a second menu, in case the failed rejoin and the normal start both load one.
  game.Wait(2);
  EXPECT_EQ(menus, 1);
  game.TakeErrors();  // the room is gone
}

TEST(Start, ShowsDebugOptionsOnlyWithTheirTag) {
  for (std::string tag : {"", "dev"}) {
    StartedClient game({.tag = tag});
    EXPECT_EQ(UnityCore::ShowDebugOptions(), tag == "dev");
  }
}

TEST(Start, AsksForTheTagThatWins) {
  // Each case is manifest, setting, expected tag. The version "123" serves when nothing else is
  // set, the setting beats it, and the manifest's override beats both. The prefix is put before
  // whatever wins, hence "qa_live".
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {"{}", "", "123"},
      {"{}", "dev", "dev"},
      {R"({"CONFIG_TAG_PREFIX": "qa_"})", "", "qa_123"},
      {R"({"CONFIG_TAG_PREFIX": "qa_", "CONFIG_TAG_OVERRIDE": "live"})", "dev", "qa_live"}};
  for (auto [manifest, setting, tag] : cases) EXPECT_EQ(ChooseConfigTag(Json(manifest), setting, "123"), tag);
  // Half an hour west has zero whole hours, so the minus sign would be lost if it were taken from
  // the hours.
  EXPECT_EQ(UtcOffsetText(-30), "-00:30");
}

TEST(Start, MayBeClosedAtAnyFrame) {
  // Each client is destroyed at the end of its round, 1, 6, 11 and so on up to 36 frames into the
  // start, with whatever was still loading.
  for (int frames = 1; frames < 40; frames += 5) {
    StartedClient game({.start = false});
    game.Begin();
    game.Wait(frames / 60.0);
  }
  EXPECT_EQ(SDK::Core::Instance(), nullptr);
}

TEST(Start, WaitsAtASoftUpgradePromptAndEndsAtAHardOne) {
  StartedClient game(
      {.settings = Json(R"({"upgradeprompt": {"softPrompt": true, "hardPrompt": true}})"), .start = false});
  game.Begin();
  game.Play(R"(until "Please install the newest version.")");
  // With both prompts set the hard one wins, and there is no way past it.
  EXPECT_FALSE(game.Sees("m_continueButton"));
  EXPECT_FALSE(game.Shows(UnityCore::Instance()->DeviceId())) << "the whole id signs in";
  EXPECT_THAT(game.TakeErrors(), testing::ElementsAre("Failed to get a valid CONFIG!!"));

  game.ChangeSettings(Json(R"({"upgradeprompt": {"softPrompt": true, "hardPrompt": false}})"));
  base::Detach(UnityCore::ResetGame());
  game.Play("until \"A newer version is ready.\"\n wait 2");
  // The start really waits: two seconds later there is still no core, which comes only after the
  // tap.
  EXPECT_EQ(SDK::Core::Instance(), nullptr);
  game.Play("tap m_continueButton\n menu");
}

TEST(Start, ShowsTheCodeOfItsFailureAndTriesAgain) {
  StartedClient game({.start = false});
  base::Value settings = base::Value::List();
  // Exchanges the whole settings document with `settings`. The first call leaves an empty list in
  // the file and keeps the original here, the second puts it back.
  auto swapSettings = [&] {
    game.EditData("backend/settings.json", [&](base::Value& all) { std::swap(all, settings); });
  };
  swapSettings();
  game.Begin();
  game.Play(R"(until "CORE_014" 90)");
  game.TakeErrors();
  swapSettings();
  game.Play("tap m_retryButton\n menu");
}

TEST(Maintenance, HoldsTheStartUntilItIsOver) {
  // The window is open at 12:00 with ten minutes to go. The text "00:09:5" fits any reading from
  // 9:59 to 9:50, so the exact frame does not matter.
  StartedClient game({.settings = MaintenanceWindow("11:00", "12:10"), .start = false});
  game.Begin();
  game.Play(R"(until "00:09:5")");
  EXPECT_FALSE(game.Sees("m_okButton"));
  // Ten minutes carry the clock past 12:10, and the start goes on without a tap.
  game.Play("skip 600\n menu");
}

TEST(Maintenance, IsAnnouncedAndThenClosesTheMenu) {
  // Here the window is five minutes ahead, so the first countdown runs to its beginning and can be
  // dismissed. Skipping 310 seconds passes 12:05, and the new countdown, a little under fifteen
  // minutes, runs to the end at 12:20. The 900 seconds then pass that too.
  StartedClient game({.settings = MaintenanceWindow("12:05", "12:20")});
  game.Play(R"(until "00:04:5"
               tap Maintenance/m_okButton
               gone "00:04:"
               skip 310
               until "00:14:" 20
               skip 900
               wait 1
               menu)");
}

TEST(Trouble, ABannedPlayerIsToldWhy) {
  StartedClient game;
  game.WithServer([&](services::IBackend& backend) {
    // One day after the usual start, which gives the date in the text below.
    server::Ban(backend, game.User().PlayFabId(), "Unfair play", StartedClient::kUsualStart + base::DayMs);
  });
  // The ban is met at the new sign-in that the reset brings.
  base::Detach(UnityCore::ResetGame());
  game.Play("until \"Unfair play 2026-01-06 12:00 UTC\"");
  game.TakeErrors();
  game.Play("tap Banned/m_supportButton\n until ServiceDialog");
}

TEST(Trouble, ALostLinkGetsOneScreenAndANewStart) {
  StartedClient game;
  game.intercept = NoLink;
  base::Detach(game.User().UnlockTimedChestBySlot(0));  // critical: it is repeated until it gets through
  game.Play(R"(until "Connection lost" 40)");
  // A second failure while the screen is already up. It must not be reported again, so exactly one
  // endpoint error is counted.
  game.GetCore().InvokeEndpointFailed("backend", "another");
  game.Wait(0.2);
  EXPECT_EQ(std::ranges::count_if(game.TakeErrors(), testing::Matches(HasSubstr("Endpoint error Service"))), 1);
  game.intercept = nullptr;
  game.Play("tap m_retryButton\n menu");
  game.TakeErrors();  // of the requests that were open
}

TEST(Trouble, ASignStandsOverTheMenuWhileTheBackendIsAway) {
  StartedClient game;
  // With a working link the sign must stay away for three whole seconds.
  EXPECT_FALSE(game.WaitUntil([&] { return game.Sees("m_laggedImage"); }, 3));
  game.intercept = NoLink;
  game.Play(R"(until "Weak connection" 60)");
  game.intercept = nullptr;
  game.Play(R"(gone "Weak connection" 60)");
  game.TakeErrors();  // of the requests that were lost
}

// The reporter logs a warning about each line with "lost" in it, and that warning contains the
// word too. If the listener passed it back, the two would call each other in a circle.
TEST(Trouble, ACrashReporterThatLogsItsOwnFailureDoesNotEcho) {
  struct Complaining : services::ICrashReporter {
    Task<bool> CheckDependencies() override { co_return true; }
    void Log(std::string line) override {
      // The limit of ten ends such a circle, so that a fault shows as a wrong count and not as a
      // stack overflow.
      if (line.find("lost") != line.npos && ++lines < 10) engine::Log(engine::LogKind::Warning, "A line is lost");
    }
    void RecordError(std::string) override {}
    void SetKey(std::string, std::string) override {}
    void SetUserId(std::string) override {}
    int lines = 0;
  } reporter;
  engine::Harness game;
  UnityLoggerListener listener;
  base::Detach(listener.StartCrashReports(reporter));
  game.Step();
  for (bool onThread : {false, true}) {
    Logger::Init(onThread);
    Logger::Log("The link is lost");
    // Comes before the count is read, as lines logged on the thread may still be on their way
    // until it has ended.
    Logger::Shutdown();
    EXPECT_EQ(std::exchange(reporter.lines, 0), 1) << onThread;
  }
}

TEST(Reset, LeavesNothingBehindTenTimesOver) {
  StartedClient game;
  game.Wait(1);
  // Counted after a second of rest, as at the end, so that both counts are taken in the same
  // settled state.
  const std::size_t components = engine::FindAll<Component>(true).size();
  const std::string player = game.User().PlayFabId();
  for (int i = 0; i < 10; ++i) {
    // Expires only when the old core is really destroyed, which finds anything that still holds it
    // after the restart.
    const std::weak_ptr<const void> former = game.GetCore().Token();
    game.GetCore().RequestRestart();  // the core then asks in every tick
    // Lets a tick act on the request first. The old menu is still there, and AwaitMenu could
    // otherwise be content with it.
    game.Wait(0.1);
    game.AwaitMenu();
    EXPECT_TRUE(former.expired());
  }
  game.Wait(1);
  EXPECT_EQ(engine::FindAll<Component>(true).size(), components);
  EXPECT_EQ(game.User().PlayFabId(), player);
}

TEST(Reset, FirstShowsTheSceneThatIsSetForIt) {
  StartedClient game;
  // The field is found by its name, and the cast below holds only while it is a std::string.
  Component& app = *UnityCore::Instance();
  *static_cast<std::string*>(engine::Fields::Of(app).Find("m_resetGameSceneName")->In(&app)) = "Gallery";
  std::vector<std::string> scenes;
  const auto listing = engine::Scenes::Loaded().Add([&](const std::string& scene, auto) { scenes.push_back(scene); });
  base::Detach(UnityCore::ResetGame());
  game.AwaitRestart();
  EXPECT_THAT(scenes, testing::ElementsAre("Gallery", "InitScene", "Bridge", "MainMenu"));
}

TEST(Reset, FollowsOnlyALongStayInTheBackground) {
  StartedClient game;
  const Ref<UnityCore> first = UnityCore::Instance();
  // The limit lies between 29 and 31 minutes. The short stay comes first, because the long one
  // destroys the core that `first` watches.
  for (auto [minutes, stays] : {std::pair(29, true), std::pair(31, false)}) {
    game.Pause(true);
    game.Skip(minutes * 60);
    game.Pause(false);
    game.AwaitMenu();
    EXPECT_EQ(bool(first), stays) << minutes;
  }
}

TEST(CloseGame, EndsTheProgramOnlyWhenThePlayerSaysSo) {
  StartedClient game;
  // Stay closes the question, and further presses, three of them in quick succession, may open and
  // close it but must not count as consent.
  game.Play("key Escape\n tap \"Stay\"\n wait 0.6\n key Escape\n key Escape\n key Escape\n wait 0.6\n key Escape");
  EXPECT_FALSE(game.HasQuit());
  game.Play("tap Leave/m_acceptButton");
  EXPECT_TRUE(game.HasQuit());
}

TEST(DebugConfig, TellsAMissingDocumentFromAnEmptyOne) {
  // Without a document the watermark is on by default; a blank document switches both options off.
  EXPECT_TRUE(ZarnDebugConfig(Json("{}")).showFTUEWatermark);
  const ZarnDebugConfig blank(Json(R"({"debugOptions": ""})"));
  EXPECT_FALSE(blank.showFTUEWatermark || blank.showRunUnderlays);

  // The document is JSON text within a string. "ShowRunUnderlays" with a capital S is not the
  // known key, so its false is passed over and the default true stays. Of two entries for "Store"
  // the first counts, giving 3 and not 7, and a feature that is not listed has no level.
  const ZarnDebugConfig read(base::Value::Map({{"debugOptions", R"({"ShowRunUnderlays": false, "canSkipTutorial": true,
      "unlockThresholds": [{"feature": "Store", "levelUnlock": 3}, {"feature": "Store", "levelUnlock": 7}]})"}}));
  EXPECT_TRUE(read.canSkipTutorial && read.showRunUnderlays && read.showUnderlaysAllPresnap);
  EXPECT_EQ(read.unlockThresholds.GetUnlockLevel("Store"), 3);
  EXPECT_EQ(read.unlockThresholds.GetUnlockLevel("Events"), std::nullopt);
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
