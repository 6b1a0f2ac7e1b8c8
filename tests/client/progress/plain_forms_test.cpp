// The plain forms of these screens, which the game does not place.

#include "client/furnish.h"
#include "client/progress/progress_scene.h"
#include "client/screens/chests/reward_popups.h"
#include "client/screens/progress/challenge_lists.h"
#include "client/screens/progress/division_screen_base.h"
#include "client/screens/progress/leaderboard_screen_base.h"
#include "client/screens/progress/login_bonus_base.h"
#include "client/ui/text/zarn_loc.h"

namespace Kalvon::ZarnVorda {
namespace {

using testing::ElementsAre;

// Puts one plain screen at a time into a running game and reads it by the names of its parts.
// `screen` is the root for Part and Texts, so a later Replace turns them to the new screen.
struct PlainProgress : testing::Test {
  template <class Screen>
  Screen& Replace(std::string_view type, const FieldClasses& classes) {
    screen = &FurnishInPlaceOf<Screen>(type, classes);
    game.Step();
    return *screen->Get<Screen>();
  }

  // The result is dereferenced unchecked, so the name has to exist. Inactive parts are found too,
  // which the checks for a hidden root rely on.
  Object& Part(std::string_view name) const { return *screen->FindBelow(name); }
  // The second of waiting lets a list rebuild before it is read, so each call also moves the game
  // on.
  std::vector<std::string> Texts(std::string_view list, std::string_view name) {
    game.Wait(1);
    return Labels(Part(list), name);
  }
  // Presses the button component itself instead of tapping the screen, then gives the answer a
  // second to arrive.
  void Press(const Object& within, std::string_view button) {
    Furnished<Button>(within, button).Press();
    game.Wait(1);
  }

