/*
 * Shows the player's chests in a row of slots and reports their state to the tutorial.
 * AddChestToContainer fills a slot, with an entrance if the chest is new after a match, and
 * UnregisterChestItem empties it again. m_slotStateArray remembers which slots were filled, and
 * m_availableChests gives HasChest the item that GetChestState then follows.
 */
#include "client/screens/chests/chest_slots.h"

#include "client/app/menu/info_holder.h"
#include "client/screens/chests/slot_chest.h"
#include "client/ui/sound/sound_manager.h"
#include "game/tutorial/handler_lookup.h"
#include "sdk/core/core.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnChestSlotUI, Component, m_chestContent, m_defaultContent, m_defaultContentFadeDuration);

void ZarnChestSlotUI::SetChestContent(ChestUIItem* item) {
  // Lets go of the previous item first, so that its opening cannot empty the view of the new one.
  m_opened.End();
  if (item) m_opened = item->OnOpenedEvent.Add([this](auto&, auto&) { SetChestContent(nullptr); });
  KillTweens(*m_defaultContent);
  FadeTo(*m_defaultContent, item ? 0 : 1, m_defaultContentFadeDuration);
}

DEFINE_FIELDS(ZarnChestSlotsUI, ZarnBaseChestUI, m_fadeTime, m_arrowEnterTime, m_chestSlotMovementTime,
              m_chestMovementTime, m_delay, m_stingerDelay, m_chestEnterTimeFraction, m_ease, m_chestAppearStinger);

// Once for each core: a reset of the game makes a new one.
void ZarnChestSlotsUI::OnStart() {
  static std::weak_ptr<const void> initialized;
  SDK::Core* core = SDK::Core::Instance();
  if (!core || !initialized.expired()) return;
  // Held weakly: the token expires with its core, and the next OnStart then sets up notifications
  // again.
  initialized = core->Token();
  core->InitializeNotifications();
}

void ZarnChestSlotsUI::Initialize(ChestList getchests, UnlockRequest chestTapped) {
  // Comes before the base call, in case that adds chests at once: AddChestToContainer reads the
  // array with at(), which throws beyond its size.
  m_slotStateArray.resize(m_slots.size());
  ZarnBaseChestUI::Initialize(std::move(getchests), std::move(chestTapped));
  RegisterTutorialHandler<IOpenChest>(*this);
}

ZarnChestSlotUI& ZarnChestSlotsUI::SlotView(int index) const { return *Ref(m_slots[index]->Get<ZarnChestSlotUI>()); }

void ZarnChestSlotsUI::AddChestToContainer(UnlockablePtr chest, int index) {
  LogAdding(*chest, index);
  if (m_items[index]) return;
  auto& item = dynamic_cast<ZarnChestUIItem&>(Copy(*m_chestUIItem, SlotView(index).ChestContent()));
  item.SetSlotIndex(index);
  SlotView(index).SetChestContent(&item);

  const bool isBackFromMatch = ZarnInfoHolder::HasInstance() && ZarnInfoHolder::Instance()->WasInMatch;
  // Reads the slot's mark before the next line sets it. After a match, a slot already marked keeps
  // its chest still and an unmarked one plays the entrance.
  isBackFromMatch && !m_slotStateArray.at(index) ? PlayEntrance(item) : item.ResetArrow();
  m_slotStateArray.at(index) = true;

  m_availableChests[index] = item;
  item.AddTutorialComponents();
  Adopt(item, std::move(chest), index);
  // Clears the mark, so the next chest in this slot can have its entrance. The lambda holds only
  // the index, as the array is not part of the instance.
  item.OnOpenedEvent.Add(*this, [index](auto&, auto&) { m_slotStateArray.at(index) = false; });
}

void ZarnChestSlotsUI::UnregisterChestItem(ChestUIItem& item) {
  auto& leaving = dynamic_cast<ZarnChestUIItem&>(item);
  ZarnBaseChestUI::UnregisterChestItem(leaving);
  SlotView(leaving.SlotIndex()).SetChestContent(nullptr);
  leaving.RemoveTutorialComponents();
  // Comes last, since the steps above still use the item and its slot index.
  Destroy(leaving.GetObject());
}

void ZarnChestSlotsUI::PlayEntrance(ZarnChestUIItem& item) {
  // The moves into the slot start here. With a delay of 0.5, a fade of 0.3 and a fraction of 0.5
  // that is 1.0 + 0.6 = 1.6 seconds; the fraction must not be 0.
  const float landing = 2 * m_delay + m_fadeTime / m_chestEnterTimeFraction;
  engine::Sequence entrance(item);
  entrance.InsertCall(m_stingerDelay, [stinger = m_chestAppearStinger] { WWiseManager::Play(stinger); });
  entrance.Insert(m_delay, item.PlayArrowEnterAnimation(m_arrowEnterTime, m_ease));
  entrance.Insert(m_delay, item.FadeIn(m_fadeTime, m_ease));
  entrance.Insert(landing, item.PlayMovementAnimation(m_chestSlotMovementTime, m_ease));
  entrance.Insert(landing, item.PlayChestMovementAnimation(m_chestMovementTime, m_ease));
}

// ---- The tutorial

bool ZarnChestSlotsUI::HasChest(std::int32_t id) {
  // The id is the slot index under which the chest was added. A miss leaves the earlier selection
  // in place.
  const auto found = m_availableChests.find(id);
  if (found == m_availableChests.end()) return false;
  m_selectedChest = found->second;
  return true;
}

void ZarnChestSlotsUI::GetChestState() {
  using enum ChestStates;
  // These three states are left as they are; the item's own state would overwrite them.
  if (!m_selectedChest || m_currentState == ChestPopUpOpen || m_currentState == Opening ||
      m_currentState == ChestStates::Completed) {
    return;
  }
  // Indexed by the item's state, so the order must follow that enum: value 2 gives Unlocked. A
  // request under way takes precedence over it.
  constexpr std::array kOfItemState{Locked, Unlocking, Unlocked, Opening};
  m_currentState = RequestInprogress() ? WaitingChangeState
                                       : kOfItemState[static_cast<std::size_t>(m_selectedChest->GetCurrentState())];
}

}  // namespace Kalvon::ZarnVorda
