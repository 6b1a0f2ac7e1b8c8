#pragma once
// What the console shows of the log: warnings, errors, changes of state and what commands say. The file gets all of it.

#include <atomic>
#include <filesystem>
#include <fstream>

#include "platform/base/logger.h"

namespace Kalvon::ZarnVorda {

class ConsoleOutput {
 public:
  explicit ConsoleOutput(const std::filesystem::path& logFile);

  // Plain entries count as a command's answer from its instruction on, and until a moment after its end: some commands
  // ask the backend without waiting for it.
  void SetInstructionRunning(bool running);
  void ExpectNoAnswers();
  bool AwaitsAnswers() const;

  void ShowState(const std::string& path);  // when it has changed
  static void Print(std::string_view line);

 private:
  void Take(const base::Logger::LogDescriptor& entry);

  std::ofstream m_file;
  std::string m_state;
  std::atomic<std::int64_t> m_answersUntil = 0;
  bool m_running = false;
  base::LogListener m_listener;
};

}  // namespace Kalvon::ZarnVorda
