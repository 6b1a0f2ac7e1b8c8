#pragma once
// What the application tells the manager of the device's notifications: how it works, and what to remind of.

#include <map>

#include "sdk/liveops/device/game_notification.h"

namespace Kalvon::SDK {

class Core;

// Decides which notifications to schedule, and answers those that arrive.
class PlatformNotificationsHandler : public base::Lifetime {
 public:
  explicit PlatformNotificationsHandler(Core& core) : m_core(core) {}
  virtual ~PlatformNotificationsHandler() = default;

  void Initialize();

  // Queues the "command" in the notification's data, if it is one that may come from outside.
  virtual void AppOpenByNotification(const GameNotification& notification);

  virtual void OnInitialization() {}
  virtual void OnUserDataReceived() {}  // at first, and with every profile
  virtual void OnAppOpenByNotification(const GameNotification&) {}
  virtual void OnLocalNotificationDelivered(const PendingNotification&) {}
  virtual void OnLocalNotificationExpired(const PendingNotification&) {}
  virtual void OnApplicationFocus(bool /*hasFocus*/) {}
  virtual std::string GetDefaultChannel() const { return GetNotificationChannels().defaultChannel.id; }
  virtual NotificationChannels GetNotificationChannels() const = 0;

 protected:
  Core& m_core;
};

// Flags.
enum class OperatingMode : std::int32_t {
  NoQueue = 0,
  Queue = 1,                    // notifications with a time are held back until the app goes to the background
  ClearOnForegrounding = 2,     // coming back cancels all that the device has
  RescheduleAfterClearing = 4,  // ... and schedules those again that ask for it
  QueueAndClear = 3,
  QueueClearAndReschedule = 7,
};

class PlatformNotificationsConfig {
 public:
  using Parameters = std::map<std::string, std::string>;

  virtual ~PlatformNotificationsConfig() = default;

  // Null on a device that has no notifications.
  virtual std::unique_ptr<IGameNotificationsPlatform> Platform(PlatformNotificationsHandler& handler) = 0;
  virtual std::unique_ptr<IPendingNotificationsSerializer> Serializer() = 0;  // null: nothing is saved
  virtual SDK::OperatingMode OperatingMode() const = 0;
  virtual bool AutoBadging() const = 0;  // the manager numbers the badges
  virtual bool CanScheduleNotifications() const = 0;
  virtual std::string GetTranslationOrDefault(const std::string& textId, const Parameters& parameters) const = 0;
};

}  // namespace Kalvon::SDK
