/*
 * Covers what the client presents when the player advances: queued popups, the level-up window and
 * the stadium road. The popup queue lets one popup through at a time, and only while the main page
 * is free, so the tests move between pages and watch what appears. The level-up window needs two
 * signals before it opens. The road is checked for where it puts the player's mark, which stadiums
 * are in view and whether a new one is presented just once.
 */
#include "client/app/menu/menu_view.h"
#include "client/app/menu/ui_manager.h"
#include "client/progress/progress_scene.h"
#include "client/screens/common/popup_queue.h"
#include "client/screens/progress/level_up_window.h"
#include "client/screens/progress/stadium_entry.h"
#include "client/screens/progress/stadium_road.h"
#include "client/ui/popups/response_popup.h"

namespace Kalvon::ZarnVorda {
namespace {

// No login bonus, season or invitation to link an account comes.
void QuietDay(ProgressScene& game) {
  // Changes data that the client reads at its start, so it has to be called before Start.
  game.WithoutLoginBonus();
  game.EditData("gamedata/general.json", [](base::Value& data) {
    base::Value parameters = data["generalParameters"];
    // Both popups depend on the player's level, and 99 puts that out of reach.
    parameters.Set("divisionPopupLevelUnlock", 99);
    parameters.Set("loginLevelRequest", 99);
  });
}

TEST(PopupQueue, PopupsTakeTurnsInAFreeMenu) {
  ProgressScene game(true);
  QuietDay(game);
  game.Start();
  ASSERT_TRUE(game.WaitUntil(PopupQueue::IsIdle));
  // Popups belong to an owner. Held in optionals, the owners can be ended in the middle of the
  // test.
  struct Owner : base::Lifetime {};
  std::optional<Owner> owner(std::in_place), gone(std::in_place);
  std::string shown;
  bool isOpen = false, isHeld = true;
  auto add = [&](PopupQueue::Kind kind, const Owner& whose, char mark) {
    PopupQueue::Add(
        kind, whose,
        [&, mark] {
          EXPECT_FALSE(PopupQueue::IsIdle());  // or a banner would come over it
          shown += mark, isOpen = true;
        },
        [&] { return isOpen; });
  };
  // Compares the whole history, so a popup that came too early, twice or in the wrong order is
  // noticed as well.
  auto expectShown = [&](const char* marks) {
    game.Wait(2);
    EXPECT_EQ(shown, marks);
  };
  // The banner is added first and the season popup second, yet the season popup is shown first, so
  // the kind decides and not the arrival. The third loses its owner before its turn and never
  // appears.
  add(PopupQueue::Kind::Banner, *owner, 'b');
  add(PopupQueue::Kind::Season, *owner, 's');
  add(PopupQueue::Kind::Stadium, *gone, 'x');
  gone.reset();
  PopupQueue::HoldWhile(*owner, [&] { return isHeld; });
  expectShown("");
  game.Tap("MenuButton");
  // The hold ends while the side menu is open, which is now the only thing that keeps the queue
  // waiting. After it, the deck page does the same.
  isHeld = false;
  expectShown("");
  game.PressKey(engine::Key::Escape);
  game.Tap("tab_button_deck");
  expectShown("");
  game.Tap("tab_button_main");
  expectShown("s");
  game.StartTraining();
  // The season popup is closed during a match. The banner has to wait for the return to the menu.
  isOpen = false;
  expectShown("s");
  game.Play("tap MatchMenuButton\n tap m_exitButton\n menu");
  expectShown("sb");
}

// Such a message neither locks the pages nor waits for the back key.
TEST(PopupQueue, WaitsForAMessageThatThePlayerCannotClose) {
  ProgressScene game(true);
  QuietDay(game);
  game.Start();
  ASSERT_TRUE(game.WaitUntil(PopupQueue::IsIdle));
  bool isShown = false;
  TellPlayer("One moment", false);
  PopupQueue::Add(
      PopupQueue::Kind::Season, game.GetCore(), [&] { isShown = true; }, [&] { return isShown; });
  game.Wait(2);
  EXPECT_FALSE(isShown);
  ResponsePopup::Instance()->Hide();
  EXPECT_TRUE(game.WaitUntil([&] { return isShown; }));
}

TEST(LevelUp, WaitsForLevelAndExperienceInEitherOrder) {
  ProgressScene game(true);
  QuietDay(game);
  game.Start();
  ZarnLevelUpNotificationWindow& window = *UIManager::Instance()->LevelUpNotificationWindow();
  int completions = 0;
  const auto counting = window.OnAnimationComplete.Add([&] { ++completions; });

  // The new level comes first and the old one second. The window starts with 2 and ends with 3.
  DeckManagementView::OnLevelUp.Raise(3, 2);
  game.Wait(1);
  // The level alone isn't enough. The window opens when the experience has been delivered too.
  EXPECT_FALSE(window.IsLevelingUp());
  window.SetDeliverExperience();
  game.Play("until m_levelUpHeadText");
  EXPECT_EQ(game.Find("m_levelUpHeadText").Get<Text>()->text, "2");
  game.Play("until m_closeButtonVisuals");
  EXPECT_EQ(game.Find("m_levelUpHeadText").Get<Text>()->text, "3");
  EXPECT_THAT(Labels(game.Find("m_perksHolder"), "m_title"), testing::ElementsAre("Divisions", "Daily deals", "Deck"));
  game.Play("tap m_closeButtonVisuals\n wait 1");

  // The same two signals the other way round. Going from 4 to 5 brings just one perk, so the perks
  // of the first time must have been cleared.
  window.SetDeliverExperience();
  DeckManagementView::OnLevelUp.Raise(5, 4);
  game.Play("until m_closeButtonVisuals");
  EXPECT_THAT(Labels(game.Find("m_perksHolder"), "m_title"), testing::ElementsAre("Deck"));
  game.Play("key Escape\n wait 1");
  EXPECT_FALSE(window.IsLevelingUp());
  EXPECT_EQ(completions, 2);
}

TEST(StadiumRoad, PresentsANewStadiumOnce) {
  ProgressScene game(true);
  QuietDay(game);
  // One trophy short of the second stadium, so a single win reaches it.
  game.SetProfile("skillRating", 224);
  game.EditData("gamedata/match_types.json", [](base::Value& data) {
    for (base::Value type : data["matchTypes"]["rows"].Items()) type.Set("enableSkillRating", true);
  });
  game.Start();
  game.WinAMatch();
  game.Play("until Road/BackButton");
  ZarnStadiumProgression& road = *ZarnStadiumProgression::Instance();
  // The same object is looked at before and after the presentation, so the reference has to stay
  // valid all the while.
  const Object& lock = *road.GetStadiumItem(2).GetObject().FindBelow("m_lockedImage");
  EXPECT_TRUE(lock.ActiveSelf());
  game.Play("tap Road/BackButton\n key Escape\n key Escape\n wait 3");  // it closes only after that
  EXPECT_TRUE(road.IsBeingShown());
  EXPECT_FALSE(lock.ActiveSelf());
  EXPECT_TRUE(road.GetStadiumItem(2).IsInsideScreen());

  game.Play("key Escape\n wait 2");
  EXPECT_FALSE(road.IsBeingShown());
  // A tenth of a second after opening the lock is already gone, so the stadium isn't presented
  // again.
  game.Play("tap StadiumButton\n wait 0.1");
  EXPECT_FALSE(lock.ActiveSelf());

  game.Play(R"(wait 1.5
               tap m_stadiumImage/m_infoButton
               until "trophies to play here"
               key Escape
               gone "trophies to play here" 1)");
}

TEST(StadiumRoad, TheBarStandsBetweenTwoStadiums) {
  // Trophies, the stadium reached and the share of the way to the next. The first stadium begins
  // at 120, and 162 is 42 more. If that is 0.4 of the way, the next begins at 120 + 42 / 0.4 =
  // 225. 2000 stays at the fourth with share 0.
  const std::tuple<int, int, float> cases[] = {{120, 1, 0}, {162, 1, 0.4f}, {2000, 4, 0}};
  for (const auto& [trophies, stadium, share] : cases) {
    ProgressScene game;
    game.SetProfile("skillRating", trophies);
    game.Start();
    game.Play("tap StadiumButton\n wait 1.5");
    const ZarnStadiumProgression& road = *ZarnStadiumProgression::Instance();
    auto heightOf = [&](int index) { return road.GetStadiumItem(index).StadiumContainer().GetObject().Position().y; };
    EXPECT_NEAR(game.Find("m_playerMark").Position().y, std::lerp(heightOf(stadium), heightOf(stadium + 1), share), 1);
  }
}

TEST(StadiumRoad, ComesDownFromTheTopInTheTutorial) {
  ProgressScene game;
  // The tutorial ends when the road reports that its scrolling is complete, so its end marks the
  // moment to look again. At first the fourth stadium is in view, afterwards the first.
  game.StartInTutorialThatAwaits({"StadiumProgressionScrollCompleted"});
  ZarnStadiumProgression& road = *ZarnStadiumProgression::Instance();
  road.Show();
  game.Wait(1);
  EXPECT_TRUE(road.GetStadiumItem(4).IsInsideScreen());
  EXPECT_FALSE(road.GetStadiumItem(1).IsInsideScreen());
  ASSERT_TRUE(game.WaitUntil([&] { return !game.IsInTutorial(); }));
  EXPECT_TRUE(road.GetStadiumItem(1).IsInsideScreen());
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
