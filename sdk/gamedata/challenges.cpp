/*
 * Reads achievements and daily challenges into tables keyed by id. Daily challenges come from two
 * lists: "challengesTemplates" describes them, and "dailyChallenges" then adds the weekdays on
 * which they run. The templates must be read first, because a schedule row is attached by looking
 * up its id.
 */
#include "sdk/gamedata/challenges.h"

#include "platform/base/text.h"

namespace Kalvon::SDK {

AchievementDefinition::AchievementDefinition(const Value& row) : sourceData(row) {
  Read(row, "id", id);
  Read(row, "field", field);
  Read(row, "value", value);
  Read(row, "bundle", bundle);
  Read(row, "asset", asset);
}

AchievementGameData ReadAchievements(const Value& titleData) {
  return ReadGoodRowsByKey(ReadList(titleData, "achievements"), "", &AchievementDefinition::id);
}

DailyChallengesDefinition::DailyChallengesDefinition(const Value& row) : sourceData(row.Clone()) {
  // Throwing is how a row without an id gets left out by ReadGoodRowsByKey.
  if (!Read(row, "id", id, EOnNotFound::Warning)) throw std::runtime_error("A daily challenge has no id");
  Read(row, "field", field, EOnNotFound::Warning);
  Read(row, "value", value, EOnNotFound::Warning);
  Read(row, "bundle", bundle, EOnNotFound::Warning);
  Read(row, "asset", asset, EOnNotFound::Nothing);
  // Starts the list to which ReadDailyChallenges adds schedule rows; it relies on the key being
  // there.
  sourceData.Set("challengesTemplates", Value::List());
}

DailyChallengesGameData ReadDailyChallenges(const Value& titleData) {
  auto challenges = ReadGoodRowsByKey(
      ReadList(titleData, "challengesTemplates", EOnNotFound::Warning),
      "Error while creating a DailyChallengesDefinition object from :", &DailyChallengesDefinition::id);
  for (const Value& row : ReadList(titleData, "dailyChallenges", EOnNotFound::Warning).Items()) {
    if (!row.IsMap()) continue;
    std::string id, weekday;
    bool isExtra = false;
    if (!Read(row, "id", id, EOnNotFound::Warning)) continue;
    Read(row, "weekday", weekday, EOnNotFound::Warning);
    Read(row, "extraChallenge", isExtra, EOnNotFound::Warning);
    // " Monday " is stored as "monday", the spelling that WeekdayName gives. A row whose id has no
    // template has no effect.
    if (DailyChallengesDefinition* challenge = challenges.Find(id)) {
      (isExtra ? challenge->extraChallenges : challenge->challenges).insert(base::ToLower(base::Trim(weekday)));
      challenge->sourceData.Find("challengesTemplates")->Add(row);
    }
  }
  return challenges;
}

}  // namespace Kalvon::SDK
