/*
 * Drives a whole client and checks what the tutorial's screens show and accept: highlights,
 * popups, match reports, lessons and a tutorial line. Tests call managers such as
 * ZarnTutorialUIManager directly and send taps, waits and conditions as script lines to game.Play.
 * Tap throws when its target cannot be reached, which tells a covered button from a free one.
 * Screens change over time, so waits stand between an action and the check of its lasting result.
 */
#include <gmock/gmock.h>

#include "client/match/stage/quantum_helper.h"
#include "client/started_client.h"
#include "client/tutorial/highlight_element.h"
#include "client/tutorial/lessons_ui.h"
#include "client/tutorial/match_analytics.h"
#include "client/tutorial/plain_ui_manager.h"
#include "client/tutorial/tutorial_ui_manager.h"
#include "game/tutorial/handler_lookup.h"
#include "platform/engine/draw/renderers.h"
#include "sdk/tutorial/training_camp.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

TEST(TutorialHighlights, LeaveOnlyTheirElementToTapHoweverFastTheyChange) {
  StartedClient game;
  ZarnTutorialUIManager& tutorial = *ZarnTutorialUIManager::Instance();
  // One name is in capitals and is taken back in small letters below, so names have to match in
  // any case.
  for (const char* tab : {"tab_button_store", "tab_button_social", "TAB_BUTTON_DECK"}) tutorial.Highlight(tab, true);
  game.Wait(0.5);
  for (const char* tab : {"tab_button_store", "tab_button_deck", "tab_button_social"}) tutorial.Highlight(tab, false);
  // Lit again with no wait after its own highlight ended; the winding up of the earlier calls must
  // not take this dark layer along.
  tutorial.Highlight("tab_button_deck", true);
  game.Wait(0.5);
  EXPECT_TRUE(game.Sees("m_tapLook"));
  EXPECT_ANY_THROW(game.Tap("tab_button_store"));
  EXPECT_ANY_THROW(game.Tap("tab_button_social"));

  int taps = 0;
  tutorial.WaitButtonTap("tab_button_deck", [&] { ++taps; });
  game.Tap("tab_button_deck");
  tutorial.Highlight("tab_button_deck", false);
  // The second tap on the deck leaves taps at 1: WaitButtonTap reports a single tap.
  game.Play("gone m_tapLook\n tap tab_button_store\n wait 1\n tap tab_button_deck");
  EXPECT_EQ(taps, 1);
}

TEST(TutorialHighlights, OneThatIsDestroyedTakesOnlyItsOwnDarkLayerAlong) {
  StartedClient game;
  ZarnTutorialUIManager& tutorial = *ZarnTutorialUIManager::Instance();
  // Destroys the element while it is lit, without Highlight(false), so its dark layer has to go
  // with it.
  const auto lightAndDestroy = [&](const std::function<void()>& between) {
    auto& element = engine::CreateObject().Add<TutorialMenuHighlightElement>();
    element.Highlight(true);
    between();
    engine::Destroy(element.GetObject());
    game.Wait(0.5);
  };
  lightAndDestroy([] {});
  EXPECT_NO_THROW(game.Tap("tab_button_events"));
  // The deck is lit while the element still is, and its layer must outlive the element's.
  lightAndDestroy([&] { tutorial.Highlight("tab_button_deck", true); });
  EXPECT_ANY_THROW(game.Tap("tab_button_store"));
}

TEST(TutorialPopups, OneThatIsClosedAndShownAgainAtOnceStays) {
  StartedClient game;
  ZarnTutorialUIManager& tutorial = *ZarnTutorialUIManager::Instance();
  tutorial.ZarnShowPopUp("ZarnMainMenuPopUp", "ftue/goal_msg", "", "", false, false);
  game.Wait(0.5);
  // Nothing waits between closing and showing, so the first popup's closing can still be under
  // way; the wait of 1 gives it time to hit the second one by mistake.
  tutorial.CloseZarnPopUp("ZarnMainMenuPopUp");
  tutorial.ZarnShowPopUp("ZarnMainMenuPopUp", "ftue/welcome_msg", "", "", false, false);
  game.Wait(1);
  EXPECT_TRUE(tutorial.IsLastTutorialPopupOpen() && game.Shows("Welcome to the team!"));
  game.Play("tap m_touchInputArea\n wait 0.5");
  EXPECT_FALSE(tutorial.IsLastTutorialPopupOpen());
  EXPECT_THAT(game.TakeWarnings(), testing::Contains(testing::HasSubstr("Translation key is null or empty")));
}

TEST(PlainTutorialUIManager, TakesOverTheHandlersAndFindsElementsInAnyCase) {
  StartedClient game;
  auto& plain = engine::CreateObject().Add<TutorialUIManager>();
  auto& element = engine::CreateObject().Add<TutorialMenuHighlightElement>();
  element.RegisterAs("Shop");
  FindTutorialHandler<SDK::IEnableElement>()->Enable("ALL", false);
  EXPECT_FALSE(element.GetObject().ActiveSelf());
  // Found although it is switched off and was registered as "Shop".
  EXPECT_EQ(plain.GetActiveUIElement("shop"), &element);
  EXPECT_ANY_THROW(plain.HighlightUnit("any"));
}

