#pragma once
// The server's time, by which everything with a date is judged: the player may set the device's clock,
// but not this one.

#include <optional>

#include "platform/base/date_time.h"
#include "platform/base/task.h"

namespace Kalvon::SDK {

class Core;

class Clock : public base::Lifetime {
 public:
  explicit Clock(Core& core);  // while it exists, it is also the server time of base's date operations
  ~Clock();

  // The device's time in offline mode, and, with an error in the log, before the server has answered once.
  base::DateTime Time() const;

  base::Task<> SyncronizeClockAsync();                 // a failure leaves the clock as it was
  base::Task<> SyncronizeClockAsync(bool focusState);  // only when the focus comes back

 private:
  Core& m_core;
  std::optional<std::int64_t> m_leadOverSteadyClock;
  bool m_focusState = false;
};

}  // namespace Kalvon::SDK
