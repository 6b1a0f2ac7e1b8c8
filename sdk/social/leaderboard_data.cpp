/*
 * Builds a leaderboard entry from the backend's data and fetches its clan on demand. An entry
 * starts with a Clan record made from itself, which GetClanAsync later asks to load. The
 * experience level is looked up through the game data, so building an entry needs a running core.
 */
#include "sdk/social/leaderboard_data.h"

#include "platform/services/backend.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/social/clan.h"
#include "sdk/social/signed_in.h"

namespace Kalvon::SDK {

// clan is the last member declared, so the others are already set when Clan is given the entry.
LeaderboardData::LeaderboardData(const services::LeaderboardEntry& entry)
    : displayName(entry.displayName),
      statValue(entry.value),
      playFabId(entry.accountId),
      position(entry.position),
      avatar(entry.avatarUrl),
      experienceLevel(GetStatisticsValue(entry.statistics, "ExperienceLevel")),
      clan(std::make_shared<Clan>(*this)) {}

base::Task<> LeaderboardData::GetClanAsync() {
  Logger::Log("Clan");
  if (!clan) clan = std::make_shared<Clan>(*this);
  std::shared_ptr<Clan> record = clan;  // the entry may go with its page during the wait
  co_await record->GetUserClan();
  Logger::Log("Clan -->{}", record->Id());
}

// The type is first translated to the backend's name through the game data, then sought among the
// player's statistics. A type without a definition is logged; a player who lacks the statistic
// gets 0 without a log.
std::int32_t LeaderboardData::GetStatisticsValue(const std::vector<services::Statistic>& statistics,
                                                 std::string_view statType) {
  const StatDefinition* definition = SignedIn::TheCore().GameData()->statsData.GeStatDefinitionByStatType(statType);
  if (!definition) {
    Logger::Log("stat gameName: {} doesn't exists", statType);
    return 0;
  }
  auto found = std::ranges::find(statistics, definition->playFabName, &services::Statistic::name);
  return found != statistics.end() ? found->value : 0;
}

}  // namespace Kalvon::SDK
