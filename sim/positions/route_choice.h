#pragma once
// How receivers, and the running backs who play like them, choose the next leg of their route.

#include <optional>

#include "sim/positions/route.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

// Straight ahead when alone on the side, else ahead and away from the others; turns off when that way is covered.
std::optional<WaypointCoverage> ChooseAllPurposeLeg(Frame& f, const ZarnUnit& unit, int receiversInSideCount);

// Always ahead.
std::optional<WaypointCoverage> ChooseDeepLeg(Frame& f, const ZarnUnit& unit, int receiversInSideCount);

}  // namespace Kalvon::ZarnVorda
