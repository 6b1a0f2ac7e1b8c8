#pragma once
// Keeps the log lines of its lifetime, each with its level: "Error: Unknown matchType: x".

#include <mutex>
#include <string>
#include <vector>

#include "platform/base/enum_names.h"
#include "platform/base/log.h"

class LogLines {
 public:
  LogLines() {
    m_before = base::SetLogListener([this](base::LogLevel level, std::string_view message) {
      std::lock_guard lock(m_mutex);
      m_lines.push_back(fmt::format("{}: {}", base::NameOf(level), message));
    });
  }
  ~LogLines() { base::SetLogListener(std::move(m_before)); }
  LogLines(const LogLines&) = delete;
  LogLines& operator=(const LogLines&) = delete;

  // The lines since the last call.
  std::vector<std::string> Take() {
    std::lock_guard lock(m_mutex);
    return std::exchange(m_lines, {});
  }

 private:
  std::mutex m_mutex;
  std::vector<std::string> m_lines;
  base::LogListener m_before;
};
