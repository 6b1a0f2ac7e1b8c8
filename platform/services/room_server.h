/*
 * Declares the server's state: links map to peers, a peer points to the room it is in, and a room
 * holds its seats, which are found by user id. Serve and LinkClosed change this state, while
 * LinksOf and UsersInRooms read it. Notices leave through Host, whereas the answer to a request is
 * what Serve returns.
 */
#pragma once
// The rooms of the hub. It takes one request at a time and relays at once,
// which gives every room one order of its events and writes.

#include <map>
#include <set>

#include "platform/services/room_operations.h"
#include "platform/services/wire.h"

namespace services {

class RoomServer {
 public:
  class Host {
   public:
    virtual void Send(LinkId link, const Frame& notice) = 0;
    virtual void Close(LinkId link) = 0;
    virtual std::optional<std::string> OwnerOfToken(const std::string& token) = 0;

   protected:
    // Not virtual but protected: nobody can delete a host through this interface. The server keeps
    // a plain reference, so the host has to outlive it.
    ~Host() = default;
  };

  explicit RoomServer(Host& host) : m_host(host) {}

  Outcome<Value> Serve(LinkId link, const Frame& request);
  void LinkClosed(LinkId link);
  std::vector<LinkId> LinksOf(const std::string& userId) const;
  std::vector<std::string> UsersInRooms() const;

 private:
  using RoomKey = std::pair<std::string, std::string>;  // application version and name

  struct Seat {
    RoomPlayer player;
    // 0 while the player is inactive.
    LinkId link = 0;  // of an active player
  };

  struct Room {
    RoomKey key = {};
    std::int32_t maxPlayers = 0;
    std::set<std::string> expected = {};
    std::vector<Seat> seats = {};  // by actor number
    // Goes up with each new seat and does not come down when one is given up.
    std::int32_t lastActor = 0;
    std::int32_t master = 0;  // as the players have been told
    Value properties = Value::Map();

    Seat* SeatOf(const std::string& userId);
    bool HasPlaceFor(const std::string& userId) const;
    bool CanTake(const Value& moreProperties) const;
  };

  struct Peer {
    LinkId link = 0;
    std::string version;
    std::string userId;
    std::string nickname;
    // Null outside a room. Points into m_rooms, whose entries keep their address while others come
    // and go; Leave clears it before the room can be erased.
    Room* room = nullptr;
  };

  Outcome<Value> ServeOutside(Peer& peer, const Frame& request);
  Outcome<Value> ServeInside(Peer& peer, const Frame& request);
  Outcome<Nothing> Connect(Peer peer, const std::string& token);
  Outcome<JoinedRoom> JoinOrCreate(Peer& peer, Room wanted, const Value& properties);
  Outcome<JoinedRoom> Rejoin(Peer& peer, const RoomKey& key, const Value& properties);
  JoinedRoom Enter(Peer& peer, Room& room, const Value& properties);
  void Replace(Room& room, Seat& seat);
  void Leave(Peer& peer, bool keepSeat);
  Outcome<Nothing> Relay(const Peer& peer, std::int32_t code, const std::vector<std::int32_t>& targets,
                         const std::string& content);
  // The newcomer's link is left out of the notice, since he learns the master from his answer.
  void ChooseMaster(Room& room, LinkId newcomer);
  RoomStatistics Statistics() const;

  template <class... A>
  void TellRoom(const Room& room, LinkId except, const Operation<Nothing(A...)>& notice, const A&... arguments);

  Host& m_host;
  std::map<LinkId, Peer> m_peers;
  std::map<RoomKey, Room> m_rooms;
};

}  // namespace services
