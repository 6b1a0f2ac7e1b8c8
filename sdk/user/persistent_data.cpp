/*
 * Turns the backend's profile document into typed records in a single pass of the constructor.
 * Decks, user profile and cards are read first, in the initializer list; the body then refuses
 * sections that are null and reads the rest. Most absent parts fall back to a default, some with a
 * log entry, while damaged ones can end the construction with an exception, so no half-read object
 * comes out. The way back to JSON covers a few parts and serves the log.
 */
#include "sdk/user/persistent_data.h"

#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

// These may be missing. A null in their place means that the document is damaged.
constexpr std::string_view SectionsThatAreNeverNull[] = {"titleInfo",   "purchases",       "completedDailyChallenges",
                                                         "division",    "divisionRewards", "events",
                                                         "watchToEarn", "rewards",         "sessionCount"};

// Each count is wrapped in a one-entry map under its own id, so that the common Read can check it
// and name the id. counts[id] creates the entry with 0 before Read runs.
std::map<std::string, std::int32_t, std::less<>> ReadPurchases(const Value& purchases) {
  std::map<std::string, std::int32_t, std::less<>> counts;
  // By way of its text, so that a fraction is refused and not rounded.
  for (const auto& [id, count] : purchases.Entries()) Read(Value::Map({{id, base::TextOf(count)}}), id, counts[id]);
  return counts;
}

// A document without the section and a section without the number both give 0. Only the second is
// logged as an error here.
std::int32_t ReadLoginCount(const Value& document) {
  std::int32_t count = 0;
  Value sessions = ReadMap(document, "sessionCount", EOnNotFound::Warning);
  if (sessions.IsMap() && !Read(sessions, "loginCount", count, EOnNotFound::Nothing)) {
    Logger::LogError("User profile contains sessionCount but no loginCount within it. this should not happen");
  }
  return count;
}

}  // namespace

PersistentData::PersistentData(const Value& document, bool loadCurrency)
    : decks(DecksData::LoadDecks(document)),
      userProfile(UserProfileData::LoadUserProfiledata(document)),
      cardCollection(document) {
  using enum EOnNotFound;
  Logger::Log("{}", base::WriteJson(userProfile.ToDictionary()));
  for (std::string_view key : SectionsThatAreNeverNull) {
    const Value* section = document.Find(key);
    // Find tells an absent key from one that holds null: a document without "division" goes on,
    // one with "division": null is refused.
    if (section && section->IsNone()) throw std::runtime_error(fmt::format("The profile's [{}] is null", key));
  }

  events = EventsProgressContainer::CreateFromSerializedData(document);
  std::optional<base::DateTime> generatedAt = GetTimeStamp(document);
  // Without a readable date the snapshot is dated with the server's present time, so it ranks as
  // one taken just now.
  timeStamp = generatedAt ? *generatedAt : base::DateTime{SignedInUser().PlayerClock().ServerTime()};
  mark = document["mark"].As<std::int64_t>().value_or(0);
  base::TryGetDictionary(document, "tutorialSteps", tutorials, Warning);
  // Without loadCurrency the currencies stay as constructed, which is how PublicUser reads
  // somebody else's document.
  if (loadCurrency) currency = CurrencyData(ReadMap(document, "currencies", LogError));
  if (Value section = ReadMap(document, "titleInfo", LogError); section.IsMap()) titleInfo = TitleInfo(section);
  base::TryGetList(document, "achievements", achievements, LogError);
  purchasesLimit = ReadPurchases(document["purchases"]);
  completedDailyChallenges = CompletedDailyChallenges::ReadAll(document["completedDailyChallenges"]);
  if (document["division"].IsMap()) divisionUserData.LoadFromDeserializedObject(document["division"]);
  if (document["divisionRewards"].IsMap()) {
    divisionUserData.LoadRewardsFromDeserializedObject(document["divisionRewards"]);
  }
  Read(document, "gameDataVersion", gameDataVersion, Nothing);
  timedLoginBonusUserData = TimedLoginBonusUserData(document);
  watchToEarnData.LoadFromDeserializedObject(document);
  if (Value section = ReadMap(document, "rewards", Warning); section.IsMap()) rewards = Rewards(section);
  loginCount = ReadLoginCount(document);
  chestCollectionUserData = ChestCollectionUserData(ReadMap(document, "chestSlots", LogError));
}

// The keys are not those the constructor reads: currencies go out as "CurrencyData" but come in as
// "currencies". The result can therefore not be read back as a document.
Value PersistentData::ToDictionary() const {
  return Value::Map({{"Decks", decks.ToDictionary()},
                     {"CurrencyData", SDK::ToDictionary(currency.CurrencyById())},
                     {"CardCollection", cardCollection.ToDictionary()},
                     {"UserProfile", userProfile.ToDictionary()},
                     {"Chests", chestCollectionUserData.ToDictionary()}});
}

std::string PersistentData::GenerateProfileString() const { return base::WriteJson(ToDictionary()); }

// A missing date and one that cannot be parsed both give none, each with its own message, and the
// constructor then falls back to the server's time.
std::optional<base::DateTime> PersistentData::GetTimeStamp(const Value& document) {
  std::string text;
  if (!base::TryGetValueFromDic(document, "generatedAt", text, EOnNotFound::Warning)) {
    Logger::LogError("Couldn't get user profile timestamp");
    return std::nullopt;
  }
  std::optional<base::DateTime> stamp = base::ToDatimeOrNull(text, true);
  if (!stamp) Logger::LogError("Couldn't parse datetime from user profile");
  return stamp;
}

}  // namespace Kalvon::SDK
