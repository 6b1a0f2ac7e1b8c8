#pragma once
// Numbers of the game data's sheets are whole; many of them are tenths or hundredths of what a match reckons with.

#include "platform/base/json_tools.h"
#include "platform/simulation/fixed_point.h"

namespace Kalvon::ZarnVorda::JsonUtils {

// A missing number is an error in the log, and counts as `otherwise`.
inline simulation::FP GetFloatValue(const base::Value& data, std::string_view key, std::int32_t divisor = 1,
                                    std::int32_t otherwise = 0) {
  std::int32_t number = 0;
  base::TryGetInt(data, key, number, base::EOnNotFound::LogError, otherwise);
  return simulation::FP(number) / simulation::FP(divisor);
}

}  // namespace Kalvon::ZarnVorda::JsonUtils
