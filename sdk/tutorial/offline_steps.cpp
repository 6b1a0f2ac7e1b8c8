/*
 * Edits the local profile for the offline section of the first run. BuildTutorialTip reads a row's
 * kind, picks the matching undo function and wraps it in a tip. As a step such a tip merely
 * completes; its Revert sends the undo through VerboseModification to ExecuteUserAction.
 * GainSkillRating and ClaimItemStep also do something when they are executed, and can be reverted
 * in the same way. OfflineFTUE stands at both ends of the section and switches the manager's mode.
 */
#include "sdk/tutorial/offline_steps.h"

#include "platform/base/main_queue.h"
#include "sdk/backend/backend_dispatcher.h"
#include "sdk/core/core.h"
#include "sdk/user/persistent_data_tools.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

using ProfileEdit = std::function<void(PersistentData&)>;

// The lambda owns the edit, because the action is applied with a later profile update, when this
// function has already returned.
base::Task<> VerboseModification(Core& core, ProfileEdit edit) {
  return core.User()->ExecuteUserAction([edit = std::move(edit)](PersistentData& data) {
    Logger::Log("Offline FTUE: Before modification: {}", data.GenerateProfileString());
    edit(data);
    Logger::Log("Offline FTUE: After modification: {}", data.GenerateProfileString());
  });
}

// Names something that the player does himself at this point of the script: passing it changes nothing.
class TutorialTip : public TutorialStep, public ITutorialTip {
 public:
  explicit TutorialTip(ProfileEdit undo) : m_undo(std::move(undo)) {}
  // A copy of m_undo is passed on, so the pending edit does not refer to the tip.
  base::Task<> Revert() override { return VerboseModification(GetCore(), m_undo); }

 private:
  void Execute() override { Complete(); }

  ProfileEdit m_undo;
};

// The arguments are read while the step is being built and captured by value, since the StepRow is
// a temporary of BuildStep. The chest is removed by index; its name serves the log alone. With
// argument 2 absent the index is 0.
ProfileEdit UndoAddTimedChest(const StepRow& row) {
  return [chest = row.GetStringArg(1), index = row.Integer(2)](PersistentData& data) {
    Logger::Log("OfflineFTUE: Reverting AddTimedChest chestname {} index {}", chest, index);
    PersistentDataTools::RemoveChest(data, index);
  };
}

ProfileEdit UndoOpenChest(const StepRow& row) {
  return [chest = row.GetStringArg(1), index = row.Integer(2)](PersistentData& data) {
    Logger::Log("OfflineFTUE: Reverting OpenChest chestname {} index {}", chest, index);
    PersistentDataTools::RevertOpenTimedChest(data, chest, index);
  };
}

// Argument 2 is the card that the player puts there. The player's decks do not follow the document by themselves.
ProfileEdit UndoSetCardInDeckSlot(const StepRow& row) {
  // Two places are put back: the profile and the live deck, if there is one. With the arguments
  // "A", "B", 0, 3, slot 3 of deck 0 holds "A" again in both.
  return [initialCard = row.GetStringArg(1), deckIndex = row.Integer(3), slot = row.Integer(4)](PersistentData& data) {
    Logger::Log("OfflineFTUE: Reverting setcardindeck");
    PersistentDataTools::SetCardDeck(data, initialCard, deckIndex, slot);
    if (Deck* deck = User::GetInstance()->GetDeck(deckIndex)) deck->SetCard(slot, initialCard);
  };
}

// The level is used for the log message; the revert itself is given just the card.
ProfileEdit UndoUpgradeCard(const StepRow& row) {
  return [card = row.GetStringArg(1), level = row.Integer(2)](PersistentData& data) {
    Logger::Log("OfflineFTUE: Reverting UpgradeCard card {} level {}", card, level);
    PersistentDataTools::RevertUpgradeCard(data, card);
  };
}

