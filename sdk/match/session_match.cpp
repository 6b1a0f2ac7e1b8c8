#include "sdk/match/session_match.h"

#include "sdk/core/core.h"
#include "sdk/match/match_controller.h"
#include "sdk/match/match_tracker.h"
#include "sdk/match/online_session.h"
#include "sdk/match/room_protocol.h"
#include "sdk/recording/match_recording.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {

OnlineSessionMatch::OnlineSessionMatch(PhotonOnlineSession& session, std::optional<RejoinData> rejoin)
    : OnlineSessionState(session), m_rejoin(std::move(rejoin)) {}

void OnlineSessionMatch::OnActivate() { ChangeState(EState::Playing); }

void OnlineSessionMatch::ChangeState(EState state) {
  m_state = state;
  Logger::Log("[Match] Switched state to {}", base::NameOf(state));
}

void OnlineSessionMatch::OnMatchResult() {
  m_hasResult = true;
  if (!m_droppedPlayers.empty()) m_core.InvokeOnAllOpponentsDisconnected();
  m_core.MatchTrackerAddMatch();
  if (m_rematchRequest && m_droppedPlayers.empty()) BeginRematch();
}

// ---- This player's connection

void OnlineSessionMatch::OnDisconnected(services::DisconnectCause cause) {
  const MatchController* match = m_core.MatchController();
  if (!match || match->Mode() != MatchMode::Online) return OnlineSessionState::OnDisconnected(cause);

  // Whoever was replaced by another program of the same player leaves the place to that one.
  if (cause == services::DisconnectCause::ConnectionLost && m_session.Client().ReconnectAndRejoin()) {
    return ChangeState(EState::ReconnectRoom);
  }
  OnlineSessionState::OnDisconnected(cause);
  m_session.SetIdleState();
}

void OnlineSessionMatch::Tick(float timeDelta) {
  if (m_state != EState::ReconnectRoom) return;
  if (m_session.Client().ConnectedAndReady() && m_session.InRoom()) {
    m_reconnectTime = 0;
    ChangeState(EState::Playing);
    m_core.MatchController()->InternalReconnect();
  } else if ((m_reconnectTime += timeDelta) >= ReconnectSeconds) {
    Logger::LogError("The connection has not come back. Giving the match up.");
    m_session.SetIdleState();
  }
}

void OnlineSessionMatch::OnJoinRoomFailed(std::int16_t, const std::string&) {
  if (m_state != EState::ReconnectRoom) return;
  Logger::Log("Exit Room");
  m_session.SetIdleState();
}

// During a local match this is the late answer to leaving the room of the match before.
void OnlineSessionMatch::OnLeftRoom() {
  const MatchController* match = m_core.MatchController();
  if (m_state != EState::Playing || !match || match->Mode() != MatchMode::Online) return;
  Logger::LogError("Kicked from room while playing?");
  m_session.SetIdleState();
}

// ---- The other player's

void OnlineSessionMatch::OnPlayerLeftRoom(const services::RoomPlayer& player) {
  m_droppedPlayers.insert(player.userId);
  m_core.InvokeOnAllOpponentsDisconnected();
}

// Nobody knows whether he has lost his connection only, or his whole program. In the first case he ignores all this.
void OnlineSessionMatch::OnPlayerEnteredRoom(const services::RoomPlayer& player) {
  using RoomProtocol::EventCode;
  m_droppedPlayers.erase(player.userId);
  MatchController* match = m_core.MatchController();
  if (!match) return;
  auto send = [&](std::string_view what, EventCode code, std::string_view content) {
    Logger::Log("Send {} to player {}", what, player.userId);
    RoomProtocol::Send(m_session.Client(), code, content, {player.actor});
  };

  Value history = Value::List();
  for (MatchPlayed& played : m_core.MatchTracker()->OpponentMatchesList(player.userId)) {
    if (played.matchId == match->MatchID()) continue;  // he will record it himself
    played.opponentId = m_core.User()->UserID();       // as he sees it
    history.Add(played.ToJson());
  }
  send("stats", EventCode::SendStats, base::WriteJson(match->RunningMatchStats().ToJson()));
  send("rematch history", EventCode::SendRematchHistory, base::WriteJson(history));
  send("snapshot", EventCode::SendSnapshot, match->TakeSnapshot()->GetEncodedData());
  send("replay", EventCode::SendReplay, match->GenerateMatchReplay()->GetEncodedData());
}

// ---- Events

void OnlineSessionMatch::OnEvent(std::uint8_t code, std::span<const std::uint8_t> content, std::int32_t senderActor) {
  using RoomProtocol::EventCode;
  if (static_cast<EventCode>(code) == EventCode::SendEmote) {
    ReceiveEmote(RoomProtocol::JsonOf(content), senderActor);
  } else if (static_cast<EventCode>(code) == EventCode::RematchRequest) {
    m_rematchRequest = ReadRematchRequest(m_session, content, senderActor);
    Logger::Log("A rematch event has been fired!");
    if (m_hasResult) BeginRematch();
  }
}

void OnlineSessionMatch::ReceiveEmote(const Value& emote, std::int32_t senderActor) {
  std::string caster = RoomProtocol::Sender(*m_session.Room(), senderActor, emote["CasterUserID"]).userId;
  std::optional<std::int32_t> index = emote["EmojiIndex"].As<std::int32_t>();
  if (!index) throw std::runtime_error("The emote has no index");
  Logger::Log("Receiving emoji {} event from UserID: {}", *index, caster);
  MatchController* match = m_core.MatchController();
  if (!match || caster == m_core.User()->UserID()) return;
  if (MatchTeamMember* member = match->GetTeamMember(caster)) match->OnEmojiTriggered.Raise(*member, *index);
}

void OnlineSessionMatch::BeginRematch() {
  const auto& [requester, roomId] = *m_rematchRequest;
  m_session.ChangeSessionState(std::make_unique<OnlineSessionRematch>(m_session, requester.userId));
  if (requester.userId == m_core.User()->UserID()) return;
  std::string alias = requester.properties[RoomProtocol::UserAlias].As<std::string>().value_or("");
  Logger::Log("Player: {} UserId: {} RoomId: {} wants to play a rematch!", alias, requester.userId, roomId);
  m_core.InvokeOnRematchReceived(alias);
}

}  // namespace Kalvon::SDK
