#pragma once
// One player has asked to play again. When the other asks too, both leave the match and meet in the room that the
// second request names.

#include "sdk/match/session_in_room.h"

namespace Kalvon::SDK {

struct RoomRematchRequest {
  services::RoomPlayer player;
  std::string roomId;
};

// A request in another's name, or for a room that is no new one, is an exception.
RoomRematchRequest ReadRematchRequest(const PhotonOnlineSession& session, std::span<const std::uint8_t> content,
                                      std::int32_t senderActor);

class OnlineSessionRematch : public OnlineSessionInRoom {
 public:
  OnlineSessionRematch(PhotonOnlineSession& session, std::string firstRequester)
      : OnlineSessionInRoom(session, /*hasResult=*/true), m_firstRequester(std::move(firstRequester)) {}

  std::string_view Name() const override { return "OnlineSessionRematch"; }
  std::string UpdateDebugStatus() const override { return "Rematch"; }

  void Tick(float timeDelta) override;

  void OnEvent(std::uint8_t code, std::span<const std::uint8_t> content, std::int32_t senderActor) override;
  void OnPlayerLeftRoom(const services::RoomPlayer& player) override;

 private:
  std::string m_firstRequester;
  bool m_isAgreed = false;  // this device has seen both requests; the room's word alone does not count
};

}  // namespace Kalvon::SDK
