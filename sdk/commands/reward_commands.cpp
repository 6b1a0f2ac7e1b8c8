// Achievements, daily challenges, the login bonus, and the rewards of ads without the ad.

#include "sdk/backend/backend_client.h"
#include "sdk/commands/catalogue.h"
#include "sdk/core/core.h"
#include "sdk/liveops/progression/achievements.h"
#include "sdk/liveops/progression/daily_challenges.h"
#include "sdk/liveops/progression/timed_login_bonus.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

Task<> LogClaim(std::string goal, Task<std::optional<ItemCollection>> claim) {
  const std::optional<ItemCollection> granted = co_await claim;
  const ItemCollection items = granted.value_or(ItemCollection());
  std::string text;
  for (const Item& item : items.Items()) text += fmt::format("\n id: {} amount: {}", item.id, item.amount);
  Logger::Log("By claiming {} received reward: {}", goal, text);
}

Task<> ClaimAchievementByText(Core& core, Arguments args) {
  return LogClaim("achievement " + args.Text(1), core.Achievements()->Claim(args.Text(1)));
}

Task<> ClaimDailyChallengeByText(Core& core, Arguments args) {
  return LogClaim("daily challenge " + args.Text(1), core.DailyChallenges()->Claim(args.Text(1)));
}

void LogAchievements(Core& core) {
  std::string text;
  for (const AchievementProgress& progress : core.Achievements()->GetAchievementsProgress()) {
    text += "\n" + progress.ToString();
  }
  Logger::Log("{}", text);
}

std::string ChallengesText(const std::vector<DailyChallengesProgress>& challenges, std::string_view kind) {
  std::string text;
  for (const DailyChallengesProgress& progress : challenges) text += "\n" + progress.ToString() + "\n";
  return text.empty() ? fmt::format("User does not have {} challenges\n", kind) : text;
}

void LogDailyChallenges(Core& core) {
  Logger::Log("DailyChallengesProgress: \n{}", ChallengesText(core.DailyChallenges()->GetProgress(), "daily"));
}

void LogExtraDailyChallenges(Core& core) {
  Logger::Log("Extra DailyChallengesProgress: \n{}",
              ChallengesText(core.DailyChallenges()->GetExtraProgress(), "extra daily"));
}

void LogDailyStatistics(Core& core) {
  std::string text;
  if (const DailyStatistics& day = core.User()->DailyStatistics(); day.IsTodayStatistics()) {
    for (const auto& [name, value] : day.statistics.Entries()) {
      text += fmt::format("\n{};{}", name, base::TextOf(value));
    }
  }
  Logger::Log("DailyStatistics: \n{}", text.empty() ? "User does not have Daily Statisticss\n" : text);
}

void LogTimedLoginStatus(Core& core) {
  const TimedLoginBonus& bonus = core.User()->TimedLoginBonus();
  const TimedLoginCycle& cycle = bonus.GetActiveCycle();
  std::string text = fmt::format("Timed login bonus:\n- unlocked: {}\n- cycle: {}\n",
                                 base::TextOf(Value(bonus.IsUnlocked())), cycle.data ? cycle.data->id : "UNKNOWN");
  if (cycle.data) {
    text += fmt::format("- time remaining: {}\n- current step: {}\n- steps:\n",
                        base::DurationText(bonus.GetStepTimeRemaining()), cycle.currentStep);
    for (const TimedLoginCycleStep& step : cycle.steps) text += "- - " + step.ToHumanReadableString() + "\n";
  }
  Logger::Log("{}", text);
}

Task<> ClaimWatchToEarnByText(Core& core, Arguments args) {
  const Transaction transaction("CommandClaimWatchToEarn.Execute");
  const auto items = co_await core.BackendClient()->ClaimItemWatchToEarn(args.Text(1), transaction);
  if (items) {
    Logger::Log("Watch to earn claim result: {}", items->ToHumanReadableString());
  } else {
    Logger::LogError("Failed to claim watch to earn reward");
  }
}

// Always the first placement, whatever the argument says.
Task<> ClaimFirstPlacement(Core& core) {
  const std::string placementId = "placementId1";
  const Transaction transaction("WatchToEarnCoreController.ClaimRewardFromBackend", true);
  const auto items = co_await core.BackendClient()->ClaimItemWatchToEarn(placementId, transaction);
  if (!items) {
    Logger::Log("Failed to claim a WatchToEarn reward");
    co_return;
  }
  Logger::Log("Claimed a WatchToEarn reward");
  for (const Item& item : items->Items()) Logger::Log("item: {} Amount: {} Type {}", item.id, item.amount, item.type);
}

}  // namespace

CommandTable RewardCommands() {
  static const CommandInfo rows[] = {
      {"claimachievement", "Claim an achievement that has been completed", "claimachievement goals", 1, 0,
       ClaimAchievementByText},
      {"claim.daily.challenge", "Claim an daily challenge that has been completed", "claim.daily.challenge goals", 1, 0,
       ClaimDailyChallengeByText},
      {"achievements", "Logs the achievements status", "achievements", 0, 0, LogAchievements},
      {"daily.challenges", "Logs the daily challenges status", "daily.challenges", 0, 0, LogDailyChallenges},
      {"extra.daily.challenges", "Logs the extra daily challenges status", "extra.daily.challenges", 0, 0,
       LogExtraDailyChallenges},
      {"daily.statistics", "Logs the user daily statistics", "daily.statistics", 0, 0, LogDailyStatistics},
      {"timed.login.status", "Log active timed login cycle, step and time", "", 0, 0, LogTimedLoginStatus},
      {"timed.login.claim", "Try claiming the current step on the active cycle", "", 0, 0,
       [](Core& core) { return core.User()->TimedLoginBonus().TryClaimCurrent(); }},
      {"claim.watch.to.earn claim.w2e", "Claim watch to earn rewards by placement id",
       "claim.watch.to.earn placementId1", 1, 0, ClaimWatchToEarnByText},
      {"claim.item.w2e", "claim item w2e ", "claim.item.w2e <placementId>", 0, 1,
       [](Core& core) { base::Detach(ClaimFirstPlacement(core)); }},
  };
  return rows;
}

}  // namespace Kalvon::SDK
