#pragma once
// The user record: the single values at the top level of a profile document.

#include "sdk/liveops/progression/daily_statistics.h"
#include "sdk/user/profile_records.h"

namespace Kalvon::SDK {

struct UserProfileData {
  std::int32_t currentDeck = 0;  // counted from 1
  std::int32_t skillRating = 0;
  std::int32_t maxSkillRatingReached = 0;
  std::int32_t experience = 0;
  std::int32_t experienceLevel = 0;
  std::string accountType;
  std::string userAvatar;
  LastMatchInfoData lastMatchInfo;
  InfoAlias infoAliasData;
  Streak streak;
  TimeWarp timeWarp;
  base::Value customData;  // a map or none, like the next
  base::Value statistics;  // flattened: "matches.won"
  DailyStatistics dailyStatisticsData;

  static UserProfileData LoadUserProfiledata(const base::Value& document);  // reads all or throws

  // Completes the document that offline mode starts from. Decks and cards it must bring itself. Needs a running core.
  static void AddMissingKeysToOfflineProfile(base::Value& profile);

  base::Value ToDictionary() const;  // for logs only
};

}  // namespace Kalvon::SDK
