/*
 * Sets up single UI controls in a ToolkitScene from short layouts and works them by taps, drags or
 * direct calls. Attributes in a layout tie a control to other objects by name, with "." for the
 * object it sits on. Where something moves or counts down, the waits are chosen to land in the
 * middle of it or after its end.
 */
#include <gmock/gmock.h>

#include "client/ui/controls/bar.h"
#include "client/ui/controls/button_extensions.h"
#include "client/ui/controls/buttons.h"
#include "client/ui/controls/header_tabs.h"
#include "client/ui/controls/layouts.h"
#include "client/ui/controls/scroll_buttons.h"
#include "client/ui/controls/swipe_manager.h"
#include "client/ui/controls/tab_button.h"
#include "client/ui/controls/timer.h"
#include "client/ui/controls/tooltip.h"
#include "toolkit_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

TEST(Controls, HeaderTabsCloseBeforeTheyOpenAndShareTheWidthAmongTheVisible) {
  ToolkitScene scene(R"(
    <HeaderTabs m_bottomTabImage="" m_selectedTabImage="">
      <m_tabButtonsData> <item id="a" holder="A" button="A"/> <item id="b" holder="B" button="B"/> <item id="c" holder="C" button="C"/> </m_tabButtonsData>
      <m_tabContentData> <item id="a" content="PanelA"/> <item id="b" content="PanelB"/> </m_tabContentData>
    </HeaderTabs>
    <object name="Strip" size="900 132">
      <object name="A" template="ui/TabButton" anchor="fill"/> <object name="B" template="ui/TabButton" anchor="fill"/>
      <object name="C" template="ui/TabButton" anchor="fill"/>
    </object>
    <object name="PanelA"/> <object name="PanelB"/>)");
  auto& tabs = scene.The<HeaderTabs>();
  std::string heard;
  for (std::string id : {"a", "b"}) {
    tabs.AddChangeTabListener(
        id, scene.root, [&, id] { heard += "+" + id; }, [&, id] { heard += "-" + id; });
  }
  // C is hidden before the widths are worked out, so A and B share 900 and get 450 each.
  tabs.ToggleTabByID("c", false);
  tabs.Run(tabs.SetButtonSizeByTMPs());
  scene.Step();
  EXPECT_FLOAT_EQ(scene.Named("B").GetRect()->Width(), 450);  // labels without words share equally

  scene.Tap("B");
  scene.Tap("B");
  // The first tap closes a and then opens b. The second finds b open and still closes and opens
  // it, so its listeners hear both.
  EXPECT_EQ(heard, "-a+b-b+b");
  EXPECT_FALSE(scene.Named("PanelA").ActiveSelf());
  EXPECT_TRUE(scene.Named("PanelB").ActiveSelf());
}

TEST(Controls, AnOpenTabTakesNoTapAndADisabledOneStaysSo) {
  ToolkitScene scene(R"(
    <object name="A" template="ui/Button" at="0 300"> <TabButton m_activateOnSelected="" m_deactivateOnSelected="" m_startOn="true"/> </object>
    <object name="B" template="ui/Button"> <TabButton m_activateOnSelected="" m_deactivateOnSelected=""/> </object>
    <object name="C" template="ui/Button" at="0 -300"> <TabButton m_activateOnSelected="" m_deactivateOnSelected="" m_disabled="true"/> </object>)");
  int clicks = 0;
  auto tab = [&](const char* name) -> TabButton& { return *scene.Named(name).Get<TabButton>(); };
  tab("B").OnClickEvent.Add(scene.root, [&] { ++clicks; });
  // A starts open and gives way to B on the first tap; the second tap meets an open tab and C is
  // disabled, so one click is left.
  for (const char* name : {"B", "B", "C"}) scene.TryTap(name);
  EXPECT_EQ(clicks, 1);
  EXPECT_FALSE(tab("A").IsOn());
  EXPECT_TRUE(tab("B").IsOn());
}

