/*
 * Turns the messages of an online match into bytes and back. Each message has one Serialize for
 * both directions, so the order of fields cannot differ between writer and reader. MostBytes is
 * the size that Encode gives its stream, so a field added to Serialize has to be counted there
 * too.
 */
#include "platform/simulation/online_messages.h"

namespace simulation {
namespace {

constexpr std::uint8_t KnownFlags = Repeatable | PlayerNotPresent | ReplacedByServer | CommandInput;

// The input's own tick, player index, length and sent mark do not travel; after Decode they hold
// their defaults. The limits apply to writing as well as reading.
void SerializeInput(BitStream& stream, TickInput& input, std::size_t inputRecordBytes) {
  stream.Serialize(input.rpc);
  stream.Serialize(input.dataArray);
  stream.Serialize(input.flags);
  // Absent arrays pass, but a record that is present must have exactly the game's length. The
  // known flags add up to 15, so a flag of 16 fails.
  if ((input.rpc && input.rpc->size() > MaxRpcBytes) ||
      (input.dataArray && input.dataArray->size() != inputRecordBytes) || (input.flags & ~KnownFlags)) {
    stream.Fail();
  }
}

// Two absent byte arrays and the flags.
constexpr int LeastInputBits = 1 + 1 + 8;

std::size_t MostInputBytes(const TickInput& input) {
  return 6 + (input.rpc ? input.rpc->size() : 0) + (input.dataArray ? input.dataArray->size() : 0);
}

}  // namespace

void TickMessage::Serialize(BitStream& stream, std::size_t inputRecordBytes) {
  stream.Serialize(tick);
  SerializeInput(stream, input, inputRecordBytes);
}

std::size_t TickMessage::MostBytes() const { return 4 + MostInputBytes(input); }

void AskMessage::Serialize(BitStream& stream, std::size_t) {
  stream.Serialize(number);
  stream.Serialize(frame);
}

void AnswerMessage::Serialize(BitStream& stream, std::size_t inputRecordBytes) {
  stream.Serialize(number);
  stream.Serialize(closed);
  // The least a set can take is 32 + 2 * 10 = 52 bits: its tick and two inputs without arrays.
  std::int32_t count = stream.SerializeCount(sets.size(), 32 + 2 * LeastInputBits);
  if (stream.IsWriting()) {
    for (auto& [tick, inputs] : sets) {
      // Map keys are const, so a copy is handed to the stream.
      std::int32_t number = tick;
      stream.Serialize(number);
      for (TickInput& input : inputs) SerializeInput(stream, input, inputRecordBytes);
    }
  } else {
    for (std::int32_t i = 0; i < count && !stream.Failed(); ++i) {
      std::int32_t tick = 0;
      stream.Serialize(tick);
      // Ticks must rise and not pass the last closed one. With closed 50 and a last tick of 40, 41
      // is accepted, while 40 and 51 fail. The rising order also makes the end the right hint for
      // the insertion.
      if (tick > closed || (!sets.empty() && tick <= sets.rbegin()->first)) stream.Fail();
      PlayerInputs inputs;
      for (TickInput& input : inputs) SerializeInput(stream, input, inputRecordBytes);
      sets.emplace_hint(sets.end(), tick, std::move(inputs));
    }
  }
  for (std::deque<TickInput>& inputs : waiting) {
    std::int32_t waitingCount = stream.SerializeCount(inputs.size(), LeastInputBits);
    // Tested before the resize, so a count of 65 fails without making room for the inputs.
    if (waitingCount > static_cast<std::int32_t>(MaxWaitingInputs)) return stream.Fail();
    inputs.resize(waitingCount);
    for (TickInput& input : inputs) SerializeInput(stream, input, inputRecordBytes);
  }
}

std::size_t AnswerMessage::MostBytes() const {
  std::size_t bytes = 20;
  for (const auto& [tick, inputs] : sets) bytes += 4 + MostInputBytes(inputs[0]) + MostInputBytes(inputs[1]);
  for (const std::deque<TickInput>& inputs : waiting) {
    for (const TickInput& input : inputs) bytes += MostInputBytes(input);
  }
  return bytes;
}

void ChecksumMessage::Serialize(BitStream& stream, std::size_t) {
  stream.Serialize(tick);
  stream.Serialize(checksum);
}

}  // namespace simulation
