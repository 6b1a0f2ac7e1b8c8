#pragma once
// The profile document: a player's saved state as the backend keeps it, read into records.

#include <map>

#include "sdk/gamedata/currencies.h"
#include "sdk/liveops/events/event_progress.h"
#include "sdk/liveops/inbox/rewards.h"
#include "sdk/liveops/progression/timed_login_user_data.h"
#include "sdk/social/division.h"
#include "sdk/store/watch_to_earn_profile_data.h"
#include "sdk/user/card_collection.h"
#include "sdk/user/chest_collection.h"
#include "sdk/user/deck.h"
#include "sdk/user/user_profile_data.h"

namespace Kalvon::SDK {

// It always lives in a shared_ptr: the player's model shares its cards, chests and currencies instead of copying them.
struct PersistentData : std::enable_shared_from_this<PersistentData> {
  // Reads all or throws. Another player's document comes without currencies. Needs a running core with game data.
  explicit PersistentData(const Value& document, bool loadCurrency = true);

  DecksData decks;
  UserProfileData userProfile;
  CardCollectionData cardCollection;
  ChestCollectionUserData chestCollectionUserData;
  CurrencyData currency;
  TitleInfo titleInfo;
  base::DateTime timeStamp;  // UTC; it orders snapshots
  std::int64_t mark = 0;     // the backend's is another as soon as this is no longer what he has
  std::int32_t gameDataVersion = 0;
  std::int32_t loginCount = 0;
  std::map<std::string, std::int32_t, std::less<>> purchasesLimit;  // purchases made, by the id of their limit

  Value tutorials;  // a map and a list as they were sent; none when they were not
  Value achievements;

  EventsProgressContainer events;
  DivisionData divisionUserData;
  TimedLoginBonusUserData timedLoginBonusUserData;
  WatchToEarnProfileData watchToEarnData;
  Rewards rewards;
  std::vector<CompletedDailyChallenges> completedDailyChallenges;

  // For logs only.
  Value ToDictionary() const;
  std::string GenerateProfileString() const;

  static std::optional<base::DateTime> GetTimeStamp(const Value& document);  // none is an error in the log
};

}  // namespace Kalvon::SDK
