/*
 * Claims a division's season reward and prints the player's division group, its announcement and
 * whether the season is active. The typed claim looks up a pending notification by group id and
 * passes it to CommandClaimDivisionRewards::Execute, which code holding a notification can also
 * call directly. The leaderboard commands go through the user's Division object, whose
 * UpdateLeaderBoard yields the rows they print. Backend work runs in detached tasks that use the
 * core by reference.
 */
#include "sdk/commands/division_commands.h"

#include "sdk/commands/catalogue.h"
#include "sdk/core/clock.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/items.h"
#include "sdk/social/division.h"
#include "sdk/social/social_notifications.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

void RunClaimDivisionRewards(CommandClaimDivisionRewards& command, Arguments args) {
  for (const auto& notification : DivisionRewardsNotification::FindPending()) {
    // Claims the first pending notification with this group and stops. The shared pointer is
    // passed on by value, which keeps the notification alive while the detached claim waits. The
    // claim's result is dropped here; its log lines are what the player sees.
    if (notification->group == args.Text(1)) return base::Detach(command.Execute(notification));
  }
  // Reached when no pending notification has the group, which includes having none pending.
  Logger::LogWarning("Invalid group id!");
}

std::string GroupRankLine(const DivisionGroupRank& row) {
  return fmt::format("PlayFab Id: {} Rank: {} Skill Rating: {}", row.playerId, row.rank, row.skillRating);
}

base::Task<> UpdateDivisionGroup(Core& core) {
  Logger::Log("Updating Division group and public users ...");
  // The rows are taken into a local, so the count and the lines below describe the same answer.
  Division::Ranking ranking = co_await core.User()->Division().UpdateLeaderBoard();
  Logger::Log("Number of data retrieved: {}", ranking.size());
  for (const DivisionGroupRank& row : ranking) Logger::Log("Alias: {} {}", row.playerAlias, GroupRankLine(row));
  Logger::Log("Finished!");
}

base::Task<> LogDivisionGroup(Core& core) {
  Logger::Log("Retrieving Division group ranks ...");
  // This reference is used again after the waits below, so the user's Division object must stay in
  // place until the task ends.
  Division& division = core.User()->Division();
  // A division that isn't ready first gets a fresh player profile and then Init, both finished
  // before the leaderboard is asked for. One already initialized skips both.
  if (!division.Initialized()) {
    co_await core.User()->RequestPlayerProfile(true);
    co_await division.Init();
  }
  Division::Ranking ranking = co_await division.UpdateLeaderBoard();
  std::string text = fmt::format("Number of data retrieved: {}\n", ranking.size());
  for (const DivisionGroupRank& row : ranking) text += GroupRankLine(row) + "\n";
  Logger::Log("{}", text);
}

void LogDivisionAnnouncement(Core& core, Arguments args) {
  // Without an argument the core's clock gives the date, so a bare get.division.an asks about the
  // present moment.
  std::optional<base::DateTime> date = args.Has(1) ? base::ToDatimeOrNull(args.Text(1), true) : core.Clock()->Time();
  if (!date) return args.Fail("Failed to parse date: " + args.Text(1));

  // The result is a pointer that is null when nothing matches the date, so it is checked before
  // any field is read.
  const DivisionAnnouncement* season = core.User()->Division().GetDivisionAnnouncement(date->milliseconds, false);
  if (!season) return Logger::Log("No matching division announcement");
  // Start, end and shown-since dates are each optional. One that is missing prints as nothing
  // after its label instead of being read.
  auto text = [](std::optional<UnixMs> time) { return time ? base::GeneralDateText({*time}) : ""; };
  Logger::Log("Division: Id {} Name {} StartDate {} EndDate {} ShownSinceDate {}", season->id, season->name,
              text(season->startDate), text(season->endDate), text(season->showSinceDate));
}

}  // namespace

// The notification must not be null, as it is dereferenced without a check. Holding it by shared
// pointer in the coroutine keeps it valid until the backend has answered.
base::Task<CloudScriptResult> CommandClaimDivisionRewards::Execute(
    std::shared_ptr<DivisionRewardsNotification> notification) {
  Logger::Log("Claiming Division rewards ...");
  CloudScriptResult result = co_await GetCore().User()->ClaimDivisionRewards(*notification);
  Logger::Log("Response Code: {} - Message: {}", NameOf(result.code), result.message);
  if (result.Succeeded()) {
    const Value& listed = result.response["payload"]["rewards"];
    // If the answer's rewards are not a list, an empty collection takes their place, and the log
    // shows the "Rewards:" heading with no lines under it.
    const ItemCollection rewards = listed.IsList() ? ItemCollection(listed) : ItemCollection();
    Logger::Log("Rewards:");
    for (const Item& item : rewards.Items()) Logger::Log("({}) {} x{}", item.type, item.id, item.amount);
  }
  // A refused claim is returned as well, so the caller must look at the result before treating the
  // reward as given.
  co_return result;
}

CommandTable DivisionCommands() {
  static const CommandInfo table[] = {
      {"claimdivisionreward", "Claims the division reward", "claimdivisionreward", 1, 0, RunClaimDivisionRewards},
      {"updatedivision", "Updates division group leader board and public user for each player", "updatedivision", 0, 0,
       [](Core& core) { base::Detach(UpdateDivisionGroup(core)); }},
      {"divisionleaderboard dlb", "Gets division group leader board", "divisionleaderboard", 0, 0,
       [](Core& core) { base::Detach(LogDivisionGroup(core)); }},
      {"get.division.announcement get.division.an", "get and log closest division announcement",
       "get.division.an or get.division.an 2021-01-28T19:47:00Z", 0, 1, LogDivisionAnnouncement},
      {"division.isseasonactive", "Checks whether the division season is active", "division.isseasonactive", 0, 0,
       [](Core& core) {
         Logger::Log("Checking whether the division season is active");
         // The answer is handed back from the handler; the line above logs the question, not the
         // outcome.
         return core.User()->Division().IsDivisionSeasonActive();
       }},
  };
  return table;
}

}  // namespace Kalvon::SDK
