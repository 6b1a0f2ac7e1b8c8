/*
 * Builds an item from the backend's offer and its custom data, and carries its purchase through to
 * the redeemed goods. StartPurchase opens the order, DefinePaymentCurrency pays it, FinishPurchase
 * confirms it and Redeem exchanges the confirmation for items; each awaits the next, so a refusal
 * travels back up as a TransactionResult. The commerce steps go through CallStep, which repeats
 * lost ones, while Redeem uses the backend client.
 */
#include "sdk/store/core_store_item.h"

#include "platform/base/main_queue.h"
#include "platform/base/text.h"
#include "sdk/analytics/analytics.h"
#include "sdk/backend/backend_client.h"
#include "sdk/backend/service_errors.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/general_game_data.h"
#include "sdk/gamedata/saturate.h"
#include "sdk/store/commerce_call.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

using TransactionResult = CoreStoreItem::TransactionResult;
using PurchaseStatus = TransactionResult::EStatus;

// Lack of funds is the one refusal with a status of its own; other codes are logged and become
// FailedUnknownReason.
TransactionResult RefusedStep(const services::ServiceError& error, std::string_view routineName) {
  PlayFabErrorHandler::LogDescription(error, routineName);
  if (error.code == services::ErrorCode::InsufficientFunds) return {PurchaseStatus::FailedInsufficientFunds};
  Logger::LogError("Unhandled playfab error code: {}", error.name);
  return {PurchaseStatus::FailedUnknownReason};
}

// A step whose answer was lost is repeated like a named request: it may be done again.
template <class T, class... Parameters, class... Arguments>
Task<services::Outcome<T>> CallStep(Store& store, services::Answer<T> (services::ICommerce::*step)(Parameters...),
                                    Arguments... arguments) {
  // One transaction serves all tries. CallCommerce compares its account with the signed-in one
  // before each call, so a repeat after a change of account ends in WrongState instead of acting
  // for the new player.
  const Transaction transaction("CoreStoreItemStep");
  for (std::int32_t tries = 1;; ++tries) {
    services::Outcome<T> outcome = co_await CallCommerce(store, transaction, step, arguments...);
    const bool isLost = !outcome.Ok() && outcome.Error().code == services::ErrorCode::ConnectionError;
    // With maxRetries at 3 there are at most three rounds, with delays after the first and second.
    // Answers other than a lost connection return at once.
    if (!isLost || tries >= BackendClient::Parameters().maxRetries) co_return outcome;
    co_await base::MainQueue::Delay(BackendClient::CalculateRetryDelayMs(tries));
  }
}

// The steps take a copy of the item, since a refresh of the stores may come between two of them.

Task<TransactionResult> Redeem(Store& store, CoreStoreItem item, Value confirmation) {
  // The quantity that counts is the confirmation's.
  Value line = Value::Map({{"ItemId", item.ItemId()}, {"Quantity", 1}, {"Annotation", ""}});
  // The confirmation is passed on whole as PurchaseResult.
  Value request =
      Value::Map({{"StoreId", item.StoreId()}, {"Items", Value::List({line})}, {"PurchaseResult", confirmation}});
  Transaction transaction("CoreStoreItemRedeem");
  RequestResult<ItemCollection> redeemed =
      co_await store.GetCore().BackendClient()->RedeemPurchase(request, transaction);
  if (redeemed.success) {
    store.GetCore().User()->NotifyUserItemsChanged();
    // A success without data still counts, with an empty collection.
    co_return TransactionResult{PurchaseStatus::Success, redeemed.data.value_or(ItemCollection())};
  }
  // The limit is recognised by code and exact message together; another wording would be reported
  // as FailedUnknownReason.
  bool atLimit = redeemed.responseCode == ResponseCode::NOT_ALLOWED && redeemed.message == "Limit reached for purchase";
  co_return TransactionResult{atLimit ? PurchaseStatus::FailedExcededPurchaseLimit
                                      : PurchaseStatus::FailedUnknownReason};
}

Task<TransactionResult> FinishPurchase(Store& store, CoreStoreItem item, std::string orderId, std::int32_t quantity) {
  Logger::Log("FinishPurchase ... ");
  auto confirmed = co_await CallStep(store, &services::ICommerce::ConfirmPurchase, orderId);
  if (!confirmed.Ok()) co_return RefusedStep(confirmed.Error(), "FinishPurchase:");

  TransactionResult result = co_await Redeem(store, item, confirmed.Result());
  if (result.IsSuccess()) {
    const auto [currency, amount] = item.FirstPrice();
    // The quantity is widened before multiplying: 3 pieces at 1,000,000,000 make 3,000,000,000,
    // which a 32-bit int could not hold. Saturate gets the full product.
    Analytics::SendStorePurchase(currency, Saturate(std::int64_t{quantity} * amount), item.ItemId(),
                                 result.items.Items(), item.StoreId());
  }
  Logger::Log("FinishPurchase ... {}", base::TextOf(confirmed.Result()["OrderId"]));
  co_return result;
}

