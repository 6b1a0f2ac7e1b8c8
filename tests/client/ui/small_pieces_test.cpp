// The pieces that a layout only has to name, most of which the shipped screens do not use.

#include <gmock/gmock.h>

#include "client/app/menu/ui_manager.h"
#include "client/ui/common/json_forms.h"
#include "client/ui/common/screen_fit.h"
#include "client/ui/common/simple_pool.h"
#include "client/ui/controls/button_looks.h"
#include "client/ui/controls/buttons.h"
#include "client/ui/controls/header_tabs.h"
#include "client/ui/controls/small_pieces.h"
#include "client/ui/controls/tab_button.h"
#include "client/ui/effects/fades.h"
#include "client/ui/effects/share_screen.h"
#include "client/ui/effects/small_animations.h"
#include "toolkit_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

TEST(SmallPieces, MirrorsAndLimitsFollowWhatChanges) {
  ToolkitScene scene(R"(
    <object name="Original"> <Text text="a"/> </object>
    <object name="Echo"> <Text/> <ZarnUILabelMask m_maskParent="Original" m_textLabel="." update="true"/> </object>
    <object name="Book"> <Image sprite="ui/disc"/> <LoopSpriteAnimation m_image="." m_sprites="ui/disc; ui/ring" m_time="1"/> </object>
    <object name="Shadow"> <Image/> <ZarnShadowImageUI m_content="Book" m_shadow="."/> </object>
    <object name="Row">
      <HideChilds m_maxNumbersOfChilds="1"/> <object name="Pinned" active="false"> <ZarnKeepPosition/> </object> <object name="Surplus"/>
    </object>
    <object name="Raised"> <Canvas/> <OverrideSortingLayer m_canvas="." m_sortingLayerId="1" m_delayOneFrame="true"/> </object>)");
  scene.Wait(0.1);
  const Vec3 pinnedAt = scene.Named("Pinned").Position();
  const engine::Asset<Sprite> firstPicture = scene.Named("Shadow").Get<Image>()->sprite;
  // The sources change after the first frames, so a piece that copied its source once at the start
  // would fail here.
  scene.Named("Original").Get<Text>()->text = "b";
  scene.Named("Row").SetLocalPosition({300, 0, 0});
  // A picture of the loop lasts m_time, one second. The checks fall at 0.1, 1.2 and 2.2 seconds,
  // so the shadow shows the first picture, the second and the first again.
  scene.Wait(1.1);
  EXPECT_EQ(scene.Named("Echo").Get<Text>()->text, "b");
  EXPECT_NE(scene.Named("Shadow").Get<Image>()->sprite, firstPicture);
  // HideChilds works both ways: with a limit of 1 it switches on the first child, which the layout
  // left inactive, and switches off the one after it.
  EXPECT_TRUE(scene.Named("Pinned").ActiveSelf());
  EXPECT_FALSE(scene.Named("Surplus").ActiveSelf());
  EXPECT_NEAR(scene.Named("Pinned").Position().x, pinnedAt.x, 0.01);
  EXPECT_EQ(scene.Named("Raised").Get<engine::Canvas>()->sortingLayer, engine::SortingLayerName(1));
  scene.Wait(1);
  EXPECT_EQ(scene.Named("Shadow").Get<Image>()->sprite, firstPicture);
}

