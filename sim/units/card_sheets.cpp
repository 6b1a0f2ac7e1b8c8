/*
 * Joins the sheets for rarities, units, card units and cards into one asset per card and level.
 * CardSheets first reads the lookup tables, in an order that matters: a card unit copies a unit
 * that must already be in m_units. AddCard then finds a card's levels by its rarity and its
 * entities by its name, and stores a finished copy for each level. The cards hold their own copies
 * of the entities, so the sheets can go when CreateCards returns.
 */
#include <map>

#include "sim/schema/json_utils.h"
#include "sim/units/card_asset.h"
#include "sim/units/sheet_rows.h"

namespace Kalvon::ZarnVorda {
namespace {

struct Levels {
  // Both ends belong to the range.
  std::uint8_t first, last;
};

class CardSheets {
 public:
  explicit CardSheets(const base::Value& titleData) {
    base::Value general;
    base::TryGetDictionary(titleData, "generalParameters", general, base::EOnNotFound::LogError, base::Value::Map());
    ForEachRow(titleData, "rarities", [&](const base::Value& row) {
      const Levels levels{Required<std::uint8_t>(row, "minLevel"), Required<std::uint8_t>(row, "maxLevel")};
      m_levels[Required<std::string>(row, "_id")] = levels;
    });
    const LevelGrowth growth = LevelGrowth::Read(general);
    ForEachRow(titleData, "units",
               [&](const base::Value& row) { m_units[Required<std::string>(row, "name")] = ReadUnit(row, growth); });
    ForEachRow(titleData, "cardUnits", [&](const base::Value& row) {
      const std::string name = Required<std::string>(row, "unit");
      auto unit = m_units.find(name);
      if (unit == m_units.end()) throw UnusableRow("There is no unit [{}]", name);
      // A copy, because the same unit may serve several cards with a different offset in each.
      ZarnEntity entity = unit->second;
      entity.deploymentPositionOffset = {Offset(row, "x"), Offset(row, "y")};
      // Rows add up in their order: the first is entity 0, the one that GetUnitAttributes returns
      // by default, and a repeated row brings a second unit.
      m_cardUnits[Required<std::string>(row, "card")].push_back(std::move(entity));
    });
  }

  void AddCard(const base::Value& row, std::vector<std::shared_ptr<Asset>>& cards) const {
    ZarnCardAsset card;
    card.name = Required<std::string>(row, "name");
    card.rarity = Required<std::string>(row, "rarity");
    card.manaCost = Required<std::uint8_t>(row, "manaCost");
    auto levels = m_levels.find(card.rarity);
    if (levels == m_levels.end()) {
      throw UnusableRow("There is no rarity [{}], which card [{}] names", card.rarity, card.name);
    }
    auto units = m_cardUnits.find(card.name);
    if (units == m_cardUnits.end()) throw UnusableRow("Card [{}] has no unit", card.name);

    std::int32_t category = 0;
    base::TryGetInt(row, "category", category, base::EOnNotFound::LogError);
    card.category = static_cast<ZarnCardCategory>(category);
    base::TryGetString(row, "FullName", card.fullName, base::EOnNotFound::LogError);
    base::TryGetString(row, "OnFieldName", card.onFieldName, base::EOnNotFound::LogError);

    // Levels 3 to 5 give three assets whose guids end in _3, _4 and _5. The lookups above come
    // first, so a card with an unknown rarity adds none.
    for (card.level = levels->second.first; card.level <= levels->second.last; ++card.level) {
      card.guid = fmt::format("{}_{}", card.name, card.level);
      // Starts from the level 1 values again in each pass; otherwise AtLevel would be applied to
      // values that have already grown.
      card.entities = units->second;
      for (ZarnEntity& entity : card.entities) {
        if (entity.attributes) entity.attributes = entity.attributes->AtLevel(card.level);
      }
      cards.push_back(std::make_shared<ZarnCardAsset>(card));
    }
  }

 private:
  // Tenths of a field unit. Older data have the coordinates as keys of the row itself.
  static FP Offset(const base::Value& row, std::string_view axis) {
    // 15 becomes 1.5. The nested value wins over the flat key, and with neither the offset is 0.
    std::optional<int> tenths = row["deploymentPositionOffset"][axis].As<int>();
    if (!tenths) tenths = row[fmt::format("deploymentPositionOffset.{}", axis)].As<int>();
    return FP(tenths.value_or(0)) / 10;
  }

  static ZarnEntity ReadUnit(const base::Value& row, const LevelGrowth& growth) {
    enum class Type { Unit, Spell };
    const int role = Required<int>(row, "role");
    // Tested before the type is read, so a spell needs a valid role too.
    if (role < 0 || role > static_cast<int>(ZarnPosition::OLine)) throw UnusableRow("There is no role {}", role);

    ZarnEntity entity;
    std::int32_t type = 0;
    base::TryGetInt(row, "type", type, base::EOnNotFound::LogError);
    // A type of 0 is Unit; a spell keeps its attributes empty, and Play then creates nothing for
    // it.
    if (static_cast<Type>(type) == Type::Unit) entity.attributes.emplace(row, growth);
    base::TryGetString(row, "VisualAssetID", entity.assetId, base::EOnNotFound::LogError);
    return entity;
  }

  std::map<std::string, Levels, std::less<>> m_levels;                      // by rarity
  std::map<std::string, ZarnEntity, std::less<>> m_units;                   // at level 1, like those of the cards
  std::map<std::string, std::vector<ZarnEntity>, std::less<>> m_cardUnits;  // by card
};

}  // namespace

std::vector<std::shared_ptr<Asset>> CreateCards(const base::Value& titleData) {
  const CardSheets sheets(titleData);
  std::vector<std::shared_ptr<Asset>> cards;
  ForEachRow(titleData, "cards", [&](const base::Value& row) { sheets.AddCard(row, cards); });
  return cards;
}

}  // namespace Kalvon::ZarnVorda
