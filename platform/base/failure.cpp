#include "platform/base/failure.h"

#include <fmt/core.h>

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
  fmt::print(stderr, "{}: {}\n", message, TextOf(failure));
}

}  // namespace base
