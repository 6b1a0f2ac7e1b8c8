// The HUD's pieces that need no match.

#include "client/match/hud/coin_toss.h"
#include "client/match/hud/countdowns.h"
#include "client/match/hud/energy_bar.h"
#include "client/match/hud/pip_bars.h"
#include "client/ui/toolkit_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

TEST(HudPieces, TheEnergyBarLightsWholeUnitsAndReportsAFullFillOnce) {
  ToolkitScene scene(R"(
    <object template="ui/EnergyBar">
      <ZarnSliderBar m_canvasGroup="." m_container="" m_image="Fill" m_mainLabel="Label" m_maxLabel="" m_fillBar="Track"
                     m_sectionsHolder="Sections" m_highlightsHolder="" m_highlightPrefab="" m_fullEnergyVFX="Full"/>
      <object name="m_sectionPrefab" active="false"> <CanvasGroup alpha="0"/> <ZarnSliderBarSection m_canvasGroup="."/> </object>
    </object>)");
  auto& bar = scene.The<ZarnSliderBar>();
  const auto lit = [&] {
    scene.Wait(0.2);
    return std::ranges::count(scene.Named("Sections").GetAllBelow<CanvasGroup>(), 1.0f, &CanvasGroup::alpha);
  };
  int completions = 0;
  bar.OnCompletedEvent.Add(bar, [&] { ++completions; });

  bar.SetValue(7.4f);
  EXPECT_EQ(lit(), 7);
  EXPECT_TRUE(scene.Shows("7 / 10"));
  bar.SetMaxValue(8.5f);
  EXPECT_EQ(lit(), 7);
  EXPECT_EQ(scene.Named("Sections").ChildCount(), 8);

  bar.SetValue(99);
  EXPECT_EQ(bar.Value(), 8.5f);
  EXPECT_EQ(completions, 0);
  EXPECT_EQ(lit(), 8);
  EXPECT_EQ(completions, 1);
}

TEST(HudPieces, PipsAndTheSnapTimerShowWhatIsLeft) {
  ToolkitScene scene(R"(
    <object name="Pip" active="false"/>
    <object name="Pips"> <ZarnBaseManaBarUI m_pipPrefab="Pip"/> </object>
    <object> <HUDUITimer m_count="." m_label="Caption"/> <Text/> <object name="Caption"> <Text/> </object> </object>)");
  scene.The<ZarnBaseManaBarUI>().SetSprites(2.99f);
  EXPECT_TRUE(scene.Named("Pips").Child(1)->ActiveSelf());
  EXPECT_FALSE(scene.Named("Pips").Child(2)->ActiveSelf());

  auto& timer = scene.The<HUDUITimer>();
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
  for (bool showFace : {true, false}) {
    bool finished = false;
    coin.SetActive(true);
    coin.Run(coin.FlipCoin(showFace, [&] { finished = true; }));
    scene.Wait(3.6);
    EXPECT_EQ(coin.GetObject().LocalScale(), Vec3(3));
    EXPECT_NEAR(coin.GetObject().Forward().y, showFace ? -1 : 1, 0.01);
    EXPECT_TRUE(scene.WaitUntil([&] { return finished; }, 2));
    EXPECT_FALSE(coin.GetObject().ActiveSelf());
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
