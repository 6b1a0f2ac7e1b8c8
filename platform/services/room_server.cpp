/*
 * Keeps the rooms and seats of connected users and relays what they write and raise. Serve looks
 * up the peer of the link: without one, Connect is the only request accepted, and afterwards
 * requests go to ServeOutside or ServeInside depending on whether peer.room is set. Enter and
 * Leave tie a peer to a seat and undo it, telling the other players and choosing the master on the
 * way. A seat outlives a dropped link so that its user can take it again, but the room ends with
 * its last active player.
 */
#include "platform/services/room_server.h"

#include <algorithm>

namespace services {
namespace {

constexpr LinkId kNoLink = 0;
constexpr std::size_t kMostRoomBytes = 256 << 10;  // of all that its players have written; a match needs a few thousand

ServiceError NoSuchRoom() { return MakeError(JoinFailure::RoomDoesNotExist, "The room does not exist"); }
ServiceError TooLarge() { return MakeError(ErrorCode::InvalidArguments, "A room cannot hold so much"); }

// Measures a value by encoding it as a notice. One that cannot be encoded counts as a whole frame
// of the greatest size.
std::size_t BytesOf(const Value& value) {
  std::optional<std::string> frame = EncodeFrame(NoticeFrame(Service::Rooms, "", value));
  return frame ? frame->size() : kMostFrameBytes;
}

}  // namespace

RoomServer::Seat* RoomServer::Room::SeatOf(const std::string& userId) {
  auto found = std::ranges::find_if(seats, [&](const Seat& seat) { return seat.player.userId == userId; });
  return found != seats.end() ? &*found : nullptr;
}

// For a user without a seat. Inactive players keep their places, and expected ones have theirs before they come.
bool RoomServer::Room::HasPlaceFor(const std::string& userId) const {
  // A set, so an expected user who already sits counts once. With two places, A and B expected and
  // A seated, C finds both taken and is refused; for B the expected list is left out, one place is
  // taken and he fits.
  std::set<std::string> taken = expected.contains(userId) ? std::set<std::string>() : expected;
  for (const Seat& seat : seats) taken.insert(seat.player.userId);
  return std::ssize(taken) < maxPlayers;
}

bool RoomServer::Room::CanTake(const Value& moreProperties) const {
  // New properties count in full even where they replace old ones. With 200 KiB stored, rewriting
  // 60 KiB of it makes 260 and is refused.
  std::size_t bytes = BytesOf(properties) + BytesOf(moreProperties);
  for (const Seat& seat : seats) bytes += BytesOf(ToValue(seat.player));
  return bytes <= kMostRoomBytes;
}

template <class... A>
void RoomServer::TellRoom(const Room& room, LinkId except, const Operation<Nothing(A...)>& notice,
                          const A&... arguments) {
  // Packed once for all receivers. Passing kNoLink as the exception leaves nobody out, since seats
  // without a link are skipped anyway.
  Frame frame = NoticeFrame(Service::Rooms, notice.name, notice.Pack(arguments...));
  for (const Seat& seat : room.seats) {
    if (seat.link != kNoLink && seat.link != except) m_host.Send(seat.link, frame);
  }
}

Outcome<Value> RoomServer::Serve(LinkId link, const Frame& request) {
  if (BytesOf(request.head) > kMostRoomBytes) return TooLarge();  // an event's content is attached, and not kept
  auto found = m_peers.find(link);
  // A link becomes a peer through Connect. A second Connect on the same link ends in ServeOutside
  // or ServeInside, which do not know it and answer WrongState.
  if (found == m_peers.end()) {
    if (request.Operation() != op::room::Connect.name) return MakeError(ErrorCode::NotAuthenticated, "Not connected");
    return op::room::Connect.Serve(request.Arguments(),
                                   [&](std::string /*applicationId*/, std::string version, std::string userId,
                                       std::string nickname, std::string token) {
                                     return Connect({link, version, userId, nickname}, token);
                                   });
  }
  if (request.Operation() == op::room::Statistics.name) return ToValue(Statistics());
  Peer& peer = found->second;
  return peer.room ? ServeInside(peer, request) : ServeOutside(peer, request);
}

Outcome<Value> RoomServer::ServeOutside(Peer& peer, const Frame& request) {
  if (request.Operation() == op::room::JoinOrCreateRoom.name) {
    return op::room::JoinOrCreateRoom.Serve(
        request.Arguments(),
        [&](std::string name, std::int32_t maxPlayers, std::vector<std::string> expected, Value properties) {
          return JoinOrCreate(peer, {{peer.version, name}, maxPlayers, {expected.begin(), expected.end()}}, properties);
        });
  }
  if (request.Operation() == op::room::RejoinRoom.name) {
    return op::room::RejoinRoom.Serve(request.Arguments(), [&](std::string name, Value properties) {
      return Rejoin(peer, {peer.version, name}, properties);
    });
  }
  return MakeError(ErrorCode::WrongState, "No such request outside a room");
}

Outcome<Value> RoomServer::ServeInside(Peer& peer, const Frame& request) {
  // While peer.room is set the user has a seat there, so the results of SeatOf are used without a
  // test in ServeInside, Leave and Relay.
  Room& room = *peer.room;
  if (request.Operation() == op::room::RaiseEvent.name) {
    return op::room::RaiseEvent.Serve(request.Arguments(), [&](std::int32_t code, std::vector<std::int32_t> targets) {
      return Relay(peer, code, targets, request.attachment);
    });
  }
  if (request.Operation() == op::room::SetProperties.name) {
    return op::room::SetProperties.Serve(request.Arguments(), [&](Value changed) -> Outcome<Nothing> {
      if (!room.CanTake(changed)) return TooLarge();
      MergeProperties(room.properties, changed);
      // The writer is told as well: his client changes its mirror on this notice and not on the
      // answer.
      TellRoom(room, kNoLink, op::room::RoomProperties, changed);
      return Nothing{};
    });
  }
  if (request.Operation() == op::room::SetLocalProperties.name) {
    return op::room::SetLocalProperties.Serve(request.Arguments(), [&](Value changed) -> Outcome<Nothing> {
      if (!room.CanTake(changed)) return TooLarge();
      RoomPlayer& player = room.SeatOf(peer.userId)->player;
      MergeProperties(player.properties, changed);
      TellRoom(room, kNoLink, op::room::PlayerProperties, player.actor, changed);
      return Nothing{};
    });
  }
  if (request.Operation() == op::room::LeaveRoom.name) {
    Leave(peer, /*keepSeat=*/false);
    return ToValue(Nothing{});
  }
  return MakeError(ErrorCode::WrongState, "No such request inside a room");
}

Outcome<Nothing> RoomServer::Connect(Peer peer, const std::string& token) {
  // An unknown token gives no owner, which also differs from the user id.
  if (m_host.OwnerOfToken(token) != peer.userId) {
    return MakeError(ErrorCode::InvalidCredentials, "The token was not issued for this user");
  }
  m_peers.emplace(peer.link, peer);
  return Nothing{};
}

Outcome<JoinedRoom> RoomServer::JoinOrCreate(Peer& peer, Room wanted, const Value& properties) {
  auto found = m_rooms.find(wanted.key);
  bool create = found == m_rooms.end();
  // The checks run on the wanted room before it is stored, so a refused creation leaves no empty
  // room behind. For an existing room the wanted maxPlayers and expected users are ignored.
  Room& room = create ? wanted : found->second;
  // A user who still has a seat needs no free place.
  if ((!room.SeatOf(peer.userId) && !room.HasPlaceFor(peer.userId)) || !room.CanTake(properties)) {
    return MakeError(JoinFailure::RoomFull, "The room is full");
  }

  JoinedRoom joined = Enter(peer, create ? m_rooms[wanted.key] = wanted : room, properties);
  joined.created = create;
  return joined;
}

Outcome<JoinedRoom> RoomServer::Rejoin(Peer& peer, const RoomKey& key, const Value& properties) {
  auto found = m_rooms.find(key);
  // Unlike JoinOrCreate this creates neither a room nor a seat; a user who has lost his seat gets
  // the same answer as for a missing room.
  if (found == m_rooms.end() || !found->second.SeatOf(peer.userId)) return NoSuchRoom();
  if (!found->second.CanTake(properties)) return TooLarge();
  return Enter(peer, found->second, properties);
}

JoinedRoom RoomServer::Enter(Peer& peer, Room& room, const Value& properties) {
  Seat* seat = room.SeatOf(peer.userId);
  if (!seat) {
    seat = &room.seats.emplace_back();
    // Numbers are not reused within a room, so appending keeps the seats in actor order.
    seat->player.actor = ++room.lastActor;
    seat->player.userId = peer.userId;
  }
  // The same user is still there over another link, which has to give way first.
  if (seat->link != kNoLink) Replace(room, *seat);
  seat->link = peer.link;
  seat->player.nickname = peer.nickname;
  seat->player.inactive = false;
  MergeProperties(seat->player.properties, properties);
  peer.room = &room;
  // The newcomer is left out because his answer carries the whole room. The others learn of him
  // before ChooseMaster may name him, as a client does not announce a master it does not know.
  TellRoom(room, peer.link, op::room::PlayerEntered, seat->player);
  ChooseMaster(room, peer.link);

  // Built after ChooseMaster, so that it names the current master.
  JoinedRoom joined{false, seat->player.actor, room.master, room.maxPlayers, room.properties, {}};
  for (const Seat& each : room.seats) joined.players.push_back(each.player);
  return joined;
}

// The others see him go and come back, and so bring his new program up to date.
void RoomServer::Replace(Room& room, Seat& seat) {
  LinkId old = std::exchange(seat.link, kNoLink);
  // With the peer gone, the later LinkClosed for the old link finds nothing and cannot make the
  // newcomer's seat inactive.
  m_peers.erase(old);
  // Goes ahead of Close so that the client can report why it was cut off.
  m_host.Send(old,
              NoticeFrame(Service::Rooms, op::room::Closed.name, op::room::Closed.Pack(DisconnectCause::Replaced)));
  m_host.Close(old);
  TellRoom(room, kNoLink, op::room::PlayerLeft, seat.player.actor, true);
}

void RoomServer::Leave(Peer& peer, bool keepSeat) {
  Room& room = *std::exchange(peer.room, nullptr);
  Seat& seat = *room.SeatOf(peer.userId);
  // Cleared before TellRoom, so the one who leaves gets no notice of it.
  seat.link = kNoLink;
  seat.player.inactive = true;
  TellRoom(room, kNoLink, op::room::PlayerLeft, seat.player.actor, keepSeat);
  // Invalidates seat, which must not be used below.
  if (!keepSeat) room.seats.erase(room.seats.begin() + (&seat - room.seats.data()));

  // Also true for a room without seats. Kept seats go with the room, so if the last active player
  // drops out, a rejoin finds no room.
  if (std::ranges::all_of(room.seats, [](const Seat& each) { return each.player.inactive; })) {
    // The key is copied because the original lies in the entry being erased; room is dangling
    // afterwards.
    m_rooms.erase(RoomKey(room.key));
  } else {
    ChooseMaster(room, kNoLink);
  }
}

void RoomServer::ChooseMaster(Room& room, LinkId newcomer) {
  // Needs at least one active seat, which Enter and Leave see to. The lowest active actor wins:
  // when 1 drops out 2 becomes master, and when 1 returns he takes over again.
  auto first = std::ranges::find_if(room.seats, [](const Seat& seat) { return !seat.player.inactive; });
  if (std::exchange(room.master, first->player.actor) != first->player.actor) {
    TellRoom(room, newcomer, op::room::MasterSwitched, room.master);
  }
}

Outcome<Nothing> RoomServer::Relay(const Peer& peer, std::int32_t code, const std::vector<std::int32_t>& targets,
                                   const std::string& content) {
  if (!std::in_range<std::uint8_t>(code)) return MakeError(ErrorCode::InvalidArguments, "Invalid argument: code");
  std::int32_t sender = peer.room->SeatOf(peer.userId)->player.actor;
  Frame event = NoticeFrame(Service::Rooms, op::room::Event.name, op::room::Event.Pack(code, sender));
  event.attachment = content;
  for (const Seat& seat : peer.room->seats) {
    // Without targets the event goes to everyone but the sender; with targets it goes to those
    // named, the sender included if listed, and once even if an actor is named twice. Inactive
    // players miss it, as events are not stored.
    bool isTarget = targets.empty() ? seat.player.actor != sender : std::ranges::count(targets, seat.player.actor) > 0;
    if (isTarget && seat.link != kNoLink) m_host.Send(seat.link, event);
  }
  return Nothing{};
}

void RoomServer::LinkClosed(LinkId link) {
  // The extracted node keeps the peer alive while Leave works on it. Links that never connected or
  // were replaced are ignored.
  auto peer = m_peers.extract(link);
  if (peer && peer.mapped().room) Leave(peer.mapped(), /*keepSeat=*/true);
}

std::vector<LinkId> RoomServer::LinksOf(const std::string& userId) const {
  std::vector<LinkId> links;
  for (const auto& [link, peer] : m_peers) {
    if (peer.userId == userId) links.push_back(link);
  }
  return links;
}

std::vector<std::string> RoomServer::UsersInRooms() const {
  std::vector<std::string> users;
  for (const auto& [link, peer] : m_peers) {
    // Goes by link, so a user who is in two rooms over two links is listed twice. Inactive players
    // have no peer and do not appear.
    if (peer.room) users.push_back(peer.userId);
  }
  return users;
}

RoomStatistics RoomServer::Statistics() const {
  return {static_cast<std::int32_t>(m_rooms.size()), static_cast<std::int32_t>(UsersInRooms().size())};
}

}  // namespace services
