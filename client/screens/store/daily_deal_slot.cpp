/*
 * Covers a deal with a lock overlay and takes it away when the player reaches the level needed.
 * OnStart sets the overlay at once, then listens for the end of the level-up animation and for the
 * store tab. An unlock that comes while the tab is closed is queued until the tab changes, so that
 * its fade can be seen.
 */
#include "client/screens/store/daily_deal_slot.h"

#include "client/app/menu/navigation_bar.h"
#include "client/app/menu/ui_manager.h"
#include "client/screens/progress/level_up_window.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/json_tools.h"
#include "platform/engine/services/localization.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(GameDailyDealSlot, Component, m_shopItem, m_blockOverlay, m_overlayCanvasGroup, m_lockedTooltip,
              m_lockedLabel, m_fadeOutTime, m_delay, m_fadeOutEase);

std::string GameDailyDealSlot::UnlockKey() const {
  const SDK::CoreStoreItem* item = m_shopItem ? m_shopItem->CoreStoreItem() : nullptr;
  return item ? TextOf(item->CustomData()["UnlockThreshold"]) : "";
}

GameDailyDealSlot::State GameDailyDealSlot::GetSlotUnlockState() const {
  // Without an item the state is Disable, which IsLocked does not count as locked.
  return m_shopItem ? ZarnUnlockThresholds::GetUnlockThresholdState(UnlockKey()) : State::Disable;
}

void GameDailyDealSlot::OnStart() {
  m_blockOverlay->SetActive(false);
  // The key is read here to decide on all the listeners, so the item must be known by now. With no
  // key the overlay stays off and nothing is subscribed.
  if (UnlockKey().empty()) return;
  UpdateTooltip();
  UpdateUnlockValue(false);

  const Ref storeTab = &Ref(UIManager::Instance())->NavigationBar()->StoreTab();
  engine::Localization::Changed().Add(*this, [this] { UpdateTooltip(); });
  ZarnLevelUpNotificationWindow::OnAnimationComplete.Add(*this, [this, storeTab] {
    m_queueUpdateUnlockValue = !storeTab->IsOn();
    if (storeTab->IsOn()) UpdateUnlockValue(true);
  });
  storeTab->AddListener(*this, [this] {
    // The exchange clears the request, so later changes of the tab do not check again.
    if (std::exchange(m_queueUpdateUnlockValue, false)) UpdateUnlockValue(true);
  });
}

void GameDailyDealSlot::UpdateTooltip() {
  const std::string message = ZarnLoc::GetDailyDealLockedMessage(GetRequiredLevel());
  if (m_lockedTooltip) m_lockedTooltip->SetDescription(message);
  SetText(m_lockedLabel, message);
}

void GameDailyDealSlot::UpdateUnlockValue(bool animate) {
  // The old state is kept for comparison. Lock to Unlock with animate set starts the fade; Lock to
  // Lock, or any call without animate, just sets the overlay to match.
  const State before = std::exchange(m_currentUnlockState, GetSlotUnlockState());
  const bool opens = animate && m_currentUnlockState == State::Unlock && before != State::Unlock;
  if (!opens || !m_overlayCanvasGroup) return m_blockOverlay->SetActive(IsLocked());
  // By default it waits 1 second and fades for 0.8. The overlay is switched off only at the end,
  // or the fade would not be seen.
  engine::FadeTo(*m_overlayCanvasGroup, 0, m_fadeOutTime)
      .Delay(m_delay)
      .SetEase(m_fadeOutEase)
      .OnEnd([overlay = m_blockOverlay] { SetShown(overlay, false); });
}

}  // namespace Kalvon::ZarnVorda
