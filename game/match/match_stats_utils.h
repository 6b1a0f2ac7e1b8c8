#pragma once
// The running statistics of a match, folded into named values that analytics can send.

#include <map>
#include <span>
#include <string>
#include <variant>
#include <vector>

#include "platform/base/value.h"

namespace Kalvon::SDK {
class CardDefinitions;
}

namespace Kalvon::ZarnVorda {

struct MatchAnalyticsData {
  using Counts = std::map<std::string, std::int32_t>;
  using List = std::vector<MatchAnalyticsData>;

  std::string statKey;  // empty for a team, and for what is derived
  std::string statName;
  std::variant<std::int32_t, Counts, List> statsValue{};
};

namespace MatchStatsUtils {

inline constexpr std::string_view kPlayerStatsName = "playerStatistics", kBotStatsName = "botStatistics";

// One entry for each team, the first team first; `teamIndx` is the player's. Unit statistics are summed, of the others
// the entries are counted. Statistics without both teams are an exception.
MatchAnalyticsData::List GetMatchStats(const base::Value& stats, const SDK::CardDefinitions& cards, int teamIndx,
                                       std::span<const MatchAnalyticsData> unitStats,
                                       std::span<const MatchAnalyticsData> teamStats);
// Of the current match; empty without one.
MatchAnalyticsData::List GetMatchStats(int teamIndx, std::span<const MatchAnalyticsData> unitStats,
                                       std::span<const MatchAnalyticsData> teamStats);

std::int32_t SumOverUnits(const base::Value& member, std::string_view statKey);

}  // namespace MatchStatsUtils
}  // namespace Kalvon::ZarnVorda
