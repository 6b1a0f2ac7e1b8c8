/*
 * Carries messages between two players in simulated time. A message raised on a Link first travels
 * to the room with the sender's delay; Relay then shows it to onMessage and sends it on to each
 * receiver with that receiver's delay. Both legs wait in one queue, which Pass empties in order of
 * arrival.
 */
#include "platform/simulation/test_room.h"

#include <algorithm>

#include "platform/simulation/bit_stream.h"

namespace simulation::test {

// Holds a plain reference to the room, so the room must outlive the use of its connections.
struct TestRoom::Link : Communicator {
  Link(TestRoom& room, std::int32_t player) : room(room), player(player) {}

  std::int32_t LocalPlayerId() const override { return player + 1; }
  std::int32_t OtherPlayerId() const override { return 2 - player; }
  bool OtherIsHere() const override { return room.IsHere(1 - player); }
  void AddEventListener(Handler newHandler) override { handler = std::move(newHandler); }
  void RemoveEventListener() override { handler = nullptr; }
  void Destroy() override { room.Drop(player); }

  void RaiseEvent(std::uint8_t code, std::span<const std::uint8_t> message, bool /*reliable*/,
                  std::span<const std::int32_t> toPlayers) override {
    if (!isHere) return;
    // The message and the receivers are copied, since the caller's spans may be gone by the time
    // of arrival.
    room.Schedule(
        *this, lastSent,
        [this, code, message = Bytes(message.begin(), message.end()),
         actors = std::vector<std::int32_t>(toPlayers.begin(), toPlayers.end())] { Relay(code, message, actors); });
  }

  void Relay(std::uint8_t code, const Bytes& message, const std::vector<std::int32_t>& actors) {
    if (room.onMessage) room.onMessage(code, LocalPlayerId(), message);
    for (std::int32_t actor : actors) {
      Link& receiver = *room.m_links[actor - 1];
      if (!receiver.isHere) continue;
      room.Schedule(receiver, receiver.lastReceived, [&receiver, code, message, sender = LocalPlayerId()] {
        // Calls a copy, so a handler may remove or replace itself while it runs.
        if (Handler current = receiver.handler) current(code, sender, message);
      });
    }
  }

  TestRoom& room;
  std::int32_t player;
  Handler handler;
  bool isHere = true;
  int connection = 0;
  double delay = 0.03, lastSent = 0, lastReceived = 0;
};

TestRoom::TestRoom() {
  for (std::int32_t player : {0, 1}) m_links[player] = std::make_shared<Link>(*this, player);
}

std::shared_ptr<Communicator> TestRoom::Connection(std::int32_t player) { return m_links[player]; }
void TestRoom::SetDelay(std::int32_t player, double seconds) { m_links[player]->delay = seconds; }
void TestRoom::Return(std::int32_t player) { m_links[player]->isHere = true; }
bool TestRoom::IsHere(std::int32_t player) const { return m_links[player]->isHere; }

void TestRoom::Drop(std::int32_t player) {
  m_links[player]->isHere = false;
  // Messages under way remember the old number, so they stay lost even if the player returns
  // before they would arrive.
  ++m_links[player]->connection;
}

void TestRoom::Schedule(Link& link, double& lastArrival, std::function<void()> arrive) {
  // If the delay falls from 0.1 to 0.01, a message sent at 0.02 would arrive at 0.03, ahead of one
  // sent at 0; it is held back to 0.1, and the count places it second.
  lastArrival = std::max(lastArrival, m_now + link.delay);  // a connection keeps the order
  m_onTheWay.emplace(std::pair(lastArrival, m_count++),
                     [&link, connection = link.connection, arrive = std::move(arrive)] {
                       if (link.connection == connection) arrive();
                     });
}

void TestRoom::Pass(double seconds) {
  double end = m_now + seconds;
  while (!m_onTheWay.empty() && m_onTheWay.begin()->first.first <= end) {
    // Taken out before it runs, because it may schedule more. The clock stands at its arrival, so
    // a reply is timed from there and still arrives in this call if due before the end.
    auto next = m_onTheWay.extract(m_onTheWay.begin());
    m_now = next.key().first;
    next.mapped()();
  }
  m_now = end;
}

}  // namespace simulation::test