TEST(SmallPieces, FitThemselvesToTheShapeOfTheScreen) {
  for (const bool isTablet : {false, true}) {
    SCOPED_TRACE(isTablet);
    // The object All stays inactive until the screen has its final shape, so the pieces wake up on
    // that shape and not on the one the scene begins with.
    ToolkitScene scene(R"(
      <object name="All" anchor="fill" active="false">
        <object name="Corner" at="0 400" size="100"> <object name="Cover" size="10"> <UIFullScreener/> </object> </object>
        <object name="Picture"> <Image sprite="ui/disc"/> <AspectFitter ratio="5"/> <FitScreenSize/> </object>
        <object name="Aside"> <LayoutElement/> <LayoutIgnorerOnRatio m_targetElement="." m_targetAnchoredPosition="70 0"/> </object>
        <object name="Small"> <ScaleChangerOnScreen/> </object>
        <object anchor="right middle" at="-100 0" size="0"> <object name="Tip" size="400 100"> <AdjustItemInsideScreen/> </object> </object>
      </object>)");
    // The tablet is 3 to 4. The phone is much narrower and loses 90 pixels of height in its usable
    // area, which Cover has to ignore: its top must reach 2340 and not 2250.
    const Vec2 screen = isTablet ? Vec2(1536, 2048) : Vec2(1080, 2340);
    scene.Resize(screen, engine::Area{0, 0, screen.x, isTablet ? screen.y : screen.y - 90});
    scene.Named("All").SetActive(true);
    scene.Wait(0.1);
    EXPECT_EQ(scene.Named("Cover").GetRect()->Height(), 10) << "there is no menu yet";
    // UIFullScreener begins to stretch once a UIManager exists. Its mere presence counts, so it
    // can be switched off here.
    scene.root.Add<UIManager>().SetEnabled(false);
    scene.Wait(0.1);
    const auto corners = scene.Named("Cover").GetRect()->WorldCorners();
    EXPECT_NEAR(corners[0].y, 0, 0.1);
    EXPECT_NEAR(corners[2].y, screen.y, 0.1);
    EXPECT_EQ(scene.The<engine::AspectFitter>().ratio, 1);
    EXPECT_EQ(scene.Named("Aside").Get<engine::LayoutElement>()->ignore, isTablet);
    EXPECT_EQ(scene.Named("Aside").GetRect()->AnchoredPosition().x, isTablet ? 70 : 0);
    EXPECT_EQ(scene.Named("Small").LocalScale().x, isTablet ? 1 : 0.9f);
    // The parent's point lies 100 inside the right edge and the tip is 400 wide, so half of it,
    // 200, would reach 100 past the edge. It has to move left by exactly those 100.
    scene.The<AdjustItemInsideScreen>().CheckTooltipPosition();
    EXPECT_EQ(scene.Named("Tip").GetRect()->AnchoredPosition().x, -100);
  }
}

TEST(SmallPieces, FadesKeepTheirTimes) {
  struct Case {
    const char* piece;
    std::vector<float> alphas;  // half a second apart
  };
  // FadeOnStart is half way at 0.5 seconds and stays full from 1 second on. The blink needs 0.5
  // seconds for one way, so the samples find it at 0.2 and 1 in turn.
  for (const Case& each : {
           Case{R"(<FadeOnStart m_cg="." m_time="1"/>)", {0.5f, 1, 1}},
           {R"(<UIBlinkEffect m_canvasGroup="." m_duration="0.5" m_minAlpha="0.2" m_when="OnStart"/>)",
            {0.2f, 1, 0.2f, 1}},
           {R"(<FadeImage m_canvasGroup="."/>)", {1, 1, 1, 1, 0}},
       }) {
    ToolkitScene scene(fmt::format("<object> <CanvasGroup/> {} </object>", each.piece));
    // FadeImage waits for this call, while the other two begin by themselves.
    if (auto* image = scene.root.GetBelow<FadeImage>()) image->Animate(0.5f, 3, 0.5f);
    for (const float alpha : each.alphas) {
      scene.Wait(0.5);
      EXPECT_NEAR(scene.The<CanvasGroup>().alpha, alpha, 0.15) << each.piece;
    }
  }
}

TEST(SmallPieces, TheIdlePulseBeginsLateAndEndsAtATouch) {
  ToolkitScene scene(
      R"(<object name="Chest"> <ZarnIdleAnimation m_idleTime="2" m_scaleTime="0.5" m_targetScale="2"/> </object>)");
  auto pulsesWithin = [&](double seconds) {
    return scene.WaitUntil([&] { return scene.Named("Chest").LocalScale().x > 1.5f; }, seconds);
  };
  for (int round = 0; round < 2; ++round) {
    // A pulse begins after 2 idle seconds and grows for 0.5, so it is not seen within 1.4 seconds
    // but is within the following 2. In the second round 0.6 seconds have already gone since the
    // tap; 1.4 more make 2, when the pulse is only due to begin. This holds because the touch
    // restarts the count.
    EXPECT_FALSE(pulsesWithin(1.4));
    EXPECT_TRUE(pulsesWithin(2));
    scene.TapAt({10, 10});
    scene.Wait(0.6);
    EXPECT_EQ(scene.Named("Chest").LocalScale(), Vec3(1));
  }
}