TEST(Controls, EveryTapGetsItsClickAndTheButtonComesBackAtItsOwnSize) {
  ToolkitScene scene(
      R"(<object name="Go" template="ui/Button"> <ButtonExtensions m_visuals="." m_mainText=""/> </object>)");
  int clicks = 0;
  scene.The<ButtonExtensions>().onClick.Add(scene.root, [&] { ++clicks; });
  scene.Tap("Go");
  scene.Tap("Go");
  scene.Wait(0.15);
  EXPECT_GT(scene.Named("Go").LocalScale().x, 1);
  // Switching the object off cuts the bounce short while the button is enlarged; it must come back
  // at 1 and not at the size it had reached.
  scene.Named("Go").SetActive(false);
  scene.Named("Go").SetActive(true);
  EXPECT_EQ(scene.Named("Go").LocalScale(), Vec3(1));
  scene.The<Button>().interactable = false;
  scene.TryTap("Go");
  EXPECT_EQ(clicks, 2);
}

TEST(Controls, ATooltipOutlastsTheTouchThatOpenedIt) {
  ToolkitScene scene(R"(
    <object name="Lock" template="ui/Button"/>
    <object template="popups/shared/Tooltip"> <ZarnTooltip m_button="Lock" m_locKey="daily_deal_locked"/> </object>)");
  // Left alone, the tooltip goes by itself between 4 and 5.2 seconds after the tap. In the first
  // round a touch elsewhere at 3 seconds takes it away sooner.
  for (bool touchesAgain : {true, false}) {
    scene.Tap("Lock");
    scene.Wait(3);
    EXPECT_TRUE(scene.Shows("Keep playing"));
    if (touchesAgain) scene.TapAt({20, 20});
    scene.Wait(1);
    EXPECT_EQ(scene.The<ZarnTooltip>().IsVisible(), !touchesAgain);
    scene.Wait(1.2);
    EXPECT_FALSE(scene.The<ZarnTooltip>().IsVisible());
  }
}

TEST(Controls, ABarHidesWhileItIsFullAndIsEmptyWithoutAMaximum) {
  ToolkitScene scene(R"(
    <object name="Bar" template="ui/Bar"> <BarUI m_container="" m_image="Fill" m_mainLabel="" m_maxLabel="" m_hideOnFull="true"/> </object>)");
  auto& bar = scene.The<BarUI>();
  bar.SetValue(10);
  EXPECT_FALSE(bar.IsBarVisible());
  bar.SetValue(9.99f);
  EXPECT_TRUE(bar.IsBarVisible());
  // Without a maximum the fill must be 0 and not the result of 9.99 / 0.
  bar.SetMaxValue(0);
  EXPECT_EQ(scene.Named("Fill").Get<Image>()->fillAmount, 0);
}

TEST(Controls, ACountdownIsReadyWhenItIsDrawnAgain) {
  ToolkitScene scene(
      R"(<object size="400 100"> <Text/> <UITimer m_timerText="." m_onReadyTextLocKey="Common/open"/> </object>)");
  int completed = 0;
  scene.The<UITimer>().OnComplete.Add(scene.root, [&] { ++completed; });
  scene.The<UITimer>().Setup(base::DateTime::Now() + 2500);
  // 2.5 s less 1.2 leave 1.3, shown rounded down as 1 s.
  scene.Wait(1.2);
  EXPECT_EQ(scene.The<Text>().text, "00:00:01");
  scene.Wait(2);
  EXPECT_EQ(completed, 1);
  // The end itself leaves the zeros standing; the ready text comes with the next UpdateUI.
  EXPECT_EQ(scene.The<Text>().text, "00:00:00");
  scene.The<UITimer>().UpdateUI();
  EXPECT_EQ(scene.The<Text>().text, "Open");
}

