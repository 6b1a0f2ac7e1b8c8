#include "game/console/console_output.h"

#include "platform/base/clock.h"
#include "platform/base/failure.h"

namespace Kalvon::ZarnVorda {
namespace {

using LogLevel = base::Logger::LogLevel;

constexpr std::int64_t LateAnswerMs = 100;

// The app's own diary, which goes on while a command runs.
bool IsRoutine(const base::Logger::LogDescriptor& entry) {
  constexpr std::string_view Beginnings[] = {
      "[INPUT]",         "[CORE STATUS]",         "[CONNECTION MONITOR]", "[Match Event]",          "CoreState",
      "Changing state ", "Initializing Kalvon::", "No viewer set",        "Splunk settings not set"};
  bool ofRequest = entry.level == LogLevel::Info && !entry.requestId.empty();
  return ofRequest || std::ranges::any_of(Beginnings, [&](auto text) { return entry.message.starts_with(text); });
}

}  // namespace

ConsoleOutput::ConsoleOutput(const std::filesystem::path& logFile)
    : m_file(logFile), m_listener([this](const base::Logger::LogDescriptor& entry) { Take(entry); }) {}

void ConsoleOutput::SetInstructionRunning(bool running) {
  if (std::exchange(m_running, running) == running) return;
  m_answersUntil = running ? INT64_MAX : base::SteadyNow() + LateAnswerMs;
}

bool ConsoleOutput::AwaitsAnswers() const { return base::SteadyNow() < m_answersUntil; }

void ConsoleOutput::ShowState(const std::string& path) {
  if (std::exchange(m_state, path) != path && !path.empty()) Print("-- " + path);
}

void ConsoleOutput::Print(std::string_view line) {
  fmt::print("{}\n", line);
  std::fflush(stdout);
}

void ConsoleOutput::Take(const base::Logger::LogDescriptor& entry) {
  m_file << entry.ToString() << std::endl;
  if (IsRoutine(entry)) return;
  if (entry.level < LogLevel::Info) {
    std::string cause = entry.exception ? " (" + base::TextOf(entry.exception) + ")" : "";
    Print(fmt::format("{}: {}{}", entry.level == LogLevel::Warning ? "warning" : "error", entry.message, cause));
  } else if (AwaitsAnswers()) {
    Print(entry.message);
  }
}

}  // namespace Kalvon::ZarnVorda
