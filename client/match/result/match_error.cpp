/*
 * Leaves a broken-off match by running the exit command on the abort-error state, and does nothing
 * when the core or that state is not there.
 */
#include "client/match/result/match_error.h"

#include "sdk/commands/match_commands.h"
#include "sdk/core/core.h"
#include "sdk/core/game_state_manager.h"
#include "sdk/match/match_states.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(MatchErrorUI, Component, &MatchErrorUI::ExitMatch);

void MatchErrorUI::ExitMatch() {
  const SDK::Core* core = SDK::Core::Instance();
  auto* state = core ? core->GameStateManager()->GetState<SDK::MatchAbortErrorState>() : nullptr;
  if (state) state->Command<SDK::CommandExitCurrentMatch>().Execute();
}

}  // namespace Kalvon::ZarnVorda
