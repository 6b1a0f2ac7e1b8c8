#pragma once
// Keeps the log lines of its lifetime, each with its level: "Error: Unknown matchType: x".

#include <mutex>
#include <string>
#include <vector>

#include "platform/base/logger.h"

class LogLines {
 public:
  // The lines since the last call.
  std::vector<std::string> Take() {
    std::lock_guard lock(m_mutex);
    return std::exchange(m_lines, {});
  }

 private:
  std::mutex m_mutex;
  std::vector<std::string> m_lines;
  base::LogListener m_listener{[this](const base::Logger::LogDescriptor& entry) {
    std::lock_guard lock(m_mutex);
    m_lines.push_back(fmt::format("{}: {}", base::NameOf(entry.level), entry.message));
  }};
};
