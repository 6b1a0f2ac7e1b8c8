/*
 * Fills a panel with pooled slots for what a chest or bundle can give. Each call takes back the
 * old slots, looks up the style, and then adds rarities, currencies, sure cards and a card count
 * as the style and the caller allow. Groups start hidden and are shown by the first slot put into
 * them, so an empty one stays hidden. The second form reuses this run through virtual methods,
 * sorting rarities into sure and possible ones and placing its labels once both are counted.
 */
#include "client/screens/store/chest_contents_panel.h"

#include "client/screens/cards/card_cell.h"
#include "client/screens/store/bundle_contents.h"
#include "client/screens/store/bundle_styles.h"
#include "client/screens/store/drop_slots.h"
#include "client/ui/common/views.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnChestPopupContent, Component, m_resourceSlot, m_raritySlot, m_cardSlot, m_cardRarityInfo,
              m_resourcesContent, m_cardDropContent, m_bundleContext, m_showRarityCounter, m_color);

void ZarnChestPopupContent::ProcessBundleContent(const ZarnBundleContent& content, const std::string& chestId,
                                                 bool showSpecificCardDrops) {
  // Built at the first use and kept, so filling the panel does not depend on its having woken.
  if (!m_pools) {
    m_pools =
        Pools{ZarnObjectPool(m_resourceSlot, 2, 3), ZarnObjectPool(m_raritySlot, 3, 4), ZarnObjectPool(m_cardSlot)};
  }
  // The slots go back before new ones are taken, or the old content would stay beside the new.
  DestroyCurrentChestContent();
  const ZarnBundleStyleInfo style = StyleOf(content, chestId);

  SetCardRarityInfoActive(false);
  if (style.showCardRarityDrops) {
    for (const auto& [rarity, drop] : content.cardRarity) CreateRaritySlot(rarity, drop);
  }
  for (const auto& [currency, drop] : content.currency) AddResourceSlot(currency, currency, drop);

  // A virtual call: the second form also shows its empty card spaces here, until a sure card hides
  // them.
  SetCardDropContentActive(false);
  // The table and the panel's own field must both allow the counter.
  const bool countsAllCards = style.showRarityCounter && m_showRarityCounter;
  if (showSpecificCardDrops && style.showSecureCardDrops) AddSureCards(content);
  if (countsAllCards) {
    AddCardCount(content.AllCardsRarityDropInfo());
  } else if (!showSpecificCardDrops) {
    // With the counter off, named cards that are not shown one by one are still summed up: three
    // of them give one slot for 3. If the caller asked for single cards, no count is added.
    AddCardCount({content.GuaranteedCards(), 0});
  }
}

void ZarnChestPopupContent::DestroyCurrentChestContent() {
  // Before the first content there are no pools, and so nothing to take back.
  if (!m_pools) return;
  for (ZarnObjectPool* pool : {&m_pools->resources, &m_pools->rarities, &m_pools->cards}) pool->RecycleAll();
}

ZarnBundleStyleInfo ZarnChestPopupContent::StyleOf(const ZarnBundleContent& content, const std::string& chestId) const {
  const BundleUtils& bundles = BundleUtils::Instance();
  // The key is translated across: a bundle that stands for a chest is looked up by the chest's id,
  // and a given chest id by its bundle's. An unknown chest gives an empty key, and with it the
  // style that shows everything.
  const std::string key = chestId.empty()
                              ? bundles.TryConvertBundleIdToChestId(content.bundleId).value_or(content.bundleId)
                              : bundles.GetBundleIdFromChestId(chestId);
  return ZarnBundleStyleUtil::Instance().GetBundleStyleInfo(key, m_bundleContext);
}

void ZarnChestPopupContent::CreateRaritySlot(const std::string& rarity, DropInfo drop) {
  AddRaritySlot(*m_cardRarityInfo, rarity, drop);
}

