#pragma once
// The session in the room of a match, from the kick-off until the players part. It holds this player's place over a
// lost link, tells when the other one has gone, and passes on emotes.

#include <optional>
#include <set>

#include "sdk/match/online_session_state.h"

namespace Kalvon::SDK {

class OnlineSessionInRoom : public OnlineSessionState {
 public:
  enum class EState { Playing, ReconnectRoom };

  static constexpr float ReconnectSeconds = 60;  // then the match is given up
  static constexpr float ReturnSeconds = 3;      // whoever is away longer counts as gone, until he is back

  void OnActivate() override { ChangeState(EState::Playing); }
  void Tick(float timeDelta) override;

  void OnDisconnected(services::DisconnectCause cause) override;
  void OnJoinRoomFailed(std::int16_t returnCode, const std::string& message) override;
  void OnLeftRoom() override;
  void OnPlayerEnteredRoom(const services::RoomPlayer& player) override;
  void OnPlayerLeftRoom(const services::RoomPlayer& player) override;
  void OnEvent(std::uint8_t code, std::span<const std::uint8_t> content, std::int32_t senderActor) override;

 protected:
  OnlineSessionInRoom(PhotonOnlineSession& session, bool hasResult)
      : OnlineSessionState(session), m_hasResult(hasResult) {}

  std::set<std::string> m_droppedPlayers;  // have left and not come back
  bool m_hasResult;

 private:
  void ChangeState(EState state);
  void OnReconnected();
  void GiveUp();
  void ReceiveEmote(const base::Value& emote, std::int32_t senderActor);

  EState m_state = EState::Playing;
  float m_reconnectTime = 0;
  std::optional<float> m_timeToReturn;  // of the other player, in seconds
};

}  // namespace Kalvon::SDK
