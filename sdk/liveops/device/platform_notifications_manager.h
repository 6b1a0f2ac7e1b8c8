#pragma once
// Schedules the device's reminders and keeps track of them.
//
//   to the background: what was held back goes to the device, and the list is saved
//   to the foreground: the list is loaded, or the device is cleared and what asks for it is scheduled again
//
// Until it is set up, and on a device without notifications, every operation does nothing.

#include "platform/base/value.h"
#include "sdk/liveops/device/notifications_handler.h"

namespace Kalvon::SDK {

// A notification of a kind that the game data defines.
struct NotificationOfKind {
  std::string type;
  std::optional<std::int64_t> deliveryTime = {};  // Unix milliseconds; none: now. The kind's delay is added.
  std::optional<std::int32_t> id = {};
  std::optional<std::int32_t> badgeNumber = {};
  base::Value additionalData = {};  // holds over the kind's actions
  PlatformNotificationsConfig::Parameters localizationParams = {};
  bool translateParams = false;  // the parameters are keys of texts themselves
};

struct NotificationContent {
  std::string title;
  std::string body;
  std::int64_t deliveryTime = 0;
  std::string data = {};
  std::optional<std::int32_t> id = {};
  std::optional<std::int32_t> badgeNumber = {};
  bool reschedule = false;
  std::string smallIcon = {};
  std::string largeIcon = {};
  std::int64_t repeatInterval = 0;  // milliseconds; 0: once
};

class PlatformNotificationsManager : public base::Lifetime {
 public:
  explicit PlatformNotificationsManager(Core& core) : m_core(core) {}
  ~PlatformNotificationsManager() { EndLifetime(); }

  void Register(std::unique_ptr<PlatformNotificationsHandler> handler,
                std::unique_ptr<PlatformNotificationsConfig> config);  // before Initialize; the first holds
  void Initialize();
  bool Initialized() const { return m_platform != nullptr; }
  void Terminate();
  void UpdateTick(double deltaTime);  // seconds
  void OnApplicationFocus(bool hasFocus);

  // Null when nothing was scheduled.
  PendingNotificationPtr ScheduleNotification(const NotificationOfKind& request);
  PendingNotificationPtr ScheduleNotification(const NotificationContent& content);
  PendingNotificationPtr ScheduleNotification(GameNotification notification);
  const std::vector<PendingNotificationPtr>& PendingNotifications() const { return m_pending; }

  void CancelNotification(std::int32_t notificationId);
  void CancelAllNotifications();
  void DismissNotification(std::int32_t notificationId);
  void DismissAllNotifications();

  std::optional<GameNotification> GetLastNotification();
  std::optional<GameNotification> CreateNotification(bool showsBadge);
  void UpdateNotification(GameNotification& notification, bool showsBadge);
  bool RearrangeAndUpdateNotifications();  // whether there is room for one more badge

  base::Event<const GameNotification&> AppOpenByNotification;
  base::Event<const PendingNotification&> LocalNotificationDelivered;  // while the app is in the foreground
  base::Event<const PendingNotification&> LocalNotificationExpired;    // its time came while it was held back

 private:
  bool Has(OperatingMode flag) const;
  bool MaySchedule() const;
  void OnForegrounding();
  void HandOverQueue();
  void Save();
  std::vector<GameNotification> LoadFutureNotifications();
  void CheckForLastNotification();
  void OnNotificationReceived(const GameNotification& notification);
  std::vector<GameNotification*> QueuedByTime();
  std::vector<PendingNotificationPtr>::iterator FindPending(std::optional<std::int32_t> id);
  std::int32_t NewId();

  Core& m_core;
  std::unique_ptr<PlatformNotificationsHandler> m_handler;
  std::unique_ptr<PlatformNotificationsConfig> m_config;
  std::unique_ptr<IGameNotificationsPlatform> m_platform;
  std::unique_ptr<IPendingNotificationsSerializer> m_serializer;
  OperatingMode m_mode = OperatingMode::NoQueue;
  bool m_autoBadging = true;
  bool m_inForeground = true;
  std::vector<PendingNotificationPtr> m_pending;
  std::optional<GameNotification> m_lastOpening;
};

}  // namespace Kalvon::SDK
