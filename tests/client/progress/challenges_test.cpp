#include "client/progress/progress_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

using testing::ElementsAre;

void SetGoal(ProgressScene& game, const char* table, std::string_view id, int value) {
  game.EditData("gamedata/challenges.json", [&](base::Value& data) {
    for (base::Value row : data[table].Items()) {
      if (base::TextOf(row["id"]) == id) row.Set("value", value);
    }
  });
}

TEST(Challenges, AreCompletedByPlayingAndClaimed) {
  ProgressScene game;
  SetGoal(game, "challengesTemplates", "play3", 1);
  SetGoal(game, "achievements", "tenWins", 8);
  game.Start();
  game.Wait(2);
  EXPECT_EQ(game.BadgeOf("MenuButton"), "2");
  EXPECT_EQ(game.BadgeOf("DailyButton"), "");
  EXPECT_TRUE(game.Sees("DailyButton/New"));

  game.WinAMatch();
  game.Play(R"(until "1/3")");
  game.Wait(6);
  EXPECT_EQ(game.BadgeOf("MenuButton"), "4");
  EXPECT_EQ(game.BadgeOf("DailyButton"), "1");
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
  SetGoal(game, "achievements", "kickTen", 0);
  game.Start();
  game.Play("tap MenuButton\n tap m_challengesButton\n until m_claimRewardButton");
  auto titles = game.Column("AchievementsPage", "m_id");
  titles.resize(5);
  EXPECT_THAT(titles, ElementsAre("End Zone Regular", "On the Ground", "Golden Boot", "Air Mail", "Ball Thief"));
  EXPECT_TRUE(game.Shows("10/10"));  // of 18

  game.Play("tap m_claimRewardButton#1\n wait 0.2\n tap m_claimRewardButton#2\n wait 2");
  EXPECT_EQ(game.requests.Count("CollectAchievement"), 1);
  game.Play("tap m_claimRewardButton#1\n wait 2");
  EXPECT_EQ(game.requests.Count("CollectAchievement"), 2);
  EXPECT_EQ(game.Column("AchievementsPage", "m_id").front(), "Golden Boot");
}

TEST(Challenges, AChestIsOpenedAndItsCoinsArrive) {
  ProgressScene game;
  SetGoal(game, "achievements", "playHundred", 1);
  game.Start();
  const auto coins = game.Coins();
  game.Play("tap MenuButton\n tap m_challengesButton\n tap m_claimRewardButton#1");
  game.EmptyTheChest();
  EXPECT_GT(game.Coins(), coins);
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
  game.requests.Pass("CollectAchievement");
  game.Play(R"(tap "OK"
               tap m_claimRewardButton#1
               gone "End Zone Regular")");
}

TEST(Challenges, LockedOnesAreNeitherListedNorOpenedFromHome) {
  ProgressScene game;
  game.EditData("gamedata/progression.json", [](base::Value& data) {
    for (base::Value row : data["unlockThresholds"].Items()) {
      if (base::TextOf(row["feature"]) == "DailyChallenges") row.Set("levelUnlock", 9);
    }
  });
  game.Start();
  game.Play(R"(tap DailyButton/m_button
               until "to unlock"
               gone "to unlock"
               tap MenuButton
               tap m_challengesButton
               tap DailyTab
               until "to unlock"
               gone "Warm Up" 0)");
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
