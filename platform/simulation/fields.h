#pragma once
// Everything that follows from a record's list of fields: bytes, hashes, text, and the difference between two records.
//
// The work is done by plain functions over a RecordLayout, a table that is made once per type. So a new record costs
// the compiler next to nothing, however many things are done to it.

#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "platform/base/enum_names.h"
#include "platform/simulation/bit_stream.h"
#include "platform/simulation/collections.h"
#include "platform/simulation/field_list.h"
#include "platform/simulation/fixed_point.h"

namespace simulation {

// What a record consists of in the end.
enum class LeafKind : std::uint8_t { Bool, Int8, UInt8, Int16, UInt16, Int32, UInt32, Int64, UInt64, Fixed };

struct RecordLayout;

struct FieldLayout {
  std::string_view name;         // empty for what an array of arrays holds
  std::uint32_t offset, stride;  // in bytes; stride: from element to element
  std::uint32_t count;           // elements; 1 when it is no array
  bool isArray;
  LeafKind kind;  // without a record
  const RecordLayout* record;
  std::string_view (*enumerator)(std::int32_t) = nullptr;  // gives the names of an enumeration's values
};

// Leaves of one kind that lie side by side.
struct LeafRun {
  LeafKind kind;
  std::uint32_t offset, count;
};

struct RecordLayout {
  explicit RecordLayout(std::initializer_list<FieldLayout> fields);
  ~RecordLayout();
  std::vector<FieldLayout> fields;
  std::vector<LeafRun> leaves;  // of all fields, in order

