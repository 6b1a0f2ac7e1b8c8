#include "sdk/commands/replay_commands.h"

#include <fmt/ranges.h>

#include "sdk/commands/catalogue.h"
#include "sdk/core/core.h"
#include "sdk/core/core_builders.h"
#include "sdk/match/match_stats.h"
#include "sdk/recording/match_recording.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

std::filesystem::path PathOfRecording(const Core& core, const std::string& file) {
  std::error_code unreadable;
  std::filesystem::path written = core.ProfileFolder() / file;
  return std::filesystem::exists(written, unreadable) ? written : core.DataFolder() / file;
}

std::shared_ptr<MatchReplay> DownloadedReplay(Core& core) {
  std::shared_ptr<MatchReplay> replay = core.Builders().CreateMatchReplay();
  if (replay->LoadFromEncodedData(core.User()->MatchReplay().value_or(""))) return replay;
  Logger::LogWarning("Couldn't read replay from user");
  return nullptr;
}

std::string PrintMembers(const std::vector<MatchStatUser>& members) {
  std::string text;
  for (const MatchStatUser& member : members) {
    text += fmt::format(" ID: {} Alias: {}\n", member.id, member.alias);
    if (!member.cards) continue;
    for (const MatchStatCard& card : *member.cards) {
      text += fmt::format("- Card Name: {} Level: {}\n", card.id, card.level);
    }
  }
  return text;
}

void ShowMatches(Core& core) {
  Logger::Log("Matches list");
  const std::vector<MatchStats>* matches = core.User()->Matches();
  if (!matches || matches->empty()) return Logger::Log("No match records to show");
  for (const MatchStats& match : *matches) {
    std::string teams;
    for (std::size_t team = 0; team < match.teams.size(); ++team) {
      teams += fmt::format(" \n Team {} \n{} ", team + 1, PrintMembers(match.teams[team].members));
    }
    Logger::Log("\nMatchId: {} MatchType: {} \n StartedAt: {} FinishedAt: {} \n Result: {} {}\n\n", match.matchId,
                match.matchType, base::GeneralDateText(match.startedAt), base::GeneralDateText(match.finishedAt),
                fmt::to_string(fmt::join(match.teamResults, " - ")), teams);
  }
}

base::Task<bool> RunRequestReplay(CommandRequestReplay& command, Arguments args) {
  args.Required(1, args.Text(1) + " - matchId field is required. ");
  const bool play = args.Text(2) == "play";
  if (!play && !args.Text(2).empty()) args.Complain({});
  return command.Execute(args.Text(1), play);
}

void RunLoadSnapshot(CommandLoadSnapshot& command, Arguments args) {
  std::shared_ptr<MatchSnapshot> snapshot = command.GetCore().Builders().CreateMatchSnapshot();
  if (snapshot->LoadFromFile(PathOfRecording(command.GetCore(), args.Text(1)))) command.Execute(snapshot);
}

}  // namespace

void CommandRequestMatches::Execute(std::optional<PaginateRequest> page) {
  base::Detach(GetCore().User()->RequestMatchesReplay(page));
}

base::Task<bool> CommandRequestReplay::Execute(std::string matchId, bool play) {
  OnRequest.Raise(matchId);
  bool success = co_await GetCore().User()->RequestMatchReplay(matchId);
  if (success && play) {
    std::shared_ptr<MatchReplay> replay = DownloadedReplay(GetCore());
    success = replay && GetCore().ReplayMatch(replay);
  }
  OnResponse.Raise(success, GetCore().User()->MatchReplay(), matchId);
  co_return success;
}

bool CommandPlayDownloadedReplay::Execute() {
  OnRequest.Raise();
  std::shared_ptr<MatchReplay> replay = DownloadedReplay(GetCore());
  if (replay) Logger::Log("Replay matchId: {}", replay->GetRecordData().id);
  const bool started = replay && GetCore().ReplayMatch(replay);
  OnResponse.Raise(started);
  return started;
}

bool CommandPlayReplay::Execute() {
  OnPlayCurrentReplayRequest.Raise();
  std::shared_ptr<MatchReplay> replay = GetCore().LastMatchReplay();
  if (!replay) Logger::Log("No replay is available!");
  const bool started = replay && GetCore().ReplayMatch(replay);
  OnPlayCurrentReplayResult.Raise(started);
  return started;
}

bool CommandLoadReplay::Execute(std::string file) {
  OnLoadReplayRequest.Raise(file);
  std::shared_ptr<MatchReplay> replay = GetCore().Builders().CreateMatchReplay();
  const bool loaded = replay->LoadFromFile(PathOfRecording(GetCore(), file));
  if (!loaded) Logger::LogWarning("Couldn't read replay from: {}", file);
  const bool started = loaded && GetCore().ReplayMatch(replay);
  OnLoadReplayResult.Raise(started);
  return started;
}

bool CommandLoadSnapshot::Execute(std::shared_ptr<MatchSnapshot> snapshot) {
  const bool started = GetCore().LoadMatchSnapshot(std::move(snapshot));
  OnLoadSnapshotResult.Raise(started);
  return started;
}

CommandTable ReplayCommands() {
  static const CommandInfo table[] = {
      {"request.matches rms", "Request matches list", "request.matches / rms", 0, 0,
       [](CommandRequestMatches& command) { command.Execute(); }},
      {"show.matches sms", "Show matches list", "show.matches / sms", 0, 0, ShowMatches},
      {"rreplay rr", "Request the replay by matchId. Optionally plays it immediately",
       "rreplay <matchId> <play> / rr <matchId> <play>", 1, 1, RunRequestReplay, AllowExternal::Yes},
      {"playdownloadedreplay pdr", "Plays the last downloaded replay ", "playdownloadedreplay / pdr  ", 0, 0,
       [](CommandPlayDownloadedReplay& command) { command.Execute(); }},
      {"replay", "Replays the last played match", "", 0, 0,
       [](CommandPlayReplay& command) {
         if (!command.GetCore().LastMatchReplay()) return Logger::Log("No replay is available!");
         command.Execute();
       }},
      {"loadreplay lr", "Loads and plays the given replay file", "loadreplay <ReplayFile>", 1, 0,
       [](CommandLoadReplay& command, Arguments args) { command.Execute(args.Text(1)); }},
      {"loadsnapshot ls", "Loads the given snapshot file", "loadsnapshot <SnapshotFile>", 1, 0, RunLoadSnapshot},
  };
  return table;
}

}  // namespace Kalvon::SDK
