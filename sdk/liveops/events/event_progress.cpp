/*
 * Turns the backend's profile document into records of events and their steps. The container reads
 * each entry of "events" as a progress, which in turn reads its own "steps".
 */
#include "sdk/liveops/events/event_progress.h"

#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {

EventStepStatus::EventStepStatus(const Value& step) {
  Read(step, "index", stepIndex, EOnNotFound::Warning);
  // A step without this field counts as not completed, and unlike the other fields its absence is
  // not logged.
  Read(step, "completed", completed, EOnNotFound::Nothing);
  Read(step, "claimed", claimed, EOnNotFound::Warning);
}

EventProgress::EventProgress(const Value& progress) {
  Read(progress, "id", id, EOnNotFound::Warning);
  Read(progress, "completed", completed, EOnNotFound::Warning);
  Read(progress, "locked", locked, EOnNotFound::Warning);
  Read(progress, "tries", tries, EOnNotFound::Warning);
  stats = ReadMap(progress, "stats", EOnNotFound::Warning);
  status = ReadRows<EventStepStatus>(ReadList(progress, "steps", EOnNotFound::Warning), "steps");
}

std::int32_t EventProgress::HighestCompletedStep() const {
  std::int32_t highest = 0;
  // Goes by the stepIndex of each record and not by its position, so a gap does not stop it: with
  // steps 1 and 3 completed the result is 3.
  for (const EventStepStatus& step : status) {
    if (step.completed) highest = std::max(highest, step.stepIndex);
  }
  return highest;
}

EventsProgressContainer EventsProgressContainer::CreateFromSerializedData(const Value& profileDocument) {
  EventsProgressContainer container;
  for (const Value& entry : profileDocument["events"].Items()) {
    EventProgress progress(entry);
    if (container.progressList.ContainsKey(progress.id)) {
      Logger::LogWarning("Progress of event {} found multiple times in profile. keeping first only", progress.id);
    } else {
      container.progressList.Add(progress.id, std::move(progress));
    }
  }
  return container;
}

}  // namespace Kalvon::SDK
