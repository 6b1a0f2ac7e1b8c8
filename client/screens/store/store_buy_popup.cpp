/*
 * Runs the popup in which the player confirms a purchase, or just looks at one line of a bundle.
 * Both Show methods pick the panel for the item's type through ShowPanel, fill it and finish in
 * Open, which clears what an earlier purchase left behind. For an item, the buy action is wrapped
 * and given to one or two buttons according to the purchase limit. During the purchase, the
 * loading ball, the button fades and the celebration are driven from outside, matched by item id
 * where a late answer could meet another offer.
 */
#include "client/screens/store/store_buy_popup.h"

#include "client/app/screens/loading_ball.h"
#include "client/screens/cards/card_offer.h"
#include "client/screens/store/bundle_contents.h"
#include "client/screens/store/buy_buttons.h"
#include "client/screens/store/cell_marks.h"
#include "client/screens/store/item_panels.h"
#include "client/screens/store/store_assets.h"
#include "client/screens/store/store_cell.h"
#include "client/screens/store/store_items.h"
#include "client/ui/common/views.h"
#include "client/ui/effects/celebration_banner.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/store/core_store.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr float kLoadingFadeSeconds = 0.25f;

// All that a line of a bundle tells of itself is its id.
StoreItemType GuessTypeOfLine(const SDK::BundleContentDefinition& line) {
  // Upper case makes the search for "COOLER" ignore the case of the id. Gems are tested before
  // coins, so an id that holds both counts as gems.
  const std::string id = base::ToUpper(line.itemId);
  if (id.find(StoreUtilities::kGemID) != id.npos) return StoreItemType::Gem;
  if (id.find(StoreUtilities::kCoinID) != id.npos) return StoreItemType::Coin;
  return id.find("COOLER") != id.npos ? StoreItemType::Bundle : StoreItemType::None;
}

}  // namespace

DEFINE_FIELDS(ZarnShopBuyPopup, PopupUI, m_itemContentByType, m_headerIconByType, m_headerIcon, m_buyButtonSingle,
              m_buyMultipleButton, m_okButton, m_buyButtonCanvasGroup, m_buyButtonFadeDuration, m_enabledColor,
              m_disabledColor, m_innerCelebrationVfx, m_loadingBall, m_beforeShow, m_limitedPurchaseState,
              m_cardInfoTrigger);

void ZarnShopBuyPopup::OnInitialize() {
  for (const Ref<ZarnBuyMultipleButton>& button : {m_buyButtonSingle, m_buyMultipleButton}) button->ClearListeners();
  OnTap(m_okButton, *this, [this] { Hide(); });
}

// ---- Showing

void ZarnShopBuyPopup::Show(const SDK::CoreStoreItem& item, Buy buy, ZarnItemShopUI& cell, bool shouldHideOnBuyBtnClick,
                            const SDK::CoreStore* coreStore) {
  // Tested before anything is touched, so a call without an action leaves the popup as it was.
  if (!buy) return Logger::LogError("[ZarnShopBuyPopup.Show] Action Buy is null...");
  ShopContent* panel = ShowPanel(StoreUtilities::GetItemType(item));
  if (!panel) return;
  panel->SetContent(item);
  ShowHeader(item);
  // Asked after SetContent, when the panel already holds this item. An empty answer falls back to
  // the item's own name.
  const std::string title = panel->GetTile(item);
  SetTitle(title.empty() ? ZarnLoc::GetStoreItemName(item) : title);

  m_itemId = item.ItemId();
  m_lastItemShopSelected = cell;
  m_allowMultiple = AllowBuyMultipleItems(coreStore, item);
  // The buttons are disabled before the purchase begins, so a second tap cannot start another one.
  // The action is copied, since the wrapper lives on in m_buy after this call.
  m_buy = [this, buy, shouldHideOnBuyBtnClick](int amount) {
    if (!shouldHideOnBuyBtnClick) {  // otherwise the cell does it
      FadeOutBuyButton();
      OnShopStart();
    }
    buy(amount);
  };
  if (m_cardInfoTrigger) m_cardInfoTrigger->SetEnabled(true);
  // Needs m_buy and m_allowMultiple from above, which it passes on to the buttons.
  UpdateLimitPurchase(item);
  Open(false);
  // Listeners get the plain action, not the wrapper, so calling it does not fade the buttons here.
  OnShowBuyPopup.Raise(item, buy, cell);
}

