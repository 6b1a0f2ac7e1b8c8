#pragma once
// How a player climbs: stadiums by skill rating, levels by experience, features by level.

#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {

struct StadiumDataObject {
  std::int32_t index = 0;
  std::int32_t requiredSkillRating = 0;
  std::string id;
  std::string name;
  std::int32_t victoryCurrency = 0;
  std::int32_t eloRatingK = 0;
  bool skillRatingFloor = false;

  explicit StadiumDataObject(const Value& row);
};

class StadiumGameData {
 public:
  StadiumGameData() = default;
  explicit StadiumGameData(const Value& list);

  const std::vector<StadiumDataObject>& Stadiums() const { return m_stadiums; }
  std::int32_t GetStadiumSkillRating(std::size_t position) const;

  // The stadium in which a player of this rating plays: reached by a rating equal to what it asks for.
  const StadiumDataObject* GetHighestStadium(std::int32_t skillRating) const;
  std::string GetNameByIndex(std::int32_t stadiumIndex) const;  // empty for an unknown index

 private:
  std::vector<StadiumDataObject> m_stadiums;
};

struct UserLevelDataObject {
  std::int32_t level = 0;
  std::int32_t requiredExperience = 0;

  explicit UserLevelDataObject(const Value& row);
};

class UserProfileGameData {
 public:
  UserProfileGameData() = default;
  explicit UserProfileGameData(const Value& list);

  std::size_t LevelsCount() const { return m_levels.size(); }
  std::int32_t GetExperienceForLevel(std::int32_t level) const;  // levels count from 1

  // Unlike a stadium, a level is reached only by more experience than it asks for.
  const UserLevelDataObject* GetHighestLevel(std::int32_t experience) const;

 private:
  std::vector<UserLevelDataObject> m_levels;
};

struct UnlockThresholdDefinition {
  std::string feature;
  std::int32_t levelUnlock = 0;  // below 0: never
  Value data;

  explicit UnlockThresholdDefinition(const Value& row);
  bool IsUnlock(std::int32_t experienceLevel) const { return levelUnlock >= 0 && experienceLevel >= levelUnlock; }
};

struct UnlockThresholds {
  std::vector<UnlockThresholdDefinition> unlockThresholdsDefinition;

  UnlockThresholds() = default;
  explicit UnlockThresholds(const Value& titleData);

  const UnlockThresholdDefinition* GetByFeature(std::string_view feature) const;
  bool IsUnlock(std::string_view feature, std::int32_t experienceLevel) const;  // a feature without a row is locked
};

struct ProfileGameplayStatsDefinition {
  std::string id;
  std::string source;
  std::string sourceParam;
  bool visible = false;

  explicit ProfileGameplayStatsDefinition(const Value& row);
};

// The statistics that a profile shows, in their order.
std::vector<ProfileGameplayStatsDefinition> ReadProfileGameplayStats(const Value& titleData);

}  // namespace Kalvon::SDK
