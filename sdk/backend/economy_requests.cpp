// Cards, decks, claims, purchases and chests.

#include "platform/base/main_queue.h"
#include "sdk/backend/catalogue.h"
#include "sdk/core/core.h"
#include "sdk/user/chest_unlock_result.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

// Works without looking at the response code, so a refusal that carries an upgradeResult is read
// like a success. A payload without one is logged and gives an empty Value.
Value ReadUpgradeResult(ResponseCode, const Value& envelope) {
  if (envelope["payload"].Find("upgradeResult")) {
    return ReadMap(envelope["payload"], "upgradeResult", EOnNotFound::LogError);
  }
  Logger::LogError("Couldn't find upgrade result data");
  return {};
}

Value ReadRedeemedItems(ResponseCode code, const Value& envelope) {
  if (code != ResponseCode::SUCCESS) return {};
  Value items = ReadList(ReadMap(envelope, "payload"), "redeemedItems");
  Logger::Log("RedeemPurchase: {}", base::WriteJson(items));
  return items;
}

ItemCollection MakeRedeemedItems(const Value& list) {
  ItemCollection items;
  for (const Value& row : list.Items()) items.AddItem(Item::FromQuantityForm(row));
  return items;
}

// Every answer gives a result, a refusal too. The profile after an opening stands in it as "status".
Task<std::optional<ChestUnlockResult>> FetchChest(BackendClient& client, CloudScriptRequest request,
                                                  std::optional<std::int32_t> slot = {}) {
  // The profile is obtained by building a whole ChestUnlockResult and keeping just its status; the
  // function given to Fetch below builds the result again for the caller. Both capture slot by
  // value, since they may run after this function has returned.
  request.profileObtainer = [slot](ResponseCode, const Value& envelope) {
    return ChestUnlockResult(envelope, slot).status.dictionary;
  };
  request.resultToObject = ProfileObtainerUseResult;
  request.offlineModeResult = Value();
  return DataOf(Fetch<ChestUnlockResult>(client, CloudScript, std::move(request),
                                         [slot](const Value& envelope) { return ChestUnlockResult(envelope, slot); }));
}

}  // namespace

Task<UpgradeCardResult> BackendClient::UpgradeCard(std::string cardId, Transaction transaction) {
  if (OfflineMode()) co_return UpgradeCardResult{.success = true};
  CloudScriptRequest request{.transaction = transaction,
                             .functionName = "UpgradeCard",
                             .functionparameter = Value::Map({{"name", cardId}}),
                             .resultToObject = ReadUpgradeResult};
  auto result = co_await Fetch<UpgradeCardResult>(*this, CloudScript, request, UpgradeCardResult::CreateSuccessResult);
  // A request that brought no data becomes a fail result with the reason None, so the caller gets
  // an UpgradeCardResult in either case.
  co_return result.data.value_or(UpgradeCardResult::CreateFailResult(UpgradeCardResult::UpgradeRequestResult::None));
}

// One after the other: the repetition of an older choice must not come after a newer one.
Task<> BackendClient::ReportDeck(CloudScriptRequest request) {
  // Takes a place in the queue before the first wait, which keeps the order of the calls. The
  // first report gets 0 and goes on at once, since 0 answers are not fewer than 0; the next gets 1
  // and waits until one answer has been counted.
  const std::int32_t earlier = m_deckReportsMade++;
  while (m_deckReportsAnswered < earlier) co_await base::MainQueue::NextFrame();
  CloudScriptResult answer;
  {
    // Counts the report as answered when the block ends, by an exception too; otherwise each later
    // report would wait for good. The block closes before the refresh below, so a failed report
    // does not hold up the queue while the profile is fetched.
    base::OnExit answered([this] { ++m_deckReportsAnswered; });
    answer = co_await ExecuteWithPatience(request);
  }
  // After a failure the client may show a choice that the backend does not hold, so the profile is
  // fetched again, unless m_disabled is set.
  if (answer.Succeeded() || m_disabled) co_return;
  while (IsReportingDecks()) co_await base::MainQueue::NextFrame();  // until then the profile leaves the decks alone
  co_await m_core.User()->RefreshProfileAsync();
}

void BackendClient::SetCardDeck(std::string cardId, std::int32_t deckSlot, std::int32_t cardSlot) {
  // Slots count from zero in the client and from one in the request: deckSlot 0 and cardSlot 3 are
  // sent as deckId 1 and slotId 4. The task is detached, so the caller hears nothing of a failure.
  base::Detach(ReportDeck(
      {.transaction = Transaction("PlayerSetCard"),
       .functionName = "SetDeckSlotCard",
       .functionparameter = Value::Map({{"deckId", deckSlot + 1}, {"slotId", cardSlot + 1}, {"cardId", cardId}})}));
}

