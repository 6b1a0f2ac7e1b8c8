#pragma once
// An object's data as text, for logs that developers read.

#include <string>

#include "platform/base/value.h"

namespace base {

// One line for each entry: "[Name] = value", with maps and lists as JSON.
// The authorization header of a request is masked.
std::string GetObjectProperties(const Value& object);

}  // namespace base
