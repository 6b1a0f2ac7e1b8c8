/*
 * Sends the clearing of a badge through the core's tracker, and reads the id and payload that
 * badges from the backend have in common.
 */
#include "sdk/liveops/notifications/notification.h"

#include "sdk/core/core.h"
#include "sdk/gamedata/rows.h"
#include "sdk/liveops/notifications/notification_tracker.h"

namespace Kalvon::SDK {

base::Task<> Notification::ClearAsync() {
  Core* core = Core::Instance();
  // Without a core or a tracker this finishes and does nothing.
  if (core && core->NotificationTracker()) co_await core->NotificationTracker()->ClearNotification(shared_from_this());
}

std::string Notification::ToLoggableString() const { return fmt::format("Type: {} ID: {}", m_type, m_id); }

BackendNotification::BackendNotification(const Value& entry) {
  Read(entry, "_id", m_backendUID, EOnNotFound::LogError);
  m_payload = ReadMap(entry, "payload", EOnNotFound::Warning);
  // Subclasses can look up keys without first checking that a payload came.
  if (!m_payload.IsMap()) m_payload = Value::Map();
}

}  // namespace Kalvon::SDK
