#pragma once
// JSON text and back.

#include <optional>
#include <string>
#include <string_view>

#include "platform/base/value.h"

namespace base {

// Strict for what programs write. Lenient for what people wrote: commas may be missing or too many, a member's value
// that is no JSON counts as none (a broken number as 0), texts may hold line breaks and unknown escapes, and whatever
// follows the first value is ignored.
enum class JsonRules { Strict, Lenient };

// None for a text that is not JSON, ends too early or nests deeper than 64 levels. Numbers are doubles, the same on
// every machine; only whole ones beyond 2^53 are Int64, so that checksums and ids keep their digits.
std::optional<Value> ParseJson(std::string_view text, JsonRules rules = JsonRules::Strict);

// Without white space, in ASCII. Every number comes back unchanged, whole ones are written without exponent.
std::string WriteJson(const Value& value);

std::string FormatJson(std::string_view json);  // indented for reading
std::string MinifyJson(std::string_view json);  // without the white space between its parts

}  // namespace base
