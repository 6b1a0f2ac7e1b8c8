/*
 * Computes roots, sines and decimal text of fixed-point numbers from their raw integers.
 */
#include "platform/simulation/fixed_point.h"

#include <fmt/core.h>

#include "platform/simulation/integer_root.h"
#include "platform/simulation/trigonometry.h"

namespace simulation {

FP Sqrt(FP value) {
  if (value.raw <= 0) return 0;
  // The shift keeps the root in raw scale: 4.0 is 2^18, shifted 2^34, and its root 2^17 is 2.0.
  return FP::FromRaw(static_cast<std::int64_t>(IntegerSqrt(static_cast<unsigned __int128>(value.raw) << 16)));
}

FP SinDegrees(FP degrees) { return degrees.raw < 0 ? -SineOf(-degrees, 0) : SineOf(degrees, 0); }
FP CosDegrees(FP degrees) { return SineOf(Abs(degrees), QuarterTurn); }

std::string ToString(FP value) {
  auto size = static_cast<std::uint64_t>(value.raw);
  // Unsigned negation also holds for the smallest raw value, whose size is 2^63.
  if (value.raw < 0) size = 0 - size;
  std::string text = fmt::format("{}{}.{:05}", value.raw < 0 ? "-" : "", size >> 16, (size & 65535) * 100000 >> 16);
  text.erase(text.find_last_not_of('0') + 1);
  if (text.back() == '.') text.pop_back();
  return text;
}

}  // namespace simulation
