#pragma once
// Reminders that the device shows while the game is closed, and the device's service for them as the SDK sees it.

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/event.h"

namespace Kalvon::SDK {

struct GameNotification {
  std::optional<std::int32_t> id;
  std::string title;
  std::string body;
  std::string subtitle;
  std::string group;  // the channel
  std::string data;   // comes back when the notification opens the app
  std::optional<std::int32_t> badgeNumber;
  std::optional<std::int64_t> deliveryTime;    // Unix milliseconds on the device's clock; none: at once
  std::optional<std::int64_t> repeatInterval;  // milliseconds
  std::string smallIcon;
  std::string largeIcon;
  std::optional<std::uint32_t> color;
  bool shouldAutoCancel = true;
  bool scheduled = false;  // the device has it
};

using IGameNotification = GameNotification;

// One that the manager has scheduled or holds back.
struct PendingNotification {
  GameNotification notification;
  bool reschedule = false;   // after the app has cleared the device's notifications
  double remainingTime = 0;  // seconds, counted down by the tick; -1 when it has no time to come

  explicit PendingNotification(GameNotification pending);
};

using PendingNotificationPtr = std::shared_ptr<PendingNotification>;

class IGameNotificationsPlatform {
 public:
  virtual ~IGameNotificationsPlatform() = default;

  virtual std::optional<GameNotification> GetLastNotification() = 0;  // the one that has opened the app
  base::Event<const GameNotification&> NotificationReceived;          // while the app runs

  virtual GameNotification CreateNotification(bool showsBadge) = 0;
  virtual void UpdateNotification(GameNotification& notification, bool showsBadge) = 0;
  virtual void ScheduleNotification(GameNotification& notification) = 0;  // sets `scheduled`, and an id if it has none
  virtual void CancelNotification(std::int32_t notificationId) = 0;       // a scheduled one
  virtual void DismissNotification(std::int32_t notificationId) = 0;      // a displayed one
  virtual void CancelAllScheduledNotifications() = 0;
  virtual void DismissAllDisplayedNotifications() = 0;
  virtual void OnForeground() {}
  virtual void OnBackground() {}
};

// Keeps the scheduled notifications between runs. Failures are exceptions.
class IPendingNotificationsSerializer {
 public:
  virtual ~IPendingNotificationsSerializer() = default;
  virtual void Serialize(const std::vector<GameNotification>& notifications) = 0;
  virtual std::vector<GameNotification> Deserialize(IGameNotificationsPlatform& platform) = 0;
};

struct GameNotificationChannel {
  enum class NotificationStyle { None = 0, NoSound = 2, Default = 3, Popup = 4 };
  enum class PrivacyMode { Secret = -1, Private = 0, Public = 1 };  // on the lock screen

  std::string id;
  std::string name;
  std::string description;
  bool showsBadge = true;
  bool showLights = false;
  bool vibrates = true;
  bool highPriority = false;
  NotificationStyle style = NotificationStyle::Popup;
  PrivacyMode privacy = PrivacyMode::Public;
  std::vector<std::int32_t> vibrationPattern = {};
};

struct NotificationChannels {
  GameNotificationChannel defaultChannel;
  GameNotificationChannel defaultNoBadgesChannel;
  std::vector<GameNotificationChannel> channels = {};
};

}  // namespace Kalvon::SDK
