#pragma once
// Whose colours each side of the running match wears. Known from the warm-up on.

#include <string>

#include "sdk/gamedata/favorite_teams.h"

namespace Kalvon::SDK {
class MatchTeamMember;
}

namespace Kalvon::ZarnVorda::MatchColours {

int HomeTeamIndex();  // the player's; of somebody who only watches, the first

// In a local match a developer may choose the visitor's. Empty or null when the member has named none that is known.
std::string FavoriteTeamIdOf(const SDK::MatchTeamMember& member);
const FavoriteTeamData::Team* FavoriteTeamOf(int teamIdx);

FavoriteTeamData& Catalogue();

}  // namespace Kalvon::ZarnVorda::MatchColours
