/*
 * Fills one GameData from the title data in two stages. Load reads the tables one after another,
 * handing finished ones to those that build on them. InitializeReferences links the rows across
 * tables once they all sit in their final members. An exception in either stage is logged and
 * passed on, so no half-filled object comes into being.
 */
#include "sdk/gamedata/game_data.h"

#include "sdk/gamedata/error_codes.h"

namespace Kalvon::SDK {

GameData::GameData(const Value& titleData) {
  try {
    Load(titleData);
  } catch (...) {
    Logger::LogException(ErrorCodesCore::BootFailedToProcessGameData, std::current_exception(),
                         "Error while processing received GameData");
    throw;
  }
  // Outside the try above, so a failure to link is logged with its own message and not as a
  // failure to read.
  LogAndRethrow("An error occured while initializing gamedata references", [&] { InitializeReferences(); });
}

void GameData::Load(const Value& titleData) {
  // With version "7" and contentHash "ab" the result is "7.ab"; without a hash it stays "7".
  Read(titleData, "version", dataVersion, EOnNotFound::LogError);
  // With other tables a recording would be another match, and two players would see two.
  if (const Value* hash = titleData.Find("contentHash")) dataVersion += "." + base::TextOf(*hash);
  Read(titleData, "versionDeployNumber", versionDeployNumber, EOnNotFound::Nothing);
  general = GeneralGameData(ReadMap(titleData, "generalParameters"));

  // The tags must be read before the cards, whose constructor takes them.
  tags = Tags(titleData);
  cardData = GameplayGameData(titleData, tags);
  rarity = RaritiesGameData(ReadList(titleData, "rarities"));
  bots = BotsGameData(titleData);
  matches = MatchTypes(titleData);
  quantumSessionSettings = QuantumSessionSettingsGameData(titleData);

  stadium = StadiumGameData(ReadList(titleData, "stadiums"));
  user = UserProfileGameData(ReadList(titleData, "userLevels"));
  unlockThresholds = UnlockThresholds(titleData);
  divisions = DivisionsGameData(titleData);
  statsData = Stats(titleData);
  profileGameplayStatsData = ReadProfileGameplayStats(titleData);

  // The wrapper names the table in the log before the exception goes on to the constructor, which
  // logs it once more.
  LogAndRethrow("Failed to load currency definition data", [&] {
    currency = ReadRowsByKey(ReadList(titleData, "VirtualCurrencies"), "VirtualCurrencies",
                             &CurrencyDefinitionData::currencyCode);
  });
  bundleContentData = BundleContentData(titleData);
  // Takes the bundles just read, so these two lines cannot change places.
  chestGameData = ChestGameData(titleData, bundleContentData);
  chestRewards = ChestRewards(titleData);
  storeData = ReadStores(titleData);
  watchToEarnData = WatchToEarnGameData(titleData);

  events = EventsGameData(titleData);
  achievements = ReadAchievements(titleData);
  dailyChallenges = ReadDailyChallenges(titleData);
  timedLogin = TimedLoginData(titleData);
  inbox = InboxGameData(titleData);
  platformNotificationsData = PlatformNotificationsGameData(titleData);

  LogAndRethrow("Failed to load country definition data!", [&] {
    countriesData = ReadRowsByKey(ReadList(titleData, "countries"), "countries", &CountryDefinitionData::countryName);
  });
  supportLinks = SupportLinks(titleData);
  helpshiftTags = HelpshiftTags(titleData);
  analyticsData = ReadRowsByKey(ReadList(titleData, "analytics"), "analytics", &AnalyticDefinitionData::name);

  tutorialsData = ReadList(titleData, "tutorials");
  tutorialStepsData = ReadList(titleData, "tutorialSteps");
  sourceData = titleData;
}

void GameData::InitializeReferences() {
  // The cards need the rarities and the events the match types, so this must wait until Load is
  // through. Linking earlier would be lost or left dangling when Load assigns a member anew.
  cardData.InitializeReferences(rarity);
  matches.InitializeReferences();
  bots.InitializeReferences();
  events.InitializeReferences(matches);
}

}  // namespace Kalvon::SDK
