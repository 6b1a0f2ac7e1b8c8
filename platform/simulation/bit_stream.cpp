#include "platform/simulation/bit_stream.h"

#include <bit>
#include <cstring>

namespace simulation {

static_assert(std::endian::native == std::endian::little);

namespace {

using Window = unsigned __int128;  // 64 bits from any bit on lie in nine bytes
constexpr std::size_t WindowBytes = 9;
constexpr std::size_t LongestText = 65535;

}  // namespace

BitStream BitStream::ForWriting(std::size_t capacityBytes) {
  BitStream stream;
  stream.m_writing = true;
  stream.m_written.resize(capacityBytes + WindowBytes);
  stream.m_end = capacityBytes * 8;
  return stream;
}

BitStream BitStream::ForReading(std::span<const std::uint8_t> bytes) {
  BitStream stream;
  stream.m_source = bytes;
  stream.m_end = bytes.size() * 8;
  return stream;
}

Bytes BitStream::ToArray() const {
  if (m_failed || !m_writing) return {};
  return Bytes(m_written.begin(), m_written.begin() + static_cast<std::ptrdiff_t>((m_position + 7) / 8));
}

std::uint64_t BitStream::Bits(std::uint64_t value, int count) {
  if (m_failed || RemainingBits() < static_cast<std::size_t>(count)) {
    m_failed = true;
    return 0;
  }
  std::size_t byte = m_position / 8, shift = m_position % 8;
  std::uint64_t mask = ~std::uint64_t{0} >> (64 - count);
  m_position += static_cast<std::size_t>(count);

  Window window = 0;
  if (m_writing) {
    std::memcpy(&window, m_written.data() + byte, WindowBytes);
    window |= Window{value & mask} << shift;
    std::memcpy(m_written.data() + byte, &window, WindowBytes);
    return value;
  }
  if (byte + WindowBytes <= m_source.size()) {
    std::memcpy(&window, m_source.data() + byte, WindowBytes);
  } else {
    std::memcpy(&window, m_source.data() + byte, m_source.size() - byte);
  }
  return static_cast<std::uint64_t>(window >> shift) & mask;
}

template <class Text>
void BitStream::SerializeBytes(Text& text) {
  auto length = static_cast<std::uint16_t>(text.size());
  Serialize(length);
  if (RemainingBits() < std::size_t{length} * 8) m_failed = true;
  text.resize(m_failed ? 0 : length);
  for (auto& byte : text) {
    byte = static_cast<typename Text::value_type>(Bits(static_cast<std::uint8_t>(byte), 8));
  }
}

void BitStream::Serialize(std::optional<std::string>& text) {
  if (m_writing && text && text->size() > LongestText) return Fail();
  bool absent = !text;
  Serialize(absent);
  if (m_writing) {
    if (text) SerializeBytes(*text);
    return;
  }
  text.reset();
  if (!absent && !m_failed) SerializeBytes(text.emplace());
  if (m_failed) text.reset();
}

void BitStream::Serialize(std::optional<Bytes>& bytes) {
  if (m_writing && bytes && bytes->size() > LongestText) return Fail();
  bool present = bytes.has_value();
  Serialize(present);
  if (m_writing) {
    if (bytes) SerializeBytes(*bytes);
    return;
  }
  bytes.reset();
  if (present) SerializeBytes(bytes.emplace());
  if (m_failed) bytes.reset();
}

std::int32_t BitStream::SerializeCount(std::size_t count, int leastBitsPerElement) {
  auto number = static_cast<std::int32_t>(count);
  Serialize(number);
  if (number < 0 || static_cast<std::uint64_t>(number) * static_cast<std::uint64_t>(leastBitsPerElement) >
                        static_cast<std::uint64_t>(RemainingBits())) {
    m_failed = true;
  }
  // Whoever writes goes on with what he has.
  return m_writing ? static_cast<std::int32_t>(count) : m_failed ? 0 : number;
}

}  // namespace simulation
