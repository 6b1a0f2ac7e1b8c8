/*
 * Translates between the SDK's notifications and those of the device service, and forwards
 * scheduling, cancelling and dismissing to it. The constructor registers the channels before a
 * notification can be sent through this object, then listens for received ones and raises them as
 * an event. The group of a notification is the device's channel id in both directions.
 */
#include "sdk/liveops/device/android_notifications_platform.h"

#include "platform/base/clock.h"
#include "platform/services/device.h"

namespace Kalvon::SDK {
namespace {

// Stands for a missing badge number in both directions: none goes out as -1, and -1 comes back as
// none.
constexpr std::int32_t NoBadgeNumber = -1;

// The importance and the visibility are passed on as the plain numbers of their enums, so
// renumbering those enums changes what the device receives.
services::DeviceChannel ToDevice(const GameNotificationChannel& channel) {
  return {.id = channel.id,
          .name = channel.name,
          .description = channel.description,
          .importance = static_cast<std::int32_t>(channel.style),
          .showBadge = channel.showsBadge,
          .lights = channel.showLights,
          .vibration = channel.vibrates,
          .bypassDnd = channel.highPriority,
          .pattern = {channel.vibrationPattern.begin(), channel.vibrationPattern.end()},
          .visibility = static_cast<std::int32_t>(channel.privacy)};
}

// A notification without a delivery time gets the current time, so it is due at once.
services::DeviceNotification ToDevice(const GameNotification& notification) {
  return {.title = notification.title,
          .text = notification.body,
          .fireTime = notification.deliveryTime.value_or(base::UtcNow()),
          .repeatMs = notification.repeatInterval,
          .number = notification.badgeNumber.value_or(NoBadgeNumber),
          .smallIcon = notification.smallIcon,
          .largeIcon = notification.largeIcon,
          .intentData = notification.data,
          .colour = notification.color,
          .autoCancel = notification.shouldAutoCancel};
}

// The reverse of ToDevice, with the id and the channel added from the received notification. The
// device's form carries no subtitle, so that stays empty.
GameNotification FromDevice(const services::ReceivedNotification& received) {
  const services::DeviceNotification& shown = received.notification;
  return {.id = received.id,
          .title = shown.title,
          .body = shown.text,
          .subtitle = {},
          .group = received.channel,
          .data = shown.intentData,
          .badgeNumber = shown.number == NoBadgeNumber ? std::nullopt : std::optional(shown.number),
          .deliveryTime = shown.fireTime,
          .repeatInterval = shown.repeatMs,
          .smallIcon = shown.smallIcon,
          .largeIcon = shown.largeIcon,
          .color = shown.colour,
          .shouldAutoCancel = shown.autoCancel};
}

}  // namespace

// Of the channels only the two default ids are kept, for UpdateNotification. The device is used
// again in the destructor, so it must outlive this object.
AndroidNotificationsPlatform::AndroidNotificationsPlatform(services::IDeviceNotifications& device,
                                                           const NotificationChannels& channels)
    : m_device(device),
      m_defaultChannelId(channels.defaultChannel.id),
      m_defaultNoBadgesChannelId(channels.defaultNoBadgesChannel.id) {
  m_device.RegisterChannel(ToDevice(channels.defaultChannel));
  m_device.RegisterChannel(ToDevice(channels.defaultNoBadgesChannel));
  for (const GameNotificationChannel& channel : channels.channels) m_device.RegisterChannel(ToDevice(channel));
  m_device.SetReceivedCallback(
      [this](const services::ReceivedNotification& received) { NotificationReceived.Raise(FromDevice(received)); });
}

// The callback captures this object and has to be removed, or the device would call into a
// destroyed one.
AndroidNotificationsPlatform::~AndroidNotificationsPlatform() { m_device.SetReceivedCallback(nullptr); }

std::optional<GameNotification> AndroidNotificationsPlatform::GetLastNotification() {
  const std::optional<services::ReceivedNotification> opening = m_device.GetOpeningNotification();
  return opening ? std::optional(FromDevice(*opening)) : std::nullopt;
}

GameNotification AndroidNotificationsPlatform::CreateNotification(bool showsBadge) {
  GameNotification notification;
  UpdateNotification(notification, showsBadge);
  return notification;
}

// Replaces whatever group the notification had, so a channel of one's own must be set after this
// call.
void AndroidNotificationsPlatform::UpdateNotification(GameNotification& notification, bool showsBadge) {
  notification.group = showsBadge ? m_defaultChannelId : m_defaultNoBadgesChannelId;
}

void AndroidNotificationsPlatform::ScheduleNotification(GameNotification& notification) {
  if (notification.id) {
    m_device.SendWithId(ToDevice(notification), notification.group, *notification.id);
  } else {
    // The id that the device assigns is written back to the caller's object. Scheduling that
    // object again then goes through SendWithId under the same id, and the caller has the id that
    // CancelNotification and DismissNotification need.
    notification.id = m_device.Send(ToDevice(notification), notification.group);
  }
  notification.scheduled = true;
}

// Concerns a notification that is still waiting for its time; one already on display is removed
// with DismissNotification.
void AndroidNotificationsPlatform::CancelNotification(std::int32_t notificationId) {
  m_device.CancelScheduled(notificationId);
}

void AndroidNotificationsPlatform::DismissNotification(std::int32_t notificationId) {
  m_device.CancelDisplayed(notificationId);
}

void AndroidNotificationsPlatform::CancelAllScheduledNotifications() { m_device.CancelAllScheduled(); }

void AndroidNotificationsPlatform::DismissAllDisplayedNotifications() { m_device.CancelAllDisplayed(); }

}  // namespace Kalvon::SDK
