/*
 * Scales a float by 65536 to a raw value and deals with results outside std::int64_t, by limiting
 * them or by throwing.
 */
#include "platform/simulation/float_conversion.h"

#include <fmt/core.h>

#include "platform/simulation/log.h"

namespace simulation {
namespace {

constexpr float TooLarge = 9223372036854775808.0f;  // 2^63

}  // namespace

FP FromFloat(float value) {
  float raw = value * 65536;
  if (raw != raw) return 0;
  if (raw >= TooLarge) return FPMax;
  if (raw < -TooLarge) return FPMin;
  return FP::FromRaw(static_cast<std::int64_t>(raw));
}

FP FromFloatChecked(float value) {
  float raw = value * 65536;
  // Not a number fails both comparisons, so it does not throw and becomes 0.
  if (raw >= TooLarge || raw < -TooLarge) throw SimulationError(fmt::format("{} is too large a number", value));
  return FromFloat(value);
}

}  // namespace simulation
