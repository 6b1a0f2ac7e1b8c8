#pragma once
// The clocks of this machine, in milliseconds. Any thread may read them.

#include <cstdint>

namespace base {

std::int64_t UtcNow();     // since 1970; the player may set it
std::int64_t SteadyNow();  // since some start; never goes back

// While it exists both clocks stand still and go on by hand only. For tests.
class ManualClock {
 public:
  explicit ManualClock(std::int64_t utc = 0);
  ~ManualClock();
  ManualClock(const ManualClock&) = delete;
  void Advance(std::int64_t milliseconds);
  void SetUtc(std::int64_t utc);  // as a player does who sets the machine's clock
};

}  // namespace base
