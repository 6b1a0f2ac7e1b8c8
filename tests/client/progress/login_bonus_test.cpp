/*
 * Plays the login bonus through a simulated game and checks what the player sees, what he owns and
 * how often ClaimItem was asked for. All tests but one shape the profile or the game data through
 * ProgressScene first, then start the game and run script lines of taps and waits. Claims are made
 * by the screen as it opens, so the request count tells a second claim from a mere second look.
 */
#include "client/app/core/app_core.h"
#include "client/progress/progress_scene.h"
#include "client/screens/progress/login_bonus_screen.h"

namespace Kalvon::ZarnVorda {
namespace {

// The screen comes by itself, and its panel is closed.
void OpenLoginDay(ProgressScene& game, int day) {
  // The day is written into the stored profile, so it has to be set before Start. The last claim
  // stays 0, which leaves the day open to be claimed.
  game.SetLoginDay(day);
  game.Start();
  game.Play(R"(until "Log in for 7 days"
               tap m_infoOkButton)");
}

TEST(LoginBonus, IsClaimedOnTwoDays) {
  ProgressScene game(true);
  game.ChangeSettings(base::Value::Map({{"updatesettingstime", 1'000'000}}));
  OpenLoginDay(game, 3);
  game.Play(R"(until "19h 59m"
               tap LoginRoot/m_closeButton
               popups off)");
  EXPECT_EQ(game.Coins(), 600);

  game.Play(R"(tap DailyButton
               tap LoginBonusButton
               wait 1)");
  // Opening the screen again while the countdown runs must not claim again, so the count is still
  // 1.
  EXPECT_EQ(game.requests.Count("ClaimItem"), 1);
  // The wait shown was just under 20 hours, so 24 hours pass it. The screen is still open, and the
  // second claim must come without a tap.
  game.Skip(24 * 3600);
  game.Wait(5);
  EXPECT_EQ(game.Gems(), 105);
  EXPECT_EQ(game.requests.Count("ClaimItem"), 2);
}

TEST(LoginBonus, ThePrizeWantsItsMatchesAndClosesTheCycle) {
  for (const int played : {2, 3}) {
    ProgressScene game(true);
    game.SetProfile("timedLoginStatistics", base::Value::Map({{"matches", base::Value::Map({{"played", played}})}}));
    OpenLoginDay(game, 7);
    game.Wait(1);
    // The prize wants 3 matches: with 2 played there are 0 claims, with 3 there is 1.
    EXPECT_EQ(game.requests.Count("ClaimItem"), played - 2);
    game.Play(played == 2 ? "until \"Matches played 2/3\"\n key Escape" : "tap m_continueButton");
    game.Play("gone LoginRoot\n popups off\n tap DailyButton\n wait 1");
    // An unclaimed prize keeps its button in the menu; a claimed one ends the cycle and takes the
    // button away.
    EXPECT_EQ(game.Sees("LoginBonusButton"), played == 2);

    base::Detach(UnityCore::Instance()->LoadMainMenuScene());
    // Popups were turned off above. They have to be on again, or the missing screen would prove
    // nothing.
    game.Play("popups on\n menu\n wait 1");
    EXPECT_FALSE(game.Sees("LoginRoot"));
  }
}

TEST(LoginBonus, AChestIsOpenedBeforeTheNextDayWaits) {
  ProgressScene game(true);
  OpenLoginDay(game, 5);
  game.EmptyTheChest();
  game.Play(R"(until "19h 59m"
               tap LoginRoot/m_closeButton
               gone LoginRoot)");
  EXPECT_EQ(game.requests.Count("ClaimItem"), 1);
}

TEST(LoginBonus, ARefusedDayIsToldOnceAndOfferedAgain) {
  ProgressScene game(true);
  game.requests.Refuse("ClaimItem", 406);
  OpenLoginDay(game, 1);
  // The limit of 0 means that the message must be gone at that moment, so it has not come back in
  // the 3 seconds.
  game.Play(R"(tap "OK"
               wait 3
               gone "Please try again." 0)");
  EXPECT_EQ(game.requests.Count("ClaimItem"), 1);
  game.TakeErrors();
  game.requests.Pass("ClaimItem");
  game.Play(R"(popups off
               key Escape
               tap DailyButton
               tap LoginBonusButton
               until "19h 59m")");
  EXPECT_EQ(game.Coins(), 550);
}

TEST(LoginBonus, AChestShowsOnlyTheCoinsThatDoNotFly) {
  const TimedLoginReward coins(base::Value::Map({{"type", "Currency"}, {"item", "CM"}, {"quantity", 50}}));
  const SDK::ItemCollection received(
      std::vector<SDK::Item>{{"currency", "CM", 50}, {"card", "c1", 2}, {"currency", "CM", 30}, {"currency", "LG", 4}});
  // The flying 50 CM take away the entry of 50 and leave the 30 CM, though both are the same
  // currency. The order of the rest is kept.
  EXPECT_THAT(ZarnTimedLoginUI::RemoveCurrencyFromItemCollection(received, {{&coins, Vec3(0)}}).Items(),
              testing::ElementsAre(SDK::Item{"card", "c1", 2}, SDK::Item{"currency", "CM", 30},
                                   SDK::Item{"currency", "LG", 4}));
}

TEST(LoginBonus, APrizeCardTellsOfItsAbility) {
  ProgressScene game(true);
  game.SetInRows("login_bonus.json", "timedLoginSteps", "step", 7, "item", "c910004");
  game.Start();
  game.Play("until m_zarnCardStatUIItem\n until m_targets/Label");
  EXPECT_THAT(game.TakeWarnings(), testing::Not(testing::Contains(testing::HasSubstr("Card"))));
}

TEST(LoginBonus, APrizeChestIsNamedOnItsDayAndOpened) {
  ProgressScene game(true, R"(<object template="ui/Stack">
    <ZarnChasePrizeDynamicInitializer m_ribbon="" m_ribbonText=""/>
    <object name="m_chestParent" size="0 420"/> <object name="m_prizeName"> <Text/> </object>
  </object>)");
  game.SetInRows("login_bonus.json", "timedLogin", "id", "week", "asset", "test");
  // Three edits of the same row turn the prize of day 7 into a bundle.
  for (const auto& [field, text] : {std::pair{"type", "Bundle"}, {"item", "chestGold"}, {"asset", "chest_gold"}}) {
    game.SetInRows("login_bonus.json", "timedLoginSteps", "step", 7, field, text);
  }
  game.SetLoginDay(7);
  game.Start();
  game.Play("until m_infoOkButton\n until \"Gold Chest\"\n tap m_infoOkButton\n until Days/m_chestParent");
  game.EmptyTheChest();
  game.Play("gone LoginRoot");
  EXPECT_GT(game.Coins(), 500);
}

TEST(LoginBonus, TheTutorialGoesOnWhenItIsClosedOrCannotOpen) {
  for (const int unlockLevel : {1, 9}) {
    ProgressScene game;
    game.SetUnlockLevel("TimedLogin", unlockLevel);
    // Keeps the screen from coming by itself, so that TutorialShow is what asks for it.
    game.WithoutLoginBonus();
    game.StartInTutorialThatAwaits({ZarnTimedLoginUI::TutorialEvent});
    ZarnTimedLoginUI::Instance()->TutorialShow();
    EXPECT_TRUE(game.IsInTutorial());
    // At level 1 the screen opens and closing it ends the tutorial's wait. At level 9 it stays
    // locked, nothing is tapped, and the wait has to end all the same.
    if (unlockLevel == 1) game.Play("tap m_infoOkButton\n tap LoginRoot/m_closeButton");
    EXPECT_TRUE(game.WaitUntil([&] { return !game.IsInTutorial(); })) << unlockLevel;
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
