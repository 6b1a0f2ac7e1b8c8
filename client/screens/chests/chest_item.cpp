/*
 * Keeps one chest's labels, picture and state in step with its unlock process, and reports taps
 * and opening through events. Initialize builds the controller, then OnFrame feeds it the same
 * chest again and again, so that the passing of time alone moves the state from Unlocking to
 * Unlocked. The label methods read that state and therefore run after the controller's update.
 * Open sets the final state, stores the rewards and raises the events that others listen to.
 */
#include "client/screens/chests/chest_item.h"

#include "client/screens/cards/card_utils.h"
#include "client/screens/chests/chest_info_popup.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/response_popup.h"
#include "platform/base/failure.h"
#include "platform/base/json_tools.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/gamedata/unlock_process.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {

void ChestUIController::UpdateChest(UnlockablePtr unlockable) {
  m_unlockable = std::move(unlockable);
  // The chest is replaced even now, but Openning stays, whatever the process reports.
  if (m_state == EState::Openning) return;
  if (!m_unlockable || !m_unlockable->Unlocking()) {
    m_state = EState::Locked;
  } else {
    // Unlocking() alone doesn't mean that time is left: with 5 remaining the state is Unlocking,
    // with 0 it is Unlocked.
    m_state = m_unlockable->RemainingTime() > 0 ? EState::Unlocking : EState::Unlocked;
  }
}

engine::Asset<Sprite> ChestUIController::GetSprite(const std::string& itemId) const {
  return CardsUtils::GetSprite(itemId);
}

engine::Asset<Sprite> ZarnChestUIController::GetSprite(const std::string& itemId) const {
  static constexpr char kDefaultItemId[] = "default";
  const bool isReady = State() == EState::Unlocked || State() == EState::Openning;
  // In the Unlocked state "gold" becomes "chest_gold_unlocked", in the Locked state "chest_gold".
  const std::string id = "chest_" + itemId + (isReady ? "_unlocked" : "");
  if (engine::Asset<Sprite> sprite = ChestUIController::GetSprite(id)) return sprite;
  Logger::LogError("Chest ItemId not found: {}. Using default item id instead", id);
  // The second call builds its id from "default" with the same suffix. If that is missing too,
  // null ends the recursion.
  return itemId == kDefaultItemId ? nullptr : GetSprite(kDefaultItemId);
}

// ---- The item

DEFINE_FIELDS(ChestUIItem, Component, m_button, m_indexLabel, m_nameLabel, m_timeLabel, m_speedUpLabel, m_resultLabel,
              m_mainImage, m_backgroundImage, m_showInstanceId, m_showIndex, m_inmediateDestroyWhenOpened,
              m_unlockInProgressText, m_waitingToBeOpenedText, m_timeOpenText, m_timeLockText, m_speedUpText);

void ChestUIItem::Initialize(UnlockablePtr unlockable) {
  CleanTexts();
  try {
    const bool isKnown = SDK::LoadedGameData().chestGameData.GetById(unlockable->Type());  // no placeholder is
    // The result is not used. A failure while reading the content is logged here, and the item is
    // still set up.
    if (isKnown) unlockable->GetChestContent();
  } catch (const std::exception& failure) {
    Logger::LogException(std::current_exception(), "{}", failure.what());
  }
  OnTap(m_button, *this, [this] { OnChestTapped(); });
  // Comes before the update, which dereferences m_controller. The method is virtual, so a derived
  // item can supply another controller.
  BuildChestController(unlockable);
  UpdateExistingChest(unlockable);
}

void ChestUIItem::CleanTexts() {
  for (const Ref<Text>& label : {m_nameLabel, m_timeLabel, m_speedUpLabel, m_resultLabel}) SetText(label, "");
}

void ChestUIItem::BuildChestController(UnlockablePtr unlockable) {
  m_controller = std::make_unique<ChestUIController>(std::move(unlockable));
}

void ChestUIItem::OnFrame() {
  // There is no controller before Initialize. The parameter is taken by value, so the controller
  // gets a copy and can safely move it over its own member.
  if (m_controller) UpdateExistingChest(Unlockable());
}

void ChestUIItem::UpdateExistingChest(UnlockablePtr unlockable) {
  // First, because the time, result and price below depend on the new state.
  m_controller->UpdateChest(std::move(unlockable));
  if (m_mainImage) {
    m_mainImage->sprite = m_receivedSpriteId ? CardsUtils::GetSprite(*m_receivedSpriteId)
                                             : CardsUtils::GetChestSprite(Unlockable()->Type());
  }
  UpdateName();
  UpdateRemainingTime();
  UpdateResult();
  UpdateSpeedUpCost();
}

