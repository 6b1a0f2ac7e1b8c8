#pragma once
// The file of scheduled notifications. Little-endian; a text is its length in groups of 7 bits and its UTF-8 bytes.
//
//   file:   version 0 (1 byte), count (4), the records
//   record: has id (1), [id (4)], title, body, subtitle, group, has badge (1), [badge (4)],
//           delivery time (8: local time, in steps of 100 ns since the year 1)

#include <filesystem>

#include "sdk/liveops/device/game_notification.h"

namespace Kalvon::SDK {

class DefaultSerializer : public IPendingNotificationsSerializer {
 public:
  explicit DefaultSerializer(std::filesystem::path filename) : m_filename(std::move(filename)) {}

  void Serialize(const std::vector<GameNotification>& notifications) override;  // those with a delivery time
  std::vector<GameNotification> Deserialize(IGameNotificationsPlatform& platform) override;

 private:
  std::filesystem::path m_filename;
};

}  // namespace Kalvon::SDK
