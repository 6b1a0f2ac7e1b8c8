/*
 * Draws one store item and carries it from the tap to the outcome of the purchase. The tap opens a
 * popup, which gets a callback into ShopAsync; the base class then calls OnShopStart and, once the
 * answer is in, OnShopComplete or OnShopFailed. What OnShopStart begins (loading, the idle chest,
 * saved currencies, the provisional limit) one of those two has to end. The popup is shared by the
 * page's cells, so the hooks ask IsShowing before they hide it.
 */
#include "client/screens/store/store_cell.h"

#include "client/app/menu/ui_manager.h"
#include "client/app/services/menu_links.h"
#include "client/screens/chests/chest_buy_popup.h"
#include "client/screens/chests/chest_rewards_screen.h"
#include "client/screens/store/buy_prompts.h"
#include "client/screens/store/cell_marks.h"
#include "client/screens/store/item_panels.h"
#include "client/screens/store/store_assets.h"
#include "client/screens/store/store_buy_popup.h"
#include "client/screens/store/store_items.h"
#include "client/screens/store/store_screen.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/response_popup.h"
#include "client/ui/popups/rewards_popup.h"
#include "client/ui/sound/sound_manager.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/engine/services/links.h"
#include "platform/engine/services/localization.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

ZarnShopBuyPopup& TheBuyPopup() { return *Ref(ZarnStoreUI::Instance())->BuyPopup(); }

}  // namespace

DEFINE_FIELDS(ZarnItemShopUI, StoreItemUIBase, m_title, m_content, m_currencyText, m_buyButton, m_infoButton,
              m_comingSoonPlaceholder, m_limitedPurchaseState, m_ribbon, m_discountRibbon, m_spawnAndDirectVFX,
              m_shouldHideAfterBuyBtnClick, m_showPleaseWait);

void ZarnItemShopUI::OnStart() {
  if (UIRewardsPopup* rewards = UIManager::HasInstance() ? UIManager::Instance()->Rewards() : nullptr) {
    rewards->OnCloseEvent.Add(*this, [this] { UpdateContent(); });
  }
  SDK::SignedInUser().UserDataReceivedEvent.Add(*this, [this] { UpdateContent(); });
  engine::Localization::Changed().Add(*this, [this] { UpdateTexts(); });
  OnTap(m_buyButton, *this, [this] { ShowBuyPopup(); });
  OnTap(m_infoButton, *this, [this] { OpenDeepLink(); });
}

// ---- What it shows

void ZarnItemShopUI::FillData() {
  SetShown(m_comingSoonPlaceholder, false);
  UpdateContent();
  if (m_content && m_content->TitleGradient()) m_title->gradient = m_content->TitleGradient();
  UpdateTexts();
  if (m_ribbon) m_ribbon->CheckForCustomRibbons(Item());
  if (m_discountRibbon) m_discountRibbon->CheckForDiscountRibbons(Item());
  SetShown(m_infoButton, !AssetsUtils::GetDeepLink(Item()).empty());
}

void ZarnItemShopUI::UpdateTexts() {
  // Nothing ties OnStart's events to Initialize, so one may come while the cell has no item, and
  // Item() would then throw.
  if (!CoreStoreItem()) return;
  const std::string title = m_content ? m_content->GetTile(Item()) : "";
  m_title->text = title.empty() ? ZarnLoc::GetStoreItemName(Item()) : title;
  const StoreUtilities::Price price = StoreUtilities::GetPrice(Item());
  m_currencyText->SetValue(price.currency, price.amount);
}

void ZarnItemShopUI::UpdateContent() {
  if (!CoreStoreItem()) return;
  if (m_content) m_content->SetContent(Item());
  // During a purchase the provisional count from OnShopStart stays; user data that arrives
  // meanwhile would otherwise overwrite it. The outcome hooks show the real limit, when IsBuying
  // is false again.
  if (!IsBuying()) ShowPurchaseLimit();
}

void ZarnItemShopUI::ShowPurchaseLimit() {
  if (!Item().PurchaseLimit()) return;
  m_buyButton->interactable = Item().CanPurchase();
  if (!m_limitedPurchaseState) return;
  Item().CanPurchase() ? m_limitedPurchaseState->SetupLimit(Item())
                       : m_limitedPurchaseState->ActivateMaxLimitPurchase();
}

// ---- Taps

void ZarnItemShopUI::ShowBuyPopup() {
  if (!CoreStoreItem() || IsBuying() || !m_buyButton->interactable) return;
  // The popup uses this later, when the cell may already be gone, so it holds a Ref and checks it
  // before buying.
  auto buy = [self = Ref(this)](int quantity) {
    if (self) self->ShopAsync(quantity);
  };
  // The popup goes by the item's asset name, not by OpensAsChest. A mixed bundle can therefore use
  // the ordinary popup and still open like a chest, and OnShopComplete hides the popup in that
  // case. The chest popup buys exactly one.
  if (AssetsUtils::GetPopupPrefab(Item()) != "Chest") {
    return TheBuyPopup().Show(Item(), buy, *this, m_shouldHideAfterBuyBtnClick, CoreStore().get());
  }
  const Ref popup = ZarnChestBuyPopup::Instance();
  popup->Show(Item(), [buy] { buy(1); });
  if (!m_infoButton || !m_infoButton->GetObject().ActiveSelf()) return;
  popup->SetInfoButton([self = Ref(this)] {
    if (self) self->OpenDeepLink();
  });
}

