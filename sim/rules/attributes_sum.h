#pragma once
// The strength of several units taken together.

#include <span>

#include "platform/simulation/fixed_point.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct UnitAttributeSet;

// What several units bring into one contest: their values on the scale of level 1, and a bonus for their average level.
// Units that are gone bring nothing. The stand-in safety may be weakened (see SafetyPrevent).
FP GetAttributesSum(Frame& f, std::span<const UnitAttributeSet> sets, bool checkDefaultSafetyDebuff);

}  // namespace Kalvon::ZarnVorda
