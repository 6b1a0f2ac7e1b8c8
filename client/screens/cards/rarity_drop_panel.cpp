/*
 * Fills the panel with one text for each dropped rarity that has an entry in the configured list.
 * Each call first recycles what the pools gave out, so repeated calls reuse texts instead of
 * adding more.
 */
#include "client/screens/cards/rarity_drop_panel.h"

#include "client/screens/store/drop_slots.h"

namespace Kalvon::ZarnVorda {

void ZarnCardRarityPrefab::Describe(engine::Fields& fields) {
  fields("rarity, prefab, parent, useProbabilityDrop", rarity, prefab, parent, useProbabilityDrop);
}

DEFINE_FIELDS(ZarnCardRarityContent, Component, m_cardRarityPrefabList, m_color);

void ZarnCardRarityContent::SetContent(const GameItemDictionary<std::string>& cardRarityDrop) {
  for (auto& [rarity, pool] : m_pools) pool.RecycleAll();
  for (const auto& [rarity, drop] : cardRarityDrop) {
    const auto kind = std::ranges::find(m_cardRarityPrefabList, rarity, &ZarnCardRarityPrefab::rarity);
    if (kind == m_cardRarityPrefabList.end()) continue;
    // The pool is made from the rarity's prefab the first time that rarity is shown, and found
    // again after that.
    ZarnObjectPool& pool = m_pools.try_emplace(rarity, kind->prefab->GetObject()).first->second;
    DropInfo shown = TopAmountIfUnsure(drop);
    if (!kind->useProbabilityDrop) shown.maybe = 0;
    ShowRarityDrop(pool.Instantiate<ZarnCurrencyText>(kind->parent), rarity, shown, *m_color);
  }
}

}  // namespace Kalvon::ZarnVorda
