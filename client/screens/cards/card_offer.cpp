/*
 * Sells a card from the card popup. The trigger remembers the item, shop and buy function of the
 * last shown buy popup, and a tap passes them on to the card popup. The panel offers one piece
 * and, where possible, the whole available amount; a tap on a button starts a wait and calls the
 * buy function. The shop's completion event ends the purchase, through a banner on success, and
 * Finished is raised last.
 */
#include "client/screens/cards/card_offer.h"

#include "client/app/menu/wait_popup.h"
#include "client/screens/cards/card_cell.h"
#include "client/screens/cards/card_info_popup.h"
#include "client/screens/common/currency_text.h"
#include "client/screens/store/buy_buttons.h"
#include "client/screens/store/store_buy_popup.h"
#include "client/screens/store/store_cell.h"
#include "client/screens/store/store_items.h"
#include "client/ui/common/views.h"
#include "client/ui/controls/button_looks.h"
#include "client/ui/effects/celebration_banner.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(CardOfferPanel, Component, m_singleBuyButton, m_multipleBuyButton, m_celebrationBanner, m_enabledColor,
              m_disabledColor);

void CardOfferPanel::Open(ZarnItemShopUI& shopUI, const SDK::CoreStoreItem& item, std::function<void(int)> buy) {
  // Ends the subscription and the wait of an earlier offer. Close also deactivates the panel, so
  // SetActive has to follow it.
  Close();
  SetActive(true);
  m_currentCardShopItem = shopUI;
  m_buy = std::move(buy);
  m_result =
      shopUI.OnShopCompleteEvent.Add([this, id = item.ItemId()](const SDK::CoreStoreItem& sold, PurchaseStatus status) {
        OnShopComplete(sold.ItemId() == id && status == PurchaseStatus::Success);
      });
  const int available = StoreUtilities::GetAvailablePurchaseAmount(item);
  if (m_singleBuyButton) SetupButton(*m_singleBuyButton, item, 1);
  // With one piece available this button would repeat the single one; with five, the two buttons
  // buy 1 and 5.
  if (m_multipleBuyButton && available > 1) SetupButton(*m_multipleBuyButton, item, available);
}

void CardOfferPanel::Close() {
  m_result.End();
  m_waiting.reset();
  HideButtons();
  SetShown(m_celebrationBanner, false);
  SetActive(false);
}

void CardOfferPanel::SetupButton(ZarnBuyMultipleButton& button, const SDK::CoreStoreItem& item, int amount) {
  // Each button is judged by its own total. At 20 a piece and 50 owned, one piece can be bought,
  // but five for 100 cannot.
  const StoreUtilities::Price price = StoreUtilities::GetPrice(item).Times(amount);
  const bool affordable = price.IsAffordable();
  // The same buttons serve one offer after another, so the listeners of the last one must go
  // before new ones are added.
  button.ClearListeners();
  button.SetupButton(
      item, [this](int count) { OnBuyStart(count); }, amount, true, ZarnShopBuyPopup::GetCardsCountInsideBundle(item));
  button.Button().interactable = affordable;
  button.CurrencyText()->SetValue(price.currency, price.amount);
  button.SetLabelColor(affordable ? m_enabledColor : m_disabledColor);
  if (ZarnButtonStates* states = button.ButtonStates()) {
    states->UpdateButtonState(affordable ? ButtonState::Normal : ButtonState::Disabled);
  }
}

void CardOfferPanel::HideButtons() {
  SetShown(m_singleBuyButton, false);
  SetShown(m_multipleBuyButton, false);
}

// The wait begins first, since a refusal may come inside the call.
void CardOfferPanel::OnBuyStart(int amount) {
  m_waiting.emplace();
  HideButtons();
  // A copy is called, because the call may lead to Open or otherwise replace m_buy while it is
  // still running.
  if (const auto buy = m_buy) buy(amount);
}

// A store that is filled anew takes its cells away, and nobody is left to report.
void CardOfferPanel::OnFrame() {
  // The check for a wait limits this to a purchase under way, and since the failure path ends the
  // wait, it reports once.
  if (!m_currentCardShopItem && m_waiting) OnShopComplete(false);
}

// The popup goes on waiting behind the banner, but without the ball.
void CardOfferPanel::OnShopComplete(bool bought) {
  // One answer settles the offer; later shop events no longer reach this panel.
  m_result.End();
  const auto finish = [this] {
    // The wait ends before Finished is raised, so listeners do not run under it.
    m_waiting.reset();
    Finished.Raise();
  };
  if (!bought || !m_celebrationBanner) return finish();
  if (GamePleaseWaitPopup* popup = GamePleaseWaitPopup::Instance()) popup->SetActiveLoadingBall(false);
  m_celebrationBanner->Show("Store/ShopResult_Success_Short", {}, true, finish);
}

DEFINE_FIELDS(ZarnCardInfoBuyTrigger, Component, m_shopBuypopup, m_cardContent);

void ZarnCardInfoBuyTrigger::OnWake() {
  m_shopBuypopup->OnShowBuyPopup.Add(*this,
                                     [this](const SDK::CoreStoreItem& item, const auto& buy, ZarnItemShopUI& shopUI) {
                                       // The item is copied, since the popup is later given a
                                       // pointer to this member.
                                       m_currentSelectedItem = item;
                                       m_onBuy = buy;
                                       m_shopUI = shopUI;
                                     });
}

void ZarnCardInfoBuyTrigger::OnPointerClick(const engine::PointerEvent&) {
  ZarnCardInfoPopUp* popup = ZarnCardInfoPopUp::Instance();
  // The shop is stored together with the item, so a set m_shopUI also means that the item below
  // has a value. A purchase already running, or a hidden card, ignores the tap.
  if (!popup || !m_shopUI || m_shopUI->IsBuying() || !m_cardContent->GetObject().ActiveInScene()) return;
  m_shopBuypopup->Hide();
  popup->ShowWithBuyOption(m_shopUI.Get(), m_cardContent->CurrentCard(), &*m_currentSelectedItem, m_onBuy);
  popup->SetLastCardSelectedInDeck(m_cardContent);
}

}  // namespace Kalvon::ZarnVorda