void BackendClient::SetCurrentDeck(std::int32_t deckSlot) {
  // Shares the queue with SetCardDeck, so a card set just before the deck is changed is also sent
  // before it. A deckSlot of 2 is sent as 3.
  base::Detach(ReportDeck({.transaction = Transaction("SetCurrentDeck"),
                           .functionName = "SetCurrentDeck",
                           .functionparameter = Value::Map({{"currentDeck", deckSlot + 1}})}));
}

Task<std::optional<ItemCollectionResult>> BackendClient::ClaimItem(std::string claimEvent, Transaction transaction,
                                                                   Value parameters) {
  if (parameters.Find("claimEvent")) Logger::LogWarning("given parameters include claimEvent. value will be overriden");
  // Set comes after the check, so the claimEvent argument wins over an entry of that name in the
  // parameters.
  parameters.Set("claimEvent", claimEvent);
  return DataOf(Fetch<ItemCollectionResult>(*this, CloudScript,
                                            {.transaction = transaction,
                                             .functionName = "ClaimItem",
                                             .functionparameter = parameters,
                                             .profileObtainer = GetProfileFromResult,
                                             .resultToObject = ProfileObtainerUseResult},
                                            [](const Value& envelope) {
                                              return ItemCollectionResult::FromClaimItemResponse(CodeAsSent(envelope),
                                                                                                 envelope);
                                            }));
}

Task<std::optional<ItemCollectionResult>> BackendClient::ClaimItemId(std::string claimEvent, std::string itemId,
                                                                     Transaction transaction) {
  return ClaimItem(claimEvent, transaction, Value::Map({{"itemId", itemId}}));
}

Task<std::optional<ItemCollection>> BackendClient::ClaimItemWatchToEarn(std::string placementId,
                                                                        Transaction transaction) {
  // Calls the same script function as ClaimItem, but with a fixed claimEvent, and takes just the
  // claimResult list from the payload. No profileObtainer is given here.
  return DataOf(Fetch<ItemCollection>(
      *this, CloudScript,
      {.transaction = transaction,
       .functionName = "ClaimItem",
       .functionparameter = Value::Map({{"claimEvent", "watchToEarnClaim"}, {"watchToEarnId", placementId}}),
       .resultToObject = ListInPayload("claimResult")}));
}

Task<RequestResult<ItemCollection>> BackendClient::RedeemPurchase(Value redeemPurchaseRequest,
                                                                  Transaction transaction) {
  return Fetch<ItemCollection>(*this, CloudScript,
                               {.transaction = transaction,
                                .functionName = "RedeemPurchase",
                                .functionparameter = redeemPurchaseRequest,
                                .resultToObject = ReadRedeemedItems},
                               MakeRedeemedItems);
}

Task<std::optional<ChestUnlockResult>> BackendClient::UnlockFreeChest(Transaction transaction) {
  return FetchChest(*this, {.transaction = transaction, .functionName = "UnlockFreeChest"});
}

Task<std::optional<ChestUnlockResult>> BackendClient::UnlockStatChest(Transaction transaction) {
  return FetchChest(*this, {.transaction = transaction, .functionName = "UnlockStatChest"});
}

Task<std::optional<ChestUnlockResult>> BackendClient::UnlockStatChest(std::string instanceId, Transaction transaction) {
  return FetchChest(*this, {.transaction = transaction,
                            .functionName = "UnlockStatChest",
                            .functionparameter = Value::Map({{"instanceId", instanceId}})});
}

Task<std::optional<ChestUnlockResult>> BackendClient::UnlockTimedChest(std::int32_t chestSlot, Value unlockPay,
                                                                       Transaction transaction) {
  // The backend gets the slot counted from one, while FetchChest gets it counted from zero: for
  // chestSlot 2 the request carries chestSlotId 3 and the result is built with 2.
  return FetchChest(*this,
                    {.transaction = transaction,
                     .functionName = "UnlockChest",
                     .functionparameter = Value::Map({{"chestSlotId", chestSlot + 1}, {"unlockPay", unlockPay}}),
                     .updatePlayerProfile = false},
                    chestSlot);
}

Task<std::optional<ChestUnlockResult>> BackendClient::UnlockTimedChest(std::string instanceId, Value unlockPay,
                                                                       Transaction transaction) {
  // The id is looked up in the player's own collection and is not sent; the index of the chest
  // becomes the slot for the overload above.
  if (auto chest = m_core.User()->ChestCollection().GetTimedChestById(instanceId)) {
    return UnlockTimedChest(chest->Index(), unlockPay, transaction);
  }
  Logger::LogError("Couldn't find chest with ID: {}", instanceId);
  // This method is no coroutine, so the empty result has to be wrapped in a finished task.
  return Ready<std::optional<ChestUnlockResult>>({});
}

}  // namespace Kalvon::SDK
