#include "sdk/core/health_monitor.h"

#include <fmt/core.h>
#include <malloc.h>

#include "platform/base/clock.h"

namespace Kalvon::SDK {

std::int64_t MemoryInUse() {
  struct mallinfo2 heap = mallinfo2();
  return static_cast<std::int64_t>(heap.uordblks + heap.hblkhd);
}

HealthMonitor::HealthMonitor() : m_windowStart(base::SteadyNow()), m_totalMemory(MemoryInUse()) {}

// The allocator walks its lists to tell its figure, which is too slow for every frame.
void HealthMonitor::Tick() {
  ++m_tickCount;
  std::int64_t now = base::SteadyNow();
  std::int64_t elapsed = now - m_windowStart;
  if (elapsed < 1000) return;
  m_windowStart = now;
  m_ticksPerSecond = static_cast<std::int32_t>(std::exchange(m_tickCount, 0) * 1000 / elapsed);
  m_totalMemory = MemoryInUse();
}

std::string HealthMonitor::ToString() const {
  return fmt::format("TicksPerSecond:{} TotalMemory:{}", m_ticksPerSecond, m_totalMemory);
}

}  // namespace Kalvon::SDK
