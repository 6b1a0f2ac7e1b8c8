/*
 * Requests leaderboard pages, moves through them and prints the one that is loaded. The core's
 * leaderboard client holds the shared state: CommandRequestLeaderboard sets it up and asks for a
 * page, and the first, next and previous commands as well as the printout work on what it then
 * holds. That is why requestlb has to come first. Requests are detached, so a command returns
 * without waiting for the page, and getlb shows it once it has arrived.
 */
#include "sdk/commands/leaderboard_commands.h"

#include "sdk/commands/catalogue.h"
#include "sdk/core/core.h"
#include "sdk/social/leaderboard_client.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

// A null page means there is nothing to move on from. The hint is logged here, so a caller has
// only to skip its request on false.
bool HasLeaderboardToPage(const Core& core) {
  bool loaded = core.LeaderboardClient()->GetLeaderboard() != nullptr;
  if (!loaded) Logger::Log("Please request a leaderboard before call for more items.");
  return loaded;
}

// The help calls it the overlap, but it is the position to go on from.
std::int32_t PagingPosition(Arguments& args) {
  // A missing argument counts as 0, and anything below 1 means the edge of the loaded window. So
  // 25 gives 25, while 0, -3 and no argument all give EdgeOfWindow.
  std::int32_t position = args.Has(1) ? args.Int(1) : 0;
  return position >= 1 ? position : LeaderboardClient::EdgeOfWindow;
}

void RunRequestLeaderboard(CommandRequestLeaderboard& command, Arguments args) {
  // Complaints about the three arguments are gathered from here until Check, so that one answer
  // can name them all. Each message starts with the text as typed, to show which value was wrong.
  args.CollectComplaints();
  args.Required(1, args.Text(1) + " - gameName field is required. ");
  std::int32_t start = args.Int(2, args.Text(2) + " - invalid startPosition");
  std::int32_t count = args.Int(3, args.Text(3) + " - invalid maxResultsCount");
  // Must stay between the reads and Execute, so that numbers that failed to parse are not used in
  // a request.
  args.Check();
  command.Execute(args.Text(1), start, count);
}

void RequestFirstLeaderboardPage(Core& core) {
  // A first page needs no position, just a leaderboard that was requested before.
  if (HasLeaderboardToPage(core)) base::Detach(core.LeaderboardClient()->RequestFirst());
}

void RequestNextLeaderboardPage(Core& core, Arguments args) {
  // Read as in the previous-page command below; the two differ only in the direction they ask the
  // client for.
  std::int32_t position = PagingPosition(args);
  if (HasLeaderboardToPage(core)) base::Detach(core.LeaderboardClient()->RequestNext(position));
}

void RequestPreviousLeaderboardPage(Core& core, Arguments args) {
  std::int32_t position = PagingPosition(args);
  if (HasLeaderboardToPage(core)) base::Detach(core.LeaderboardClient()->RequestPrevious(position));
}

// A player id is accepted, alone or as the third argument, and not used.
void RunRequestPlayerLeaderboard(CommandRequestPlayerLeaderboardData& command, Arguments args) {
  // Logs one more than the number of arguments, so two typed arguments are reported as 3.
  Logger::Log("args.Length = {}", args.Count() + 1);
  // Two or more arguments are taken as a leaderboard name and a quantity: "requestlbp cups 10"
  // asks for 10 entries of "cups". With none or one, the request without a name is made instead.
  if (args.Has(2)) {
    command.Execute(args.Text(1), args.Int(2));
  } else {
    command.Execute();
  }
}

}  // namespace

void CommandRequestLeaderboard::Execute(std::string_view gameName, std::int32_t startPosition,
                                        std::int32_t maxResultsCount) {
  LeaderboardClient& client = *GetCore().LeaderboardClient();
  // The name and page size are given to the client before the request, which itself carries just
  // the start position. Swapping the two lines would start the request before its settings are in
  // place.
  client.SetupRequest(gameName, maxResultsCount);
  base::Detach(client.RequestLeaderboardAsync(startPosition));
}

