#pragma once
// Notifications on a device that sorts them into channels. Whether one shows a badge is a matter of its channel.

#include "sdk/liveops/device/game_notification.h"

namespace services {
class IDeviceNotifications;
}

namespace Kalvon::SDK {

class AndroidNotificationsPlatform : public IGameNotificationsPlatform {
 public:
  AndroidNotificationsPlatform(services::IDeviceNotifications& device, const NotificationChannels& channels);
  ~AndroidNotificationsPlatform() override;

  std::optional<GameNotification> GetLastNotification() override;
  GameNotification CreateNotification(bool showsBadge) override;
  void UpdateNotification(GameNotification& notification, bool showsBadge) override;
  void ScheduleNotification(GameNotification& notification) override;
  void CancelNotification(std::int32_t notificationId) override;
  void DismissNotification(std::int32_t notificationId) override;
  void CancelAllScheduledNotifications() override;
  void DismissAllDisplayedNotifications() override;

 private:
  services::IDeviceNotifications& m_device;
  std::string m_defaultChannelId;
  std::string m_defaultNoBadgesChannelId;
};

}  // namespace Kalvon::SDK
