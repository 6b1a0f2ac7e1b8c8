/*
 * Answers questions about the running match by asking the SDK's core and the simulation's frame on
 * each call, and keeps nothing itself. The questions about sides build on GetLocalTeamMember: the
 * local team comes from it, the opponent from the local team, and the favorite teams from the two
 * members. A null at one step is handed down the chain as null or false.
 */
#include "client/match/hud/match_helpers.h"

#include "client/match/stage/quantum_helper.h"
#include "game/match/kalvon_game_builders.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/custom_game_data.h"
#include "sdk/match/match_controller.h"
#include "sdk/user/user.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda::MatchHelpers {
namespace {

// Uses GetMatch unchecked, so a caller must know that there is a match; both callers do, through
// the user or the local team. A team number past the end and a team without members give null.
SDK::MatchTeamMember* FirstMemberOf(std::size_t teamIdx) {
  const SDK::MatchTeams& teams = GetMatch()->Teams();
  return teamIdx < teams.size() && !teams[teamIdx]->Members().empty() ? teams[teamIdx]->Members()[0].get() : nullptr;
}

SDK::MatchTeam* TeamOf(const SDK::MatchTeamMember* member) { return member ? &member->Team() : nullptr; }

const FavoriteTeamData::Team* FavoriteTeamOf(const SDK::MatchTeamMember* member) {
  const base::Value* id = member ? member->CustomData().Find("favTeam") : nullptr;
  return id ? GetFavoriteTeamData(id->As<std::string>().value_or("")) : nullptr;
}

}  // namespace

SDK::MatchController* GetMatch() {
  const SDK::Core* core = SDK::Core::Instance();
  return core ? core->MatchController() : nullptr;
}

bool IsReplay() { return GetMatch() && GetMatch()->Mode() == SDK::MatchMode::Replay; }

bool IsWaitingForPlay() {
  using enum SDK::MatchController::EState;
  if (!GetMatch()) return false;
  const auto state = GetMatch()->State();
  // Every state but these four counts as waiting, and so would a state added later.
  return state != Playing && state != Finished && state != Results && state != AbortError;
}

SDK::MatchTeamMember* GetLocalTeamMember() {
  // A match is read from the core, so where there is one the core needs no check of its own.
  const SDK::User* user = GetMatch() ? SDK::Core::Instance()->User() : nullptr;
  if (!user) return nullptr;
  SDK::MatchTeamMember* member = GetMatch()->GetTeamMember(user->UserID());
  return member ? member : FirstMemberOf(0);
}

SDK::MatchTeam* GetLocalTeam() { return TeamOf(GetLocalTeamMember()); }

SDK::MatchTeamMember* GetOpponentTeamMember() {
  const SDK::MatchTeam* local = GetLocalTeam();
  // Reckons with two sides: team 0 faces team 1, and a local team of any other number faces team
  // 0.
  return local ? FirstMemberOf(local->TeamIdx() == 0 ? 1 : 0) : nullptr;
}

SDK::MatchTeam* GetOpponentTeam() { return TeamOf(GetOpponentTeamMember()); }

bool IsLocalTeam(int teamIdx) {
  const SDK::MatchTeam* local = GetLocalTeam();
  return local && local->TeamIdx() == teamIdx;
}

bool UnitBelongsToLocalPlayer(EntityRefOf<ZarnUnit> unitRef) {
  Frame* f = QuantumHelper::CurrentFrame();
  const ZarnUnit* unit = f ? f->Get(unitRef) : nullptr;
  return unit && unit->HasATeam() && IsLocalTeam(TeamNumber(unit->team));
}

bool ReachedMaxUnitsOnField(int teamIdx) {
  Frame* f = QuantumHelper::CurrentFrame();
  // The limit itself already counts as reached: with a limit of 6, 5 units give false and 6 give
  // true.
  return f && f->GetGameData().GetTeamGameData(f->GetTeam(teamIdx).Ref()).GetUnitsCount() >=
                  f->GetDebugConfig()->fields.maxUnitsPerTeam;
}

const FavoriteTeamData::Team* GetLocalFavoriteTeam() { return FavoriteTeamOf(GetLocalTeamMember()); }

const FavoriteTeamData::Team* GetOpponentFavoriteTeam() { return FavoriteTeamOf(GetOpponentTeamMember()); }

const FavoriteTeamData::Team* GetFavoriteTeamData(std::string_view id) {
  SDK::Core* core = SDK::Core::Instance();
  return core ? KalvonGameBuilders::Of(*core).CustomGameData().favoriteTeam.GetTeam(id) : nullptr;
}

}  // namespace Kalvon::ZarnVorda::MatchHelpers
