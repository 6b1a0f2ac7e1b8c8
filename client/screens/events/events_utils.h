#pragma once
// What the screens of events ask alike: a step's rewards, how far the player is, the claim, and the countdown.

#include <functional>
#include <optional>
#include <vector>

#include "client/engine.h"
#include "client/screens/events/event_reward.h"
#include "sdk/liveops/events/event_progress.h"

namespace Kalvon::SDK {
struct BundleContentDefinition;
struct BundleDefinition;
struct EventDefinition;
struct EventStepDefinition;
class ItemCollection;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda::ZarnEventsUtils {

inline constexpr char kChest[] = "Chest", kCoins[] = "Coins", kGems[] = "Gems", kCoinsAndGems[] = "CoinsAndGems";
inline constexpr char kEventRewardAssetPrefix[] = "eventReward_", kEventRewardIconAssetPrefix[] = "eventReward_icon_";

// ---- Rewards
const SDK::BundleDefinition* GetEventRewardBundle(std::string_view bundleID);  // null for an unknown one
// Two for "CoinsAndGems", else one. A currency without a quantity takes it from the bundle, if there is one.
std::vector<EventReward> GetRewards(std::string_view assetInfo, const SDK::BundleDefinition* rewardBundle);
std::string GetRewardQuantityFromBundle(const SDK::BundleDefinition* bundle, std::string_view itemID);
std::string GetRewardQuantityFromBundleContent(const SDK::BundleContentDefinition* bundleContent);
std::string GetRewardType(const SDK::EventStepDefinition& step);
std::string GetRewardID(const SDK::EventStepDefinition& step);

// ---- Progress. Steps count from 1.
// Null for an event that the player has not entered. It lasts until the next profile.
const SDK::EventProgress* GetEventProgress(std::string_view eventID);
std::optional<SDK::EventStepStatus> GetStepProgress(std::string_view eventID, int stepIndex);
int GetCompletedSteps(std::string_view eventID);
int GetStatistic(std::string_view eventID, std::string_view field);  // 0 until it has been counted
int GetLinearUnclaimedSteps(std::string_view eventId);  // the first that waits for its claim, from 0; -1 without one
bool ClaimedAllRewards(const SDK::EventDefinition& eventDefinition);

// Waits for the main menu, claims, and refreshes the profile; then `onSuccess` or `onFail`, then `onComplete`. Nobody
// is called for a step that is not completed or is claimed already, nor after the owner has ended: the claim goes on.
void ClaimStepReward(const base::Lifetime& owner, std::string eventID, int stepIndex, std::function<void()> onComplete,
                     std::function<void(const SDK::ItemCollection&)> onSuccess, std::function<void()> onFail);

// ---- Time, in Unix milliseconds
std::int64_t Now();  // the server's, with a developer's time warp: the one by which the SDK opens and closes events
// "3d 5h " until the date: at most so many units, the largest first. Empty once it has passed.
std::string GetDateString(std::int64_t date, int timeShowCount = 2, std::string_view daysLocKey = "Events/days1",
                          std::string_view hoursLocKey = "Events/hours1",
                          std::string_view minutesLocKey = "Events/minutes1",
                          std::string_view secondsLocKey = "Events/seconds1");

}  // namespace Kalvon::ZarnVorda::ZarnEventsUtils
