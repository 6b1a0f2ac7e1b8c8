/*
 * Reads the ad windows from the player's profile and answers whether an ad may be offered. A
 * window that still runs decides by its own count; without one, the limit in the game data
 * decides.
 */
#include "sdk/store/watch_to_earn_profile_data.h"

#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {

void WatchToEarnProfileData::LoadFromDeserializedObject(const Value& profile) {
  // Placements that the new profile lacks must not survive from the old one.
  m_entries.clear();
  for (const auto& [placementId, window] : profile["watchToEarn"].Entries()) {
    auto startedAt = window["startedAt"].As<std::int64_t>();
    auto remainingAds = window["remainingAds"].As<std::int32_t>();
    if (startedAt && remainingAds) {
      m_entries[placementId] = {*startedAt, window["finishAt"].As<std::int64_t>(), *remainingAds};
    }
  }
}

bool WatchToEarnProfileData::HasRemainingAds(std::string_view placementId) const {
  const WatchToEarnGameData& ads = Core::Instance()->GameData()->watchToEarnData;
  if (!ads.IsPlacementIdEnabled(placementId)) return false;

  const User& user = *User::GetInstance();
  // Segments not loaded yet count as none here, whereas HasRewardedSegment answers false.
  User::SegmentNames segments = user.Segments().value_or(User::SegmentNames());
  if (auto found = m_entries.find(placementId); found != m_entries.end()) {
    const WatchToEarnProfileDataEntry& window = found->second;
    UnixMs now = user.PlayerClock().Now();
    std::int64_t cooldown = ads.GetCooldownTimeInMinutes(placementId, segments) * base::MinuteMs;
    // A fixed end is still inside the window: with finishAt 10,000, it expires at 10,001. Without
    // one, a cooldown of 30 minutes expires it exactly 30 minutes after startedAt.
    bool expired = window.finishAt ? now > *window.finishAt : now - cooldown >= window.startedAt;
    if (!expired) return window.remainingAds > 0;
  }
  return ads.GetMaxAds(placementId, segments) > 0;
}

bool WatchToEarnProfileData::HasRewardedSegment(std::string_view placementId) const {
  const auto& segments = User::GetInstance()->Segments();
  return segments && Core::Instance()->GameData()->watchToEarnData.CalculateBestReward(placementId, *segments);
}

}  // namespace Kalvon::SDK
