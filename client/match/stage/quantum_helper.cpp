/*
 * Gives the client static access to the running match's simulation, with null wherever a link in
 * the chain is missing. Most lookups pass through CurrentFrame, which holds back the frame until
 * the match has started, so they share that condition. Game and Session go straight to the hosted
 * match and answer earlier.
 */
#include "client/match/stage/quantum_helper.h"

#include "game/match/kalvon_game_match.h"

namespace Kalvon::ZarnVorda {
namespace {

HostedMatch* RunningMatch() {
  const KalvonGameMatch* match = KalvonGameMatch::Current();
  return match ? match->Hosted() : nullptr;
}

}  // namespace

MatchGame* QuantumHelper::Game() {
  const HostedMatch* match = RunningMatch();
  return match ? &match->Game() : nullptr;
}

Frame* QuantumHelper::CurrentFrame() {
  const MatchGame* game = Game();
  Frame* frame = game ? game->CurrentFrame() : nullptr;
  // A frame that exists but has not started counts as none; whoever needs it sooner must ask Game
  // for it.
  return frame && frame->Globals().matchStarted ? frame : nullptr;
}

int QuantumHelper::GetLocalPlayerIndex() {
  const KalvonGameMatch* match = KalvonGameMatch::Current();
  // Without a match this is 0, not a mark of failure, so check for a match separately.
  return match ? match->LocalPlayerIndex() : 0;
}

User* QuantumHelper::GetLocalQuantumUser() {
  Frame* frame = CurrentFrame();
  return frame ? &frame->GetUser(GetLocalPlayerIndex()) : nullptr;
}

Team* QuantumHelper::GetLocalQuantumTeam() {
  const User* user = GetLocalQuantumUser();
  // The frame needs no check, as the user was found in it.
  return user ? CurrentFrame()->Get(user->team) : nullptr;
}

ZarnUnit* QuantumHelper::FindUnit(EntityRefOf<ZarnUnit> unit) {
  Frame* frame = CurrentFrame();
  return frame ? frame->Get(unit) : nullptr;
}

ZarnGameData* QuantumHelper::GameData() {
  Frame* frame = CurrentFrame();
  return frame ? frame->GetGameDataInstance() : nullptr;
}

const DebugConfigFields* QuantumHelper::Config() {
  Frame* frame = CurrentFrame();
  const DebugConfig* config = frame ? frame->GetDebugConfig() : nullptr;
  return config ? &config->fields : nullptr;
}

bool QuantumHelper::IsLocalTeam(EntityRefOf<Team> team) {
  const User* user = GetLocalQuantumUser();
  // False also when there is no local user yet, so it doesn't prove that the team is the
  // opponent's.
  return user && user->team == team;
}

simulation::Session* QuantumRunner::Session() {
  const HostedMatch* match = RunningMatch();
  return match ? &match->GetSession() : nullptr;
}

}  // namespace Kalvon::ZarnVorda
