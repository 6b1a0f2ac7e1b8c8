/*
 * Shows a reward under a title that names it and its amount, and runs the caller's action once the
 * claim button is pressed. The flight of currency is separate: callers start it themselves through
 * SpawnCurrencyVFX.
 */
#include "client/screens/progress/claim_reward_popup.h"

#include "client/screens/store/store_items.h"
#include "client/ui/common/ui_items.h"
#include "client/ui/common/views.h"
#include "client/ui/effects/top_bar_flights.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/gamedata/items.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ClaimRewardPopup, MonoSingleton, m_root, m_item, m_claimButton, m_title, m_spawnVFX, m_locPopupTitle);

void ClaimRewardPopup::OnSingletonAwake() {
  OnTap(m_claimButton, *this, [this] { OnClaim(); });
}

void ClaimRewardPopup::Show(const SDK::Item& reward, std::function<void()> claimAction) {
  // Cards share the name "cards" whatever their id; other rewards are named by their own id.
  const std::string name = ZarnLoc::GetAmountName(reward.type == "card" ? "cards" : reward.id, reward.amount);
  m_title->text = ZarnLoc::Format(m_locPopupTitle, {name});
  // Replaces the action of the previous Show, even by an empty one.
  m_claimAction = std::move(claimAction);
  m_root->SetActive(true);
  m_item->Initialize(reward);
}

void ClaimRewardPopup::OnClaim() {
  // Hidden first, so that the action finds the popup closed.
  Hide();
  RunIfSet(m_claimAction);
}

void ClaimRewardPopup::SpawnCurrencyVFX(const SDK::Item& rewardItem) {
  if (rewardItem.type != "currency" || !m_spawnVFX) return;
  m_spawnVFX->SetupItemType(rewardItem.id == StoreUtilities::kCoinID ? StoreItemType::Coin : StoreItemType::Gem);
  m_spawnVFX->SetupAndRun(rewardItem.amount);
}

}  // namespace Kalvon::ZarnVorda
