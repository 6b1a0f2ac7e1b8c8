#pragma once
// What an exception says.

#include <exception>
#include <string>

namespace base {

std::string TextOf(const std::exception_ptr& failure);

}  // namespace base
