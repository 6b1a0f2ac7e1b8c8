/*
 * Builds numbered input sets from the room's message stream. `Receive` decodes a message and hands
 * it to the `On` for its type. Until `m_inStep` is set, `GetInStep` questions the other player,
 * and tick messages are dropped or, once the question has come back, kept in `m_heard`; the answer
 * then fills `m_sets` and `m_waiting`. From there on inputs wait by player, `CloseTick` moves them
 * into `m_sets`, and `InputOf` reads them until `Forget`. Checksums are taken in whether in step
 * or not.
 */
#include "platform/simulation/shared_ticks.h"

#include <fmt/core.h>

#include <random>

#include "platform/simulation/log.h"

namespace simulation {
namespace {

constexpr float AskAgain = 2;       // seconds
constexpr float WaitForOther = 10;  // seconds
constexpr std::int32_t MostAhead = 16;
constexpr std::size_t KeptChecksums = 16;

bool HasRecord(const TickInput& input) {
  return input.dataArray && std::ranges::any_of(*input.dataArray, [](std::uint8_t byte) { return byte != 0; });
}

bool IsEmpty(const TickInput& input) { return !input.rpc && !input.flags && !HasRecord(input); }

}  // namespace

// Both devices compare the same two actor numbers, so they agree on who is player 0. `m_closed`
// must stay declared before `m_sent`, which copies it. `m_sinceQuestion` begins full, so the first
// question goes out without a wait.
SharedTicks::SharedTicks(Communicator& room, std::shared_ptr<const InputStore> record,
                         std::optional<std::int32_t> ownFrame, std::size_t inputRecordBytes)
    : m_room(room),
      m_record(std::move(record)),
      m_ownActor(room.LocalPlayerId()),
      m_otherActor(room.OtherPlayerId()),
      m_player(m_ownActor < m_otherActor ? 0 : 1),
      m_inputRecordBytes(inputRecordBytes),
      m_closed(ownFrame.value_or(0)),
      m_sent(m_closed),
      m_hasFrame(ownFrame.has_value()),
      m_sinceQuestion(AskAgain) {
  // Somebody must begin alone: the other joins only when he hears that the match has started.
  if (m_player == 0 && !m_hasFrame) EnterStep(0);
}

void SharedTicks::Receive(std::uint8_t code, std::int32_t sender, std::span<const std::uint8_t> content) {
  if (sender != m_ownActor && sender != m_otherActor) return;
  std::int32_t player = sender == m_ownActor ? m_player : 1 - m_player;
  switch (static_cast<MessageCode>(code)) {
    case MessageCode::Tick:
      return Read<TickMessage>(player, content);
    case MessageCode::Ask:
      return Read<AskMessage>(player, content);
    case MessageCode::Answer:
      return Read<AnswerMessage>(player, content);
    case MessageCode::Checksum:
      return Read<ChecksumMessage>(player, content);
  }
}

template <class Message>
void SharedTicks::Read(std::int32_t player, std::span<const std::uint8_t> content) {
  if (std::optional<Message> message = Decode<Message>(content, m_inputRecordBytes)) {
    On(player, std::move(*message));
  } else {
    SessionLog().Warning(fmt::format("unreadable message {} of player {}", static_cast<int>(Message::Code), player));
  }
}

template <class Message>
void SharedTicks::Send(const Message& message, std::initializer_list<std::int32_t> actors) {
  m_room.RaiseEvent(static_cast<std::uint8_t>(Message::Code), Encode(message, m_inputRecordBytes), true, actors);
}

void SharedTicks::On(std::int32_t player, TickMessage message) {
  if (!m_inStep) {
    if (m_questionPassed) m_heard.emplace_back(player, std::move(message));
    return;
  }
  if (!IsEmpty(message.input) && m_waiting[player].size() < MaxWaitingInputs) {
    m_waiting[player].push_back(std::move(message.input));
  }
  // The input is queued before this, so that a new number can take it along. With 20 closed and
  // nothing waiting, a message numbered 21 closes 21 with its input; one numbered 20 closes
  // nothing and its input waits.
  if (message.tick > m_closed + MostAhead) return;
  while (m_closed < message.tick) CloseTick();
  if (message.tick > m_sent) {
    m_sent = message.tick;
    m_heardNewTick = true;
  }
}

void SharedTicks::CloseTick() {
  ++m_closed;
  for (std::int32_t player = 0; player < 2; ++player) {
    std::deque<TickInput>& waiting = m_waiting[player];
    // A tick takes at most one input per player. If neither has one, no set is made, and `InputOf`
    // gives an empty input for the tick.
    if (waiting.empty()) continue;
    m_sets[m_closed][player] = std::move(waiting.front());
    waiting.pop_front();
  }
}

bool SharedTicks::IsTimeToSend(double ticksPassed) {
  // The time before a tick was heard must not count again: two players close to each other would run too fast.
  m_sinceNewTick = std::exchange(m_heardNewTick, false) ? 0 : m_sinceNewTick + ticksPassed;
  m_sinceInput += ticksPassed;
  if (m_sent >= m_closed + MostAhead) return false;  // nothing comes back: the connection is gone

  // A message is due when a tick length has passed since the last new number, which raises
  // `m_sent`, or since the own last message, which repeats the number and only brings input.
  // `SendTick` has to follow a true answer, as it carries the number chosen here.
  bool isNewTick = m_sinceNewTick >= 1;
  if (!isNewTick && m_sinceInput < 1) return false;
  if (isNewTick) {
    ++m_sent;
    m_sinceNewTick = std::min(m_sinceNewTick - 1, 1.0);
  }
  // A new number can be due before the own input is: 0.4 - 1 is cut to 0. After a long pause 5
  // becomes 1, so that one more message follows at once instead of four.
  m_sinceInput = std::clamp(m_sinceInput - 1, 0.0, 1.0);
  return true;
}

void SharedTicks::SendTick(TickInput input) {
  if (!HasRecord(input)) input.dataArray.reset();
  Send(TickMessage{m_sent, std::move(input)}, {m_ownActor, m_otherActor});
}

TickInput SharedTicks::InputOf(std::int32_t tick, std::int32_t player) const {
  auto inputs = m_sets.find(tick);
  return inputs == m_sets.end() ? TickInput{} : inputs->second[player];
}

void SharedTicks::Forget(std::int32_t tick) { m_sets.erase(tick); }

bool SharedTicks::GetInStep(float seconds) {
  if (m_inStep) return true;
  m_otherAway = m_room.OtherIsHere() ? 0 : m_otherAway + seconds;
  if (m_hasFrame && m_otherAway >= WaitForOther) {
    EnterStep(m_closed);
    return true;
  }
  m_sinceQuestion += seconds;
  if (m_sinceQuestion >= AskAgain) {
    m_sinceQuestion = 0;
    m_questionPassed = false;
    m_question = static_cast<std::int32_t>(std::random_device{}());
    Send(AskMessage{m_question, m_closed}, {m_ownActor, m_otherActor});
  }
  return m_inStep;
}

void SharedTicks::EnterStep(std::int32_t closed) {
  m_inStep = true;
  m_closed = m_sent = closed;
  m_sinceNewTick = m_sinceInput = 0;
  // What the other had run beyond this was lost with his program, and will be played anew.
  std::erase_if(m_checksums[1 - m_player], [&](const ChecksumMessage& message) { return message.tick > closed; });
}

void SharedTicks::On(std::int32_t player, AskMessage message) {
  if (player == m_player) {
    if (m_inStep || message.number != m_question) return;
    m_questionPassed = true;
    // The answer will hold the state up to this place in the stream, so what was heard earlier
    // must not be applied twice.
    m_heard.clear();
    return;
  }
  // When both have lost the thread, the one who is further on goes on with what he has.
  if (!m_inStep && (m_closed > message.frame || (m_closed == message.frame && m_player == 0))) EnterStep(m_closed);
  if (!m_inStep) {
    m_sinceQuestion = AskAgain;  // he may have come too late to hear the last question
  } else if (message.frame >= 0 && message.frame <= m_closed) {
    Answer(message);
  }
}

// Joins the ticks that have run here with those closed but not yet run. Asked from frame 40 with
// 57 run and 59 closed, it takes 41 to 57 from the record and 58 and 59 from `m_sets`. Ticks
// without input are left out; `closed` tells how far the match has come.
void SharedTicks::Answer(const AskMessage& question) {
  AnswerMessage answer{.number = question.number, .closed = m_closed, .waiting = m_waiting};
  const std::map<std::int32_t, InputSet>& recorded = m_record->Sets();
  for (auto set = recorded.upper_bound(question.frame); set != recorded.end(); ++set) {
    PlayerInputs inputs;
    for (std::int32_t player = 0; player < 2; ++player) {
      inputs[player] = set->second.inputs[player].value_or(TickInput{});
      if (!HasRecord(inputs[player])) inputs[player].dataArray.reset();
    }
    if (!IsEmpty(inputs[0]) || !IsEmpty(inputs[1])) answer.sets.emplace(set->first, std::move(inputs));
  }
  answer.sets.insert(m_sets.upper_bound(question.frame), m_sets.end());
  Send(answer, {m_otherActor});
}

void SharedTicks::On(std::int32_t player, AnswerMessage message) {
  if (m_inStep || player == m_player || !m_questionPassed || message.number != m_question) return;
  // The answer must continue from here: with 40 closed it may not end before 40, and its first set
  // must be 41 or later.
  if (message.closed < m_closed || message.closed - m_closed > MaxMissedTicks ||
      (!message.sets.empty() && message.sets.begin()->first <= m_closed)) {
    SessionLog().Warning("the other player's answer does not fit this match");
    return;
  }
  m_sets = std::move(message.sets);
  m_waiting = std::move(message.waiting);
  EnterStep(message.closed);
  // This has to follow `EnterStep`, for before it these messages would be put back into `m_heard`.
  for (auto& [sender, tick] : std::exchange(m_heard, {})) On(sender, std::move(tick));
}

void SharedTicks::SendChecksum(std::int32_t tick, std::uint64_t checksum) {
  ChecksumMessage message{tick, checksum};
  On(m_player, message);
  Send(message, {m_otherActor});
}

void SharedTicks::On(std::int32_t player, ChecksumMessage message) {
  m_checksums[player].push_back(message);
  if (m_checksums[player].size() > KeptChecksums) m_checksums[player].pop_front();
}

std::optional<std::int32_t> SharedTicks::DifferingTick() const {
  // Compares only ticks that both deques still hold; a tick known from one side alone is no
  // difference.
  for (const ChecksumMessage& first : m_checksums[0]) {
    for (const ChecksumMessage& second : m_checksums[1]) {
      if (first.tick == second.tick && first.checksum != second.checksum) return first.tick;
    }
  }
  return std::nullopt;
}

}  // namespace simulation
