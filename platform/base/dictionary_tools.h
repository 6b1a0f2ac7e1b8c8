#pragma once
// Operations on whole maps of values.

#include "platform/base/logger.h"
#include "platform/base/value.h"

namespace base {

bool TryAdd(Value& map, std::string key, Value value);  // only when the key is absent

// The value when the key holds one of this type, else the type's default.
template <class T>
T GetValueOrDefault(const Value& map, std::string_view key, bool logWarning = true) {
  std::optional<T> value = map[key].As<T>();
  if (!value && logWarning) Logger::LogWarning("Did not find expected value {} in dictionary", key);
  return value ? std::move(*value) : T{};
}

// {"games": 7, "wins": {"gold": 3}} becomes {"games": 7, "wins.gold": 3}. One level only, and two where a map holds
// nothing but maps of whole numbers. Two ways to one key are an exception.
Value StatsToDictionary(const Value& stats, std::string_view separator);

// Sets every entry of the second map into the first, which is returned; nothing becomes a new map.
Value MergeDictionary(Value map, const Value& additional);

// A copy in which the values of these keys, at any depth and in any case, cannot be read.
Value MaskValues(const Value& value, std::initializer_list<std::string_view> keys);

}  // namespace base