void ZarnShopBuyPopup::Show(const SDK::BundleContentDefinition& bundleItem, std::string_view title) {
  const StoreItemType type = GuessTypeOfLine(bundleItem);
  ShopContent* panel = ShowPanel(type);
  if (!panel) return;
  if (auto* pack = panel->GetObject().Get<ZarnItemShopContentCurrencyUI>()) pack->SetContent(bundleItem);
  if (auto* picture = panel->GetObject().Get<ZarnItemShopContentImageUI>()) picture->SetContent(bundleItem.itemId);
  SetTitle(title);
  m_headerIcon->sprite = nullptr;
  // Nothing is for sale in this view. The empty id makes IsShowing false for every item, which
  // also keeps OnFrame from closing the popup over an old cell that is gone.
  m_itemId.clear();
  SetShown(m_buyButtonSingle, false);
  SetShown(m_buyMultipleButton, false);
  Open(true);
}

ShopContent* ZarnShopBuyPopup::ShowPanel(StoreItemType type) {
  Initilize();
  m_beforeShow.ActivateState(false);
  // All panels go off before the lookup, so an unknown type leaves none of them visible, and the
  // null result tells Show to stop before Open.
  for (const auto& [any, panel] : m_itemContentByType) panel->SetActive(false);
  auto found = m_itemContentByType.find(type);
  if (found == m_itemContentByType.end()) {
    Logger::LogError("[ZarnShopBuyPopup.Show] Did not find the content of the store.");
    return nullptr;
  }
  found->second->SetActive(true);
  return found->second.Get();
}

void ZarnShopBuyPopup::ShowHeader(const SDK::CoreStoreItem& item) {
  auto show = [this](engine::Asset<Sprite> icon) { m_headerIcon->sprite = std::move(icon); };
  const std::string address = AssetsUtils::GetPopupSpriteAddress(item);
  m_headerLoader.Unload();
  // The icon for the type is used only when the item names no picture. Otherwise the header stays
  // blank until the picture has loaded, rather than flashing another one.
  show(address.empty() ? m_headerIconByType[StoreUtilities::GetItemType(item)] : nullptr);
  m_headerLoader.Load(address, show);
}

void ZarnShopBuyPopup::Open(bool withOk) {
  SetShown(m_okButton, withOk);
  // The popup is reused, so the loading ball, the celebration and the faded buttons of the last
  // purchase are reset before it appears.
  DeactivateLoading();
  HideInnerCelebrationVFX();
  FadeInBuyButton();
  PopupUI::Show();
}

void ZarnShopBuyPopup::UpdateLimitPurchase(const SDK::CoreStoreItem& item) {
  if (m_limitedPurchaseState && item.PurchaseLimit()) m_limitedPurchaseState->SetupLimit(item);

  const int left = StoreUtilities::GetAvailablePurchaseAmount(item);
  // With 5 left and several allowed, the first button buys 1, the second buys 5 and both carry a
  // label. With 1 left, the second is hidden and the first has no label.
  const bool offersAll = m_allowMultiple && left > 1;
  SetupButton(*m_buyButtonSingle, item, 1, offersAll);
  offersAll ? SetupButton(*m_buyMultipleButton, item, left, true) : m_buyMultipleButton->SetActive(false);
}

// The price's colour asks whether one can be paid, the button's look whether all can. It can be pressed either way,
// which leads to the prompt for more.
void ZarnShopBuyPopup::SetupButton(ZarnBuyMultipleButton& button, const SDK::CoreStoreItem& item, int amount,
                                   bool showLabel) {
  const bool isCard = showLabel && StoreUtilities::GetItemType(item) == StoreItemType::Card;
  // GetCardsCountInsideBundle gives 0 for an unknown bundle or one without sure cards; the button
  // still gets at least 1.
  button.SetupButton(item, m_buy, amount, showLabel, isCard ? std::max(GetCardsCountInsideBundle(item), 1) : 1);
  // With 300 coins, a price of 100 and an amount of 5, the label has the enabled colour because
  // 100 can be paid, but the button looks disabled because 500 cannot.
  const StoreUtilities::Price one = StoreUtilities::GetPrice(item), all = one.Times(amount);
  if (ZarnCurrencyText* price = button.CurrencyText()) price->SetValue(all.currency, all.amount);
  button.SetLabelColor(one.IsAffordable() ? m_enabledColor : m_disabledColor);
  if (ZarnButtonStates* look = button.ButtonStates()) {
    look->UpdateButtonState(all.IsAffordable() ? ButtonState::Normal : ButtonState::Disabled);
  }
}

