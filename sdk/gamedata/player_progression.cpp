/*
 * Reads the progression tables of the title data and answers which stadium, level or feature a
 * player has reached. The tables are filled once in the constructors and only searched afterwards.
 * Stadiums and user levels share one search for the highest row in reach, and a failure while
 * loading either is logged and passed on to the caller. Unlock thresholds and profile statistics
 * are plain row lists, whose missing fields mostly keep their defaults.
 */
#include "sdk/gamedata/player_progression.h"

namespace Kalvon::SDK {
namespace {

// The row that asks for most among those in reach; the first one is always in reach.
template <class Row, class InReach>
const Row* Highest(const std::vector<Row>& rows, std::int32_t Row::*required, InReach inReach) {
  const Row* highest = nullptr;
  for (const Row& row : rows) {
    // The first row is taken without asking inReach, so a player below every requirement still
    // gets a row, and null comes back only for an empty table. The rows need not be sorted, and of
    // two equal requirements the earlier one stays. With stadiums asking for 0, 300 and 600 and a
    // rating of 450, the 300 replaces the 0 and the 600 is refused.
    if (!highest || (row.*required > highest->*required && inReach(row.*required))) highest = &row;
  }
  return highest;
}

// Only a JSON truth value counts here, no number and no text.
bool ReadStrictBool(const Value& row, std::string_view key, EOnNotFound policy) {
  bool value = false;
  base::TryGetValueFromDic(row, key, value, policy);
  return value;
}

}  // namespace

StadiumDataObject::StadiumDataObject(const Value& row) {
  Read(row, "index", index);
  Read(row, "skillRating", requiredSkillRating);
  Read(row, "id", id);
  Read(row, "name", name);
  Read(row, "victoryCurrency", victoryCurrency);
  Read(row, "eloRatingK", eloRatingK, EOnNotFound::Log);
  skillRatingFloor = ReadStrictBool(row, "skillRatingFloor", EOnNotFound::Log);
}

StadiumGameData::StadiumGameData(const Value& list) {
  LogAndRethrow("Failed to load stadiums data", [&] {
    ForEachRow(list, "stadiums", [&](const Value& row) {
      StadiumDataObject stadium(row);
      // Indices count from 0, so in a list of five rows 4 passes and 5 is refused. Throwing in
      // here lets ForEachRow add the row's number and text before the failure is logged.
      if (stadium.index >= std::ssize(list.Items())) {
        throw std::runtime_error("stadium index greater than stadium count");
      }
      m_stadiums.push_back(std::move(stadium));
    });
  });
}

// Takes the place in the list, not the stadium's own index field; a place beyond the end throws
// std::out_of_range.
std::int32_t StadiumGameData::GetStadiumSkillRating(std::size_t position) const {
  return m_stadiums.at(position).requiredSkillRating;
}

const StadiumDataObject* StadiumGameData::GetHighestStadium(std::int32_t skillRating) const {
  return Highest(m_stadiums, &StadiumDataObject::requiredSkillRating,
                 [&](std::int32_t required) { return required <= skillRating; });
}

// Searches by the index field, because the order of the rows need not follow it.
std::string StadiumGameData::GetNameByIndex(std::int32_t stadiumIndex) const {
  auto found = std::ranges::find(m_stadiums, stadiumIndex, &StadiumDataObject::index);
  return found == m_stadiums.end() ? "" : found->name;
}

UserLevelDataObject::UserLevelDataObject(const Value& row) {
  Read(row, "index", level);
  Read(row, "experience", requiredExperience);
}

UserProfileGameData::UserProfileGameData(const Value& list) {
  LogAndRethrow("Failed to load User Levels data",
                [&] { m_levels = ReadRows<UserLevelDataObject>(list, "userLevels"); });
}

std::int32_t UserProfileGameData::GetExperienceForLevel(std::int32_t level) const {
  // Level 1 stands at position 0. Level 0 wraps round to the largest std::size_t, which at()
  // refuses with an exception, just like a level above the last.
  return m_levels.at(static_cast<std::size_t>(level) - 1).requiredExperience;
}

const UserLevelDataObject* UserProfileGameData::GetHighestLevel(std::int32_t experience) const {
  return Highest(m_levels, &UserLevelDataObject::requiredExperience,
                 [&](std::int32_t required) { return required <= experience; });
}

// Neither key has to be there. A row without "levelUnlock" keeps 0 and so opens its feature from
// level 0 on.
UnlockThresholdDefinition::UnlockThresholdDefinition(const Value& row) : data(row) {
  Read(row, "feature", feature, EOnNotFound::Nothing);
  Read(row, "levelUnlock", levelUnlock, EOnNotFound::Nothing);
}

UnlockThresholds::UnlockThresholds(const Value& titleData)
    : unlockThresholdsDefinition(ReadRows<UnlockThresholdDefinition>(
          ReadList(titleData, "unlockThresholds", EOnNotFound::Nothing), "unlockThresholds")) {}

const UnlockThresholdDefinition* UnlockThresholds::GetByFeature(std::string_view feature) const {
  auto found = std::ranges::find(unlockThresholdsDefinition, feature, &UnlockThresholdDefinition::feature);
  return found == unlockThresholdsDefinition.end() ? nullptr : &*found;
}

bool UnlockThresholds::IsUnlock(std::string_view feature, std::int32_t experienceLevel) const {
  // Any row of the feature may open it, whereas GetByFeature looks at the first one only. If a
  // feature has two rows, with levels -1 and 5, a player of level 6 has it unlocked through the
  // second.
  return std::ranges::any_of(unlockThresholdsDefinition, [&](const UnlockThresholdDefinition& threshold) {
    return threshold.feature == feature && threshold.IsUnlock(experienceLevel);
  });
}

ProfileGameplayStatsDefinition::ProfileGameplayStatsDefinition(const Value& row) {
  // An empty row gives a blank definition without errors in the log. It still takes its place in
  // the list, so readers can meet an empty id.
  if (row.IsNone()) return;
  Read(row, "id", id, EOnNotFound::LogError);
  Read(row, "source", source, EOnNotFound::LogError);
  Read(row, "source-param", sourceParam, EOnNotFound::Nothing);
  Read(row, "visible", visible, EOnNotFound::Nothing);
}

std::vector<ProfileGameplayStatsDefinition> ReadProfileGameplayStats(const Value& titleData) {
  return ReadRows<ProfileGameplayStatsDefinition>(ReadList(titleData, "profileGameplayStats", EOnNotFound::LogError),
                                                  "profileGameplayStats");
}

}  // namespace Kalvon::SDK
