#pragma once
// What screens tell about a card's special ability. The match has its own reading of the same table.

#include "sdk/gamedata/rows.h"

namespace Kalvon::ZarnVorda {

struct SpecialAbilityDefinition {
  std::string id;
  std::string buffName;
  double buffMagnitude = 0;
  std::vector<std::string> targets;

  explicit SpecialAbilityDefinition(const SDK::Value& row);
};

struct SpecialAbilitiesGameData {
  SDK::ListedValuesDictionary<std::string, SpecialAbilityDefinition> definitions;

  explicit SpecialAbilitiesGameData(const SDK::Value& titleData);
};

}  // namespace Kalvon::ZarnVorda
