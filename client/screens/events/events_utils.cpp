/*
 * Reads event rewards and progress, claims a step and words the time that is left. Rewards come
 * from the dotted asset text, and a currency without an amount there takes it from the bundle.
 * Progress lookups go through GetEventProgress and have a fallback for a missing user or record.
 * ClaimStepReward starts a detached coroutine that waits for the menu, checks the step, asks the
 * backend and then reports through callbacks, while the info holder keeps the result.
 */
#include "client/screens/events/events_utils.h"

#include "client/app/menu/info_holder.h"
#include "client/screens/store/store_items.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/main_queue.h"
#include "sdk/core/core.h"
#include "sdk/core/game_state_manager.h"
#include "sdk/core/menu_state.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/liveops/events/events.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda::ZarnEventsUtils {
namespace {

EventReward CurrencyReward(const std::string& type, const std::string& currency, const std::string& quantity,
                           const SDK::BundleDefinition* bundle) {
  // An amount in the asset text wins over the bundle: with "Currency.Coins.200" the bundle is not
  // read.
  if (!bundle || !quantity.empty()) return EventReward(EventReward::Parts{type, currency, quantity});
  const char* code = currency == kCoins ? StoreUtilities::kCoinID : StoreUtilities::kGemID;
  return {currency, GetRewardQuantityFromBundle(bundle, code), EventRewardType::Currency};
}

// The rewards; none when the backend has not given them.
Task<std::optional<SDK::ItemCollection>> RequestStepReward(SDK::Core& core, std::string eventID, int stepIndex) {
  try {
    const SDK::EventRewardsResult result = co_await core.Events()->ClaimStep(eventID, stepIndex);
    const bool claimed = result.code == SDK::ResponseCode::SUCCESS;
    if (ZarnInfoHolder* holder = ZarnInfoHolder::Instance()) {
      // The holder is written for a refused claim too, with the flag false; after an exception it
      // keeps the false that ClaimAtMainMenu set.
      holder->EventRewards = result.rewards;
      holder->ClaimedEventReward = claimed;
    }
    if (claimed) co_return result.rewards;
    Logger::Log("[ZarnEvents] Error claiming events. Response Code: {} Response Message: {}", base::NameOf(result.code),
                result.message);
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "[ZarnEvents] Error claiming events.");
  }
  co_return std::nullopt;
}

// The id, token and callbacks are taken by value because the coroutine outlives the call that
// starts it; the core is a reference and must live until it ends.
Task<> ClaimAtMainMenu(SDK::Core& core, std::weak_ptr<const void> owner, std::string eventID, int stepIndex,
                       std::function<void()> onComplete, std::function<void(const SDK::ItemCollection&)> onSuccess,
                       std::function<void()> onFail) {
  while (!core.GameStateManager()->GetState<SDK::MenuState>()) co_await base::MainQueue::NextFrame();

  if (ZarnInfoHolder* holder = ZarnInfoHolder::Instance()) holder->ClaimedEventReward = false;
  // The status is read after the wait for the menu, as it may have changed by then.
  const std::optional<SDK::EventStepStatus> step = GetStepProgress(eventID, stepIndex);
  if (!step || !step->completed || step->claimed) {
    Logger::LogWarning("[ZarnEventsUtils] Couldn't claim event step: {} of event {}. {}", stepIndex, eventID,
                       step && step->completed ? "Step already claimed" : "Step not completed yet");
    // None of the callbacks runs on this path.
    co_return;
  }

  const std::optional<SDK::ItemCollection> rewards = co_await RequestStepReward(core, eventID, stepIndex);
  // The claim stands even if the owner is gone, but the callbacks may use the owner and are not
  // called.
  if (owner.expired()) co_return;
  if (rewards && onSuccess) onSuccess(*rewards);
  if (!rewards && onFail) onFail();
  if (onComplete) onComplete();
}

}  // namespace

const SDK::BundleDefinition* GetEventRewardBundle(std::string_view bundleID) {
  return SDK::LoadedGameData().bundleContentData.GetById(bundleID);
}

std::vector<EventReward> GetRewards(std::string_view assetInfo, const SDK::BundleDefinition* rewardBundle) {
  const EventReward::Parts parts = EventReward::Split(assetInfo);
  const auto& [type, id, quantity, gems] = parts;
  // A combined reward becomes coins and gems, in that order. "Currency.CoinsAndGems.100.5" gives
  // 100 and 5; where one amount is missing, the bundle supplies that one alone.
  if (id == kCoinsAndGems) {
    return {CurrencyReward(type, kCoins, quantity, rewardBundle), CurrencyReward(type, kGems, gems, rewardBundle)};
  }
  return {id == kCoins || id == kGems ? CurrencyReward(type, id, quantity, rewardBundle) : EventReward(parts)};
}

