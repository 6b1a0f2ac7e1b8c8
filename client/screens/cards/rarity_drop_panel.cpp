#include "client/screens/cards/rarity_drop_panel.h"

#include "client/screens/common/currency_text.h"
#include "client/ui/text/zarn_loc.h"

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
    ZarnObjectPool& pool = m_pools.try_emplace(rarity, kind->prefab->GetObject()).first->second;
    auto& slot = pool.Instantiate<ZarnCurrencyText>(kind->parent);

    const int max = drop.MaxAmount(), min = drop.min < 1 ? max : drop.min;
    const std::string subtitle = ZarnLoc::GetCardRarityLoc(rarity, max), icon = "Card" + rarity;
    if (kind->useProbabilityDrop && min != max) {
      slot.SetValue("", subtitle, icon, min, max);
    } else {
      slot.SetValue("", subtitle, icon, min);
    }
    slot.SetIconColor(m_color->GetColorById(rarity));
    slot.SetLabelColor(m_color->GetColorById(rarity));
  }
}

}  // namespace Kalvon::ZarnVorda
