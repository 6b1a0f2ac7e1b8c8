#pragma once
// The requests and notices of the rooms, written once for client and server.

#include "platform/services/operations.h"

namespace services {

// A room as it stands when a player has joined it.
struct JoinedRoom {
  bool created = false;
  std::int32_t actor = -1;
  std::int32_t master = -1;
  std::int32_t maxPlayers = 0;
  Value properties = Value::Map();
  std::vector<RoomPlayer> players;
};

struct RoomStatistics {
  std::int32_t rooms = 0;
  std::int32_t playersInRooms = 0;
};

WIRE_RECORD(JoinedRoom, WIRE_FIELD(created), WIRE_FIELD(actor), WIRE_FIELD(master), WIRE_FIELD(maxPlayers),
            WIRE_FIELD(properties), WIRE_FIELD(players));
WIRE_RECORD(RoomStatistics, WIRE_FIELD(rooms), WIRE_FIELD(playersInRooms));

// Key by key; the properties share nothing with the changes afterwards.
inline void MergeProperties(Value& properties, const Value& changed) {
  for (const auto& [key, value] : changed.Entries()) properties.Set(key, value.Clone());
}

namespace op::room {

// clang-format off
inline constexpr Operation<Nothing(Text, Text, Text, Text, Text)> Connect{"Connect", {"applicationId", "applicationVersion", "userId", "nickname", "token"}};
inline constexpr Operation<JoinedRoom(Text, Int, List<Text>, Value)> JoinOrCreateRoom{"JoinOrCreateRoom", {"name", "maxPlayers", "expectedUserIds", "properties"}};
inline constexpr Operation<JoinedRoom(Text, Value)> RejoinRoom{"RejoinRoom", {"name", "properties"}};
inline constexpr Operation<Nothing()> LeaveRoom{"LeaveRoom"};
inline constexpr Operation<Nothing(Int, List<Int>)> RaiseEvent{"RaiseEvent", {"code", "targets"}};  // the content is attached
inline constexpr Operation<Nothing(Value)> SetProperties{"SetProperties", {"changed"}};
inline constexpr Operation<Nothing(Value)> SetLocalProperties{"SetLocalProperties", {"changed"}};
inline constexpr Operation<RoomStatistics()> Statistics{"Statistics"};

// Notices.
inline constexpr Operation<Nothing(RoomPlayer)> PlayerEntered{"PlayerEntered", {"player"}};
inline constexpr Operation<Nothing(Int, bool)> PlayerLeft{"PlayerLeft", {"actor", "inactive"}};
inline constexpr Operation<Nothing(Int, Value)> PlayerProperties{"PlayerProperties", {"actor", "changed"}};
inline constexpr Operation<Nothing(Value)> RoomProperties{"RoomProperties", {"changed"}};
inline constexpr Operation<Nothing(Int)> MasterSwitched{"MasterSwitched", {"actor"}};
inline constexpr Operation<Nothing(Int, Int)> Event{"Event", {"code", "sender"}};  // the content is attached
inline constexpr Operation<Nothing(DisconnectCause)> Closed{"Closed", {"cause"}};
// clang-format on

}  // namespace op::room
}  // namespace services
