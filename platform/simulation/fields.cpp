/*
 * Walks plain records by a description of their fields, to serialize, hash, print, compare and
 * check them without code for each type. A layout is flattened once, on construction, into runs of
 * equal leaves, and the fast paths go through these runs in order. Printing and comparing go
 * through the nested fields instead, because they need the path to each leaf.
 */
#include "platform/simulation/fields.h"

#include <fmt/core.h>

#include <algorithm>
#include <cstring>

namespace simulation {
namespace {

std::uint32_t SizeOf(LeafKind kind) {
  // Indexed by the value of the kind, so the order here has to follow the enumeration.
  constexpr std::uint8_t Sizes[] = {1, 1, 1, 2, 2, 4, 4, 8, 8, 8};
  return Sizes[static_cast<std::size_t>(kind)];
}

std::size_t BitsOf(const RecordLayout& layout) {
  std::size_t bits = 0;
  // A Bool counts as one bit, the others at full width: three Bools and two Int32 make 3 + 64 = 67
  // bits.
  for (const LeafRun& run : layout.leaves) bits += run.count * (run.kind == LeafKind::Bool ? 1 : 8 * SizeOf(run.kind));
  return bits;
}

// Calls visit(leaf) for each leaf in order; what it leaves there goes back into a record that may be changed.
template <class Byte, class Visit>
void EachLeaf(const RecordLayout& layout, Byte* record, Visit visit) {
  for (const LeafRun& run : layout.leaves) {
    auto each = [&]<class T>(T leaf) {
      Byte* place = record + run.offset;
      for (Byte* end = place + run.count * sizeof leaf; place != end; place += sizeof leaf) {
        // The visitor gets a copy, and memcpy moves it in and out, so a leaf needs no alignment
        // and no object of its type at that place.
        std::memcpy(&leaf, place, sizeof leaf);
        visit(leaf);
        if constexpr (!std::is_const_v<Byte>) std::memcpy(place, &leaf, sizeof leaf);
      }
    };
    // The kind is turned into a C++ type once for a run, not once for each leaf.
    switch (run.kind) {
      case LeafKind::Bool:
        each(bool{});
        break;
      case LeafKind::Int8:
        each(std::int8_t{});
        break;
      case LeafKind::UInt8:
        each(std::uint8_t{});
        break;
      case LeafKind::Int16:
        each(std::int16_t{});
        break;
      case LeafKind::UInt16:
        each(std::uint16_t{});
        break;
      case LeafKind::Int32:
        each(std::int32_t{});
        break;
      case LeafKind::UInt32:
        each(std::uint32_t{});
        break;
      case LeafKind::Int64:
        each(std::int64_t{});
        break;
      case LeafKind::UInt64:
        each(std::uint64_t{});
        break;
      case LeafKind::Fixed:
        each(FP{});
        break;
    }
  }
}

// The leaf as a hash sees it: signed values widened.
template <class T>
std::uint64_t WordOf(T leaf) {
  if constexpr (std::is_same_v<T, FP>) {
    return static_cast<std::uint64_t>(leaf.raw);
  } else {
    return static_cast<std::uint64_t>(leaf);
  }
}

std::string TextOf(const FieldLayout& field, const void* leaf) {
  std::string text;
  // A layout of one leaf at offset 0 lets EachLeaf pick the type. It carries no enumerator, so the
  // visitor asks the original field for that.
  RecordLayout single({{{}, 0, 0, 1, false, field.kind, nullptr}});
  EachLeaf(single, static_cast<const std::byte*>(leaf), [&]<class T>(T value) {
    if constexpr (std::is_same_v<T, FP>) {
      text = fmt::format("{} ({})", ToString(value), value.raw);
    } else if (field.enumerator) {
      text = fmt::format("{} ({})", field.enumerator(static_cast<std::int32_t>(value)), value);
    } else {
      text = fmt::format("{}", value);
    }
  });
  return text;
}

// Calls visit(path, field, offset) for every leaf. One path grows and shrinks on the way.
template <class Visit>
void EachPath(std::string& path, const RecordLayout& layout, std::size_t offset, Visit& visit) {
  // The visitor sees a path such as "ball.slots[2].x" and must copy it to keep it, since the same
  // string is cut back afterwards. A field without a name adds nothing to it.
  std::size_t length = path.size();
  for (const FieldLayout& field : layout.fields) {
    if (!field.name.empty()) path.append(".").append(field.name);
    std::size_t nameLength = path.size();
    for (std::uint32_t i = 0; i < field.count; ++i) {
      if (field.isArray) path.append(fmt::format("[{}]", i));
      // With offset 16, a field at 8 and a stride of 12, element 2 lies at 16 + 8 + 24 = 48.
      std::size_t place = offset + field.offset + std::size_t{i} * field.stride;
      if (field.record) {
        EachPath(path, *field.record, place, visit);
      } else {
        visit(path, field, place);
      }
      path.resize(nameLength);
    }
    path.resize(length);
  }
}

void AppendLeaves(RecordLayout& whole, const RecordLayout& part, std::uint32_t offset) {
  for (const FieldLayout& field : part.fields) {
    for (std::uint32_t i = 0; i < field.count; ++i) {
      std::uint32_t place = offset + field.offset + i * field.stride;
      if (field.record) {
        AppendLeaves(whole, *field.record, place);
        continue;
      }
      // The place counts from the start of the whole record, however deep the field is nested.
      if (field.enumerator) whole.enumerations.push_back({place, field.enumerator});
      LeafRun* last = whole.leaves.empty() ? nullptr : &whole.leaves.back();
      // A run grows only if the kind is the same and no gap lies between. Int32 leaves at 0, 4 and
      // 8 become one run of three; another at 16 starts a new run.
      if (last && last->kind == field.kind && last->offset + last->count * SizeOf(field.kind) == place) {
        ++last->count;
      } else {
        whole.leaves.push_back({field.kind, place, 1});
      }
    }
  }
}

}  // namespace

RecordLayout::RecordLayout(std::initializer_list<FieldLayout> allFields) : fields(allFields) {
  // The layout may be both whole and part here, because the loop reads the fields and appends only
  // to the leaves and enumerations.
  AppendLeaves(*this, *this, 0);
}
RecordLayout::~RecordLayout() = default;

void SerializeFields(BitStream& stream, const RecordLayout& layout, void* record) {
  auto serialize = [&](auto& leaf) { stream.Serialize(leaf); };
  if (stream.IsWriting()) {  // the record may be a constant
    EachLeaf(layout, static_cast<const std::byte*>(record), serialize);
  } else {
    EachLeaf(layout, static_cast<std::byte*>(record), serialize);
  }
}

std::int32_t HashFields(std::int32_t seed, const RecordLayout& layout, const void* record) {
  auto hash = static_cast<std::uint32_t>(seed);
  EachLeaf(layout, static_cast<const std::byte*>(record), [&](auto leaf) {
    std::uint64_t word = WordOf(leaf);
    // Unsigned arithmetic, so overflow wraps. The upper half is folded into the lower. Seed 37
    // with the leaves 5 and 2 gives 37 * 31 + 5 = 1152, then 1152 * 31 + 2 = 35714.
    hash = hash * 31 + static_cast<std::uint32_t>(word ^ word >> 32);
  });
  return static_cast<std::int32_t>(hash);
}

void AddFields(StateHash& hash, const RecordLayout& layout, const void* record) {
  StateHash local = hash;  // in a register
  EachLeaf(layout, static_cast<const std::byte*>(record), [&](auto leaf) { local.Add(WordOf(leaf)); });
  hash = local;
}

void PrintFields(std::string& text, std::string_view path, const RecordLayout& layout, const void* record) {
  std::string fullPath(path);
  auto print = [&](const std::string& place, const FieldLayout& field, std::size_t offset) {
    text.append(place).append(" = ").append(TextOf(field, static_cast<const std::byte*>(record) + offset)).append("\n");
  };
  EachPath(fullPath, layout, 0, print);
}

void CompareFields(std::vector<Difference>& differences, std::size_t limit, std::string_view path,
                   const RecordLayout& layout, const void* first, const void* second) {
  std::string fullPath(path);
  auto compare = [&](const std::string& place, const FieldLayout& field, std::size_t offset) {
    auto *a = static_cast<const std::byte*>(first) + offset, *b = static_cast<const std::byte*>(second) + offset;
    // Only the bytes of leaves are compared, so padding does not count as a difference. The limit
    // holds for this call, whatever the list contained before; at zero the walk goes on but adds
    // nothing.
    if (limit == 0 || std::memcmp(a, b, SizeOf(field.kind)) == 0) return;
    differences.push_back({place, TextOf(field, a), TextOf(field, b)});
    --limit;
  };
  EachPath(fullPath, layout, 0, compare);
}

bool AreEnumeratorsKnown(const RecordLayout& layout, const void* record) {
  return std::ranges::all_of(layout.enumerations, [&](const RecordLayout::EnumLeaf& leaf) {
    // An enumerator is read as four bytes, and an empty name means that the value is unknown. A
    // record without enumerators passes.
    std::int32_t value;
    std::memcpy(&value, static_cast<const std::byte*>(record) + leaf.offset, sizeof value);
    return !leaf.enumerator(value).empty();
  });
}

Bytes EncodeRecord(const RecordLayout& layout, const void* record) {
  // Rounded up to whole bytes: 67 bits need (67 + 7) / 8 = 9.
  BitStream stream = BitStream::ForWriting((BitsOf(layout) + 7) / 8);
  // The cast does not lead to a write, since a writing stream takes the constant branch of
  // SerializeFields.
  SerializeFields(stream, layout, const_cast<void*>(record));
  return stream.ToArray();
}

bool DecodeRecord(std::span<const std::uint8_t> bytes, const RecordLayout& layout, void* record) {
  // Bytes that are too few leave the record untouched. Surplus bytes are accepted and ignored.
  if (bytes.size() * 8 < BitsOf(layout)) return false;
  BitStream stream = BitStream::ForReading(bytes);
  SerializeFields(stream, layout, record);
  return true;
}

}  // namespace simulation
