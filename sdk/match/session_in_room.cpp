/*
 * Holds a running online match over a lost link and reports the other player's absence. A lost
 * link moves the state from Playing to ReconnectRoom if a rejoin can be started. From there Tick
 * either finds the client back in the room and resumes play, or lets the time run out, while a
 * refused join ends the wait sooner. What fails for good goes through GiveUp to the idle state.
 * Separately, a departure fills m_droppedPlayers and may start m_timeToReturn, which Tick counts
 * down and a return clears.
 */
#include "sdk/match/session_in_room.h"

#include "sdk/core/core.h"
#include "sdk/match/match_controller.h"
#include "sdk/match/online_session.h"
#include "sdk/match/room_protocol.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {

void OnlineSessionInRoom::ChangeState(EState state) {
  m_state = state;
  Logger::Log("[Match] Switched state to {}", base::NameOf(state));
}

// ---- This player's connection

void OnlineSessionInRoom::OnDisconnected(services::DisconnectCause cause) {
  const MatchController* match = m_core.MatchController();
  if (!match || match->Mode() != MatchMode::Online) return OnlineSessionState::OnDisconnected(cause);

  // Whoever was replaced by another program of the same player leaves the place to that one.
  if (cause == services::DisconnectCause::ConnectionLost && m_session.Client().ReconnectAndRejoin()) {
    return ChangeState(EState::ReconnectRoom);
  }
  // Reached for any other cause, and also when the rejoin could not even be started.
  OnlineSessionState::OnDisconnected(cause);
  GiveUp();
}

void OnlineSessionInRoom::Tick(float timeDelta) {
  // The optional makes this fire once. With ticks of 0.5 s the sixth brings 3 s down to 0, and
  // later ticks find it empty.
  if (m_timeToReturn && (*m_timeToReturn -= timeDelta) <= 0) {
    m_timeToReturn.reset();
    m_core.InvokeOnAllOpponentsDisconnected();
  }
  if (m_state != EState::ReconnectRoom) return;
  // This comes before the clock, so a link that is back in the very tick in which the time runs
  // out still counts.
  if (m_session.Client().ConnectedAndReady() && m_session.InRoom()) return OnReconnected();
  // Only a success sets the time back to 0. A link lost again during the rejoin does not get a
  // fresh minute.
  if ((m_reconnectTime += timeDelta) < ReconnectSeconds) return;
  Logger::LogError("The connection has not come back. Giving the match up.");
  GiveUp();
}

void OnlineSessionInRoom::OnReconnected() {
  m_reconnectTime = 0;
  ChangeState(EState::Playing);
  m_core.MatchController()->InternalReconnect();
}

void OnlineSessionInRoom::OnJoinRoomFailed(std::int16_t, const std::string&) {
  if (m_state != EState::ReconnectRoom) return;
  Logger::Log("Exit Room");
  GiveUp();
}

// During a local match this is the late answer to leaving the room of the match before.
void OnlineSessionInRoom::OnLeftRoom() {
  const MatchController* match = m_core.MatchController();
  if (m_state != EState::Playing || !match || match->Mode() != MatchMode::Online) return;
  Logger::LogError("Kicked from room while playing?");
  GiveUp();
}

// The idle state ends a running match. After the whistle the result comes, but nobody is left to play again with.
void OnlineSessionInRoom::GiveUp() {
  const MatchController* match = m_core.MatchController();
  const bool isReporting = match && match->State() == MatchController::EState::Finished;
  if (m_hasResult || isReporting) m_core.InvokeOnAllOpponentsDisconnected();
  m_session.SetIdleState();
}

// ---- The other player's

void OnlineSessionInRoom::OnPlayerLeftRoom(const services::RoomPlayer& player) {
  // Noted even if he is only inactive, so that OnMatchResult does not begin a rematch while he is
  // away.
  m_droppedPlayers.insert(player.userId);
  if (player.inactive) {
    m_timeToReturn = ReturnSeconds;
  } else {
    m_core.InvokeOnAllOpponentsDisconnected();
  }
}

void OnlineSessionInRoom::OnPlayerEnteredRoom(const services::RoomPlayer& player) {
  m_droppedPlayers.erase(player.userId);
  m_timeToReturn.reset();
}

// ---- Emotes

void OnlineSessionInRoom::OnEvent(std::uint8_t code, std::span<const std::uint8_t> content, std::int32_t senderActor) {
  if (static_cast<RoomProtocol::EventCode>(code) != RoomProtocol::EventCode::SendEmote) return;
  ReceiveEmote(RoomProtocol::JsonOf(content), senderActor);
}

void OnlineSessionInRoom::ReceiveEmote(const Value& emote, std::int32_t senderActor) {
  std::string caster = RoomProtocol::Sender(*m_session.Room(), senderActor, emote["CasterUserID"]).userId;
  std::optional<std::int32_t> index = emote["EmojiIndex"].As<std::int32_t>();
  // The optional is tested and not the number, so index 0 is a valid emote.
  if (!index) throw std::runtime_error("The emote has no index");
  Logger::Log("Receiving emoji {} event from UserID: {}", *index, caster);
  MatchController* match = m_core.MatchController();
  if (!match || caster == m_core.User()->UserID()) return;
  if (MatchTeamMember* member = match->GetTeamMember(caster)) match->OnEmojiTriggered.Raise(*member, *index);
}

}  // namespace Kalvon::SDK