  ProgressScene game;
  // Null until Replace or a test sets it; Part and Texts must not be called earlier.
  Object* screen = nullptr;
};

TEST_F(PlainProgress, AchievementsListTheReadyOnesFirstAndFollowAClaim) {
  game.Start();
  Replace<AchievementsController>("AchievementsController", {{"m_elementPrefab", "AchievementsUIElement"}}).Show();
  auto counts = Texts("m_contentRoot", "m_progress");
  ASSERT_EQ(counts.size(), 16u);
  // The two finished ones, 10/10 and 500/500, stand ahead of 7/10 and 7/50.
  EXPECT_THAT(std::span(counts).first(4), ElementsAre("10/10", "500/500", "7/10", "7/50"));

  Press(Part("m_contentRoot"), "m_claimRewardButton");
  // The claimed 10/10 has left the front, and the next finished one has moved up.
  EXPECT_EQ(Texts("m_contentRoot", "m_progress").front(), "500/500");
  EXPECT_EQ(game.Coins(), 650);
  Press(*screen, "m_closeButton");
  EXPECT_FALSE(Part("m_root").ActiveSelf());
}

TEST_F(PlainProgress, DailyChallengesAreClaimedAndTellOfANewDay) {
  // A goal of 0 is reached without playing, so this challenge is ready as 0/0 from the start.
  game.SetGoal("challengesTemplates", "score3", 0);
  game.Start();
  Replace<DailyChallengesController>("DailyChallengesController", {{"m_elementPrefab", "DailyChallengesUIElement"}})
      .Show();
  EXPECT_THAT(Texts("m_contentRoot", "m_progress"), ElementsAre("0/3", "0/0", "0/15"));
  // Just under twelve hours are left. The seconds are not compared, since they depend on the waits
  // before.
  EXPECT_THAT(Part("m_remainingTimeText").Get<Text>()->text, testing::HasSubstr(": 11:59:"));
  // Child 1 is the second row, the one with 0/0. Its claim removes it from the list below.
  Press(*Part("m_contentRoot").Child(1), "m_claimRewardButton");
  EXPECT_THAT(Texts("m_contentRoot", "m_progress"), ElementsAre("0/3", "0/15"));

  game.TakeErrors();  // the row marks its challenge as completed, which the SDK has done before
  game.Skip(24 * 3600);
  game.Play(R"(until "New daily challenges are waiting!")");
}

TEST_F(PlainProgress, TheSimplerAchievementsPresentTheirRewardAndACoolerAsAChest) {
  // Key and field are both "id", so this renames the row: gemsSmall becomes IceCooler, and the
  // next line makes it the reward of an achievement. Both edits must come before Start.
  game.SetInRows("bundles.json", "bundleContents", "id", "gemsSmall", "id", "IceCooler");
  game.SetInRows("challenges.json", "achievements", "id", "rushFiveHundred", "bundle", "IceCooler");
  game.Start();
  Replace<AchievementsController>("ZarnAchievementsUI",
                                  {{"m_elementPrefab", "ZarnAchievementsUIElement"}, {"m_popup", ""}})
      .Show();
  game.Wait(1);
  EXPECT_EQ(Furnished<Text>(*Part("m_contentRoot").FindBelow("m_rewardsContainer"), "_label").text, "150");
  Press(Part("m_contentRoot"), "m_claimRewardButton");
  ASSERT_TRUE(RewardPopupUI::Instance()->IsBeingShown());
  game.Play(R"(tap "OK")");

  // With the first reward claimed, the achievement that gives the cooler is in front. Its claim
  // leads to a chest to empty instead of the popup.
  EXPECT_EQ(Texts("m_contentRoot", "m_id").front(), "On the Ground");
  EXPECT_NO_THROW(Furnished<Image>(Part("m_contentRoot"), "Cooler"));
  Press(Part("m_contentRoot"), "m_claimRewardButton");
  game.EmptyTheChest();
}

TEST_F(PlainProgress, TheLoginBonusIsClaimedByItsButtonAndWaitsAfterARefusal) {
  game.ChangeSettings(base::Value::Map({{"updatesettingstime", 1'000'000}}));
  // Matches on timedLoginId instead of one step, so the whole week gets a picture that can be
  // loaded.
  game.SetInRows("login_bonus.json", "timedLoginSteps", "timedLoginId", "week", "asset", "sprites/currencyCM");
  game.SetLoginDay(1);
  game.Start();
  Replace<TimedLoginUI>("TimedLoginUI", {{"m_stepPrefab", "TimedLoginStepUI"}});
  // Days count from 1 and the list from 0. With fewer steps than the day asked for, at() throws
  // and the test fails.
  const auto today = [&](int day) { return Texts("m_stepsArea", "m_statusText").at(day - 1); };
  const auto word = [](std::string status) { return ZarnLoc::GetTranslationOrDefault("TimedLogin/" + status); };
  Press(*screen, "m_openButton");
  EXPECT_EQ(today(1), word("Claimable"));
  EXPECT_THAT(Texts("m_stepsArea", "m_conditionText"), ElementsAre("Matches played 3/3"));
  EXPECT_TRUE(Furnished<Image>(*Part("m_stepsArea").FindBelow("m_rewardArea"), "m_image").sprite);

  game.requests.Refuse("ClaimItem", 406);
  Press(*screen, "m_claimButton");
  game.Play(R"(tap "OK")");
  game.TakeErrors();
  // A refusal leaves the day waiting and hides the claim button, so the player cannot press it
  // again right away.
  EXPECT_EQ(today(1), word("Waiting"));
  EXPECT_FALSE(Part("m_claimButton").ActiveSelf());

  game.requests.Pass("ClaimItem");
  // Closing and opening again is what offers the refused day anew; the third press claims it.
  for (const char* button : {"m_closeButton", "m_openButton", "m_claimButton"}) Press(*screen, button);
  EXPECT_EQ(today(1), word("Claimed"));
  EXPECT_THAT(Texts("m_stepsArea", "m_timerText"), ElementsAre("19h 59m"));
  // The screen stays open over the skipped day and has to move on to day 2 by itself.
  game.Skip(24 * 3600);
  EXPECT_EQ(today(2), word("Claimable"));
}

TEST_F(PlainProgress, ALockedFeatureOnlySaysSo) {
  for (const char* feature : {"Achievements", "TimedLogin", "Leaderboards"}) game.SetUnlockLevel(feature, 9);
  game.Start();
  Replace<AchievementsController>("AchievementsController", {}).Show();
  // A locked screen keeps its root hidden even after Show, and a message names the feature
  // instead.
  EXPECT_FALSE(Part("m_root").ActiveSelf());
  game.Play("until \"Feature lock Achievements\"\n tap \"OK\"");
  Replace<LeaderboardsUI>("LeaderboardsUI", {}).Show();
  EXPECT_FALSE(Part("m_visualRoot").ActiveSelf());
  game.Play("until \"Feature lock Leaderboards\"\n tap \"OK\"");
  Replace<TimedLoginUI>("TimedLoginUI", {{"m_stepPrefab", "TimedLoginStepUI"}}).Show();
  game.Play("until \"Feature lock Timed Login\"");
}

TEST_F(PlainProgress, TheRankingTintsThePodiumAndOpensAProfile) {
  // So high a rating puts the player in first place, so the rows from the top are the podium and
  // he is the first of them.
  game.SetProfile("skillRating", 100'000);
  game.Start();
  LeaderboardsUI& ranking = Replace<LeaderboardsUI>("LeaderboardsUI", {{"m_itemPrefabs", "LeaderboardItem"}});
  const char* looks[] = {"m_playerPlace", "m_secondPlace", "m_thirdPlace", "m_defaultPlace"};
  for (const engine::Field& field : engine::Fields::Of(*Part("m_itemPrefabs").Get<LeaderboardItem>()).All()) {
    // The position of the field's name in `looks` becomes its red value: m_thirdPlace is at 2 and
    // gets 2/4 = 0.5, which the row at index 2 must show. A name that is not listed gives 4 and is
    // skipped. Quarters are exact in a float, so they can be compared for equality.
    const auto place = static_cast<float>(std::ranges::find(looks, field.name) - looks);
    if (place < 4) *static_cast<Colour*>(field.In(Part("m_itemPrefabs").Get<LeaderboardItem>())) = {place / 4, 0, 0, 1};
  }
  // The tints are set on the prefab before this, so that the rows made from it carry them.
  ranking.Show();
  // An assertion, because the lines below index the rows.
  ASSERT_TRUE(game.WaitUntil([&] { return ranking.Rows().size() == 40; }));
  for (int place = 0; place < 4; ++place) {
    EXPECT_EQ(Furnished<Image>(ranking.Rows()[place]->GetObject(), "m_backgroundImg").colour.r, place / 4.f);
  }
  const Object& second = ranking.Rows()[1]->GetObject();
  Press(second, "m_itemBtn");
  EXPECT_TRUE(game.Shows(Furnished<Text>(second, "m_nameItemTxt").text));
}

TEST_F(PlainProgress, TheDivisionListsItsGroupOrSaysThatThereIsNone) {
  game.Start();
  // Furnished without Replace, so `screen` has to be set by hand before Part and Texts are used.
  screen = &Furnish("DivisionController");
  DivisionController& division = *screen->Get<DivisionController>();
  game.requests.Fail("GetDivisionGroupLeaderboard");
  division.Show();
  game.WaitUntil([&] { return !Part("m_fetchingDataLabel").Get<Text>()->text.empty(); }, 30);
  game.TakeErrors();
  EXPECT_EQ(Part("m_fetchingDataLabel").Get<Text>()->text, "No data found.");

  game.requests.Pass("GetDivisionGroupLeaderboard");
  // The same screen is shown a second time and must ask again after its failure.
  division.Show();
  EXPECT_EQ(Texts("m_leaderBoardContentRoot", "m_rank").size(), 10u);
  EXPECT_THAT(Texts("m_divisionsContentRoot", "m_divisionName"), ElementsAre("Crown", "Gold", "Silver", "Copper"));
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
