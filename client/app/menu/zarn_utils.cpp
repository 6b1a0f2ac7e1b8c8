/*
 * Answers small questions from the loaded game data, the signed-in user and the SDK's clock. The
 * functions are static and keep nothing between calls, so each answer follows the data as it
 * stands at that moment.
 */
#include "client/app/menu/zarn_utils.h"

#include "client/screens/account/favorite_team_picker.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/json_tools.h"
#include "platform/engine/services/localization.h"
#include "sdk/core/clock.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

std::string ZarnUtils::GetDateString(std::int64_t unixTimeStamp) {
  constexpr std::pair<const char*, std::int64_t> kUnits[] = {
      {"Days", base::DayMs}, {"Hours", base::HourMs}, {"Minutes", base::MinuteMs}, {"Seconds", base::SecondMs}};
  const std::int64_t span = SDK::Core::Instance()->Clock()->Time() - base::DateTime::Clamped(unixTimeStamp);
  const std::string ago = " " + engine::Localization::Find("Ago").value_or("ago");  // empty where it stands in front
  // Goes from the largest unit down and counts whole units: 90,000 ms skips days and hours and
  // gives 1 minute. Under a second, or for a time still to come, no unit fits and the bare word is
  // returned.
  for (auto [term, length] : kUnits) {
    if (span < length) continue;
    const std::string unit = ZarnLoc::GetTranslationWithParameter(term, ZarnLoc::kPluralKey, span / length);
    return ZarnLoc::Format("display_time_ago", {std::to_string(span / length), unit}) + ago;
  }
  return ago;
}

base::Value ZarnUtils::GetStadiumSheet() {
  return SDK::ReadList(SDK::LoadedGameData().sourceData, "stadiums", base::EOnNotFound::LogError);
}

std::string ZarnUtils::GetDefaultFavoriteTeamAssetID() {
  const base::Value& general = SDK::LoadedGameData().general.sourceData;
  const std::string teamId = SDK::ReadText(general, "defaultFavouriteTeam", base::EOnNotFound::LogError);
  return ZarnFavoriteTeamUtils::GetAssetId(teamId).value_or("");
}

int ZarnUtils::GetPlayerCurrentLevel() { return GetLevel(SDK::SignedInUser().Experience()); }

int ZarnUtils::GetLevel(int experience) {
  const SDK::UserProfileGameData& levels = SDK::LoadedGameData().user;
  // Walks down from the top level to the first threshold that the experience reaches. With
  // thresholds 0, 100 and 250, an experience of 120 falls short of level 3 and stops at 2; below
  // the first threshold the result is 0.
  int level = static_cast<int>(levels.LevelsCount());
  while (level > 0 && experience < levels.GetExperienceForLevel(level)) --level;
  return level;
}

void ZarnUtils::DelayAction(const base::Lifetime& owner, float time, std::function<void()> callback) {
  // An empty callback schedules nothing.
  if (callback) engine::After(owner, time, std::move(callback)).RealTime();
}

}  // namespace Kalvon::ZarnVorda
