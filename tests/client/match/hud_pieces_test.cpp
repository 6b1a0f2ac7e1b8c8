// The HUD's pieces that need no match.

#include "client/match/hud/coin_toss.h"
#include "client/match/hud/countdowns.h"
#include "client/match/hud/energy_bar.h"
#include "client/match/hud/pip_bars.h"
#include "client/match/hud/play_lines.h"
#include "client/match/result/result_pieces.h"
#include "client/match/start/helmet_carousel.h"
#include "client/ui/toolkit_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

// Each test builds a small scene from markup, drives one piece of the HUD through its setters or
// with a finger, lets the scene's time pass and reads the result from the objects. The markup ties
// a component's fields to objects by name, with "." for the object itself and ".." for its parent.
// Most checks follow a wait, because the pieces animate towards their new state. Every test has a
// scene of its own, so nothing carries over from one to the next, but within a test the steps
// build on each other.
TEST(HudPieces, TheEnergyBarLightsWholeUnitsAndReportsAFullFillOnce) {
  ToolkitScene scene(R"(
    <object template="ui/EnergyBar">
      <ZarnSliderBar m_canvasGroup="." m_container="" m_image="Fill" m_mainLabel="Label" m_maxLabel="" m_fillBar="Track"
                     m_sectionsHolder="Sections" m_highlightsHolder="" m_highlightPrefab="" m_fullEnergyVFX="Full"/>
      <ZarnSliderBarUIElement m_sliderBarOwner="." m_dontRegister="true"/>
      <object name="m_sectionPrefab" active="false"> <CanvasGroup alpha="0"/> <ZarnSliderBarSection m_canvasGroup="."/> </object>
    </object>)");
  auto& bar = scene.The<ZarnSliderBar>();
  // Lets 0.2 seconds pass before counting, and counts only sections with an alpha of exactly 1, so
  // one that is still fading is not lit.
  const auto lit = [&] {
    scene.Wait(0.2);
    return std::ranges::count(scene.Named("Sections").GetAllBelow<CanvasGroup>(), 1.0f, &CanvasGroup::alpha);
  };
  int completions = 0;
  bar.OnCompletedEvent.Add(bar, [&] { ++completions; });

  bar.SetValue(7.4f);
  EXPECT_EQ(lit(), 7);
  EXPECT_TRUE(scene.Shows("7 / 10"));
  // With a maximum of 8.5 the bar has eight sections, one for each whole unit, and the value of
  // 7.4 still lights seven.
  bar.SetMaxValue(8.5f);
  EXPECT_EQ(lit(), 7);
  EXPECT_EQ(scene.Named("Sections").ChildCount(), 8);

  bar.SetValue(99);
  EXPECT_EQ(bar.Value(), 8.5f);
  // Has to be checked before lit(), which lets time pass: the fill is reported while the bar
  // moves, not by SetValue itself.
  EXPECT_EQ(completions, 0);
  EXPECT_EQ(lit(), 8);
  EXPECT_EQ(completions, 1);

  for (bool highlighted : {true, false}) {  // by the coach
    scene.The<ZarnSliderBarUIElement>().Highlight(highlighted);
    scene.Wait(0.1);
    // The effect goes out with the highlight although the bar is still full.
    EXPECT_EQ(scene.Named("Full").ActiveSelf(), highlighted);
  }
}

TEST(HudPieces, PipsAndTheSnapTimerShowWhatIsLeft) {
  ToolkitScene scene(R"(
    <object name="Pip" active="false"/>
    <object name="Pips"> <ZarnBaseManaBarUI m_pipPrefab="Pip"/> </object>
    <object> <HUDUITimer m_count="." m_label="Caption"/> <Text/> <object name="Caption"> <Text/> </object> </object>)");
  // Only whole units count, so 2.99 lights the pips at 0 and 1 and leaves the one at 2 dark.
  scene.The<ZarnBaseManaBarUI>().SetSprites(2.99f);
  EXPECT_TRUE(scene.Named("Pips").Child(1)->ActiveSelf());
  EXPECT_FALSE(scene.Named("Pips").Child(2)->ActiveSelf());

  auto& timer = scene.The<HUDUITimer>();
  // Time below zero is shown as zero, without a minus sign.
  timer.SetTime(-1);
  EXPECT_EQ(timer.GetObject().Get<Text>()->text, "0.0");
  timer.Hide(true);
  EXPECT_FALSE(timer.GetObject().ActiveSelf());
}

