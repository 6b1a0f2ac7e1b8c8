/*
 * Checks basic UI pieces: finished texts, element addresses, the object pool, timed routines, the
 * fit to the screen and the input controller. Most tests put a few objects into a ToolkitScene and
 * move time on by Step or Wait, so in the routine tests the number of steps is part of the result.
 */
#include <gmock/gmock.h>

#include "client/ui/common/input_controller.h"
#include "client/ui/common/object_pool.h"
#include "client/ui/common/screen_fit.h"
#include "client/ui/common/timed_routines.h"
#include "client/ui/common/ui_element.h"
#include "client/ui/text/ordinals.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/gamedata/events.h"
#include "toolkit_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

TEST(Texts, AreBuiltFromTheShippedTerms) {
  using namespace ZarnLoc;
  ToolkitScene scene;
  // The texts are built while this array is filled, so the scene comes first. 48 h 30 min gives
  // "2d 30m ": the empty hours are left out and the last space stays.
  const std::pair<std::string, std::string> cases[] = {
      {GetRemainingTime(59'000), "Ending soon"},
      {GetRemainingTime(-base::MinuteMs), "Ending soon"},
      {GetRemainingTime((48 * 60 + 30) * base::MinuteMs), "Ends in 2d 30m "},
      {GetRemainingMatchesText(0), "No rematches left"},
      {GetRemainingMatchesText(2), "2 rematches left"},
      {GetCardRarityLoc("Rare", 1), "Rare card"},
      {GetCardRarityLoc("Rare", 3), "Rare cards"},
      {GetCardRarityLabelLoc("rare"), ""},
      {GetCategory(ZarnCardCategory::Offense, ECategory::Title), "Offense Lineup"},
      {GetRole(ZarnPosition::OTightEnd), "–"},
      {GetTranslationOrDefault(GetArchetypeDescription("RunningBackPowerRunner")), "Breaks tackles."},
      {GetEventStepWarning("cupScore2"), "Steps are reached one after the other."},
      {GetEventStepCondition({"cupScore2", {}}), "Score 0 touchdowns"},
      {GetEventWinCounter("1", "4"), "Steps: 1/4 reached"},
      {GetEventName("unheardOf"), "Events/unheardOf"},
      {GetLocalizeCountryName("South Harbor"), "South Harbor"},
      {GetStadiumName(1), "Stonewater"},
      {GetFound(8, 20), "Found 8/20"},
  };
  for (const auto& [built, expected] : cases) EXPECT_EQ(built, expected);
  // Each string is input and expectation at once, as stoi stops at the first letter. 11, 13 and
  // 112 take "th" in spite of their last digit.
  for (const char* ordinal : {"0th", "1st", "22nd", "3rd", "4th", "11th", "13th", "101st", "112th", "-1"}) {
    EXPECT_EQ(NumberUtils::NumberToOrdinalPosition(std::stoi(ordinal)), ordinal);
  }
}

TEST(UIElements, AnAddressEndsInAnIndexOnlyAsAWholeNumber) {
  for (auto [address, isIndex, index] :
       {std::tuple("deck.3", true, 3), {"deck", false, -1}, {"deck.x", false, 0}, {"deck.3.x", false, 0}}) {
    std::string element;
    // Starts at 7, which no case expects, so an index left unset shows. -1 means no index part, 0
    // one that is no whole number.
    int found = 7;
    EXPECT_EQ(UIElement::GetAdressAndSubIndex(address, element, found), isIndex) << address;
    EXPECT_EQ(element, "deck");
    EXPECT_EQ(found, index) << address;
  }
}

TEST(ObjectPool, ReusesTheLastReturnedAndForgetsTheDestroyed) {
  ToolkitScene scene(R"(<object name="Row" size="100" active="false"/>)");
  ZarnObjectPool pool(scene.Named("Row"), 0, 2);
  std::vector<Ref<Object>> rows;
  for (int i = 0; i < 4; ++i) rows.push_back(pool.Instantiate(scene.root));
  engine::Destroy(*rows[3]);
  scene.Step();
  pool.Destroy(*rows[2]);
  // Returned twice but to be kept once; otherwise it would fill both places of the pool, whose
  // maximum is 2.
  pool.Destroy(*rows[2]);
  // Row 1 and then row 0 follow row 2. The pool is full after row 1, so row 0 is destroyed, and
  // row 1 comes out first as the last one kept. Row 3 no longer exists and must be skipped.
  pool.RecycleAll();
  scene.Step();
  EXPECT_FALSE(rows[0]);  // beyond the maximum
  EXPECT_EQ(&pool.Instantiate(scene.root), rows[1].Get());
  EXPECT_TRUE(rows[1]->ActiveInScene());
  EXPECT_EQ(&pool.Instantiate<Rect>(scene.root), rows[2]->GetRect());
}

TEST(ObjectPool, PiecesThatComeBackLieSideBySideAgain) {
  ToolkitScene scene(R"(<object name="Line" size="300 100"> <HorizontalLayout/> </object>
                        <object name="Piece" size="100" active="false"/>)");
  ZarnObjectPool pool(scene.Named("Piece"));
  for (int look = 0; look < 2; ++look) {
    pool.RecycleAll();
    pool.Instantiate(scene.Named("Line"));
    const Object& second = pool.Instantiate(scene.Named("Line"));
    scene.Step();
    // Two pieces share 300, so each has 150 and the second has its centre at 150 + 75 = 225. The
    // second look must give the same with pieces from the pool.
    EXPECT_EQ(second.GetRect()->AnchoredPosition().x, 225) << look;
  }
}

TEST(TimedRoutines, TakeTheirFirstStepAtOnce) {
  ToolkitScene scene;
  Component& host = *scene.root.GetRect();
  std::vector<float> values;
  // Sets the frame time that the first step inside Run counts with: 0.0625 of 0.25 is a quarter,
  // hence 2.5 at once. These fractions add up exactly, so the delay reaches 0 without rounding.
  scene.Step(0.0625);
  host.Run(CoroutinesUtils::Lerp(0.25f, 0, 10, [&](float value) { values.push_back(value); }));
  const engine::RoutineHandle delay = host.Run(CoroutinesUtils::Delay(0.25f));
  for (int i = 0; i < 3; ++i) scene.Step(0.0625);
  EXPECT_THAT(values, testing::ElementsAre(2.5f, 5, 7.5f, 10));
  EXPECT_TRUE(delay.Running());  // exactly 0 is left
  scene.Step(0.0625);
  EXPECT_FALSE(delay.Running());
}

TEST(ScreenFit, APanelKeepsOutOfTheNotch) {
  ToolkitScene scene(R"(<object name="Panel" anchor="fill" active="false"> <NotchUIHelper/> </object>)");
  // The safe area ends 90 below the top edge; it is set before the panel wakes.
  scene.Resize({1080, 1920}, engine::Area{0, 0, 1080, 1830});
  scene.Named("Panel").SetActive(true);
  scene.Wait(0.2);
  EXPECT_NEAR(scene.Named("Panel").GetRect()->WorldCorners()[1].y, 1830, 0.1);
}

struct DragDiary : Component, IDraggable {
  void OnBeginDrag(Vec2, int) override { entries += "begin "; }
  void OnDrag(Vec2, int) override { entries += "drag "; }
  void OnDrop(Vec2, int) override { entries += "drop "; }
  void OnCancel(int) override { entries += "cancel "; }
  std::string entries;
};

TEST(InputController, TellsTapsDragsAndSwipesApart) {
  ToolkitScene scene("<InputController/>");
  auto& diary = scene.root.Add<DragDiary>();
  InputController& input = *InputController::Instance();
  input.SetDraggable(diary);
  input.OnInputUp.Add(diary, [&](Vec2, int) { diary.entries += "up "; });
  input.OnSwipeEvent.Add(
      diary, [&](ESwipeDirection to, Vec2, Vec2) { diary.entries += fmt::format("swipe{} ", static_cast<int>(to)); });

  struct Case {
    Vec2 travel;
    double holdSeconds;
    bool cancelled;
    const char* heard;
  };
  // Moving 5 begins a drag, 4.9 does not. A long quick travel is also a swipe, but not after a
  // hold of 0.3. The single move is spent on beginning the drag, so no case hears "drag".
  for (const Case& each : {Case{{4.9f, 0}, 0, false, "up "},
                           {{5, 0}, 0, false, "begin up drop "},
                           {{216, 384}, 0, false, "begin up swipe12 drop "},
                           {{-216, 0}, 0.3, false, "begin up drop "},
                           {{216, 0}, 0, true, "begin cancel "}}) {
    scene.Press({500, 500});
    scene.Step();
    if (each.holdSeconds > 0) scene.Wait(each.holdSeconds);
    scene.Move(Vec2(500) + each.travel);
    scene.Step();
    each.cancelled ? scene.Cancel() : scene.Release();
    scene.Step();
    EXPECT_EQ(std::exchange(diary.entries, ""), each.heard);
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
