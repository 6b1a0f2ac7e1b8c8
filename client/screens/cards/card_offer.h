#pragma once
// A card that the store offers, in the card popup: the way there from the buy popup, and the buttons that buy it.

#include "client/ui/popups/please_wait_popup.h"
#include "sdk/store/core_store_item.h"

namespace Kalvon::ZarnVorda {

class CelebrationBannerVFX;
class ZarnBuyMultipleButton;
class ZarnItemShopUI;
class ZarnSelectableItem;
class ZarnShopBuyPopup;

// The store's cell does the buying, and reports how it went.
class CardOfferPanel : public Component {
  DECLARE_FIELDS();

 public:
  void Open(ZarnItemShopUI& shopUI, const SDK::CoreStoreItem& item, std::function<void(int amount)> buy);
  void Close();

  Event<> Finished;  // bought and celebrated, or refused

 private:
  void OnFrame() override;
  void SetupButton(ZarnBuyMultipleButton& button, const SDK::CoreStoreItem& item, int amount);
  void OnBuyStart(int amount);
  void OnShopComplete(bool bought);
  void HideButtons();

  Ref<ZarnBuyMultipleButton> m_singleBuyButton, m_multipleBuyButton;
  Ref<CelebrationBannerVFX> m_celebrationBanner;
  Colour m_enabledColor, m_disabledColor;

  Ref<ZarnItemShopUI> m_currentCardShopItem;
  std::function<void(int)> m_buy;
  base::Subscription m_result;
  std::optional<PleaseWaitPopup::Scope> m_waiting;
};

// On the card in the buy popup: while it is enabled, a tap opens that card.
class ZarnCardInfoBuyTrigger : public Component, public engine::IPointerClick {
  DECLARE_FIELDS();

 public:
  void OnPointerClick(const engine::PointerEvent&) override;

 private:
  void OnWake() override;

  Ref<ZarnShopBuyPopup> m_shopBuypopup;
  Ref<ZarnSelectableItem> m_cardContent;

  std::optional<SDK::CoreStoreItem> m_currentSelectedItem;
  Ref<ZarnItemShopUI> m_shopUI;
  std::function<void(int)> m_onBuy;
};

}  // namespace Kalvon::ZarnVorda
