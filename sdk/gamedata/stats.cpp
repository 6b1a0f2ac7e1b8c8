/*
 * Loads the statistic definitions and finds them by game name or by type. Both lookups go through
 * FindStat, which gets the member to compare and the caller's name for the log.
 */
#include "sdk/gamedata/stats.h"

#include "platform/base/text.h"

namespace Kalvon::SDK {
namespace {

const StatDefinition* FindStat(const std::vector<StatDefinition>& stats, std::string StatDefinition::*name,
                               std::string_view value, std::string_view operation) {
  auto found = std::ranges::find_if(stats, [&](const StatDefinition& stat) {
    // Upper and lower case don't matter. Stats with an empty name are left out, since "statType"
    // is optional and an empty search text would otherwise match the first row without it.
    return !(stat.*name).empty() && base::EqualsIgnoringCase(stat.*name, value);
  });
  if (found != stats.end()) return &*found;
  Logger::Log("{}: {} doesn't exists", operation, value);
  return nullptr;
}

}  // namespace

// The try block encloses the whole constructor, members included. In its handler the members are
// already destroyed, so the message takes the names from the row.
StatDefinition::StatDefinition(const Value& row) try {
  Read(row, "playFabName", playFabName, EOnNotFound::LogError);
  Read(row, "gameName", gameName, EOnNotFound::LogError);
  Read(row, "statType", statType, EOnNotFound::Nothing);
  Read(row, "extraParams", extraParams, EOnNotFound::Nothing);
} catch (...) {
  Logger::LogException(std::current_exception(), "Failed to deserialize Stats: {}{}", base::TextOf(row["gameName"]),
                       base::TextOf(row["playFabName"]));
  throw;
}

Stats::Stats(const Value& titleData)
    : statsData(ReadRows<StatDefinition>(ReadList(titleData, "stats", EOnNotFound::LogError), "stats")) {}

const StatDefinition* Stats::GeStatDefinitionByGameName(std::string_view value) const {
  return FindStat(statsData, &StatDefinition::gameName, value, "GeStatDefinitionByGameName");
}

const StatDefinition* Stats::GeStatDefinitionByStatType(std::string_view value) const {
  return FindStat(statsData, &StatDefinition::statType, value, "GeStatDefinitionByStatType");
}

// All three keys are required; a condition that lacks one throws instead of being half filled.
StatCondition::StatCondition(const Value& row) {
  Read(row, "field", field);
  Read(row, "operator", op);
  Read(row, "value", value);
}

}  // namespace Kalvon::SDK
