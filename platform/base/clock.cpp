#include "platform/base/clock.h"

#include <atomic>
#include <chrono>

namespace base {
namespace {

std::atomic<bool> g_manual = false;
std::atomic<std::int64_t> g_utc = 0, g_steady = 0;

template <class Clock>
std::int64_t Read(const std::atomic<std::int64_t>& manual) {
  if (g_manual) return manual;
  return std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now().time_since_epoch()).count();
}

}  // namespace

std::int64_t UtcNow() { return Read<std::chrono::system_clock>(g_utc); }
std::int64_t SteadyNow() { return Read<std::chrono::steady_clock>(g_steady); }

ManualClock::ManualClock(std::int64_t utc) {
  g_steady = SteadyNow();
  g_utc = utc;
  g_manual = true;
}

ManualClock::~ManualClock() { g_manual = false; }

void ManualClock::SetUtc(std::int64_t utc) { g_utc = utc; }

void ManualClock::Advance(std::int64_t milliseconds) {
  g_utc += milliseconds;
  g_steady += milliseconds;
}

}  // namespace base
