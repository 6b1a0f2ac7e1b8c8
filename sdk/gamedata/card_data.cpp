/*
 * Loads cards, units, the links between them and the unit levels, then ties the rows together with
 * plain pointers. The work has two steps: the GameplayGameData constructor reads the tables and
 * attaches tags, and InitializeReferences afterwards fills in units, levels and rarities. Until
 * the second step has run, a card's rarity is null, so MinDefinedLevel and MaxDefinedLevel must
 * not be called.
 */
#include "sdk/gamedata/card_data.h"

namespace Kalvon::SDK {
namespace {

template <class Table>
auto& Resolve(Table& table, std::string_view name, std::string_view what, std::string_view namedBy) {
  if (auto* found = table.Find(name)) return *found;
  throw std::out_of_range(fmt::format("There is no {} [{}], which {} names", what, name, namedBy));
}

}  // namespace

CardGameData::CardGameData(const Value& row) : sourceData(row) {
  // Read ahead of the guarded block so that its error message can name the card.
  Read(row, "name", name, EOnNotFound::LogError);
  LogAndRethrow(fmt::format("Error while processing card [{}] json gamedata", name), [&] {
    Read(row, "manaCost", manaCost);
    Read(row, "VisualAssetID", visualAssetId, EOnNotFound::LogError);
    Read(row, "DisplayName", displayName, EOnNotFound::LogError);
    Read(row, "rarity", rarityId, EOnNotFound::LogError);
    Read(row, "stadium", stadium);
    Read(row, "deprecated", deprecated, EOnNotFound::Nothing);
  });
}

UnitData::UnitData(const Value& row) : sourceData(row) {
  Read(row, "name", name);
  Read(row, "VisualAssetID", visualAssetId);
}

CardUnitsData::CardUnitsData(const Value& row) : sourceData(row) {
  Read(row, "card", cardName);
  Read(row, "unit", unitName);
  // Two layouts are accepted: a nested map with "x" and "y", or two flat keys that have the dot in
  // their names.
  if (row.Find("deploymentPositionOffset")) {
    Value offset = ReadMap(row, "deploymentPositionOffset");
    Read(offset, "x", deploymentPositionOffsetX);
    Read(offset, "y", deploymentPositionOffsetY);
  } else {
    Logger::LogWarning("card unit \"deploymentPositionOffset\" not found. checking for old format");
    Read(row, "deploymentPositionOffset.x", deploymentPositionOffsetX);
    Read(row, "deploymentPositionOffset.y", deploymentPositionOffsetY);
  }
}

UnitLevelData::UnitLevelData(const Value& row) : sourceData(row) {
  Read(row, "unit", unitName);
  Read(row, "level", level);
}

GameplayGameData::GameplayGameData(const Value& titleData, const Tags& tags) {
  LogAndRethrow("Failed to load Cards data", [&] {
    Value cardTags = ReadList(titleData, "cardTags");
    m_cards = ReadRowsByKey(ReadList(titleData, "cards"), "cards", &CardGameData::name);
    m_cardUnits = ReadRows<CardUnitsData>(ReadList(titleData, "cardUnits"), "cardUnits");
    m_units = ReadRowsByKey(ReadList(titleData, "units"), "units", &UnitData::name);
    m_unitLevels = ReadRows<UnitLevelData>(ReadList(titleData, "unitsLevels"), "unitsLevels");

    // Needs m_cards to be filled already. An unknown tag is logged, a tag row for an unknown card
    // is passed over in silence. The cards keep pointers to the definitions, so the tags must
    // outlive them.
    ForEachRow(cardTags, "cardTags", [&](const Value& row) {
      std::string card, tag;
      Read(row, "card", card);
      Read(row, "tag", tag);
      const TagDefinition* definition = tags.GetById(tag);
      if (!definition) {
        Logger::LogError("Tag id [{}] does not exist in the collection", tag);
      } else if (CardGameData* data = m_cards.Find(card)) {
        data->tags.push_back(definition);
      }
    });
  });
}

// Call it once, after loading: a second call would add the same levels and units again. The rows
// hold addresses of elements in these tables and in the rarities, so the tables must not grow or
// be replaced afterwards, and the rarities must stay alive.
void GameplayGameData::InitializeReferences(const RaritiesGameData& rarities) {
  for (UnitLevelData& level : m_unitLevels) {
    UnitData& unit = Resolve(m_units, level.unitName, "unit", "a row of \"unitsLevels\"");
    level.unit = &unit;
    unit.levelsData.push_back(&level);
  }
  for (CardUnitsData& row : m_cardUnits) {
    CardGameData& card = Resolve(m_cards, row.cardName, "card", "a row of \"cardUnits\"");
    row.card = &card;
    row.unit = &Resolve(m_units, row.unitName, "unit", "card [" + row.cardName + "]");
    card.units.push_back(&row);
  }
  for (CardGameData& card : m_cards) {
    card.rarity = &Resolve(rarities.All(), card.rarityId, "rarity", "card [" + card.name + "]");
    // Can be checked only now that the loop over m_cardUnits has handed out its rows.
    if (card.units.empty()) throw std::out_of_range(fmt::format("Card [{}] has no row in \"cardUnits\"", card.name));
  }
}

// The try block spans the whole function: a failed lookup is logged with the card's name, and the
// same exception goes on to the caller.
std::int32_t GameplayGameData::GetTemplateUnlockArenaIndex(std::string_view cardName) const try {
  return m_cards.GetValue(cardName).stadium;
} catch (...) {
  Logger::LogException(std::current_exception(), "Failed to get card [{}]", cardName);
  throw;
}

}  // namespace Kalvon::SDK
