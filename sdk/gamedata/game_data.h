#pragma once
// The title data: everything that the game's tables say, read and cross-checked.

#include "sdk/gamedata/analytics_definitions.h"
#include "sdk/gamedata/bots.h"
#include "sdk/gamedata/challenges.h"
#include "sdk/gamedata/chests.h"
#include "sdk/gamedata/countries.h"
#include "sdk/gamedata/divisions.h"
#include "sdk/gamedata/events.h"
#include "sdk/gamedata/general_game_data.h"
#include "sdk/gamedata/inbox_defaults.h"
#include "sdk/gamedata/login_bonus_data.h"
#include "sdk/gamedata/platform_notifications.h"
#include "sdk/gamedata/player_progression.h"
#include "sdk/gamedata/session_settings.h"
#include "sdk/gamedata/stores.h"
#include "sdk/gamedata/support.h"
#include "sdk/gamedata/watch_to_earn.h"

namespace Kalvon::SDK {

// Rows point at each other, so the object neither moves nor changes. Newer data makes a new one; keep the old one alive
// for as long as somebody may hold a row of it.
struct GameData {
  // A missing table or a broken row is an exception, which the log has too: with the table, the row and the key.
  explicit GameData(const Value& titleData);
  GameData(const GameData&) = delete;
  GameData& operator=(const GameData&) = delete;

  std::string dataVersion;
  std::string versionDeployNumber;
  GeneralGameData general;

  Tags tags;
  GameplayGameData cardData;
  RaritiesGameData rarity;
  BotsGameData bots;
  MatchTypes matches;
  QuantumSessionSettingsGameData quantumSessionSettings;

  StadiumGameData stadium;
  UserProfileGameData user;
  UnlockThresholds unlockThresholds;
  DivisionsGameData divisions;
  Stats statsData;
  std::vector<ProfileGameplayStatsDefinition> profileGameplayStatsData;

  CurrencyGameData currency;
  BundleContentData bundleContentData;
  ChestGameData chestGameData;
  ChestRewards chestRewards;
  std::vector<StoreDefinition> storeData;
  WatchToEarnGameData watchToEarnData;

  EventsGameData events;
  AchievementGameData achievements;
  DailyChallengesGameData dailyChallenges;
  TimedLoginData timedLogin;
  InboxGameData inbox;
  PlatformNotificationsGameData platformNotificationsData;

  CountriesData countriesData;
  SupportLinks supportLinks;
  HelpshiftTags helpshiftTags;
  AnalyticsGameData analyticsData;

  Value tutorialsData;  // lists as they stand, for those who read them
  Value tutorialStepsData;
  Value sourceData;  // the whole title data; the match and the screens have tables of their own in it

 private:
  void Load(const Value& titleData);
  void InitializeReferences();
};

}  // namespace Kalvon::SDK
