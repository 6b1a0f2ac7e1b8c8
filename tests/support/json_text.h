#pragma once
// The value that a test writes down as JSON.

#include <string_view>

#include "platform/base/json.h"

inline base::Value Json(std::string_view text) { return base::ParseJson(text).value(); }
