#include <map>

#include "sim/schema/json_utils.h"
#include "sim/units/card_asset.h"
#include "sim/units/sheet_rows.h"

namespace Kalvon::ZarnVorda {
namespace {

struct Levels {
  std::uint8_t first, last;
};

// A row of "cardUnits" with the unit that it names.
struct CardUnit {
  base::Value unit;
  FPVector2 offset;
};

class CardSheets {
 public:
  explicit CardSheets(const base::Value& titleData) {
    base::Value general;
    base::TryGetDictionary(titleData, "generalParameters", general, base::EOnNotFound::LogError, base::Value::Map());
    m_growth = LevelGrowth::Read(general);
    ForEachRow(titleData, "rarities", [&](const base::Value& row) {
      const Levels levels{Required<std::uint8_t>(row, "minLevel"), Required<std::uint8_t>(row, "maxLevel")};
      m_levels[Required<std::string>(row, "_id")] = levels;
    });
    ForEachRow(titleData, "units", [&](const base::Value& row) {
      const int role = Required<int>(row, "role");
      if (role < 0 || role > static_cast<int>(ZarnPosition::OLine)) throw UnusableRow("There is no role {}", role);
      m_units[Required<std::string>(row, "name")] = row;
    });
    ForEachRow(titleData, "cardUnits", [&](const base::Value& row) {
      const std::string name = Required<std::string>(row, "unit");
      auto unit = m_units.find(name);
      if (unit == m_units.end()) throw UnusableRow("There is no unit [{}]", name);
      m_cardUnits[Required<std::string>(row, "card")].push_back({unit->second, {Offset(row, "x"), Offset(row, "y")}});
    });
  }

  void AddCard(const base::Value& row, std::vector<std::shared_ptr<Asset>>& cards) const {
    const std::string name = Required<std::string>(row, "name");
    const std::string rarity = Required<std::string>(row, "rarity");
    const std::uint8_t manaCost = Required<std::uint8_t>(row, "manaCost");
    auto levels = m_levels.find(rarity);
    if (levels == m_levels.end()) throw UnusableRow("There is no rarity [{}], which card [{}] names", rarity, name);
    auto units = m_cardUnits.find(name);
    if (units == m_cardUnits.end()) throw UnusableRow("Card [{}] has no unit", name);

    std::int32_t category = 0;
    std::string fullName, onFieldName;
    base::TryGetInt(row, "category", category, base::EOnNotFound::LogError);
    base::TryGetString(row, "FullName", fullName, base::EOnNotFound::LogError);
    base::TryGetString(row, "OnFieldName", onFieldName, base::EOnNotFound::LogError);

    for (int level = levels->second.first; level <= levels->second.last; ++level) {
      auto card = std::make_shared<ZarnCardAsset>();
      card->guid = fmt::format("{}_{}", name, level);
      card->name = name;
      card->level = level;
      card->manaCost = manaCost;
      card->rarity = rarity;
      card->category = static_cast<ZarnCardCategory>(category);
      card->fullName = fullName;
      card->onFieldName = onFieldName;
      for (const CardUnit& unit : units->second) card->entities.push_back(EntityAt(level, unit));
      cards.push_back(std::move(card));
    }
  }

 private:
  // Tenths of a field unit. Older data have the coordinates as keys of the row itself.
  static FP Offset(const base::Value& row, std::string_view axis) {
    std::optional<int> tenths = row["deploymentPositionOffset"][axis].As<int>();
    if (!tenths) tenths = row[fmt::format("deploymentPositionOffset.{}", axis)].As<int>();
    return FP(tenths.value_or(0)) / 10;
  }

  ZarnEntity EntityAt(int level, const CardUnit& cardUnit) const {
    enum class Type { Unit, Spell };
    ZarnEntity entity;
    std::int32_t type = 0;
    base::TryGetInt(cardUnit.unit, "type", type, base::EOnNotFound::LogError);
    if (static_cast<Type>(type) == Type::Unit) entity.attributes.emplace(cardUnit.unit, m_growth, level);
    entity.deploymentPositionOffset = cardUnit.offset;
    base::TryGetString(cardUnit.unit, "VisualAssetID", entity.assetId, base::EOnNotFound::LogError);
    return entity;
  }

  LevelGrowth m_growth;
  std::map<std::string, Levels, std::less<>> m_levels;  // by rarity
  std::map<std::string, base::Value, std::less<>> m_units;
  std::map<std::string, std::vector<CardUnit>, std::less<>> m_cardUnits;  // by card
};

}  // namespace

std::vector<std::shared_ptr<Asset>> CreateCards(const base::Value& titleData) {
  const CardSheets sheets(titleData);
  std::vector<std::shared_ptr<Asset>> cards;
  ForEachRow(titleData, "cards", [&](const base::Value& row) { sheets.AddCard(row, cards); });
  return cards;
}

}  // namespace Kalvon::ZarnVorda
