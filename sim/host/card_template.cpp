/*
 * Builds the app's football cards from the game data and turns them into assets for a match. A
 * template reads its own fields and makes one entity for each unit row, with attributes grown to
 * the card's level. CreateCardDefinitions supplies the factory for templates, and CreateCardAsset
 * copies a finished one into an asset. Template and asset find each other through the name from
 * ToString and a plain pointer.
 */
#include "sim/host/card_template.h"

#include "sdk/gamedata/game_data.h"

namespace Kalvon::ZarnVorda {
namespace {

ZarnEntity EntityOfCard(const SDK::DeployableUnitTemplate& unit, const LevelGrowth& growth) {
  enum class ZarnEntityType { Unit, Spell };
  std::int32_t type = 0;
  SDK::Read(unit.UnitData().sourceData, "type", type, base::EOnNotFound::LogError);

  ZarnEntity entity;
  // Type 0 is a unit. Other entities keep empty attributes, which GetUnitAttributes reports as
  // null.
  if (static_cast<ZarnEntityType>(type) == ZarnEntityType::Unit) {
    entity.attributes.emplace(unit.UnitData().sourceData, growth, unit.Level());
  }
  const SDK::CardUnitsData& row = unit.CardUnit();  // in tenths of a field unit
  // Converted before dividing, so the fraction survives: 15 becomes 1.5, where whole numbers would
  // give 1.
  entity.deploymentPositionOffset = {FP(row.deploymentPositionOffsetX) / 10, FP(row.deploymentPositionOffsetY) / 10};
  entity.assetId = unit.UnitData().visualAssetId;
  return entity;
}

}  // namespace

ZarnCardTemplate::ZarnCardTemplate(const SDK::CardGameData& data, std::int32_t level, const SDK::GameData& gameData)
    : CardTemplate(data, level) {
  std::int32_t category = 0;
  SDK::Read(data.sourceData, "category", category, base::EOnNotFound::LogError);
  m_category = static_cast<ZarnCardCategory>(category);
  SDK::Read(data.sourceData, "FullName", m_fullName, base::EOnNotFound::LogError);
  SDK::Read(data.sourceData, "OnFieldName", m_onFieldName, base::EOnNotFound::LogError);

  const LevelGrowth growth = LevelGrowth::Read(gameData.sourceData["generalParameters"]);
  // Keeps the order of the data's rows, on which GetEntity and GetUnitAttributes depend.
  for (const SDK::CardUnitsData* unit : data.units) m_entities.push_back(EntityOfCard({*unit, level}, growth));
}

const ZarnEntity* ZarnCardTemplate::GetEntity(int index) const {
  // A negative index becomes a huge number in the cast and so gives null as well.
  return static_cast<std::size_t>(index) < m_entities.size() ? &m_entities[static_cast<std::size_t>(index)] : nullptr;
}

const UnitAttributes* ZarnCardTemplate::GetUnitAttributes() const {
  const ZarnEntity* first = GetEntity(0);
  // Looks no further than the first entity, even if a later one is a unit. The pointer leads into
  // this template and lives as long as it does.
  return first && first->attributes ? &*first->attributes : nullptr;
}

const ZarnCardAsset* ZarnCardTemplate::Asset() const { return AssetDatabase::Find<ZarnCardAsset>(ToString()); }

const ZarnCardTemplate* ZarnCardTemplate::Of(const CardData* asset) { return asset ? asset->cardTemplate : nullptr; }

SDK::CardDefinitions CreateCardDefinitions(const SDK::GameData& gameData) {
  return SDK::CardDefinitions(gameData.cardData, [&](const SDK::CardGameData& card, std::int32_t level) {
    // Making this class here is what lets the dynamic_cast in Of succeed.
    return std::make_unique<ZarnCardTemplate>(card, level, gameData);
  });
}

std::shared_ptr<ZarnCardAsset> CreateCardAsset(const ZarnCardTemplate& card) {
  auto asset = std::make_shared<ZarnCardAsset>();
  // Asset() searches by this same text, so the two have to change together.
  asset->guid = card.ToString();
  asset->cardTemplate = &card;
  // Without the clamp the cast would wrap: a cost of 300 would become 44 instead of 255.
  asset->manaCost = static_cast<std::uint8_t>(std::clamp(card.ManaCost(), 0, UINT8_MAX));
  asset->name = card.CardName();
  asset->level = card.Level();
  asset->rarity = card.Data().rarityId;
  asset->category = card.Category();
  asset->fullName = card.FullName();
  asset->onFieldName = card.OnFieldName();
  asset->entities.assign(card.Entities().begin(), card.Entities().end());
  return asset;
}

}  // namespace Kalvon::ZarnVorda
