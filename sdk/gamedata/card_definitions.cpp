/*
 * Expands the card table into one template per card and level, and filters those templates by tag
 * and level. CardDefinitions owns the templates; the lists it hands out hold bare pointers, valid
 * as long as it lives. The templates in turn point into the GameplayGameData, which must outlive
 * them and must have been through InitializeReferences, since the level range comes from the
 * rarity.
 */
#include "sdk/gamedata/card_definitions.h"

namespace Kalvon::SDK {
namespace {

template <class Test>
CardTemplates Where(const CardTemplates& cards, Test test) {
  CardTemplates kept;
  std::ranges::copy_if(cards, std::back_inserter(kept), test);
  return kept;
}

// For each card the template whose level comes before all others in this order.
template <class Order>
CardTemplates FirstLevels(const CardTemplates& cards, Order order) {
  // The first pass finds the winning level for each card name, the second keeps the templates at
  // that level, which preserves the order of the input. With std::less, levels 3, 1, 2 of a card
  // leave 1; with std::greater they leave 3.
  std::map<std::string_view, std::int32_t> levels;
  for (const CardTemplate* card : cards) {
    auto [level, isNew] = levels.emplace(card->CardName(), card->Level());
    if (order(card->Level(), level->second)) level->second = card->Level();
  }
  return Where(cards, [&](const CardTemplate* card) { return levels[card->CardName()] == card->Level(); });
}

}  // namespace

const UpgradeRequirement* CardTemplate::NextUpgradeCost() const {
  // Costs are looked up by the level to be reached: with a highest level of 5, level 4 asks for
  // the cost of 5, and level 5 gives null.
  return m_level < m_data->MaxDefinedLevel() ? m_data->rarity->upgrade.GetUpgradeCost(m_level + 1) : nullptr;
}

std::string CardTemplate::ToString() const { return fmt::format("{}_{}", CardName(), Level()); }

DeployableUnitTemplate::DeployableUnitTemplate(const CardUnitsData& unit, std::int32_t level)
    : m_cardUnit(&unit), m_level(level) {
  const auto& levels = unit.unit->levelsData;
  // Requires unit.unit to be set. Without a row for this level m_levelData stays null.
  if (auto found = std::ranges::find(levels, level, &UnitLevelData::level); found != levels.end()) m_levelData = *found;
}

CardTemplates GetCardTemplateByMinLevel(const CardTemplates& cards) { return FirstLevels(cards, std::less()); }

CardTemplates GetCardTemplateByMaxLevel(const CardTemplates& cards) { return FirstLevels(cards, std::greater()); }

CardTemplates GetCardTemplateByLevel(const CardTemplates& cards, std::int32_t level) {
  return Where(cards, [&](const CardTemplate* card) { return card->Level() == level; });
}

CardDefinitions::CardDefinitions(const GameplayGameData& cards, const Builder& createCardTemplate) {
  for (const CardGameData& card : cards.Data()) {
    // Both ends count: a rarity from 3 to 5 gives three templates. Going upwards is what puts the
    // lowest level first in m_byName.
    for (std::int32_t level = card.MinDefinedLevel(); level <= card.MaxDefinedLevel(); ++level) {
      m_owned.push_back(createCardTemplate ? createCardTemplate(card, level)
                                           : std::make_unique<CardTemplate>(card, level));
      // The address stays good while m_owned grows, because only the unique_ptrs move, not the
      // templates.
      m_all.push_back(m_owned.back().get());
      m_byName[card.name].push_back(m_all.back());
    }
  }
}

const CardTemplate* CardDefinitions::GetCardTemplate(std::string_view cardName, std::int32_t level) const {
  if (auto card = m_byName.find(cardName); card != m_byName.end()) {
    auto found = std::ranges::find(card->second, level, &CardTemplate::Level);
    if (found != card->second.end()) return *found;
  }
  Logger::LogError("Failed to find card: {} {}", cardName, level);
  return nullptr;
}

const CardTemplate* CardDefinitions::GetCardTemplate(std::string_view cardName) const {
  auto card = m_byName.find(cardName);
  // A name enters the map only together with a template, so its list is never empty and front() is
  // the lowest level.
  return card == m_byName.end() ? nullptr : card->second.front();
}

CardTemplates CardDefinitions::GetCardTemplateByTagAllLevels(std::span<const std::string> tags) const {
  return Where(m_all, [&](const CardTemplate* card) {
    return std::ranges::any_of(tags, [&](const std::string& tag) { return card->Data().HasTag(tag); });
  });
}

CardTemplates CardDefinitions::GetCardTemplateByTagMinLevel(std::span<const std::string> tags,
                                                            std::int32_t minLevel) const {
  // The limit is applied before the lowest level is picked: levels 1 to 5 with minLevel 3 give 3.
  // The other order would pick 1 and then drop the card.
  return GetCardTemplateByMinLevel(
      Where(GetCardTemplateByTagAllLevels(tags), [&](const CardTemplate* card) { return card->Level() >= minLevel; }));
}

CardTemplates CardDefinitions::GetCardTemplateByTagMaxLevel(std::span<const std::string> tags,
                                                            std::int32_t maxLevel) const {
  // Likewise, levels 1 to 5 with maxLevel 3 give 3, and a card that starts at 4 is left out.
  return GetCardTemplateByMaxLevel(
      Where(GetCardTemplateByTagAllLevels(tags), [&](const CardTemplate* card) { return card->Level() <= maxLevel; }));
}

}  // namespace Kalvon::SDK
