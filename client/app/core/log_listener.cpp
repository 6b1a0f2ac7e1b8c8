/*
 * Stands between three parties: it is the engine's log handler, a listener on the SDK's log, and
 * the sender to crash reports and analytics. Engine messages are written to the SDK's log and come
 * back through OnLog like all other entries, so forwarding happens in one place.
 */
#include "client/app/core/log_listener.h"

#include "platform/base/failure.h"
#include "platform/base/main_queue.h"
#include "platform/engine/core/forwarded_log.h"
#include "platform/services/device.h"
#include "sdk/analytics/analytics.h"

namespace Kalvon::ZarnVorda {

// The listener is the last member, so it is built after the reporter pointer and the life token
// that OnLog uses, and destroyed before them.
UnityLoggerListener::UnityLoggerListener()
    : m_formerHandler(engine::SetLogHandler(this)), m_listener(std::bind_front(&UnityLoggerListener::OnLog, this)) {}

UnityLoggerListener::~UnityLoggerListener() {
  // Measurements still waiting in the main queue find the token expired and are dropped.
  EndLifetime();
  engine::SetLogHandler(m_formerHandler);
}

Task<bool> UnityLoggerListener::StartCrashReports(services::ICrashReporter& reporter) {
  const bool isAvailable = co_await reporter.CheckDependencies();
  if (isAvailable) {
    // Only the bare pointer is kept, so the reporter must outlive this listener.
    m_reporter = &reporter;
  } else {
    Logger::LogError("Failed to resolve Firebase dependencies");
  }
  co_return isAvailable;
}

void UnityLoggerListener::LogFormat(engine::LogKind kind, const Object* context, const std::string& text) {
  using enum engine::LogKind;
  using Level = Logger::LogLevel;
  if (kind == Assert || kind == Exception) return LogException(text, context);
  const Level level = kind == Error ? Level::Error : kind == Warning ? Level::Warning : Level::Info;
  Logger::Write(level, {.context = engine::kForwardedLogContext}, text);
}

void UnityLoggerListener::LogException(const std::string& text, const Object*) {
  // OnLog records an error only for entries that carry an exception, so the plain text is wrapped
  // in one.
  std::exception_ptr failure = std::make_exception_ptr(std::runtime_error(text));
  Logger::Write(Logger::LogLevel::Exception, {.context = engine::kForwardedLogContext, .exception = failure}, text);
}

void UnityLoggerListener::OnLog(const Logger::LogDescriptor& entry) {
  static thread_local bool isForwarding = false;  // a service that logs its own failure would echo for ever
  // A nested call leaves before the guard below exists, and so cannot clear the mark of the outer
  // call.
  if (std::exchange(isForwarding, true)) return;
  base::OnExit done([] { isForwarding = false; });

  const std::string line = entry.ToString();
  // Loaded once, so the test and the calls see the same pointer.
  if (services::ICrashReporter* reporter = m_reporter) {
    reporter->Log(line);
    if (entry.level == Logger::LogLevel::Exception && entry.exception) {
      reporter->RecordError(base::TextOf(entry.exception));
    }
  }
  if (entry.errorCode.family.empty()) return;
  // The code and line are captured by value, since the entry is only borrowed for this call.
  base::MainQueue::Post([life = m_life, code = Logger::GetErrorCode(entry.errorCode), line] {
    if (!life.expired()) SDK::Analytics::RecordDiveError(code, line);
  });
}

}  // namespace Kalvon::ZarnVorda
