/*
 * Sends the simulation's messages to a room of two and hands the incoming ones to a listener. The
 * constructor settles both actor numbers once; the later methods ask the session for its room or
 * client at each call, so they notice when the room has gone.
 */
#include "game/match/quantum_network_communicator.h"

#include "sdk/match/online_session.h"

namespace Kalvon::ZarnVorda {

QuantumNetworkCommunicator::QuantumNetworkCommunicator(SDK::PhotonOnlineSession& session) : m_session(session) {
  const services::IRoom* room = session.Room();
  if (!room || room->Players().size() != 2) throw std::runtime_error("There is no room with two players");
  m_ownActor = session.Client().LocalPlayer().actor;
  // With two entries, the other player is entry 1 if entry 0 is this one, and entry 0 otherwise.
  m_otherActor = room->Players()[room->Players()[0].actor == m_ownActor ? 1 : 0].actor;
}

bool QuantumNetworkCommunicator::OtherIsHere() const {
  const services::IRoom* room = m_session.Room();
  // Being listed is not enough: an entry marked inactive does not count as here.
  return room && std::ranges::any_of(room->Players(), [this](const services::RoomPlayer& player) {
           return player.actor == m_otherActor && !player.inactive;
         });
}

void QuantumNetworkCommunicator::RaiseEvent(std::uint8_t code, std::span<const std::uint8_t> message, bool,
                                            std::span<const std::int32_t> toPlayers) {
  services::IRoomClient& client = m_session.Client();
  if (client.InRoom() && client.RaiseEvent(code, message, {toPlayers.begin(), toPlayers.end()})) client.Flush();
}

void QuantumNetworkCommunicator::AddEventListener(Handler handler) {
  m_listener = m_session.OnEventReceived.Add(
      [handler = std::move(handler)](std::uint8_t code, std::span<const std::uint8_t> content, std::int32_t sender) {
        // The session's event passes the sender last, while the handler takes it second.
        handler(code, sender, content);
      });
}

}  // namespace Kalvon::ZarnVorda
