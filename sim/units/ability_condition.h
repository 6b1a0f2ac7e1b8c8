#pragma once
// What must be so before a special ability begins.

#include <functional>
#include <span>
#include <string_view>

#include "sim/schema/forward.h"

namespace base {
class Value;
}

namespace Kalvon::ZarnVorda {

struct SpecialAbilityState;

using AbilityCondition = std::function<bool(Frame& f, const ZarnUnit& unit, const SpecialAbilityState& ability)>;

// The condition of this name with its arguments; empty for an unknown name.
AbilityCondition MakeAbilityCondition(std::string_view type, std::span<const base::Value> args);

}  // namespace Kalvon::ZarnVorda
