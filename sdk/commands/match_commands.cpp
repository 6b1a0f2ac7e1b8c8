#include "sdk/commands/match_commands.h"

#include "platform/base/json_tools.h"
#include "sdk/commands/catalogue.h"
#include "sdk/core/core.h"
#include "sdk/core/core_builders.h"
#include "sdk/core/menu_state.h"
#include "sdk/match/match_controller.h"
#include "sdk/match/match_tracker.h"
#include "sdk/match/matchmaking_service.h"
#include "sdk/match/online_bot.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

// The result's state lasts until the menu has loaded, and so a little longer than its match.
MatchController* FinishedMatch(Core& core) {
  if (!core.MatchController()) Logger::LogError("No match controller!");
  return core.MatchController();
}

void ExitToMenu(Core& core, const base::Event<>& exited) {
  Logger::Log("Exiting match, back to menu");
  core.ExitCurrentMatch();
  exited.Raise();
}

void LogRematchesLeft(Core& core) {
  const MatchController* match = FinishedMatch(core);
  if (match) Logger::Log("Rematches left:{}", core.MatchTracker()->RematchesLeftLastPlayer(*match->Event()));
}

void StartOnlineBot(Core& core, Arguments args) {
  std::optional<std::int32_t> index = args.TryInt(3);
  if (!index) return args.Fail("Invalid bot Index: " + args.Text(3));
  core.OnlineBotController().Start(args.Text(1), args.Text(2), *index, args.Text(4));
}

base::Task<> RunTestBots(Core& core, Arguments args) {
  if (!core.Builders().RunBotsMatch) co_return Logger::LogError("This program has no developer tools");
  base::Task<bool> run = core.Builders().RunBotsMatch(core, args.Text(1), args.Text(2));
  co_await run;
}

void SetAllowBots(Core& core, Arguments args) {
  std::optional<DebugBotSetting> setting = base::ParseEnum<DebugBotSetting>(args.Text(1), true);
  if (!setting) return args.Fail("invalid DebugBotSetting enum argument: " + args.Text(1));
  core.MatchmakingService()->SetDebugBotSetting(*setting);
}

void LogAllowBots(Core& core) {
  Logger::Log("matchmaking bots settings: {}", base::NameOf(core.MatchmakingService()->GetDebugBotSetting()));
}

}  // namespace

bool CommandPlayMatch::Execute(std::string eventId) {
  OnRequestNewMatchRequest.Raise(eventId);
  GetCore().RequestNewMatch(eventId);
  OnRequestNewMatchResult.Raise(true);
  return true;
}

bool CommandPlayDefaultMatch::Execute(std::string matchType) {
  Requested.Raise(matchType);
  if (matchType.empty()) {
    Logger::Log("Missing definition of DefaultMatchType");
  } else {
    GetCore().RequestNewMatch(matchType);
  }
  MatchRequestedResult.Raise(!matchType.empty());
  return !matchType.empty();
}

bool CommandReJoinMatch::Execute() {
  GetCore().ReJoinMatch(GetCore().User()->LastMatchInfo().matchId);
  return true;
}

void CommandRequestRematch::Execute() {
  MatchController* match = FinishedMatch(GetCore());
  if (!match) return;
  Logger::Log("Requesting a rematch ...");
  if (match->RematchRequest()) {
    Logger::Log("Rematch request succeed!");
  } else {
    Logger::LogError("Rematch request failed!");
  }
  RequestRematchEvent.Raise();
}

void CommandExitCurrentMatch::Execute() { ExitToMenu(GetCore(), ExitCurrentMatchEvent); }

void CommandExitCurrentMatchAfterResults::Execute() {
  const MatchController* match = FinishedMatch(GetCore());
  if (!match) return;
  if (!match->MatchEndProcessed()) return Logger::Log("Match not ready to be exited yet");
  ExitToMenu(GetCore(), ExitCurrentMatchEvent);
}

CommandTable MatchCommands() {
  static const CommandInfo table[] = {
      {"playmatch", "Plays a match of the given type", "playmatch <MatchType>", 1, 0,
       [](CommandPlayMatch& command, Arguments args) { command.Execute(args.Text(1)); }},
      {"play", "Plays a match of the default match type", "", 0, 0,
       [](CommandPlayDefaultMatch& command, Arguments args) {
         command.Execute(args.State().Nearest<MenuState>()->DefaultMatchType());
       }},
      {"rejoinmatch", "ReJoin to the last Match", "rejoinmatch", 0, 0,
       [](CommandReJoinMatch& command) { command.Execute(); }},
      {"onlinebot",
       "Switches to OnlineBot mode, gets configuration parameters from bots group config file and communicates with "
       "online bots monitor",
       "onlinebot <configFileName> <configId> <botIndex> <reportUrl>", 4, 0, StartOnlineBot},
      {"testbots", "Runs the given bots test", "testbots <BotsTestName>", 1, 1, RunTestBots},
      {"set.allow.bots", "set bots settings for matchmaking", "set.allow.bots default", 1, 0, SetAllowBots},
      {"get.allow.bots", "gets bots settings for matchmaking", "", 0, 0, LogAllowBots},
      {"logmatchtracker lmt", "Logs current match tracker content", "", 0, 0,
       [](Core& core) { Logger::Log("{}", core.MatchTracker()->ToString()); }},
      {"requestrematch rr rematch", "Request the opponent a rematch", "requestrematch", 0, 0,
       [](CommandRequestRematch& command) { command.Execute(); }},
      {"rematchesleft rl", "Logs how many rematches left", "rematchesleft", 0, 0, LogRematchesLeft},
      {"f exit q quit e ok", "Continue the game flow out of the match state", "exit", 0, 0,
       [](CommandExitCurrentMatch& command) { command.Execute(); }},
      {"sf", "Continue the game flow out of the match state", "sf", 0, 0,
       [](CommandExitCurrentMatchAfterResults& command) { command.Execute(); }},
  };
  return table;
}

}  // namespace Kalvon::SDK
