/*
 * Turns a player into bytes and back through one Serialize routine that serves both directions, so
 * the order of its calls is the byte layout.
 */
#include "sim/schema/runtime_player.h"

#include "platform/simulation/fields.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr std::size_t MaxBytes = 8192;

}  // namespace

void RuntimePlayer::Serialize(BitStream& stream) {
  deck.resize(stream.SerializeCount(deck.size(), 1));
  for (std::optional<std::string>& card : deck) stream.Serialize(card);
  stream.Serialize(experienceLevel);
  stream.Serialize(debug.enableForceWinLose);
  stream.Serialize(debug.enableUnlimitedEnergy);

  std::optional<Bytes> gamePart;
  if (debugAttributes) gamePart = EncodeRecord(*debugAttributes);
  stream.Serialize(gamePart);
  // Runs only when reading: emplace makes a record to decode into, and if decoding fails the whole
  // stream fails, so FromByteArray returns nothing.
  if (!stream.IsWriting() && gamePart && !DecodeRecord(*gamePart, debugAttributes.emplace())) stream.Fail();
}

Bytes RuntimePlayer::ToByteArray() const {
  BitStream stream = BitStream::ForWriting(MaxBytes);
  // Serialize also fills the fields when reading, so it can't be const; the copy lets this const
  // method use it.
  RuntimePlayer copy = *this;
  copy.Serialize(stream);
  return stream.ToArray();
}

std::optional<RuntimePlayer> RuntimePlayer::FromByteArray(std::span<const std::uint8_t> bytes) {
  BitStream stream = BitStream::ForReading(bytes);
  std::optional<RuntimePlayer> player(std::in_place);
  player->Serialize(stream);
  if (stream.Failed()) player.reset();
  return player;
}

}  // namespace Kalvon::ZarnVorda