bool ZarnShopBuyPopup::AllowBuyMultipleItems(const SDK::CoreStore* store, const SDK::CoreStoreItem& item) {
  // The store must allow it explicitly: a missing "allowMultipleBuy", or one that is no boolean,
  // counts as no.
  return store && StoreUtilities::GetAvailablePurchaseAmount(item) > 1 &&
         store->StoreDefinitionData().sourceData["allowMultipleBuy"].As<bool>().value_or(false);
}

int ZarnShopBuyPopup::GetCardsCountInsideBundle(const SDK::CoreStoreItem& item) {
  const BundleContentPtr content = BundleUtils::Instance().GetBundleContent(item);
  // Counts only guaranteed cards; possible ones do not raise the number on the label.
  return content ? content->GuaranteedCards() : 0;
}

bool ZarnShopBuyPopup::IsShowing(std::string_view itemID) const {
  // The id alone is not enough, as it stays set after the popup has closed.
  return m_content->ActiveSelf() && !itemID.empty() && itemID == m_itemId;
}

// An offer goes with its cell: when its store closes, for one.
void ZarnShopBuyPopup::OnFrame() {
  // Asking with its own id reduces the test to whether an item, not a bundle line, is on show.
  if (IsShowing(m_itemId) && !m_lastItemShopSelected) Hide();
}

void ZarnShopBuyPopup::OnHide() {
  DeactivateLoading();
  m_headerLoader.Unload();
  // Taken out before it runs, so it runs once, and may itself set a new action for the next
  // hiding.
  RunIfSet(std::exchange(m_onHideAction, nullptr));
}

// ---- The course of a purchase

void ZarnShopBuyPopup::OnShopStart() {
  // The next Show for an item enables the trigger again.
  if (m_cardInfoTrigger) m_cardInfoTrigger->SetEnabled(false);
}

void ZarnShopBuyPopup::ActivateLoading() { m_loadingBall->FadeIn(kLoadingFadeSeconds, true); }

void ZarnShopBuyPopup::DeactivateLoading() { m_loadingBall->FadeOut(kLoadingFadeSeconds); }

void ZarnShopBuyPopup::FadeOutBuyButton() {
  // The buttons stop reacting at once, not only when the fade has ended.
  EnableBuyButtons(false);
  FadeButtonsTo(0);
}

void ZarnShopBuyPopup::FadeInBuyButton() {
  EnableBuyButtons(true);
  FadeButtonsTo(1);
}

void ZarnShopBuyPopup::EnableBuyButtons(bool enable) {
  for (const Ref<ZarnBuyMultipleButton>& button : {m_buyButtonSingle, m_buyMultipleButton}) {
    button->Button().interactable = enable;
  }
}

void ZarnShopBuyPopup::FadeButtonsTo(float alpha) {
  // A fade still under way is stopped first, or it would go on pulling the alpha towards its old
  // target.
  engine::KillTweens(*m_buyButtonCanvasGroup);
  engine::FadeTo(*m_buyButtonCanvasGroup, alpha, m_buyButtonFadeDuration);
}

void ZarnShopBuyPopup::ShowInnerCelebrationVFX(std::string_view titleKey, std::string_view itemID,
                                               std::function<void()> onHideComplete) {
  // When the popup has closed or moved on to another item, the celebration is skipped and
  // onHideComplete is dropped without being run.
  if (!IsShowing(itemID)) return;
  // Held in a member rather than in the callback, so that HideInnerCelebrationVFX can still cancel
  // it.
  m_onCelebrated = std::move(onHideComplete);
  m_innerCelebrationVfx->Show(titleKey, {}, true, [this] { RunIfSet(std::exchange(m_onCelebrated, nullptr)); });
}

void ZarnShopBuyPopup::HideInnerCelebrationVFX() {
  // Cleared before the effect is ended, so that ending it early cannot run the follow-up of an
  // earlier purchase.
  m_onCelebrated = nullptr;
  m_innerCelebrationVfx->OnHideAnimationFinish();
}

}  // namespace Kalvon::ZarnVorda
