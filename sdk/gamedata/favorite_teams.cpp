/*
 * Reads the teams into a dictionary by id, picks one at random, and settles which team id a player
 * has. GetFavoriteTeamId falls back on GetRandomTeam only when the custom data holds no choice.
 * GetOpponentId needs none of this data and works on the user ids of a match alone.
 */
#include "sdk/gamedata/favorite_teams.h"

#include "platform/base/chance.h"

namespace Kalvon::ZarnVorda {

using namespace SDK;

FavoriteTeamData::Team::Team(const Value& row) {
  Read(row, "id_team", id, EOnNotFound::LogError);
  Read(row, "category", category, EOnNotFound::Nothing);
  Read(row, "asset_id", assetId, EOnNotFound::Nothing);
  Read(row, "loc_key", locKey, EOnNotFound::Nothing);
  Read(row, "number_pos", numberPos, EOnNotFound::Nothing);
  Read(row, "number_pos_away", numberPosAway, EOnNotFound::Nothing);
  Read(row, "number_color", numberColor, EOnNotFound::Nothing);
  Read(row, "number_color_away", numberColorAway, EOnNotFound::Nothing);
}

FavoriteTeamData::FavoriteTeamData(const Value& titleData)
    : m_teams(ReadRowsByKey(ReadList(titleData, "favoriteTeams"), "favoriteTeams", &Team::id)) {}

const FavoriteTeamData::Team* FavoriteTeamData::GetRandomTeam(std::span<const std::string> ignoreTeams) const {
  std::vector<const Team*> left;
  for (const Team& team : m_teams) {
    if (std::ranges::find(ignoreTeams, team.id) == ignoreTeams.end()) left.push_back(&team);
  }
  // Besides an empty table this guards the remainder below, which must not divide by 0.
  if (left.empty()) return nullptr;
  return left[base::Chance{}() % left.size()];
}

std::string FavoriteTeamData::GetFavoriteTeamId(const Value& customData) const {
  // The stored id is returned without a look at m_teams, so GetTeam may still find nothing for it.
  if (const Value* choice = customData.Find("favTeam")) return choice->As<std::string>().value_or("");
  const Team* team = GetRandomTeam();
  return team ? team->id : "";
}

std::optional<std::string> GetOpponentId(std::span<const std::vector<std::string>> teams, std::string_view userId) {
  for (const std::vector<std::string>& team : teams) {
    // The first filled team without the user supplies its first member: of {a, b} and {c, d}, user
    // b gets c. A user who is in no team gets a.
    if (std::ranges::find(team, userId) == team.end() && !team.empty()) return team.front();
  }
  return std::nullopt;
}

}  // namespace Kalvon::ZarnVorda
