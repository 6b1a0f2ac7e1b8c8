/*
 * Reads a maintenance window from backend data and answers where the current time lies in relation
 * to it. The remaining times are 0 outside their own phase, and the yes-or-no questions are built
 * on them. Nothing here runs by itself: the start and end events come only from calls to
 * CheckInMaintenance.
 */
#include "sdk/core/maintenance_config.h"

#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {
namespace {

base::DateTime MaintenanceTime(const Value& data, std::string_view key) {
  std::string text;
  Read(data, key, text, EOnNotFound::Nothing);
  return base::ToUtcDateTime(text);
}

std::string DateAndTimeText(base::DateTime date) { return base::LongDateText(date) + " " + base::LongTimeText(date); }

}  // namespace

MaintenanceConfig::MaintenanceConfig(const Value& data)
    : startTime(MaintenanceTime(data, "maintenancestarttime")), endTime(MaintenanceTime(data, "maintenanceendtime")) {
  Read(data, "maintenancesupporturl", supportUrl, EOnNotFound::Warning);
}

// A missing start must be tested by itself, or a valid end would make a window open since the
// earliest date. A missing end already fails the comparison.
bool MaintenanceConfig::ValidateDateMaintenance() const { return startTime != base::DateTime() && startTime < endTime; }

bool MaintenanceConfig::ValidateDateMaintenanceEnd(base::DateTime now) const {
  return ValidateDateMaintenance() && startTime < now && now < endTime;
}

bool MaintenanceConfig::ValidateDateMaintenanceStart(base::DateTime now) const {
  return ValidateDateMaintenance() && now < startTime;
}

// The test for more than 0 excludes a window that is absent or has begun. With a limit of 300000,
// a start in 4 minutes (240000) is close and one in 6 minutes (360000) is not.
bool MaintenanceConfig::IsCloseToBegin(std::int64_t totalMilliseconds) const {
  std::int64_t remaining = RemainingTimeToStart();
  return remaining > 0 && remaining <= totalMilliseconds;
}

std::int64_t MaintenanceConfig::RemainingTimeToEnd() const {
  // The clock is read once, so that the check and the subtraction use the same instant and the
  // result cannot be negative.
  base::DateTime now = base::DateTime::Now();
  return ValidateDateMaintenanceEnd(now) ? endTime - now : 0;
}

std::int64_t MaintenanceConfig::RemainingTimeToStart() const {
  base::DateTime now = base::DateTime::Now();
  return ValidateDateMaintenanceStart(now) ? startTime - now : 0;
}

std::string MaintenanceConfig::RemainingTimeToEndAsString() const { return base::ToTimeText(RemainingTimeToEnd()); }
std::string MaintenanceConfig::RemainingTimeToStartAsString() const { return base::ToTimeText(RemainingTimeToStart()); }

void MaintenanceConfig::CheckInMaintenance() {
  bool open = InMaintenanceMode();
  // The new state is stored before the events, so a subscriber that throws is logged and not
  // called again for the same change. The flag starts as false, so a first check outside the
  // window raises nothing.
  if (std::exchange(m_inMaintenanceMode, open) == open) return;
  try {
    if (open) Logger::Log("In Maintenance Mode");
    (open ? MaintenanceModeStartEvent : MaintenanceModeEndEvent).Raise(*this);
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "MaintenanceModeEvent!");
  }
}

bool MaintenanceConfig::Equals(const MaintenanceConfig& other) const {
  return startTime == other.startTime && endTime == other.endTime && supportUrl == other.supportUrl;
}

// m_inMaintenanceMode is left alone and no event is raised. If an open window is replaced by a
// later one, the next CheckInMaintenance raises the end event.
void MaintenanceConfig::MoveTo(const MaintenanceConfig& other) {
  startTime = other.startTime;
  endTime = other.endTime;
  supportUrl = other.supportUrl;
}

std::string MaintenanceConfig::ToString() const {
  return fmt::format(
      "StartTime: {}\nEndTime: {}\nNowUtc: {}\nSupportURL: {}\n"
      "RemainingTimeToStartAsString: {}\nRemainingTimeToStart: {}\n"
      "RemainingTimeToEndAsString: {}\nRemainingTimeToEnd: {}\nInMaintenanceMode: {}",
      DateAndTimeText(startTime), DateAndTimeText(endTime), DateAndTimeText(base::DateTime::Now()), supportUrl,
      RemainingTimeToStartAsString(), RemainingTimeToStart(), RemainingTimeToEndAsString(), RemainingTimeToEnd(),
      base::TextOf(InMaintenanceMode()));
}

}  // namespace Kalvon::SDK
