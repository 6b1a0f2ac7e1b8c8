/*
 * Shows a store item with its texts, price, picture, badges and purchase counter, and sells it
 * through the base's ShopAsync. FillData sets what belongs to the item itself, while OnFrame keeps
 * refreshing what can change while the cell is visible: counter, segment lock and button. The
 * multi-purchase cell adds a second button that buys the whole available amount at once.
 */
#include "client/screens/store/plain_store_cells.h"

#include "client/app/core/app_core.h"
#include "client/screens/store/store_items.h"
#include "client/screens/store/store_screen.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/response_popup.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/saturate.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(StoreItemUI, StoreItemUIBase, m_nameItemText, m_descriptionItemText, m_segmentItemText, m_segment,
              m_storeItemButton, m_counterItemText, m_counterOK, m_priceItemText, m_itemImage, m_messageAvailable,
              m_messageNotAvailable, m_badgePosition, m_badges);

void StoreItemUI::OnWake() {
  OnTap(m_storeItemButton, *this, [this] { ShopAsync(); });
}

void StoreItemUI::FillData() {
  m_nameItemText->text = UnityCore::GetTranslation(Item());
  m_descriptionItemText->text = UnityCore::GetTranslation(Item(), "description");
  const auto [currency, amount] = Item().FirstPrice();
  m_priceItemText->SetValueCurrency(currency, SDK::Saturate(amount));
  SetImage();
  SetNotificationBadge();
  // Called directly so that counter, lock and button are right at once and don't wait for the next
  // frame.
  OnFrame();
}

void StoreItemUI::OnFrame() {
  // A frame can come before an item is set or when no core is there, and the three steps below
  // need both.
  if (!CoreStoreItem() || !SDK::Core::Instance()) return;
  SetCounter();
  SetSegment();
  LockPurchase();
}

void StoreItemUI::SetCounter() {
  // An item without a purchase limit counts as limit 0, which hides the counter.
  const int limit = Item().PurchaseLimit() ? Item().PurchaseLimit()->maxLimit : 0;
  m_counterItemText->SetActive(limit > 0);
  if (limit < 1) return;
  m_counterItemText->SetCounter(StoreUtilities::GetPurchasesMade(Item()), limit, m_counterOK,
                                ZarnLoc::GetTranslationOrDefault(m_messageAvailable),
                                ZarnLoc::GetTranslationOrDefault(m_messageNotAvailable));
}

void StoreItemUI::SetImage() {
  const std::optional<std::string> cardId = StoreUtilities::IsCard(Item());
  const engine::Asset<CardAssets> card = cardId ? Ref(UnityCore::Instance())->CardAssets()->GetAsset(*cardId) : nullptr;
  // The picture changes just for a card whose asset is found; otherwise the sprite stays as it is.
  if (card) m_itemImage->sprite = card->uiImage;
  Logger::Log("m_coreStoreItem.CatalogItem.ItemClass {} itemid {}", Item().CatalogItem().itemClass, Item().ItemId());
}

void StoreItemUI::SetNotificationBadge() {
  for (const auto& [key, badge] : m_badges) {
    // The key is noted in m_placedBadges when its badge is placed, so filling the cell again adds
    // no second copy. The data is checked first, so a key that is absent now can still get its
    // badge later.
    if (Item().CustomData().Find(key) && m_placedBadges.insert(key).second) engine::Copy(*badge, m_badgePosition);
  }
}

void StoreItemUI::SetSegment() {
  m_segment->SetActive(Item().IsLock());
  if (Item().IsLock()) m_segmentItemText->text = Item().Segment();
}

void StoreItemUI::OnShopStart() { TellPlayer(ZarnLoc::GetTranslationOrDefault("Loading")); }

void StoreItemUI::OnShopComplete(const SDK::ItemCollection& items) {
  // The loading message goes before the popup with the bought items comes up.
  Ref(ResponsePopup::Instance())->Hide();
  StoreUI::ShowPopup(items);
  base::Detach(SDK::RunningCore().NotificationTracker()->UpdateNotifications());
}

void StoreItemUI::OnShopFailed(PurchaseStatus status) { ShowFailure(status); }

DEFINE_FIELDS(StoreItemUIMultiPurchase, StoreItemUI, m_storeItemButtonPurchaseAll);

void StoreItemUIMultiPurchase::OnWake() {
  StoreItemUI::OnWake();
  // The amount is worked out at the tap, not at waking, so purchases made in between are taken
  // into account.
  OnTap(m_storeItemButtonPurchaseAll, *this, [this] { ShopAsync(StoreUtilities::GetAvailablePurchaseAmount(Item())); });
}

void StoreItemUIMultiPurchase::LockPurchase() {
  StoreItemUI::LockPurchase();
  // At an amount of 1 the ordinary button does the same, so this one appears from 2 upwards.
  SetShown(m_storeItemButtonPurchaseAll,
           Item().CanPurchase() && StoreUtilities::GetAvailablePurchaseAmount(Item()) > 1);
}

}  // namespace Kalvon::ZarnVorda
