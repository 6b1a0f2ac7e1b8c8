// Events and divisions.

#include "sdk/analytics/analytics_sources.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/liveops/events/event_progress.h"
#include "sdk/liveops/inbox/message_rewards.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/liveops/notifications/typed_notifications.h"
#include "sdk/social/division.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK::Analytics {
namespace {

// An event without a list of steps has 0 tiers.
std::int32_t TotalTiers(const EventDefinition& event) {
  return event.stepsDefinition ? static_cast<std::int32_t>(event.stepsDefinition->steps.size()) : 0;
}

Value EventTypeNumber(const EventDefinition& event) { return static_cast<std::int32_t>(GetEventType(event.id)); }

Value PriceAsMap(const EventDefinition::Price& price) { return Value::Map({{price.code, price.amount}}); }

// The tier counts from 1, so the last one equals the number of steps: of 5 steps, tier 5 has
// is_last_tier 1. An event without steps or a user without a current stadium throws.
Value CompletedTierBody(const EventDefinition& event, std::int32_t tier) {
  const std::string& bundle = Require(event.stepsDefinition, "list of steps").GetStep(tier).eventReward;
  const std::string& stadiumId = Require(SignedInUser().CurrentStadium(), "stadium").id;
  return Value::Map({{"event_name", event.id},
                     {"is_last_tier", tier == TotalTiers(event) ? 1 : 0},
                     {"event_tier", tier},
                     {"event_type", EventTypeNumber(event)},
                     {"total_tiers", TotalTiers(event)},
                     {"chest", Value::Map({{"id", bundle}, {"origin_stadium_id", stadiumId}})},
                     {"obtained_currency", GetCurrenciesFromBundleId(bundle)},
                     {"currency_before", CurrencyMap()}});
}

const std::string& NameOfDivision(std::int32_t id) { return LoadedGameData().divisions.definitions.GetValue(id).name; }

}  // namespace

EventType GetEventType(std::string_view eventId) {
  // accumulateStats is asked first and so decides when both flags are set.
  const EventDefinition& event = DefinitionOfEvent(eventId);
  if (event.accumulateStats) return EventType::Linear_Cumulative;
  return event.linearCumulative ? EventType::Cumulative : EventType::Linear;
}

bool SendOptInEvent(std::string_view eventId) {
  return Attempt("SentOptInEvent", [&] {
    const EventDefinition& event = DefinitionOfEvent(eventId);
    SendGameplayEvent(EventTag::Event_opt_in, Value::Map({{"event_name", eventId},
                                                          {"event_type", EventTypeNumber(event)},
                                                          {"total_tiers", TotalTiers(event)},
                                                          {"currency_before", CurrencyMap()},
                                                          {"currency_spent", PriceAsMap(event.entryCurrency)}}));
    return true;
  });
}

bool SendEventContinuePlaying(std::string_view eventId) {
  return RecordEvent("eventContinuePlaying", [&] {
    const EventDefinition& event = DefinitionOfEvent(eventId);
    const EventProgress* progress = ProgressOfEvent(eventId);
    // Counts the steps marked as completed wherever they stand: with the first and third done the
    // tier is 2. A player without progress in the event has 0.
    auto completed = progress ? std::ranges::count(progress->status, true, &EventStepStatus::completed) : 0;
    return Value::Map({{"id", eventId},
                       {"event_tier", static_cast<std::int32_t>(completed)},
                       {"total_tiers", TotalTiers(event)},
                       {"currency_before", CurrencyMap()},
                       {"currency_spent", PriceAsMap(event.continueCurrency)}});
  });
}

