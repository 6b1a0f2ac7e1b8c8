/*
 * Runs two prompts around a purchase: one sends a player who is short of currency to the store,
 * the other asks for confirmation at a price. Each keeps the caller's action until a button is
 * pressed, the first in a member and the second in the buy button's listener. Dismissing a prompt
 * does not run its action.
 */
#include "client/screens/store/buy_prompts.h"

#include "client/screens/store/buy_buttons.h"
#include "client/screens/store/store_items.h"
#include "client/screens/store/store_screen.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnShopBuyCurrencyPopup, PopupUI, m_buyButton, m_description, m_lowCurrencyCoinsTitleKey,
              m_lowCurrencyCoinsContentKey, m_lowCurrencyGemsTitleKey, m_lowCurrencyGemsContentKey,
              &ZarnShopBuyCurrencyPopup::ShopCurrency);

void ZarnShopBuyCurrencyPopup::ShowFor(std::string_view currencyId, std::function<void()> onGoToStore) {
  if (ZarnStoreUI* store = ZarnStoreUI::Instance()) {
    store->BuyCurrencyPopup()->Show(StoreUtilities::TypeOfCurrency(currencyId), std::move(onGoToStore));
  }
}

void ZarnShopBuyCurrencyPopup::OnInitialize() {
  OnTap(m_buyButton, *this, [this] { ShopCurrency(); });
}

void ZarnShopBuyCurrencyPopup::Show(StoreItemType itemType, std::function<void()> onGoToStore) {
  // The type alone chooses between the two pairs of texts, so whatever is not Coin reads as gems.
  const bool coins = itemType == StoreItemType::Coin;
  SetTitle(ZarnLoc::GetTranslationOrDefault(coins ? m_lowCurrencyCoinsTitleKey : m_lowCurrencyGemsTitleKey));
  m_description->text =
      ZarnLoc::GetTranslationOrDefault(coins ? m_lowCurrencyCoinsContentKey : m_lowCurrencyGemsContentKey);
  // Replaces an action left over from a prompt that was closed without going to the store.
  m_onGoToStore = std::move(onGoToStore);
  PopupUI::Show();
}

void ZarnShopBuyCurrencyPopup::ShopCurrency() {
  Hide();
  Ref(ZarnStoreUI::Instance())->OpenAtBottom();
  // The member is emptied before the action runs, so it runs once per Show, and an action that
  // shows this prompt again can store a new one.
  RunIfSet(std::exchange(m_onGoToStore, nullptr));
}

DEFINE_FIELDS(ZarnConfirmBuyPopupUI, MonoSingleton, m_visualRoot, m_fadeBackground, m_buyButton, m_cancelButton,
              m_closeButton);

void ZarnConfirmBuyPopupUI::OnStart() {
  m_fadeBackground->OnPointerUpAction.Add(*this, [this] { Hide(); });
  for (const Ref<Button>& button : {m_cancelButton, m_closeButton}) OnTap(button, *this, [this] { Hide(); });
}

void ZarnConfirmBuyPopupUI::Show(std::function<void()> onBuy, const SDK::CoreStoreItem& item) {
  // UpdateContent replaces the button's listener, so a confirmation cancelled earlier cannot buy
  // its item now. It comes before Show so that the popup opens with the right price.
  m_buyButton->UpdateContent(item, [this, onBuy = std::move(onBuy)] {
    RunIfSet(onBuy);
    Hide();
  });
  Show();
}

}  // namespace Kalvon::ZarnVorda
