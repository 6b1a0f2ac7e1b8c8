/*
 * Feeds small hand-written JSON tables to the readers of events, challenges, login bonuses, inbox
 * texts, rewarded ads and session settings, and checks what is kept, what is dropped and what is
 * thrown. The tables mix good rows with broken ones, so a test proves both that the bad row goes
 * and that its neighbours stay. Where complaints matter, a LogLines object is created before the
 * reader runs and Take is called afterwards, because readers report dropped rows in the log rather
 * than by failing.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "sdk/gamedata/challenges.h"
#include "sdk/gamedata/events.h"
#include "sdk/gamedata/inbox_defaults.h"
#include "sdk/gamedata/login_bonus_data.h"
#include "sdk/gamedata/session_settings.h"
#include "sdk/gamedata/watch_to_earn.h"
#include "support/json_text.h"
#include "support/log_lines.h"

namespace Kalvon::SDK {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Only the first "cup" is complete. "free" has neither dates nor amounts, the second "cup" repeats
// an id, "broken" holds a number instead of a list, and "half" lacks its operator and value.
constexpr std::string_view Events = R"({
    "events": [
      {"id": "cup", "event": "cup", "name": "", "description": "", "matchType": "m", "HasSteps": true, "startDate": "1970-01-01T00:00:01Z", "endDate": "1970-01-01T00:00:02Z",
       "showSinceDate": "2099-01-01", "entryCurrencyCode": "LG", "entryCurrencyAmount": 0, "continueCurrencyCode": "CM", "continueCurrencyAmount": 5},
      {"id": "free", "event": "free", "name": "", "description": "", "continueCurrencyCode": "CM"},
      {"id": "cup", "event": "twice", "name": "", "description": "", "entryCurrencyCode": "", "continueCurrencyCode": ""}],
    "eventSteps": {"cup": [{"step": 7, "condition": "c", "reward": "r", "asset": "a"}, {"step": 8, "condition": "none", "reward": "r", "asset": "a"}], "broken": 5},
    "eventStepConditions": {"c": [{"field": "sack", "operator": "equals", "value": 3}], "half": [{"field": "sack"}]}})";

TEST(Events, RunBetweenTheirDates) {
  LogLines log;
  EventsGameData events(Json(Events));
  const EventDefinition& cup = events.definitions.GetValue("cup");
  // Times are in milliseconds, so the event runs from 1000 to 2000 with both ends excluded: at
  // 1000 it is still upcoming, at 1001 it is playable, at 2000 it is over. The showSinceDate in
  // 2099 does not keep it from the upcoming events.
  for (const auto& [now, playable, upcoming] :
       {std::tuple(1000, false, true), {1001, true, false}, {1999, true, false}, {2000, false, false}}) {
    EXPECT_EQ(cup.CanEventBePlayedInDate(now), playable) << now;
    EXPECT_EQ(cup.CanShowInUpcomingEvents(now), upcoming) << now;
  }
  // 2000 - 500 leaves 1500 ms, and the text drops the half second.
  EXPECT_EQ(cup.RemainingTime(500), 1500);
  EXPECT_EQ(cup.RemainingTimeAsString(500), "1s");
  EXPECT_TRUE(cup.entryCurrency.IsFree());
  EXPECT_FALSE(cup.continueCurrency.IsFree());
}

TEST(Events, ABrokenEventIsLeftOutAndStepsAreLinked) {
  LogLines log;
  EventsGameData events(Json(Events));
  EXPECT_EQ(events.definitions.Count(), 1u);
  // IsSupersetOf pairs each matcher with a line of its own, so the repeated text demands two
  // rejected events, not one seen twice.
  EXPECT_THAT(log.Take(), testing::IsSupersetOf({HasSubstr("Exception: Error while adding event definition"),
                                                 HasSubstr("Exception: Error while adding event definition"),
                                                 HasSubstr("Exception: Error while adding event step condition"),
                                                 HasSubstr("Exception: Error while adding an event step")}));
  // MatchTypes is empty here, so "m" cannot be resolved. That and the missing condition "none" are
  // only logged. The exact list below works because the Take above has already removed the loading
  // errors.
  events.InitializeReferences(MatchTypes());
  EXPECT_THAT(log.Take(), ElementsAre("Error: Unknown matchType: m", "Warning: Can't find event step condition: none"));
  const EventStepListDefinition& steps = *events.definitions.GetValue("cup").stepsDefinition;
  // GetStep counts places from 1 and ignores the "step" field: place 1 is the step numbered 7,
  // while the readable text still prints 7.
  EXPECT_EQ(steps.GetStep(1).condition->statCondition[0].value, 3);
  EXPECT_THROW(steps.GetStep(0), std::out_of_range);
  EXPECT_THAT(
      events.definitions.GetValue("cup").ToHumanReadableString(true),
      HasSubstr("\n -index: 7 condition: c reward: r\n--statConditions:\n ---Field: sack Operator: equals Value: 3"));

  // An event with HasSteps whose list is gone makes linking throw, unlike the unknown names above.
  events.eventSteps.Remove("cup");
  EXPECT_THROW(events.InitializeReferences(MatchTypes()), std::out_of_range);
}

TEST(Challenges, FollowTheWeek) {
  LogLines log;
  auto challenges = ReadDailyChallenges(Json(R"({
      "challengesTemplates": [{"id": "a", "field": "sack", "value": 3, "bundle": "b"}, {"id": "a"}, 5],
      "dailyChallenges": [{"id": "a", "weekday": " MONDAY ", "extraChallenge": false}, {"id": "a", "weekday": "sunday", "extraChallenge": true}, {"id": "x"}, {}]})"));
  ASSERT_EQ(challenges.Count(), 1u);
  // Weekdays are trimmed and put in lower case, so " MONDAY " is found as "monday". The rows "x"
  // and {} match no template and add nothing.
  EXPECT_THAT(challenges.GetValue("a").challenges, ElementsAre("monday"));
  EXPECT_THAT(challenges.GetValue("a").extraChallenges, ElementsAre("sunday"));
  // A missing table throws, whereas a row without its fields is just left out and gives an empty
  // result.
  EXPECT_THROW(ReadAchievements(Json("{}")), std::runtime_error);
  EXPECT_EQ(ReadAchievements(Json(R"({"achievements": [{"id": "a"}]})")).Count(), 0u);
}

TEST(LoginBonus, KeepsOnlyRewardsThatCanBeGiven) {
  LogLines log;
  // Steps count from 1 in the data and from 0 in the vector. Step 3 makes the vector three long,
  // step 0 becomes -1 and is discarded, and step 2000000000 must not stretch the vector either.
  TimedLoginData bonus(Json(R"({
      "timedLogin": [{"id": "week", "rewardTimerInMinutes": 60}, {"id": "off", "rewardTimerInMinutes": 1, "enable": false}],
      "timedLoginSteps": [
        {"timedLoginId": "week", "step": 3, "type": "chest", "item": "gold", "quantity": 1, "isChaseReward": true},
        {"timedLoginId": "week", "step": 1, "type": "Card", "item": "c", "quantity": 0},
        {"timedLoginId": "week", "step": 1, "type": "Cart", "item": "c", "quantity": 1},
        {"timedLoginId": "week", "step": 0, "type": "Card", "item": "c", "quantity": 1},
        {"timedLoginId": "week", "step": 2000000000, "type": "Card", "item": "c", "quantity": 1},
        {"timedLoginId": "off", "step": 1, "type": "Card", "item": "c", "quantity": 1}],
      "timedLoginConditions": [{"id": "played", "field": "matches.played", "operator": "Less than", "value": 3}]})"));
  EXPECT_EQ(bonus.GetCycle("off"), nullptr);
  const auto& steps = bonus.GetCycle("week")->steps;
  ASSERT_EQ(steps.size(), 3u);
  // Both rows for step 1 are refused, one for its quantity of 0 and one for the type "Cart", but
  // the step itself stays as an empty gap.
  EXPECT_TRUE(steps[0].rewards.empty());
  EXPECT_EQ(steps[2].GetChaseReward()->GetNameKey(), "Reward/Chest/gold");
  EXPECT_EQ(bonus.GetCondition("played")->op, TimedLoginData::ConditionOperator::LessThan);
  EXPECT_THAT(log.Take(),
              testing::IsSupersetOf({"Warning: Skipping invalid reward item:c quantity:0",
                                     "Warning: Timed bonus reward with invalid type will not be deserialized",
                                     "Warning: Invalid reward step:-1, discarding",
                                     "Warning: Timed login step data does not match any cycle id:off. Skipping"}));
}

TEST(InboxDefaults, MissingKeysFollowFromTheType) {
  LogLines log;
  InboxGameData inbox(Json(R"({"inboxMessageTypes": [
      {"type": "DIVISION_REWARD", "style": "s", "title": "", "body": "own", "bodyMode": "MarkUp"}, {"type": "DIVISION_REWARD"}, {"type": "division"}, {}]})"));
  // An empty title counts as missing, so the key is built from the type's name. The body given in
  // the row wins over the built one.
  EXPECT_EQ(inbox.GetTitle(InboxMessageType::DIVISION_REWARD), "InboxDivisionRewardTitle");
  EXPECT_EQ(inbox.GetBody(InboxMessageType::DIVISION_REWARD), "own");
  EXPECT_EQ(inbox.GetBodyMode(InboxMessageType::DIVISION_REWARD), InboxTextMode::MarkUp);
  // No row mentions this type, yet it still gets a key.
  EXPECT_EQ(inbox.GetSubTitle(InboxMessageType::CLANS_PLAYER_KICKED_OUT), "InboxClansPlayerKickedOutSubTitle");
  EXPECT_EQ(inbox.GetStyle(InboxMessageType::UNKNOWN), "");
  EXPECT_THAT(log.Take(), testing::IsSupersetOf(
                              {"Warning: duplicate definitions for inbox message type \"DIVISION_REWARD\". ignoring",
                               "Warning: unrecognized message type \"division\" in game data. ignoring",
                               "Warning: Inbox message type game data did not contain type. ignoring"}));
}

TEST(WatchToEarn, TheHeaviestRuleWins) {
  WatchToEarnGameData ads(Json(R"({
      "watchToEarn": [{"id": "p", "enable": true, "cooldownTimeInMinutes": 5}, {"id": "off", "enable": false, "cooldownTimeInMinutes": 5, "maxAds": 3}],
      "watchToEarnRewards": [{"watchToEarnId": "p", "id": "r", "item": "CM", "type": "currency", "quantity": 50}, {"watchToEarnId": "p", "id": "r2", "item": "LG", "type": "currency", "quantity": 1}],
      "watchToEarnRewardsSegments": [
        {"watchToEarnRewardId": "r2", "segment": "a", "segmentWeight": 5}, {"watchToEarnRewardId": "r", "segment": "b", "segmentWeight": 9, "maxAds": 2},
        {"watchToEarnRewardId": "r2", "segment": "c", "segmentWeight": 9}, {"watchToEarnRewardId": "gone", "segment": "a", "segmentWeight": 99}]})"));
  // "r" and "r2" both reach weight 9, and the rule listed first wins the tie. The weight of 99 is
  // ignored because "gone" is no reward of this table.
  EXPECT_EQ(ads.CalculateBestReward("p", {"a", "b", "c"})->rewardId, "r");
  EXPECT_EQ(ads.CalculateBestReward("off", {"a"}), nullptr);
  EXPECT_EQ(ads.GetMaxAds("p", {"b"}), 2);
  EXPECT_EQ(ads.GetCooldownTimeInMinutes("p", {}), 0);  // without "maxAds" the wait does not count either
  // An unknown id waits as long as an int can say, so it never looks ready.
  EXPECT_EQ(ads.GetCooldownTimeInMinutes("unknown", {}), INT32_MAX);
  EXPECT_THAT(ads.FindRewards("p", "r").Items(), ElementsAre(Item{"currency", "CM", 50}));
}

TEST(SessionSettings, APresentObjectReplacesAllDefaults) {
  // Without the object the built-in defaults hold, such as 200. Once it is present, an omitted key
  // becomes 0 or false instead, and an empty object is refused.
  EXPECT_EQ(QuantumSessionSettingsGameData(Json("{}")).checksumInterval, 200);
  QuantumSessionSettingsGameData settings(
      Json(R"({"quantumSessionSettings": {"BackgroundThreadPriority": "highest", "UpdateFPS": 30}})"));
  EXPECT_EQ(settings.updateFps, 30);
  EXPECT_EQ(settings.checksumInterval, 0);
  EXPECT_FALSE(settings.checksumCrossPlatformDeterminism);
  EXPECT_EQ(settings.backgroundThreadPriority, QuantumSessionSettingsGameData::ThreadPriority::Highest);
  LogLines log;
  EXPECT_THROW(QuantumSessionSettingsGameData(Json(R"({"quantumSessionSettings": {}})")), std::runtime_error);
}

}  // namespace
}  // namespace Kalvon::SDK
