#pragma once
// Two small questions around a purchase.

#include "client/app/core/singleton.h"
#include "client/ui/effects/top_bar_flights.h"
#include "client/ui/popups/popup_ui.h"

namespace Kalvon::SDK {
class CoreStoreItem;
}

namespace Kalvon::ZarnVorda {

class ZarnBuyButton;

// Says that coins or gems are short, and leads to the store's packs.
class ZarnShopBuyCurrencyPopup : public PopupUI {
  DECLARE_FIELDS();

 public:
  // The menu's prompt, for a currency code; nothing outside the menu.
  static void ShowFor(std::string_view currencyId, std::function<void()> onGoToStore = {});

  // Any other type than Coin is gems. The action is for closing what lies over the store.
  void Show(StoreItemType itemType, std::function<void()> onGoToStore = {});
  void ShopCurrency();

 private:
  void OnInitialize() override;

  Ref<Button> m_buyButton;
  Ref<Text> m_description;
  std::string m_lowCurrencyCoinsTitleKey = "Store/lowCurrency_coinsTitle",
              m_lowCurrencyCoinsContentKey = "Store/lowCurrency_coinsContent",
              m_lowCurrencyGemsTitleKey = "Store/lowCurrency_gemsTitle",
              m_lowCurrencyGemsContentKey = "Store/lowCurrency_gemsContent";
  std::function<void()> m_onGoToStore;
};

// Buy at this price, or cancel.
class ZarnConfirmBuyPopupUI : public MonoSingleton<ZarnConfirmBuyPopupUI> {
  DECLARE_FIELDS();

 public:
  void Show(std::function<void()> onBuy, const SDK::CoreStoreItem& item);
  void Show() { m_visualRoot->SetActive(true); }
  void Hide() { m_visualRoot->SetActive(false); }

 private:
  void OnStart() override;

  Ref<Object> m_visualRoot;
  Ref<FadeBackgroundUI> m_fadeBackground;
  Ref<ZarnBuyButton> m_buyButton;
  Ref<Button> m_cancelButton, m_closeButton;
};

}  // namespace Kalvon::ZarnVorda
