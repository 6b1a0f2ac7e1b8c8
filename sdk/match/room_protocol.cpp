/*
 * Builds the property keys and packs, unpacks and checks the events that the players exchange
 * through the room. A receiver turns the bytes into JSON with JsonOf and then passes the user id
 * found in it to Sender.
 */
#include "sdk/match/room_protocol.h"

#include <fmt/format.h>

#include <algorithm>

#include "platform/base/json.h"

namespace Kalvon::SDK::RoomProtocol {

// Actor 3 gets "kPlayer_3MatchStarSync". Both devices must build the same text, so the spelling is
// part of the protocol.
std::string SynchronizationKey(std::int32_t actor) { return fmt::format("kPlayer_{}MatchStarSync", actor); }
std::string StartKey(std::int32_t actor) { return fmt::format("START{}", actor); }

void Send(services::IRoomClient& client, EventCode code, std::string_view content, std::vector<std::int32_t> targets) {
  client.RaiseEvent(static_cast<std::uint8_t>(code),
                    {reinterpret_cast<const std::uint8_t*>(content.data()), content.size()}, std::move(targets));
}

std::vector<std::int32_t> AllActors(const services::IRoom& room) {
  std::vector<std::int32_t> actors;
  for (const services::RoomPlayer& player : room.Players()) {
    if (!player.inactive) actors.push_back(player.actor);
  }
  return actors;
}

// A view into the event's bytes, not a copy: it must not be kept longer than they are.
std::string_view TextOf(std::span<const std::uint8_t> content) {
  return {reinterpret_cast<const char*>(content.data()), content.size()};
}

base::Value JsonOf(std::span<const std::uint8_t> content) {
  std::optional<base::Value> json = base::ParseJson(TextOf(content));
  if (!json) throw std::runtime_error("The room event is no JSON");
  return *json;
}

const services::RoomPlayer& Sender(const services::IRoom& room, std::int32_t senderActor,
                                   const base::Value& claimedUserId) {
  auto sender = std::ranges::find(room.Players(), senderActor, &services::RoomPlayer::actor);
  // A claim that is no string compares unequal as well and is refused. The reference returned
  // points into the room's own player list.
  if (sender == room.Players().end() || claimedUserId.As<std::string>() != sender->userId) {
    throw std::runtime_error(fmt::format("The room event of actor {} does not carry his user id", senderActor));
  }
  return *sender;
}

}  // namespace Kalvon::SDK::RoomProtocol
