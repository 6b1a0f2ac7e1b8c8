/*
 * Drives the home menu and its widgets and checks what the player reads there: balances, trophies,
 * experience, badges, toasts, feature locks, dates and drop counts. Most tests start a whole
 * client, change the user's data or a singleton, then wait for the animation and compare the shown
 * text. Values that fly or count are read both on the way and at rest. The drop tally is plain
 * arithmetic without a game, and the fragment bar needs only the engine harness. Debug settings
 * are static, so a test that changes them puts the shipped ones back.
 */
#include "client/app/core/app_core.h"
#include "client/app/menu/drop_tally.h"
#include "client/app/menu/experience_value.h"
#include "client/app/menu/info_holder.h"
#include "client/app/menu/match_panel.h"
#include "client/app/menu/progress_bars.h"
#include "client/app/menu/resources_bar.h"
#include "client/app/menu/ui_manager.h"
#include "client/app/menu/zarn_utils.h"
#include "client/devtools/debug_config.h"
#include "client/screens/common/feature_lock.h"
#include "client/started_client.h"
#include "client/ui/sound/sound_settings.h"
#include "game/match/kalvon_game_match.h"
#include "sdk/core/clock.h"
#include "sdk/liveops/notifications/toaster.h"
#include "sdk/user/persistent_data.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

TEST(Home, CountersCountToANewBalance) {
  StartedClient game;
  const Text& coins = *UIManager::Instance()->ResourcesUI()->GoldCounter();
  EXPECT_EQ(coins.text, "500");
  // From 500 down to 0, then up to 900. Halfway through the counting the text must be near the
  // middle, 250 and then 450, and a moment later exact. The "Increase" sign belongs to gains only.
  for (int change : {-500, 900}) {
    const int before = std::stoi(coins.text);
    base::Detach(game.User().ExecuteUserAction([=](auto& data) { data.currency.ModifyCurrency("CM", change); }));
    game.Wait(0.75);
    EXPECT_NEAR(std::stoi(coins.text), before + change / 2, 50);
    game.Wait(1);
    EXPECT_EQ(std::stoi(coins.text), before + change);
    EXPECT_EQ(game.Sees("Increase"), change > 0);
  }
}

TEST(Home, ShowsThePlayerAndHisBalances) {
  StartedClient game;
  for (std::string text : {game.User().Alias(), std::string("10 / 250")}) EXPECT_TRUE(game.Shows(text)) << text;
  EXPECT_EQ(ZarnMatchUI::Instance()->SkillRating()->text, "130");
  EXPECT_EQ(UIManager::Instance()->ResourcesUI()->GemsCounter()->text, "100");
}

TEST(Home, FlyingExperienceNeverCountsPastTheTrueValue) {
  StartedClient game;
  ZarnExperienceValue& bar = *UIManager::Instance()->ResourcesUI()->ExpResourceValue();
  bar.UpdateText(0);
  // Three particles carry 6 each. The first shows 6; the second would show 12 but is held at the
  // true value of 10, which is 18 less the 8 that went into the level-up.
  bar.OnInitiateParticlesIncrease(18, 3);  // of which a level-up has taken 8
  for (const char* text : {"6 / 250", "10 / 250", "10 / 250"}) {
    bar.IncreaseValueByParticle();
    EXPECT_EQ(bar.Value()->text, text);
  }
}

TEST(Home, WonTrophiesFlyIntoTheirCounterOnce) {
  StartedClient game;
  // The two values add up to the present rating: 114 + 16 = 130. The first visit to the menu
  // counts up from 114; the second must start at 130, because the gain has been used.
  ZarnInfoHolder::Instance()->LastSkillRate = 114;
  ZarnInfoHolder::Instance()->LastObtainedTrophies = 16;
  for (const char* first : {"114", "130"}) {
    base::Detach(UnityCore::Instance()->LoadMainMenuScene());
    game.AwaitMenu();
    EXPECT_EQ(ZarnMatchUI::Instance()->SkillRating()->text, first);
    game.Wait(3);
    EXPECT_EQ(ZarnMatchUI::Instance()->SkillRating()->text, "130");
  }
}

TEST(Home, TrainingStartsOneMatchAndSurvivesAnUnknownType) {
  StartedClient game;
  int requests = 0;
  const auto counting = game.GetCore().OnMatchRequested.Add([&] { ++requests; });
  Button& training = *ZarnMatchUI::Instance()->OfflineMatchBtn();
  // An index that stands for no match type. The shipped settings return right after the press, so
  // the presses further down start a normal match.
  UnityDebugConfig::attributes.fields.debugMatchIndex = 7;
  training.Press();
  UnityDebugConfig::attributes = UnityDebugConfig::Shipped();
  game.Wait(1);
  EXPECT_EQ(requests, 0);
  EXPECT_EQ(game.TakeErrors().size(), 1u);

  // Two starts in a row, one tapped and one pressed directly, must lead to a single request.
  game.Tap("PlayLocalButton");
  training.Press();
  EXPECT_TRUE(game.WaitUntil([] { return engine::Scenes::ActiveName() == "Match"; }));
  EXPECT_EQ(requests, 1);
}

