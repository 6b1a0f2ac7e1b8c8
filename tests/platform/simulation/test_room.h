#pragma once
// The room of an online match, in memory: it relays every message to its receivers in one order, and each player's
// connection has a delay and may break. What is on its way then is lost.

#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <utility>

#include "platform/simulation/communicator.h"

namespace simulation::test {

class TestRoom {
 public:
  TestRoom();

  // Actor 1 is player 0, actor 2 is player 1.
  std::shared_ptr<Communicator> Connection(std::int32_t player);
  void SetDelay(std::int32_t player, double seconds);  // one way
  void Drop(std::int32_t player);
  void Return(std::int32_t player);
  bool IsHere(std::int32_t player) const;

  // Time passes; whatever arrives meanwhile reaches its receiver.
  void Pass(double seconds);

  // Sees every message that reaches the room.
  std::function<void(std::uint8_t code, std::int32_t sender, std::span<const std::uint8_t> content)> onMessage;

 private:
  struct Link;
  void Schedule(Link& link, double& lastArrival, std::function<void()> arrive);

  double m_now = 0;
  std::int64_t m_count = 0;
  std::map<std::pair<double, std::int64_t>, std::function<void()>> m_onTheWay;  // by arrival, then by sending
  std::array<std::shared_ptr<Link>, 2> m_links;
};

}  // namespace simulation::test
