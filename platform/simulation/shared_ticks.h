#pragma once
// The ticks of an online match as both players see them.
//
// Nobody leads. Once per tick length each player sends his input in a Tick message, and the room relays all messages to
// both in one order. Whoever finds that a tick length has passed since the last number was sent, by anybody, gives his
// message the next one; its arrival closes that tick for both. All other input waits for the next tick. So both build
// the same inputs from the same stream, nobody waits for the other, and when one drops out, the other goes on closing.
//
// Whoever comes late or returns asks the other for everything after his own frame. He sees his question pass in the
// stream: the answer tells the state at that place, and he has heard himself what follows it.
//
// This lives as long as the room's listener, not as the session: a player whose match is over still answers.

#include <array>
#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <utility>
#include <vector>

#include "platform/simulation/communicator.h"
#include "platform/simulation/input.h"
#include "platform/simulation/online_messages.h"

namespace simulation {

class SharedTicks {
 public:
  // `ownFrame`: the frame that this device goes on from; none at the start of a match. `record`: the inputs of the
  // ticks that have run here.
  SharedTicks(Communicator& room, std::shared_ptr<const InputStore> record, std::optional<std::int32_t> ownFrame,
              std::size_t inputRecordBytes);

  std::int32_t LocalPlayer() const { return m_player; }
  void Receive(std::uint8_t code, std::int32_t sender, std::span<const std::uint8_t> content);

  // Asks the other player until there is an answer. True once this device knows what the next tick is.
  bool GetInStep(float seconds);

  bool IsTimeToSend(double ticksPassed);
  void SendTick(TickInput input);

  std::int32_t Closed() const { return m_closed; }
  TickInput InputOf(std::int32_t tick, std::int32_t player) const;  // of a closed tick that has not run here
  void Forget(std::int32_t tick);                                   // it has run and is in the record

  void SendChecksum(std::int32_t tick, std::uint64_t checksum);
  std::optional<std::int32_t> DifferingTick() const;  // a tick of which the two players have different checksums

 private:
  using Checksums = std::deque<ChecksumMessage>;

  void On(std::int32_t player, TickMessage message);
  void On(std::int32_t player, AskMessage message);
  void On(std::int32_t player, AnswerMessage message);
  void On(std::int32_t player, ChecksumMessage message);
  template <class Message>
  void Read(std::int32_t player, std::span<const std::uint8_t> content);
  template <class Message>
  void Send(const Message& message, std::initializer_list<std::int32_t> actors);

  void EnterStep(std::int32_t closed);
  void CloseTick();
  void Answer(const AskMessage& question);

  Communicator& m_room;
  std::shared_ptr<const InputStore> m_record;
  std::int32_t m_ownActor, m_otherActor, m_player;
  std::size_t m_inputRecordBytes;

  bool m_inStep = false;
  std::int32_t m_closed;  // the last closed tick
  std::int32_t m_sent;    // the highest tick that anybody has sent
  bool m_heardNewTick = false;
  double m_sinceNewTick = 0, m_sinceInput = 0;     // in ticks: since m_sent was new, and since the own last message
  std::map<std::int32_t, PlayerInputs> m_sets;     // closed, not run yet; ticks without any input are left out
  std::array<std::deque<TickInput>, 2> m_waiting;  // by player

  // Getting in step.
  bool m_hasFrame;
  std::int32_t m_question = 0;
  bool m_questionPassed = false;
  std::vector<std::pair<std::int32_t, TickMessage>> m_heard;  // since the question has passed
  float m_sinceQuestion, m_otherAway = 0;                     // seconds

  std::array<Checksums, 2> m_checksums;  // by player, the latest
};

}  // namespace simulation
