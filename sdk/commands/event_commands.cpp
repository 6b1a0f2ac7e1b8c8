/*
 * Starts and unlocks events, claims their rewards and logs their definitions, progress and
 * completed steps. CommandClaimStep::Execute serves both the typed claimreward and callers in
 * code, and passes the work to RequestStepReward, which checks the input, asks the backend and
 * turns the answer into an EventRewardsResult. The printing handlers read the events service, the
 * game data and the notification tracker held by the core, and change nothing in them.
 */
#include "sdk/commands/event_commands.h"

#include "sdk/backend/backend_client.h"
#include "sdk/commands/catalogue.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/liveops/notifications/typed_notifications.h"

namespace Kalvon::SDK {
namespace {

// The items stand in the payload under any keys, beside the player's profile.
ItemCollection ItemsInPayload(const Value& payload) {
  // Members that are maps are gathered into a list, the form the collection is built from. A
  // payload with "profile": {...}, "a": {...} and "n": 3 yields one record, that of "a": the
  // profile is left out by its key and 3 because it is not a map.
  Value records = Value::List();
  for (const auto& [key, member] : payload.Entries()) {
    if (member.IsMap() && key != "profile") records.Add(member);
  }
  return ItemCollection(records);
}

// Bound to the core, not to the command: what is granted is reported also when the player has left the menu meanwhile.
Task<EventRewardsResult> RequestStepReward(Core& core, std::string eventId, std::int32_t stepIndex) {
  // This is the answer for bad input, returned before any request is made. The code and message
  // are overwritten once the backend has replied.
  EventRewardsResult result{ResponseCode::INTERNAL_ERROR, "Wrong args", {}};
  // Steps count from 1, so 0 is refused. The typed command relies on this, because it turns an
  // unreadable step into 0.
  if (eventId.empty() || stepIndex < 1) co_return result;

  // A local of the coroutine, so it lives across the wait for the request that uses it.
  const Transaction transaction("ClaimEventStep", true);
  const CloudScriptResult answer = co_await core.BackendClient()->ClaimEventStep(eventId, stepIndex, transaction);
  Logger::Log("Response: {} Message: {}", NameOf(answer.code), answer.message);
  const bool isGranted = answer.code == ResponseCode::SUCCESS;
  // A granted claim is read through ReadMap, any other answer by plain lookup. Items found in a
  // refused answer are logged too, but they don't reach the caller.
  const ItemCollection items =
      ItemsInPayload(isGranted ? ReadMap(answer.response, "payload") : answer.response["payload"]);
  Logger::Log("Items:");
  for (const Item& item : items.Items()) Logger::Log("ID: {} Amount: {} Type: {}", item.id, item.amount, item.type);

  result.code = answer.code;
  result.message = answer.message;
  // Rewards stay empty unless the code is SUCCESS, so a caller can't take items from a refused
  // claim as granted.
  if (isGranted) result.rewards = items;
  co_return result;
}

// The arguments are held by value, as they are read inside a coroutine that may outlast the
// handler's call.
Task<> ClaimListedItem(Core& core, Arguments args) {
  if (args.Text(1).empty() || args.Text(2).empty()) args.Fail("Wrong arguments");
  const Transaction transaction("CommandClaimItem");
  const auto result = co_await core.BackendClient()->ClaimItemId(args.Text(1), args.Text(2), transaction);
  // The result may be absent. It is then logged as SERVICE_ERROR with "null" for the items, and
  // neither field is read.
  Logger::Log("Response: {}\nItemCollection: {}", NameOf(result ? result->code : ResponseCode::SERVICE_ERROR),
              result ? result->collection.ToHumanReadableString() : "null");
}

void LogEventStatistic(Core& core, Arguments args) {
  const std::int32_t value = core.Events()->GetEventStatisticProgress(args.Text(1), args.Text(2));
  Logger::Log("Event: {} Path: {} Value {}", args.Text(1), args.Text(2), value);
}

void LogEventDefinitions(Core& core) {
  // The null test must come first: it keeps the count from being read before game data exists. An
  // empty definition list gets the same message.
  if (!core.GameData() || core.GameData()->events.definitions.Count() == 0) {
    Logger::Log("Event list not available.");
    return;
  }
  for (const EventDefinition& event : core.GameData()->events.definitions) {
    Logger::Log("{}", event.ToHumanReadableString(true));
  }
}

void LogAvailableEvents(Core& core) {
  std::string text;
  for (const EventDefinition* event : core.Events()->GetAvailableEvents()) {
    text += "\n" + event->ToHumanReadableString(false);
  }
  Logger::Log("{}", text);
}

void LogEventsProgress(Core& core) {
  // Wraps the flag in a Value so that TextOf can write it as text.
  auto truth = [](bool value) { return base::TextOf(Value(value)); };
  std::string text;
  for (const EventProgress* progress : core.Events()->GetAllEventsProgress()) {
    text += fmt::format("id: {} completed: {} locked: {} tries: {}", progress->id, truth(progress->completed),
                        truth(progress->locked), progress->tries);
    for (const EventStepStatus& step : progress->status) {
      text += fmt::format("\n---Step {}-> completed: {} claimed: {}", step.stepIndex, truth(step.completed),
                          truth(step.claimed));
    }
  }
  Logger::Log("{}", text);
}

void LogCompletedSteps(Core& core) {
  // Reports the first pending notification and leaves it uncleared, so running the command again
  // can show the same steps.
  const auto notifications = core.NotificationTracker()->GetNotifications<EventCompletedNotification>();
  if (notifications.empty()) {
    Logger::Log("No new steps.");
    return;
  }
  std::string steps;
  for (double step : notifications.front()->steps) steps += fmt::format("{}, ", step);
  Logger::Log("Event completed: {}", notifications.front()->event);
  Logger::Log("Completed Steps : {}", steps);
}

}  // namespace

Task<EventRewardsResult> CommandClaimStep::Execute(std::string eventId, std::int32_t stepIndex) {
  // Execute is not a coroutine itself. It fetches the core at once and returns the task, which
  // holds no reference to this command, so the command may be destroyed while the claim is still
  // running.
  return RequestStepReward(GetCore(), std::move(eventId), stepIndex);
}

CommandTable EventCommands() {
  // Static, so the rows are built on the first call and reused. Some handlers return what the
  // events service gives them, while the printing ones return nothing.
  static const CommandInfo rows[] = {
      {"startevent", "Command to start an event", "startevent halloween", 1, 0,
       [](Core& core, Arguments args) { return core.Events()->StartEvent(args.Text(1)); }},
      {"unlock.event", "Command to unlock an event", "unlock.event halloween/unlock.event <eventId>", 1, 0,
       [](Core& core, Arguments args) { return core.Events()->UnlockEvent(args.Text(1)); }},
      {"claimreward", "Claim a step reward by using the event id and step the index",
       "claimreward <eventId> <stepIndex>", 2, 0,
       [](CommandClaimStep& command, Arguments args) {
         // A step that can't be read as a number becomes 0, which RequestStepReward refuses with
         // "Wrong args" without asking the backend.
         return command.Execute(args.Text(1), args.TryInt(2).value_or(0));
       }},
      {"claimitem", "Claim an item from the ClaimEvents list", "claimitem <claimId> <itemId>", 2, 0, ClaimListedItem},
      {"statprogress", "Return the statistic progress of a given event", "statprogress <eventId> <statistic.path>", 2,
       0, LogEventStatistic},
      {"eventdef", "Print events", "showevents or sevents", 0, 0, LogEventDefinitions},
      {"availableevents", "Logs available events", "availableevents", 0, 0, LogAvailableEvents},
      {"eventprogress", "Logs the full status of all events present in the user profile", "showeventsprogress", 0, 0,
       LogEventsProgress},
      {"test.listcompletedsteps", "DEBUG COMMAND: Force get completed list steps event", "", 0, 0, LogCompletedSteps},
  };
  return rows;
}

}  // namespace Kalvon::SDK