TEST(Controls, RowsSlideAsideForANewOneAndReportOnce) {
  ToolkitScene scene(R"(
    <object name="List" size="500 900">
      <ZarnAnimateVerticalLayout expandHeight="false"/> <object name="Old" size="100"/> <object size="100"/>
    </object>)");
  auto& layout = scene.The<ZarnAnimateVerticalLayout>();
  // Offsets grow upwards, so the sign is turned to get the distance from the top of the list.
  auto top = [](const Object& row) { return -row.GetRect()->OffsetMax().y; };
  int reports = 0;
  // Switches the animation off from inside the layout's own event, which the layout has to bear.
  layout.OnAnimationCompleteEvent.Add(scene.root, [&] {
    ++reports;
    layout.SetUseAnimation(false);
  });
  Object& old = scene.Named("Old");
  layout.SetUseAnimation(true);
  Object& added = engine::Copy(old, scene.Named("List"));
  scene.Step();
  EXPECT_FLOAT_EQ(top(added), 200);
  // Sent to the front, the new row pushes the old one from 0 to 100; after 0.1 it is still on its
  // way.
  added.SetFirst();
  scene.Wait(0.1);
  EXPECT_THAT(top(old), testing::AllOf(testing::Gt(0), testing::Lt(100)));
  scene.Wait(1);
  EXPECT_FLOAT_EQ(top(old), 100);
  EXPECT_EQ(reports, 1);
}

TEST(Controls, AFixedGridFillsItsWidth) {
  ToolkitScene scene(R"(
    <object size="330 200"> <FixedGridLayoutGroup m_columns="3" padding="10 10 0 0" spacing="5" cellSize="20"/> <object name="Cell"/> </object>)");
  // 330 less 20 of padding and two gaps of 5 leaves 300, so three columns are 100 wide; the height
  // stays at cellSize.
  EXPECT_EQ(scene.Named("Cell").GetRect()->Size(), Vec2(100, 20));
}

TEST(Controls, FastScrollStopsAtTheOwnRowFirst) {
  ToolkitScene scene(R"(
    <ZarnFastScroll m_scrollRect="List" m_topContainer="m_up" m_bottomContainer="m_down"/>
    <object name="List" template="ui/List"> <object name="Content"> <object size="7001"/> </object> </object>
    <object name="m_up"> <Button/> <CanvasGroup/> </object> <object name="m_down"> <Button/> <CanvasGroup/> </object>)");
  auto& arrows = scene.The<ZarnFastScroll>();
  arrows.SetupInitialPosition(0.4f);
  // 1 is the top and 0 the bottom. Going down stops at the own row at 0.4 and then at 0, and the
  // way up stops there too before 1.
  for (auto [up, reached] : {std::pair(false, 0.4f), {false, 0}, {true, 0.4f}, {true, 1}}) {
    up ? arrows.GoUp() : arrows.GoDown();
    scene.Wait(0.7);
    EXPECT_NEAR(scene.The<ScrollView>().VerticalPosition(), reached, 1e-3);
  }
}

TEST(Controls, ThePagerSnapsToTheNearestPage) {
  ToolkitScene scene(R"(
    <object name="View" anchor="fill">
      <Image sprite="ui/plain"/> <ScrollView content="Pages" horizontal="true" vertical="false"/>
      <object name="Pages" anchor="left middle" size="3240 500">
        <SwipeManager m_scrollRect="View" m_viewport="View" m_panOffset="80"/>
        <object name="First" anchor="left middle" at="40 0" size="1000 500"/>
        <object name="Second" anchor="left middle" size="1000 500"/> <object anchor="left middle" size="1000 500"/>
      </object>
    </object>)");
  scene.The<SwipeManager>().Setup();
  // The drag of 700 leaves the second page nearer than the first, as pages lie 1080 apart (1000
  // plus the offset of 80). Views count from 0, and the page that was left shrinks to 0.75.
  scene.Drag({1000, 960}, {300, 960}, 240);
  scene.Wait(2);
  EXPECT_EQ(scene.The<SwipeManager>().CurrentView(), 1);
  EXPECT_NEAR(scene.PixelsOf(scene.Named("Second")).x, 540, 1);
  EXPECT_EQ(scene.Named("First").LocalScale(), Vec3(0.75f));
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
