/*
 * Claims the reward for a watched ad, reports it to analytics and keeps the player's segments
 * fresh. HandleAdFinished notes the state before the claim, lets TryClaim fetch the reward from
 * the backend, or from the game data in offline mode, and reports it if there is one.
 */
#include "sdk/store/watch_to_earn_core_controller.h"

#include "platform/base/profiler.h"
#include "sdk/analytics/analytics_bodies.h"
#include "sdk/backend/backend_client.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {

WatchToEarnCoreController::WatchToEarnCoreController(Core& core) : m_core(core) {
  core.User()->UserDataReceivedEvent.Add(*this, [this] { OnUserDataReceivedEvent(); });
}

void WatchToEarnCoreController::OnUserDataReceivedEvent() {
  float now = base::Profiler::TimeSeconds();
  // Limits how often user data leads to a segment request: after one at 100 seconds, events before
  // 140 are ignored.
  if (now < m_nextCheck) return;
  m_nextCheck = now + CheckInterval;
  base::Detach(m_core.User()->GetSegmentsAsync());
}

void WatchToEarnCoreController::HandleAdStarted(std::string_view placementId) {
  Analytics::SendWatchToEarnAdStarted(placementId);
}

Task<std::optional<ItemCollection>> WatchToEarnCoreController::HandleAdFinished(std::string placementId) {
  // Both values are taken before the await, since the claim can change the currencies and the
  // segments may change meanwhile.
  Value currencyBefore = Analytics::CurrencyMap();
  std::string rewardId = BestRewardId(placementId);
  std::optional<ItemCollection> reward = co_await TryClaim(placementId);
  if (reward) {
    Logger::Log("WatchToEarnCoreController: backend claim successful");
    Analytics::SendWatchToEarnAdFinished(placementId, Analytics::CreateWatchToEarnRewardData(rewardId), currencyBefore);
  } else {
    Logger::Log("WatchToEarnCoreController: Error accessing backend");
  }
  co_return reward;
}

Task<std::optional<ItemCollection>> WatchToEarnCoreController::TryClaim(std::string placementId) {
  if (m_core.Config().offlineMode) {
    // Offline the reward is only looked up: no request is sent and no change of items is
    // announced.
    co_return m_core.GameData()->watchToEarnData.FindRewards(placementId, BestRewardId(placementId));
  }
  Transaction transaction("WatchToEarnCoreController.ClaimRewardFromBackend", true);
  std::optional<ItemCollection> reward =
      co_await m_core.BackendClient()->ClaimItemWatchToEarn(placementId, transaction);
  if (reward) {
    Logger::Log("Claimed a WatchToEarn reward");
    m_core.User()->NotifyUserItemsChanged();
  } else {
    Logger::Log("Failed to claim a WatchToEarn reward");
  }
  co_return reward;
}

// Empty while the segments are not loaded or when no rule fits. Online it serves only the
// analytics, as the claim sends just the placement.
std::string WatchToEarnCoreController::BestRewardId(std::string_view placementId) const {
  const auto& segments = m_core.User()->Segments();
  const auto* rule =
      segments ? m_core.GameData()->watchToEarnData.CalculateBestReward(placementId, *segments) : nullptr;
  return rule ? rule->rewardId : "";
}

}  // namespace Kalvon::SDK