// The one tip that also does what it names.
class GainSkillRating : public TutorialTip {
 public:
  // The lambda captures the parameter and not m_amount, because the base class is constructed
  // before that member has its value.
  explicit GainSkillRating(std::int32_t amount)
      : TutorialTip([amount](PersistentData& data) {
          Logger::Log("Offline FTUE: reverting skill rating");
          PersistentDataTools::AddSKillRating(data, amount, true);
        }),
        m_amount(amount) {}

 private:
  // Returns at once. The step stays open until Apply has seen the profile change through, so the
  // script does not run ahead of it.
  void Execute() override { base::Detach(Apply()); }

  base::Task<> Apply() {
    Logger::Log("Offline FTUE: applying skill rating change");
    ProfileEdit gain = [amount = m_amount](PersistentData& data) { PersistentDataTools::AddSKillRating(data, amount); };
    co_await VerboseModification(GetCore(), gain);
    Complete();
  }

  std::int32_t m_amount;
};

}  // namespace

// The kind is compared exactly, upper and lower case included, unlike the command words. It takes
// argument 0, which is why the undo functions count theirs from 1. A null result makes
// Tutorial::AddStep drop the row.
std::unique_ptr<TutorialStep> BuildTutorialTip(const StepRow& row) {
  const std::string kind = row.Text(0);
  if (kind == "addTimedChest") return std::make_unique<TutorialTip>(UndoAddTimedChest(row));
  if (kind == "openChest") return std::make_unique<TutorialTip>(UndoOpenChest(row));
  if (kind == "setCardInDeckSlot") return std::make_unique<TutorialTip>(UndoSetCardInDeckSlot(row));
  if (kind == "upgradeCard") return std::make_unique<TutorialTip>(UndoUpgradeCard(row));
  if (kind == "skillRatingChange") return std::make_unique<GainSkillRating>(row.Integer(1));
  Logger::LogError("Error couldn't parse OfflienTip: {}", base::TextOf(row.GetArgs(0)));
  return nullptr;
}

// Ending the section needs no tutorial, while beginning it is passed over when none is current.
// The step completes in the same call either way.
void OfflineFTUE::Execute() {
  Logger::Log("Setting offline FTUE");
  if (!m_offline) {
    Manager().SetOfflineFTUEOff();
  } else if (const Tutorial* tutorial = Manager().CurrentTutorial()) {
    Manager().CheckForOfflineFTUE(tutorial->Id());
  }
  Complete();
}

base::Task<> ClaimItemStep::Claim() {
  // The dispatcher is fetched anew for each attempt, as the old pointer may not outlast the waits.
  // Without one the loop ends and the step stays open.
  while (IBackendDispatcher* backend = GetCore().Dispatcher()) {
    auto result = co_await backend->ClaimItem(m_claimId, m_itemId, Transaction("TutorialClaimItem"));
    if (result && result->code == ResponseCode::SUCCESS) {
      Complete();
      co_return;
    }
    Logger::LogError("Failed to claim item {}. Will retry!", m_claimId);
    co_await base::MainQueue::Delay(1000);
  }
}

base::Task<> ClaimItemStep::Revert() {
  return VerboseModification(GetCore(), [claimId = m_claimId, itemId = m_itemId](PersistentData& data) {
    Logger::Log("OfflineFTUE: Reverting ClaimItemStep card type {} itemId {}", claimId, itemId);
    for (const std::shared_ptr<Chest>& chest : data.chestCollectionUserData.timedChests) {
      // The item id finds the chest, but its own Index() removes it, which need not be its
      // position in timedChests. Returning here matters: the loop must not go on over a collection
      // that has just been changed.
      if (chest->ItemId() == itemId) return PersistentDataTools::RemoveChest(data, chest->Index());
    }
    Logger::LogError("Could not revert ClaimItemStep, could not find chest ID={}", itemId);
  });
}

}  // namespace Kalvon::SDK
