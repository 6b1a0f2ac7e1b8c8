/*
 * Plays through the challenge pages: progress by matches, claims, chests, refusals and locks. The
 * goals in the game data are changed before the start so that one match, or none, completes a
 * challenge. Badges on the home page are the sign that progress has been counted, and they need a
 * few seconds to follow. A claimed row leaves its page, so the same button name then stands for
 * the next row.
 */
#include "client/progress/progress_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

using testing::ElementsAre;

TEST(Challenges, AreCompletedByPlayingAndClaimed) {
  ProgressScene game;
  // With these goals a single win completes one daily challenge and one achievement.
  game.SetGoal("challengesTemplates", "play3", 1);
  game.SetGoal("achievements", "tenWins", 8);
  game.Start();
  game.Wait(2);
  EXPECT_EQ(game.BadgeOf("MenuButton"), "2");
  EXPECT_EQ(game.BadgeOf("DailyButton"), "");
  EXPECT_TRUE(game.Sees("DailyButton/New"));

  game.WinAMatch();
  game.Play(R"(until "1/3")");
  game.Wait(6);
  // Two more than the 2 from before the match, one of them daily. Both are claimed below, which
  // brings the sum back to 2.
  EXPECT_EQ(game.BadgeOf("MenuButton"), "4");
  EXPECT_EQ(game.BadgeOf("DailyButton"), "1");
  // Read after the match, so what the match paid doesn't mix with the 50 and 150 of the two
  // claims.
  const auto coins = game.Coins();
  game.Play(R"(tap DailyButton
               tap m_claimRewardButton
               gone "Warm Up"
               wait 1
               tap AchievementsTab
               until "Winning Habit"
               tap m_claimRewardButton#3
               gone "Winning Habit"
               wait 2
               key Escape)");
  EXPECT_EQ(game.Coins(), coins + 50 + 150);
  EXPECT_EQ(game.BadgeOf("MenuButton"), "2");
  EXPECT_EQ(game.BadgeOf("DailyButton"), "");
  EXPECT_FALSE(game.Sees("DailyButton/New"));
}

TEST(Challenges, TheNearestComeFirstAndOneIsClaimedAtATime) {
  ProgressScene game;
  game.SetGoal("achievements", "kickTen", 0);
  game.Start();
  game.Play("tap MenuButton\n tap m_challengesButton\n until m_claimRewardButton");
  auto titles = Labels(game.Find("AchievementsPage"), "m_id");
  titles.resize(5);
  EXPECT_THAT(titles, ElementsAre("End Zone Regular", "On the Ground", "Golden Boot", "Air Mail", "Ball Thief"));
  EXPECT_TRUE(game.Shows("10/10"));  // of 18

  // The second tap comes while the first claim is still running and must not send a request, so
  // the count stays at 1.
  game.Play("tap m_claimRewardButton#1\n wait 0.2\n tap m_claimRewardButton#2\n wait 2");
  EXPECT_EQ(game.requests.Count("CollectAchievement"), 1);
  game.Play("tap m_claimRewardButton#1\n wait 2");
  EXPECT_EQ(game.requests.Count("CollectAchievement"), 2);
  // Golden Boot was third in the list above, so exactly the two in front of it are gone.
  EXPECT_EQ(Labels(game.Find("AchievementsPage"), "m_id").front(), "Golden Boot");
}

TEST(Challenges, AChestIsOpenedAndACardIsShownAsIfItCameFromOne) {
  ProgressScene game;
  // The first reward becomes a chest. The other achievement gives a card, which goes through the
  // same screen and has to be emptied in the same way.
  game.SetInRows("challenges.json", "achievements", "id", "tenWins", "bundle", "chestGold");
  game.SetGoal("achievements", "tenWins", 1);
  game.SetGoal("achievements", "playFifty", 2);
  game.Start();
  const auto coins = game.Coins();
  game.Play("tap MenuButton\n tap m_challengesButton\n tap m_claimRewardButton#1");
  game.EmptyTheChest();
  EXPECT_GT(game.Coins(), coins);
  game.Play("tap m_claimRewardButton#1");
  game.EmptyTheChest();
  // The third claim opens no chest. Its row just disappears.
  game.Play(R"(tap m_claimRewardButton#1
               gone "End Zone Regular")");
}

TEST(Challenges, ARefusedClaimSaysSoAndCanBeRepeated) {
  ProgressScene game;
  game.Start();
  game.requests.Refuse("CollectAchievement", 406);
  game.Play(R"(tap MenuButton
               tap m_challengesButton
               tap m_claimRewardButton#1
               until "Please try again.")");
  game.TakeErrors();
  // Allowed again before the message is confirmed, so the next tap already succeeds. The refused
  // row has to be still there, with a button that works.
  game.requests.Pass("CollectAchievement");
  game.Play(R"(tap "OK"
               tap m_claimRewardButton#1
               gone "End Zone Regular")");
}

TEST(Challenges, LockedOnesAreNeitherListedNorOpenedFromHome) {
  ProgressScene game;
  game.SetUnlockLevel("DailyChallenges", 9);
  game.Start();
  // From home the locked challenges answer with the level they need instead of opening. Their tab
  // does the same and doesn't list the challenge.
  game.Play(R"(tap DailyButton/m_button
               until "to unlock"
               gone "to unlock"
               tap MenuButton
               tap m_challengesButton
               tap DailyTab
               until "to unlock"
               gone "Warm Up" 0)");
}

// Cards are counted by their rarity: the one statistic that does not hang on the luck of a match.
TEST(Challenges, CountWhatIsPlayedOnTheField) {
  ProgressScene game;
  // A daily challenge and an achievement are both set to count two common cards, so one match
  // completes them together.
  for (const auto& [table, id] : {std::pair{"challengesTemplates", "tackle15"}, {"achievements", "stopFifty"}}) {
    game.SetInRows("challenges.json", table, "id", id, "field", "common");
    game.SetGoal(table, id, 2);
  }
  game.SetMatchLength(20);
  game.EditData("gamedata/constants.json", [](base::Value& data) { data.Find("constants")->Set("overtimeTime", 100); });
  game.Start();
  game.Play(R"(tap PlayLocalButton
               play "OK" 300
               tap "OK"
               menu
               wait 6)");
  EXPECT_EQ(game.BadgeOf("DailyButton"), "1");
  // The first "2/2" has to be gone before the tab changes, so the second can only be that of the
  // achievement.
  game.Play(R"(tap DailyButton
               until "2/2"
               until "1/3"
               tap m_claimRewardButton
               gone "2/2"
               wait 1
               tap AchievementsTab
               until "2/2")");
}

TEST(Challenges, TheExtraOneComesAfterTheDaysAndGivesItsChest) {
  ProgressScene game;
  // The extra challenge gets the id of a template, whose goal is set to 0 with the other three, so
  // all four can be claimed at once.
  game.SetInRows("challenges.json", "dailyChallenges", "id", "eventPlay", "id", "pick1");
  for (const char* id : {"play3", "score3", "tackle15", "pick1"}) game.SetGoal("challengesTemplates", id, 0);
  game.Start();
  game.Play("tap DailyButton");
  // The day's three pay without a chest. The fourth claim opens one, which shows that the extra
  // challenge stood last.
  for (int claim = 0; claim < 3; ++claim) game.Play("tap m_claimRewardButton\n wait 2");
  game.Play("tap m_claimRewardButton");
  game.EmptyTheChest();
  game.Wait(1);
  EXPECT_THAT(Labels(game.Find("DailyPage"), "m_id"), testing::IsEmpty());
  EXPECT_TRUE(game.Sees("DailyPage/Empty"));
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