TEST(TutorialMatchAnalytics, CountsOnWithTheMatchsClock) {
  StartedClient game;
  game.StartTraining();
  QuantumHelper::GetLocalQuantumUser()->manaBar.value = 0;  // or the coach would stop the clock for a hint
  CurrentTutorialManager()->StartTutorial("BotsMatches", true);
  auto& reports = *engine::FindFirst<ZarnSendTutorialMatchAnalytics>();
  reports.Setup("first", 1);
  // The poll calls GetMatchStats an open number of times, so the step id checked below must not
  // depend on how often it is asked for.
  game.WaitUntil([&] { return reports.GetMatchStats()["match_time_remaining"].As<int>() < 239; }, 30);
  game.Wait(1.5);
  const base::Value record = reports.GetMatchStats();
  EXPECT_EQ(record["ftue_microstep_id"].As<std::string>(), "first.02");
  EXPECT_EQ(record["playerStatistics"]["score"].As<int>(), 0);
  EXPECT_NE(record["playerStatistics"]["playing_mode"].As<std::string>(),
            record["botStatistics"]["playing_mode"].As<std::string>());
}

TEST(Lessons, EveryPageCanBeRead) {
  StartedClient game;
  game.Play("tap MenuButton\n tap LessonsButton\n wait 1");
  const SDK::TrainingCampController& lessons = *game.GetCore().TrainingCampController();
  std::size_t read = 0;
  for (const SDK::LessonEntry& lessonClass : lessons.FindRootLessons()) {
    // The first class is open from the start.
    if (read > 0) game.Play(fmt::format("tap \"{}\"\n wait 1", lessonClass.title));
    std::vector<SDK::LessonSetEntry> slide = lessons.FindChildLessonSetsOf(lessonClass.id);
    // The cards come in the reverse of the order FindChildLessonSetsOf returns. Each is tapped at
    // the same point, as the drag after a lesson pulls the row 250 to the left.
    for (std::ranges::reverse(slide); const SDK::LessonSetEntry& lesson : slide) {
      game.Play("tap 270,600\n wait 0.5");
      for (std::size_t page = 1; page <= lesson.entries.size(); ++page, ++read) {
        if (page > 1) game.Play("tap m_nextLessonBtn\n wait 0.5");
        EXPECT_EQ(game.Find("m_lessonTitle").Get<Text>()->text, lesson.entries[0].title);
        EXPECT_TRUE(game.Shows(fmt::format("{}/{}", page, lesson.entries.size())) && game.Sees("Picture"));
        EXPECT_FALSE(game.Shows(lesson.id + "_"));  // a term without its words
      }
      EXPECT_FALSE(game.Sees("m_nextLessonBtn"));
      game.Play("tap m_closeLessonBtn\n drag 400,600 150,600\n wait 1");
    }
  }
  // Each record that is not a root class counts as one page, so a page that no class leads to
  // would show here.
  EXPECT_EQ(read, lessons.Data().size() - lessons.FindRootLessons().size());
  // The first Escape closes the lesson, the second leaves the screen.
  game.Play("tap 270,600\n wait 0.5\n key Escape\n until Classes\n gone m_lessonView\n key Escape\n tap MenuButton");
  EXPECT_THAT(game.TakeWarnings(), testing::IsEmpty());
}

TEST(Lessons, ThePlainScreenUnfoldsAClassBelowItsButtonAndTurnsNoPageTooFar) {
  // TrainingCampUI gets no attributes; object names such as mRoot tie its parts to it.
  StartedClient game({.layout = R"(
    <object anchor="fill">
      <Canvas overrideSorting="true" sortingOrder="800"/>
      <TrainingCampUI/>
      <object name="mRoot" template="ui/Line" anchor="fill" active="false">
        <object name="mListRoot" template="ui/Stack" size="400 0">
          <object name="mLessonButton" template="ui/Button"> <TrainingCampNavigationButton mLabel="Label"/> </object>
          <object name="mChildLessonButton" template="ui/Button"> <TrainingCampNavigationButton mLabel="Label"/> </object>
        </object>
        <object name="mLessonRoot" template="ui/Stack" size="500 0">
          <object name="mTextElement" template="screens/news/Text"/> <object name="mImageElement" template="screens/news/Picture"/>
          <object name="mButtonElement" template="screens/news/Link"/> <object name="mHorizontalLayoutGroup" template="ui/Line"/>
        </object>
        <object name="mMinMaxCount" size="100"> <Text/> </object>
      </object>
    </object>)"});
  auto& lessons = game.Open<TrainingCampUI>("test");
  // Ids in tree order, so one string tells which buttons exist and also where they stand.
  const auto listed = [&] {
    std::string ids;
    for (const auto* button : lessons.GetObject().GetAllBelow<TrainingCampNavigationButton>()) {
      ids += button->Id() + " ";
    }
    return ids;
  };
  lessons.Show();
  game.Play(R"(until "The first steps on the field."
               tap "Basics")");
  EXPECT_EQ(listed(), "basics energy dropping sides downs tactics ");
  game.Play("tap \"Downs\"\n until \"You have four tries\"");
  // The lesson has two pages: the first press turns to 2/2 and the other two must change nothing.
  for (int press = 0; press < 3; ++press) lessons.OnFillLessonViewNextButtonClick();
  game.Play("until \"a field goal\"\n until \"2/2\"\n tap \"Basics\"\n wait 0.2");
  EXPECT_EQ(listed(), "basics tactics ");
}

TEST(TutorialLine, StaysAsItsLayoutSaysWhenItIsToldToHide) {
  // A clicked attribute names an object and the method to call on it.
  StartedClient game({.layout = R"(<object anchor="fill">
    <Canvas overrideSorting="true" sortingOrder="900"/>
    <object name="Line" place="0 0 0"> <LineRenderer/> <TutorialLine m_lineRenderer="."/> </object>
    <object name="Come" template="ui/Button" at="0 100"> <Button clicked="Line:Appear"/> </object>
    <object name="Go" template="ui/Button" at="0 -100"> <Button clicked="Line:Hide"/> </object>
  </object>)"});
  auto& line = game.Open<engine::LineRenderer>("test");
  game.Play("tap Come\n tap Go");
  EXPECT_TRUE(line.Enabled() && line.GetObject().ActiveSelf());
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
