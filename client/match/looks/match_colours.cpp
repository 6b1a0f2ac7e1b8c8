/*
 * Works out which side is the player's and which favourite team a side wears. Nothing is stored:
 * each call reads the running match, the debug options and the catalogue afresh. FavoriteTeamOf
 * goes from a team index to its member, from there to an id through FavoriteTeamIdOf, and then to
 * the catalogue's entry.
 */
#include "client/match/looks/match_colours.h"

#include "client/devtools/debug_config.h"
#include "game/match/kalvon_game_builders.h"
#include "game/match/kalvon_game_match.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/custom_game_data.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

int MatchColours::HomeTeamIndex() {
  const KalvonGameMatch* match = KalvonGameMatch::Current();
  const SDK::MatchTeamMember* member = match ? match->GetTeamMember(match->GetCore().User()->UserID()) : nullptr;
  return member ? member->Team().TeamIdx() : 0;
}

// Call it only while a match runs. The debug choice wins just in offline mode and for a team other
// than the home one.
std::string MatchColours::FavoriteTeamIdOf(const SDK::MatchTeamMember& member) {
  const ZarnDebugConfig* debug = ZarnConfig::Config();
  const bool isChosen = debug && !debug->opponentFavoriteTeam.empty() &&
                        debug->opponentFavoriteTeam != ZarnDebugConfig::kDefaultAwayTeamOption &&
                        KalvonGameMatch::Current()->Mode() == SDK::MatchMode::Offline &&
                        member.Team().TeamIdx() != HomeTeamIndex();
  const std::string id =
      isChosen ? debug->opponentFavoriteTeam : member.CustomData()["favTeam"].As<std::string>().value_or("");
  // An unknown debug choice also ends up empty; the member's own team does not step in for it.
  return Catalogue().GetTeam(id) ? id : "";
}

const FavoriteTeamData::Team* MatchColours::FavoriteTeamOf(int teamIdx) {
  const KalvonGameMatch* match = KalvonGameMatch::Current();
  // Rejects a bad index here, before the cast to an unsigned type.
  if (!match || teamIdx < 0 || teamIdx >= std::ssize(match->Teams())) return nullptr;
  return Catalogue().GetTeam(FavoriteTeamIdOf(match->MemberOf(static_cast<std::size_t>(teamIdx))));
}

FavoriteTeamData& MatchColours::Catalogue() {
  return KalvonGameBuilders::Of(*SDK::Core::Instance()).CustomGameData().favoriteTeam;
}

}  // namespace Kalvon::ZarnVorda
