/*
 * Reads the archetype sheets of the game data into the tables that ArchetypesData holds. Its
 * constructor hands the same game data to every table, and each picks out what it needs. The route
 * legs are grouped by match type and then by archetype while loading, so that Find needs just two
 * lookups and no scan.
 */
#include "sim/behaviours/archetypes_data.h"

#include "sim/schema/json_utils.h"

namespace Kalvon::ZarnVorda {

// The count and the two flags start from the defaults in the class and are handed to the calls
// below to be filled in.
ArchetypeCommonData::ArchetypeCommonData(const base::Value& row)
    : involvedDefenderDelay(JsonUtils::GetFloatValue(row, "involvedDefenderDelay", 10)),
      uninvolvedDefenderDelay(JsonUtils::GetFloatValue(row, "uninvolvedDefenderDelay", 10)),
      runDefenderDelay(JsonUtils::GetFloatValue(row, "runDefenderDelay", 10)),
      blockDistance(JsonUtils::GetFloatValue(row, "blockDistance", 10)),
      runStruggleTime(JsonUtils::GetFloatValue(row, "runStruggleTime", 10)),
      runStruggleSpeedDebuff(JsonUtils::GetFloatValue(row, "runStruggleSpeedDebuff", 10)),
      markPositionOffset(JsonUtils::GetFloatValue(row, "markPositionOffset", 10)) {
  // A match cannot go on without these: a missing one is an exception.
  base::TryGetInt(row, "maxNumberBrokenTacklesPerPlay", maxNumberBrokenTacklesPerPlay);
  base::TryGetBool(row, "canPressurePass", canPressurePass);
  base::TryGetBool(row, "initialDelay", initialDelay);
}

ArchetypeWaypoint::ArchetypeWaypoint(const base::Value& gameData) {
  base::Value rows;
  base::TryGetList(gameData, SheetName, rows, base::EOnNotFound::LogError);
  for (const base::Value& row : rows.Items()) {
    // Declared inside the loop so that no value of one row carries over into the next.
    std::string matchType, archetype, directionName;
    int direction = 0;
    base::TryGetString(row, "matchType", matchType);
    base::TryGetString(row, "archetype", archetype);
    base::TryGetString(row, "wayPointDirection", directionName);  // for the reader of the sheet
    base::TryGetInt(row, "wayPointDirection_id", direction);
    // Rows are appended in sheet order, so the order of rows with the same match type and
    // archetype is the order of the legs. Three such rows give three legs, and repeated directions
    // are kept.
    m_directions[matchType][archetype].push_back(static_cast<FieldDirection>(direction));
  }
}

// An unknown match type or archetype gives an empty span. The span points into this table, so it
// must not outlive it.
std::span<const FieldDirection> ArchetypeWaypoint::Find(std::string_view matchType, std::string_view archetype) const {
  auto ofMatchType = m_directions.find(matchType);
  if (ofMatchType == m_directions.end()) return {};
  auto directions = ofMatchType->second.find(archetype);
  if (directions == ofMatchType->second.end()) return {};
  return directions->second;
}

ArchetypesData::ArchetypesData(const base::Value& gameData)
    : m_quarterbackData(gameData),
      m_receiverData(gameData),
      m_interactionsData(gameData),
      m_commonAttributes(gameData),
      m_archetypeWaypoint(gameData) {}

}  // namespace Kalvon::ZarnVorda
