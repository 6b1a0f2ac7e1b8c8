#pragma once

#include <string_view>

#include "platform/base/json.h"

// The value that a test writes down as JSON.
inline base::Value Json(std::string_view text) { return base::ParseJson(text).value(); }
