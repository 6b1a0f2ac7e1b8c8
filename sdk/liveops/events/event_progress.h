#pragma once
// How far the player is in the events that he has entered. Only the backend changes it.

#include "platform/base/listed_values_dictionary.h"
#include "platform/base/value.h"

namespace Kalvon::SDK {

struct EventStepStatus {
  std::int32_t stepIndex = 0;
  bool completed = false;
  bool claimed = false;

  explicit EventStepStatus(const base::Value& step);
};

struct EventProgress {
  std::string id;
  bool completed = false;
  bool locked = false;  // out of tries, until he pays to go on
  std::int32_t tries = 0;
  base::Value stats;
  std::vector<EventStepStatus> status;  // that of step n is element n - 1

  explicit EventProgress(const base::Value& progress);
  std::int32_t HighestCompletedStep() const;  // 0 before the first
};

struct EventsProgressContainer {
  base::ListedValuesDictionary<std::string, EventProgress> progressList;  // by event id

  static EventsProgressContainer CreateFromSerializedData(const base::Value& profileDocument);
};

}  // namespace Kalvon::SDK
