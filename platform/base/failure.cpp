#include "platform/base/failure.h"

#include "platform/base/log.h"

namespace base {

std::string TextOf(const std::exception_ptr& failure) {
  try {
    std::rethrow_exception(failure);
  } catch (const std::exception& error) {
    return error.what();
  } catch (...) {
    return "unknown failure";
  }
}

void LogFailure(const std::exception_ptr& failure, std::string_view message) {
  Log(LogLevel::Exception, fmt::format("{}: {}", message, TextOf(failure)));
}

}  // namespace base
