#pragma once
// Live events: when they run, what they cost, and what each of their steps asks for and gives.

#include <optional>

#include "sdk/gamedata/dates.h"
#include "sdk/gamedata/match_types.h"
#include "sdk/gamedata/stats.h"

namespace Kalvon::SDK {

struct EventStepConditionDefinition {
  std::string conditionId;
  std::vector<StatCondition> statCondition;
};

struct EventStepDefinition {
  std::int32_t index = 0;  // from 1
  std::string conditionId;
  std::string eventReward;  // a bundle
  std::string assetName;
  const EventStepConditionDefinition* condition = nullptr;

  explicit EventStepDefinition(const Value& row);
};

// Events of one type share their steps.
struct EventStepListDefinition {
  std::string eventType;
  std::vector<EventStepDefinition> steps;

  const EventStepDefinition& GetStep(std::size_t number) const { return steps.at(number - 1); }
};

// All questions take the player's present time, PlayerClock::Now().
struct EventDefinition {
  struct Price {
    std::string code;
    std::int32_t amount = 0;

    bool IsFree() const { return amount < 1 || code.empty(); }
  };

  std::string id;
  std::string eventType;
  std::string name;
  std::string description;
  std::optional<UnixMs> startDate;
  std::optional<UnixMs> endDate;
  std::optional<UnixMs> showSinceDate;  // from when on it is announced
  std::string matchTypeId;
  bool hasSteps = false;
  std::int32_t rematchCap = 0;
  bool accumulateStats = false;
  bool linearCumulative = false;
  std::int32_t maxTries = 0;
  Price continueCurrency;
  Price entryCurrency;
  const SDK::MatchSetup* matchSetup = nullptr;
  const EventStepListDefinition* stepsDefinition = nullptr;
  Value sourceData;

  explicit EventDefinition(const Value& row);

  bool CanEventBePlayedInDate(UnixMs now) const;
  bool CanShowInUpcomingEvents(UnixMs now) const;

  // Milliseconds; 0 without such a date, below 0 once it has passed.
  std::int64_t RemainingTime(UnixMs now) const { return endDate ? *endDate - now : 0; }
  std::int64_t RemainingTimeToStart(UnixMs now) const { return startDate ? *startDate - now : 0; }
  std::string RemainingTimeAsString(UnixMs now) const { return ToDateString(RemainingTime(now)); }
  std::string RemainingTimeToStartString(UnixMs now) const { return ToDateString(RemainingTimeToStart(now)); }

  std::string ToHumanReadableString(bool logSteps) const;
};

struct EventsGameData {
  ListedValuesDictionary<std::string, EventDefinition> definitions;
  ListedValuesDictionary<std::string, EventStepConditionDefinition> eventStepCondition;
  ListedValuesDictionary<std::string, EventStepListDefinition> eventSteps;  // by event type

  EventsGameData() = default;
  // A broken entry is left out, with its failure in the log.
  explicit EventsGameData(const Value& titleData);
  void InitializeReferences(const MatchTypes& matches);
};

}  // namespace Kalvon::SDK
