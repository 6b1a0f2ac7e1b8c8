#pragma once
// Buttons that show the price of a store item and buy it.

#include "client/screens/common/currency_text.h"
#include "client/ui/controls/button_looks.h"
#include "sdk/store/core_store_item.h"

namespace Kalvon::ZarnVorda {

// Buys one. popups/store/PriceButton is its layout.
class ZarnBuyButton : public Component {
  DECLARE_FIELDS();

 public:
  void UpdateContent(const SDK::CoreStoreItem& item, std::function<void()> buy);
  void SetupButtonListeners(std::function<void()> buy);  // in place of all that the button did
  void SetVirtualItemPrice(const SDK::CoreStoreItem& item);
  void SetText(std::string_view text);  // words in place of the price
  void SetInteractable(bool interactable) { m_button->interactable = interactable; }

  std::function<void()> OnClick;  // after buy

 private:
  Ref<Button> m_button;
  Ref<Text> m_priceLabel;
  Ref<Image> m_currencyIcon;
};

// Buys a number of them. popups/store/BuyButton is its layout.
class ZarnBuyMultipleButton : public Component {
  DECLARE_FIELDS();

 public:
  // Without an action it hides. The label counts copies, of which one purchase may give several.
  void SetupButton(const SDK::CoreStoreItem& item, std::function<void(int)> shopMultiple, int amount, bool showBuyLabel,
                   int copiesEach = 1);
  void ClearListeners();  // a press then runs OnClick, and whatever is added afterwards
  void OnClick();
  void SetLabelColor(Colour colour);

  engine::Button& Button() const { return *m_button; }
  ZarnCurrencyText* CurrencyText() const { return m_currencyText.Get(); }
  ZarnButtonStates* ButtonStates() const { return m_buttonStates.Get(); }

 private:
  Ref<engine::Button> m_button;
  Ref<Text> m_buyAmountLabel;
  Ref<ZarnCurrencyText> m_currencyText;
  Ref<ZarnButtonStates> m_buttonStates;

  std::function<void(int)> m_shopMultiple;
  int m_amount = 0;
};

}  // namespace Kalvon::ZarnVorda
