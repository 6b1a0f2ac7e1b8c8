#pragma once
// Brings the badges that the backend holds into the tracker. A refresh only adds; a badge leaves by being cleared.

#include <functional>
#include <map>
#include <optional>

#include "sdk/liveops/notifications/notification.h"

namespace Kalvon::SDK {

class Core;

class BackendNotificationProvider : public base::Lifetime {
 public:
  using Builder = std::function<NotificationPtr(const base::Value& entry)>;

  explicit BackendNotificationProvider(Core& core);
  ~BackendNotificationProvider();

  // Whether the backend answered. Who asks while a refresh runs shares its result.
  base::Task<bool> UpdateBackendNotifications();
  std::int64_t RoundtripTime() const { return m_roundtripTime; }

  void RegisterBuilder(const std::string& notificationType, Builder builder);  // a second one is an exception
  NotificationPtr BuildNotification(const base::Value& entry) const;           // null, with the reason in the log
  base::Task<bool> DeleteBackendNotification(NotificationPtr notification);

 private:
  template <class... T>
  void RegisterClasses();
  base::Task<bool> Refresh();
  void Register(const base::Value& entries);

  Core& m_core;
  std::map<std::string, Builder, std::less<>> m_notificationBuilders;
  std::optional<base::Task<bool>> m_updateNotificationsTask;
  std::int64_t m_roundtripTime = -1;
};

}  // namespace Kalvon::SDK
