#pragma once
// Log lines of all layers.
//
//   LogWarning("Unknown matchType: {}", id);

#include <fmt/format.h>

#include <functional>
#include <string_view>
#include <utility>

namespace base {

enum class LogLevel { Off, Exception, Error, Warning, Info, All };  // the more severe the lower

void Log(LogLevel level, std::string_view message);

template <class... A>
void LogError(fmt::format_string<A...> text, A&&... arguments) {
  Log(LogLevel::Error, fmt::format(text, std::forward<A>(arguments)...));
}
template <class... A>
void LogWarning(fmt::format_string<A...> text, A&&... arguments) {
  Log(LogLevel::Warning, fmt::format(text, std::forward<A>(arguments)...));
}
template <class... A>
void LogInfo(fmt::format_string<A...> text, A&&... arguments) {
  Log(LogLevel::Info, fmt::format(text, std::forward<A>(arguments)...));
}

// Takes every line, from any thread. Without one, warnings and worse go to the standard error output.
using LogListener = std::function<void(LogLevel, std::string_view message)>;
LogListener SetLogListener(LogListener listener);  // gives back the one before

}  // namespace base
