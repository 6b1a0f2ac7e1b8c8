#pragma once
// How far a player is in his level, as a bar tells it.

#include <string>

namespace Kalvon::SDK {
class BasicUserProfile;
class UserProfileGameData;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

struct ExperienceData {
  std::string current, needed;  // within the level; at the top both are the word for it
  bool isMax = false;
};

namespace UserExtensions {

ExperienceData GetExperienceDataByLevel(const SDK::UserProfileGameData& levels, int experience, int currentLevel);
ExperienceData GetExperienceDataByLevel(const SDK::UserProfileGameData& levels, const SDK::BasicUserProfile& user);

}  // namespace UserExtensions

}  // namespace Kalvon::ZarnVorda
