/*
 * Measures, scales and turns vectors of the field plane with integer arithmetic. Length, IsWithin,
 * Angle and Scale work on the raw numbers, widened to 128 bits where 64 could overflow. Normalize,
 * ClampLength and MoveTowards build on Length, and RotateTowards joins ForwardOf, Angle,
 * RotateDegrees and LookRotation into a turn of limited size.
 */
#include "platform/simulation/vectors.h"

#include <fmt/core.h>

#include "platform/simulation/integer_root.h"
#include "platform/simulation/trigonometry.h"

namespace simulation {
namespace {

using UnsignedWide = unsigned __int128;

std::uint64_t Magnitude(std::int64_t raw) {
  return raw < 0 ? 0 - static_cast<std::uint64_t>(raw) : static_cast<std::uint64_t>(raw);
}

UnsignedWide Square(std::int64_t raw) { return UnsignedWide{Magnitude(raw)} * Magnitude(raw); }

// Two magnitudes below 2^31 keep a product below 2^62 and the sum of two squares below 2^63, so 64
// bits suffice.
bool AreSmall(FPVector2 v) { return ((Magnitude(v.x.raw) | Magnitude(v.y.raw)) >> 31) == 0; }

// v * factor / length of v, with one truncation towards zero.
FPVector2 Scale(FPVector2 v, FP factor, FP length) {
  if (length.raw == 0) return v;
  // Multiplying first keeps what an early division would drop: raw 7 * 3 / 2 gives 10, but 7 / 2 *
  // 3 gives 9.
  auto scale = [&](FP component) {
    if (AreSmall({component, factor})) return FP::FromRaw(component.raw * factor.raw / length.raw);
    return FP::FromRaw(static_cast<std::int64_t>(static_cast<__int128>(component.raw) * factor.raw / length.raw));
  };
  return {scale(v.x), scale(v.y)};
}

}  // namespace

FP Length(FPVector2 v) {
  if (AreSmall(v)) {
    return FP::FromRaw(static_cast<std::int64_t>(
        IntegerSqrt(static_cast<std::uint64_t>(v.x.raw * v.x.raw) + static_cast<std::uint64_t>(v.y.raw * v.y.raw))));
  }
  return FP::FromRaw(static_cast<std::int64_t>(IntegerSqrt(Square(v.x.raw) + Square(v.y.raw))));
}

bool IsWithin(FPVector2 a, FPVector2 b, FP radius) {
  if (radius.raw < 0) return false;
  FPVector2 way = a - b;
  // Length drops the fraction of its root, so the matching test is a sum below (radius + 1)
  // squared: raw differences 3 and 5 give 34, which is below 36 and so within raw radius 5.
  UnsignedWide limit = UnsignedWide{static_cast<std::uint64_t>(radius.raw)} + 1;
  return Square(way.x.raw) + Square(way.y.raw) < limit * limit;
}

FPVector2 Normalize(FPVector2 v) {
  FP length = Length(v);
  return length.raw == 0 ? v : v / length;
}

FP Angle(FPVector2 a, FPVector2 b) {
  auto product = [](FP x, FP y) { return static_cast<UnsignedWide>(static_cast<__int128>(x.raw) * y.raw); };
  auto cross = static_cast<__int128>(product(a.x, b.y) - product(a.y, b.x));
  auto dot = static_cast<__int128>(product(a.x, b.x) + product(a.y, b.y));
  UnsignedWide across = cross < 0 ? 0 - static_cast<UnsignedWide>(cross) : static_cast<UnsignedWide>(cross);
  UnsignedWide along = dot < 0 ? 0 - static_cast<UnsignedWide>(dot) : static_cast<UnsignedWide>(dot);
  if (across == 0 && along == 0) return 90;
  // ArcTangentOf needs the larger value as its divisor, so steeper angles are taken from 90. A
  // negative dot product then mirrors the result: cross 1 and dot -1 give 45, then 135.
  FP angle = across > along ? 90 - ArcTangentOf(along, across) : ArcTangentOf(across, along);
  return dot < 0 ? 180 - angle : angle;
}

FPVector2 ClampLength(FPVector2 v, FP maximum) {
  FP length = Length(v);
  return length <= maximum ? v : Scale(v, maximum, length);
}

FPVector2 MoveTowards(FPVector2 from, FPVector2 to, FP step) {
  FPVector2 way = to - from;
  FP length = Length(way);
  return length <= step ? to : from + Scale(way, step, length);
}

FPVector2 RotateDegrees(FPVector2 v, FP degrees) {
  FP sine = SinDegrees(degrees), cosine = CosDegrees(degrees);
  return {v.x * cosine - v.y * sine, v.x * sine + v.y * cosine};
}

FPQuaternion LookRotation(FPVector2 forward) {
  FPVector2 n = Normalize(forward);
  if (n == FPVector2{}) return {0, 0, 0, 1};
  // Half-angle formulas: n.y is the cosine of the turn, and y and w are the sine and cosine of its
  // half. The root loses the side, which the sign of n.x restores; (1, 0) gives about 0.707 for
  // both.
  FP y = Sqrt((1 - n.y) / 2);
  return {0, n.x < 0 ? -y : y, 0, Sqrt((1 + n.y) / 2)};
}

FPVector2 ForwardOf(FPQuaternion rotation) { return {2 * rotation.y * rotation.w, 1 - 2 * rotation.y * rotation.y}; }

FPQuaternion RotateTowards(FPQuaternion from, FPVector2 forward, FP maximumDegrees) {
  FPVector2 current = ForwardOf(from);
  if (Angle(current, forward) <= maximumDegrees) return LookRotation(forward);
  // A negative cross product means that forward lies clockwise. An exactly opposite forward gives
  // 0 and turns counter-clockwise.
  return LookRotation(RotateDegrees(current, Cross(current, forward) < 0 ? -maximumDegrees : maximumDegrees));
}

std::string ToString(FPVector2 v) { return fmt::format("({}, {})", ToString(v.x), ToString(v.y)); }
std::string ToString(FPVector3 v) { return fmt::format("({}, {}, {})", ToString(v.x), ToString(v.y), ToString(v.z)); }

}  // namespace simulation
