/*
 * Fills the panels of special offers from the content of the item's bundle. SetContent in the base
 * keeps the item, writes the description and the remaining time, and hands the bundle content to
 * the subclass, which spreads cards, currencies and rarities over the places that the layout
 * names. The kept item serves to fill the panel again when the language changes, while a routine
 * started on enabling renews the countdown.
 */
#include "client/screens/store/special_offer.h"

#include "client/screens/cards/card_cell.h"
#include "client/screens/store/rarity_panels.h"
#include "client/screens/store/store_cell_base.h"
#include "client/screens/store/store_items.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/engine/services/localization.h"
#include "sdk/gamedata/card_definitions.h"
#include "sdk/store/core_store.h"

namespace Kalvon::ZarnVorda {
namespace {

using OfferTemplate = ZarnSpecialOfferTemplate;

// Without byRarity all cards share one list. With it, a rarity other than these three has no list,
// and the caller logs the card as missing.
const OfferTemplate::Cells* CellsFor(const OfferTemplate::CardCells& cells, const std::string& rarity) {
  if (!cells.byRarity) return &cells.any;
  return rarity == "Common" ? &cells.common : rarity == "Rare" ? &cells.rare : rarity == "Epic" ? &cells.epic : nullptr;
}

void PlaceOfferedCards(const OfferTemplate::CardCells& cells, const ZarnBundleContent& content, bool sureOnes) {
  if (!cells.fill) return;
  // Counts the cells taken in each list, so cards fill a list from its front. With two rare cells,
  // the third rare card finds used at 2 and is logged instead of written past the end.
  std::map<const OfferTemplate::Cells*, std::size_t> used;
  for (const auto& [card, drop] : content.cards) {
    // Each call places one half of the cards: those with a minimum above 0, or those that are only
    // possible.
    if ((drop.min > 0) != sureOnes) continue;
    const OfferTemplate::Cells* list = CellsFor(cells, card->Data().rarity->id);
    if (list && used[list] < list->size()) {
      (*list)[used[list]++]->UpdateContent(card, false);
    } else {
      Logger::LogError("Missing selectable item for card rarity in special offer");
    }
  }
}

void SetLabelCurrencyValue(const OfferTemplate::CurrencyLabel& place, const DropInfo* drop) {
  if (!place.label || !drop) return;
  const std::string suffix = place.suffixKey.empty() ? "" : ZarnLoc::GetTranslationOrDefault(place.suffixKey);
  // With the prefix "x", a minimum of 100 and a maximum of 150, a label that shows ranges reads
  // "x100 - 150", and one that does not reads "x100". The suffix follows after a space.
  place.label->text = place.useProbabilityDrop && drop->maybe != 0
                          ? fmt::format("{}{} - {} {}", place.prefix, drop->min, drop->MaxAmount(), suffix)
                          : fmt::format("{}{} {}", place.prefix, drop->min, suffix);
}

}  // namespace

DEFINE_FIELDS(ZarnSpecialOffer, ShopContent, m_remainingTime, m_descriptionLabel);

void ZarnSpecialOffer::OnStart() {
  engine::Localization::Changed().Add(*this, [this] {
    // Works on a copy, because SetContent assigns its argument to m_coreStoreItem and would
    // otherwise be handed that very member. Before the first SetContent there is nothing to
    // redraw.
    if (const std::optional<SDK::CoreStoreItem> item = m_coreStoreItem) SetContent(*item);
  });
}

void ZarnSpecialOffer::SetContent(const SDK::CoreStoreItem& item) {
  m_coreStoreItem = item;
  SetCountdown();
  if (m_descriptionLabel) m_descriptionLabel->text = ZarnLoc::GetStoreItemDescription(item);
  const BundleContentPtr content = BundleUtils::Instance().GetBundleContent(item);
  SetSpecialOfferContent(item, content ? *content : ZarnBundleContent());
}

Routine ZarnSpecialOffer::CountDown() {
  // Without a time label the routine ends at once.
  while (m_remainingTime) {
    SetCountdown();
    co_await engine::RealSeconds{1};
  }
}

void ZarnSpecialOffer::SetCountdown() {
  // The store is looked up through the cell above this panel at each call. Outside a cell, or
  // before the cell has its store, the label keeps its text; a store without a closing time
  // empties it.
  const auto* cell = GetObject().GetAbove<StoreItemUIBase>();
  if (!cell || !cell->CoreStore()) return;
  const SDK::CoreStore& store = *cell->CoreStore();
  SetText(m_remainingTime, store.HasClosingTime() ? ZarnLoc::GetOfferRemainingTime(store) : "");
}

void ZarnSpecialOfferTemplate::CardCells::Describe(engine::Fields& fields) {
  fields("fill, byRarity, common, rare, epic, any", fill, byRarity, common, rare, epic, any);
}

DEFINE_FIELDS(ZarnSpecialOfferTemplate, ZarnSpecialOffer, m_secureCards, m_maybeCards, m_coins, m_gems,
              m_cardRarityContent);

void ZarnSpecialOfferTemplate::SetSpecialOfferContent(const SDK::CoreStoreItem&, const ZarnBundleContent& content) {
  PlaceOfferedCards(m_secureCards, content, true);
  PlaceOfferedCards(m_maybeCards, content, false);
  SetLabelCurrencyValue(m_coins, content.currency.Find(StoreUtilities::kCoinID));
  SetLabelCurrencyValue(m_gems, content.currency.Find(StoreUtilities::kGemID));
  if (m_cardRarityContent) m_cardRarityContent->SetContent(content.cardRarity);
}

}  // namespace Kalvon::ZarnVorda
