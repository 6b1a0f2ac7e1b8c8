#pragma once
// Arguments that game data give to a rule, a buff or an ability. They are read by position: their names are for the
// reader of the data. A missing one counts as 0, false or empty, one of another kind is an error in the log as well.

#include <span>
#include <string>
#include <vector>

#include "platform/base/value.h"
#include "platform/simulation/fixed_point.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda::ArgsParser {

std::int32_t GetIntValue(std::size_t index, std::span<const base::Value> args);
FP GetFPValue(std::int32_t divisor, std::size_t index, std::span<const base::Value> args);
std::string GetStringValue(std::size_t index, std::span<const base::Value> args);
bool GetBoolValue(std::size_t index, std::span<const base::Value> args);

// The values of a map of named arguments, in the order in which they are written.
std::vector<base::Value> GetClassArguments(const base::Value& argsData);

}  // namespace Kalvon::ZarnVorda::ArgsParser