bool SendCompletedEventSteps() {
  // Without a core or a tracker the result is false before Attempt is entered, so polling early
  // logs no failure.
  NotificationTracker* tracker = Core::Instance() ? Core::Instance()->NotificationTracker() : nullptr;
  return tracker && Attempt("SendCompletedEventSteps", [&] {
           auto notifications = tracker->GetNotifications<EventCompletedNotification>();
           if (notifications.empty()) return true;
           // Only the notification at the front is handled in one call; others wait for later
           // calls.
           EventCompletedNotification& completed = *notifications.front();
           // Also after a failure, which would otherwise come again with every poll and keep later steps out.
           base::OnExit clear([&] { base::Detach(completed.ClearAsync()); });
           // The lookup and the sending stand below the guard, so an exception in either still
           // clears the notification. The guard runs on leaving the lambda, after the steps have
           // been read.
           const EventDefinition& event = DefinitionOfEvent(completed.event);
           for (double index : completed.steps) {
             // Step indexes are doubles counted from 0, tiers are whole numbers counted from 1: an
             // index of 2.0 becomes tier 3, and so does 2.7. If there is no int32 to be had,
             // value() throws and the steps after this one are not sent.
             auto tier = Value(std::floor(index) + 1).As<std::int32_t>().value();
             SendGameplayEvent(EventTag::Event_tier_completed, CompletedTierBody(event, tier));
           }
           return true;
         });
}

Value CreateDivisionBody(std::string_view name, std::string_view groupId, std::string_view seasonId) {
  return Value::Map({{"name", name}, {"group_id", groupId}, {"season_id", seasonId}});
}

// The name is that of the new division and the season is the previous one, but the group is read
// from the user's division at the time of the call, as the notification is not asked for it.
Value CreateDivisionBody(const DivisionUpdateNotification& notification) {
  return CreateDivisionBody(NameOfDivision(notification.newDivisionId), SignedInUser().Division().GroupId(),
                            notification.previousSeasonId);
}

// Name, group and season all come from the reward itself, so the body does not depend on the
// division in which the user is when the message is opened.
Value CreateDivisionBody(const DivisionInboxMessageReward& reward) {
  Value body = CreateDivisionBody(NameOfDivision(reward.divisionId), reward.groupId, reward.previousSeasonId);
  body.Set("rank", reward.rank);
  body.Set("type", "division");
  body.Set("chest", reward.rewardId);
  return body;
}

// A body of none is replaced by a fresh one, so the function can start a record or add the rank to
// one that has been begun.
Value CreateDivisionBodyWithRank(const DivisionUpdateNotification& notification, Value body) {
  if (body.IsNone()) body = CreateDivisionBody(notification);
  body.Set("rank", notification.rank);
  return body;
}

Value CreateDivisionWonBody(const DivisionUpdateNotification& notification, Value body) {
  if (body.IsNone()) body = CreateDivisionBody(notification);
  // The chest belongs to the rank that the user's division gives for this player at the time of
  // the call; the rank in the notification is not used for it.
  body.Set("chest", SignedInUser().Division().GetRankReward(SignedInUser().PlayFabId()).reward);
  return body;
}

bool SendDivisionsResult(const DivisionUpdateNotification& notification) {
  using State = DivisionUpdateNotification::State;
  // A notification without a state has nothing to report, which counts as success and does not
  // enter Attempt.
  return notification.divisionState == State::None || Attempt("SendDivisionsResult", [&] {
           Value body = CreateDivisionBodyWithRank(notification);
           // A demotion sends one event with the rank but no chest, and returns here. The other
           // states that get this far send won and then promoted, and promoted is skipped if won
           // returned false.
           if (notification.divisionState == State::Demoted) return SendDiveEvent(EventTag::Division_demoted, body);
           CreateDivisionWonBody(notification, body);
           return SendDiveEvent(EventTag::Division_won, body) && SendDiveEvent(EventTag::Division_promoted, body);
         });
}

bool SendDivisionInboxMessageReward(const DivisionInboxMessageReward& reward) {
  return Attempt(Logger::LogLevel::Error, "",
                 [&] { return SendDiveEvent(EventTag::Division_inbox_message_reward, CreateDivisionBody(reward)); });
}

}  // namespace Kalvon::SDK::Analytics
