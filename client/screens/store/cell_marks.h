#pragma once
// What lies over a cell: ribbons, and how often its item has been bought.

#include "client/screens/common/currency_text.h"
#include "client/ui/controls/small_pieces.h"

namespace Kalvon::SDK {
class CoreStoreItem;
}

namespace Kalvon::ZarnVorda {

// It shows for an item whose custom data asks for it.
class ZarnItemShopRibbonUI : public Component {
  DECLARE_FIELDS();

 public:
  void CheckForCustomRibbons(const SDK::CoreStoreItem& item);    // "CustomRibbonText", "CustomRibbonColor"
  void CheckForDiscountRibbons(const SDK::CoreStoreItem& item);  // "DiscountRibbon", "DiscountOldValueRibbon"

 private:
  void ShowLabel(std::string before, std::string term);

  Ref<Image> m_background;
  Ref<Text> m_text;
  Ref<CurrencyText> m_oldValueText;
  std::string m_ribbonAppendix = "<br><size=65%>";
  base::Subscription m_language;
};

class ZarnLimitedPurchaseItemUI : public Component {
  DECLARE_FIELDS();

 public:
  void SetupLimit(const SDK::CoreStoreItem& item);  // of an item that has one
  void SetLimit(int bought, int maxAvailable);      // "2 / 5"
  void FakeUpdateLimit(int amount) { SetLimit(m_bought + amount, m_maxAvailable); }
  virtual void ActivateMaxLimitPurchase() { m_onMaxLimitPurchase.ActivateState(false); }
  virtual void ActivateLimitPurchase() { m_onLimitedPurchase.ActivateState(false); }

 private:
  StateUIObjects m_onLimitedPurchase, m_onMaxLimitPurchase;
  Ref<Text> m_currentPurchaseCount;
  std::string m_countSeparator = " / ";
  int m_bought = 0, m_maxAvailable = 0;
};

// When it is sold out its whole section goes.
class ZarnLimitedPurchaseItemUIWelcomeOffer : public ZarnLimitedPurchaseItemUI {
  DECLARE_FIELDS();

 public:
  void ActivateMaxLimitPurchase() override;
};

}  // namespace Kalvon::ZarnVorda
