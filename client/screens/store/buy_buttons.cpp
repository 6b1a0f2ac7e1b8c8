/*
 * Fills two kinds of buy button from a store item and passes a press on to the caller's action.
 * The single button binds its action and shows the price in one call. The multiple button keeps
 * these apart: setup stores the action and the amount, and a listener that leads to its OnClick is
 * bound separately.
 */
#include "client/screens/store/buy_buttons.h"

#include "client/screens/cards/card_utils.h"
#include "client/screens/store/store_items.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnBuyButton, Component, m_button, m_priceLabel, m_currencyIcon);

void ZarnBuyButton::UpdateContent(const SDK::CoreStoreItem& item, std::function<void()> buy) {
  SetupButtonListeners(std::move(buy));
  SetVirtualItemPrice(item);
}

void ZarnBuyButton::SetupButtonListeners(std::function<void()> buy) {
  // Cells can be filled again, so the old listener has to go first, or one press would also buy
  // the earlier item.
  m_button->clicked.Clear();
  m_button->clicked.Add(*this, [this, buy = std::move(buy)] {
    RunIfSet(buy);
    // OnClick is read at the press, so it may be set after this call, while buy is fixed here.
    RunIfSet(OnClick);
  });
}

void ZarnBuyButton::SetVirtualItemPrice(const SDK::CoreStoreItem& item) {
  const StoreUtilities::Price price = StoreUtilities::GetPrice(item);
  if (price.IsFree()) return SetText(ZarnLoc::GetTranslationOrDefault(ZarnLoc::kFreeKey));
  m_priceLabel->text = CurrencyText::ToNumberFormat(price.amount);
  m_currencyIcon->sprite = CardsUtils::GetSprite("currency" + price.currency);
  // An earlier free item or plain text may have hidden the icon.
  m_currencyIcon->SetActive(true);
}

void ZarnBuyButton::SetText(std::string_view text) {
  m_priceLabel->text = text;
  m_currencyIcon->SetActive(false);
}

DEFINE_FIELDS(ZarnBuyMultipleButton, Component, m_button, m_buyAmountLabel, m_currencyText, m_buttonStates);

void ZarnBuyMultipleButton::SetupButton(const SDK::CoreStoreItem& item, std::function<void(int)> shopMultiple,
                                        int amount, bool showBuyLabel, int copiesEach) {
  m_shopMultiple = std::move(shopMultiple);
  m_amount = amount;
  // Tests the member, because the parameter has been moved from.
  SetActive(m_shopMultiple != nullptr);
  SetShown(m_buyAmountLabel, showBuyLabel);
  if (!m_buyAmountLabel || !showBuyLabel) return;
  // The label counts copies but the action gets purchases: amount 2 with 5 copies each reads 10,
  // and OnClick passes 2.
  const int copies = amount * copiesEach;
  m_buyAmountLabel->text = fmt::format("{} {} {}", ZarnLoc::GetStoreLoc("buy_confirm_title"), copies,
                                       ZarnLoc::GetStoreItemName(item, copies));
}

void ZarnBuyMultipleButton::ClearListeners() {
  if (!m_button) return;
  m_button->clicked.Clear();
  m_button->clicked.Add(*this, [this] { OnClick(); });
}

void ZarnBuyMultipleButton::OnClick() {
  // Calls a copy, so the action may set this button up again without destroying the function that
  // is running.
  if (const auto buy = m_shopMultiple) buy(m_amount);
}

void ZarnBuyMultipleButton::SetLabelColor(Colour colour) {
  if (m_buyAmountLabel) m_buyAmountLabel->colour = colour;
  if (m_currencyText) m_currencyText->SetLabelColor(colour);
}

}  // namespace Kalvon::ZarnVorda