TEST(Home, BadgesToastsAndSwitchesFollowTheGame) {
  StartedClient game;
  Object& shopBadge = *game.Find("tab_button_store").FindBelow("Badge");
  EXPECT_TRUE(shopBadge.ActiveSelf());
  game.Play("tap tab_button_store\n wait 1\n tap tab_button_main");
  EXPECT_FALSE(shopBadge.ActiveSelf());

  // Both are pushed at once, and the script waits for them one after the other, so neither may be
  // lost or shown out of turn.
  for (const char* toast : {"First toast", "Second toast"}) game.GetCore().Toaster()->Push(toast);
  game.Play("until \"First toast\"\n until \"Second toast\"");

  game.Play("tap MenuButton\n tap m_settingsButton\n tap m_musicBtn");
  EXPECT_FALSE(AudioSettings::MusicEnabled());
  EXPECT_TRUE(AudioSettings::SfxEnabled());
}

TEST(FeatureLocks, OpenAtTheirLevelUnlessADeveloperSaysOtherwise) {
  using enum ZarnUnlockThresholds::State;
  // The options are JSON inside a string value, as Init receives them below. A level of -1
  // disables a feature, and a feature whose level equals the player's is open: Events at 4 is
  // unlocked, Friends at 9 is locked.
  const char* options = R"({"unlockThresholds": [{"feature": "Store", "levelUnlock": -1},
      {"feature": "Events", "levelUnlock": 4}, {"feature": "Friends", "levelUnlock": 9}]})";
  StartedClient game;  // at level 4
  // Cleared first, so that only the options given here are in force.
  ZarnConfig::Clear();
  ZarnConfig::Init(base::Value::Map({{"debugOptions", options}}));
  for (auto [feature, state] : {std::pair{"DeckSlot2", Unlock},
                                {"DeckSlot3", Lock},
                                {"Unlisted", Disable},
                                {"Store", Disable},
                                {"Events", Unlock},
                                {"Friends", Lock}}) {
    EXPECT_EQ(ZarnUnlockThresholds::GetUnlockThresholdState(feature), state) << feature;
  }

  auto& lock = game.Open<ZarnUnlockThresholds>("screens/common/Lock");
  lock.Show(UnityCore::UnlockThesholdsFeature::Friends);
  EXPECT_EQ(game.Find("m_description").Get<Text>()->text, "Reach level <sprite name=Level9> to unlock");
  // Events is open at this level, so the lock shows no description.
  lock.Show("Events");
  EXPECT_FALSE(game.Sees("m_description"));
}

TEST(ZarnUtils, ADateReadsInItsLargestUnit) {
  StartedClient game;
  const std::int64_t now = game.GetCore().Clock()->Time().milliseconds;
  // Units are cut down, not rounded: 4000 seconds are 1 hour and 9000, two and a half hours, are
  // 2. A time in the future leaves the number out.
  for (auto [secondsAgo, text] :
       {std::pair{59, "59 seconds ago"}, {4000, "1 hour ago"}, {9000, "2 hours ago"}, {-5, " ago"}}) {
    EXPECT_EQ(ZarnUtils::GetDateString(now - secondsAgo * 1000), text);
  }
}

TEST(DropTally, WhatComesOfADropTableIsNeverSure) {
  GameItemDictionary<std::string> inner, total;
  inner.ParseDrop("CM", 10, false);
  inner.ParseDrop("CM", 5, true);
  // The last argument marks the amount as not certain. DropInfo holds the certain amount first and
  // the uncertain one second, so three bundles of 10 and 5 make 30 and 15.
  total.SumItemFromBundle(inner, 3);
  EXPECT_EQ(*total.Find("CM"), (DropInfo{30, 15}));
  // From a table even the certain part becomes uncertain: 2 × (10 + 5) = 30 is added to the 15,
  // and the certain 30 stays as it was.
  total.SumItemFromDropTable(inner, 2);
  EXPECT_EQ(*total.Find("CM"), (DropInfo{30, 45}));
}

TEST(FragmentBar, FillsOneFragmentAfterTheOtherAndEmptiesAtOnce) {
  engine::Harness game;
  auto& bar = game.Open<ZarnFragmentBar>("screens/common/FragmentBar");
  bar.Setup(5);
  bar.SetValueImmediately(2);
  // The value is beyond the maximum of 5, so the bar must stop at 5/5. The labels are sampled
  // every 0.5 after the first wait, one fragment further each time.
  bar.SetValue(9, true);
  game.Wait(1.75);
  for (const char* label : {"2/5", "3/5", "4/5", "5/5"}) {
    game.Wait(0.5);
    EXPECT_TRUE(game.Shows(label)) << label;
  }

  bar.SetValue(0, false);
  bar.SetValue(4, false);
  game.Wait(0.2);
  // The interrupted fill must not write its own values afterwards, so the label is read only after
  // a long wait.
  bar.SetValue(0, false);  // in the middle of a fill
  game.Wait(3);
  EXPECT_TRUE(game.Shows("0/5"));
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
