// Classes of the menu that the game does not place.

#include <gmock/gmock.h>

#include "client/app/core/device_settings.h"
#include "client/app/menu/main_canvas.h"
#include "client/app/menu/match_panel.h"
#include "client/app/menu/menu_setting.h"
#include "client/app/menu/navigation_bar.h"
#include "client/app/menu/options_menu.h"
#include "client/app/menu/progress_bars.h"
#include "client/furnish.h"
#include "client/started_client.h"
#include "client/ui/sound/sound_settings.h"
#include "platform/engine/draw/camera.h"
#include "platform/engine/services/localization.h"
#include "sdk/backend/backend_client.h"
#include "sdk/backend/http_requests.h"

namespace Kalvon::ZarnVorda {
namespace {

// Call this before opening a layout whose components look for the main camera, as both tests that
// use it do.
engine::Camera& PlaceMainCamera() {
  Object& object = engine::CreateObject("Camera");
  object.tag = "MainCamera";
  return object.Add<engine::Camera>();
}

TEST(PlainMenu, ItsButtonsOpenRankingsAndSettingsAndCloseIt) {
  StartedClient game;
  Menu& menu = *Furnish("Menu").Get<Menu>();
  // Gives the new object one frame to start before it is shown.
  game.Step();
  menu.Show();
  menu.LeaderboardsButton()->Press();
  EXPECT_FALSE(menu.IsBeingShown());
  // Escape closes the rankings, so that the menu can be shown again for its second button.
  game.Play("until \"World\"\n key Escape");
  menu.Show();
  menu.ShowSettings();
  EXPECT_FALSE(menu.IsBeingShown());
  game.Play(R"(until "Music")");
}

TEST(PlainMenu, ItsSettingsSwitchMusicAndLanguage) {
  // The empty attributes name fields that get no object here. Only the two switches and the
  // language list exist, so the class has to work without the rest.
  StartedClient game({.start = false, .layout = R"(<object anchor="fill">
    <MenuSetting m_visualRoot="." m_closeBtn="" m_playerSettingsBtn="" m_loginKalvonBtn="" m_loginFBBtn=""
                 m_loginAppleBtn="" m_loginGPBtn="" m_profileBtn="" m_debugResetProfileBtn="" m_debugOptionBtn=""
                 m_debugContainer=""/>
    <object name="m_musicBtn" template="screens/account/Switch" anchor="centre" at="0 400" size="400 120"/>
    <object name="m_sfxBtn" template="screens/account/Switch" anchor="centre" at="0 250" size="400 120"/>
    <object name="m_languageDropDown" template="ui/Dropdown" size="400 120"/> </object>)"});
  game.OpenObject("test");
  game.Play("tap m_musicBtn\n tap m_languageDropDown\n tap \"Deutsch\"");
  EXPECT_FALSE(AudioSettings::MusicEnabled());
  EXPECT_TRUE(AudioSettings::SfxEnabled());
  // The choice must reach both the stored device setting and the language in use, which are kept
  // in different places.
  EXPECT_EQ(DeviceSettings::CurrentLocale(), "de");
  EXPECT_EQ(engine::Localization::Code(), "de");
}

TEST(PlainMenu, ItsPanelAndBarShowTheirNumbers) {
  StartedClient game;
  Object& panel = Furnish("MatchUI");
  panel.Get<MatchUI>()->Show(true);
  EXPECT_EQ(Furnished<Text>(panel, "m_trophiesLabel").text, "130");
  EXPECT_EQ(Furnished<Text>(panel, "m_arenaIndexLabel").text, "1");

  Object& bar = Furnish("ZarnBarUI");
  // The maximum comes first, since the label and the fill are both measured against it: 3 of 5
  // gives "3/5" and a fill of 0.6.
  bar.Get<ZarnBarUI>()->SetMaxValue(5);
  bar.Get<ZarnBarUI>()->UpdateBarValue(3);
  EXPECT_EQ(Furnished<Text>(bar, "m_mainLabel").text, "3/5");
  EXPECT_FLOAT_EQ(Furnished<Image>(bar, "m_image").fillAmount, 0.6f);
}

TEST(PlainMenu, ItsConnectionSignBlinksAfterARequestHasFailed) {
  StartedClient game;
  Object& sign = Furnish("ConnectionMonitorUI");
  const Object& error = *sign.FindBelow("m_errorImage");
  game.Step();
  // Nothing may show before a request has failed, or the check after the failure would prove
  // nothing.
  EXPECT_FALSE(game.WaitUntil([&] { return error.ActiveSelf(); }, 1));
  // Names ending in .invalid are reserved and never resolve, so this request fails wherever the
  // test runs.
  base::Detach(game.GetCore().BackendClient()->Http().HttpPostJsonAsync("https://content.invalid/none", "{}", 1));
  EXPECT_TRUE(game.WaitUntil([&] { return error.ActiveSelf(); }));
  EXPECT_EQ(Furnished<Text>(sign, "m_statusText").text, "Disconnected!");
  // The image goes off again within a moment although nothing has been mended: it blinks, it does
  // not stay lit.
  EXPECT_TRUE(game.WaitUntil([&] { return !error.ActiveSelf(); }, 1));
  game.TakeErrors();
}

TEST(CardBar, LaysItsChosenPagesSideBySideAndFollowsThem) {
  StartedClient game({.start = false, .layout = R"(<object anchor="fill">
    <ZarnNavigationCardBar m_navigation="Pages" m_orderedTabs="Tabs/*" m_contentTabs="Pages/*"/>
    <object name="Tabs" template="ui/TabBar">
      <object name="TabA" template="screens/menu/Tab"/> <object name="TabB" template="screens/menu/Tab"/>
      <object name="TabC" template="screens/menu/Tab"/>
    </object>
    <object name="Pages" anchor="fill"> <Navigation m_content="." m_inputBlocker="" m_topBar=""/>
      <object name="A" anchor="fill"/> <object name="B" anchor="fill"/> <object name="C" anchor="fill"/>
    </object> </object>)"});
  auto& bar = game.Open<ZarnNavigationCardBar>("test");
  auto isOn = [&](const char* tab) { return game.Find(tab).Get<TabButton>()->IsOn(); };
  // Chooses the first and third pages by index. Tab B is hidden, and C moves up beside A: its left
  // anchor becomes 1, one page to the right, instead of the place its order in the layout would
  // give.
  bar.Setup({0, 2});
  game.Wait(0.1);
  EXPECT_TRUE(isOn("TabA"));
  EXPECT_FALSE(game.Sees("TabB"));
  EXPECT_EQ(bar.GetObject().FindBelow("C")->GetRect()->AnchorMin().x, 1);

  // One step leads from A straight to C. A further step is refused, because only two pages were
  // chosen.
  EXPECT_TRUE(bar.GetNavigation()->TryTransitionToDirection(1));
  EXPECT_TRUE(isOn("TabC") && !isOn("TabA"));
  EXPECT_FALSE(bar.GetNavigation()->TryTransitionToDirection(1));
  bar.Disable();
  // Switching the bar off takes the pages back to the first.
  EXPECT_EQ(bar.GetNavigation()->Index(), 0);
}

TEST(NavigationHandler, AListBesideThePagesKeepsUprightDragsAndHandsOverTheOthers) {
  StartedClient game({.start = false, .layout = R"(<object anchor="fill"> <InputController/>
    <object template="screens/menu/Tab"/>
    <object name="Pages" anchor="fill"> <Navigation m_content="." m_inputBlocker="" m_topBar=""/>
      <object anchor="0 0 1 1"/> <object anchor="1 0 2 1"/>
    </object>
    <object anchor="fill"> <NavigationHandler m_navigation="Pages"/>
      <object anchor="fill"> <Image sprite="ui/plain"/> <ScrollRectExtended content="Rows" viewport="."/>
        <object name="Rows" anchor="stretch top" size="0 6000"/>
      </object>
    </object> </object>)"});
  auto& pages = game.Open<Navigation>("test");
  const Ref<TabButton> tab = engine::FindFirst<TabButton>();
  // Two pages need two tabs, but the tabs do not matter here, so the same one serves for both.
  pages.Setup(0, {tab, tab}, {});
  game.Wait(0.1);
  const Object& rows = *engine::FindByName("Rows");
  const float top = rows.LocalPosition().y;
  // 450 across and 750 up: the greater part is upright, so the list keeps the drag and scrolls,
  // and the page stays.
  game.Drag({500, 100}, {50, 850}, 40);  // far enough across to turn a page
  game.Wait(3);
  EXPECT_EQ(pages.Index(), 0);
  EXPECT_GT(rows.LocalPosition().y, top + 500);

  // The same 450 across but only 20 in height, so the drag is handed over and the page turns.
  game.Drag({500, 500}, {50, 480}, 40);
  game.Wait(0.6);
  EXPECT_EQ(pages.Index(), 1);
}

TEST(PageEffects, ACameraGoesFromPageToPageAndCanvasesGiveWayToADrag) {
  using Mode = engine::Canvas::Mode;
  StartedClient game({.start = false, .layout = R"(<object size="1000"> <Canvas/>
    <object name="Pages" anchor="fill">
      <CameraNavigationTarget m_canvas=".." m_content="" m_camera=""/> <Navigation m_content="." m_inputBlocker="" m_topBar=""/>
      <NavigationCanvasDisabler m_canvases="Hidden"/> <NavigationCanvasRenderChanger m_canvases="Lifted"/>
      <object name="Hidden" anchor="0 0 1 1"> <Canvas/> </object> <object name="Lifted" anchor="1 0 2 1"> <Canvas/> </object>
    </object> </object>)"});
  Object& camera = PlaceMainCamera().GetObject();
  auto& pages = game.Open<Navigation>("test");
  const auto& hidden = Furnished<engine::Canvas>(pages.GetObject(), "Hidden");
  const auto& lifted = Furnished<engine::Canvas>(pages.GetObject(), "Lifted");
  pages.SetIndex(1, true);
  game.Wait(0.6);
  // The distance between the two canvases is one page in world units. The camera started at the
  // first page, so after the turn its x must match, within a thousandth.
  const float distance = lifted.GetObject().Position().x - hidden.GetObject().Position().x;
  EXPECT_GT(distance, 0);
  EXPECT_NEAR(camera.Position().x, distance, distance / 1000);

  // The drag handlers are called directly, so the test can look at the state in the middle of a
  // drag, before the drop.
  pages.OnBeginDrag({100, 100}, 0);
  pages.OnDrag({200, 100}, 0);
  EXPECT_LT(camera.Position().x, distance * 0.99f);
  // During the drag one canvas is switched off and the other drawn as an overlay. Both must return
  // to their usual state once the pages rest.
  EXPECT_TRUE(!hidden.Enabled() && lifted.mode == Mode::Overlay);
  pages.OnDrop({200, 100}, 0);
  game.Wait(0.6);
  // The 100 pixels were not enough to turn the page, so the camera comes back to the second one.
  EXPECT_NEAR(camera.Position().x, distance, distance / 1000);
  EXPECT_TRUE(hidden.Enabled() && lifted.mode == Mode::Camera);
}

TEST(PageEffects, DecorationsFollowTheMainCamera) {
  StartedClient game(
      {.start = false, .layout = R"(<object anchor="fill"> <Canvas/> <MainCameraCanvasAssigner m_canvas=""/>
    <object name="Cloud" place="0 0 0"> <SimpleParallax distanceX="0.5"/> </object> </object>)"});
  engine::Camera& camera = PlaceMainCamera();
  Object& root = game.OpenObject("test");
  EXPECT_EQ(root.Get<engine::Canvas>()->camera.Get(), &camera);
  game.Step();
  // Taken after a first frame, so that movement from starting up is not counted as drift.
  const Vec3 before = root.FindBelow("Cloud")->Position();
  camera.GetObject().SetPosition({200, 200, 0});
  game.Step(0.02);
  const Vec3 drift = root.FindBelow("Cloud")->Position() - before;
  // The cloud moves against the camera: 200 × 0.5 over a frame of 0.02 gives 2. No distance is set
  // for y, so the equal camera move in y leaves it in place.
  EXPECT_NEAR(drift.x, -2, 0.01);
  EXPECT_NEAR(drift.y, 0, 0.01);
}

TEST(MenuWidgets, NoticesSortThemselvesAndLinksOpen) {
  // The sorting order puts the test's objects above the menu that is running, so the taps reach
  // them. High stands before Low in the layout but has the greater priority, so the handler has to
  // move it to the end.
  StartedClient game({.layout = R"(<object anchor="fill"> <Canvas overrideSorting="true" sortingOrder="900"/>
    <object name="Notices">
      <MenuNotificationsHandler>
        <m_notifications NotificationCanvas="Low" NotificationPriority="1"/>
        <m_notifications NotificationCanvas="High" NotificationPriority="2"/>
      </MenuNotificationsHandler>
      <object name="High"> <CanvasGroup/> </object> <object name="Low"> <CanvasGroup/> </object>
    </object>
    <object name="Privacy" at="0 300" size="200"> <Image/> <Button/> <ZarnSocialButton m_socialName="privacyPolicy"/> </object>
    <object name="Linked" size="600 100"> <Text touches="yes"/> <OpenHyperlinks/> </object> </object>)"});
  Object& root = game.OpenObject("test");
  Furnished<Text>(root, "Linked").text = R"(<link="https://play.example/rules">The rules of the game</link>)";
  game.Play("tap Privacy\n tap Linked");
  EXPECT_EQ(root.FindBelow("Notices")->Child(1)->name, "High");
  // Only the ending of the first link is fixed, as the address before it comes from the settings.
  EXPECT_THAT(game.TakeLinks(),
              testing::ElementsAre(testing::EndsWith("privacyPolicy.json"), "https://play.example/rules"));
}

TEST(MenuWidgets, TheMainCanvasFadesItsGroundAfterADelay) {
  engine::Harness game;
  Object& canvas = Furnish("GameMainCanvas");
  // A fade of 0.2 after a delay of 0.5. At 0.4 the ground is still fully there; at 0.8 the fade,
  // over at 0.7, has left nothing.
  GameMainCanvas::Instance()->FadeOutBackground(0.2f, 0.5f);
  for (float alpha : {1.0f, 0.0f}) {
    game.Wait(0.4);
    EXPECT_EQ(Furnished<CanvasGroup>(canvas, "m_background").alpha, alpha);
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
