/*
 * Moves a window over one leaderboard by asking for pages relative to the edges of the last one
 * received. The paging methods work out a start and a quantity, Request passes them to
 * LeaderboardManagement, and Receive swaps the window and raises LoadedLeaderboard. SetupRequest
 * has to come first, as it supplies the backend name and the page size that the paging requests
 * use.
 */
#include "sdk/social/leaderboard_client.h"

#include <algorithm>
#include <cmath>

#include "platform/base/text.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/social/leaderboard_management.h"

namespace Kalvon::SDK {
namespace {

constexpr std::int32_t LargestPage = 100;

// The pointer leads into the game data's own list, so use it at once and do not keep it.
const StatDefinition* StatisticNamed(const Core& core, std::string_view gameName) {
  const std::vector<StatDefinition>& statistics = core.GameData()->statsData.statsData;
  auto found = std::ranges::find_if(statistics, [&](const StatDefinition& statistic) {
    return base::EqualsIgnoringCase(statistic.gameName, gameName);
  });
  if (found != statistics.end()) return &*found;
  Logger::Log("stat gameName: {} doesn't exists", gameName);
  return nullptr;
}

}  // namespace

// An unknown name changes nothing: the earlier choice stays, and so do its pages under way,
// because m_setups is not raised.
void LeaderboardClient::SetupRequest(std::string_view leaderboardName, std::int32_t requestedQuantity) {
  const StatDefinition* statistic = StatisticNamed(m_core, leaderboardName);
  if (!statistic) return;
  m_leaderboardName = statistic->playFabName;
  m_requestedQuantity = requestedQuantity;
  ++m_setups;
}

base::Task<> LeaderboardClient::RequestLeaderboardAsync(std::int32_t startPosition) {
  return Request(startPosition, m_requestedQuantity);
}

// With a last position of 19, an overlap of 5 and a page size of 20, this asks for 25 entries from
// 15 on: 15 to 19 again, then 20 new ones. The sum is made in 64 bits so that a position near the
// top of the range cannot overflow.
base::Task<> LeaderboardClient::RequestNext(std::int32_t lastPos, std::int32_t overlapValue) {
  if (lastPos == EdgeOfWindow) {
    if (!CanPage()) co_return;
    lastPos = m_window->back().position;
  }
  std::int32_t overlap = OverlapFor(overlapValue);
  co_await Request(std::max<std::int64_t>(0, std::int64_t{lastPos} + 1 - overlap), QuantityWith(overlap));
}

base::Task<> LeaderboardClient::RequestPrevious(std::int32_t lastPos, std::int32_t overlapValue) {
  if (!CanPage()) co_return;
  std::int32_t first = m_window->front().position;
  std::int32_t overlap = OverlapFor(overlapValue);
  if ((lastPos == EdgeOfWindow ? first : lastPos) == 0) {
    Logger::Log("Already got first position");
    co_return;
  }
  // With the window's first position at 40, an overlap of 5 and a page size of 20, the quantity is
  // 25 and the start 40 + 5 - 25 = 20, which gives 20 to 44. Near the top the start is held at 0.
  std::int32_t quantity = QuantityWith(overlap);
  co_await Request(std::max<std::int64_t>(0, std::int64_t{first} + overlap - quantity), quantity);
}

base::Task<> LeaderboardClient::RequestPlayerScore() {
  if (LeaderboardManagement* queries = m_core.LeaderboardManagement()) {
    co_await Receive(queries->GetLeaderboardAroundPlayer(m_leaderboardName, m_requestedQuantity));
  }
}

base::Task<> LeaderboardClient::RequestPlayerScore(std::string leaderboardName, std::int32_t requestedQuantity) {
  LeaderboardManagement* queries = m_core.LeaderboardManagement();
  const StatDefinition* statistic = queries ? StatisticNamed(m_core, leaderboardName) : nullptr;
  if (statistic) co_await Receive(queries->GetLeaderboardAroundPlayer(statistic->playFabName, requestedQuantity));
}

base::Task<> LeaderboardClient::UpdateList(std::int32_t topPosition, std::int32_t bottomPosition) {
  if (!CanPage()) co_return;
  if (m_window->back().position - m_offscreenQuantity <= bottomPosition) co_await RequestNext();
  // The wait above may have replaced the window with an empty page, so front() must not be read
  // before a second check.
  if (!CanPage()) co_return;
  if (m_window->front().position + m_offscreenQuantity >= topPosition) co_await RequestPrevious();
}

// The page beyond a leaderboard's end is empty, and has no edges to go on from.
bool LeaderboardClient::CanPage() const {
  if (m_window && !m_window->empty()) return true;
  Logger::Log("There are no leaderboard entries to page from");
  return false;
}

// A window of fewer than two entries gets no overlap. One that is not larger than the overlap gets
// a tenth of it: 20 becomes 2, while 5 becomes 0.5, which the default rounding takes to 0.
std::int32_t LeaderboardClient::OverlapFor(std::int32_t overlapValue) const {
  std::ptrdiff_t count = m_window ? std::ssize(*m_window) : 0;
  if (count < 2) return 0;
  if (count > overlapValue) return overlapValue;
  Logger::Log("Overlap value is greater than the current leaderboard count. Using 10% of overlap value");
  return static_cast<std::int32_t>(std::lrint(static_cast<float>(overlapValue) * 0.1f));
}

// The overlap comes on top of the page size, so that repeated entries do not use up room for new
// ones, until the cap: 98 + 5 gives 100.
std::int32_t LeaderboardClient::QuantityWith(std::int32_t overlap) const {
  return static_cast<std::int32_t>(std::min<std::int64_t>(std::int64_t{m_requestedQuantity} + overlap, LargestPage));
}

base::Task<> LeaderboardClient::Request(std::int64_t startPosition, std::int32_t quantity) {
  auto start = static_cast<std::int32_t>(std::min<std::int64_t>(startPosition, INT32_MAX));
  if (LeaderboardManagement* queries = m_core.LeaderboardManagement()) {
    co_await Receive(queries->RequestLeaderboard(m_leaderboardName, start, quantity));
  }
}

// The count of setups is noted before the wait and compared after it, so a page asked for before a
// newer SetupRequest is dropped. A failed request keeps the old window; an empty page does replace
// it.
base::Task<> LeaderboardClient::Receive(base::Task<std::optional<LeaderboardPage>> request) {
  int setup = m_setups;
  std::optional<LeaderboardPage> page = co_await request;
  if (!page || setup != m_setups) co_return;
  m_window = std::move(page);
  LoadedLeaderboard.Raise(*m_window);
}

}  // namespace Kalvon::SDK
