/*
 * Takes a match from play to its result and on to a rematch. The result and the wish to play again
 * may come in either order: m_hasResult and m_rematchRequest remember the first, and the second
 * calls BeginRematch, which puts OnlineSessionRematch in this session's place. A result that comes
 * while a player is away does not begin one. Until then a player who enters the room is sent the
 * state of the match, and events other than a rematch request go on to the base class.
 */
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
    : OnlineSessionInRoom(session, /*hasResult=*/false), m_rejoin(std::move(rejoin)) {}

void OnlineSessionMatch::OnMatchResult() {
  m_hasResult = true;
  if (!m_droppedPlayers.empty()) m_core.InvokeOnAllOpponentsDisconnected();
  // The match is recorded before a rematch can replace this session.
  m_core.MatchTrackerAddMatch();
  if (m_rematchRequest && m_droppedPlayers.empty()) BeginRematch();
}

// Nobody knows whether he has lost his connection only, or his whole program. In the first case he ignores all this.
void OnlineSessionMatch::OnPlayerEnteredRoom(const services::RoomPlayer& player) {
  using RoomProtocol::EventCode;
  // First of all, since it takes him off the dropped players and stops the countdown even if there
  // is no match to send.
  OnlineSessionInRoom::OnPlayerEnteredRoom(player);
  MatchController* match = m_core.MatchController();
  if (!match) return;
  auto send = [&](std::string_view what, EventCode code, std::string_view content) {
    Logger::Log("Send {} to player {}", what, player.userId);
    // Addressed to his actor number alone.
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

void OnlineSessionMatch::OnEvent(std::uint8_t code, std::span<const std::uint8_t> content, std::int32_t senderActor) {
  if (static_cast<RoomProtocol::EventCode>(code) != RoomProtocol::EventCode::RematchRequest) {
    return OnlineSessionInRoom::OnEvent(code, content, senderActor);
  }
  // A later request replaces one that is still waiting for the result.
  m_rematchRequest = ReadRematchRequest(m_session, content, senderActor);
  Logger::Log("A rematch event has been fired!");
  if (m_hasResult) BeginRematch();
}

void OnlineSessionMatch::BeginRematch() {
  const auto& [requester, roomId] = *m_rematchRequest;
  m_session.ChangeSessionState(std::make_unique<OnlineSessionRematch>(m_session, requester.userId));
  // A request of this player's own changes the session too, but is not announced to him.
  if (requester.userId == m_core.User()->UserID()) return;
  std::string alias = requester.properties[RoomProtocol::UserAlias].As<std::string>().value_or("");
  Logger::Log("Player: {} UserId: {} RoomId: {} wants to play a rematch!", alias, requester.userId, roomId);
  m_core.InvokeOnRematchReceived(alias);
}

}  // namespace Kalvon::SDK
