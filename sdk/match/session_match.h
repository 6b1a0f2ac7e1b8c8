#pragma once
// The session while a match is played and its result is shown: it keeps this player in the room, brings one who
// re-enters up to date, and passes on emotes and the wish to play again.

#include <memory>
#include <optional>
#include <set>

#include "sdk/match/match_stats.h"
#include "sdk/match/session_rematch.h"

namespace Kalvon::SDK {

class MatchReplay;
class MatchSnapshot;

// What the other player has sent to one who comes back after a restart.
struct RejoinData {
  std::shared_ptr<MatchReplay> replay;
  std::shared_ptr<MatchSnapshot> snapshot;
  MatchStats stats;
};

class OnlineSessionMatch : public OnlineSessionState {
 public:
  enum class EState { Playing, ReconnectRoom };

  static constexpr float ReconnectSeconds = 60;  // then the match is given up

  explicit OnlineSessionMatch(PhotonOnlineSession& session, std::optional<RejoinData> rejoin = {});

  const std::optional<RejoinData>& Rejoin() const { return m_rejoin; }

  std::string_view Name() const override { return "OnlineSessionMatch"; }
  std::string UpdateDebugStatus() const override { return "Match"; }

  void OnActivate() override;
  void Tick(float timeDelta) override;
  void OnMatchResult() override;

  void OnDisconnected(services::DisconnectCause cause) override;
  void OnJoinRoomFailed(std::int16_t returnCode, const std::string& message) override;
  void OnLeftRoom() override;
  void OnPlayerEnteredRoom(const services::RoomPlayer& player) override;
  void OnPlayerLeftRoom(const services::RoomPlayer& player) override;
  void OnEvent(std::uint8_t code, std::span<const std::uint8_t> content, std::int32_t senderActor) override;

 private:
  void ChangeState(EState state);
  void ReceiveEmote(const base::Value& emote, std::int32_t senderActor);
  void BeginRematch();

  std::optional<RejoinData> m_rejoin;
  EState m_state = EState::Playing;
  float m_reconnectTime = 0;
  std::set<std::string> m_droppedPlayers;  // have left and not come back
  bool m_hasResult = false;
  std::optional<RoomRematchRequest> m_rematchRequest;  // it waits while there is no result
};

}  // namespace Kalvon::SDK
