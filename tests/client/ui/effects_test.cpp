/*
 * Runs visual effects to their end and checks both what they show on the way and what they leave
 * behind. Repeated runs on the same scene make sure that an effect puts itself back.
 */
#include "client/ui/effects/celebration_banner.h"
#include "client/ui/effects/spawn_and_direct_vfx.h"
#include "client/ui/effects/vfx_chunk.h"
#include "toolkit_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

// Shared by the flight tests. The canvas overrides its sorting, with 600, just for as long as a
// flight lasts.
constexpr char kFlight[] = R"(
  <object name="m_canvasOverride" anchor="fill">
    <Canvas/>
    <SpawnAndDirectVFX m_canvasOverride="." m_doOverrideSort="true" m_overrideSortingOrder="600" m_doClamp="true"
        m_startDelay="0.1" m_spawnRatePerSpawnDelay="0.02" m_duration="0.3" m_doValueIncreaseOnReach="true"
        m_forceIntValueIncreaseOnReach="true" m_doPlayBumpOnItemReachTarget="true" m_targetHolder="m_target"
        m_targetTextToIncrease="m_target" m_targetSliderToIncrease=""/>
    <object name="m_prefab" active="false"> <CanvasGroup/> </object> <object name="m_spawnPivot"/>
    <object name="m_target" at="300 800"> <Text/> </object>
  </object>)";

TEST(Flights, CountUpFinishOnceAndLeaveNothingBehind) {
  ToolkitScene scene(kFlight);
  auto& flight = scene.The<SpawnAndDirectVFX>();
  int finished = 0;
  flight.Setup(50, 150, 100);
  flight.SetupAndRun(
      0, [&] { ++finished; }, false);
  // Lands after the start delay of 0.1 and before the first icon can arrive at 0.1 + 0.3, so all
  // that were spawned are still there.
  scene.Wait(0.2);
  EXPECT_EQ(scene.Named("m_spawnPivot").ChildCount(), 35);
  EXPECT_EQ(scene.The<engine::Canvas>().sortingOrder, 600);
  scene.Wait(3);
  EXPECT_EQ(finished, 1);
  EXPECT_EQ(scene.The<Text>().text, "150");
  EXPECT_EQ(scene.Named("m_spawnPivot").ChildCount(), 0);
  EXPECT_EQ(scene.Named("m_target").LocalScale(), Vec3(1));
  EXPECT_FALSE(scene.The<engine::Canvas>().overrideSorting);
}

TEST(Flights, WithoutIconsTheyFinishAndGivenUpTheyDoNot) {
  for (auto [icons, finishes] : {std::pair(0, true), {5, false}}) {
    ToolkitScene scene(kFlight);
    bool finished = false;
    scene.The<SpawnAndDirectVFX>().SetupAndRun(icons, [&] { finished = true; });
    // Given up before any time passes: the callback must stay silent, while the canvas still gets
    // its sorting back.
    if (!finishes) scene.The<SpawnAndDirectVFX>().DestroySpawnedObjects();
    scene.Wait(2);
    EXPECT_EQ(finished, finishes);
    EXPECT_FALSE(scene.The<engine::Canvas>().overrideSorting);
  }
}

TEST(Effects, ABannerLeavesByItselfEveryTime) {
  ToolkitScene scene(R"(<object template="popups/shared/CelebrationBanner"/>)");
  int hidden = 0;
  for (int showing = 1; showing <= 2; ++showing) {
    scene.The<CelebrationBannerVFX>().Show("InGame/inGame_touchdown", {}, true, [&] { ++hidden; });
    // Shown at 2 and gone at 3 without a call to hide it, with one callback per showing.
    scene.Wait(2);
    EXPECT_TRUE(scene.Shows("TOUCHDOWN"));
    scene.Wait(1);
    EXPECT_FALSE(scene.Shows("TOUCHDOWN"));
    EXPECT_EQ(hidden, showing);
  }
}

TEST(Effects, AChunkPlaysItsPartsInTurnAndCanBeReplayed) {
  ToolkitScene scene(R"(
    <object name="Shine">
      <RectTransformVfxChunk m_rectTransform="." m_duration="0.5" m_doMove="true" m_moveTo="100 0 0" m_doScale="true" m_scaleTo="2"/>
    </object>)");
  for (int pass = 0; pass < 2; ++pass) {
    scene.The<VfxChunk>().Restart();
    // At 0.4 of the 0.5 move the scale has not begun; it takes its own 0.5 afterwards. In the
    // second pass Restart must bring it back from 2 to 1.
    scene.Wait(0.4);
    EXPECT_GT(scene.Named("Shine").LocalPosition().x, 50);
    EXPECT_EQ(scene.Named("Shine").LocalScale(), Vec3(1));
    scene.Wait(1);
    EXPECT_EQ(scene.Named("Shine").LocalScale(), Vec3(2));
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