// Pays in the currency of the item's first price. The order id for the confirmation is the one
// that the payment answers with, not the one passed in.
Task<TransactionResult> DefinePaymentCurrency(Store& store, CoreStoreItem item, std::string orderId,
                                              std::string providerName, std::int32_t quantity) {
  std::string currencyKey = item.FirstPrice().first;
  Logger::Log("DefinePaymentCurrency ... orderId: {} currencyKey: {} providerName: {}", orderId, currencyKey,
              providerName);
  auto paid = co_await CallStep(store, &services::ICommerce::PayForPurchase, orderId, currencyKey, providerName);
  if (!paid.Ok()) co_return RefusedStep(paid.Error(), "DefinePaymentCurrency");
  Logger::Log("DefinePaymentCurrency ...  {}", paid.Result());
  co_return co_await FinishPurchase(store, item, paid.Result(), quantity);
}

// The order may be paid already. The request is repeated until the link is back, and its answer brings the profile.
void CancelOrder(Store& store, const std::string& orderId) {
  // Detached, so the buyer gets the failed result without waiting for the cancellation.
  base::Detach(
      store.GetCore().BackendClient()->ExecuteCloudScript({.transaction = Transaction("CoreStoreItemCancel", true),
                                                           .functionName = "CancelPurchase",
                                                           .functionparameter = Value::Map({{"OrderId", orderId}})}));
}

Task<TransactionResult> StartPurchase(Store& store, CoreStoreItem item, std::int32_t quantity) {
  Logger::Log("Purchase ... ");
  // Checked before anything is sent. A locked item gets this status too, since CanPurchase covers
  // both the segment and the limit.
  if (!item.CanPurchase()) co_return TransactionResult{PurchaseStatus::FailedExcededPurchaseLimit};
  // Must precede the cast to unsigned below, where -1 would turn into 4,294,967,295.
  if (quantity < 1) co_return TransactionResult{PurchaseStatus::FailedUnknownReason};

  auto started = co_await CallStep(store, &services::ICommerce::StartPurchase, item.StoreId(), item.ItemId(),
                                   static_cast<std::uint32_t>(quantity));
  if (!started.Ok()) co_return RefusedStep(started.Error(), "Purchase error: ");
  // Refers into started, which lives in the coroutine's frame, so the order id is still valid for
  // CancelOrder after the await.
  const services::PurchaseStart& order = started.Result();
  Logger::Log("Purchase ...  {}", order.orderId);
  // The first provider is the one used, so front() needs a list that is not empty.
  if (order.providers.empty()) co_return TransactionResult{PurchaseStatus::FailedUnknownReason};
  TransactionResult result =
      co_await DefinePaymentCurrency(store, item, order.orderId, order.providers.front(), quantity);
  // Covers a failure in paying, confirming or redeeming, and names the order by the id that the
  // start returned.
  if (!result.IsSuccess()) CancelOrder(store, order.orderId);
  co_return result;
}

}  // namespace

// Blank custom data counts as an empty map; other text is parsed here, in the initializer list, so
// a parse error leaves no item behind.
CoreStoreItem::CoreStoreItem(Store& service, std::string storeId, const services::StoreItem& storeItem,
                             services::CatalogItem catalogItem)
    : m_service(&service),
      m_storeId(std::move(storeId)),
      m_catalogItem(std::move(catalogItem)),
      m_displayPosition(storeItem.displayPosition),
      m_prices(storeItem.prices),
      m_customData(base::IsBlank(storeItem.customData) ? Value::Map()
                                                       : base::DeserializeDictionary(storeItem.customData)) {
  auto read = [&](std::string_view key, auto& to) { return Read(m_customData, key, to, EOnNotFound::Nothing); };
  SDK::PurchaseLimit limit;
  // The limit is kept only when both its count and its id were read. With one of them missing,
  // CanPurchase sees no limit. The type is written SDK::PurchaseLimit because the accessor of that
  // name hides it inside the class.
  if (read("purchaseLimitCount", limit.maxLimit) && read("purchaseLimitId", limit.id)) m_purchaseLimit = limit;
  read("segment", m_segment);
  read("alwaysVisible", m_alwaysVisible);
  read("index", m_index);
  read("offerSpanTime", m_offerSpanTime);
  read("experiment_variant", m_experimentVariant);
  read("experiment_hides_item", m_experimentStoreitemToBeHidden);
}

services::Prices::value_type CoreStoreItem::FirstPrice() const {
  return m_prices.empty() ? services::Prices::value_type() : m_prices.front();
}

bool CoreStoreItem::IsFreeItem() const {
  // An item without prices is free too, as all_of holds for an empty list. Prices of 0 and 5
  // together are not free.
  return std::ranges::all_of(m_prices, [](const auto& price) { return price.second == 0; });
}

// Asks the user at each call, so an item kept for long follows the player's present segments.
bool CoreStoreItem::IsLock() const { return !m_service->GetCore().User()->HasSegment(m_segment); }

bool CoreStoreItem::CanPurchase() const {
  if (IsLock()) return false;
  if (!m_purchaseLimit) return true;
  std::int32_t bought = m_service->GetCore().User()->GetPurchasesLimit(m_purchaseLimit->id);
  // With a limit of 3, two earlier purchases allow another and three do not. A limit of 0 or less
  // blocks the item altogether.
  return m_purchaseLimit->maxLimit > 0 && bought < m_purchaseLimit->maxLimit;
}

// StartPurchase takes the item by value, so the copy is made during this call and the task does
// not depend on this object afterwards.
Task<CoreStoreItem::TransactionResult> CoreStoreItem::Purchase(std::int32_t quantity) const {
  return StartPurchase(*m_service, *this, quantity);
}

}  // namespace Kalvon::SDK
