/*
 * Waits until both sides have asked for a rematch, then takes this device out of the match and
 * starts the new one. OnEvent compares a request with the first requester and, on agreement,
 * stores both user ids and the new room's id in the session before it sets a property on the room.
 * Tick looks for that property, and acts on it only once OnEvent has set m_isAgreed here.
 */
#include "sdk/match/session_rematch.h"

#include "sdk/core/core.h"
#include "sdk/match/match_controller.h"
#include "sdk/match/match_tracker.h"
#include "sdk/match/online_session.h"
#include "sdk/match/room_protocol.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {

// The room's name becomes the id under which the backend settles the rematch, and it settles each id once.
RoomRematchRequest ReadRematchRequest(const PhotonOnlineSession& session, std::span<const std::uint8_t> content,
                                      std::int32_t senderActor) {
  Value json = RoomProtocol::JsonOf(content);
  // A missing RoomId becomes an empty string, which the length check below refuses.
  RoomRematchRequest request{RoomProtocol::Sender(*session.Room(), senderActor, json["UserId"]),
                             json["RoomId"].As<std::string>().value_or("")};
  const std::string& id = request.roomId;
  bool isId = id.size() == 36 && id.find_first_not_of("0123456789abcdef-") == id.npos;
  bool isUsed = id == session.Room()->Name() ||
                std::ranges::count(session.GetCore().MatchTracker()->MatchHistory(), id, &MatchPlayed::matchId) > 0;
  if (!isId || isUsed) throw std::runtime_error("The rematch request names no new room");
  return request;
}

void OnlineSessionRematch::OnEvent(std::uint8_t code, std::span<const std::uint8_t> content, std::int32_t senderActor) {
  if (static_cast<RoomProtocol::EventCode>(code) != RoomProtocol::EventCode::RematchRequest) {
    return OnlineSessionInRoom::OnEvent(code, content, senderActor);
  }
  if (m_isAgreed) return;
  RoomRematchRequest request = ReadRematchRequest(m_session, content, senderActor);
  const std::string& self = m_core.User()->UserID();
  // Both comparisons are true when this player asks twice, and both false when the other does. If
  // the other asked first and this player asks now, they are true and false, and the agreement
  // stands.
  if ((request.player.userId == self) == (m_firstRequester == self)) return;  // the same side once more

  m_isAgreed = true;
  m_session.SetRematchData({m_firstRequester, request.player.userId}, request.roomId);
  Logger::Log("Sending Rematch Start signal!");
  m_session.Room()->SetProperties(Value::Map({{RoomProtocol::RematchAgreed, true}}));
}

void OnlineSessionRematch::Tick(float timeDelta) try {
  OnlineSessionInRoom::Tick(timeDelta);
  const services::IRoom* room = m_session.Room();
  // Only the presence of a bool counts, not its value.
  if (!m_isAgreed || !room || !room->Properties()[RoomProtocol::RematchAgreed].As<bool>().has_value()) return;
  Logger::Log("Rematch signal received!");
  // Fetched before the exit, since the event is reached through the controller of the match that
  // is being left.
  const EventDefinition& event = *m_core.MatchController()->Event();
  m_core.ExitCurrentMatch();
  m_core.InvokeOnPrepareRematch();
  base::Detach(m_core.TriggerRematch(&event));
} catch (const std::exception&) {
  Logger::LogException(std::current_exception(), "Error while checking match startup");
}

void OnlineSessionRematch::OnPlayerLeftRoom(const services::RoomPlayer& player) {
  if (!m_isAgreed) OnlineSessionInRoom::OnPlayerLeftRoom(player);  // else he is on his way to the new room
}

}  // namespace Kalvon::SDK
