#pragma once
// Every card at every level that it can have.

#include <functional>
#include <map>
#include <memory>
#include <span>

#include "sdk/gamedata/card_data.h"

namespace Kalvon::SDK {

// A card at one level. The match derives its own from it.
class CardTemplate {
 public:
  CardTemplate(const CardGameData& data, std::int32_t level) : m_data(&data), m_level(level) {}
  virtual ~CardTemplate() = default;

  const CardGameData& Data() const { return *m_data; }
  std::int32_t Level() const { return m_level; }
  const std::string& CardName() const { return m_data->name; }
  std::int32_t ManaCost() const { return m_data->manaCost; }
  const UpgradeRequirement* NextUpgradeCost() const;  // null at the card's highest level

  virtual std::string ToString() const;  // "c900001_3"

 private:
  const CardGameData* m_data;
  std::int32_t m_level;
};

// One unit of a card at one level.
class DeployableUnitTemplate {
 public:
  DeployableUnitTemplate(const CardUnitsData& unit, std::int32_t level);
  virtual ~DeployableUnitTemplate() = default;

  const CardUnitsData& CardUnit() const { return *m_cardUnit; }
  const SDK::UnitData& UnitData() const { return *m_cardUnit->unit; }
  std::int32_t Level() const { return m_level; }
  const UnitLevelData* LevelData() const { return m_levelData; }  // null when the tables have none for this level

 private:
  const CardUnitsData* m_cardUnit;
  std::int32_t m_level;
  const UnitLevelData* m_levelData = nullptr;
};

// In the order of the card table, each card's levels ascending. Every filter keeps the order.
using CardTemplates = std::vector<const CardTemplate*>;

CardTemplates GetCardTemplateByMinLevel(const CardTemplates& cards);  // each card's lowest level among these
CardTemplates GetCardTemplateByMaxLevel(const CardTemplates& cards);
CardTemplates GetCardTemplateByLevel(const CardTemplates& cards, std::int32_t level);

class CardDefinitions {
 public:
  using Builder = std::function<std::unique_ptr<CardTemplate>(const CardGameData&, std::int32_t level)>;

  // The match brings its own kind of template; without a builder they are plain.
  explicit CardDefinitions(const GameplayGameData& cards, const Builder& createCardTemplate = {});

  const CardTemplates& All() const { return m_all; }

  // Null when the card has no such level, with an error in the log.
  const CardTemplate* GetCardTemplate(std::string_view cardName, std::int32_t level) const;
  // The card at its lowest level, null for an unknown card.
  const CardTemplate* GetCardTemplate(std::string_view cardName) const;

  // Cards that have at least one of the tags.
  CardTemplates GetCardTemplateByTagAllLevels(std::span<const std::string> tags) const;
  CardTemplates GetCardTemplateByTagMinLevel(std::span<const std::string> tags,
                                             std::int32_t minLevel = INT32_MIN) const;
  CardTemplates GetCardTemplateByTagMaxLevel(std::span<const std::string> tags,
                                             std::int32_t maxLevel = INT32_MAX) const;

 private:
  std::vector<std::unique_ptr<CardTemplate>> m_owned;
  CardTemplates m_all;
  std::map<std::string_view, CardTemplates> m_byName;
};

}  // namespace Kalvon::SDK
