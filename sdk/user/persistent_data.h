#pragma once
// The profile document: a player's saved state as the backend keeps it, read into records.

#include <map>

#include "sdk/gamedata/currencies.h"
#include "sdk/user/card_collection.h"
#include "sdk/user/chest_collection.h"
#include "sdk/user/deck.h"
#include "sdk/user/user_profile_data.h"

namespace Kalvon::SDK {

class EventsProgressContainer;
class Rewards;
class WatchToEarnProfileData;
struct CompletedDailyChallenges;
struct DivisionData;
struct TimedLoginBonusUserData;

// It always lives in a shared_ptr: the player's model shares its cards, chests and currencies instead of copying them.
struct PersistentData : std::enable_shared_from_this<PersistentData> {
  // Reads all or throws. Another player's document comes without currencies. Needs a running core with game data.
  explicit PersistentData(const Value& document, bool loadCurrency = true);
  ~PersistentData();

  DecksData decks;
  UserProfileData userProfile;
  CardCollectionData cardCollection;
  ChestCollectionUserData chestCollectionUserData;
  CurrencyData currency;
  TitleInfo titleInfo;
  base::DateTime timeStamp;  // UTC; it orders snapshots
  std::int32_t gameDataVersion = 0;
  std::int32_t loginCount = 0;
  std::map<std::string, std::int32_t, std::less<>> purchasesLimit;  // purchases made, by the id of their limit

  Value tutorials;  // a map and a list as they were sent; none when they were not
  Value achievements;

  // None of these is null.
  std::shared_ptr<EventsProgressContainer> events;
  std::shared_ptr<DivisionData> divisionUserData;
  std::shared_ptr<TimedLoginBonusUserData> timedLoginBonusUserData;
  std::shared_ptr<WatchToEarnProfileData> watchToEarnData;
  std::shared_ptr<Rewards> rewards;
  std::vector<CompletedDailyChallenges> completedDailyChallenges;

  // For logs only.
  Value ToDictionary() const;
  std::string GenerateProfileString() const;

  static std::optional<base::DateTime> GetTimeStamp(const Value& document);  // none is an error in the log
};

}  // namespace Kalvon::SDK
