#pragma once
// One item on the store page. A tap opens its buy popup, which the cell then leads through the purchase.

#include "client/screens/store/store_cell_base.h"

namespace Kalvon::ZarnVorda {

class CurrencyText;
class ShopContent;
class SpawnAndDirectVFX;
class ZarnItemShopRibbonUI;
class ZarnLimitedPurchaseItemUI;

class ZarnItemShopUI : public StoreItemUIBase {
  DECLARE_FIELDS();

 public:
  void ShowBuyPopup();
  Button& BuyButton() const { return *m_buyButton; }
  Event<const SDK::CoreStoreItem&, PurchaseStatus> OnShopCompleteEvent;  // after every purchase, however it ended

 private:
  void OnStart() override;
  void FillData() override;
  void UpdateTexts();
  void UpdateContent();
  void ShowPurchaseLimit();
  void OpenDeepLink() const;

  void OnShopStart() override;
  void OnShopComplete(const SDK::ItemCollection& items) override;
  void OnShopFailed(PurchaseStatus status) override;
  void OnShopCompleteDetails(const SDK::CoreStoreItem& item, PurchaseStatus status) override;
  void Celebrate();
  void GiveUpOpening();

  Ref<Text> m_title;
  Ref<ShopContent> m_content;
  Ref<CurrencyText> m_currencyText;
  Ref<Button> m_buyButton, m_infoButton;
  Ref<Object> m_comingSoonPlaceholder;
  Ref<ZarnLimitedPurchaseItemUI> m_limitedPurchaseState;
  Ref<ZarnItemShopRibbonUI> m_ribbon, m_discountRibbon;
  Ref<SpawnAndDirectVFX> m_spawnAndDirectVFX;
  bool m_shouldHideAfterBuyBtnClick = true;  // the popup's buttons, for the time of the purchase; the popup stays
  bool m_showPleaseWait = true;
};

}  // namespace Kalvon::ZarnVorda
