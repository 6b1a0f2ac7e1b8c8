/*
 * Registers two commands that end the current match in favour of the signed-in player or his
 * opponent. They are handed over when the match state is made, but each looks up the match only
 * when it runs, and does nothing if there is none.
 */
#include "game/match/game_states.h"

#include "game/match/kalvon_game_match.h"
#include "sdk/core/core.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

void ForceWinDef::Execute() {
  if (KalvonGameMatch* match = KalvonGameMatch::Current()) match->ForceUserTeamWin(GetCore().User()->UserID());
}

void ForceLoseDef::Execute() {
  if (KalvonGameMatch* match = KalvonGameMatch::Current()) match->ForceOpponentTeamWin(GetCore().User()->UserID());
}

ZarnMatchGameState::ZarnMatchGameState(SDK::Core& core) : MatchGameState(core) {
  static const SDK::CommandInfo commands[] = {
      {"forcewin", "Force the local player to win the match", "", 0, 0,
       [](ForceWinDef& command) { command.Execute(); }},
      {"forcelose", "Force the local player to lose the match", "", 0, 0,
       [](ForceLoseDef& command) { command.Execute(); }},
  };
  AddCommands(commands);
}

}  // namespace Kalvon::ZarnVorda
