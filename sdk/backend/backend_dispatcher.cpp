/*
 * Carries out the same player and match operations in two ways. BackendClientDispatcher forwards
 * them to the BackendClient, while BackendSimulator mostly applies them to the local
 * PersistentData through ExecuteUserAction and returns results of the same types. Alias and avatar
 * touch both sides: the dispatcher asks the backend first and edits locally only in the offline
 * tutorial, whereas the simulator edits first and then sends the request.
 */
#include "sdk/backend/backend_dispatcher.h"

#include "sdk/backend/backend_client.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/match/match_controller.h"
#include "sdk/match/match_stats.h"
#include "sdk/tutorial/tutorial_manager.h"
#include "sdk/user/persistent_data_tools.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

using UnlockAnswer = std::optional<ChestUnlockResult>;

// The alias is captured by value because the action may run after this function has returned.
// EditAvatar has the same signature, so that AlsoLocally can take either as a plain function
// pointer.
Task<> EditAlias(User& user, std::string alias) {
  return user.ExecuteUserAction([=](PersistentData& data) { data.userProfile.infoAliasData.alias = alias; });
}

Task<> EditAvatar(User& user, std::string avatar) {
  return user.ExecuteUserAction([=](PersistentData& data) { data.userProfile.userAvatar = avatar; });
}

// During the offline tutorial the profile of an answer is thrown away, so an accepted change is made here as well.
Task<CloudScriptResult> AlsoLocally(Core& core, Task<CloudScriptResult> request, Task<> (*edit)(User&, std::string),
                                    std::string text) {
  CloudScriptResult result = co_await request;
  // Both conditions are read after the answer has come, so it is the tutorial's state at that
  // moment that counts. A refused change leaves the local profile alone.
  if (result.Succeeded() && core.TutorialManager()->OfflineFTUEMode()) co_await edit(*core.User(), text);
  co_return result;
}

// Shared by both simulated ways to unlock a chest, which differ only in how they look it up. A
// missing chest gives a result with BAD_REQUEST and not an empty optional, so the caller has a
// code to read.
Task<UnlockAnswer> OpenLocally(User& user, std::shared_ptr<Chest> chest) {
  if (!chest) {
    Logger::LogError("Couldn't get chest from user state");
    co_return ChestUnlockResult(ResponseCode::BAD_REQUEST);
  }
  auto edit = user.ExecuteUserAction<ChestUnlockResult>(
      [=](PersistentData& data) { return PersistentDataTools::OpenTimedChest(data, chest); });
  co_return co_await edit;
}

}  // namespace

// ---- The backend ----

Task<MatchStartStatResult> BackendClientDispatcher::MatchStart(const MatchStats& stats, Transaction transaction) {
  return m_core.BackendClient()->MatchStart(stats, transaction);
}

Task<MatchEndStatResult> BackendClientDispatcher::MatchEnd(const MatchStats& stats, Transaction transaction) {
  return m_core.BackendClient()->MatchEnd(stats, transaction);
}

void BackendClientDispatcher::UploadMatchReplay(std::string_view recording, std::string matchId,
                                                Transaction transaction) {
  m_core.BackendClient()->UploadMatchReplay(recording, matchId, transaction);
}

Task<UnlockAnswer> BackendClientDispatcher::UnlockTimedChest(std::int32_t chestIndex, Value unlockPay,
                                                             Transaction transaction) {
  return m_core.BackendClient()->UnlockTimedChest(chestIndex, unlockPay, transaction);
}

Task<UnlockAnswer> BackendClientDispatcher::UnlockTimedChest(std::string chestId, Value unlockPay,
                                                             Transaction transaction) {
  return m_core.BackendClient()->UnlockTimedChest(chestId, unlockPay, transaction);
}

Task<std::optional<ItemCollectionResult>> BackendClientDispatcher::ClaimItem(std::string claimId, std::string itemId,
                                                                             Transaction transaction) {
  // The client's own ClaimItem takes free parameters instead of an item, hence the call to
  // ClaimItemId.
  return m_core.BackendClient()->ClaimItemId(claimId, itemId, transaction);
}

Task<UpgradeCardResult> BackendClientDispatcher::UpgradeCard(std::string cardId, Transaction transaction) {
  return m_core.BackendClient()->UpgradeCard(cardId, transaction);
}

void BackendClientDispatcher::SetCardDeck(std::string cardId, std::int32_t deckSlot, std::int32_t cardSlot) {
  m_core.BackendClient()->SetCardDeck(cardId, deckSlot, cardSlot);
}

void BackendClientDispatcher::SetCurrentDeck(std::int32_t index) { m_core.BackendClient()->SetCurrentDeck(index); }

Task<UserProfileState> BackendClientDispatcher::RequestPlayerProfile(Transaction transaction) {
  return m_core.BackendClient()->RequestPlayerProfile(transaction);
}

Task<CloudScriptResult> BackendClientDispatcher::SetAlias(std::string desiredAlias, std::string language, Transaction) {
  // The request runs under a new transaction named SetAlias, so settings in the caller's
  // transaction do not reach it.
  auto request = m_core.BackendClient()->SetAlias(desiredAlias, language, Transaction("SetAlias"));
  return AlsoLocally(m_core, request, EditAlias, desiredAlias);
}

Task<CloudScriptResult> BackendClientDispatcher::SetAvatar(std::string desiredAvatar, Transaction transaction) {
  return AlsoLocally(m_core, m_core.BackendClient()->SetAvatar(desiredAvatar, transaction), EditAvatar, desiredAvatar);
}