TEST(SmallPieces, ATapTogglesOneViewAndALongPressShowsAnother) {
  ToolkitScene scene(R"(
    <object name="Cell" size="300">
      <Image sprite="ui/panel" touches="yes"/>
      <ZarnInputStateUI> <m_tapStateObjects showOnState="Menu" hideOnState=""/> <m_holdStateObjects showOnState="Peek" hideOnState=""/> </ZarnInputStateUI>
      <object name="Menu" active="false"/> <object name="Peek" active="false"/>
    </object>)");
  // The tap view stays after the finger has gone, so a second tap has to close it; the hold view
  // below lasts as long as the finger.
  for (const bool isOpen : {true, false}) {
    scene.Tap("Cell");
    EXPECT_EQ(scene.Named("Menu").ActiveSelf(), isOpen);
  }
  scene.Press(scene.PixelsOf(scene.Named("Cell")));
  scene.Wait(2.2);
  EXPECT_TRUE(scene.Named("Peek").ActiveSelf());
  scene.Release();
  scene.Step();
  EXPECT_FALSE(scene.Named("Peek").ActiveSelf());
}

TEST(SmallPieces, TabsMoveTheirMarksAndPanels) {
  ToolkitScene scene(R"(
    <object name="Sliding" at="0 500">
      <TabButtonGroupHighlight/> <object name="m_selectedBackground" at="-300 0"/>
      <object name="A" template="ui/Button" at="-300 0"> <TabButton m_activateOnSelected="" m_deactivateOnSelected="" m_startOn="true"/> </object>
      <object name="B" template="ui/Button" at="300 0"> <TabButton m_activateOnSelected="" m_deactivateOnSelected=""/> </object>
    </object>
    <object name="Radio">
      <ZarnTabButtons m_tabButtons="C; D"/>
      <object name="C" template="ui/Button" at="-300 0"> <ZarnTabHeaderButton m_button="." m_selectedImage="Icon"/> </object>
      <object name="D" template="ui/Button" at="300 0"> <ZarnTabHeaderButton m_button="." m_selectedImage="Icon"/> </object>
    </object>
    <object name="Panel"> <CanvasGroup/> <UIItemCanvasGroup container="."/> <TabSwitchUIHandler tabs="."/> </object>)");
  // A starts selected, so the tap on B moves the mark from -300 to 300. In Radio the tabs begin as
  // C, D; the tap on C comes last and moves it to the end of its siblings, so child 1 is C.
  for (const char* name : {"B", "D", "C"}) scene.Tap(name);
  scene.The<TabSwitchUIHandler>().CloseAllTabs();
  scene.Wait(0.3);
  EXPECT_EQ(scene.Named("m_selectedBackground").GetRect()->AnchoredPosition().x, 300);
  EXPECT_TRUE(scene.Sees("C/Icon"));
  EXPECT_FALSE(scene.Sees("D/Icon"));
  EXPECT_EQ(scene.Named("Radio").Child(1)->name, "C");
  EXPECT_FALSE(scene.Named("Panel").Get<CanvasGroup>()->blocksTouches);
}

TEST(SmallPieces, AHighlightedButtonSwapsItsPictureAndItsObjects) {
  ToolkitScene scene(R"(
    <object name="Switch" size="200">
      <Image sprite="ui/ring"/> <CanvasGroup/> <object name="On"/> <object name="Off"/>
      <HighlightButtonImageUI m_background="." m_canvasGroup="." m_normalImage="ui/ring" m_highlightImage="ui/disc"
                              m_toEnableOnHighlight="On" m_toDisableOnHighlight="Off"/>
    </object>)");
  const engine::Asset<Sprite> normal = scene.The<Image>().sprite;
  bool isOn = false;
  scene.The<HighlightButtonUI>().OnClickEvent.Add(scene.root, [&](auto& button) { button.Highlight(isOn = !isOn); });
  for (const bool on : {true, false}) {
    scene.Tap("Switch");
    scene.Wait(0.5);
    EXPECT_EQ(scene.The<Image>().sprite != normal, on);
    EXPECT_EQ(scene.The<CanvasGroup>().alpha, on ? 1 : 0.6f);
    EXPECT_EQ(scene.Named("On").ActiveSelf(), on);
    EXPECT_NE(scene.Named("Off").ActiveSelf(), on);
  }
}

