#pragma once
// What the two players of an online match send each other through the room. Messages come from another device: one
// that breaks a limit reads as failed.

#include <array>
#include <cstdint>
#include <deque>
#include <map>
#include <optional>
#include <span>

#include "platform/simulation/bit_stream.h"
#include "platform/simulation/input.h"

namespace simulation {

enum class MessageCode : std::uint8_t { Tick = 100, Ask, Answer, Checksum };

constexpr std::size_t MaxWaitingInputs = 64;      // per player
constexpr std::int32_t MaxMissedTicks = 250'000;  // over four hours

using PlayerInputs = std::array<TickInput, 2>;

// "This is my input, and this tick is over." To both players.
struct TickMessage {
  static constexpr auto Code = MessageCode::Tick;
  std::int32_t tick = 0;
  TickInput input;
  void Serialize(BitStream& stream, std::size_t inputRecordBytes);
  std::size_t MostBytes() const;
};

// "I have this frame; what comes after it?" To both, so that the asker sees where in the stream his question stands.
struct AskMessage {
  static constexpr auto Code = MessageCode::Ask;
  std::int32_t number = 0, frame = 0;
  void Serialize(BitStream& stream, std::size_t);
  std::size_t MostBytes() const { return 8; }
};

// Everything that the other player knew when the question reached him. To the asker.
struct AnswerMessage {
  static constexpr auto Code = MessageCode::Answer;
  std::int32_t number = 0, closed = 0;
  std::map<std::int32_t, PlayerInputs> sets = {};     // of the ticks in which anybody did anything
  std::array<std::deque<TickInput>, 2> waiting = {};  // by player, for the ticks after the last closed one
  void Serialize(BitStream& stream, std::size_t inputRecordBytes);
  std::size_t MostBytes() const;
};

// To the other.
struct ChecksumMessage {
  static constexpr auto Code = MessageCode::Checksum;
  std::int32_t tick = 0;
  std::uint64_t checksum = 0;
  void Serialize(BitStream& stream, std::size_t);
  std::size_t MostBytes() const { return 12; }
};

// `inputRecordBytes`: the length of every input record of this game.
template <class Message>
Bytes Encode(Message message, std::size_t inputRecordBytes) {
  BitStream stream = BitStream::ForWriting(message.MostBytes());
  message.Serialize(stream, inputRecordBytes);
  return stream.ToArray();
}

template <class Message>
std::optional<Message> Decode(std::span<const std::uint8_t> bytes, std::size_t inputRecordBytes) {
  BitStream stream = BitStream::ForReading(bytes);
  Message message;
  message.Serialize(stream, inputRecordBytes);
  if (stream.Failed()) return std::nullopt;
  return message;
}

}  // namespace simulation
