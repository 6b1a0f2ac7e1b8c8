#pragma once
// The plain cells: name, price and counter, and a button that buys without asking.

#include "client/screens/store/content_rows.h"
#include "client/screens/store/store_cell_base.h"

namespace Kalvon::ZarnVorda {

class StoreItemUI : public StoreItemUIBase {
  DECLARE_FIELDS();

 protected:
  void OnWake() override;
  virtual void LockPurchase() { m_storeItemButton->interactable = Item().CanPurchase(); }

 private:
  void OnFrame() override;
  void FillData() override;
  void SetCounter();
  void SetImage();
  void SetNotificationBadge();
  void SetSegment();

  void OnShopStart() override;
  void OnShopComplete(const SDK::ItemCollection& items) override;
  void OnShopFailed(PurchaseStatus status) override;

  Ref<Text> m_nameItemText, m_descriptionItemText, m_segmentItemText;
  Ref<Object> m_segment, m_badgePosition;
  Ref<Button> m_storeItemButton;
  Ref<ItemText> m_counterItemText, m_priceItemText;
  engine::Asset<Sprite> m_counterOK;
  Ref<Image> m_itemImage;
  std::string m_messageAvailable, m_messageNotAvailable;  // terms
  std::map<std::string, Ref<Object>> m_badges;            // templates by key: "NewOffer", "NewItem", "NewSale"
  std::set<std::string> m_placedBadges;
};

// With a second button for all that the limit leaves.
class StoreItemUIMultiPurchase : public StoreItemUI {
  DECLARE_FIELDS();

  void OnWake() override;
  void LockPurchase() override;

  Ref<Button> m_storeItemButtonPurchaseAll;
};

}  // namespace Kalvon::ZarnVorda
