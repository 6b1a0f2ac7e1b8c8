/*
 * Writes the ribbons and the purchase counter that lie over a store cell. Ribbons are driven by
 * the item's custom data: the presence of a key shows the object, and its value becomes the text,
 * which is written again when the language changes. The counter keeps the numbers it shows, so
 * that it can be advanced without asking for the item again.
 */
#include "client/screens/store/cell_marks.h"

#include "client/screens/store/store_items.h"
#include "client/screens/store/store_section.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/json_tools.h"
#include "platform/engine/services/localization.h"
#include "sdk/store/core_store_item.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnItemShopRibbonUI, Component, m_background, m_text, m_oldValueText, m_ribbonAppendix);

void ZarnItemShopRibbonUI::CheckForCustomRibbons(const SDK::CoreStoreItem& item) {
  const base::Value* term = item.CustomData().Find("CustomRibbonText");
  // Both ribbon checks switch this same object, so if both are called, the later one decides
  // whether it shows.
  SetActive(term);
  if (!term) return;
  ShowLabel("", ZarnLoc::kStoreCategory + TextOf(*term));
  // A missing or unreadable colour leaves the background as it is.
  if (const auto colour = engine::ParseColour(TextOf(item.CustomData()["CustomRibbonColor"]))) {
    m_background->colour = *colour;
  }
}

void ZarnItemShopRibbonUI::CheckForDiscountRibbons(const SDK::CoreStoreItem& item) {
  const base::Value* discount = item.CustomData().Find("DiscountRibbon");
  SetActive(discount);
  if (!discount) return;
  // A value of 30 gives "30 % ", then the appendix, then the translated term.
  ShowLabel(TextOf(*discount) + " % " + m_ribbonAppendix, ZarnLoc::kDiscountRibbonKey);

  const base::Value* oldPrice = item.CustomData().Find("DiscountOldValueRibbon");
  const std::string currency = StoreUtilities::GetVirtualCurrency(item);
  SetShown(m_oldValueText, oldPrice);
  if (m_oldValueText && oldPrice && !currency.empty()) m_oldValueText->SetValue(currency, IntOf(*oldPrice).value_or(0));
}

void ZarnItemShopRibbonUI::ShowLabel(std::string before, std::string term) {
  // The closure outlives this call, so it copies both strings. It holds the term, not its
  // translation, to be able to look it up again in a new language.
  auto write = [=, this] { m_text->text = before + ZarnLoc::GetTranslationOrDefault(term); };
  write();
  m_language = engine::Localization::Changed().Add(write);
}

DEFINE_FIELDS(ZarnLimitedPurchaseItemUI, Component, m_onLimitedPurchase, m_currentPurchaseCount, m_onMaxLimitPurchase,
              m_countSeparator);

void ZarnLimitedPurchaseItemUI::SetupLimit(const SDK::CoreStoreItem& item) {
  // The item must have a purchase limit, as value() does not allow for a missing one.
  SetLimit(StoreUtilities::GetPurchasesMade(item), item.PurchaseLimit().value().maxLimit);
  // The counts are not compared here: even at "5 / 5" this sets the ordinary state, and the
  // sold-out one takes a call of ActivateMaxLimitPurchase.
  ActivateLimitPurchase();
}

void ZarnLimitedPurchaseItemUI::SetLimit(int bought, int maxAvailable) {
  // Kept for FakeUpdateLimit: after "2 / 5", adding 1 gives "3 / 5".
  m_bought = bought;
  m_maxAvailable = maxAvailable;
  SetText(m_currentPurchaseCount, fmt::format("{}{}{}", bought, m_countSeparator, maxAvailable));
}

DEFINE_FIELDS(ZarnLimitedPurchaseItemUIWelcomeOffer, ZarnLimitedPurchaseItemUI);

// Does not call the base method, so the sold-out state objects are left alone and the cell and its
// section are hidden instead.
void ZarnLimitedPurchaseItemUIWelcomeOffer::ActivateMaxLimitPurchase() {
  SetActive(false);
  ZarnSectionStorePanel::SetEnclosingShown(GetObject(), false);
}

}  // namespace Kalvon::ZarnVorda
