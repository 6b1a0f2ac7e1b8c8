#pragma once
// The simulation's numbers: 64-bit fixed point, equal to the last bit on every device.

#include <compare>
#include <cstddef>
#include <cstdint>
#include <limits>
#include <string>
#include <string_view>

namespace simulation {

// Signed, 16 fraction bits: 1.0 is raw 65536.
struct FP {
  std::int64_t raw = 0;

  constexpr FP() = default;
  constexpr FP(std::int32_t whole) : raw(std::int64_t{whole} * 65536) {}
  FP(float) = delete;
  FP(double) = delete;

  static constexpr FP FromRaw(std::int64_t raw) {
    FP value;
    value.raw = raw;
    return value;
  }

  // "-12.5"; truncated towards zero. Anything but a plain decimal number gives 0.
  static constexpr FP Parse(std::string_view text);

  friend constexpr auto operator<=>(FP, FP) = default;
};

inline constexpr FP FP_0_01 = FP::FromRaw(655);
inline constexpr FP FP_0_05 = FP::FromRaw(3275);
inline constexpr FP FP_0_10 = FP::FromRaw(6553);
inline constexpr FP FP_0_20 = FP::FromRaw(13107);
inline constexpr FP FP_0_25 = FP::FromRaw(16384);
inline constexpr FP FP_0_33 = FP::FromRaw(21845);  // also one third
inline constexpr FP FP_0_50 = FP::FromRaw(32768);
inline constexpr FP FP_0_99 = FP::FromRaw(64881);
inline constexpr FP DegreesToRadians = FP::FromRaw(1143);
inline constexpr FP RadiansToDegrees = FP::FromRaw(3754936);
inline constexpr FP FPMax = FP::FromRaw(std::numeric_limits<std::int64_t>::max());  // only for comparing
inline constexpr FP FPMin = FP::FromRaw(std::numeric_limits<std::int64_t>::min());  // only for comparing
inline constexpr FP FPUsableMax = FP::FromRaw(2147483647);

// All operations wrap in 64 bits, so that no input of a match can trap.
constexpr FP operator+(FP a, FP b) {
  return FP::FromRaw(static_cast<std::int64_t>(static_cast<std::uint64_t>(a.raw) + static_cast<std::uint64_t>(b.raw)));
}
constexpr FP operator-(FP a, FP b) {
  return FP::FromRaw(static_cast<std::int64_t>(static_cast<std::uint64_t>(a.raw) - static_cast<std::uint64_t>(b.raw)));
}
constexpr FP operator-(FP a) { return FP{} - a; }

// Rounds towards minus infinity.
constexpr FP operator*(FP a, FP b) {
  return FP::FromRaw(static_cast<std::int64_t>(static_cast<std::uint64_t>(a.raw) * static_cast<std::uint64_t>(b.raw)) >>
                     16);
}

// Truncates towards zero. Division by zero gives the largest usable value with the dividend's sign, 0 for 0.
constexpr FP operator/(FP a, FP b) {
  auto shifted = static_cast<std::int64_t>(static_cast<std::uint64_t>(a.raw) << 16);
  if (b.raw == 0) return a.raw == 0 ? FP{} : a.raw > 0 ? FPUsableMax : -FPUsableMax;
  if (b.raw == -1) return -FP::FromRaw(shifted);
  return FP::FromRaw(shifted / b.raw);
}

constexpr FP& operator+=(FP& a, FP b) { return a = a + b; }
constexpr FP& operator-=(FP& a, FP b) { return a = a - b; }
constexpr FP& operator*=(FP& a, FP b) { return a = a * b; }
constexpr FP& operator/=(FP& a, FP b) { return a = a / b; }

constexpr FP FP::Parse(std::string_view text) {
  bool negative = !text.empty() && text[0] == '-';
  if (negative || (!text.empty() && text[0] == '+')) text.remove_prefix(1);

  std::uint64_t whole = 0;
  std::size_t at = 0;
  for (; at < text.size() && text[at] >= '0' && text[at] <= '9'; ++at) {
    whole = whole * 10 + static_cast<std::uint64_t>(text[at] - '0');
    if (whole >> 47) return {};
  }
  if (at == 0) return {};

  // Every multiple of 1/65536 has at most 16 decimals, so later ones cannot change the truncated value.
  unsigned __int128 fraction = 0, scale = 1;
  if (at < text.size()) {
    if (text[at] != '.' || at + 1 == text.size()) return {};
    for (std::size_t first = ++at; at < text.size(); ++at) {
      if (text[at] < '0' || text[at] > '9') return {};
      if (at - first >= 16) continue;
      fraction = fraction * 10 + static_cast<std::uint64_t>(text[at] - '0');
      scale *= 10;
    }
  }
  FP value = FromRaw(static_cast<std::int64_t>(whole << 16 | static_cast<std::uint64_t>(fraction * 65536 / scale)));
  return negative ? -value : value;
}

// 0.34_fp
consteval FP operator""_fp(const char* digits) { return FP::Parse(digits); }

constexpr FP Abs(FP value) { return value.raw < 0 ? -value : value; }
constexpr FP Min(FP a, FP b) { return b < a ? b : a; }
constexpr FP Max(FP a, FP b) { return a < b ? b : a; }
constexpr FP Clamp(FP value, FP low, FP high) { return value < low ? low : value > high ? high : value; }
constexpr FP Lerp(FP a, FP b, FP t) { return a + (b - a) * Clamp(t, 0, 1); }
constexpr FP Sign(FP value) { return value.raw > 0 ? 1 : value.raw < 0 ? -1 : 0; }
constexpr FP SignOrOne(FP value) { return value.raw < 0 ? -1 : 1; }

namespace detail {
constexpr std::int32_t ToWhole(std::int64_t value) {
  using Limits = std::numeric_limits<std::int32_t>;
  return static_cast<std::int32_t>(value < Limits::min()   ? Limits::min()
                                   : value > Limits::max() ? Limits::max()
                                                           : value);
}
}  // namespace detail

constexpr std::int32_t Whole(FP value) { return detail::ToWhole(value.raw / 65536); }  // towards zero
constexpr std::int32_t Floor(FP value) { return detail::ToWhole(value.raw >> 16); }    // towards minus infinity
constexpr std::int32_t Round(FP value) {                                               // a half rounds up
  return detail::ToWhole((value.raw >> 16) + (value.raw >> 15 & 1));
}

FP Sqrt(FP value);  // 0 for negative values
FP SinDegrees(FP degrees);
FP CosDegrees(FP degrees);

std::string ToString(FP value);  // up to five decimals, without trailing zeros

}  // namespace simulation