TEST(SmallPieces, AHiddenEntryCountsItsTaps) {
  // With three clicks to activate, a restarting counter acts on taps 3 and 6 of the 7. Without a
  // restart, the third tap and those after it act, which makes taps 3 to 7.
  for (const auto& [restarts, acts] : {std::pair("true", "..x..x."), {"false", "..xxxxx"}}) {
    // The delimiter xml is needed because the layout holds a closing bracket right before a
    // quotation mark, after SetActive(true, which would end a plain raw string.
    ToolkitScene scene(fmt::format(R"xml(
      <object name="Corner" template="ui/Button">
        <MultipleClickButton m_clicksToActivate="3" m_restartCount="{}" m_onClickAction="Mark:SetActive(true)"/>
      </object>
      <object name="Mark" active="false"/>)xml",
                                   restarts));
    std::string seen;
    for (int tap = 0; tap < 7; ++tap) {
      scene.Tap("Corner");
      seen += scene.Named("Mark").ActiveSelf() ? 'x' : '.';
      // Switched off again so that the next letter tells of the next tap alone.
      scene.Named("Mark").SetActive(false);
    }
    EXPECT_EQ(seen, acts);
  }
}

TEST(SmallPieces, TheShareLayoutIsPutBackAlsoAfterTwoTaps) {
  ToolkitScene scene(R"(
    <GameShareScreen m_rewardsRect="" m_rewardsScrenShootPosition="" m_skillRating="" m_skillRatingScreenShootPosition=""
                     m_rewardTitleRect="" m_rewardTitleScreenShootPosition="">
      <m_enableOnCaptureStart showOnState="" hideOnState="Foot"/>
    </GameShareScreen>
    <object name="m_teamsRect" at="0 500"/> <object name="m_teamsScreenShotPosition" at="0 200"/> <object name="Foot"/>
    <object name="m_shareButton" template="ui/Button"/>)");
  // The second tap comes while the layout is already arranged. It must not take 200 for the place
  // to go back to: after a second the teams have to be at 500 again.
  for (int tap = 0; tap < 2; ++tap) scene.Tap("m_shareButton");
  for (const bool isArranged : {true, false}) {
    EXPECT_EQ(scene.Named("m_teamsRect").GetRect()->AnchoredPosition().y, isArranged ? 200 : 500);
    EXPECT_NE(scene.Named("Foot").ActiveSelf(), isArranged);
    scene.Wait(1);
  }
}

struct CountedLoan : ISimplePoolObject {
  void OnRequest() override { ++requests; }
  void OnReturn() override { ++returns; }
  int requests = 0, returns = 0;
};

TEST(SmallPieces, APlainPoolTakesAnObjectBackOnce) {
  SimplePool<CountedLoan> pool;
  CountedLoan& first = pool.Pull();
  // The second Push of the same object must be ignored. If it were stored twice, the next two
  // pulls would hand one object to two borrowers. The counts agree: requested twice, returned
  // once.
  for (int i = 0; i < 2; ++i) pool.Push(first);
  EXPECT_EQ(&pool.Pull(), &first);
  EXPECT_NE(&pool.Pull(), &first);
  EXPECT_EQ(std::pair(first.requests, first.returns), std::pair(2, 1));
}

TEST(SmallPieces, AShuffleReachesEveryOrder) {
  std::set<std::vector<int>> orders;
  for (int i = 0; i < 500; ++i) {
    // The list is made afresh in each round, so an order comes from one shuffle and not from a
    // chain of them. Three numbers have 3! = 6 orders, and 500 fair shuffles practically never
    // miss one.
    std::vector list{1, 2, 3};
    IListExt::Shuffle(list);
    orders.insert(list);
  }
  EXPECT_EQ(orders.size(), 6u);
}

TEST(SmallPieces, JsonFormsTakeBadTextsAndFractionsOfSeconds) {
  ToolkitScene scene;
  // The second text is broken and the third is valid JSON but no dictionary. Both must give false,
  // an empty map and a logged error; TakeErrors empties the log, so a round is not judged by the
  // one before.
  for (const auto& [text, entries] : {std::pair(R"({"a": 1})", 1u), {"{", 0u}, {"[1]", 0u}}) {
    base::Value map;
    EXPECT_EQ(JsonToolsExt::TryDeserializeDictionary(text, map), entries > 0);
    EXPECT_EQ(map.Entries().size(), entries);
    EXPECT_EQ(scene.TakeErrors().empty(), entries > 0);
  }
  // The number inside counts milliseconds and the JSON seconds: 1500 is written as 1.5, a fraction
  // that whole seconds would lose, and is read back as 1500.
  EXPECT_EQ(TimeSpanFloatSeconds::WriteJson(1500).As<double>(), 1.5);
  EXPECT_EQ(TimeSpanFloatSeconds::ReadJson(1.5), 1500);
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
