#pragma once
// Two ways in which the client reads and writes JSON.

#include <cstdint>
#include <string_view>

#include "platform/base/value.h"

namespace Kalvon::ZarnVorda {

namespace JsonToolsExt {
// False, with an error in the log and an empty map, for a text that is no JSON object.
bool TryDeserializeDictionary(std::string_view json, base::Value& outDict);
}  // namespace JsonToolsExt

// A span of milliseconds stands in JSON as a number of seconds.
namespace TimeSpanFloatSeconds {
base::Value WriteJson(std::int64_t milliseconds);
std::int64_t ReadJson(const base::Value& seconds);
}  // namespace TimeSpanFloatSeconds

}  // namespace Kalvon::ZarnVorda
