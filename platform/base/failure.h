#pragma once
// The last stop of a failure that nobody else handles: one log entry.

#include <exception>
#include <string>
#include <string_view>

namespace base {

std::string TextOf(const std::exception_ptr& failure);
void LogFailure(const std::exception_ptr& failure, std::string_view message);

}  // namespace base
