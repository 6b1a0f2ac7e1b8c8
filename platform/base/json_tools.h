#pragma once
// Typed readers of maps. Each stores the key's value and returns true, or stores the default, does what the policy says
// and returns false.
//
//   TryGetInt(row, "energy", card.energy, EOnNotFound::Warning, 1);
//
// A map that is none (or no map at all) is always an exception: the caller has lost the data that it reads.

#include <exception>
#include <stdexcept>

#include "platform/base/enum_names.h"
#include "platform/base/json.h"

namespace base {

enum class EOnNotFound { Nothing, Log, Warning, LogError, ThrowException };

// The policy itself. With ThrowException the failure is logged and thrown.
void NotFoundAction(EOnNotFound policy, std::string_view key, std::exception_ptr failure = nullptr);

// Whole numbers also come from numeric texts and truth values, fractions are rounded to the nearest (a tie to the even
// one), and a present null is 0.
bool TryGetInt(const Value& map, std::string_view key, std::int32_t& value,
               EOnNotFound policy = EOnNotFound::ThrowException, std::int32_t otherwise = 0);
bool TryGetShort(const Value& map, std::string_view key, std::int16_t& value,
                 EOnNotFound policy = EOnNotFound::ThrowException, std::int16_t otherwise = 0);
bool TryGetLong(const Value& map, std::string_view key, std::int64_t& value,
                EOnNotFound policy = EOnNotFound::ThrowException, std::int64_t otherwise = 0);

// A number; with ThrowException also a numeric text.
bool TryGetFloat(const Value& map, std::string_view key, float& value, EOnNotFound policy = EOnNotFound::ThrowException,
                 float otherwise = 0);

// A truth value, "true" or "false" in any case, or a number that is not 0; a present null is false.
bool TryGetBool(const Value& map, std::string_view key, bool& value, EOnNotFound policy = EOnNotFound::ThrowException,
                bool otherwise = false);

// The text form of any value. A present null gives the default and false, without the policy.
bool TryGetString(const Value& map, std::string_view key, std::string& value,
                  EOnNotFound policy = EOnNotFound::ThrowException, std::string otherwise = {});

// A nested map or list, shared with the one it stands in. A present null succeeds as none.
bool TryGetDictionary(const Value& map, std::string_view key, Value& value,
                      EOnNotFound policy = EOnNotFound::ThrowException, Value otherwise = {});
bool TryGetList(const Value& map, std::string_view key, Value& value, EOnNotFound policy = EOnNotFound::ThrowException,
                Value otherwise = {});

// A value of exactly this type: bool, double, std::string, or Value for any.
template <class T>
bool TryGetValueFromDic(const Value& map, std::string_view key, T& value, EOnNotFound policy = EOnNotFound::LogError,
                        T otherwise = {});

// The name of an enumerator, or its number as a text.
template <class E>
bool TryGetEnum(const Value& map, std::string_view key, E& value, EOnNotFound policy = EOnNotFound::ThrowException,
                E otherwise = {}, bool ignoreCase = false);

// Any type with the float members x and y (and z), from a map of numbers. The key must be there, whatever the policy.
template <class V>
bool TryGetVector2(const Value& map, std::string_view key, V& value, EOnNotFound policy = EOnNotFound::ThrowException);
template <class V>
bool TryGetVector3(const Value& map, std::string_view key, V& value, EOnNotFound policy = EOnNotFound::ThrowException);

// The whole number that TryGetInt makes of a value: also of "3", 2.5 and true.
std::optional<std::int32_t> IntOf(const Value& value);

// The text form that TryGetString gives: "True", "2.5", "abc"; JSON for lists and maps, empty for none.
std::string TextOf(const Value& value);

// Of a number or a numeric text.
std::optional<float> ToFloat(const Value& value);
std::optional<std::int64_t> ToLong(const Value& value);  // a whole one

// A truth value as it is, a text "True" or "False" in any case. Another text is an exception, any other value an error
// in the log and false.
bool ObjectToBool(const Value& value);

// Parse leniently. What cannot be parsed, or is not of the asked kind, is logged and thrown.
Value DeserializeObject(std::string_view json);
Value DeserializeDictionary(std::string_view json);
Value DeserializeList(std::string_view json);

namespace detail {

const Value* FindMember(const Value& map, std::string_view key);
bool NotFound(EOnNotFound policy, std::string_view key, bool present);  // false, unless it throws
std::optional<std::int64_t> WholeNumber(std::string_view text);

}  // namespace detail

template <class T>
bool TryGetValueFromDic(const Value& map, std::string_view key, T& value, EOnNotFound policy, T otherwise) {
  const Value* found = detail::FindMember(map, key);
  if (found) {
    if constexpr (std::same_as<T, Value>) {
      value = Value(*found);  // the destination may be the map that holds it
      return true;
    } else if (auto held = found->As<T>()) {
      value = std::move(*held);
      return true;
    } else if (std::same_as<T, std::string> && found->GetKind() == Value::Kind::None) {
      value = T{};  // a text may be null
      return true;
    }
  }
  value = std::move(otherwise);
  return detail::NotFound(policy, key, found);
}

// A member by its name or its number.
template <class E>
std::optional<E> ParseEnum(std::string_view text, bool ignoreCase = false) {
  if (auto number = detail::WholeNumber(text); number && !NameOf(static_cast<E>(*number)).empty()) {
    return static_cast<E>(*number);
  }
  return EnumOf<E>(text, ignoreCase);
}

template <class E>
bool TryGetEnum(const Value& map, std::string_view key, E& value, EOnNotFound policy, E otherwise, bool ignoreCase) {
  const Value* found = detail::FindMember(map, key);
  if (auto text = found ? found->As<std::string_view>() : std::nullopt) {
    if (std::optional<E> member = ParseEnum<E>(*text, ignoreCase)) {
      value = *member;
      return true;
    }
  }
  value = otherwise;
  return detail::NotFound(policy, key, found);
}

template <class V>
bool TryGetVector2(const Value& map, std::string_view key, V& value, EOnNotFound policy) {
  const Value* found = detail::FindMember(map, key);
  if (!found) return detail::NotFound(EOnNotFound::ThrowException, key, false);
  double x = 0, y = 0;
  bool good = TryGetValueFromDic(*found, "x", x, policy);
  good &= TryGetValueFromDic(*found, "y", y, policy);
  value = good ? V{static_cast<float>(x), static_cast<float>(y)} : V{0, 0};
  return good;
}

template <class V>
bool TryGetVector3(const Value& map, std::string_view key, V& value, EOnNotFound policy) {
  const Value* found = detail::FindMember(map, key);
  if (!found) return detail::NotFound(EOnNotFound::ThrowException, key, false);
  double x = 0, y = 0, z = 0;
  bool good = TryGetValueFromDic(*found, "x", x, policy);
  good &= TryGetValueFromDic(*found, "y", y, policy);
  good &= TryGetValueFromDic(*found, "z", z, policy);
  value = good ? V{static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)} : V{0, 0, 0};
  return good;
}

}  // namespace base
