#pragma once
// What each player says about himself in the room of an online match, for the other's screens.

#include <map>
#include <memory>
#include <optional>
#include <string>

#include "platform/base/value.h"

namespace Kalvon::SDK {

class Core;

class IRoomUserData {
 public:
  virtual ~IRoomUserData() = default;

  virtual base::Value Serialize() const = 0;
  virtual void Deserialize(const base::Value& data) = 0;  // comes from the other device: may throw
  virtual void FillWithCurrentUserData(Core& core) = 0;
};

struct RoomUserBaseData : IRoomUserData {
  std::int32_t stadium = 0;  // its index
  std::int32_t maxSkillRating = 0;
  std::int32_t skillRating = 0;
  bool isBot = false;
  std::string alias;
  std::string avatar;
  std::int32_t experienceLevel = 0;
  std::int32_t experience = 0;
  std::optional<std::string> clanName;
  std::vector<std::pair<std::string, std::int32_t>> deck;  // card name and level

  base::Value Serialize() const override;
  void Deserialize(const base::Value& data) override;
  void FillWithCurrentUserData(Core& core) override;
};

// The SDK's part and the game's, which Core's RoomUserCustomDataBuilder makes.
struct RoomUserData {
  static constexpr std::string_view PlayerCustomDataPrefix = "pcd_";

  RoomUserBaseData baseData;
  std::unique_ptr<IRoomUserData> customData;  // null when the game has none

  static RoomUserData OfCurrentUser(Core& core);
  static RoomUserData Deserialize(Core& core, const base::Value& data);  // throws for a damaged record
  base::Value Serialize() const;

  // The room property that holds a player's record, and whose record a property holds.
  static std::string GetSyncedDataKeyForUser(std::string_view userId);
  static std::optional<std::string_view> UserIdOfKey(std::string_view key);
};

// The records of all players of a room. Without a room it is empty.
class RoomPlayerGroupData {
 public:
  using Players = std::map<std::string, RoomUserData, std::less<>>;

  RoomPlayerGroupData() = default;
  RoomPlayerGroupData(Core& core, const base::Value& roomProperties);  // one damaged record is an exception

  bool HasData() const { return !m_players.empty(); }
  const RoomUserData* GetUserData(std::string_view userId) const;
  const Players& GetAllPlayersData() const { return m_players; }

 private:
  Players m_players;
};

}  // namespace Kalvon::SDK
