#pragma once
// Rooms: the players of one match meet in one, share properties and send each other events, which reach all of them in
// one order. The client calls its listeners inside Service() only.

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "platform/base/value.h"

namespace services {

using base::Value;

struct RoomPlayer {
  std::int32_t actor = -1;  // from 1; a player who returns has his old one
  std::string userId;
  std::string nickname;
  bool inactive = false;  // his link is lost, his place is kept
  Value properties = Value::Map();
};

enum class DisconnectCause { ClientLogic, ConnectionLost, AuthenticationFailed, Replaced };

// The codes of OnJoinRoomFailed.
namespace JoinFailure {
inline constexpr std::int16_t RoomDoesNotExist = 32758;  // also every rejoin that cannot succeed any more
inline constexpr std::int16_t RoomFull = 101;
}  // namespace JoinFailure

// Valid until the room is left or the client is disconnected.
class IRoom {
 public:
  virtual ~IRoom() = default;

  virtual const std::string& Name() const = 0;
  virtual std::int32_t MaxPlayers() const = 0;
  virtual std::int32_t PlayerCount() const = 0;                // the active ones
  virtual const std::vector<RoomPlayer>& Players() const = 0;  // active and inactive, by actor number
  virtual std::int32_t MasterActor() const = 0;                // the active player with the lowest number
  virtual const Value& Properties() const = 0;
  virtual bool SetProperties(Value changed) = 0;  // nobody sees a write, the writer included, before it is relayed
};

// A listener may add, remove and destroy itself, and destroy the client, during a call.
class IRoomListener {
 public:
  virtual ~IRoomListener() = default;

  virtual void OnConnectedToMaster() {}
  virtual void OnDisconnected(DisconnectCause /*cause*/) {}  // in a room: without OnLeftRoom
  virtual void OnCreatedRoom() {}                            // before OnJoinedRoom
  virtual void OnJoinedRoom() {}
  virtual void OnJoinRoomFailed(std::int16_t /*code*/, const std::string& /*message*/) {}
  virtual void OnLeftRoom() {}  // OnConnectedToMaster follows
  virtual void OnPlayerEnteredRoom(const RoomPlayer& /*player*/) {}
  virtual void OnPlayerLeftRoom(const RoomPlayer& /*player*/) {}
  virtual void OnPlayerPropertiesUpdate(const RoomPlayer& /*player*/, const Value& /*changed*/) {}
  virtual void OnRoomPropertiesUpdate(const Value& /*changed*/) {}
  virtual void OnMasterClientSwitched(const RoomPlayer& /*master*/) {}
  virtual void OnEvent(std::uint8_t /*code*/, std::span<const std::uint8_t> /*content*/, std::int32_t /*senderActor*/) {
  }
};

struct RoomIdentity {
  std::string applicationId;
  std::string applicationVersion;  // players of different versions never meet
  std::string userId;
  std::string nickname;
  std::string token;  // of IPlayers::GetRealtimeToken
};

// A request that cannot be sent returns false and has no call-back. An accepted one is answered by exactly one of its
// call-backs, at the latest by OnDisconnected.
class IRoomClient {
 public:
  virtual ~IRoomClient() = default;

  virtual void AddListener(IRoomListener* listener) = 0;
  virtual void RemoveListener(IRoomListener* listener) = 0;

  virtual void SetIdentity(RoomIdentity identity) = 0;     // used by the next connection
  virtual bool ConnectToRegion(std::string region) = 0;    // needs a token; any text is accepted
  virtual bool ConnectToAddress(std::string address) = 0;  // there is no other server: false
  virtual void Disconnect() = 0;
  virtual bool ReconnectAndRejoin() = 0;

  // Each expected user has a reserved place. The numbers of the first who joins hold.
  virtual bool JoinOrCreateRoom(std::string name, std::int32_t maxPlayers,
                                std::vector<std::string> expectedUserIds) = 0;
  virtual bool RejoinRoom(std::string name) = 0;
  virtual bool LeaveRoom() = 0;  // for good

  // To these actors, the sender included when he is one; without targets to all others.
  virtual bool RaiseEvent(std::uint8_t code, std::span<const std::uint8_t> content,
                          std::vector<std::int32_t> targets) = 0;
  virtual void SetLocalProperties(Value changed) = 0;  // outside a room: kept, and published on joining

  virtual void Service() = 0;  // sends, takes in and calls the listeners
  virtual void Flush() = 0;    // sends and takes in, and calls nobody: safe inside an update of the simulation

  virtual IRoom* Room() = 0;                          // null outside a room
  virtual const RoomPlayer& LocalPlayer() const = 0;  // actor -1 outside a room
  virtual bool Connected() const = 0;
  virtual bool ConnectedAndReady() const = 0;  // also inside a room
  virtual bool InRoom() const = 0;
  virtual std::int32_t RoundTripTimeMs() const = 0;
  virtual std::int32_t RoomCount() const = 0;
  virtual std::int32_t PlayersInRooms() const = 0;
  virtual std::string StateName() const = 0;
};

}  // namespace services