TEST(HudPieces, ACoinLandsOnTheAskedSideAndKeepsItsSize) {
  ToolkitScene scene(R"(
    <object name="Coin" place="0 0 0" scale="3">
      <CoinUI m_rotateCurve="0:0 1:1" m_positionCurve="0:0 0.5:1 1:0" m_shadow="" m_landingParticles=""/>
    </object>)");
  auto& coin = scene.The<CoinUI>();
  // The second toss starts from where the first one ended, so the result must not depend on the
  // side that lay up before.
  for (bool showFace : {true, false}) {
    bool finished = false;
    // The toss switches the coin off when it is over, so it has to be switched on again for the
    // next round.
    coin.SetActive(true);
    coin.Run(coin.FlipCoin(showFace, [&] { finished = true; }));
    scene.Wait(3.6);
    // The coin has landed by now but may still be lying there; the callback gets up to two more
    // seconds.
    EXPECT_EQ(coin.GetObject().LocalScale(), Vec3(3));
    EXPECT_NEAR(coin.GetObject().Forward().y, showFace ? -1 : 1, 0.01);
    EXPECT_TRUE(scene.WaitUntil([&] { return finished; }, 2));
    EXPECT_FALSE(coin.GetObject().ActiveSelf());
  }
}

TEST(HudPieces, AnAnimatedCoinIsTossedWhenItWakesAndLandsAsItIsTold) {
  // The banner's triggers are borrowed for toss, head and tail, so the animator's state tells
  // which one was fired.
  ToolkitScene scene(R"(
    <object name="Coin" template="ui/Banner" active="false">
      <CoinToss m_tossTrigger="Show" m_headTrigger="Hide" m_tailTrigger="Enter"/>
    </object>)");
  auto& coin = scene.The<CoinToss>();
  const auto state = [&] {
    scene.Wait(0.1);
    return scene.Named("Coin").Get<engine::Animator>()->CurrentState();
  };
  coin.Show(true);
  EXPECT_EQ(state(), "Show");
  coin.SetHead();
  EXPECT_EQ(state(), "Hide");
  coin.SetTail();
  // The Enter trigger, used here for tails, leads to the state Show. Coming from Hide, the change
  // can be seen.
  EXPECT_EQ(state(), "Show");
}

TEST(HudPieces, ACarouselFollowsTheFingerAndSettlesOnTheNearestItem) {
  ToolkitScene scene(R"(
    <InputController/>
    <object size="400">
      <Image sprite="ui/plain"/> <ScrollView content="Strip" viewport="." horizontal="true" vertical="false"/>
      <object name="Strip" anchor="left middle" size="1200 400">
        <MatchmakingInfoSwipe m_scrollRect=".." m_navigationManager=""/>
        <object name="Item0"/> <object name="Item1"/> <object name="Item2"/>
      </object>
    </object>)");
  auto& swipe = scene.The<MatchmakingInfoSwipe>();
  // The strip is three items long and the view one, which leaves two steps of scrolling: items 0,
  // 1 and 2 rest at 0, 0.5 and 1. The others are shrunk to 0.75.
  const auto settlesOn = [&](int item) {
    scene.Wait(2);
    EXPECT_EQ(swipe.CurrentView(), item);
    EXPECT_NEAR(scene.The<ScrollView>().HorizontalPosition(), item / 2.0, 0.01);
    for (int i = 0; i < 3; ++i) EXPECT_EQ(swipe.GetObject().Child(i)->LocalScale().x, i == item ? 1 : 0.75f) << i;
  };
  // Counting a pixel as one unit of the strip, items start at 0, 400 and 800. 100 is less than
  // half an item and springs back; 300 is more and goes on to item 1. From there 500 would reach
  // 900, past the end, so it stops at item 2, and the same drag again changes nothing. 300 back
  // from 800 gives 500, which is nearest to item 1.
  for (auto [pixels, item] : {std::pair{-100.0f, 0}, {-300.0f, 1}, {-500.0f, 2}, {-500.0f, 2}, {300.0f, 1}}) {
    SCOPED_TRACE(pixels);
    scene.Drag({540, 960}, {540 + pixels, 960}, 40);
    settlesOn(item);
  }
  swipe.SetEnable(false);
  scene.Step();
  // A drag of a whole item, which would lead from item 1 to item 2 if the carousel were listening.
  scene.Drag({540, 960}, {140, 960}, 40);
  settlesOn(1);

  scene.Press({540, 960});  // and it is away when the finger lifts
  scene.Step();
  swipe.SetActive(false);
  scene.Release();
  scene.Step();
  swipe.SetActive(true);
  // A tenth of the way is a fifth of an item, so item 0 is nearest. It settles only if the finger
  // that lifted unseen is no longer taken to be down.
  scene.The<ScrollView>().SetHorizontalPosition(0.1f);
  settlesOn(0);
}

