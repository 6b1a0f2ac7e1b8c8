#pragma once
// The engine's log during a test run: in colour on the console, and on to the former handler with errors as warnings,
// so that a scenario may provoke them.

#include "platform/engine/core/frame.h"

namespace Kalvon::SDK::Tests {

// Installed while it exists.
class TestRunnerLogHandler : public engine::LogHandler {
 public:
  TestRunnerLogHandler() : m_DefaultLogHandler(engine::SetLogHandler(this)) {}
  ~TestRunnerLogHandler() override { engine::SetLogHandler(m_DefaultLogHandler); }

  void LogFormat(engine::LogKind kind, const engine::Object* context, const std::string& text) override;
  void LogException(const std::string& text, const engine::Object* context) override;

 private:
  engine::LogHandler* m_DefaultLogHandler;
};

}  // namespace Kalvon::SDK::Tests
