#pragma once
// The one source of chance for everything that need not be secret. It fits the standard distributions, and gives the
// seeds of generators that have an owner.

#include <cstdint>

namespace base {

struct Chance {
  using result_type = std::uint32_t;
  static constexpr result_type min() { return 0; }
  static constexpr result_type max() { return UINT32_MAX; }
  result_type operator()() const;
};

// For tests. While it exists the seed decides all chance, the random ids included, and a job for a worker is done at
// once by whoever starts it: in which frame and order the workers end is otherwise up to the machine.
class RepeatableRun {
 public:
  explicit RepeatableRun(std::uint32_t seed);
  RepeatableRun(const RepeatableRun&) = delete;
  ~RepeatableRun();
  static bool Exists();
};

}  // namespace base
