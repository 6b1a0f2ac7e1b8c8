#pragma once
// The ways in which special abilities hand out their buffs.

#include <memory>
#include <string_view>

#include "sim/units/special_ability.h"

namespace Kalvon::ZarnVorda {

// An ability that hands out its buff in this way: "Default" to every target, "Burst" to those around the unit, "Aura"
// to those who are around it at the moment. None for another name.
std::shared_ptr<SpecialAbility> MakeAbilityEffect(std::string_view type);

}  // namespace Kalvon::ZarnVorda