std::string GetRewardQuantityFromBundle(const SDK::BundleDefinition* bundle, std::string_view itemID) {
  if (!bundle) {
    Logger::LogWarning("Empty bundle. Returning empty quantity");
    return {};
  }
  if (itemID.empty()) {
    Logger::LogWarning("Please add a itemID. Returning emoty quantity");
    return {};
  }
  const auto found = std::ranges::find(bundle->bundleContent, itemID, &SDK::BundleContentDefinition::itemId);
  if (found != bundle->bundleContent.end()) return GetRewardQuantityFromBundleContent(&*found);
  Logger::Log("Item \"{}\" not found in bundle \"{}\"", itemID, bundle->id);
  return {};
}

std::string GetRewardQuantityFromBundleContent(const SDK::BundleContentDefinition* bundleContent) {
  if (bundleContent) return std::to_string(bundleContent->quantity);
  Logger::LogWarning("Null bundle content. Returning empty quantity");
  return {};
}

std::string GetRewardType(const SDK::EventStepDefinition& step) { return EventReward::Split(step.assetName)[0]; }

std::string GetRewardID(const SDK::EventStepDefinition& step) { return EventReward::Split(step.assetName)[1]; }

const SDK::EventProgress* GetEventProgress(std::string_view eventID) {
  const SDK::User* user = SDK::User::GetInstance();
  return user ? user->EventsState().GetEventProgress(eventID) : nullptr;
}

// Returns a copy, so a caller that waits must ask again to see a later change.
std::optional<SDK::EventStepStatus> GetStepProgress(std::string_view eventID, int stepIndex) {
  const SDK::EventProgress* progress = GetEventProgress(eventID);
  if (!progress) return std::nullopt;
  const auto found = std::ranges::find(progress->status, stepIndex, &SDK::EventStepStatus::stepIndex);
  return found == progress->status.end() ? std::nullopt : std::optional(*found);
}

int GetCompletedSteps(std::string_view eventID) {
  const SDK::EventProgress* progress = GetEventProgress(eventID);
  return progress ? static_cast<int>(std::ranges::count_if(progress->status, &SDK::EventStepStatus::completed)) : 0;
}

int GetStatistic(std::string_view eventID, std::string_view field) {
  const SDK::EventProgress* progress = GetEventProgress(eventID);
  // Only the part before the first dot is looked up among the stats: "a.b" checks "a", and without
  // a dot the whole field is checked.
  if (!progress || !progress->stats.Find(field.substr(0, field.find('.')))) return 0;
  return SDK::SignedInUser().EventsState().GetEventStatisticProgress(eventID, field);
}

// The first completed and unclaimed step in stored order decides: index 3 gives 2. Without one the
// result is -1.
int GetLinearUnclaimedSteps(std::string_view eventId) {
  if (const SDK::EventProgress* progress = GetEventProgress(eventId)) {
    for (const SDK::EventStepStatus& step : progress->status) {
      if (step.completed && !step.claimed) return step.stepIndex - 1;
    }
  }
  return -1;
}

bool ClaimedAllRewards(const SDK::EventDefinition& eventDefinition) {
  const SDK::EventProgress* progress = GetEventProgress(eventDefinition.id);
  // all_of holds for an empty list, so progress without any step status counts as claimed.
  return progress && std::ranges::all_of(progress->status, [](auto& step) { return step.completed && step.claimed; });
}

void ClaimStepReward(const base::Lifetime& owner, std::string eventID, int stepIndex, std::function<void()> onComplete,
                     std::function<void(const SDK::ItemCollection&)> onSuccess, std::function<void()> onFail) {
  base::Detach(ClaimAtMainMenu(SDK::RunningCore(), owner.Token(), std::move(eventID), stepIndex, std::move(onComplete),
                               std::move(onSuccess), std::move(onFail)));
}

std::int64_t Now() { return SDK::SignedInUser().PlayerClock().Now(); }

std::string GetDateString(std::int64_t date, int timeShowCount, std::string_view daysLocKey,
                          std::string_view hoursLocKey, std::string_view minutesLocKey,
                          std::string_view secondsLocKey) {
  // The clock counts milliseconds. 93,784 seconds left make 1 day, 2 hours, 3 minutes and 4
  // seconds. A date in the past leaves values of zero or less, and the text stays empty.
  const std::int64_t left = (date - Now()) / 1000;
  const std::int64_t days = left / 86'400, hours = left / 3'600 % 24, minutes = left / 60 % 60, seconds = left % 60;

  std::string text;
  const auto append = [&](bool isShown, std::string_view key, const char* parameter, std::int64_t value, auto after) {
    // A hidden unit does not use up the count, because isShown is tested first. With a limit of 2,
    // the example above shows just the day and the hours.
    if (isShown && timeShowCount-- > 0) text += ZarnLoc::GetTranslationWithParameter(key, parameter, value) + after;
  };
  append(days > 0, daysLocKey, "DAYS", days, " ");
  // Zero hours are shown after days, so 1 day and 5 minutes with a limit of 3 reads as 1, 0 and 5.
  append(days > 0 || hours > 0, hoursLocKey, "HOURS", hours, " ");
  append(hours > 0 || minutes > 0, minutesLocKey, "MINUTES", minutes, " ");
  append(seconds > 0, secondsLocKey, "SECONDS", seconds, "");
  return text;
}

}  // namespace Kalvon::ZarnVorda::ZarnEventsUtils
