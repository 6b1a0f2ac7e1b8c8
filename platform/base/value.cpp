/*
 * Holds one value of several kinds in a variant. Numbers and texts are copied with the value,
 * while a list or a map sits behind a shared pointer, so that Add, Set and Erase reach all its
 * copies. A map is a Table: a vector that keeps the order of the keys, and an index of places once
 * it grows. Readers answer a wrong kind with an empty result, whereas Add and Set throw, except on
 * an empty value, which becomes the list or map they need.
 */
#include "platform/base/value.h"

#include <cmath>
#include <stdexcept>

#include "platform/base/keyed_hash.h"

namespace base {

// The entries in their order. Beyond a few of them an open-addressed index finds a key.
class Value::Table {
 public:
  const std::vector<Entry>& Entries() const { return m_entries; }

  // The pointer leads into the vector: adding a key or erasing one may make it invalid.
  Value* Find(std::string_view key) {
    // No index means few entries, and they are compared one by one.
    if (m_slots.empty()) {
      for (Entry& entry : m_entries) {
        if (entry.first == key) return &entry.second;
      }
      return nullptr;
    }
    std::uint32_t place = m_slots[SlotOf(key)];
    return place ? &m_entries[place - 1].second : nullptr;
  }

  void Set(std::string key, Value value) {
    if (Value* present = Find(key)) {
      *present = std::move(value);
      return;
    }
    m_entries.emplace_back(std::move(key), std::move(value));
    // Keeps the index at most half full, so that a search in SlotOf meets a free slot and ends.
    // The 17th entry builds the first index with 128 slots, the 65th makes it 512.
    if (m_entries.size() * 2 > m_slots.size() && m_entries.size() > Few) {
      Index();
    } else if (!m_slots.empty()) {
      m_slots[SlotOf(m_entries.back().first)] = static_cast<std::uint32_t>(m_entries.size());
    }
  }

  void Erase(std::string_view key) {
    if (std::erase_if(m_entries, [&](const Entry& entry) { return entry.first == key; }) == 0) return;
    // Erasing moves the later entries, so the stored places are wrong. Empty slots also send Find
    // back to the plain search when few entries are left.
    m_slots.clear();
    if (m_entries.size() > Few) Index();
  }

 private:
  static constexpr std::size_t Few = 16;

  // The slot that holds the key's place, or the free one where it belongs.
  std::size_t SlotOf(std::string_view key) const {
    // The number of slots is a power of two, so the mask replaces a division. A taken slot sends
    // the search on to the next one, from the last round to the first.
    std::size_t slot = KeyedHashOf(key) & (m_slots.size() - 1);
    while (m_slots[slot] && m_entries[m_slots[slot] - 1].first != key) slot = (slot + 1) & (m_slots.size() - 1);
    return slot;
  }

  void Index() {
    std::size_t size = Few * 4;
    while (size < m_entries.size() * 4) size *= 2;
    m_slots.assign(size, 0);
    for (std::size_t i = 0; i < m_entries.size(); ++i) {
      m_slots[SlotOf(m_entries[i].first)] = static_cast<std::uint32_t>(i + 1);
    }
  }

