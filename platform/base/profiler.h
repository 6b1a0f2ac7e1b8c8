#pragma once
// The clock of this run, and named timers on it that start-up measures its steps with.

#include <memory>
#include <string>

#include "platform/base/event.h"

namespace base {

class Profiler {
 public:
  struct Timer {
    std::string name;
    std::int64_t startTimeMs = 0;
    std::int64_t endTimeMs = 0;  // 0 until it ends
    bool sendTrackingCall = false;

    std::int64_t ElapsedTimeMs() const { return endTimeMs - startTimeMs; }
  };

  static void Init();  // the clock starts at 0 (again) and the timers are forgotten
  static std::int64_t TimeMs();
  static float TimeSeconds() { return static_cast<float>(TimeMs()) / 1000; }
  static const std::string& ClientSessionId();  // random, one for each run

  // Timers belong to the main thread. A tracked one is reported when it begins and each time it ends.
  static std::shared_ptr<Timer> BeginTimer(std::string timerName, bool sendTrackingCall = false);
  static void EndTimer(const std::shared_ptr<Timer>& timer);
  static void ClearTimers();
  static void DumpTimers();  // all in one log entry

  static Event<const std::string&>& OnStartTimerTrackingCall();
  static Event<const std::string&>& OnEndTimerTrackingCall();
};

}  // namespace base
