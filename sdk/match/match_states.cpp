/*
 * Links the core's match events to the app's states. MatchGameState listens from its entry on and
 * moves to MatchFinishedState or MatchAbortErrorState when the event comes. In the finished state
 * the rewards are still on their way, and their event raises a flag that the class hands out.
 * Leaving goes through ExitCurrentMatch, from the match state and the replay state alike.
 */
#include "sdk/match/match_states.h"

#include "sdk/core/core.h"
#include "sdk/core/game_state_builder.h"
#include "sdk/match/match_controller.h"
#include "sdk/match/play_commands.h"

namespace Kalvon::SDK {

MatchGameState::MatchGameState(Core& core) : CoreState(core) { AddCommands(PlayCommands()); }

void MatchGameState::OnEnterState() {
  GetCore().OnMatchFinished.Add(
      *this, [this] { ChangeStateKeepParent(GetCore().GameStateBuilder()->BuildGameState<MatchFinishedState>()); });
  GetCore().OnMatchAbortError.Add(
      *this, [this] { ChangeStateKeepParent(GetCore().GameStateBuilder()->BuildGameState<MatchAbortErrorState>()); });
}

void MatchGameState::BackToMenu() { GetCore().ExitCurrentMatch(); }

MatchFinishedState::MatchFinishedState(Core& core) : CoreState(core) {
  AddCommands("f requestrematch rematchesleft sf");
}

void MatchFinishedState::OnEnterState() {
  Logger::Log("Match finished! Scores:");
  for (const auto& team : GetCore().MatchController()->Teams()) {
    Logger::Log("Team {}: {}", team->Members().empty() ? "" : team->Members()[0]->UserName(), team->Score());
  }
  Logger::Log("Waiting for match rewards...");
  // The flag goes up even when the event carries no rewards, since the listener does not look at
  // them.
  GetCore().OnMatchRewards.Add(*this, [this] { m_receivedRewards = true; });
}

MatchAbortErrorState::MatchAbortErrorState(Core& core) : CoreState(core) { AddCommands("f"); }

void MatchAbortErrorState::OnEnterState() { Logger::Log("Match aborted!"); }

ReplayState::ReplayState(Core& core) : CoreState(core) {
  AddCommands(WatchCommands());
  CanGoBack = [] { return false; };
}

void ReplayState::OnEnterState() {
  Command<CommandQuitMatch>().MatchQuitEvent.Add(*this, [this] { GetCore().ExitCurrentMatch(); });
}

}  // namespace Kalvon::SDK