// Needs the pools, so it may run only from ProcessBundleContent onwards. The parent is shown here
// because both groups are hidden before filling.
void ZarnChestPopupContent::AddRaritySlot(Object& parent, const std::string& rarity, DropInfo drop) {
  parent.SetActive(true);
  ShowRarityDrop(m_pools->rarities.Instantiate<ZarnCurrencyText>(parent), rarity, drop, *m_color);
}

void ZarnChestPopupContent::AddResourceSlot(std::string_view titleKey, std::string_view iconId, DropInfo drop) {
  ShowResourceDrop(m_pools->resources.Instantiate<ZarnCurrencyText>(m_resourcesContent), titleKey, iconId, drop);
}

void ZarnChestPopupContent::AddCardCount(DropInfo drop) {
  // The count stands among the currencies as one more resource slot. A maximum of 0 gets no slot.
  drop.MaxAmount() == 0 ? SetCardRarityInfoActive(false) : AddResourceSlot("cards", "Card", drop);
}

void ZarnChestPopupContent::AddSureCards(const ZarnBundleContent& content) {
  for (const auto& [card, drop] : content.cards) {
    // The tally also holds cards that only may come, and these are left out. A sure card gets one
    // slot whatever its number, so a minimum of 3 still adds one.
    if (drop.min < 1) continue;
    SetCardDropContentActive(true);
    auto& slot = m_pools->cards.Instantiate<ZarnSelectableItem>(m_cardDropContent);
    slot.UpdateContent(card, false);
    slot.SetContentForRewardsUI();
    // Set after SetContentForRewardsUI, so that both parts end up shown whatever that call did to
    // them.
    SetShown(slot.CardContent().m_positionBg, true);
    SetShown(slot.CardContent().m_energyIcon, true);
  }
}

// ---- Sure and possible apart

DEFINE_FIELDS(ZarnChestPopupInfoContent, ZarnChestPopupContent, m_guaranteedLabelUpperCenter, m_guaranteedLabelLower,
              m_chanceOfLabelUpperCenter, m_chanceOfLabelLower, m_chanceOfContainer, m_emptyCardSpaces);

void ZarnChestPopupInfoContent::ProcessBundleContent(const ZarnBundleContent& content, const std::string& chestId,
                                                     bool showSpecificCardDrops) {
  m_chanceOfContainer->SetActive(false);
  // Reset before the base method, which raises both counts through CreateRaritySlot. The labels
  // depend on the totals and so come after it.
  m_guaranteedCardAmount = m_chanceOfCardAmount = 0;
  ZarnChestPopupContent::ProcessBundleContent(content, chestId, showSpecificCardDrops);
  PlaceLabels();
}

void ZarnChestPopupInfoContent::SetCardDropContentActive(bool active) {
  ZarnChestPopupContent::SetCardDropContentActive(active);
  SetShown(m_emptyCardSpaces, !active);
}

void ZarnChestPopupInfoContent::CreateRaritySlot(const std::string& rarity, DropInfo drop) {
  // A minimum of 1 puts the rarity in the sure group even if more may come; a minimum of 0 puts it
  // among the chances.
  const bool isSure = drop.min > 0;
  ++(isSure ? m_guaranteedCardAmount : m_chanceOfCardAmount);
  AddRaritySlot(isSure ? *m_cardRarityInfo : *m_chanceOfContainer, rarity, TopAmountIfUnsure(drop));
}

// A full group leaves no room for a label beside it.
void ZarnChestPopupInfoContent::PlaceLabels() {
  // Compared with the number of rarity slots, not of cards: two rarities keep the lower label,
  // however many cards they stand for, and a third moves it to the upper centre. An empty group
  // counts as not full.
  constexpr int kCardMaxAmount = 3;
  SetShown(m_guaranteedLabelLower, m_guaranteedCardAmount < kCardMaxAmount);
  SetShown(m_guaranteedLabelUpperCenter, m_guaranteedCardAmount >= kCardMaxAmount);
  SetShown(m_chanceOfLabelLower, m_chanceOfCardAmount < kCardMaxAmount);
  SetShown(m_chanceOfLabelUpperCenter, m_chanceOfCardAmount >= kCardMaxAmount);
}

}  // namespace Kalvon::ZarnVorda