void ZarnItemShopUI::OpenDeepLink() const {
  const std::string link = AssetsUtils::GetDeepLink(Item());
  if (link.find("://") == link.npos) return Ref(ZarnDeepLink::Instance())->Open(link);
  engine::OpenLink(link);
}

// ---- The purchase

void ZarnItemShopUI::OnShopStart() {
  ZarnChestRewardsUI* opening = OpensAsChest() ? ZarnChestRewardsUI::Instance() : nullptr;
  if (Item().IsVirtualItem()) {
    if (m_showPleaseWait) TheBuyPopup().ActivateLoading();
    if (opening) opening->ShowIdle(StoreUtilities::GetChestId(Item()));
    if (!OpensAsChest() && m_shouldHideAfterBuyBtnClick) TheBuyPopup().FadeOutBuyButton();
  } else if (opening) {
    opening->SaveCurrenciesAndCardsBeforeShow();
  }
  // Shop sets the quantity before this hook and clears it before the outcome hooks, so the flight
  // and the provisional count must take it here; later it reads 0.
  if (m_content && m_spawnAndDirectVFX) m_content->PrepareFlight(*m_spawnAndDirectVFX, Item(), QuantityInFlight());
  if (m_limitedPurchaseState && Item().PurchaseLimit()) m_limitedPurchaseState->FakeUpdateLimit(QuantityInFlight());
}

void ZarnItemShopUI::OnShopComplete(const SDK::ItemCollection& items) {
  if (ResponsePopup* response = ResponsePopup::Instance()) response->Hide();
  ZarnShopBuyPopup& popup = TheBuyPopup();
  if (m_showPleaseWait) popup.DeactivateLoading();
  ShowPurchaseLimit();

  if (OpensAsChest()) {
    if (popup.IsShowing(Item().ItemId())) popup.Hide();
    // If all that a bundle brought is currency, the opening begun in OnShopStart is called off. An
    // empty result does not count as currency and goes to ShowReward.
    if (StoreUtilities::IsBundle(Item()) && StoreUtilities::ContainsOnlyCurrency(items)) {
      GiveUpOpening();
    } else {
      const std::string chestId = StoreUtilities::GetChestId(Item());
      Ref(ZarnChestRewardsUI::Instance())->ShowReward(items, chestId.empty() ? Item().ItemId() : chestId);
    }
  } else {
    Celebrate();
  }

  SDK::User& user = SDK::SignedInUser();
  user.SetCurrentDeckIndex(user.CurrentDeckIndex());
}

void ZarnItemShopUI::Celebrate() {
  WWiseManager::Play(WWiseManager::UiSounds::UIPurchaseItem);
  ZarnShopBuyPopup& popup = TheBuyPopup();
  if (m_spawnAndDirectVFX) {
    m_spawnAndDirectVFX->SetSpawnPosition(popup.GetObject());
    m_spawnAndDirectVFX->SpawnAndFollowTarget();
  }
  // The sound and the flight also come when the player has left this item's popup; only the steps
  // below change what the popup shows.
  if (!popup.IsShowing(Item().ItemId())) return;
  popup.UpdateLimitPurchase(Item());
  if (m_shouldHideAfterBuyBtnClick) {
    popup.FadeInBuyButton();
  } else {
    popup.ShowInnerCelebrationVFX("Store/ShopResult_Success_Short", Item().ItemId(), [&popup] { popup.Hide(); });
  }
}

// Undoes what OnShopStart did, by the same split: a virtual item has its idle chest on screen,
// which must close, while any other has only a saved state to drop. Change both together.
void ZarnItemShopUI::GiveUpOpening() {
  if (ZarnChestRewardsUI* opening = ZarnChestRewardsUI::Instance()) {
    Item().IsVirtualItem() ? opening->Close() : opening->ResetSavedCurrenciesAndCards();
  }
}

void ZarnItemShopUI::OnShopFailed(PurchaseStatus status) {
  ZarnShopBuyPopup& popup = TheBuyPopup();
  if (m_showPleaseWait) popup.DeactivateLoading();
  if (OpensAsChest()) GiveUpOpening();
  if (m_spawnAndDirectVFX) m_spawnAndDirectVFX->DestroySpawnedObjects();
  ShowPurchaseLimit();
  if (popup.IsShowing(Item().ItemId())) popup.Hide();  // and not another item's, opened meanwhile

  const Ref response = ResponsePopup::Instance();
  // Lack of funds gets no error text: the message gives way to the popup for the currency in which
  // this item is priced.
  if (status != PurchaseStatus::FailedInsufficientFunds) return response->Show(ResultText(status), true);
  response->Hide();
  ZarnShopBuyCurrencyPopup::ShowFor(StoreUtilities::GetVirtualCurrency(Item()));
}

// The item is the copy taken when the purchase began, so listeners get what was bought even if the
// cell has been given another since.
void ZarnItemShopUI::OnShopCompleteDetails(const SDK::CoreStoreItem& item, PurchaseStatus status) {
  OnShopCompleteEvent.Raise(item, status);
}

}  // namespace Kalvon::ZarnVorda
