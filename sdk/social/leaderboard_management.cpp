/*
 * Fetches leaderboard pages and fills in the clans of their players. Both public queries go
 * through ReadPage, which turns an error into an empty optional, sorts the entries and hands them
 * to LoadClanAsync. That step asks for the players' profiles first, because they hold the clan
 * ids, and then for the clans in batches. A failure to get profiles still yields the page, with
 * its clans blank.
 */
#include "sdk/social/leaderboard_management.h"

#include <map>

#include "platform/base/task_tools.h"
#include "platform/services/backend.h"
#include "platform/services/services.h"
#include "sdk/backend/service_errors.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/social/clan.h"
#include "sdk/social/signed_in.h"
#include "sdk/user/player_summaries.h"

namespace Kalvon::SDK {
namespace {

constexpr std::size_t ClansPerQuery = 20;
constexpr int MaxClanQueries = 25;

// Has the same type as a real query, so offline mode takes the ordinary error path of ReadPage
// without asking the backend.
services::Answer<std::vector<services::LeaderboardEntry>> NoLeaderboardOffline() {
  co_return services::MakeError(services::ErrorCode::ConnectionError, "There are no leaderboards in offline mode");
}

}  // namespace

base::Task<std::optional<LeaderboardPage>> LeaderboardManagement::RequestLeaderboard(std::string statisticName,
                                                                                     std::int32_t startPosition,
                                                                                     std::int32_t requestedQuantity) {
  auto query = m_core.Config().offlineMode
                   ? NoLeaderboardOffline()
                   : m_core.Services().Players().GetLeaderboard(statisticName, startPosition, requestedQuantity);
  std::optional<LeaderboardPage> page = co_await ReadPage(statisticName, query);
  if (page) base::Logger::Log("Request leaderboard: {} success retrieving {} items", statisticName, page->size());
  co_return page;
}

base::Task<std::optional<LeaderboardPage>> LeaderboardManagement::GetLeaderboardAroundPlayer(
    std::string statisticName, std::int32_t requestedQuantity, std::string playfabId) {
  auto query = m_core.Config().offlineMode
                   ? NoLeaderboardOffline()
                   : m_core.Services().Players().GetLeaderboardAround(statisticName, playfabId, requestedQuantity);
  std::optional<LeaderboardPage> page = co_await ReadPage(statisticName, query);
  if (page) base::Logger::Log("Request leaderboard around player: {} success", statisticName);
  co_return page;
}

// An empty optional means an error; a successful answer without entries is an empty page. Callers
// must tell the two apart.
base::Task<std::optional<LeaderboardPage>> LeaderboardManagement::ReadPage(std::string statisticName,
                                                                           services::Answer<Entries> query) {
  services::Outcome<Entries> answer = co_await query;
  std::string routine = fmt::format("Request leaderboard: {} ", statisticName);
  if (PlayFabErrorHandler::CheckPlayFabErrorAndLogDescription(answer, routine)) co_return std::nullopt;

  LeaderboardPage page(answer.Result().begin(), answer.Result().end());
  // LeaderboardClient takes front() and back() as the lowest and highest positions, so the order
  // has to hold here. Entries with equal positions keep the backend's order.
  std::ranges::stable_sort(page, {}, &LeaderboardData::position);
  co_return co_await LoadClanAsync(std::move(page));
}

base::Task<LeaderboardPage> LeaderboardManagement::LoadClanAsync(LeaderboardPage page) {
  base::Logger::Log("LoadMembersAsync");
  std::vector<std::string> playerIds;
  for (const LeaderboardData& entry : page) playerIds.push_back(entry.playFabId);
  if (playerIds.empty()) co_return page;
  std::optional<std::vector<ProfileData>> profiles = co_await ProfileData::GetProfile(m_core, std::move(playerIds));
  if (!profiles) co_return page;

  // Grouping by clan means one lookup for each clan however many of its members are on the page.
  // The pointers lead into page, which must not grow, shrink or be reordered until the clans are
  // attached.
  std::map<std::string, std::vector<LeaderboardData*>> waitingForClan;
  for (LeaderboardData& entry : page) {
    auto profile = std::ranges::find(*profiles, entry.playFabId, &ProfileData::playerId);
    // Players without a profile or a clan keep their blank record. This also keeps an empty id
    // from matching the empty SignedIn::ClanId() of a player without a clan.
    if (profile == profiles->end() || profile->clanId.empty()) continue;
    // The player's own clan is already at hand, so its entries are filled from that record and it
    // is left out of the queries.
    if (profile->clanId != SignedIn::ClanId()) {
      waitingForClan[profile->clanId].push_back(&entry);
    } else if (entry.clan) {
      entry.clan->SetClan(*SignedIn::OwnClan());
    }
  }

  // 45 clans make batches of 20, 20 and 5. All batches are built before the first query starts,
  // since the queries refer to their elements and a growing vector would move them.
  std::vector<std::vector<std::string>> batches;
  for (const auto& [clanId, entries] : waitingForClan) {
    if (batches.empty() || batches.back().size() == ClansPerQuery) batches.emplace_back();
    batches.back().push_back(clanId);
  }
  base::ParallelTasks<ClanList> queries;
  for (const std::vector<std::string>& ids : batches) {
    std::function<base::Task<ClanList>()> query = [&ids] { return std::make_shared<Clan>()->TryGetClan(ids); };
    co_await base::AddParallel(queries, query, MaxClanQueries);
  }
  for (const base::Task<ClanList>& query : queries) {
    ClanList clans = co_await query;
    for (const std::shared_ptr<Clan>& clan : clans) {
      // Entries of one clan end up sharing a record. A clan missing from the answer leaves its
      // entries as they were, and an id that nobody waits for finds an empty list.
      for (LeaderboardData* entry : waitingForClan[clan->Id()]) entry->clan = clan;
    }
  }
  co_return page;
}

}  // namespace Kalvon::SDK
