#pragma once
// Short forms from before the logger; they go when nothing uses them.

#include "platform/base/logger.h"

namespace base {

template <class... A>
void LogError(fmt::format_string<A...> text, A&&... arguments) {
  Logger::LogError(text, std::forward<A>(arguments)...);
}
template <class... A>
void LogWarning(fmt::format_string<A...> text, A&&... arguments) {
  Logger::LogWarning(text, std::forward<A>(arguments)...);
}
template <class... A>
void LogInfo(fmt::format_string<A...> text, A&&... arguments) {
  Logger::Log(text, std::forward<A>(arguments)...);
}

}  // namespace base
