/*
 * Provides the help, navigation and app commands as a table of rows. Help starts at the state that
 * holds the command and climbs to its parents for as long as each state lets instructions go up.
 * CommandBack is a class of its own so that code can call it directly as well as through its row.
 */
#include "sdk/core/built_in_commands.h"

#include "platform/base/logger.h"
#include "platform/base/text.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/core/game_state_manager.h"
#include "sdk/core/version_handler.h"

namespace Kalvon::SDK {
namespace {

const CoreState* NextStateAsked(const CoreState& state) {
  return state.AllowInstructionsUp() ? state.ParentState() : nullptr;
}

void ListCommands(const CoreState& state) {
  base::Logger::Log("\nAvailable Commands in {}", state.Name());
  for (const auto& command : state.Commands()) command->ShowQuickHelp();
  if (const CoreState* next = NextStateAsked(state)) ListCommands(*next);
}

// An exact word wins over a partial match, and the nearest state wins over its parents.
void ExplainCommand(const CoreState& state, const std::string& word) {
  if (const CommandDef* command = state.FindCommand(word)) return command->ShowDetailedHelp();
  if (const CoreState* next = NextStateAsked(state)) return ExplainCommand(*next, word);

  // Only the last state asked gets here, so the partial search covers its commands alone. "STA"
  // would list both state and restart.
  base::Logger::Log("\nMatching commands for {}", word);
  auto matches = [part = base::ToLower(word)](std::string_view own) {
    return base::ToLower(own).find(part) != own.npos;
  };
  for (const auto& command : state.Commands()) {
    // any_of shows a command once even when several of its words match.
    if (std::ranges::any_of(command->Info().Words(), matches)) command->ShowQuickHelp();
  }
}

void ShowHelp(Core&, Arguments args) {
  args.Has(1) ? ExplainCommand(args.State(), args.Text(1)) : ListCommands(args.State());
}

void ShowVersion(Core& core) {
  base::Logger::Log("{}", core.Config().ToString());
  base::Logger::Log("{}", core.Version()->ToString());
}

}  // namespace

// False means that the state may not be left and nothing was done; the row for back ignores the
// result.
bool CommandBack::Execute(CoreState& state) {
  if (!state.CanGoBack()) return false;
  state.Back();
  return true;
}

CommandTable BuiltInCommands() {
  static const CommandInfo rows[] = {
      {"help h ?", "Gets help about available commands", "help [<Command>]", 0, 1, ShowHelp},
      {"version", "Shows version info", "", 0, 0, ShowVersion},
      {"state", "Shows state info", "", 0, 0,
       [](Core& core) { base::Logger::Log("{}", core.GameStateManager()->GetCurrentPath()); }},
      {"back b", "Goes back to the previous state", "", 0, 0,
       [](CommandBack& command, Arguments args) { command.Execute(args.State()); }},
      {"shutdown quit", "shutdown the app", "", 0, 0, [](Core& core) { core.RequestShutdown(); }},
      {"restart", "restart the app", "", 0, 0, [](Core& core) { core.RequestRestart(); }},
      {"gc.collect collectmemory", "Runs the garbage collection process and shows memory usage", "", 0, 0,
       [](Core&) { Core::CollectMemory(); }},
  };
  return rows;
}

}  // namespace Kalvon::SDK
