/*
 * Keeps a run for each event a player has entered, as a list in his document. EnterEvent makes the
 * run, CountEventMatch adds the counts of a match and completes steps, and ClaimEventStep pays for
 * a completed one. Too many losses lock a run until UnlockEvent is paid, and ForgetPastEvents
 * drops it when its event is over. The run holds just the progress; steps, conditions and prices
 * come from the tables, which may change under it, so loops over steps stop at the shorter of the
 * two.
 */
#include "server/events.h"

#include "platform/base/clock.h"
#include "platform/base/text.h"
#include "sdk/gamedata/conditions.h"
#include "server/ledger.h"
#include "server/mail.h"
#include "server/statistics.h"

namespace server {
namespace {

std::span<const SDK::EventStepDefinition> StepsOf(const SDK::EventDefinition& event) {
  if (!event.hasSteps || !event.stepsDefinition) return {};
  return event.stepsDefinition->steps;
}

std::span<const SDK::StatCondition> ConditionsOf(const SDK::EventStepDefinition& step) {
  if (!step.condition) return {};
  return step.condition->statCondition;
}

Value RunIn(const Player& player, const SDK::EventDefinition& event) {
  return FindBy(player.document["events"], "id", event.id);
}

// A condition's field is a count, "sack" or "matches.won", or a view of one over the matches of the run: "sack.max".
struct EventField {
  explicit EventField(std::string_view field) : name(field) {
    std::string_view ending = field.substr(field.rfind('.') + 1);
    // For "sack" rfind finds no dot, and npos + 1 is 0, so the ending is the whole field and it
    // stays a plain count. "matches.won" has an ending that is no view and is left whole too.
    // "sack.max" becomes "sack" with a view.
    if (ending == field || (ending != "max" && ending != "min" && ending != "sum" && ending != "occurrences")) return;
    name = field.substr(0, field.size() - ending.size() - 1);
    hasView = true;
  }

