/*
 * Fills a panel with one text slot for each rarity that a bundle can give. SetContent recycles the
 * earlier slots, then asks the subclass through SlotFor which template and parent a rarity uses.
 * One subclass puts them all under one shared parent, the other looks up a complete slot record in
 * its list.
 */
#include "client/screens/store/rarity_panels.h"

#include "client/screens/store/drop_slots.h"
#include "client/ui/text/zarn_loc.h"

namespace Kalvon::ZarnVorda {

void ZarnCardRarityPrefab::Describe(engine::Fields& fields) {
  fields("rarity, prefab, parent, useProbabilityDrop", rarity, prefab, parent, useProbabilityDrop);
}

DEFINE_FIELDS(RarityPanel, Component, m_color);

void RarityPanel::SetContent(const GameItemDictionary<std::string>& cardRarityDrop) {
  for (auto& [rarity, pool] : m_pools) pool.RecycleAll();
  for (const auto& [rarity, drop] : cardRarityDrop) {
    const std::optional<ZarnCardRarityPrefab> slot = drop.MaxAmount() > 0 ? SlotFor(rarity) : std::nullopt;
    if (!slot) continue;
    // try_emplace leaves an existing pool alone, so a rarity keeps the template with which its
    // pool was first made.
    ZarnObjectPool& pool = m_pools.try_emplace(rarity, slot->prefab).first->second;
    DropInfo shown = TopAmountIfUnsure(drop);
    if (!slot->useProbabilityDrop) shown.maybe = 0;
    // A minimum of 0 means that nothing is certain, so the slot gets the "chanceOf" title; a
    // minimum of 1 gets none.
    const std::string title = drop.min < 1 ? ZarnLoc::GetStoreLoc("chanceOf") : "";
    ShowRarityDrop(pool.Instantiate<ZarnCurrencyText>(slot->parent), rarity, shown, *m_color, title);
  }
}

DEFINE_FIELDS(CardRarityContent, RarityPanel, m_cardRarityPrefabList, m_mainCardDropContent);

std::optional<ZarnCardRarityPrefab> CardRarityContent::SlotFor(const std::string& rarity) const {
  const auto found = m_cardRarityPrefabList.find(rarity);
  if (found == m_cardRarityPrefabList.end()) return std::nullopt;
  return ZarnCardRarityPrefab{rarity, found->second, m_mainCardDropContent, true};
}

DEFINE_FIELDS(ZarnCardRarityContent, RarityPanel, m_cardRarityPrefabList);

std::optional<ZarnCardRarityPrefab> ZarnCardRarityContent::SlotFor(const std::string& rarity) const {
  const auto found = std::ranges::find(m_cardRarityPrefabList, rarity, &ZarnCardRarityPrefab::rarity);
  return found == m_cardRarityPrefabList.end() ? std::nullopt : std::optional(*found);
}

}  // namespace Kalvon::ZarnVorda
