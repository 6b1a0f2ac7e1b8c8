#pragma once
// Goals on the player's statistics: achievements for good, challenges for a day.

#include <set>

#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {

struct AchievementDefinition {
  std::string id;
  std::string field;  // the statistic
  float value = 0;    // to reach
  std::string bundle;
  std::string asset;
  Value sourceData;

  explicit AchievementDefinition(const Value& row);
};

using AchievementGameData = ListedValuesDictionary<std::string, AchievementDefinition>;  // by id

// A missing list is an exception, a broken row is left out.
AchievementGameData ReadAchievements(const Value& titleData);

struct DailyChallengesDefinition {
  std::string id;
  std::string field;  // of the statistics of the day
  std::int32_t value = 0;
  std::string bundle;
  std::string asset;
  std::set<std::string> challenges;       // weekdays, "monday"
  std::set<std::string> extraChallenges;  // weekdays on which it is open once all others are claimed
  Value sourceData;                       // its row, with its rows of the schedule under "challengesTemplates"

  explicit DailyChallengesDefinition(const Value& row);
};

using DailyChallengesGameData = ListedValuesDictionary<std::string, DailyChallengesDefinition>;  // by id

DailyChallengesGameData ReadDailyChallenges(const Value& titleData);

}  // namespace Kalvon::SDK
