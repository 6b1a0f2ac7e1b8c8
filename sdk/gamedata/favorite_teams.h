#pragma once
// The teams that a player can choose as his own.

#include <optional>
#include <span>

#include "sdk/gamedata/rows.h"

namespace Kalvon::ZarnVorda {

class FavoriteTeamData {
 public:
  struct Team {
    std::string id;
    std::string category;
    std::string assetId;
    std::string locKey;
    std::string numberPos;
    std::string numberPosAway;
    std::string numberColor;
    std::string numberColorAway;

    explicit Team(const SDK::Value& row);
  };

  explicit FavoriteTeamData(const SDK::Value& titleData);

  const SDK::ListedValuesDictionary<std::string, Team>& Teams() const { return m_teams; }
  const Team* GetTeam(std::string_view id) const { return id.empty() ? nullptr : m_teams.Find(id); }

  // Null when none is left.
  const Team* GetRandomTeam(std::span<const std::string> ignoreTeams = {}) const;

  // The choice in the player's custom data, empty when it is no text. Whoever never chose gets another team each time.
  std::string GetFavoriteTeamId(const SDK::Value& customData) const;

 private:
  SDK::ListedValuesDictionary<std::string, Team> m_teams;
};

// The user id of the opponent; none when there is none. Each team is given by the user ids of its members.
std::optional<std::string> GetOpponentId(std::span<const std::vector<std::string>> teams, std::string_view userId);

}  // namespace Kalvon::ZarnVorda
