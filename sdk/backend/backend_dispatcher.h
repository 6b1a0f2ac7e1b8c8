/*
 * Puts two classes behind one abstract interface, so that code in play makes the same calls
 * whether the backend or this device answers. Answers arrive as tasks to be awaited, but three
 * calls return void and tell their caller nothing of the outcome. Most calls carry a Transaction,
 * by whose account and id the transports check and mark a request. Both classes declare no data
 * but a reference to the core, so neither may be used after the core is gone. Since the calls are
 * pure virtual, a new one must be overridden in both classes before either can be created.
 */
#pragma once
// The requests that change the player during play. The core holds one dispatcher: the backend's, or while the first
// tutorial is played the simulator, which answers on this device by editing the profile.

#include <optional>

#include "platform/base/task.h"
#include "sdk/backend/request_types.h"

namespace Kalvon::SDK {

using base::Task;

// Names are enough here, because a function declaration may return a Task of an incomplete type.
// Code that awaits one of these results needs the full definition.
class Core;
struct ChestUnlockResult;
struct ItemCollectionResult;
struct MatchEndStatResult;
struct MatchStartStatResult;
struct MatchStats;
struct UpgradeCardResult;
struct UserProfileState;

// Decks and slots count from 0. A result that is none: no answer has come.
class IBackendDispatcher {
 public:
  virtual ~IBackendDispatcher() = default;

  // stats comes by reference. An override written as a coroutine holds only that reference in its
  // frame, so stats must stay alive until the task ends, or the override must copy what it needs
  // before it first suspends.
  virtual Task<MatchStartStatResult> MatchStart(const MatchStats& stats, Transaction transaction) = 0;
  virtual Task<MatchEndStatResult> MatchEnd(const MatchStats& stats, Transaction transaction) = 0;
  // No task comes back, so the caller can neither wait for the upload nor learn that it failed.
  // recording is a view of the caller's memory: work that goes on after the return needs its own
  // copy.
  virtual void UploadMatchReplay(std::string_view recording, std::string matchId, Transaction transaction) = 0;

  // unlockPay is none unless the chest is bought open.
  virtual Task<std::optional<ChestUnlockResult>> UnlockTimedChest(std::int32_t chestIndex, Value unlockPay,
                                                                  Transaction transaction) = 0;
  // The type of the first argument picks the overload: a number for the chest's index, a string
  // for its id.
  virtual Task<std::optional<ChestUnlockResult>> UnlockTimedChest(std::string chestId, Value unlockPay,
                                                                  Transaction transaction) = 0;
  virtual Task<std::optional<ItemCollectionResult>> ClaimItem(std::string claimId, std::string itemId,
                                                              Transaction transaction) = 0;

  virtual Task<UpgradeCardResult> UpgradeCard(std::string cardId, Transaction transaction) = 0;
  // Without a transaction or a task, the caller can neither name the account that the change is
  // meant for nor see how it went. The arguments 0 and 0 mean the first slot of the first deck.
  virtual void SetCardDeck(std::string cardId, std::int32_t deckSlot, std::int32_t cardSlot) = 0;
  virtual void SetCurrentDeck(std::int32_t index) = 0;

  virtual Task<UserProfileState> RequestPlayerProfile(Transaction transaction) = 0;
  virtual Task<CloudScriptResult> SetAlias(std::string desiredAlias, std::string language, Transaction transaction) = 0;
  virtual Task<CloudScriptResult> SetAvatar(std::string desiredAvatar, Transaction transaction) = 0;
};

// Passes everything on to the core's backend client.
class BackendClientDispatcher final : public IBackendDispatcher {
 public:
  // Stores the reference without using it, so the core may create this object while it is still
  // being constructed itself.
  explicit BackendClientDispatcher(Core& core) : m_core(core) {}

  Task<MatchStartStatResult> MatchStart(const MatchStats& stats, Transaction transaction) override;
  Task<MatchEndStatResult> MatchEnd(const MatchStats& stats, Transaction transaction) override;
  void UploadMatchReplay(std::string_view recording, std::string matchId, Transaction transaction) override;
  Task<std::optional<ChestUnlockResult>> UnlockTimedChest(std::int32_t chestIndex, Value unlockPay,
                                                          Transaction transaction) override;
  Task<std::optional<ChestUnlockResult>> UnlockTimedChest(std::string chestId, Value unlockPay,
                                                          Transaction transaction) override;
  Task<std::optional<ItemCollectionResult>> ClaimItem(std::string claimId, std::string itemId,
                                                      Transaction transaction) override;
  Task<UpgradeCardResult> UpgradeCard(std::string cardId, Transaction transaction) override;
  void SetCardDeck(std::string cardId, std::int32_t deckSlot, std::int32_t cardSlot) override;
  void SetCurrentDeck(std::int32_t index) override;
  Task<UserProfileState> RequestPlayerProfile(Transaction transaction) override;
  Task<CloudScriptResult> SetAlias(std::string desiredAlias, std::string language, Transaction transaction) override;
  Task<CloudScriptResult> SetAvatar(std::string desiredAvatar, Transaction transaction) override;

 private:
  Core& m_core;
};

// Only alias and avatar also reach the backend; all else is forgotten with the next profile that it sends.
class BackendSimulator final : public IBackendDispatcher, public base::Lifetime {
 public:
  explicit BackendSimulator(Core& core) : m_core(core) {}

  Task<MatchStartStatResult> MatchStart(const MatchStats& stats, Transaction transaction) override;
  Task<MatchEndStatResult> MatchEnd(const MatchStats& stats, Transaction transaction) override;
  void UploadMatchReplay(std::string_view recording, std::string matchId, Transaction transaction) override;
  Task<std::optional<ChestUnlockResult>> UnlockTimedChest(std::int32_t chestIndex, Value unlockPay,
                                                          Transaction transaction) override;
  Task<std::optional<ChestUnlockResult>> UnlockTimedChest(std::string chestId, Value unlockPay,
                                                          Transaction transaction) override;
  Task<std::optional<ItemCollectionResult>> ClaimItem(std::string claimId, std::string itemId,
                                                      Transaction transaction) override;
  Task<UpgradeCardResult> UpgradeCard(std::string cardId, Transaction transaction) override;
  void SetCardDeck(std::string cardId, std::int32_t deckSlot, std::int32_t cardSlot) override;
  void SetCurrentDeck(std::int32_t index) override;
  Task<UserProfileState> RequestPlayerProfile(Transaction transaction) override;
  Task<CloudScriptResult> SetAlias(std::string desiredAlias, std::string language, Transaction transaction) override;
  Task<CloudScriptResult> SetAvatar(std::string desiredAvatar, Transaction transaction) override;

 private:
  Core& m_core;
};

}  // namespace Kalvon::SDK
