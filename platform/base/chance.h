#pragma once
// The one source of chance for everything that need not be secret. It fits the standard distributions, and gives the
// seeds of generators that have an owner. The system seeds it, unless a test wants a run that can be repeated.

#include <cstdint>

namespace base {

struct Chance {
  using result_type = std::uint32_t;
  static constexpr result_type min() { return 0; }
  static constexpr result_type max() { return UINT32_MAX; }
  result_type operator()() const;

  static void Seed(result_type seed);
};

}  // namespace base
