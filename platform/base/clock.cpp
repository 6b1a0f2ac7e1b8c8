#include "platform/base/clock.h"

#include <ctime>

#include <atomic>

namespace base {
namespace {

std::atomic<bool> g_manual = false;
std::atomic<std::int64_t> g_utc = 0, g_steady = 0;
std::atomic<std::int64_t> g_steadyLead = 0;  // what manual clocks have gained on the machine's

std::int64_t MachineTime(clockid_t clock) {
  timespec time{};
  clock_gettime(clock, &time);
  return std::int64_t{time.tv_sec} * 1000 + time.tv_nsec / 1'000'000;
}

}  // namespace

std::int64_t UtcNow() { return g_manual ? g_utc.load() : MachineTime(CLOCK_REALTIME); }

// It goes on while the machine sleeps.
std::int64_t SteadyNow() { return g_manual ? g_steady.load() : MachineTime(CLOCK_BOOTTIME) + g_steadyLead; }

ManualClock::ManualClock(std::int64_t utc) {
  g_steady = SteadyNow();
  g_utc = utc;
  g_manual = true;
}

// The steady clock goes on from where this one stood: timers that were set meanwhile count on that.
ManualClock::~ManualClock() {
  g_steadyLead = g_steady - MachineTime(CLOCK_BOOTTIME);
  g_manual = false;
}

void ManualClock::SetUtc(std::int64_t utc) { g_utc = utc; }

void ManualClock::Advance(std::int64_t milliseconds) {
  g_utc += milliseconds;
  g_steady += milliseconds;
}

}  // namespace base
