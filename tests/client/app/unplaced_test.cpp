// Classes of the start that the game does not place.

#include <gmock/gmock.h>

#include "client/app/content/id_collections.h"
#include "client/app/screens/banned_ui.h"
#include "client/app/screens/failure_screens.h"
#include "client/app/screens/loading_ui.h"
#include "client/furnish.h"
#include "client/started_client.h"

namespace Kalvon::ZarnVorda {
namespace {

// Checks start screens, the splash and two asset collections, each set up on its own. The simpler
// screens are built by name with Furnish once an engine::Harness exists, then driven through their
// own methods and read back through their named parts. The splash and the collections are written
// as layout text for a StartedClient, and the tests open or load them as "test". Loading takes
// time, so a test waits before it reads a result.
TEST(PlainStartScreens, TheLoadingScreenShowsStageAndProgressAsTheyAre) {
  engine::Harness game;
  Object& screen = Furnish("LoadingUI");
  screen.Get<LoadingUI>()->Show(true, false);
  // The status is set outside the screen, which picks it up in the next step.
  SDK::Core::SetProgressStatus(SDK::ProgressStage::Boot_Authenticate);
  game.Step();
  EXPECT_EQ(Furnished<Text>(screen, "m_percentageText").text, "45%");
  EXPECT_FLOAT_EQ(Furnished<Image>(screen, "m_percentageBar").fillAmount, 0.45f);
  EXPECT_EQ(Furnished<Text>(screen, "m_debugStatusText").text, "Boot_Authenticate");
  screen.Get<LoadingUI>()->OnCancelLoading();
  EXPECT_FALSE(screen.Get<LoadingUI>()->Active());
}

TEST(PlainStartScreens, ABanNamesItsEndOnlyWhenThatIsADateAndALostLinkItsEndpoint) {
  engine::Harness game;
  Object& ban = Furnish("BannedBaseUI");
  // The reason is trimmed, so " Foul " gives "Foul". An end is added only if it is a date;
  // "Indefinite" and an empty end leave the reason alone.
  for (auto [end, message] : {std::pair{"2026-01-06", "Foul 2026-01-06"}, {"Indefinite", "Foul"}, {"", "Foul"}}) {
    ban.Get<BannedBaseUI>()->Initialized({{" Foul ", {end}}});
    EXPECT_EQ(Furnished<Text>(ban, "m_message").text, message);
  }
  ban.Get<BannedBaseUI>()->Ok();
  EXPECT_TRUE(game.HasQuit());

  Object& issue = Furnish("BackendEndpointIssueUI");
  issue.Get<BackendEndpointIssueUI>()->Initialize("backend", "GetStores");
  EXPECT_EQ(Furnished<Text>(issue, "m_errorCodeText").text, "S: backend E:GetStores");
}

TEST(PlainStartScreens, ASplashPulsesAndGoesAndItsButtonLoadsTheMenu) {
  StartedClient game({.layout = R"(<object anchor="fill"> <SplashScreenUI/>
    <object name="m_playButton" size="200"> <Image/> <Button/> </object>
    <object name="Emblem" size="200"> <SplashUI m_duration="2"/> <ZarnLoadingAnimation m_pulseDuration="0.2"/>
      <object name="First" size="50"/> <object name="Second" size="50"/>
    </object> </object>)"});
  const Ref<Object> splash = game.OpenObject("test");
  auto scaleOf = [&](const char* piece) { return splash->FindBelow(piece)->LocalScale().x; };
  // First comes round again after Second, so the pulses go in turn and start over.
  for (const char* pulsing : {"First", "Second", "First"}) {
    ASSERT_TRUE(game.WaitUntil([&] { return scaleOf(pulsing) > 1.4f; }, 0.5)) << pulsing;
    // One piece is above 1.4 here, so a minimum of 1 means that the other is at rest.
    EXPECT_FLOAT_EQ(std::min(scaleOf("First"), scaleOf("Second")), 1);
  }
  game.Wait(1.5);
  EXPECT_FALSE(splash->FindBelow("Emblem")->ActiveSelf());

  Furnished<Button>(*splash, "m_playButton").Press();
  EXPECT_TRUE(UnityCore::Instance()->MainMenuBeingLoaded());
  game.AwaitMenu();
}

TEST(PlainCollections, FindTheirEntriesAndReportTheOthers) {
  StartedClient game({.start = false, .layout = R"(<QuantumAssetsCollection>
    <m_list m_id="teams" m_asset="sets/teamAvatars"/> </QuantumAssetsCollection>)"});
  auto load = engine::Content::Get<QuantumAssetsCollection>("test");
  game.Wait(0.1);
  EXPECT_TRUE(load.Result()->FindAsset<engine::DataAsset>("teams"));
  EXPECT_FALSE(load.Result()->FindAsset<CardAssets>("teams"));
  EXPECT_FALSE(load.Result()->GetAsset("none"));
  // One error for each failed lookup, in the order of the calls. The same entry is found as a
  // DataAsset without an error, but not as CardAssets.
  EXPECT_THAT(game.TakeErrors(), testing::ElementsAre(testing::StartsWith("Wrong tupe of asset teams"),
                                                      "Entity Asset not found id: none"));
}

TEST(PlainCollections, PicturesAreFoundByTheirIds) {
  StartedClient game({.start = false, .layout = R"(<SpritesCollection> <m_spriteMap>
    <item key="closed">ui/icons/lock</item> <item key="won">ui/icons/trophy</item> </m_spriteMap> </SpritesCollection>)"});
  auto load = engine::Content::Get<SpritesCollection>("test");
  auto trophy = engine::Content::Get<Sprite>("ui/icons/trophy");
  game.Wait(0.1);
  // Stops here if either load gave nothing, since the next lines go through load.Result().
  ASSERT_TRUE(load.Result() && trophy.Result());
  EXPECT_EQ(load.Result()->GetSprite("won"), trophy.Result());
  EXPECT_FALSE(load.Result()->GetSprite("lost"));
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
