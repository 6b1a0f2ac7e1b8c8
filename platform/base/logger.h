#pragma once
// The one log of the whole program. Any thread may write to it.
//
//   Logger::LogWarning("Unknown match type: {}", id);
//   Logger::Log({.context = this, .payload = setup}, "Match found");
//   Logger::LogError(ErrorCodesCore::BootFailedToAuthenticate, "login failed");
//   catch (...) { Logger::LogException(std::current_exception(), "Couldn't read the deck"); }

#include <fmt/core.h>

#include <cstdint>
#include <exception>
#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "platform/base/enum_names.h"
#include "platform/base/value.h"

namespace base {

// An enumerator of any enumeration that is named after its part of the program: ErrorCodesCore, ErrorCodesMatch.
struct ErrorCode {
  ErrorCode() = default;
  template <class E>
  requires std::is_enum_v<E> ErrorCode(E code) : family(TypeName<E>()), number(static_cast<int>(code)) {}

  std::string_view family;  // empty: no code
  int number = 0;
};

// Who logs: its object, of which the type's name is kept, or a text.
struct LogContext {
  LogContext() = default;
  template <class T>
  LogContext(const T* object) : name(object ? TypeName<T>() : std::string_view{}) {}
  LogContext(const char* text) : name(text) {}
  LogContext(std::string text) : name(std::move(text)) {}

  std::string name;
};

struct LogDetails {
  LogContext context = {};
  Value payload = {};
  std::string requestId = {};  // of the backend request that the entry belongs to
  std::exception_ptr exception = {};
  ErrorCode errorCode = {};
};

class Logger {
 public:
  enum class LogLevel { Off, Exception, Error, Warning, Info, All };

  struct LogDescriptor : LogDetails {
    std::int64_t timeMs = 0;  // on the profiler's clock
    LogLevel level = LogLevel::Info;
    std::string message;

    std::string ToString() const;
  };

  template <class... A>
  using Text = fmt::format_string<A...>;

  template <class... A>
  static void Log(Text<A...> text, A&&... arguments) {
    Write(LogLevel::Info, {}, fmt::format(text, std::forward<A>(arguments)...));
  }
  template <class... A>
  static void Log(LogDetails details, Text<A...> text, A&&... arguments) {
    Write(LogLevel::Info, std::move(details), fmt::format(text, std::forward<A>(arguments)...));
  }
  template <class... A>
  static void LogWarning(Text<A...> text, A&&... arguments) {
    Write(LogLevel::Warning, {}, fmt::format(text, std::forward<A>(arguments)...));
  }
  template <class... A>
  static void LogWarning(LogDetails details, Text<A...> text, A&&... arguments) {
    Write(LogLevel::Warning, std::move(details), fmt::format(text, std::forward<A>(arguments)...));
  }
  template <class... A>
  static void LogError(Text<A...> text, A&&... arguments) {
    Write(LogLevel::Error, {}, fmt::format(text, std::forward<A>(arguments)...));
  }
  template <class... A>
  static void LogError(LogDetails details, Text<A...> text, A&&... arguments) {
    Write(LogLevel::Error, std::move(details), fmt::format(text, std::forward<A>(arguments)...));
  }
  template <class... A>
  static void LogError(ErrorCode code, Text<A...> text, A&&... arguments) {
    Write(LogLevel::Error, {.errorCode = code}, fmt::format(text, std::forward<A>(arguments)...));
  }
  template <class... A>
  static void LogException(std::exception_ptr exception, Text<A...> text, A&&... arguments) {
    Write(LogLevel::Exception, {.exception = std::move(exception)}, fmt::format(text, std::forward<A>(arguments)...));
  }
  template <class... A>
  static void LogException(ErrorCode code, std::exception_ptr exception, Text<A...> text, A&&... arguments) {
    Write(LogLevel::Exception, {.exception = std::move(exception), .errorCode = code},
          fmt::format(text, std::forward<A>(arguments)...));
  }
  static void LogException(std::exception_ptr exception) { LogException(std::move(exception), ""); }

  // All of the above in one.
  static void Write(LogLevel level, LogDetails details, std::string message);

  static void Assert(bool expectedTrue, std::string message = {}, LogDetails details = {});

  // Entries that are more verbose than the level are counted and dropped.
  static void SetLogLevel(LogLevel level);
  static bool SetLogLevel(std::string_view name);          // in any case
  static int GetLogCount(LogLevel level);                  // calls made; All counts every call
  static std::vector<LogDescriptor> GetLogsTail();         // the last 50, oldest first
  static std::vector<LogDescriptor> GetLastErrors();       // the last 10 errors and exceptions, oldest first
  static std::string GetErrorCode(const ErrorCode& code);  // "CORE_005"

  // With asyncLogs the listeners run on a thread of their own until Shutdown, else inside the call that logs.
  static void Init(bool asyncLogs);
  static void Flush();  // waits until everything logged so far has been delivered
  static void Shutdown();
};

// Gets every accepted entry while it exists. Its destructor waits for a call that runs on another thread, so the
// handler may use its owner. Listeners are called one at a time; one that fails does not stop the others. While there
// is none, errors and exceptions go to standard error.
class LogListener {
 public:
  using Handler = std::function<void(const Logger::LogDescriptor&)>;

  explicit LogListener(Handler handler);
  ~LogListener();
  LogListener(const LogListener&) = delete;
};

}  // namespace base