  std::string name;
  bool hasView = false;
};

void AddToViews(Value views, std::int64_t count) {
  // The minimum is looked up first, since a missing one must not count as 0. Counts of 3, 0 and 5
  // give min 0, max 5, sum 8 and occurrences 2.
  views.Set("min", views.Find("min") ? std::min(Number(views["min"]), count) : count);
  views.Set("max", std::max(Number(views["max"]), count));
  Increase(views, "sum", count);
  Increase(views, "occurrences", count > 0);
}

void AddMatchToRun(const SDK::EventDefinition& event, const Value& stats, const Value& counts) {
  // The names are gathered first, so that a count used by several steps is added once for a match.
  // One condition with a view is enough to keep the count as views for the whole event.
  std::map<std::string, bool> needsViews;
  for (const SDK::EventStepDefinition& step : StepsOf(event)) {
    for (const SDK::StatCondition& condition : ConditionsOf(step)) {
      EventField field(condition.field);
      needsViews[field.name] |= field.hasView;
    }
  }
  for (const auto& [name, withViews] : needsViews) {
    auto [owner, key] = PlaceOfCount(stats, name);
    if (withViews) {
      AddToViews(MapIn(owner, key), Count(counts, name));
    } else {
      Increase(owner, key, Count(counts, name));
    }
  }
}

bool MeetsEventCondition(const Value& stats, const SDK::StatCondition& condition) {
  // Where another condition needs views of a count, the count itself is their sum.
  std::int64_t count = std::max(Count(stats, condition.field), Count(stats, condition.field + ".sum"));
  auto comparison = base::EnumOf<SDK::TimedLoginData::ConditionOperator>(base::Replace(condition.op, " ", ""), true);
  return comparison && SDK::Holds(static_cast<float>(count), *comparison, condition.value);
}

// In order. Gives the indices, from 0, of those that are new.
Value CompleteSteps(const SDK::EventDefinition& event, Value run) {
  Value completed = Value::List();
  // The vector is a copy, but its values share their data with the run, so marking a state marks
  // the run.
  std::vector<Value> states = run["steps"].Items();
  for (std::size_t i = 0; i < std::min(states.size(), StepsOf(event).size()); ++i) {
    if (IsTrue(states[i]["completed"])) continue;
    auto met = [&](const SDK::StatCondition& condition) { return MeetsEventCondition(run["stats"], condition); };
    // A step without conditions is met at once. The first unmet one ends the loop, so a later step
    // cannot overtake it.
    if (!std::ranges::all_of(ConditionsOf(StepsOf(event)[i]), met)) break;
    states[i].Set("completed", true);
    completed.Add(static_cast<std::int64_t>(i));
    // Linear cumulative steps share one total: with steps at 3, 5 and 10 a total of 6 completes
    // the first two in one go. Otherwise each step starts from empty stats, so a match completes
    // one step at most.
    if (!event.linearCumulative) {
      run.Set("stats", Value::Map());
      break;
    }
  }
  run.Set("completed", !states.empty() && IsTrue(states.back()["completed"]));
  return completed;
}

// The tables speak of its next time already.
bool IsOver(const SDK::EventDefinition& event, const Value& run) {
  // A run entered on the 3rd is over once the tables give a start on the 8th. An event without a
  // start is never over.
  return event.startDate && Number(run["entered"]) < *event.startDate;
}

// A match that began in time counts, so its run waits for the result.
bool IsBeingPlayed(const Player& player, const SDK::EventDefinition& event) {
  // Without this limit a match whose result never comes would hold the run for good.
  constexpr std::int64_t LongestMatch = 30 * base::MinuteMs;
  const Value& match = player.document["lastMatchInfo"];
  return Number(match["finishedAt"]) == 0 && Text(match["matchType"]) == event.matchTypeId &&
         player.Now() < Number(match["startedAt"]) + LongestMatch;
}

// What he has reached is his, also when the event ended before he collected it.
void GiveUncollected(Player& player, const SDK::EventDefinition& event, const Value& run) {
  bool hasReward = false;
  const std::vector<Value>& states = run["steps"].Items();
  for (std::size_t i = 0; i < std::min(states.size(), StepsOf(event).size()); ++i) {
    if (!IsTrue(states[i]["completed"]) || IsTrue(states[i]["claimed"])) continue;
    const std::string& reward = StepsOf(event)[i].eventReward;
    if (!player.tables.bundleContentData.GetById(reward)) continue;  // a failure here would shut him out
    OpenBundle(player, reward);
    hasReward = true;
  }
  if (!hasReward) return;
  Mail(player.world, player.id, "KALVON_CS_MESSAGE",
       Value::Map({{"title", "An event has ended"},
                   {"message", "You had not collected all that you had reached. We have put it with your things."}}));
}

const SDK::EventDefinition& EventNamed(const Player& me, const Arguments& arguments) {
  const SDK::EventDefinition* event = me.tables.events.definitions.Find(arguments.Text("eventId"));
  if (!event) Refuse(Code::NOT_FOUND, "There is no such event");
  return *event;
}

const SDK::EventDefinition& OpenEventNamed(const Player& me, const Arguments& arguments) {
  const SDK::EventDefinition& event = EventNamed(me, arguments);
  if (!event.CanEventBePlayedInDate(me.Now())) Refuse(Code::NOT_ACCEPTABLE, "The event is not open now");
  return event;
}

// A bot that could not pay would stop playing for good.
void PayForEvent(Player& me, const SDK::EventDefinition::Price& price) {
  if (!price.IsFree() && me.kind != PlayerKind::Bot) Pay(me, price.code, price.amount);
}

Reply EnterEvent(Call& call, const Arguments& arguments) {
  Player& me = call.Me();
  const SDK::EventDefinition& event = OpenEventNamed(me, arguments);
  if (!RunIn(me, event).IsNone()) Refuse(Code::CONFLICT, "You have already entered this event");
  PayForEvent(me, event.entryCurrency);

  Value steps = Value::List();
  for (const SDK::EventStepDefinition& step : StepsOf(event)) {
    // One state for each step, in the order of the tables; CompleteSteps and ClaimEventStep pair
    // them by position.
    steps.Add(Value::Map({{"index", step.index}, {"completed", false}, {"claimed", false}}));
  }
  me.List("events").Add(Value::Map({{"id", event.id},
                                    {"completed", false},
                                    {"locked", false},
                                    {"tries", 0},
                                    {"stats", Value::Map()},
                                    {"steps", steps},
                                    {"entered", me.Now()}}));
  return ReplyWithProfile(me);
}

Reply UnlockEvent(Call& call, const Arguments& arguments) {
  Player& me = call.Me();
  const SDK::EventDefinition& event = OpenEventNamed(me, arguments);
  Value run = RunIn(me, event);
  // Who has no run pays the entry price instead and enters.
  if (run.IsNone()) return EnterEvent(call, arguments);
  if (!IsTrue(run["locked"])) Refuse(Code::CONFLICT, "The event is not locked");
  PayForEvent(me, event.continueCurrency);
  // Stats and steps stay, so he goes on where he was locked.
  run.Set("tries", 0);
  run.Set("locked", false);
  return ReplyWithProfile(me);
}

Reply ClaimEventStep(Call& call, const Arguments& arguments) {
  Player& me = call.Me();
  std::int64_t number = arguments.Integer("stepIndex");
  // The event need not be open: a reward may be collected after it has closed, as long as the run
  // is there.
  const SDK::EventDefinition& event = EventNamed(me, arguments);
  if (number < 1 || number > std::ssize(StepsOf(event))) Refuse(Code::NOT_FOUND, "The event has no such step");
  auto index = static_cast<std::size_t>(number - 1);
  std::vector<Value> states = RunIn(me, event)["steps"].Items();
  if (index >= states.size() || !IsTrue(states[index]["completed"])) {
    Refuse(Code::NOT_ACCEPTABLE, "The step is not completed yet");
  }
  if (IsTrue(states[index]["claimed"])) Refuse(Code::CONFLICT, "The reward has been claimed");
  states[index].Set("claimed", true);

  std::vector<Value::Entry> payload;
  Value items = ToList(OpenBundle(me, StepsOf(event)[index].eventReward));
  for (const Value& item : items.Items()) payload.emplace_back(fmt::format("item{}", payload.size() + 1), item);
  return ReplyWithProfile(me, std::move(payload));
}

}  // namespace

void ForgetPastEvents(Player& player) {
  Value runs = player.List("events");
  for (Value run : runs.Items()) {
    if (!run.Find("entered")) run.Set("entered", player.Now());  // it came with the document of a new player
  }
  // The test also gives the uncollected rewards, so it must be called once for each run. A run
  // whose event is no longer in the tables is kept.
  player.document.Set("events", Without(runs, [&](const Value& run) {
                        const SDK::EventDefinition* event = player.tables.events.definitions.Find(Text(run["id"]));
                        const bool goes = event && IsOver(*event, run) && !IsBeingPlayed(player, *event);
                        if (goes) GiveUncollected(player, *event, run);
                        return goes;
                      }));
}

void CountEventMatch(Player& player, std::string_view eventId, std::string_view matchType, const Value& counts) {
  const SDK::EventDefinition* event = player.tables.events.definitions.Find(eventId);
  if (!event || event->matchTypeId != matchType) return;
  Value run = RunIn(player, *event);
  if (run.IsNone() || IsTrue(run["locked"]) || IsTrue(run["completed"])) return;
  const bool isOver = IsOver(*event, run);
  // The start of the match decides, not the moment of its result. For a run that is over the dates
  // are those of the next time and say nothing about this match, so they are not asked.
  if (!isOver && !event->CanEventBePlayedInDate(Number(player.document["lastMatchInfo"]["startedAt"]))) return;

  // Without accumulateStats a step has to be met within one match.
  if (!event->accumulateStats) run.Set("stats", Value::Map());
  AddMatchToRun(*event, MapIn(run, "stats"), counts);
  // A run that is over gets no badge; ForgetPastEvents gives out what it has completed.
  if (Value completed = CompleteSteps(*event, run); !completed.Items().empty() && !isOver) {
    Badge(player.world, player.id, "STEPS_UNLOCK", Value::Map({{"event", event->id}, {"stepsCompleted", completed}}));
  }
  Increase(run, "tries", Count(counts, "matches.lost"));
  // A lost match is what uses up a try. With maxTries 3 the third loss locks the run, unless it is
  // completed by then; 0 means no limit.
  run.Set("locked", !IsTrue(run["completed"]) && event->maxTries > 0 && Number(run["tries"]) >= event->maxTries);
}

NamedRequests EventRequests() {
  return {{"EnterEvent", NamedRequest::Script, EnterEvent},
          {"UnlockEvent", NamedRequest::Script, UnlockEvent},
          {"ClaimRewardByEventAndStepId", NamedRequest::Script, ClaimEventStep}};
}

}  // namespace server
