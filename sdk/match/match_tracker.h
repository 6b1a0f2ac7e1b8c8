#pragma once
// The matches played since the program started. They limit how often in a row two players may play again.

#include <string>
#include <string_view>
#include <vector>

#include "platform/base/value.h"

namespace Kalvon::SDK {

class Core;
struct EventDefinition;
struct EventsGameData;

struct MatchPlayed {
  const EventDefinition* event = nullptr;
  std::string matchType;
  std::string matchId;
  std::string opponentId;  // several are joined with ","
  std::string stadiumId;
  bool isRematch = false;

  base::Value ToJson() const;
  static MatchPlayed FromJson(const base::Value& json, const EventsGameData& events);  // throws
};

class MatchTracker {
 public:
  explicit MatchTracker(Core& core, std::size_t maxHistory = 50) : m_core(core), m_maxHistory(maxHistory) {}

  // Ignored while the tutorial runs offline, and for a match that is there already.
  void RegisterNewMatch(MatchPlayed newMatch);
  void ClearHistory() { m_matchHistory.clear(); }

  const std::vector<MatchPlayed>& MatchHistory() const { return m_matchHistory; }  // oldest first
  std::size_t Count() const { return m_matchHistory.size(); }
  bool Any() const { return !m_matchHistory.empty(); }
  const MatchPlayed* GetLastMatchPlayed() const;
  std::string LastPlayerId() const;

  // He has left a running match, and what that costs him is not known yet.
  bool IsGivingUp() const { return m_isGivingUp; }
  void SetGivingUp(bool isGivingUp) { m_isGivingUp = isGivingUp; }

  // The latest matches, as far back as they were all against this opponent. Newest first.
  std::vector<MatchPlayed> OpponentMatchesList(std::string_view opponentId) const;
  std::int32_t ConsecutiveSameOpponentMatches(std::string_view opponentId) const;

  std::int32_t RematchesLeft(const EventDefinition& event, std::string_view opponentId) const;
  std::int32_t RematchesLeftLastPlayer(const EventDefinition& event) const;
  bool CanRematchEvent(const EventDefinition& event, std::string_view opponentId) const;
  bool CanRematchEventLastPlayer(const EventDefinition& event) const;

  std::string ToString() const;

 private:
  Core& m_core;
  std::size_t m_maxHistory;
  std::vector<MatchPlayed> m_matchHistory;
  bool m_isGivingUp = false;
};

}  // namespace Kalvon::SDK