void CommandRequestPlayerLeaderboardData::Execute() {
  base::Detach(GetCore().LeaderboardClient()->RequestPlayerScore());
}

void CommandRequestPlayerLeaderboardData::Execute(std::string leaderboardName, std::int32_t requestQuantity) {
  // The name is moved into the call, as this overload owns its copy and doesn't use it again.
  base::Detach(GetCore().LeaderboardClient()->RequestPlayerScore(std::move(leaderboardName), requestQuantity));
}

void CommandShowLeaderboard::Execute() {
  // Points at the client's own page, not at a copy, and is null until there is one. In that case
  // listeners get no event, only the log line.
  const LeaderboardPage* page = GetCore().LeaderboardClient()->GetLeaderboard();
  if (!page) {
    Logger::Log("Leaderboard not available");
    return;
  }
  // Listeners are served before the log is written. The page is read again after they return, so a
  // listener must not make the client discard it.
  OnGetLeaderboardResult.Raise(*page, true);
  for (const LeaderboardData& entry : *page) {
    // Compares ids and not names, so another player with the same display name is not marked as
    // "You".
    bool isPlayer = entry.playFabId == GetCore().User()->PlayFabId();
    Logger::Log("Position: {} Name: {} Value: {} Avatar: {} PlayFabID: {}{}", entry.position, entry.displayName,
                entry.statValue, entry.avatar, entry.playFabId, isPlayer ? " <================ You  " : "");
  }
}

CommandTable LeaderboardCommands() {
  // Static, so the rows are built on the first call and kept. The requestlbl row makes no request
  // and just logs that the last position can't be had. The requestlbp row allows up to three
  // arguments, which its handler sorts out by how many there are.
  static const CommandInfo table[] = {
      {"requestlb requestLeaderboards", "Request leaderboards",
       "requestlb <gameName> <startPosition> <maxResultsCount> or requestLeaderboards <gameName> <startPosition> "
       "<maxResultsCount>",
       3, 0, RunRequestLeaderboard},
      {"requestlbf requestLeaderboardFirst", "Request first items of leaderboard (execute requestlb first)",
       "requestlbf or requestLeaderboardFirst", 0, 0, RequestFirstLeaderboardPage},
      {"requestlbl requestLeaderboardLast", "Request last items of leaderboard (execute requestlb first)",
       "requestlbl or requestLeaderboardLast", 0, 0,
       [](Core&) { Logger::Log("Playfab currently doesnt support get last position"); }},
      {"requestlbnxt requestLeaderboardNextScores",
       "Request next itens of current leaderboard (execute requestlb first)",
       "requestlbnxt or requestLeaderboardNextScores || requestlbxt <overlapValue> or requestLeaderboardNextScores "
       "<overlapValue>",
       0, 1, RequestNextLeaderboardPage},
      {"requestlbpvs requestLeaderboardPreviousScores",
       "Request previous itens of current leaderboard (execute requestlb first)",
       "requestlbpvs or requestLeaderboardPreviousScores || requestlbpvs <overlapValue> or "
       "requestLeaderboardPreviousScores <overlapValue>",
       0, 1, RequestPreviousLeaderboardPage},
      {"requestlbp requestLeaderboardPlayerData",
       "Request a player score data on current leaderboard  (execute requestlb first)",
       "requestlbp or requestLeaderboardPlayerData  - For current player || requestlbp <playerID> or "
       "requestLeaderboardPlayerData <playerID> - For a specific player",
       0, 3, RunRequestPlayerLeaderboard},
      {"getlb getleaderboard", "Print leaderboard", "getlb or getleaderboard", 0, 0,
       [](CommandShowLeaderboard& command) { command.Execute(); }},
  };
  return table;
}

}  // namespace Kalvon::SDK
