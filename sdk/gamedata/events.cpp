/*
 * Builds the event tables in two passes. The constructor reads events, step conditions and step
 * lists, each entry on its own, so that one failure costs only that entry. InitializeReferences
 * then turns the ids into pointers: event to match setup and step list, step to condition. It has
 * to run after the constructor, and the dictionaries and the MatchTypes must stay in place
 * afterwards, because the pointers lead into them. The date questions work without it, but the
 * step output needs it.
 */
#include "sdk/gamedata/events.h"

namespace Kalvon::SDK {
namespace {

// An absent date is normal here and gives none, as does a text that cannot be read; neither is
// logged at this point.
std::optional<UnixMs> ReadDate(const Value& row, std::string_view key) {
  std::string text;
  Read(row, key, text, EOnNotFound::Nothing);
  return ToUnixMsOrNull(text);
}

// The name is the prefix of both keys: "entry" reads "entryCurrencyCode" and
// "entryCurrencyAmount". A missing code throws and so costs the whole event, while a missing
// amount is only logged.
EventDefinition::Price ReadPrice(const Value& row, const std::string& name) {
  EventDefinition::Price price;
  if (!Read(row, name + "CurrencyCode", price.code, EOnNotFound::LogError)) {
    throw std::runtime_error(fmt::format("The event has no \"{}CurrencyCode\"", name));
  }
  Read(row, name + "CurrencyAmount", price.amount, EOnNotFound::LogError);
  return price;
}

// A broken entry is left out.
template <class F>
void AddOrLog(std::string_view message, F add) {
  try {
    add();
  } catch (...) {
    Logger::LogException(std::current_exception(), "{}", message);
  }
}

// The entries of {"id": [rows]}, each made into a definition.
template <class Definition, class Make>
void ReadLists(const Value& lists, std::string_view message, ListedValuesDictionary<std::string, Definition>& to,
               Make make) {
  // The try is inside the loop, so an id whose value is no list, or whose rows fail, is logged and
  // the next id still gets its turn.
  for (const auto& [id, rows] : lists.Entries()) {
    AddOrLog(message, [&] {
      if (!rows.IsList()) throw std::runtime_error(fmt::format("[{}] is no list", id));
      to.Add(id, make(id, rows));
    });
  }
}

std::string DateText(const std::optional<UnixMs>& date) { return date ? base::GeneralDateText({*date}) : ""; }

}  // namespace

EventStepDefinition::EventStepDefinition(const Value& row) {
  Read(row, "step", index, EOnNotFound::LogError);
  Read(row, "condition", conditionId, EOnNotFound::LogError);
  Read(row, "reward", eventReward, EOnNotFound::LogError);
  Read(row, "asset", assetName, EOnNotFound::LogError);
}

// The try covers the member initialisers too, so a failing copy of the row is also reported.
EventDefinition::EventDefinition(const Value& row) try : sourceData(row) {
  Read(row, "id", id);
  Read(row, "event", eventType);
  Read(row, "name", name);
  Read(row, "description", description);
  startDate = ReadDate(row, "startDate");
  endDate = ReadDate(row, "endDate");
  showSinceDate = ReadDate(row, "showSinceDate");
  Read(row, "matchType", matchTypeId, EOnNotFound::LogError);
  Read(row, "HasSteps", hasSteps, EOnNotFound::Warning);
  Read(row, "rematchCap", rematchCap, EOnNotFound::Warning);
  Read(row, "AccumulateStats", accumulateStats, EOnNotFound::Warning);
  Read(row, "LinearCumulative", linearCumulative, EOnNotFound::Warning);
  Read(row, "maxTries", maxTries, EOnNotFound::Warning);
  entryCurrency = ReadPrice(row, "entry");
  continueCurrency = ReadPrice(row, "continue");
} catch (...) {
  // In the handler of a constructor the members are already gone, so name and id are taken from
  // the row again. The rethrown exception reaches AddOrLog, which leaves the event out.
  Logger::LogException(std::current_exception(), "Failed to deserialize Event: {};{}", base::TextOf(row["name"]),
                       base::TextOf(row["id"]));
  throw;
}

// Both limits are exclusive and a missing one is open: with start 1000 and end 2000 the event can
// be played from 1001 to 1999.
bool EventDefinition::CanEventBePlayedInDate(UnixMs now) const {
  return (!startDate || *startDate < now) && (!endDate || now < *endDate);
}

bool EventDefinition::CanShowInUpcomingEvents(UnixMs now) const {
  // A running event is not upcoming, and one without showSinceDate is not announced.
  if (CanEventBePlayedInDate(now) || !showSinceDate) return false;
  return endDate ? now < *endDate : *showSinceDate < now;
}

std::string EventDefinition::ToHumanReadableString(bool logSteps) const {
  std::string text = fmt::format(
      "ID: {} Event:{} Name: {} Description: {} StartDate: {} EndDate: {} RematchCap: {} AccumulateStats: {} "
      "LinearCumulative: {}",
      id, eventType, name, description, DateText(startDate), DateText(endDate), rematchCap,
      base::TextOf(Value(accumulateStats)), base::TextOf(Value(linearCumulative)));
  if (!logSteps) return text;
  // stepsDefinition is null until InitializeReferences has run, so before that even an event with
  // steps ends here.
  if (!hasSteps || !stepsDefinition) return text + "\n -Doesn't contain steps";
  for (const EventStepDefinition& step : stepsDefinition->steps) {
    text += fmt::format("\n -index: {} condition: {} reward: {}", step.index, step.conditionId, step.eventReward);
    // A step without a known condition, or with one that tests nothing, gets just its index line.
    if (!step.condition || step.condition->statCondition.empty()) continue;
    text += "\n--statConditions:";
    for (const StatCondition& test : step.condition->statCondition) {
      text += fmt::format("\n ---Field: {} Operator: {} Value: {}", test.field, test.op, test.value);
    }
  }
  return text;
}

EventsGameData::EventsGameData(const Value& titleData) {
  for (const Value& row : ReadList(titleData, "events", EOnNotFound::Nothing).Items()) {
    AddOrLog("Error while adding event definition", [&] {
      EventDefinition event(row);
      definitions.Add(event.id, std::move(event));
    });
  }
  ReadLists(ReadMap(titleData, "eventStepConditions", EOnNotFound::Nothing), "Error while adding event step condition",
            eventStepCondition, [](const std::string& id, const Value& rows) {
              // The key of the map becomes the condition id, which is what the steps refer to.
              return EventStepConditionDefinition{id, ReadRows<StatCondition>(rows, id)};
            });
  ReadLists(ReadMap(titleData, "eventSteps", EOnNotFound::Nothing), "Error while adding an event step", eventSteps,
            [](const std::string& type, const Value& rows) {
              return EventStepListDefinition{type, ReadRows<EventStepDefinition>(rows, type)};
            });
}

void EventsGameData::InitializeReferences(const MatchTypes& matches) {
  for (EventDefinition& event : definitions) {
    event.matchSetup = matches.GetMatchSetup(event.matchTypeId);
    if (!event.hasSteps) continue;
    event.stepsDefinition = eventSteps.Find(event.eventType);
    // This exception is not caught here, unlike those of the constructor. An event with steps thus
    // stops the whole pass when its type has no list, even if the list was left out as broken.
    if (!event.stepsDefinition) {
      throw std::out_of_range(
          fmt::format("There are no steps for [{}], the type of event [{}]", event.eventType, event.id));
    }
  }
  for (EventStepListDefinition& list : eventSteps) {
    for (EventStepDefinition& step : list.steps) {
      // An unknown condition is only a warning and leaves a null pointer, so whoever reads a step
      // must check it. Events see the result too, since they point at these same lists.
      step.condition = eventStepCondition.Find(step.conditionId);
      if (!step.condition) Logger::LogWarning("Can't find event step condition: {}", step.conditionId);
    }
  }
}

}  // namespace Kalvon::SDK