// ---- The simulator ----

Task<MatchStartStatResult> BackendSimulator::MatchStart(const MatchStats&, Transaction) {
  // Succeeds at once and leaves the profile unchanged; the simulated match takes effect only in
  // MatchEnd.
  co_return MatchStartStatResult{.success = true};
}

// Ignores the given stats and works from the core's current match, which must therefore still
// exist with its setup. As this is a coroutine, its exceptions reach the caller when he awaits the
// task.
Task<MatchEndStatResult> BackendSimulator::MatchEnd(const MatchStats&, Transaction) {
  const MatchController* match = m_core.MatchController();
  if (!match || !match->Setup()) throw std::runtime_error("There is no match to end");
  LastMatchInfoData lastMatch;
  lastMatch.matchId = match->MatchID();
  lastMatch.matchType = match->Setup()->id;
  // Fixed numbers: the finish lies 100 after the start, however long the match took.
  lastMatch.startedAt = 100;
  lastMatch.finishedAt = 200;

  User& user = *m_core.User();
  // The match type and the player's current stadium together decide the chest, so a stadium must
  // be set.
  auto chests = m_core.GameData()->chestRewards.GetRewards(lastMatch.matchType, user.CurrentStadium()->id);
  // This check must stay ahead of the action, which takes the front of the list. Several chests
  // are only logged as an error, and the first is used.
  if (chests.empty()) throw std::runtime_error("No chest is the reward of a match of the type " + lastMatch.matchType);
  if (chests.size() > 1) Logger::LogError("Error a simulated match should only have one reward option");

  // The chest, the last match and the result are handled in one action, so the rewards reported
  // are those just added. The locals are captured by value because the action may run later. The
  // skill rating is reported as it stands; a simulated match does not change it.
  auto edit = user.ExecuteUserAction<MatchEndStatResult>([=](PersistentData& data) {
    PersistentDataTools::AddChest(data, chests.front());
    data.userProfile.lastMatchInfo = lastMatch;
    MatchEndStatResult result = {.success = true, .skillRating = data.userProfile.skillRating};
    result.rewards.AddItem({"chest", chests.front(), 1});
    return result;
  });
  co_return co_await edit;
}

// The recording is dropped, and nothing is sent.
void BackendSimulator::UploadMatchReplay(std::string_view, std::string, Transaction) {}

// The payment is ignored, so buying a chest open and opening it after its time take the same path
// here.
Task<UnlockAnswer> BackendSimulator::UnlockTimedChest(std::int32_t chestIndex, Value, Transaction) {
  return OpenLocally(*m_core.User(), m_core.User()->ChestCollection().GetTimedChestByIndex(chestIndex));
}

Task<UnlockAnswer> BackendSimulator::UnlockTimedChest(std::string chestId, Value, Transaction) {
  return OpenLocally(*m_core.User(), m_core.User()->ChestCollection().GetTimedChestById(chestId));
}

// The item id is used as the id of a chest, and the claim id is ignored. The result is present but
// lists no items, so the chest shows up only in the profile.
Task<std::optional<ItemCollectionResult>> BackendSimulator::ClaimItem(std::string, std::string itemId, Transaction) {
  return m_core.User()->ExecuteUserAction<std::optional<ItemCollectionResult>>([=](PersistentData& data) {
    PersistentDataTools::AddChest(data, itemId);
    return ItemCollectionResult();
  });
}

Task<UpgradeCardResult> BackendSimulator::UpgradeCard(std::string cardId, Transaction) {
  return m_core.User()->ExecuteUserAction<UpgradeCardResult>(
      [=](PersistentData& data) { return PersistentDataTools::UpgradeCard(data, cardId); });
}

void BackendSimulator::SetCardDeck(std::string cardId, std::int32_t deckSlot, std::int32_t cardSlot) {
  // The method returns nothing to wait for, so the action is detached. The card id is captured by
  // value since it may be needed after this call has ended.
  base::Detach(m_core.User()->ExecuteUserAction(
      [=](PersistentData& data) { PersistentDataTools::SetCardDeck(data, cardId, deckSlot, cardSlot); }));
}

void BackendSimulator::SetCurrentDeck(std::int32_t index) {
  base::Detach(m_core.User()->ExecuteUserAction(
      [=](PersistentData& data) { PersistentDataTools::SetCurrentDeck(data, index); }));
}

// Shares ownership of the current document, so it outlives the pointer read here. Without a
// document the state is an empty one.
Task<UserProfileState> BackendSimulator::RequestPlayerProfile(Transaction) {
  PersistentData* document = m_core.User()->CurrentPersistentData();
  co_return document ? UserProfileState(document->shared_from_this()) : UserProfileState();
}

Task<CloudScriptResult> BackendSimulator::SetAlias(std::string desiredAlias, std::string language,
                                                   Transaction transaction) {
  // The edit is awaited before the request goes out, so the new alias is in the local profile
  // without waiting for the link. The answer returned is the backend's, and the edit stays
  // whatever it says.
  co_await EditAlias(*m_core.User(), desiredAlias);
  co_return co_await m_core.BackendClient()->SetAlias(desiredAlias, language, transaction);
}

Task<CloudScriptResult> BackendSimulator::SetAvatar(std::string desiredAvatar, Transaction transaction) {
  // Keeps the order of SetAlias: the local edit first, then the backend's answer for the caller.
  co_await EditAvatar(*m_core.User(), desiredAvatar);
  co_return co_await m_core.BackendClient()->SetAvatar(desiredAvatar, transaction);
}

}  // namespace Kalvon::SDK
