#pragma once
// Joins the logs: what the engine says goes into the SDK's log, and that goes to the crash reports.
// Errors with a code are also measured.

#include <atomic>

#include "client/engine.h"

namespace services {
class ICrashReporter;
}

namespace Kalvon::ZarnVorda {

class UnityLoggerListener : public engine::LogHandler, public base::Lifetime {
 public:
  UnityLoggerListener();
  ~UnityLoggerListener() override;

  Task<bool> StartCrashReports(services::ICrashReporter& reporter);  // earlier entries do not get there

 private:
  void LogFormat(engine::LogKind kind, const Object* context, const std::string& text) override;
  void LogException(const std::string& text, const Object* context) override;
  void OnLog(const Logger::LogDescriptor& entry);  // any thread

  engine::LogHandler* m_formerHandler;
  std::atomic<services::ICrashReporter*> m_reporter = nullptr;
  const std::weak_ptr<const void> m_life = Token();
  base::LogListener m_listener;
};

}  // namespace Kalvon::ZarnVorda
