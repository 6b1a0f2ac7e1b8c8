#pragma once
// Where a session's ticks get their inputs: from this device, from a recording, or from the room.

#include <cstdint>

#include "platform/simulation/input.h"

namespace simulation {

class FrameBase;

class TickSource {
 public:
  virtual ~TickSource() = default;

  // Called at the start of each update; false while the match cannot begin.
  virtual bool IsReady(float /*seconds*/) { return true; }
  virtual void BeforeTicks(double /*ticksPassed*/) {}

  // Whether this tick runs now; `timeIsUp` when its time has come.
  virtual bool IsDue(std::int32_t tick, bool timeIsUp) const = 0;
  virtual TickInput Input(std::int32_t tick, std::int32_t player) = 0;
  virtual void TickDone(FrameBase& /*frame*/) {}

  // The time, in ticks, that is kept while the next tick has no inputs yet.
  virtual double TimeKeptWaiting() const { return 0; }
};

}  // namespace simulation
