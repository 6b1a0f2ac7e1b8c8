#include "platform/simulation/integer_root.h"

#include <array>
#include <bit>

namespace simulation {
namespace {

// The root's first eight bits for the value's first eight.
constexpr auto StartValues = [] {
  std::array<std::uint8_t, 256> table{};
  for (unsigned top = 64, root = 128; top < 256; ++top) {
    while (root < 255 && (root + 1) * (root + 1) <= (top << 8 | 255)) ++root;
    table[top] = static_cast<std::uint8_t>(root);
  }
  return table;
}();

}  // namespace

// Each step of Newton's method doubles the correct bits: 8, 16, 32. The result is at most one too large.
std::uint64_t IntegerSqrt(std::uint64_t value) {
  if (value == 0) return 0;
  int shift = std::countl_zero(value) & ~1;
  std::uint64_t scaled = value << shift;
  std::uint64_t root = StartValues[scaled >> 56];
  root = (root << 7) + (scaled >> 41) / root;
  root = (root << 15) + (scaled >> 17) / root;
  root >>= shift / 2;
  while (static_cast<unsigned __int128>(root) * root > value) --root;
  while (static_cast<unsigned __int128>(root + 1) * (root + 1) <= value) ++root;
  return root;
}

std::uint64_t IntegerSqrt(unsigned __int128 value) {
  auto high = static_cast<std::uint64_t>(value >> 64);
  if (high == 0) return IntegerSqrt(static_cast<std::uint64_t>(value));
  // From above, Newton's method falls until it has reached the root.
  int bits = 128 - std::countl_zero(high);
  unsigned __int128 root = static_cast<unsigned __int128>(1) << (bits + 1) / 2;
  for (unsigned __int128 next = (root + value / root) / 2; next < root; next = (root + value / root) / 2) root = next;
  return static_cast<std::uint64_t>(root);
}

}  // namespace simulation
