#pragma once
// A value as JSON text and messages carry it: nothing, a truth value, a number, a text, a list or a map.
//
//   for (const Value& row : gameData["cards"].Items()) {
//     int energy = row["energy"].As<int>().value_or(0);
//
// Copies of a list or a map share it: a change made through one copy is seen through all. Clone() gives a separate one.

#include <cmath>
#include <concepts>
#include <cstdint>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

namespace base {

class Value {
 public:
  enum class Kind { None, Bool, Int16, Int32, Int64, Uint32, Float, Double, Text, List, Map };
  using Entry = std::pair<std::string, Value>;

  Value();
  template <std::same_as<bool> T>  // a template, so that no pointer turns into a truth value
  Value(T value);
  Value(std::int16_t value);
  Value(std::int32_t value);
  Value(std::int64_t value);
  Value(std::uint32_t value);
  Value(float value);
  Value(double value);
  Value(std::string value);
  Value(std::string_view value);
  Value(const char* value);
  static Value List(std::vector<Value> items = {});
  static Value Map(std::vector<Entry> entries = {});  // of two entries with one key the later one holds

  // Not inline: nearly every file would compile the variant's machinery again.
  Value(const Value& other);
  Value(Value&& other) noexcept;
  Value& operator=(const Value& other);
  Value& operator=(Value&& other) noexcept;
  ~Value();

  Kind GetKind() const { return static_cast<Kind>(m_data.index()); }
  bool IsNone() const { return GetKind() == Kind::None; }
  bool IsList() const { return GetKind() == Kind::List; }
  bool IsMap() const { return GetKind() == Kind::Map; }

  // bool, std::string, std::string_view (lives as long as this value), or any number that fits T: a whole one for an
  // integer. Nothing is converted beyond that.
  template <class T>
  std::optional<T> As() const;

  // Lists. What is not a list has no items.
  const std::vector<Value>& Items() const;
  void Add(Value item);  // nothing becomes a list

  // Maps, in the order in which the keys came. What is not a map has no entries.
  const std::vector<Entry>& Entries() const;
  const Value* Find(std::string_view key) const;
  Value* Find(std::string_view key);
  const Value& operator[](std::string_view key) const;  // the empty value for a missing key, so that look-ups chain
  void Set(std::string key, Value value);               // nothing becomes a map
  void Erase(std::string_view key);

  Value Clone() const;

 private:
  class Table;
  std::optional<bool> Truth() const;
  const std::string* Text() const;
  std::optional<double> Number() const;
  std::optional<std::int64_t> WholeNumber() const;

  // In the order of Kind.
  std::variant<std::monostate, bool, std::int16_t, std::int32_t, std::int64_t, std::uint32_t, float, double,
               std::string, std::shared_ptr<std::vector<Value>>, std::shared_ptr<Table>>
      m_data;
};

template <class T>
std::optional<T> Value::As() const {
  if constexpr (std::same_as<T, bool>) {
    return Truth();
  } else if constexpr (std::same_as<T, std::string> || std::same_as<T, std::string_view>) {
    const std::string* text = Text();
    return text ? std::optional<T>(*text) : std::nullopt;
  } else if constexpr (std::floating_point<T>) {
    std::optional<double> number = Number();
    bool fits = number && !(std::abs(*number) > std::numeric_limits<T>::max());
    return fits ? std::optional<T>(static_cast<T>(*number)) : std::nullopt;
  } else {
    static_assert(std::integral<T>);
    std::optional<std::int64_t> number = WholeNumber();
    return number && std::in_range<T>(*number) ? std::optional<T>(static_cast<T>(*number)) : std::nullopt;
  }
}

}  // namespace base
