#pragma once
// What the records of this folder are read from, and the frame that every operation stands in.

#include <functional>

#include "platform/base/logger.h"
#include "platform/base/text.h"
#include "sdk/analytics/analytics_bodies.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::SDK {

class Core;
class MatchTeam;
class User;
struct EventDefinition;
struct EventProgress;
struct GameData;
struct RoomUserBaseData;

namespace Analytics {

// A failure is logged under the message, and false.
bool Attempt(base::Logger::LogLevel level, std::string_view failureMessage, const std::function<bool()>& send);
bool Attempt(std::string_view operation, const std::function<bool()>& send);  // an error, in the usual words

// The same for the events that go to the senders without a record around them.
bool RecordEvent(const std::string& name, std::string_view failureMessage, const std::function<Value()>& parameters);
bool RecordEvent(const std::string& name, const std::function<Value()>& parameters);

template <class T>
T& Require(T* source, std::string_view what) {
  if (!source) throw std::runtime_error(fmt::format("There is no {}", what));
  return *source;
}

const EventDefinition& DefinitionOfEvent(std::string_view eventId);
const EventProgress* ProgressOfEvent(std::string_view eventId);

std::vector<const MatchTeam*> OpponentTeams(const MatchController& match);

// What the others in the room of the core's match say of themselves, one number after the other without a separator.
std::string OfOthersInRoom(std::int32_t RoomUserBaseData::*number);

Value IdOfEvent(const MatchController& match);  // none without an event
std::int32_t BotFlagOfOpponent(const MatchController& match);
std::int32_t WholeSecondsLeft(const MatchController& match);  // rounded up

template <class E>
std::string LowerName(E value) {
  return base::ToLower(base::NameOf(value));
}

template <class T>
Value OrNone(const std::optional<T>& value) {
  return value ? Value(*value) : Value();
}

Value ItemsAsValue(const std::vector<Item>& items);  // the form that ItemCollection reads

}  // namespace Analytics
}  // namespace Kalvon::SDK
