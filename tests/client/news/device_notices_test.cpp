/*
 * Checks which device notices are pending after chests change, after the player leaves, and after
 * a login reward is claimed. Each test starts its own client, some on edited data, drives it
 * through refreshes or changes of focus, and searches the pending notices by words in their body.
 * Steps that could schedule a notice are repeated, so that a second copy would show in the count.
 */
#include "client/screens/news/device_notices.h"

#include <gmock/gmock.h>

#include "client/engine.h"
#include "client/started_client.h"
#include "platform/base/clock.h"
#include "sdk/liveops/device/platform_notifications_manager.h"
#include "sdk/liveops/progression/timed_login_bonus.h"
#include "sdk/user/chest_unlock_result.h"
#include "sdk/user/user.h"
#include "support/json_text.h"

namespace Kalvon::ZarnVorda {
namespace {

std::vector<SDK::GameNotification> PendingSaying(StartedClient& game, std::string_view words) {
  std::vector<SDK::GameNotification> found;
  for (const auto& pending : game.GetCore().PlatformNotifications()->PendingNotifications()) {
    // The found notices are copies and stay as they are when later steps change the pending ones.
    if (pending->notification.body.find(words) != std::string::npos) found.push_back(pending->notification);
  }
  return found;
}

TEST(DeviceNotices, FollowTheChestsWithoutPilingUp) {
  StartedClient game;  // one chest is ready, one has never been started
  for (int i = 0; i < 2; ++i) game.Await(game.User().RefreshProfileAsync());
  const auto forgotten = PendingSaying(game, "waiting to be unlocked");
  ASSERT_EQ(forgotten.size(), 1u);
  EXPECT_EQ(forgotten[0].id, 762009992);
  EXPECT_EQ(forgotten[0].color, 0x6D6D6DFFu);
  EXPECT_TRUE(PendingSaying(game, "is open").empty());

  for (int slot : {1, 0}) {
    game.Await(game.User().UnlockTimedChestBySlot(slot));
    game.Await(game.User().RefreshProfileAsync());
  }
  // After one more refresh the notice of the opened chest must still be there once, not once per
  // refresh.
  game.Await(game.User().RefreshProfileAsync());
  const auto unlocked = PendingSaying(game, "Bronze Chest is open");
  ASSERT_EQ(unlocked.size(), 1u);
  EXPECT_NEAR(*unlocked[0].deliveryTime, base::UtcNow() + 3 * base::HourMs, 5'000);
  EXPECT_TRUE(PendingSaying(game, "waiting to be unlocked").empty());
}

TEST(DeviceNotices, LeavingRemindsOfEventsAndPlayEvenWhenAKindIsSwitchedOff) {
  StartedClient game({.start = false});
  game.EditData("gamedata/messages.json", [](base::Value& data) {
    for (base::Value row : data["notifications"]["rows"].Items()) {
      if (TextOf(row["id"]) == "chest forgotten" || TextOf(row["id"]) == "remember play 3") row.Set("enabled", false);
    }
  });
  game.EditData("gamedata/events.json", [](base::Value& data) {
    for (base::Value row : data["events"]["rows"].Items()) {
      // An event without an end has nothing to warn of, so no notice may name it below.
      if (TextOf(row["id"]) == "blitzRun") row.Erase("endDate");
    }
  });
  game.Start();
  // He leaves, returns and leaves again; the notices of the first leaving must not add to those of
  // the second.
  for (bool hasFocus : {false, true, false}) {
    game.Focus(hasFocus);
    game.Wait(0.1);
  }
  EXPECT_EQ(PendingSaying(game, "misses you").size(), 5u);
  const auto ending = PendingSaying(game, "Week Cup ends soon");
  ASSERT_EQ(ending.size(), 1u);
  // 6 * 24 + 11 is 155 hours, which lead from Monday noon to Sunday 23:00.
  EXPECT_EQ(ending[0].deliveryTime, engine::Driver::kUsualStart + (6 * 24 + 11) * base::HourMs);  // Sunday, 23:00
  EXPECT_TRUE(PendingSaying(game, "Blitz Run").empty());

  EXPECT_FALSE(ZarnNotificationUtils::ShouldRequestAtAppStarts());
  EXPECT_TRUE(ZarnNotificationUtils::ShouldRequestAfterSecondChestStartsTimer());
}

TEST(DeviceNotices, TheNextLoginRewardIsAnnouncedOnceAndAChasePrizeByItsName) {
  for (auto [step, words] : {std::pair{2, "login bonus is ready"}, {6, " is waiting for you"}}) {
    StartedClient game({.start = false});
    game.EditData("profiles/established_player.json",
                  [&](base::Value& player) { player.Find("timedLogin")->Find("current")->Set("currentStep", step); });
    game.Start();
    // None may be pending yet, so that the one found later must come from the claim.
    EXPECT_TRUE(PendingSaying(game, words).empty());  // today's is there to be taken
    ASSERT_TRUE(game.Await(game.User().TimedLoginBonus().TryClaimCurrent()));
    for (bool hasFocus : {false, true, false}) {
      game.Focus(hasFocus);
      game.Wait(0.1);
    }
    const auto announced = PendingSaying(game, words);
    ASSERT_EQ(announced.size(), 1u) << words;
    // A space in front would mean that the prize's name came out empty, as the words for step 6
    // begin with one; "{[" would be a placeholder left unfilled.
    EXPECT_THAT(announced[0].body, testing::Not(testing::AnyOf(testing::StartsWith(" "), testing::HasSubstr("{["))));
    EXPECT_NEAR(*announced[0].deliveryTime, base::UtcNow() + game.User().TimedLoginBonus().GetStepTimeRemaining(),
                5'000);
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
