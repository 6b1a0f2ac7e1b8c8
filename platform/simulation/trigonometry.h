#pragma once
// Sine and arc tangent from tables with linear steps, so that every device gets the same numbers.

#include <cstdint>

#include "platform/simulation/fixed_point.h"

namespace simulation {

constexpr std::uint64_t QuarterTurn = std::uint64_t{1} << 26;  // of a turn of 2^28

FP SineOf(FP degrees, std::uint64_t phase);  // degrees at least 0

// Degrees of the arc tangent of smaller / larger; larger is above 0 and not below smaller.
FP ArcTangentOf(unsigned __int128 smaller, unsigned __int128 larger);

}  // namespace simulation
