#pragma once
// The game's own tables beside those of the SDK.

#include "sdk/gamedata/drop_tables.h"
#include "sdk/gamedata/favorite_teams.h"

namespace Kalvon::ZarnVorda {

struct ZarnCustomGameData {
  FavoriteTeamData favoriteTeam;
  DropTables dropTables;

  explicit ZarnCustomGameData(const SDK::Value& titleData) : favoriteTeam(titleData), dropTables(titleData) {}
};

}  // namespace Kalvon::ZarnVorda
