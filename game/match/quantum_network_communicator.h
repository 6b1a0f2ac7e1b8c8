#pragma once
// Carries the simulation's messages through the room of the online session.

#include "platform/base/event.h"
#include "platform/simulation/communicator.h"

namespace Kalvon::SDK {
class PhotonOnlineSession;
}

namespace Kalvon::ZarnVorda {

// It lasts through reconnections, in which both players keep their actor numbers.
class QuantumNetworkCommunicator : public simulation::Communicator {
 public:
  explicit QuantumNetworkCommunicator(SDK::PhotonOnlineSession& session);  // throws without a room of two players

  std::int32_t LocalPlayerId() const override { return m_ownActor; }
  std::int32_t OtherPlayerId() const override { return m_otherActor; }
  bool OtherIsHere() const override;

  // Every message is reliable and leaves at once. Outside the room it is dropped.
  void RaiseEvent(std::uint8_t code, std::span<const std::uint8_t> message, bool reliable,
                  std::span<const std::int32_t> toPlayers) override;
  void AddEventListener(Handler handler) override;
  void RemoveEventListener() override { m_listener.End(); }
  void Destroy() override { RemoveEventListener(); }  // whether the room is left is up to the session

 private:
  SDK::PhotonOnlineSession& m_session;
  std::int32_t m_ownActor = 0, m_otherActor = 0;
  base::Subscription m_listener;
};

}  // namespace Kalvon::ZarnVorda
