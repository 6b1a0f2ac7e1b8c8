/*
 * Follows scene changes from the bare loader up to whole matches, with the loading screen between
 * them. The first test queues requests on a SceneLoader and reads the order of their callbacks.
 * The loading screen tests check who may hide it and when it shows a line of progress. The match
 * tests start a match, leave it at different moments or break its scene, and expect the main menu
 * at the end of each road.
 */
#include <gmock/gmock.h>

#include "client/app/core/app_core.h"
#include "client/app/scenes/scene_loader.h"
#include "client/app/screens/loading_ui.h"
#include "client/started_client.h"
#include "platform/engine/input/input.h"
#include "sdk/match/match_controller.h"

namespace Kalvon::ZarnVorda {
namespace {

bool IsLoadingShown() { return UnityCore::Instance()->LoadingUI()->Active(); }

TEST(SceneLoader, GoesOnInOrderPastFailuresRepeatsAndCancels) {
  engine::Harness game;
  SceneLoader loader("scenes/Bridge", "");
  std::vector<std::string> calls;
  // The name is captured by value because the callbacks run long after this call has returned;
  // `calls` is shared by all of them.
  auto request = [&](std::string name, std::string scene) {
    return LoadSceneParameters{.sceneAddress = scene,
                               .onSceneInitialized = [&calls, name] { calls.push_back(name); },
                               .onSceneLoadedAfterCancel = [&calls, name] { calls.push_back(name + " cancelled"); },
                               .onFailed = [&calls, name] { calls.push_back(name + " failed"); }};
  };
  LoadSceneParameters throwing = request("throwing", "scenes/Bridge"), held = request("held", "scenes/Bridge");
  throwing.activateCondition = []() -> bool { throw std::runtime_error("broken"); };
  held.activateCondition = [] { return false; };
  held.cancelCondition = [] { return true; };
  // Seven requests give five entries. "throwing" only logs its error, and "repeat" is dropped
  // because Gallery is already the scene. "menu again" does run, as Bridge is the address the
  // loader was built with and may be loaded twice in a row.
  for (const auto& next : {request("missing", "scenes/None"), throwing, held, request("first", "scenes/Gallery"),
                           request("repeat", "scenes/Gallery"), request("menu", "scenes/Bridge"),
                           request("menu again", "scenes/Bridge")}) {
    loader.LoadScene(next);
  }
  ASSERT_TRUE(game.WaitUntil([&] { return !loader.IsSceneBeingLoaded(); }));
  EXPECT_THAT(calls, testing::ElementsAre("missing failed", "held cancelled", "first", "menu", "menu again"));
  EXPECT_THAT(game.TakeErrors(), testing::Contains(testing::HasSubstr("broken")));
}

TEST(LoadingScreen, StaysUntilItsLastCallerHasLetGo) {
  StartedClient game;
  LoadingUI& loading = *UnityCore::Instance()->LoadingUI();
  // Each step is show, forced, expected. Two shows need two hides: the count goes 1, 2, 1, 0, and
  // only the last one clears the screen. After two more shows a single forced hide clears it
  // regardless of the count.
  const std::tuple<bool, bool, bool> steps[] = {{true, false, true},   {true, false, true}, {false, false, true},
                                                {false, false, false}, {true, false, true}, {true, false, true},
                                                {false, true, false}};
  for (auto [show, forced, isShown] : steps) {
    loading.Show(show, forced);
    game.Wait(0.2);
    EXPECT_EQ(loading.Active(), isShown);
  }
}

TEST(LoadingScreen, SlidesInALineWhileContentIsFetched) {
  using enum SDK::AssetLoaderProgressStage;
  StartedClient game;
  UnityCore::Instance()->LoadingUI()->Show(true, false);
  SDK::Core::SetAssetLoaderProgressStatus(DownloadBundlesStart);
  // The 0.5 is a share of the way between the two stages, which the line shows as 51%.
  SDK::Core::SetAssetLoaderProgressPercentage(0.5f, DownloadBundlesStart, DownloadBundlesEnd);
  game.Play(R"(until "Downloading 51%")");
  SDK::Core::SetAssetLoaderProgressStatus(DownloadBundlesEnd);
  game.Play(R"(gone "Downloading")");
  SDK::Core::SetAssetLoaderProgressStatus(PreloadAssetsStart);  // what is there is merely read
  SDK::Core::SetAssetLoaderProgressPercentage(0.5f, PreloadAssetsStart, PreloadAssetsEnd);
  // The wait gives a wrong line time to appear; the 0 then allows it no time to go away.
  game.Play(R"(wait 0.5
               gone "Downloading" 0)");
}

TEST(LoadingScreen, CoversAgainAfterAnOnlineMatchThatNeverCame) {
  StartedClient game;
  game.Play("tap PlayButton\n wait 0.5");
  // Raised by hand, as no opponent is found here. The loading screen steps back for the waiting
  // screen, and cancelling must undo that, or the local match below would load uncovered.
  UnityCore::Instance()->BeforeLoadingMatchScene.Raise();  // it leaves the picture to the waiting screen
  game.Play("tap \"Cancel\"\n menu");
  base::Detach(UnityCore::Instance()->LoadMainMenuScene());
  game.AwaitMenu();
  game.Play("tap PlayLocalButton\n until Percentage");
}

TEST(MatchScenes, AMatchIsShownAndLeadsBackToTheMenu) {
  StartedClient game;
  const int sleepTimeout = engine::Screen::SleepTimeout();
  std::vector<std::string> events;
  UnityCore& app = *UnityCore::Instance();
  // Added after the client has reached its menu, so "first menu" must not turn up in the list.
  app.OnMatchSceneInitialized.Add(app, [&] { events.push_back(engine::Scenes::ActiveName()); });
  app.OnMainMenuInitialized.Add(app, [&](bool isFirst) { events.push_back(isFirst ? "first menu" : "menu"); });
  for (int match = 0; match < 2; ++match) {
    game.Do("playmatch localTraining");
    // Each round adds two entries, the match scene and the menu. The first round therefore waits
    // for more than 0 and the second for more than 2.
    ASSERT_TRUE(game.WaitUntil([&] { return std::ssize(events) > 2 * match; }, 30));
    EXPECT_FALSE(IsLoadingShown());
    EXPECT_EQ(engine::Screen::SleepTimeout(), -1);
    game.GetCore().ExitCurrentMatch();
    game.AwaitMenu();
    // The match changes the sleep setting, and leaving it must restore the value found before the
    // first match.
    EXPECT_EQ(engine::Screen::SleepTimeout(), sleepTimeout);
  }
  EXPECT_THAT(events, testing::ElementsAre("Match", "menu", "Match", "menu"));
}

TEST(MatchScenes, AMatchThatIsLeftWhileItLoadsLeadsBackToTheMenu) {
  StartedClient game;
  // Leaves the match at eight moments, 0 to 28 frames after the loading screen appears, to meet
  // different stages of loading. The same client is used throughout, so a leftover from one round
  // would disturb the next.
  for (int frames = 0; frames < 30; frames += 4) {
    game.Do("playmatch localTraining");
    game.WaitUntil(IsLoadingShown);
    game.Wait(frames / 60.0);
    game.GetCore().MatchController()->SetState(SDK::MatchController::EState::CancelMatchDuringWarmUp);
    game.AwaitMenu();
    EXPECT_EQ(engine::Scenes::ActiveName(), "MainMenu") << frames;
  }
}

TEST(MatchScenes, ASceneThatCannotBeReadLeadsBackToTheMenuWithAWord) {
  StartedClient game;
  // Sends the next match to a scene that does not exist. The player must get a popup to close and
  // then the menu, not an endless loading screen.
  UnityCore::Instance()->OverrideScene = "scenes/None";
  game.Play(R"(tap PlayLocalButton
               until m_closeResponsePopupButton
               tap m_closeResponsePopupButton
               menu)");
  game.TakeErrors();
}

TEST(MatchScenes, AResetInTheMiddleOfAMatchStartsAnew) {
  StartedClient game;
  game.Do("playmatch localTraining");
  game.Wait(3);
  // Not awaited: the reset tears down the match under way, and reaching the menu is the proof that
  // it ended well.
  base::Detach(UnityCore::ResetGame());
  game.AwaitMenu();
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
