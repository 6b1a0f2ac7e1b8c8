#pragma once
// Offers a clip and shows what it earns. It is there only while one can be watched.

#include "client/screens/chests/chest_picture.h"
#include "client/screens/store/rewarded_ads.h"

namespace Kalvon::SDK {
struct Item;
}

namespace Kalvon::ZarnVorda {

class WatchToEarnButton : public Component {
  DECLARE_FIELDS();

  void OnStart() override;
  void OnFrame() override;
  void SetOffered(bool offered);
  void SetupAd();
  void ShowOffer(const SDK::Item& reward);
  void ShowReward(const SDK::ItemCollection& rewards);

  Ref<Text> m_rewardName, m_rewardQty;
  Ref<Image> m_rewardImage;
  Ref<CanvasGroup> m_rootCanvas;
  Ref<Button> m_wteButton;
  Ref<WatchToEarnAdsController> m_controller;
  std::string m_gameId, m_placementId, m_locButtonTitle = "WatchToEarn/adButtonTitle";
  bool m_testMode = false;

  bool m_isOffered = false, m_shouldSetupAd = true;
  std::string m_chestAssetId;
  ChestPicture m_chestPicture;
};

}  // namespace Kalvon::ZarnVorda
