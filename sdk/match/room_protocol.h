#pragma once
// What the two players of an online match tell each other through their room, beside the simulation's own traffic.

#include <optional>
#include <string>
#include <string_view>

#include "platform/services/rooms.h"

namespace Kalvon::SDK::RoomProtocol {

// ---- Properties of a player

inline constexpr const char* UserPlayFabId = "UserPlayfabId";
inline constexpr const char* UserAlias = "UserAlias";
inline constexpr const char* UserStadiumId = "UserStadiumId";

// ---- Properties of the room, beside the players' records. A missing one means "not yet".

std::string SynchronizationKey(std::int32_t actor);  // he is ready to start
std::string StartKey(std::int32_t actor);            // his simulation has started
inline constexpr const char* RematchAgreed = "REMATCHAGREED";

// Nobody waits longer for a player whose link is lost before the kick-off. One that only blinks is back by then.
inline constexpr std::int64_t LongestAbsenceMs = 1300;

// ---- Events. All but the two recordings are JSON texts.

enum class EventCode : std::uint8_t {
  SendSnapshot = 1,  // this, the next two and the last one bring a player who re-enters up to date
  SendReplay,
  SendStats,
  RequestStats,  // never sent
  SendEmote,     // {"CasterUserID", "EmojiIndex"}
  RematchRequest,
  SendRematchHistory,
};

void Send(services::IRoomClient& client, EventCode code, std::string_view content, std::vector<std::int32_t> targets);
std::vector<std::int32_t> AllActors(const services::IRoom& room);  // the active ones, this player included

std::string_view TextOf(std::span<const std::uint8_t> content);
base::Value JsonOf(std::span<const std::uint8_t> content);  // what is no JSON is an exception

// The player who has sent an event. It is an exception when he claims to be somebody else.
const services::RoomPlayer& Sender(const services::IRoom& room, std::int32_t senderActor,
                                   const base::Value& claimedUserId);

}  // namespace Kalvon::SDK::RoomProtocol