void ChestUIItem::UpdateName() {
  const SDK::IUnlockable& chest = *Unlockable();
  // The instance id wins over a forced name, and a forced name over the chest's own.
  SetText(m_nameLabel, m_showInstanceId ? chest.InstanceId() : m_receivedName.value_or(chest.Name()));
  if (m_showIndex) SetText(m_indexLabel, std::to_string(chest.ProcessIndex()));
}

void ChestUIItem::UpdateRemainingTime() {
  switch (GetCurrentState()) {
    case EState::Locked:
      return SetText(m_timeLabel, m_timeLockText);
    case EState::Unlocking:
      return SetText(m_timeLabel, Unlockable()->RemainingTimeAsString());
    case EState::Unlocked:
      return SetText(m_timeLabel, m_timeOpenText);
    case EState::Openning:
      return SetText(m_timeLabel, "");
  }
}

void ChestUIItem::UpdateResult() {
  const EState state = GetCurrentState();
  SetText(m_resultLabel, state == EState::Openning   ? m_unlockInProgressText
                         : state == EState::Unlocked ? m_waitingToBeOpenedText
                                                     : "");
}

void ChestUIItem::UpdateSpeedUpCost() {
  const SDK::IUnlockable& chest = *Unlockable();
  // Also guards the dereference of InstantUnlockCost below.
  if (!chest.CanSpeedUpUnlockProcess() || GetCurrentState() != EState::Unlocking) return SetText(m_speedUpLabel, "");
  // With the default text, a cost of 12 and a currency "X" this reads "Open now 12 X".
  SetText(m_speedUpLabel,
          fmt::format("{}{} {}", m_speedUpText, chest.RemainingUnlockCost(), chest.InstantUnlockCost()->currency));
}

// Compares the state of the last update with the live process. If unlocking has begun since then,
// the state is still Locked but Unlocking() is true, and both this and IsUnLock are false.
bool ChestUIItem::IsLock() const { return GetCurrentState() == EState::Locked && !Unlockable()->Unlocking(); }
// Unlocking() remains true once the countdown has ended; UpdateChest reaches Unlocked only that
// way.
bool ChestUIItem::IsUnLock() const { return GetCurrentState() == EState::Unlocked && Unlockable()->Unlocking(); }

engine::Asset<Sprite> ChestUIItem::UnlockedChestIcon() const { return m_controller->GetSprite(Unlockable()->Type()); }

void ChestUIItem::EnableStateElements(EState state, const std::vector<Ref<Object>>& objects) const {
  const bool active = GetCurrentState() == state;
  for (const Ref<Object>& object : objects) {
    Logger::Log("active: {} m_controller.State : {}", base::TextOf(active), base::NameOf(GetCurrentState()));
    SetShown(object, active);
  }
}

// ---- Taps

void ChestUIItem::OnChestTapped() {
  Logger::Log("Chest tapped");
  ChestTappedEvent.Raise(*this);
}

bool ChestUIItem::CanDisplayInfoPopUp() const { return m_controller && Unlockable()->GetChestContent(); }

void ChestUIItem::ShowInfoPopup(bool anotherChestUnlockInProgress) {
  if (!CanDisplayInfoPopUp()) return;
  // Kept even if there is no popup to show, but left unchanged for a chest without content.
  m_anotherChestUnlockInProgress = anotherChestUnlockInProgress;
  if (ChestInfoPopup* popup = ChestInfoPopup::Instance()) popup->Show(*this, anotherChestUnlockInProgress);
}

void ChestUIItem::ShowMessagePopup(std::string_view message) { TellPlayer(message); }

void ChestUIItem::Open(SDK::ItemCollection rewards) {
  Logger::Log("Openning chest");
  // A second call only refreshes the label: the first rewards stay and no event is raised again.
  if (GetCurrentState() == EState::Openning) return UpdateResult();
  // Set before the event, so listeners see Openning and a nested Open returns early.
  m_controller->SetState(EState::Openning);
  m_rewards = std::move(rewards);
  OnOpenedEvent.Raise(*this, m_rewards);
  // Otherwise the item stays, and the finishing event waits until FinishedOpening is called from
  // outside.
  if (!m_inmediateDestroyWhenOpened) return;
  // Raised before Destroy, while listeners can still use the item.
  FinishedOpening();
  Destroy(GetObject());
}

void ChestUIItem::FinishedOpening() {
  Logger::Log("Finished opening chest");
  OnFinishedOpeningEvent.Raise(*this, m_rewards);
}

DEFINE_FIELDS(ChestEmptyUIItem, Component, m_mainImage, m_nameLabel);

DEFINE_FIELDS(ChestController, Component);

}  // namespace Kalvon::ZarnVorda
