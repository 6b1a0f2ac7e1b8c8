#pragma once
// The record of one match as the backend and the other player see it.

#include <optional>
#include <string>
#include <vector>

#include "platform/base/date_time.h"
#include "platform/base/value.h"
#include "sdk/gamedata/items.h"

namespace Kalvon::SDK {

class MatchController;

struct MatchStatCard {
  std::string id;
  std::int32_t level = 0;

  bool operator==(const MatchStatCard&) const = default;
};

struct MatchStatUser {
  std::string id;
  std::string alias;
  std::optional<std::vector<MatchStatCard>> cards;  // none when his deck is not known

  bool operator==(const MatchStatUser&) const = default;
};

struct MatchStatTeam {
  std::vector<MatchStatUser> members;

  bool operator==(const MatchStatTeam&) const = default;
};

struct MatchStats {
  std::string matchId;
  std::string event;
  std::string matchType;
  std::string playerId;  // who reports
  base::DateTime startedAt;
  std::vector<MatchStatTeam> teams;
  base::DateTime finishedAt;
  std::vector<std::int32_t> teamResults;  // this and the next two: empty until the end
  std::vector<std::int32_t> teamStatChestPoints;
  base::Value statistics;  // "teams", team number, user id, then "cards", "units" and "other"
  bool hasOvertime = false;
  bool opponentIsAFriend = false;

  MatchStats() = default;
  explicit MatchStats(const MatchController& match);  // as it starts
  explicit MatchStats(const base::Value& json);       // what cannot be read is logged and thrown

  void MatchEnd(MatchController& match);

  // None when there is no such map.
  base::Value GetTeamStatistics(std::string_view team) const;
  base::Value GetUserStatistics(std::string_view team, std::string_view user) const;

  base::Value ToJson() const;  // shares nothing with the running match
};

struct MatchStartStatResult {
  bool success = false;
};

struct MatchEndStatResult {
  bool success = false;
  ItemCollection rewards = {};
  std::int32_t skillRating = 0;
};

}  // namespace Kalvon::SDK
