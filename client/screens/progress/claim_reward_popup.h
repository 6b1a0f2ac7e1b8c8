#pragma once
// Shows the one thing that the player has just been given.

#include "client/app/core/singleton.h"

namespace Kalvon::SDK {
struct Item;
}

namespace Kalvon::ZarnVorda {

class SpawnAndDirectVFXCurrencyAfterPurchase;
class UIBaseRewardItem;

class ClaimRewardPopup : public MonoSingleton<ClaimRewardPopup> {
  DECLARE_FIELDS();

 public:
  void Show(const SDK::Item& reward, std::function<void()> claimAction = {});  // which runs after it has hidden
  void Hide() { m_root->SetActive(false); }
  void SpawnCurrencyVFX(const SDK::Item& rewardItem);  // nothing for what is no currency

 private:
  void OnSingletonAwake() override;
  void OnClaim();

  Ref<Object> m_root;
  Ref<UIBaseRewardItem> m_item;
  Ref<Button> m_claimButton;
  Ref<Text> m_title;
  Ref<SpawnAndDirectVFXCurrencyAfterPurchase> m_spawnVFX;
  std::string m_locPopupTitle = "WatchToEarn/adPopupTitle";
  std::function<void()> m_claimAction;
};

}  // namespace Kalvon::ZarnVorda
