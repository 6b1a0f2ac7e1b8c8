#include "platform/simulation/trigonometry.h"

#include <array>

namespace simulation {
namespace {

constexpr int Steps = 1024;                         // of a quarter turn, and of a slope from 0 to 1
using Table = std::array<std::int32_t, Steps + 2>;  // the last entry twice, for the step that begins at the end

// The series are computed by the compiler, with 60 fraction bits.
using Wide = __int128;
constexpr Wide One = Wide{1} << 60;
constexpr Wide Pi = 0x3243F6A8885A308D;

constexpr Table Sines = [] {
  Table table{};
  for (int i = 0; i <= Steps; ++i) {
    Wide angle = Pi * i / (2 * Steps), square = angle * angle >> 60, term = angle, sum = 0;
    for (int n = 1; n < 27; n += 2) {
      sum += term;
      term = -(term * square >> 60) / ((n + 1) * (n + 2));
    }
    table[static_cast<std::size_t>(i)] = static_cast<std::int32_t>((sum + (One >> 17)) >> 44);
  }
  table[Steps + 1] = table[Steps];
  return table;
}();

// Adds up the small angles between neighbouring slopes i / 1024 and (i + 1) / 1024.
constexpr Table ArcTangents = [] {
  Table table{};
  Wide angle = 0;
  for (int i = 0; i <= Steps; ++i) {
    table[static_cast<std::size_t>(i)] = static_cast<std::int32_t>((angle * 360 * 65536 / Pi + 1) / 2);
    Wide slope = One * Steps / (Steps * Steps + i * (i + 1)), square = slope * slope >> 60;
    Wide third = slope * square >> 60, fifth = third * square >> 60;
    angle += slope - third / 3 + fifth / 5;
  }
  table[Steps + 1] = table[Steps];
  return table;
}();

// u runs from 0 to 2^26 over the table.
std::int64_t Between(const Table& table, std::uint64_t u) {
  std::int64_t from = table[u >> 16], to = table[(u >> 16) + 1];
  return from + (((to - from) * static_cast<std::int64_t>(u & 65535) + 32768) >> 16);
}

}  // namespace

FP SineOf(FP degrees, std::uint64_t phase) {
  constexpr std::uint64_t Turn = 360 * 65536;
  std::uint64_t rest = static_cast<std::uint64_t>(degrees.raw) % Turn;
  std::uint64_t angle = ((rest << 28) + Turn / 2) / Turn + phase;
  std::uint64_t quarter = angle / QuarterTurn % 4, u = angle % QuarterTurn;
  FP sine = FP::FromRaw(Between(Sines, quarter % 2 ? QuarterTurn - u : u));
  return quarter < 2 ? sine : -sine;
}

FP ArcTangentOf(unsigned __int128 smaller, unsigned __int128 larger) {
  if (larger >> 100) {
    smaller >>= 27;
    larger >>= 27;
  }
  return FP::FromRaw(Between(ArcTangents, static_cast<std::uint64_t>(smaller * QuarterTurn / larger)));
}

}  // namespace simulation
