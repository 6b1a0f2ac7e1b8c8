// The badges of the store, the mail and the division are tested with their screens.

#include "client/progress/progress_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

// The goal of 1 lets a single match complete the daily challenge. The sum in the menu then falls
// from 3 to 2 with a claim and to 1 when the day ends.
TEST(Badges, OfChallengesCountWhatWaitsAndFollowTheDay) {
  ProgressScene game;
  game.ChangeSettings(base::Value::Map({{"updatesettingstime", 1'000'000}}));
  game.SetGoal("challengesTemplates", "play3", 1);
  game.Start();
  game.WinAMatch();
  game.Play("wait 6\n tap MenuButton");
  EXPECT_EQ(game.BadgeOf("m_challengesButton"), "3");
  game.Play("tap m_challengesButton\n tap m_claimRewardButton#1\n wait 2\n tap DailyTab\n wait 1");
  // After one claim of the three, each tab has one left. Opening the daily tab has also taken away
  // the sign for new challenges.
  EXPECT_EQ(game.BadgeOf("AchievementsTab"), "1");
  EXPECT_EQ(game.BadgeOf("DailyTab"), "1");
  game.Play("key Escape\n wait 1");
  EXPECT_FALSE(game.Sees("DailyButton/New"));

  game.Skip(24 * 3600);  // yesterday's reward has lapsed
  game.Play("until DailyButton/New\n wait 6");
  // The unclaimed daily reward went with its day, and the new challenges bring only their sign
  // back. The achievement doesn't lapse and is the 1 in the menu.
  EXPECT_EQ(game.BadgeOf("DailyButton"), "");
  EXPECT_EQ(game.BadgeOf("MenuButton"), "1");
}

TEST(Badges, OfLockedDailyChallengesAreLeftOutOfTheSum) {
  ProgressScene game;
  // A goal of 0 is reached without playing, so this challenge would be counted if the level of 9
  // didn't lock it.
  game.SetGoal("challengesTemplates", "play3", 0);
  game.SetUnlockLevel("DailyChallenges", 9);
  game.Start();
  game.Wait(6);
  EXPECT_EQ(game.BadgeOf("MenuButton"), "2");
}

TEST(Badges, OfTheDeckComeWithCardsAndGoWithALookAndAnUpgrade) {
  ProgressScene game(true);
  // The second login step gives nine cards of one kind. That makes one new card and, as the counts
  // below show, enough for one more upgrade.
  game.SetInRows("login_bonus.json", "timedLoginSteps", "step", 2, "item", "c910013");
  game.SetInRows("login_bonus.json", "timedLoginSteps", "step", 2, "quantity", 9);
  game.Start();
  game.Wait(0.2);
  EXPECT_EQ(game.BadgeOf("tab_button_deck"), "");
  EXPECT_EQ(game.BadgeOf("tab_button_deck", "Upgrades"), "1");

  game.Play(R"(until m_infoOkButton
               popups off
               tap m_infoOkButton
               tap m_continueButton
               until "19h 59m"
               key Escape
               wait 6)");
  // The deck has two separate badges. The new card raises one from nothing to 1 and the other from
  // 1 to 2.
  EXPECT_EQ(game.BadgeOf("tab_button_deck"), "1");
  EXPECT_EQ(game.BadgeOf("tab_button_deck", "Upgrades"), "2");

  game.Play(R"(tap tab_button_deck
               wait 1
               tap SelectableItem_c910009
               tap m_infoButton
               tap m_upgradeButton
               tap m_closeUpgradeButton
               wait 3)");
  // Upgrading a different card lowers only the count of upgrades. The badge for new cards goes
  // when the new card itself is selected.
  EXPECT_EQ(game.BadgeOf("tab_button_deck", "Upgrades"), "1");
  game.Play("tap SelectableItem_c910013\n wait 1");
  EXPECT_EQ(game.BadgeOf("tab_button_deck"), "");
}

TEST(Badges, OfTheNewsLastsFromAnArticleUntilTheNextLook) {
  ProgressScene game;
  // The date of the last look lies far back, so the article counts as unseen.
  game.SetProfile("customData", base::Value::Map({{"favTeam", "team01"}, {"newsDate", "2020-01-01T00:00:00Z"}}));
  game.Start();
  game.Wait(2);
  EXPECT_EQ(game.BadgeOf("Safe/News", "m_badge"), "1");
  // Opening the list and going back is enough. No article has to be read.
  game.Play("tap Safe/News\n tap m_communityHubRoot/BackButton\n wait 1");
  EXPECT_EQ(game.BadgeOf("Safe/News", "m_badge"), "");
}

TEST(Badges, OfTheLessonsComeFromTheTutorialAndGoWithTheFirstVisit) {
  ProgressScene game;
  game.Start();
  EXPECT_EQ(game.BadgeOf("MenuButton", "LessonsBadge"), "");
  game.GetCore().TutorialManager()->StartTutorial("BotsMatches", true);
  game.Wait(1);
  game.GetCore().TutorialManager()->CurrentTutorial()->SkipTutorialForced();  // or the coach would speak at the result
  game.WinAMatch();
  // The badge appears on the menu button first and, with the menu open, on the button for the
  // lessons.
  EXPECT_EQ(game.BadgeOf("MenuButton", "LessonsBadge"), "1");
  game.Play("tap MenuButton\n wait 0.5");
  EXPECT_EQ(game.BadgeOf("LessonsButton"), "1");

  // The menu is opened again after the visit because the lessons button can be checked only there.
  game.Play("tap LessonsButton\n tap Header/BackButton\n tap MenuButton\n wait 0.5");
  EXPECT_EQ(game.BadgeOf("MenuButton", "LessonsBadge"), "");
  EXPECT_EQ(game.BadgeOf("LessonsButton"), "");
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
