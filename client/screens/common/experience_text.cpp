/*
 * Turns a player's total experience into the two numbers of a progress bar, counted from the start
 * of his level. The overload for a profile only unpacks it for the one that computes.
 */
#include "client/screens/common/experience_text.h"

#include "client/ui/text/zarn_loc.h"
#include "sdk/gamedata/player_progression.h"
#include "sdk/user/basic_user_profile.h"

namespace Kalvon::ZarnVorda {

ExperienceData UserExtensions::GetExperienceDataByLevel(const SDK::UserProfileGameData& levels, int experience,
                                                        int currentLevel) {
  const int level = std::max(currentLevel, 1);
  // The last level has no next one to measure against, so with a LevelsCount of 10, level 9 and
  // above read as the maximum.
  if (level >= static_cast<int>(levels.LevelsCount()) - 1) {
    const std::string max = ZarnLoc::GetTranslationOrDefault(ZarnLoc::kMaxKey);
    return {max, max, true};
  }
  // If the level starts at 100 and the next at 250, an experience of 130 gives "30" of "150".
  const int reached = levels.GetExperienceForLevel(level);
  return {std::to_string(experience - reached), std::to_string(levels.GetExperienceForLevel(level + 1) - reached)};
}

ExperienceData UserExtensions::GetExperienceDataByLevel(const SDK::UserProfileGameData& levels,
                                                        const SDK::BasicUserProfile& user) {
  return GetExperienceDataByLevel(levels, user.Experience(), user.ExperienceLevel());
}

}  // namespace Kalvon::ZarnVorda
