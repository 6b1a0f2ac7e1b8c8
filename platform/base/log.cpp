/*
 * Passes each message to one replaceable listener, or prints it when there is none and its level
 * is Warning or below in number.
 */
#include "platform/base/log.h"

#include <memory>
#include <mutex>

namespace base {
namespace {

std::mutex listenerMutex;
std::shared_ptr<const LogListener> currentListener;

}  // namespace

void Log(LogLevel level, std::string_view message) {
  std::shared_ptr<const LogListener> listener;
  {
    std::lock_guard lock(listenerMutex);
    // This copy keeps the listener alive through the call even if another thread replaces it
    // meanwhile.
    listener = currentListener;
  }
  if (listener) {
    (*listener)(level, message);  // outside the lock: a listener may log
  } else if (level <= LogLevel::Warning) {
    fmt::print(stderr, "{}\n", message);
  }
}

LogListener SetLogListener(LogListener listener) {
  auto next = listener ? std::make_shared<const LogListener>(std::move(listener)) : nullptr;
  std::lock_guard lock(listenerMutex);
  currentListener.swap(next);
  return next ? *next : LogListener{};
}

}  // namespace base
