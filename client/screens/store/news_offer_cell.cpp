/*
 * Sells one offer from inside an article or banner. OnWake ties the button to the base's
 * ShopAsync, and the OnShop methods handle the start, success and failure of the purchase. The
 * start puts up a loading message and, for a chest, has ZarnChestRewardsUI save currencies and
 * cards. Success hides the message and shows the reward, while failure, or destruction in the
 * middle of a purchase, cleans up through EndWaiting.
 */
#include "client/screens/store/news_offer_cell.h"

#include "client/app/services/menu_links.h"
#include "client/screens/cards/deck_screen_base.h"
#include "client/screens/chests/chest_rewards_screen.h"
#include "client/screens/news/news_view.h"
#include "client/screens/store/starter_pack.h"
#include "client/screens/store/store_assets.h"
#include "client/screens/store/store_items.h"
#include "client/screens/store/store_updater.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/response_popup.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/main_queue.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/saturate.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {

namespace {

constexpr double kLookSeconds = 0.7;

}  // namespace

DEFINE_FIELDS(ZarnStoreItemUI, StoreItemUIBase, m_storeItemButton, m_priceItemText, m_spawnAndDirectVFX);

void ZarnStoreItemUI::OnWake() {
  // A banner comes by itself, perhaps under a finger that is on its way to another button.
  OnTap(m_storeItemButton, *this, [this, shownSince = engine::Time().realTime] {
    // The time counts from OnWake, in real time: a tap after 0.5 seconds is dropped, one after 0.7
    // buys.
    if (engine::Time().realTime - shownSince >= kLookSeconds) ShopAsync();
  });
}

void ZarnStoreItemUI::OnDestroy() {
  // The cell can go while its purchase is still running, and the loading message would otherwise
  // stay up without it.
  if (IsBuying()) EndWaiting();
}

void ZarnStoreItemUI::FillData() {
  const auto [currency, amount] = Item().FirstPrice();
  m_priceItemText->SetValue(currency, SDK::Saturate(amount));
  LockPurchase();
}

void ZarnStoreItemUI::OnShopStart() {
  if (StarterPackOffer::IsOne(Item())) base::Detach(StarterPackOffer::Open());
  TellPlayer(ZarnLoc::GetTranslationOrDefault("Loading"), false);
  // The saving has to happen before the purchase changes what the player owns.
  if (OpensAsChest()) Ref(ZarnChestRewardsUI::Instance())->SaveCurrenciesAndCardsBeforeShow();
}

// Both instances are checked, unlike in OnShopComplete, as this also runs while the cell is being
// destroyed.
void ZarnStoreItemUI::EndWaiting() {
  if (ResponsePopup* response = ResponsePopup::Instance()) response->Hide();
  if (ZarnChestRewardsUI* opening = ZarnChestRewardsUI::Instance()) opening->ResetSavedCurrenciesAndCards();
}

void ZarnStoreItemUI::OnShopComplete(const SDK::ItemCollection& items) {
  Ref(ResponsePopup::Instance())->Hide();
  if (ManageDeckUI* decks = ManageDeckUI::Instance()) decks->UpdateContent();
  LockPurchase();
  if (OpensAsChest()) {
    Ref(ZarnChestRewardsUI::Instance())->ShowReward(items, AssetsUtils::GetPopupSpriteName(Item()));
  } else if (m_spawnAndDirectVFX) {
    m_spawnAndDirectVFX->SpawnAndFollowTarget();
  }
  base::Detach(SDK::RunningCore().NotificationTracker()->UpdateNotifications());
  // Raised last, since closing the article may take this cell with it.
  if (auto* article = GetObject().GetAbove<TitleNewsUIElement>()) article->EventCloseButtonPressed.Raise(*article);
}

void ZarnStoreItemUI::OnShopFailed(PurchaseStatus status) {
  EndWaiting();
  ShowFailure(status);
}

// Both strings are taken by value because the coroutine outlives the call while it waits from
// frame to frame; references could dangle by the second Open.
Task<> ZarnStoreItemUI::GoToStoreOnButtonClickAsync(std::string storeLink, std::string storeAddress) {
  Ref(ZarnDeepLink::Instance())->Open(storeAddress);
  while (StoreUpdater::IsLoading()) co_await base::MainQueue::NextFrame();
  Ref(ZarnDeepLink::Instance())->Open(storeLink);
}

}  // namespace Kalvon::ZarnVorda