TEST(HudPieces, PlainSlidersFollowTheirValue) {
  ToolkitScene scene(R"(
    <object name="Mana" template="ui/EnergyBar">
      <ManaSlider m_container="" m_image="Fill" m_mainLabel="" m_maxLabel="" slider="Track" offsetValue="0.5"/>
    </object>
    <object name="Average" template="ui/EnergyBar">
      <ZarnAverageEnergyBarUI m_container="Track" m_image="Fill" m_mainLabel="" m_maxLabel="" m_bar="Track" m_hideOnFull="true"/>
    </object>)");
  scene.The<ManaSlider>().SetValue(3);
  // The slider gets the value plus offsetValue: 3 + 0.5.
  EXPECT_EQ(scene.Named("Mana").GetBelow<engine::Slider>()->Value(), 3.5f);
  auto& average = scene.The<ZarnAverageEnergyBarUI>();
  average.SetValue(4);
  EXPECT_EQ(scene.Named("Average").GetBelow<engine::Slider>()->Value(), 4);
  // The bar is full at 10, and m_hideOnFull then hides it.
  average.SetValue(10);
  EXPECT_FALSE(average.IsBarVisible());
}

TEST(HudPieces, RunArrowsFadeInSwingAndGo) {
  ToolkitScene scene(R"(
    <object name="Run" place="0 0 0" active="false">
      <PlayTypeRunFeedBackUI m_sprites="Arrow" m_arrows="Arrow"/>
      <object name="Arrow" place="1 2 0"> <SpriteRenderer sprite="ui/plain"/> </object>
    </object>)");
  auto& arrows = scene.The<PlayTypeRunFeedBackUI>();
  arrows.Activate({1, 0, 0, 0.8f});
  scene.Wait(0.5);
  EXPECT_FLOAT_EQ(scene.The<engine::SpriteRenderer>().colour.a, 0.8f);
  // The arrow swings about its own place: after half a second it is a quarter of a unit off along
  // z, with x and y unchanged.
  EXPECT_LT(glm::distance(scene.Named("Arrow").LocalPosition(), Vec3(1, 2, -0.25f)), 0.02f);
  arrows.Deactivate();
  scene.Wait(0.3);
  EXPECT_FALSE(arrows.GetObject().ActiveSelf());
}

TEST(HudPieces, HalfTimeBarsLeanAwayFromTheCentreAndFade) {
  ToolkitScene scene(R"(
    <object>
      <BannerHalfTimeBar m_bars="Left; Right; Far" m_maxDistance="200" m_angleVariationDistance="100"/>
      <object name="m_center"/>
      <object name="Left" at="-50 0"> <Image/> </object>
      <object name="Right" at="150 0"> <Image/> </object>
      <object name="Far" at="201 0"> <Image/> </object>
    </object>)");
  scene.Step();
  // Opacity falls evenly to nothing at m_maxDistance: 50 of 200 leaves 0.75.
  EXPECT_NEAR(scene.Named("Left").Get<Image>()->colour.a, 0.75, 0.01);
  // The lean grows up to 15 degrees either side of 90 and is full at m_angleVariationDistance. 50
  // to the left is half of 100, so 90 - 7.5; 150 to the right is beyond it, so 90 + 15.
  EXPECT_NEAR(engine::ToEuler(scene.Named("Left").Rotation()).z, 82.5, 0.1);
  EXPECT_NEAR(engine::ToEuler(scene.Named("Right").Rotation()).z, 105, 0.1);
  // At 201 it is just past the 200, and its image is switched off altogether.
  EXPECT_FALSE(scene.Named("Far").Get<Image>()->Enabled());
}

TEST(HudPieces, TheDigitBoardScrollsToAScoreLowestDigitFirst) {
  std::string digits;
  for (const char* name : {"Ones", "Tens", "Hundreds"}) {
    digits += fmt::format(R"(
      <object name="{}" size="100">
        <ScrollView content="Strip" viewport="." horizontal="false" vertical="true"/> <ZarnScoreBoardNumber m_scrollRectNumber="." m_time="0.2"/>
        <object name="Strip" anchor="centre top" size="100 1000"/>
      </object>)",
                          name);
  }
  ToolkitScene scene(fmt::format(R"(
    <object size="300 100">
      <HorizontalLayout/>
      <ZarnTeamResultContainer m_useScoreBoard="true" m_scoreBoardLayout="." m_scoreBoardNumberList="Ones; Tens; Hundreds"
                               m_inlineScore="" m_scoreShineVfx="" m_bigWinAnimation="" m_celebrationVfx=""/>
      {}
    </object>)",
                                 digits));
  // The strip holds ten digits and shows one, so there are nine steps. Position 1 is the top and
  // means 0, position 0 means 9; a 4 rests at 1 - 4/9, and 9 * 4/9 gives 4 back.
  const auto shown = [&](const char* place) {
    return std::lround(9 * (1 - scene.Named(place).Get<ScrollView>()->VerticalPosition()));
  };
  // The larger score comes first, so that for 24 the third digit has to be put away again. Of 1234
  // the last two digits, 34, are compared.
  for (int score : {1234, 24}) {
    scene.The<ZarnTeamResultContainer>().SetScore(score, false);
    scene.Wait(0.5);
    EXPECT_EQ(10 * shown("Tens") + shown("Ones"), score % 100);
    EXPECT_EQ(scene.Named("Hundreds").ActiveSelf(), score >= 100);
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
