#pragma once
// Keeps a daily deal under a lock until the player has the level that its item names as "UnlockThreshold".

#include "client/screens/common/feature_lock.h"
#include "client/screens/store/store_cell.h"
#include "client/ui/controls/tooltip.h"

namespace Kalvon::ZarnVorda {

class GameDailyDealSlot : public Component {
  DECLARE_FIELDS();

 public:
  using State = ZarnUnlockThresholds::State;

  std::string UnlockKey() const;  // empty: it is never locked
  State GetSlotUnlockState() const;
  int GetRequiredLevel() const { return ZarnUnlockThresholds::GetUnlockThresholdLevel(UnlockKey()); }
  bool IsLocked() const { return m_currentUnlockState == State::Lock; }

 private:
  void OnStart() override;
  void UpdateTooltip();
  void UpdateUnlockValue(bool animate);

  Ref<ZarnItemShopUI> m_shopItem;
  Ref<Object> m_blockOverlay;
  Ref<CanvasGroup> m_overlayCanvasGroup;
  Ref<ZarnTooltip> m_lockedTooltip;
  Ref<Text> m_lockedLabel;
  float m_fadeOutTime = 0.8f, m_delay = 1;
  engine::Ease m_fadeOutEase = engine::Ease::OutExpo;

  State m_currentUnlockState = State::Unlock;
  bool m_queueUpdateUnlockValue = false;  // the lock falls when the player is there to see it
};

}  // namespace Kalvon::ZarnVorda