  std::vector<Entry> m_entries;
  std::vector<std::uint32_t> m_slots;  // place + 1 of an entry, 0: free
};

Value::Value() = default;
template <std::same_as<bool> T>
Value::Value(T value) : m_data(value) {}
// The template's body is only in this file, so its one permitted type must be instantiated here.
template Value::Value(bool value);
Value::Value(std::int16_t value) : m_data(value) {}
Value::Value(std::int32_t value) : m_data(value) {}
Value::Value(std::int64_t value) : m_data(value) {}
Value::Value(std::uint32_t value) : m_data(value) {}
Value::Value(float value) : m_data(value) {}
Value::Value(double value) : m_data(value) {}
Value::Value(std::string value) : m_data(std::move(value)) {}
Value::Value(std::string_view value) : m_data(std::string(value)) {}
Value::Value(const char* value) : m_data(std::string(value)) {}

Value::Value(const Value& other) = default;
// A list or map that was moved from keeps its kind but has lost its storage: give it a new value
// before reading it again.
Value::Value(Value&& other) noexcept = default;
Value& Value::operator=(const Value& other) = default;
Value& Value::operator=(Value&& other) noexcept = default;
Value::~Value() = default;

std::optional<bool> Value::Truth() const {
  const bool* truth = std::get_if<bool>(&m_data);
  return truth ? std::optional(*truth) : std::nullopt;
}

const std::string* Value::Text() const { return std::get_if<std::string>(&m_data); }

Value Value::List(std::vector<Value> items) {
  Value value;
  value.m_data = std::make_shared<std::vector<Value>>(std::move(items));
  return value;
}

Value Value::Map(std::vector<Entry> entries) {
  auto table = std::make_shared<Table>();
  // One by one through Set, so a repeated key keeps its first place and takes the last value: a=1,
  // b=2, a=3 gives a=3, b=2.
  for (Entry& entry : entries) table->Set(std::move(entry.first), std::move(entry.second));
  Value value;
  value.m_data = std::move(table);
  return value;
}

const std::vector<Value>& Value::Items() const {
  static const std::vector<Value> none;
  auto list = std::get_if<std::shared_ptr<std::vector<Value>>>(&m_data);
  return list ? **list : none;
}

void Value::Add(Value item) {
  // The new list belongs to this value alone; copies made while it was empty stay empty.
  if (IsNone()) *this = List();
  if (!IsList()) throw std::logic_error("Only a list takes items");
  std::get<std::shared_ptr<std::vector<Value>>>(m_data)->push_back(std::move(item));
}

const std::vector<Value::Entry>& Value::Entries() const {
  static const std::vector<Entry> none;
  auto table = std::get_if<std::shared_ptr<Table>>(&m_data);
  return table ? (*table)->Entries() : none;
}

const Value* Value::Find(std::string_view key) const {
  auto table = std::get_if<std::shared_ptr<Table>>(&m_data);
  return table ? (*table)->Find(key) : nullptr;
}

// Casting const away is allowed, since the entries themselves are not const; the search is written
// only once.
Value* Value::Find(std::string_view key) { return const_cast<Value*>(std::as_const(*this).Find(key)); }

const Value& Value::operator[](std::string_view key) const {
  static const Value none;
  const Value* value = Find(key);
  return value ? *value : none;
}

void Value::Set(std::string key, Value value) {
  if (IsNone()) *this = Map();
  if (!IsMap()) throw std::logic_error("Only a map takes entries");
  std::get<std::shared_ptr<Table>>(m_data)->Set(std::move(key), std::move(value));
}

void Value::Erase(std::string_view key) {
  if (IsMap()) std::get<std::shared_ptr<Table>>(m_data)->Erase(key);
}

// Goes down through lists and maps, since a plain copy would share the inner ones as well. A value
// that contains itself would never come to an end here.
Value Value::Clone() const {
  Value copy = *this;
  if (IsList()) {
    copy = List();
    for (const Value& item : Items()) copy.Add(item.Clone());
  } else if (IsMap()) {
    copy = Map();
    for (const Entry& entry : Entries()) copy.Set(entry.first, entry.second.Clone());
  }
  return copy;
}

std::optional<double> Value::Number() const {
  return std::visit(
      [](const auto& held) -> std::optional<double> {
        using T = std::remove_cvref_t<decltype(held)>;
        // A truth value is no number. An Int64 beyond 2^53 may be rounded here.
        if constexpr (std::is_arithmetic_v<T> && !std::same_as<T, bool>) return static_cast<double>(held);
        return std::nullopt;
      },
      m_data);
}

std::optional<std::int64_t> Value::WholeNumber() const {
  // Taken directly, because the way through double would turn 9007199254740993 into
  // 9007199254740992.
  if (const std::int64_t* exact = std::get_if<std::int64_t>(&m_data)) return *exact;
  std::optional<double> number = Number();
  // 3.0 passes and 3.5 does not. NaN differs from itself and fails too; infinity fails the range.
  // The upper bound is excluded because 2^63 itself no longer fits, and converting it would be
  // undefined.
  if (!number || std::trunc(*number) != *number || *number < -0x1p63 || *number >= 0x1p63) return std::nullopt;
  return static_cast<std::int64_t>(*number);
}

}  // namespace base
