#pragma once
// Frames per second and memory in use, for the shipped logs.

#include <cstdint>
#include <string>

namespace Kalvon::SDK {

std::int64_t MemoryInUse();  // bytes

class HealthMonitor {
 public:
  HealthMonitor();
  void Tick();

  std::int32_t TicksPerSecond() const { return m_ticksPerSecond; }  // -1 during the first second
  std::int64_t TotalMemory() const { return m_totalMemory; }
  const std::string& CurrentScene() const { return m_currentScene; }
  void SetCurrentScene(std::string_view name) { m_currentScene = name; }
  std::string ToString() const;

 private:
  std::int64_t m_windowStart;
  std::int64_t m_tickCount = 1;
  std::int32_t m_ticksPerSecond = -1;
  std::int64_t m_totalMemory;
  std::string m_currentScene;
};

}  // namespace Kalvon::SDK
