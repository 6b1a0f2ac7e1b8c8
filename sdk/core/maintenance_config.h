#pragma once
// A planned window in which the backend is closed, by the device's clock.

#include "platform/base/date_time.h"
#include "platform/base/event.h"
#include "platform/base/value.h"

namespace Kalvon::SDK {

class MaintenanceConfig {
 public:
  explicit MaintenanceConfig(const base::Value& data);

  base::DateTime startTime, endTime;  // the earliest date when they are missing or cannot be read
  std::string supportUrl;

  bool ValidateDateMaintenance() const;                         // there is a window
  bool ValidateDateMaintenanceEnd(base::DateTime now) const;    // it is open
  bool ValidateDateMaintenanceStart(base::DateTime now) const;  // it lies ahead

  bool InMaintenanceMode() const { return RemainingTimeToEnd() > 0; }
  bool IsCloseToBegin(std::int64_t totalMilliseconds) const;
  std::int64_t RemainingTimeToEnd() const;    // milliseconds; 0 unless it is open
  std::int64_t RemainingTimeToStart() const;  // 0 unless it lies ahead
  std::string RemainingTimeToEndAsString() const;
  std::string RemainingTimeToStartAsString() const;

  // Raises each of the events once, when it finds the window opened or closed.
  void CheckInMaintenance();
  base::Event<const MaintenanceConfig&> MaintenanceModeStartEvent;
  base::Event<const MaintenanceConfig&> MaintenanceModeEndEvent;

  bool Equals(const MaintenanceConfig& other) const;
  void MoveTo(const MaintenanceConfig& other);  // takes its window and address, and keeps the subscribers
  std::string ToString() const;

 private:
  bool m_inMaintenanceMode = false;
};

}  // namespace Kalvon::SDK
