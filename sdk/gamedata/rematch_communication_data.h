#pragma once
// What one player sends the other to ask for another match.

#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {

struct RematchCommunicationData {
  std::string userId;  // the sender
  std::string roomId;  // where the rematch is to take place, a new random id

  RematchCommunicationData(std::string user, std::string room) : userId(std::move(user)), roomId(std::move(room)) {}
  explicit RematchCommunicationData(const Value& data) {
    Read(data, "UserId", userId);
    Read(data, "RoomId", roomId);
  }
  Value ToJson() const { return Value::Map({{"UserId", userId}, {"RoomId", roomId}}); }
};

}  // namespace Kalvon::SDK
