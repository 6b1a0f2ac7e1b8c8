/*
 * Reads the numbers for struggles from the game data and answers lookups by struggle type or by a
 * unit's archetype. Both lookups return a reference and fall back to a static default object, so
 * callers get usable values even when a row is missing.
 */
#include "sim/behaviours/struggle_data.h"

#include "sim/schema/frame.h"
#include "sim/schema/json_utils.h"
#include "sim/units/unit_attributes.h"

namespace Kalvon::ZarnVorda {
namespace {

// A match cannot go on without these: a missing one is an exception.
std::int32_t GetNumber(const base::Value& row, std::string_view key) {
  std::int32_t number = 0;
  base::TryGetInt(row, key, number);
  return number;
}

}  // namespace

StruggleTypeDefinition::StruggleTypeDefinition(const base::Value& row)
    : minDistance(JsonUtils::GetFloatValue(row, "minDistance", 100)),
      maxDistance(JsonUtils::GetFloatValue(row, "maxDistance", 100)),
      durationMod(JsonUtils::GetFloatValue(row, "durationMod", 100)),
      struggleStartSpeedBuff(JsonUtils::GetFloatValue(row, "struggleStartSpeedBuff", 10)),
      struggleStartBuffTime(JsonUtils::GetFloatValue(row, "struggleStartBuffTime", 10)) {}

StruggleTypeData::StruggleTypeData(const base::Value& gameData) {
  base::Value rows;
  base::TryGetList(gameData, "struggleTypes", rows, base::EOnNotFound::LogError);
  // The position of a row is its key: GetDefinition uses the type's number as index. Leaving out
  // or moving a row would shift the types after it.
  for (const base::Value& row : rows.Items()) m_definitions.emplace_back(row);
}

const StruggleTypeDefinition& StruggleTypeData::GetDefinition(StruggleType type) const {
  static const StruggleTypeDefinition nothing;
  if (m_definitions.empty()) return nothing;
  auto index = static_cast<std::size_t>(type);
  // With three rows, type 2 gets the last one and type 5 the first. A negative type turns into a
  // huge index and so gets the first one too.
  return m_definitions[index < m_definitions.size() ? index : 0];
}

// The advantage starts with the type of distance, which works only while distance is declared
// before it in the struct, as members are initialised in that order.
ArchetypeStruggleData::ArchetypeStruggleData(const base::Value& row)
    : distance{static_cast<StruggleType>(GetNumber(row, "struggleTypeDistance")),
               JsonUtils::GetFloatValue(row, "struggleTypeDistanceMod", 100)},
      duration{static_cast<StruggleType>(GetNumber(row, "struggleTypeDuration")),
               JsonUtils::GetFloatValue(row, "struggleTypeDurationMod", 100)},
      advantage{distance.type, JsonUtils::GetFloatValue(row, "struggleTypeAdvantageMod", 100)},
      instantWinResolution(static_cast<BlockResolutionType>(GetNumber(row, "instantWinResolution"))) {
  // Most rows name one type for distance and strength.
  std::int32_t type = 0;
  // Replaces only the type; the factor read above stays.
  if (base::TryGetInt(row, "struggleTypeAdvantage", type, base::EOnNotFound::Nothing)) {
    advantage.type = static_cast<StruggleType>(type);
  }
}

const ArchetypeStruggleData& BlockStruggleData::GetStruggleData(const ZarnUnit& unit) const {
  static const ArchetypeStruggleData ordinary;
  const ArchetypeStruggleData* data = m_archetypes.Find(unit.GetAttributes()->Archetype());
  return data ? *data : ordinary;
}

}  // namespace Kalvon::ZarnVorda
