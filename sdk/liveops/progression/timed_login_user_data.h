#pragma once
// Where the player stands in his cycle of login rewards, as his profile says.

#include <map>
#include <vector>

#include "platform/base/date_time.h"
#include "platform/base/value.h"

namespace Kalvon::SDK {

struct TimedLoginBonusUserData {
  std::string cycleId;    // empty: he is in none
  std::int32_t step = 0;  // from 0
  base::DateTime lastClaim;
  std::vector<std::string> completed;
  std::map<std::string, float, std::less<>> statistics;  // since the last claim, under flattened keys

  TimedLoginBonusUserData() = default;
  explicit TimedLoginBonusUserData(const base::Value& profileDocument);
};

}  // namespace Kalvon::SDK
