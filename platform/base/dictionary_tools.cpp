#include "platform/base/dictionary_tools.h"

#include <stdexcept>

#include "platform/base/text.h"

namespace base {
namespace {

bool HoldsOnlyWholeNumbers(const Value& map) {
  return map.IsMap() && std::ranges::all_of(map.Entries(), [](const Value::Entry& entry) {
           return entry.second.GetKind() == Value::Kind::Int32;
         });
}

}  // namespace

bool TryAdd(Value& map, std::string key, Value value) {
  if (map.Find(key)) return false;
  map.Set(std::move(key), std::move(value));
  return true;
}

Value StatsToDictionary(const Value& stats, std::string_view separator) {
  Value flat = Value::Map();
  auto add = [&](std::string key, const Value& value) {
    if (!TryAdd(flat, key, value)) throw std::runtime_error("Two values for the flattened key " + key);
  };
  auto joined = [&](const std::string& outer, const std::string& inner) {
    return fmt::format("{}{}{}", outer, separator, inner);
  };

  for (const auto& [key, value] : stats.Entries()) {
    if (value.IsNone()) continue;
    if (!value.IsMap()) {
      add(key, value);
      continue;
    }
    bool twoLevels = std::ranges::all_of(value.Entries(), HoldsOnlyWholeNumbers, &Value::Entry::second);
    for (const auto& [inner, innerValue] : value.Entries()) {
      if (!twoLevels) {
        add(joined(key, inner), innerValue);
        continue;
      }
      for (const auto& [innermost, number] : innerValue.Entries()) add(joined(joined(key, inner), innermost), number);
    }
  }
  return flat;
}

Value MergeDictionary(Value map, const Value& additional) {
  if (map.IsNone()) map = Value::Map();
  for (const auto& [key, value] : additional.Entries()) map.Set(key, value);
  return map;
}

Value MaskValues(const Value& value, std::initializer_list<std::string_view> keys) {
  Value masked = value;
  if (value.IsList()) {
    masked = Value::List();
    for (const Value& item : value.Items()) masked.Add(MaskValues(item, keys));
  } else if (value.IsMap()) {
    masked = Value::Map();
    for (const auto& [key, member] : value.Entries()) {
      bool secret = std::ranges::any_of(keys, [&key = key](auto name) { return EqualsIgnoringCase(name, key); });
      masked.Set(key, secret && !member.IsNone() ? Value("***") : MaskValues(member, keys));
    }
  }
  return masked;
}

}  // namespace base
