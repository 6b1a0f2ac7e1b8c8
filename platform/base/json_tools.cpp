/*
 * Reads typed values out of parsed maps and turns single values into other types. A typed reader
 * looks its key up with FindMember, converts what it finds, and on failure stores the default
 * before it hands over to NotFound. The destination therefore holds the default even when the
 * policy throws. NotFoundAction does the logging and throwing for all of these readers, while the
 * Deserialize functions log and throw by themselves.
 */
#include "platform/base/json_tools.h"

#include <fmt/core.h>

#include <charconv>
#include <cmath>

#include "platform/base/logger.h"
#include "platform/base/text.h"

namespace base {
namespace {

// The whole text must be the number: "12abc" gives nothing, nor does "2.5" when T is an integer.
template <class T>
std::optional<T> NumberIn(std::string_view text) {
  text = Trim(text);
  // from_chars does not accept a leading plus.
  if (text.starts_with('+')) text.remove_prefix(1);
  T number{};
  auto result = std::from_chars(text.data(), text.data() + text.size(), number);
  // from_chars also reads inf and nan, which isfinite turns away.
  bool good = result.ec == std::errc() && result.ptr == text.data() + text.size() && std::isfinite(number);
  return good ? std::optional(number) : std::nullopt;
}

std::optional<bool> TruthIn(std::string_view text) {
  // EnumOf matches the text against these two names, so their spelling is what the function
  // accepts.
  enum class Truth { False, True };
  std::optional<Truth> truth = EnumOf<Truth>(Trim(text), true);
  return truth ? std::optional(*truth == Truth::True) : std::nullopt;
}

// Tests whether each type is held, not its value, so false gives 0 and not a failure. Whole
// numbers are tried before doubles to keep digits beyond 2^53.
std::optional<std::int64_t> ToWhole(const Value& value) {
  if (value.IsNone()) return 0;
  if (auto truth = value.As<bool>()) return *truth;
  if (auto whole = value.As<std::int64_t>()) return whole;
  if (auto text = value.As<std::string_view>()) return NumberIn<std::int64_t>(*text);
  // 2.5 gives 2 and 3.5 gives 4. The text "2.5" has already left with nothing above, as texts are
  // not rounded.
  if (auto number = value.As<double>()) return Value(std::nearbyint(*number)).As<std::int64_t>();
  return std::nullopt;
}

std::optional<bool> ToTruth(const Value& value) {
  if (value.IsNone()) return false;
  if (auto text = value.As<std::string_view>()) return TruthIn(*text);
  if (auto number = value.As<double>()) return *number != 0;
  return value.As<bool>();
}

template <class T>
bool TryGetWhole(const Value& map, std::string_view key, T& value, EOnNotFound policy, T otherwise) {
  const Value* found = detail::FindMember(map, key);
  // A number that T cannot hold counts as a failure and is not cut off: 40000 for a short gives
  // the default and the policy.
  if (auto whole = found ? ToWhole(*found) : std::nullopt; whole && std::in_range<T>(*whole)) {
    value = static_cast<T>(*whole);
    return true;
  }
  value = otherwise;
  return detail::NotFound(policy, key, found);
}

bool TryGetKind(Value::Kind kind, const Value& map, std::string_view key, Value& value, EOnNotFound policy,
                Value otherwise) {
  const Value* found = detail::FindMember(map, key);
  if (found && (found->GetKind() == kind || found->IsNone())) {
    value = Value(*found);  // the destination may be the map that holds it
    return true;
  }
  value = std::move(otherwise);
  return detail::NotFound(policy, key, found != nullptr);
}

// Lenient parsing first, then the caller's test of the kind. The same exception object is logged
// and thrown.
template <class F>
Value Deserialize(std::string_view json, const char* message, F accepts) {
  std::optional<Value> value = ParseJson(json, JsonRules::Lenient);
  if (value && accepts(*value)) return std::move(*value);
  auto failure =
      std::make_exception_ptr(std::runtime_error(value ? "Another kind of JSON value was expected" : "Not JSON"));
  // The message goes in as an argument, so braces in it would not be read as a format.
  Logger::LogException(failure, "{}", message);
  std::rethrow_exception(failure);
}

}  // namespace

namespace detail {

// A value that is no map throws here, before the policy is asked, so even Nothing does not silence
// it.
const Value* FindMember(const Value& map, std::string_view key) {
  if (!map.IsMap()) throw std::runtime_error(fmt::format("Trying to get data key {} from a null dictionary", key));
  return map.Find(key);
}

bool NotFound(EOnNotFound policy, std::string_view key, bool present) {
  std::exception_ptr failure;
  // Only a throwing policy tells a wrong type from a missing key; the others log the same line for
  // both.
  if (present && policy == EOnNotFound::ThrowException) {
    // Without the value: it may be a secret, and the failure goes to the log.
    failure = std::make_exception_ptr(std::runtime_error(fmt::format("The value of [{}] has another type", key)));
  }
  NotFoundAction(policy, key, failure);
  return false;
}

// Lets the ParseEnum template in the header reach NumberIn, which is local to this file.
std::optional<std::int64_t> WholeNumber(std::string_view text) { return NumberIn<std::int64_t>(text); }

}  // namespace detail

std::optional<std::int32_t> IntOf(const Value& value) {
  const std::optional<std::int64_t> whole = ToWhole(value);
  return whole && std::in_range<std::int32_t>(*whole) ? std::optional(static_cast<std::int32_t>(*whole)) : std::nullopt;
}

// A failure passed in is used only with ThrowException. When none is given, a missing key is
// reported.
void NotFoundAction(EOnNotFound policy, std::string_view key, std::exception_ptr failure) {
  if (policy == EOnNotFound::Nothing) return;
  bool throws = policy == EOnNotFound::ThrowException;
  if (throws && !failure) {
    failure =
        std::make_exception_ptr(std::runtime_error(fmt::format("Failed to get value missing object key: [{}]", key)));
  }
  using enum Logger::LogLevel;
  constexpr Logger::LogLevel levels[] = {Off, Info, Warning, Error, Exception};  // in the order of the policies
  // The policy's number is the index into levels, so a new policy needs its level at the same
  // place. Nothing has returned before this.
  Logger::Write(levels[static_cast<std::size_t>(policy)], {.exception = throws ? failure : nullptr},
                fmt::format("Failed to get value from object current key: [{}]", key));
  if (throws) std::rethrow_exception(failure);
}

bool TryGetInt(const Value& map, std::string_view key, std::int32_t& value, EOnNotFound policy,
               std::int32_t otherwise) {
  return TryGetWhole(map, key, value, policy, otherwise);
}

bool TryGetShort(const Value& map, std::string_view key, std::int16_t& value, EOnNotFound policy,
                 std::int16_t otherwise) {
  return TryGetWhole(map, key, value, policy, otherwise);
}

bool TryGetLong(const Value& map, std::string_view key, std::int64_t& value, EOnNotFound policy,
                std::int64_t otherwise) {
  return TryGetWhole(map, key, value, policy, otherwise);
}

std::optional<float> ToFloat(const Value& value) {
  const std::optional<float> number = value.As<float>();
  // TextOf lets one path serve all other values: "2.5" parses, while none becomes an empty text
  // and true becomes "True", which both give nothing.
  return number ? number : NumberIn<float>(TextOf(value));
}

// Unlike ToWhole, this neither rounds nor takes none as 0 by itself.
std::optional<std::int64_t> ToLong(const Value& value) {
  const auto text = value.As<std::string_view>();
  return text ? NumberIn<std::int64_t>(*text) : value.As<std::int64_t>();
}

bool TryGetFloat(const Value& map, std::string_view key, float& value, EOnNotFound policy, float otherwise) {
  const Value* found = detail::FindMember(map, key);
  std::optional<float> number;
  // With Warning, the text "2.5" gives the default and a log line; with ThrowException it gives
  // 2.5.
  if (found) number = policy == EOnNotFound::ThrowException ? ToFloat(*found) : found->As<float>();
  value = number.value_or(otherwise);
  return number || detail::NotFound(policy, key, found);
}

bool TryGetBool(const Value& map, std::string_view key, bool& value, EOnNotFound policy, bool otherwise) {
  const Value* found = detail::FindMember(map, key);
  std::optional<bool> truth = found ? ToTruth(*found) : std::nullopt;
  value = truth.value_or(otherwise);
  return truth || detail::NotFound(policy, key, found);
}

bool TryGetString(const Value& map, std::string_view key, std::string& value, EOnNotFound policy,
                  std::string otherwise) {
  const Value* found = detail::FindMember(map, key);
  bool present = found && !found->IsNone();
  value = present ? TextOf(*found) : std::move(otherwise);
  // A present null stops at !found, so false comes back without a call of the policy.
  return present || (!found && detail::NotFound(policy, key, found));
}

bool TryGetDictionary(const Value& map, std::string_view key, Value& value, EOnNotFound policy, Value otherwise) {
  return TryGetKind(Value::Kind::Map, map, key, value, policy, std::move(otherwise));
}

bool TryGetList(const Value& map, std::string_view key, Value& value, EOnNotFound policy, Value otherwise) {
  return TryGetKind(Value::Kind::List, map, key, value, policy, std::move(otherwise));
}

// Texts leave before WriteJson, which would put quotes and escapes around them. Whole doubles lose
// their point: 3.0 gives "3".
std::string TextOf(const Value& value) {
  if (value.IsNone()) return {};
  if (auto truth = value.As<bool>()) return *truth ? "True" : "False";
  if (auto text = value.As<std::string>()) return std::move(*text);
  return WriteJson(value);
}

// Stricter than TryGetBool: the number 1 is logged as an error and gives false.
bool ObjectToBool(const Value& value) {
  if (auto truth = value.As<bool>()) return *truth;
  if (auto text = value.As<std::string_view>()) {
    if (auto truth = TruthIn(*text)) return *truth;
    throw std::runtime_error(fmt::format("Neither true nor false: {}", *text));
  }
  Logger::LogError("Couldn't parse object");
  return false;
}

Value DeserializeObject(std::string_view json) {
  return Deserialize(json, "Failed to deserialize json object", [](const Value&) { return true; });
}

Value DeserializeDictionary(std::string_view json) {
  return Deserialize(json, "Failed to get dictionary from json string",
                     [](const Value& value) { return value.IsMap(); });
}

Value DeserializeList(std::string_view json) {
  return Deserialize(json, "Failed to get array from json string", [](const Value& value) { return value.IsList(); });
}

}  // namespace base
