/*
 * Loads the reminder table and answers lookups by id. The game data reads the "notifications" list
 * once, makes one record from each row and files it under its id; lookups then only search that
 * dictionary.
 */
#include "sdk/gamedata/platform_notifications.h"

namespace Kalvon::SDK {

// A row without an id or a messageID fails. The other keys may be absent and leave the default, so
// a row that doesn't say "enabled" stays off.
PlatformNotificationDataObject::PlatformNotificationDataObject(const Value& row) : sourceData(row) {
  Read(row, "id", id);
  Read(row, "titleID", titleId, EOnNotFound::Nothing);
  Read(row, "messageID", messageId);
  Read(row, "enabled", enabled, EOnNotFound::Nothing);
  actions = ReadMap(row, "actions", EOnNotFound::Nothing);
  Read(row, "delay", delay, EOnNotFound::Nothing);
  Read(row, "repeatInterval", repeatInterval, EOnNotFound::Nothing);
  Read(row, "channel", channel, EOnNotFound::Nothing);
  Read(row, "smallIcon", smallIcon, EOnNotFound::Nothing);
  Read(row, "largeIcon", largeIcon, EOnNotFound::Nothing);
}

PlatformNotificationsGameData::PlatformNotificationsGameData(const Value& titleData)
    : m_notifications(ReadRowsByKey(ReadList(titleData, "notifications", EOnNotFound::LogError), "notifications",
                                    &PlatformNotificationDataObject::id)) {}

// The pointer leads into the dictionary, so it must not outlive this object.
const PlatformNotificationDataObject* PlatformNotificationsGameData::GetNotification(std::string_view id) const {
  const PlatformNotificationDataObject* found = m_notifications.Find(id);
  if (!found) Logger::LogError("[Notifications]Couldn't get platform notification with ID: {}", id);
  return found;
}

}  // namespace Kalvon::SDK
