#pragma once
// Exact roots of integers, without floating point.

#include <cstdint>

namespace simulation {

std::uint64_t IntegerSqrt(std::uint64_t value);
std::uint64_t IntegerSqrt(unsigned __int128 value);

}  // namespace simulation
