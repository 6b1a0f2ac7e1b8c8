#pragma once
// One entry of a leaderboard.

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/task.h"

namespace services {
struct LeaderboardEntry;
struct Statistic;
}  // namespace services

namespace Kalvon::SDK {

class Clan;
struct StatDefinition;

struct LeaderboardData {
  std::string displayName;
  std::int32_t statValue = 0;
  std::string playFabId;
  std::int32_t position = 0;  // from 0
  std::string avatar;
  std::int32_t experienceLevel = 0;
  const StatDefinition* statDefinition = nullptr;  // none in entries from the backend
  std::shared_ptr<Clan> clan;                      // blank while it is not known; entries of one clan share it

  explicit LeaderboardData(const services::LeaderboardEntry& entry);
  explicit LeaderboardData(const StatDefinition& definition) : statDefinition(&definition) {}

  base::Task<> GetClanAsync();

  // The value of the statistic of that type; 0 without one.
  static std::int32_t GetStatisticsValue(const std::vector<services::Statistic>& statistics, std::string_view statType);
};

using LeaderboardPage = std::vector<LeaderboardData>;  // by position

}  // namespace Kalvon::SDK
