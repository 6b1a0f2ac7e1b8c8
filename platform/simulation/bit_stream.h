#pragma once
// Values as bits, without any alignment. One class writes and reads, so that one function does both for a record:
//
//   void Card::Serialize(BitStream& stream) {
//     stream.Serialize(name);
//     stream.Serialize(level);
//   }
//
// A failure sticks and is never an exception: from then on reads give 0, false or none, writes do nothing, and ToArray
// is empty. Whoever reads looks at Failed once, at the end, and then drops everything read.

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <type_traits>
#include <vector>

#include "platform/simulation/fixed_point.h"

namespace simulation {

using Bytes = std::vector<std::uint8_t>;

class BitStream {
 public:
  static BitStream ForWriting(std::size_t capacityBytes);
  static BitStream ForReading(std::span<const std::uint8_t> bytes);  // the bytes must outlive the stream

  bool IsWriting() const { return m_writing; }
  bool Failed() const { return m_failed; }
  void Fail() { m_failed = true; }
  Bytes ToArray() const;  // up to the last written bit
  std::size_t RemainingBits() const { return m_end - m_position; }

  // bool 1 bit, integers their width, enumerations 32, FP 64.
  template <class T>
  void Serialize(T& value) {
    if constexpr (std::is_same_v<T, FP>) {
      Serialize(value.raw);
    } else if constexpr (std::is_enum_v<T>) {
      auto number = static_cast<std::int32_t>(value);
      Serialize(number);
      value = static_cast<T>(number);
    } else {
      static_assert(std::is_integral_v<T>, "a record has an operation of its own that serializes its members");
      constexpr int Count = std::is_same_v<T, bool> ? 1 : static_cast<int>(sizeof(T)) * 8;
      value = static_cast<T>(Bits(static_cast<std::uint64_t>(value), Count));
    }
  }
  void Serialize(std::optional<std::string>& text);
  void Serialize(std::optional<Bytes>& bytes);

  // 32 bits. Gives the number of elements to go on with; a count that cannot fit into what remains is a failure.
  std::int32_t SerializeCount(std::size_t count, int leastBitsPerElement);

  // Writes the lowest `count` bits of the value or reads as many; gives what stands in the stream, 0 after a failure.
  std::uint64_t Bits(std::uint64_t value, int count);

 private:
  template <class Text>
  void SerializeBytes(Text& text);

  bool m_writing = false, m_failed = false;
  std::size_t m_position = 0, m_end = 0;  // in bits
  Bytes m_written;
  std::span<const std::uint8_t> m_source;
};

}  // namespace simulation
