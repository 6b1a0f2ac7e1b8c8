/*
 * Advances a 64-bit state by a fixed step and mixes it into each draw, then scales the draw's
 * upper bits to fractions or integers.
 */
#include "platform/simulation/random.h"

namespace simulation {

std::uint64_t RandomGenerator::Draw() {
  state += 0x9E3779B97F4A7C15u;
  std::uint64_t z = state;
  z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9u;
  z = (z ^ z >> 27) * 0x94D049BB133111EBu;
  return z ^ z >> 31;
}

FP RandomGenerator::Next() { return FP::FromRaw(static_cast<std::int64_t>(Draw() >> 48)); }

FP RandomGenerator::NextFP(FP minimum, FP maximum) {
  FP low = Min(minimum, maximum), high = Max(minimum, maximum);
  return low + (high - low) * Next();
}

std::int32_t RandomGenerator::NextInt(std::int32_t minimum, std::int32_t maximum) {
  if (minimum == maximum) return minimum;
  std::int64_t low = minimum < maximum ? minimum : maximum, high = minimum < maximum ? maximum : minimum;
  // The upper 32 bits choose the place: with bounds 3 and 7, a value of 2^31 there gives 3 + 2 =
  // 5.
  return static_cast<std::int32_t>(
      low + static_cast<std::int64_t>((Draw() >> 32) * static_cast<std::uint64_t>(high - low) >> 32));
}

}  // namespace simulation
