/*
 * Reads the special abilities for display and files them by id. Missing fields of an ability are
 * tolerated and keep their defaults.
 */
#include "sdk/gamedata/special_abilities.h"

namespace Kalvon::ZarnVorda {

using namespace SDK;

SpecialAbilityDefinition::SpecialAbilityDefinition(const Value& row) {
  Read(row, "id", id, EOnNotFound::Nothing);
  Value buff = ReadMap(row, "buff", EOnNotFound::Nothing);
  Read(buff, "name", buffName, EOnNotFound::Nothing);
  base::TryGetValueFromDic(buff, "buffMagnitude", buffMagnitude, EOnNotFound::Nothing);
  // Only the values of the "targets" object are kept, as texts; its keys are dropped.
  for (const auto& [key, target] : row["targets"].Entries()) targets.push_back(base::TextOf(target));
}

SpecialAbilitiesGameData::SpecialAbilitiesGameData(const Value& titleData) {
  Value list = ReadList(titleData, "specialAbilities", EOnNotFound::Nothing);
  ForEachRow(list, "specialAbilities", [&](const Value& row) {
    std::string id;
    Read(row, "id", id, EOnNotFound::Nothing);
    // The id is read ahead of the record, so a row without one is passed over before anything is
    // built from it.
    if (!id.empty()) definitions.Add(id, SpecialAbilityDefinition(row));
  });
}

}  // namespace Kalvon::ZarnVorda
