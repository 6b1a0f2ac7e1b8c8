#pragma once
// A window over one statistic's leaderboard, which is moved page by page. Every page that arrives replaces the last.

#include <optional>

#include "platform/base/event.h"
#include "sdk/social/leaderboard_data.h"

namespace Kalvon::SDK {

class Core;

class LeaderboardClient : public base::Lifetime {
 public:
  static constexpr std::int32_t EdgeOfWindow = -1;
  static constexpr std::int32_t DefaultOverlap = 5;

  explicit LeaderboardClient(Core& core) : m_core(core) {}
  ~LeaderboardClient() { EndLifetime(); }

  // Chooses the statistic, by its game name, and the page size. Pages that are under way are dropped.
  void SetupRequest(std::string_view leaderboardName, std::int32_t requestedQuantity);
  const std::string& LeaderboardName() const { return m_leaderboardName; }  // at the backend

  base::Task<> RequestLeaderboardAsync(std::int32_t startPosition);
  base::Task<> RequestFirst() { return RequestLeaderboardAsync(0); }

  // The page after or before a position; it repeats overlapValue entries of the window.
  base::Task<> RequestNext(std::int32_t lastPos = EdgeOfWindow, std::int32_t overlapValue = DefaultOverlap);
  base::Task<> RequestPrevious(std::int32_t lastPos = EdgeOfWindow, std::int32_t overlapValue = DefaultOverlap);

  // The page around the signed-in player: of the chosen statistic, or of another without choosing it.
  base::Task<> RequestPlayerScore();
  base::Task<> RequestPlayerScore(std::string leaderboardName, std::int32_t requestedQuantity);

  // Pages on when the visible rows come within the offscreen range of an end of the window.
  base::Task<> UpdateList(std::int32_t topPosition, std::int32_t bottomPosition);
  void SetOffscreenRange(std::int32_t positions) { m_offscreenQuantity = positions; }

  const LeaderboardPage* GetLeaderboard() const { return m_window ? &*m_window : nullptr; }  // none before an answer

  base::Event<const LeaderboardPage&> LoadedLeaderboard;

 private:
  bool CanPage() const;
  std::int32_t OverlapFor(std::int32_t overlapValue) const;
  std::int32_t QuantityWith(std::int32_t overlap) const;
  base::Task<> Request(std::int64_t startPosition, std::int32_t quantity);
  base::Task<> Receive(base::Task<std::optional<LeaderboardPage>> request);

  Core& m_core;
  std::optional<LeaderboardPage> m_window;
  std::string m_leaderboardName;
  std::int32_t m_requestedQuantity = 0;
  std::int32_t m_offscreenQuantity = 5;
  int m_setups = 0;
};

}  // namespace Kalvon::SDK
