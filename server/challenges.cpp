/*
 * Checks a player's statistics against the goals in the game tables and pays out their bundles. A
 * daily challenge takes two requests: the first records a mark with "claimed" false under its day,
 * the second turns the mark to true and opens the bundle. The last claim of a day may also bring
 * the completionist mail. Achievements have no such mark: their id joins a list in the document
 * when they are collected.
 */
#include "server/challenges.h"

#include <charconv>

#include "platform/base/date_time.h"
#include "sdk/gamedata/conditions.h"
#include "server/ledger.h"
#include "server/mail.h"
#include "server/statistics.h"

namespace server {
namespace {

constexpr const char* Completionist = "completionist";  // the template, and the event of its claim

// A day is known by its first millisecond.
std::int64_t ChallengeDay(const Player& me) { return Number(me.document["dailyStatistics"]["date"]["startDate"]); }

// The whole text must be a number: "12x", an empty text and a value too big for 64 bits give
// nothing. MarkOf writes the number out again, so "012" finds the same day as "12".
std::optional<std::int64_t> ParseDayKey(std::string_view text) {
  std::int64_t day = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), day);
  return error == std::errc() && end == text.data() + text.size() ? std::optional(day) : std::nullopt;
}

std::string WeekdayOf(std::int64_t day) { return SDK::WeekdayName(base::DateTime{day}.Day()); }

const SDK::DailyChallengesDefinition& ChallengeNamed(const Player& me, const std::string& id) {
  const SDK::DailyChallengesDefinition* challenge = me.tables.dailyChallenges.Find(id);
  if (!challenge) Refuse(Code::NOT_FOUND, "There is no such challenge");
  return *challenge;
}

// None if the challenge was not marked on that day. A mark found here is still part of the
// document, so Set on it lasts.
Value MarkOf(const Player& me, std::int64_t day, const std::string& id) {
  return FindBy(me.document["completedDailyChallenges"][std::to_string(day)], "id", id);
}

// Runs after each claim and does nothing until the day's last one. Extra challenges don't count: a
// weekday listed in extraChallenges alone does not hold up the prize.
void RewardCompletionist(Player& me, std::int64_t day) {
  for (const SDK::DailyChallengesDefinition& challenge : me.tables.dailyChallenges) {
    if (challenge.challenges.contains(WeekdayOf(day)) && !IsTrue(MarkOf(me, day, challenge.id)["claimed"])) return;
  }
  const SDK::DailyChallengesDefinition* prize = me.tables.dailyChallenges.Find(std::string_view(Completionist));
  // The prize goes out by mail, once for a day, even if this is reached again for the same day.
  if (!prize || !Once(me, fmt::format("completionist {}", day))) return;
  Value reward = Value::Map({{"rewardId", prize->asset}, {"claimEvent", Completionist}});
  Mail(me.world, me.id, "COMPLETIONIST_REWARD", Value::Map({{"rewards", Value::List({reward})}}));
}

Reply MarkChallengeCompleted(Call& call, const Arguments& arguments) {
  Player& me = call.Me();
  std::int64_t day = arguments.Integer("challengeDate");
  const SDK::DailyChallengesDefinition& challenge = ChallengeNamed(me, arguments.Text("challengeId"));
  // Today is the day that the document has begun, not the clock's. Extra challenges can be
  // completed like the others.
  if (day != ChallengeDay(me) ||
      !(challenge.challenges.contains(WeekdayOf(day)) || challenge.extraChallenges.contains(WeekdayOf(day)))) {
    Refuse(Code::NOT_ACCEPTABLE, "This is not a challenge of today");
  }
  if (!MarkOf(me, day, challenge.id).IsNone()) Refuse(Code::CONFLICT, "The challenge is already completed");
  // The day's statistics start empty with each new day, so this counts what was done today.
  if (Count(me.document["dailyStatistics"]["statistics"], challenge.field) < challenge.value) {
    Refuse(Code::NOT_ACCEPTABLE, "The challenge is not completed yet");
  }
  ListIn(me.Section("completedDailyChallenges"), std::to_string(day))
      .Add(Value::Map({{"id", challenge.id}, {"claimed", false}}));
  Reply reply = ReplyWithProfile(me);
  reply.code = Code::READY;
  return reply;
}

Reply ClaimChallengeReward(Call& call, const Arguments& arguments) {
  Player& me = call.Me();
  std::optional<std::int64_t> day = ParseDayKey(arguments.Text("challengeDate"));
  if (!day) RefuseArgument("challengeDate");
  const SDK::DailyChallengesDefinition& challenge = ChallengeNamed(me, arguments.Text("challengeId"));
  // Yesterday's challenges can still be claimed, but nothing older.
  if (*day < ChallengeDay(me) - base::DayMs) Refuse(Code::GONE, "The challenge is over");
  Value mark = MarkOf(me, *day, challenge.id);
  if (mark.IsNone()) Refuse(Code::NOT_ACCEPTABLE, "The challenge is not completed yet");
  // Once remembers the claim apart from the mark, so it still holds after ForgetOldChallenges has
  // dropped the day.
  if (IsTrue(mark["claimed"]) || !Once(me, fmt::format("challenge {} {}", challenge.id, *day))) {
    Refuse(Code::CONFLICT, "The reward has been claimed");
  }
  // Must come before RewardCompletionist, which reads the marks again and would find this one
  // unclaimed.
  mark.Set("claimed", true);
  Value rewards = ToList(OpenBundle(me, challenge.bundle));
  RewardCompletionist(me, *day);
  return ReplyWith({{"rewards", rewards}});
}

Reply CollectAchievement(Call& call, const Arguments& arguments) {
  Player& me = call.Me();
  const SDK::AchievementDefinition* achievement = me.tables.achievements.Find(arguments.Text("id"));
  if (!achievement) Refuse(Code::NOT_FOUND, "There is no such achievement");
  Value claimed = me.List("achievements");
  if (std::ranges::count(claimed.Items(), achievement->id, Text) > 0) {
    Refuse(Code::CONFLICT, "The reward has been claimed");
  }
  if (static_cast<float>(Count(me.document["statistics"], achievement->field)) < achievement->value) {
    Refuse(Code::NOT_ACCEPTABLE, "The achievement is not reached yet");
  }
  claimed.Add(achievement->id);
  // The bundle is opened before the profile is put together, so the reply shows the player with
  // his rewards.
  return ReplyWithProfile(me, {{"rewards", ToList(OpenBundle(me, achievement->bundle))}});
}

}  // namespace

// Drops days from the front of the map until eight are left: of ten days, the first two go.
void ForgetOldChallenges(Player& player) {
  constexpr std::size_t MostDays = 8;  // not by their date: today's are still needed when the clock was ahead
  Value days = player.Section("completedDailyChallenges");
  while (days.Entries().size() > MostDays) days.Erase(std::string(days.Entries().front().first));
}

NamedRequests ChallengeRequests() {
  return {{"CollectAchievement", NamedRequest::Script, CollectAchievement, NoRewards},
          {"DailyChallengesMarkAsCompleted", NamedRequest::Script, MarkChallengeCompleted},
          {"DailyChallengesClaimReward", NamedRequest::Script, ClaimChallengeReward, NoRewards}};
}

}  // namespace server
