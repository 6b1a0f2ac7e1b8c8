#include "platform/base/clock.h"

#include <atomic>
#include <chrono>

namespace base {
namespace {

std::atomic<bool> g_manual = false;
std::atomic<std::int64_t> g_utc = 0, g_steady = 0;
std::atomic<std::int64_t> g_steadyLead = 0;  // what manual clocks have gained on the machine's

template <class Clock>
std::int64_t MachineTime() {
  return std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now().time_since_epoch()).count();
}

}  // namespace

std::int64_t UtcNow() { return g_manual ? g_utc.load() : MachineTime<std::chrono::system_clock>(); }
std::int64_t SteadyNow() {
  return g_manual ? g_steady.load() : MachineTime<std::chrono::steady_clock>() + g_steadyLead;
}

ManualClock::ManualClock(std::int64_t utc) {
  g_steady = SteadyNow();
  g_utc = utc;
  g_manual = true;
}

// The steady clock goes on from where this one stood: timers that were set meanwhile count on that.
ManualClock::~ManualClock() {
  g_steadyLead = g_steady - MachineTime<std::chrono::steady_clock>();
  g_manual = false;
}

void ManualClock::SetUtc(std::int64_t utc) { g_utc = utc; }

void ManualClock::Advance(std::int64_t milliseconds) {
  g_utc += milliseconds;
  g_steady += milliseconds;
}

}  // namespace base
