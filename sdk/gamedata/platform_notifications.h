#pragma once
// The reminders that the device may show while the game is closed.

#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {

struct PlatformNotificationDataObject {
  std::string id;
  std::string titleId;  // keys of texts
  std::string messageId;
  bool enabled = false;
  Value actions;                    // goes along with the notification
  std::int64_t delay = 0;           // milliseconds
  std::int64_t repeatInterval = 0;  // 0: once
  std::string channel;
  std::string smallIcon;
  std::string largeIcon;
  Value sourceData;

  explicit PlatformNotificationDataObject(const Value& row);
};

class PlatformNotificationsGameData {
 public:
  PlatformNotificationsGameData() = default;
  explicit PlatformNotificationsGameData(const Value& titleData);

  // Null for an unknown id, with an error in the log.
  const PlatformNotificationDataObject* GetNotification(std::string_view id) const;

 private:
  ListedValuesDictionary<std::string, PlatformNotificationDataObject> m_notifications;
};

}  // namespace Kalvon::SDK
