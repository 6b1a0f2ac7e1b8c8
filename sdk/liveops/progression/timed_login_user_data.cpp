/*
 * Reads the player's place in the login cycle, his completed ids and his counters from the profile
 * document, keeping the defaults for what is missing.
 */
#include "sdk/liveops/progression/timed_login_user_data.h"

#include "platform/base/dictionary_tools.h"
#include "sdk/gamedata/rows.h"
#include "sdk/gamedata/saturate.h"

namespace Kalvon::SDK {

TimedLoginBonusUserData::TimedLoginBonusUserData(const Value& profileDocument) {
  if (const Value& current = profileDocument["timedLogin"]["current"]; current.IsMap()) {
    Read(current, "id", cycleId, EOnNotFound::Nothing);
    // The document counts steps from 1, so a missing number means the first step and 3 becomes
    // index 2.
    std::int32_t number = 1;
    Read(current, "currentStep", number, EOnNotFound::Nothing);
    // Widened to 64 bits so that subtracting from the smallest number cannot overflow.
    step = Saturate(std::int64_t{number} - 1);
    std::int64_t time = 0;
    if (Read(current, "lastClaimTimestamp", time, EOnNotFound::LogError)) lastClaim = base::DateTime::Clamped(time);
  }

  for (const Value& id : profileDocument["completed"].Items()) completed.push_back(base::TextOf(id));

  const Value counters = base::StatsToDictionary(profileDocument["timedLoginStatistics"], ".");
  for (const auto& [key, value] : counters.Entries()) {
    // A value that is no number is logged and left out; an empty one is skipped silently.
    if (const std::optional<float> number = base::ToFloat(value)) {
      statistics.emplace(key, *number);
    } else if (!value.IsNone()) {
      Logger::LogWarning("Value in statistics can not be converted to number \n{}: {}", key, base::TextOf(value));
    }
  }
}

}  // namespace Kalvon::SDK
