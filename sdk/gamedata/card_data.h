#pragma once
// Cards and the units that they put on the field, as the tables have them.

#include "sdk/gamedata/rarities.h"
#include "sdk/gamedata/tags.h"

namespace Kalvon::SDK {

struct CardUnitsData;
struct UnitLevelData;

struct CardGameData {
  std::string rarityId;
  std::string name;  // the card's id
  std::string displayName;
  std::int32_t manaCost = 0;
  std::string visualAssetId;
  const Rarity* rarity = nullptr;
  std::int32_t stadium = 0;  // from which on the card can be won
  bool deprecated = false;   // withdrawn
  std::vector<const CardUnitsData*> units;
  std::vector<const TagDefinition*> tags;
  Value sourceData;

  explicit CardGameData(const Value& row);
  std::int32_t MinDefinedLevel() const { return rarity->minLevel; }
  std::int32_t MaxDefinedLevel() const { return rarity->maxLevel; }
  bool HasTag(std::string_view id) const { return std::ranges::find(tags, id, &TagDefinition::id) != tags.end(); }
};

struct UnitData {
  std::string name;
  std::string visualAssetId;
  std::vector<const UnitLevelData*> levelsData;  // empty for most: levels grow by rule
  Value sourceData;

  explicit UnitData(const Value& row);
};

// Which unit a card puts on the field, and where beside the place at which the card is dropped.
struct CardUnitsData {
  std::string cardName;
  std::string unitName;
  std::int32_t deploymentPositionOffsetX = 0;
  std::int32_t deploymentPositionOffsetY = 0;
  const CardGameData* card = nullptr;
  const UnitData* unit = nullptr;
  Value sourceData;

  explicit CardUnitsData(const Value& row);
};

// What differs in a unit at one level.
struct UnitLevelData {
  std::string unitName;
  std::int32_t level = 0;
  const UnitData* unit = nullptr;
  Value sourceData;

  explicit UnitLevelData(const Value& row);
};

class GameplayGameData {
 public:
  GameplayGameData() = default;
  GameplayGameData(const Value& titleData, const Tags& tags);

  const ListedValuesDictionary<std::string, CardGameData>& Data() const { return m_cards; }
  const ListedValuesDictionary<std::string, UnitData>& UnitsData() const { return m_units; }

  // Lets the rows point at each other. A name that no row has is an exception that tells who names it.
  void InitializeReferences(const RaritiesGameData& rarities);

  std::int32_t GetTemplateUnlockArenaIndex(std::string_view cardName) const;  // an unknown card is an exception

 private:
  ListedValuesDictionary<std::string, CardGameData> m_cards;
  ListedValuesDictionary<std::string, UnitData> m_units;
  std::vector<CardUnitsData> m_cardUnits;
  std::vector<UnitLevelData> m_unitLevels;
};

}  // namespace Kalvon::SDK
