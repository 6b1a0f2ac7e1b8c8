#pragma once
// The player's statistics: what they are called here and at the backend, and tests on them.

#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {

struct StatDefinition {
  std::string playFabName;  // at the backend
  std::string gameName;
  std::string statType;
  std::string extraParams;

  explicit StatDefinition(const Value& row);
};

struct Stats {
  std::vector<StatDefinition> statsData;

  Stats() = default;
  explicit Stats(const Value& titleData);

  // In any letter case.
  const StatDefinition* GeStatDefinitionByGameName(std::string_view value) const;
  const StatDefinition* GeStatDefinitionByStatType(std::string_view value) const;
};

// "touchdown", "greater than or equal", 3.
struct StatCondition {
  std::string field;
  std::string op;
  float value = 0;

  explicit StatCondition(const Value& row);
};

}  // namespace Kalvon::SDK
