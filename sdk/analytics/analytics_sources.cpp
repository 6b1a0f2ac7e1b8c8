/*
 * Shared helpers for building and sending analytics. Attempt turns exceptions into a log entry and
 * false, and RecordEvent uses it to pass events without a record to the dispatcher's hook. The
 * remaining functions read events, opponents, room players and items from the running core, the
 * signed-in user or a given match, in the form that records need.
 */
#include "sdk/analytics/analytics_sources.h"

#include "sdk/analytics/analytics_dispatcher.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/liveops/events/events.h"
#include "sdk/match/match_controller.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK::Analytics {

bool Attempt(Logger::LogLevel level, std::string_view failureMessage, const std::function<bool()>& send) {
  try {
    return send();
  } catch (const std::exception&) {
    // The exception must be fetched inside the handler, where it is still current. Anything not
    // derived from std::exception passes through to the caller.
    Logger::Write(level, {.exception = std::current_exception()}, std::string(failureMessage));
    return false;
  }
}

bool Attempt(std::string_view operation, const std::function<bool()>& send) {
  return Attempt(Logger::LogLevel::Error, fmt::format("Exception while trying to send {} analytics", operation), send);
}

// The parameters come as a function so that they are built only when a handler exists, and so that
// a failure while building them is caught by Attempt. No handler means false here, whereas
// SendEvent answers true.
bool RecordEvent(const std::string& name, std::string_view failureMessage, const std::function<Value()>& parameters) {
  const AnalyticsDispatcher* dispatcher = AnalyticsDispatcher::GetInstance();
  if (!dispatcher || dispatcher->OnRecordEvent.Empty()) return false;
  return Attempt(Logger::LogLevel::Exception, failureMessage,
                 [&] { return dispatcher->OnRecordEvent.Ask(false, name, parameters()); });
}

bool RecordEvent(const std::string& name, const std::function<Value()>& parameters) {
  return RecordEvent(name, fmt::format("Exception while trying to record '{}' Rozi event!", name), parameters);
}

const EventDefinition& DefinitionOfEvent(std::string_view eventId) {
  return LoadedGameData().events.definitions.GetValue(eventId);
}

const EventProgress* ProgressOfEvent(std::string_view eventId) {
  return SignedInUser().EventsState().GetEventProgress(eventId);
}

// The pointers belong to the match and must not outlive its teams. If the user is in no team, all
// teams count as opponents.
std::vector<const MatchTeam*> OpponentTeams(const MatchController& match) {
  std::vector<const MatchTeam*> opponents;
  for (const auto& team : match.Teams()) {
    if (!team->HasMember(SignedInUser().UserID())) opponents.push_back(team.get());
  }
  return opponents;
}

// The member pointer picks which number to read. The digits are joined without a separator: 12 and
// 7 give "127". Without a match the text is empty.
std::string OfOthersInRoom(std::int32_t RoomUserBaseData::*number) {
  std::string text;
  if (!RunningCore().MatchController()) return text;
  RoomPlayerGroupData room = RunningCore().MatchController()->GetMatchPlayersSyncedData();
  for (const auto& [userId, player] : room.GetAllPlayersData()) {
    if (userId != SignedInUser().UserID()) text += std::to_string(player.baseData.*number);
  }
  return text;
}

Value IdOfEvent(const MatchController& match) { return match.Event() ? Value(match.Event()->id) : Value(); }

std::int32_t BotFlagOfOpponent(const MatchController& match) {
  // A missing flag, or one that does not read as a number, counts as 0.
  return match.OpponentAttributes()["Bot"].As<std::int32_t>().value_or(0);
}

std::int32_t WholeSecondsLeft(const MatchController& match) {
  // Rounds up, so 0.2 seconds left is reported as 1, and 0 appears only when no time remains.
  return static_cast<std::int32_t>(std::ceil(match.TimeLeft()));
}

Value ItemsAsValue(const std::vector<Item>& items) {
  // Starts as a list, so no items give an empty list and not an empty Value.
  Value list = Value::List();
  for (const Item& item : items) list.Add(Value::Map({{"type", item.type}, {"id", item.id}, {"amount", item.amount}}));
  return list;
}

}  // namespace Kalvon::SDK::Analytics
