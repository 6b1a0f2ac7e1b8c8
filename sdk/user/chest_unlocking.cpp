// How the user opens his chests.

#include "platform/base/text.h"
#include "sdk/analytics/analytics_bodies.h"
#include "sdk/backend/backend_client.h"
#include "sdk/backend/backend_dispatcher.h"
#include "sdk/core/core.h"
#include "sdk/user/chest_unlock_result.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

using ChestAnswer = std::optional<ChestUnlockResult>;

// The stadium under which an opening is reported; none: it is not.
std::optional<std::int32_t> ReportedStadium(const User& user, std::string_view chestClass, Chest& opened, Chest* held) {
  if (chestClass == StatChestClass) return user.CurrentStadiumIndex();
  // Taken from the chest that the player held before the request, not from the answer's copy.
  // Without a held chest the opening goes unreported.
  if (chestClass == TimedChestClass && held) return held->UnlockData()->Stadium();
  // Callers pass no held chest for a free one, so the answer's copy has to tell the stadium; a
  // copy with a blank item id is not reported.
  if (chestClass == FreeChestClass && !base::IsBlank(opened.ItemId())) return opened.UnlockData()->Stadium();
  return std::nullopt;
}

void ReportSpeedUp(const User& user, const Chest& chest, const Value& payment) {
  // A payment must name its currency, or this event is dropped. A missing amount or time is
  // reported as 0.
  std::optional<std::string> currency = payment["currency"].As<std::string>();
  if (!currency) {
    Logger::LogError("Failed to create Prize_acceleration data dictionary.");
    return;
  }
  Analytics::SendEconomyEvent(
      Analytics::EventTag::Prize_acceleration,
      Value::Map({{"id", chest.ItemId()},
                  {"currency_before", user.Currency().SortedResourcesValue()},
                  {"currency_spent", Value::Map({{*currency, payment["amount"].As<std::int32_t>().value_or(0)}})},
                  {"remaining_time", payment["time"].As<std::int64_t>().value_or(0)}}));
}

}  // namespace

Task<ChestAnswer> User::UnlockTimedChest(std::string instanceId, Value payment) {
  // Holding the shared pointer keeps the chest, and with it the stadium for the report, even when
  // the answer replaces the player's slots. For an unknown id nothing is sent and the result is
  // empty.
  std::shared_ptr<Chest> chest = ChestCollection().GetTimedChestById(instanceId);
  if (!chest) {
    Logger::LogError("Couldn't find chest with ID: {}", instanceId);
    co_return std::nullopt;
  }
  auto request = m_core.Dispatcher()->UnlockTimedChest(instanceId, payment, Transaction("User.UnlockTimedChest", true));
  co_return co_await ReportOpening(request, TimedChestClass, chest, payment);
}

Task<ChestAnswer> User::UnlockChest(const Chest& chest, Value payment) {
  // The id is copied into the coroutine's own parameter, so the chest need not outlive this call.
  return UnlockTimedChest(chest.ItemInstanceId(), std::move(payment));
}

Task<ChestAnswer> User::UnlockTimedChestBySlot(std::int32_t slot, Value payment) {
  std::shared_ptr<Chest> chest = ChestCollection().GetTimedChestByIndex(slot);
  if (!chest) Logger::LogError("Couldn't find chest with slot: {}", slot);  // the backend may know better
  // Sent even without a local chest. If the backend does open one, ReportOpening gets a null
  // chest: the items are announced as changed, but no analytics event follows.
  auto request = m_core.Dispatcher()->UnlockTimedChest(slot, payment, Transaction("User.UnlockTimedChestBySlot", true));
  return ReportOpening(request, TimedChestClass, chest, payment);
}

Task<ChestAnswer> User::UnlockStatChest(const Chest& chest) {
  // Neither held chest nor payment is passed on for stat and free chests, so no speed-up is
  // reported for them.
  return ReportOpening(Backend().UnlockStatChest(chest.ItemInstanceId(), Transaction()), StatChestClass);
}

Task<ChestAnswer> User::UnlockStatChest() {
  return ReportOpening(Backend().UnlockStatChest(Transaction("UnlockStatChest")), StatChestClass);
}

Task<ChestAnswer> User::UnlockFreeChest() {
  return ReportOpening(Backend().UnlockFreeChest(Transaction("UnlockFreeChest")), FreeChestClass);
}

// The common end of all openings: waits for the answer, announces the change, then reports. Chest
// and payment are taken by value because callers such as UnlockTimedChestBySlot return before the
// task is done; the class is a view, which works since the callers pass constants.
Task<ChestAnswer> User::ReportOpening(Task<ChestAnswer> request, std::string_view chestClass,
                                      std::shared_ptr<Chest> chest, Value payment) {
  ChestAnswer result = co_await request;
  // A started unlocking, a refusal or an empty answer goes back to the caller as it is, without
  // notice or report.
  if (!result || result->Result() != ChestUnlockResult::EResultCode::ChestOpened) co_return result;
  // Comes before the check for a chest, because an opening changes the player's items even if the
  // answer carries no copy of the chest.
  NotifyUserItemsChanged();
  if (!result->chest) co_return result;
  if (auto stadium = ReportedStadium(*this, chestClass, *result->chest, chest.get())) {
    Analytics::SendEconomyEvent(Analytics::EventTag::Reward_open,
                                Analytics::CreateOpenReward(*result, Analytics::RewardSource::Chest, *stadium));
    // Follows Reward_open and depends on the same stadium, so a speed-up is not reported for an
    // opening that is not reported itself.
    if (!payment.IsNone()) ReportSpeedUp(*this, *result->chest, payment);
  }
  co_return result;
}

}  // namespace Kalvon::SDK