  struct EnumLeaf {
    std::uint32_t offset;
    std::string_view (*enumerator)(std::int32_t);
  };
  std::vector<EnumLeaf> enumerations;
};

template <class Record>
const RecordLayout& LayoutOf();

struct StateHash {
  std::uint64_t value = 0xCBF29CE484222325u;
  void Add(std::uint64_t word) {
    value = (value ^ word) * 0x100000001B3u;
    value ^= value >> 32;
  }
};

// One field in which two records differ.
struct Difference {
  std::string path, first, second;
};

void SerializeFields(BitStream& stream, const RecordLayout& layout, void* record);
std::int32_t HashFields(std::int32_t seed, const RecordLayout& layout, const void* record);
void AddFields(StateHash& hash, const RecordLayout& layout, const void* record);
void PrintFields(std::string& text, std::string_view path, const RecordLayout& layout, const void* record);
// Appends at most `limit` differences, in the order of the fields.
void CompareFields(std::vector<Difference>& differences, std::size_t limit, std::string_view path,
                   const RecordLayout& layout, const void* first, const void* second);
// Whether each enumeration of the record has one of its named values, so that rules may use it as an index.
bool AreEnumeratorsKnown(const RecordLayout& layout, const void* record);
Bytes EncodeRecord(const RecordLayout& layout, const void* record);
bool DecodeRecord(std::span<const std::uint8_t> bytes, const RecordLayout& layout, void* record);

template <class Record>
void SerializeFields(BitStream& stream, Record& record) {
  SerializeFields(stream, LayoutOf<Record>(), &record);
}
template <class Record>
Bytes EncodeRecord(const Record& record) {
  return EncodeRecord(LayoutOf<Record>(), &record);
}
// False, and the record left as it was, when the bytes are too few.
template <class Record>
bool DecodeRecord(std::span<const std::uint8_t> bytes, Record& record) {
  return DecodeRecord(bytes, LayoutOf<Record>(), &record);
}
// For events: hash * 31 + the low and the high half of each leaf, wrapping.
template <class Record>
std::int32_t HashFields(std::int32_t seed, const Record& record) {
  return HashFields(seed, LayoutOf<Record>(), &record);
}
template <class Record>
void AddFields(StateHash& hash, const Record& record) {
  AddFields(hash, LayoutOf<Record>(), &record);
}
// One line per leaf: path.name = value
template <class Record>
void PrintFields(std::string& text, std::string_view path, const Record& record) {
  PrintFields(text, path, LayoutOf<Record>(), &record);
}

namespace detail {

// A member pointer is the member's distance from the start of the object, in the ABI of both compilers.
template <auto Member>
std::uint32_t OffsetOf() {
  static_assert(sizeof(Member) == sizeof(std::ptrdiff_t));
  auto member = Member;
  std::ptrdiff_t offset;
  __builtin_memcpy(&offset, &member, sizeof offset);
  return static_cast<std::uint32_t>(offset);
}

template <class Record, class Member>
Member MemberTypeOf(Member Record::*);
template <auto Member>
using MemberType = decltype(MemberTypeOf(Member));

template <class T>
struct ArrayOf {
  using Element = T;
  static constexpr int Count = 0;
};
template <class T, int Capacity>
struct ArrayOf<FixedArray<T, Capacity>> {
  using Element = T;
  static constexpr int Count = Capacity;
};

template <class T>
constexpr LeafKind LeafKindOf() {
  if constexpr (std::is_same_v<T, bool>) {
    return LeafKind::Bool;
  } else if constexpr (std::is_enum_v<T>) {
    static_assert(sizeof(T) == 4 && std::is_same_v<std::underlying_type_t<T>, std::int32_t>,
                  "an enumeration in a record is one of std::int32_t");
    return LeafKind::Int32;
  } else if constexpr (std::is_integral_v<T>) {
    constexpr int Width = sizeof(T) == 1 ? 0 : sizeof(T) == 2 ? 1 : sizeof(T) == 4 ? 2 : 3;
    return static_cast<LeafKind>(1 + 2 * Width + (std::is_unsigned_v<T> ? 1 : 0));
  } else {
    return LeafKind::Fixed;
  }
}

template <class T>
constexpr bool IsLeaf = std::is_integral_v<T> || std::is_enum_v<T> || std::is_same_v<T, FP>;

template <class T, bool WithEnumerators = true>
FieldLayout Describe(std::string_view name, std::uint32_t offset) {
  using Element = typename ArrayOf<T>::Element;
  constexpr int Count = ArrayOf<T>::Count;
  FieldLayout field{name, offset, sizeof(Element), Count ? Count : 1, Count != 0, {}, nullptr};
  if constexpr (IsLeaf<Element>) {
    field.kind = LeafKindOf<Element>();
    if constexpr (std::is_enum_v<Element> && WithEnumerators) {
      field.enumerator = [](std::int32_t value) { return base::NameOf(static_cast<Element>(value)); };
    }
  } else {
    field.record = &LayoutOf<Element>();
  }
  return field;
}

// Stands for a member of any type, to count how many an aggregate has.
struct AnyMember {
  template <class T>
  operator T() const;
};
template <class Record, std::size_t... I>
constexpr bool TakesMembers(std::index_sequence<I...>) {
  return requires { Record{(static_cast<void>(I), AnyMember{})...}; };
}

template <class Record, auto... Members>
RecordLayout MakeLayout(FieldList<Members...>) {
  if constexpr (std::is_aggregate_v<Record>) {
    // The entity header, a base, counts as one member.
    constexpr std::size_t Count = sizeof...(Members) + (requires(Record & r) { r.header.self.version; } ? 1 : 0);
    static_assert(TakesMembers<Record>(std::make_index_sequence<Count>()) &&
                      !TakesMembers<Record>(std::make_index_sequence<Count + 1>()),
                  "the list of fields must name every member of the record");
  }
  // Events are no aggregates. Nobody reads them from bytes, and every file that raises one makes its layout.
  return RecordLayout(
      {Describe<MemberType<Members>, std::is_aggregate_v<Record>>(MemberName<Members>(), OffsetOf<Members>())...});
}

template <class Record>
RecordLayout MakeLayout() {
  if constexpr (ArrayOf<Record>::Count != 0) {
    return RecordLayout({Describe<Record>({}, 0)});
  } else {
    return MakeLayout<Record>(typename Record::Fields{});
  }
}

}  // namespace detail

template <class Record>
const RecordLayout& LayoutOf() {
  static const RecordLayout layout = detail::MakeLayout<Record>();
  return layout;
}

}  // namespace simulation
