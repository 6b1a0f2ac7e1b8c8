#pragma once
// Who is who in the running match, as the screens see it. Everything is null, or false, without a match.

#include "platform/simulation/entity.h"
#include "sdk/gamedata/favorite_teams.h"
#include "sim/schema/forward.h"

namespace Kalvon::SDK {
class MatchController;
class MatchTeam;
class MatchTeamMember;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda::MatchHelpers {

SDK::MatchController* GetMatch();
bool IsReplay();
bool IsWaitingForPlay();  // there is a match, and its play has not begun

SDK::MatchTeamMember* GetLocalTeamMember();  // of a player who only watches: the first of the first team
SDK::MatchTeam* GetLocalTeam();
SDK::MatchTeamMember* GetOpponentTeamMember();
SDK::MatchTeam* GetOpponentTeam();
bool IsLocalTeam(int teamIdx);

bool UnitBelongsToLocalPlayer(EntityRefOf<ZarnUnit> unitRef);
bool ReachedMaxUnitsOnField(int teamIdx);

const FavoriteTeamData::Team* GetLocalFavoriteTeam();
const FavoriteTeamData::Team* GetOpponentFavoriteTeam();
const FavoriteTeamData::Team* GetFavoriteTeamData(std::string_view id);

}  // namespace Kalvon::ZarnVorda::MatchHelpers
