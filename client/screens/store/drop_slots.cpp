#include "client/screens/store/drop_slots.h"

#include "client/ui/text/zarn_loc.h"

namespace Kalvon::ZarnVorda {
namespace {

void ShowDropAmount(ZarnCurrencyText& slot, std::string_view title, std::string_view subtitle, std::string_view iconId,
                    DropInfo drop) {
  if (drop.maybe > 0) return slot.SetValue(title, subtitle, iconId, drop.min, drop.MaxAmount());
  slot.SetValue(title, subtitle, iconId, drop.min);
}

}  // namespace

void ShowResourceDrop(ZarnCurrencyText& slot, std::string_view titleKey, std::string_view iconId, DropInfo drop) {
  ShowDropAmount(slot, ZarnLoc::GetTranslationOrDefault(titleKey), "", iconId, drop);
  slot.SetIconColor({1, 1, 1, 1});
}

void ShowRarityDrop(ZarnCurrencyText& slot, const std::string& rarity, DropInfo drop, const ZarnUIColor& colours) {
  ShowDropAmount(slot, "", ZarnLoc::GetCardRarityLoc(rarity, drop.MaxAmount()), "Card" + rarity, drop);
  slot.SetIconColor(colours.GetColorById(rarity));
  slot.SetLabelColor(colours.GetColorById(rarity));
}

DEFINE_FIELDS(CardRarityContent, Component, m_cardRarityPrefabList, m_mainCardDropContent, m_color);

void CardRarityContent::SetContent(const GameItemDictionary<std::string>& cardRarityDrop) {
  for (const auto& [rarity, slot] : m_cardRarityPrefabList)
    m_pools.try_emplace(rarity, slot).first->second.RecycleAll();
  for (const auto& [rarity, drop] : cardRarityDrop) {
    auto pool = m_pools.find(rarity);
    if (pool == m_pools.end()) continue;
    ShowRarityDrop(pool->second.Instantiate<ZarnCurrencyText>(m_mainCardDropContent), rarity, TopAmountIfUnsure(drop),
                   *m_color);
  }
}

}  // namespace Kalvon::ZarnVorda
