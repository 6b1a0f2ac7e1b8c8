/*
 * Turns the player's profile document into a UserProfileData, and completes a document for offline
 * play. Loading goes key by key, and the policy given with a key decides how its absence is
 * reported. A record that is absent or not a map leaves its field at the default.
 */
#include "sdk/user/user_profile_data.h"

#include "platform/base/dictionary_tools.h"
#include "platform/base/random_id.h"
#include "sdk/core/core.h"
#include "sdk/core/core_builders.h"
#include "sdk/core/core_config.h"
#include "sdk/gamedata/rows.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::SDK {
namespace {

// Hands over the object under the key. A null there is passed over without a word.
template <class F>
void WithRecord(const Value& document, std::string_view key, EOnNotFound policy, F read) {
  // Stays empty unless a record is found. The result of the lookup is not used, since the IsMap
  // check decides whether the reader runs.
  Value record;
  base::TryGetDictionary(document, key, record, policy);
  if (record.IsMap()) read(record);
}

}  // namespace

UserProfileData UserProfileData::LoadUserProfiledata(const Value& document) {
  using enum EOnNotFound;
  UserProfileData user;
  // One wrapper around all the reading: whichever step throws, the failure is logged under this
  // text and thrown on, so a caller never receives a half-filled profile.
  LogAndRethrow("Failed to deserialize initialization data", [&] {
    if (!document.IsMap()) throw std::runtime_error("Json deserializer failed to get data structure");
    Read(document, "currentDeck", user.currentDeck);
    Read(document, "skillRating", user.skillRating, LogError);
    Read(document, "experience", user.experience, LogError);
    Read(document, "accountType", user.accountType, Nothing);
    Read(document, "experienceLevel", user.experienceLevel, LogError);
    // The level is at least 1: a 0 in the document becomes 1, and a 7 stays 7.
    user.experienceLevel = std::max(user.experienceLevel, 1);
    Read(document, "maxSkillRating", user.maxSkillRatingReached, LogError);
    base::TryGetValueFromDic(document, "avatar", user.userAvatar, Nothing);

    // Passed on without the map check that WithRecord makes, so LastMatchInfoData has to cope with
    // an entry that is absent.
    user.lastMatchInfo = LastMatchInfoData(document["lastMatchInfo"]);
    if (Value statistics; base::TryGetDictionary(document, "statistics", statistics, Nothing)) {
      user.statistics = base::StatsToDictionary(statistics, ".");
    }
    user.customData = ReadMap(document, "customData", Nothing);
    WithRecord(document, "aliasInfo", LogError, [&](const Value& record) { user.infoAliasData = InfoAlias(record); });
    WithRecord(document, "streak", Warning, [&](const Value& record) { user.streak = Streak(record); });
    WithRecord(document, "dailyStatistics", Warning,
               [&](const Value& record) { user.dailyStatisticsData = DailyStatistics(record); });
    Read(document, "timeWarp", user.timeWarp.milliseconds, LogError);
  });
  return user;
}

void UserProfileData::AddMissingKeysToOfflineProfile(Value& profile) {
  // Throws without a running core, before the profile has been touched.
  Core& core = RunningCore();
  // The first 19 characters are the date (10), the T and the time to the second (8). Fractions and
  // zone are cut off and a plain Z is put behind, so at 12:30:45 the text ends in 12:29:45Z.
  std::string aMinuteAgo = base::ToIsoText(base::DateTime::Now() + -base::MinuteMs).substr(0, 19) + "Z";
  Value::Entry defaults[] = {
      {"experienceLevel", 1},
      {"experience", 0},
      {"skillRating", 0},
      {"maxSkillRating", 0},
      {"accountType", ""},
      {"currentDeck", 1},
      {"avatar", ""},
      {"lastMatchInfo", Value::Map()},
      {"statistics", Value::Map()},
      {"customData", Value::Map()},
      {"aliasInfo", Value::Map({{"alias", core.Builders().GetDefaultAlias()},
                                {"changesCount", 0},
                                {"lastChange", 0},
                                {"canChange", true}})},
      {"streak", Value::Map()},
      {"dailyStatistics", Value::Map()},
      {"timeWarp", 0},
      {"generatedAt", aMinuteAgo},
      {"tutorialSteps", Value::Map()},
      {"currencies", Value::Map()},
      {"titleInfo", Value::Map({{"Origination", ""},
                                {"Created", aMinuteAgo},
                                {"FirstLogin", aMinuteAgo},
                                {"LastLogin", aMinuteAgo},
                                {"isBanned", false},
                                {"TitlePlayerAccount", Value::Map({{"Id", base::NewRandomId()}})}})},
      {"achievements", Value::List()},
      {"purchases", Value::Map()},
      {"completedDailyChallenges", Value::Map()},
      {"kalvonAdminRewards", Value::List()},
      {"division", Value::Map({{"divisionId", Value()}, {"groupId", Value()}})},
      {"divisionRewards", Value::Map()},
      {"gameDataVersion", core.Config().gameDataVersion},
  };
  // Works on the top level only: an aliasInfo that is already there is not searched for missing
  // inner keys. The defaults agree with the loader above, where 1 is also the lowest
  // experienceLevel.
  for (auto& [key, value] : defaults) base::TryAdd(profile, key, value);
}

// The keys differ from those that LoadUserProfiledata reads, so the result is no input for it. The
// alias sits under one flat key with a dot in it, not in a nested map, and a blank alias is given
// as an empty Value.
Value UserProfileData::ToDictionary() const {
  return Value::Map({{"m_currentDeck", currentDeck},
                     {"m_skillRating", skillRating},
                     {"m_experience", experience},
                     {"m_experienceLevel", experienceLevel},
                     {"m_infoAliasData.m_alias", infoAliasData.alias.empty() ? Value() : infoAliasData.alias}});
}

}  // namespace Kalvon::SDK
