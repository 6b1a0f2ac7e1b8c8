#pragma once
// Asks the backend for pages of a statistic's leaderboard, and attaches the clans of the players on them.

#include <optional>

#include "platform/services/common.h"
#include "sdk/social/leaderboard_data.h"

namespace Kalvon::SDK {

class Core;

class LeaderboardManagement : public base::Lifetime {
 public:
  explicit LeaderboardManagement(Core& core) : m_core(core) {}
  ~LeaderboardManagement() { EndLifetime(); }

  // The statistic has its backend name here. None after an error, which the log has.
  base::Task<std::optional<LeaderboardPage>> RequestLeaderboard(std::string statisticName, std::int32_t startPosition,
                                                                std::int32_t requestedQuantity);
  base::Task<std::optional<LeaderboardPage>> GetLeaderboardAroundPlayer(std::string statisticName,
                                                                        std::int32_t requestedQuantity,
                                                                        std::string playfabId = {});  // empty: oneself

  // A clan that cannot be found out stays blank.
  base::Task<LeaderboardPage> LoadClanAsync(LeaderboardPage page);

 private:
  using Entries = std::vector<services::LeaderboardEntry>;
  base::Task<std::optional<LeaderboardPage>> ReadPage(std::string statisticName, services::Answer<Entries> query);

  Core& m_core;
};

}  // namespace Kalvon::SDK
