/*
 * Reads and changes loosely typed values so that a missing field or one of another type gives an
 * empty text, 0, false or none instead of an error. Maps and lists are shared handles, so the
 * helpers that take an owner by value still change the caller's data.
 */
#include "server/values.h"

#include <algorithm>

#include "platform/base/date_time.h"
#include "platform/base/json.h"

namespace server {

std::string Text(const Value& value) { return value.As<std::string>().value_or(""); }

std::int64_t Number(const Value& value) { return value.As<std::int64_t>().value_or(0); }

bool IsTrue(const Value& value) { return value.As<bool>().value_or(false); }

Value Parsed(const Value& jsonText) {
  const std::optional<Value> parsed = base::ParseJson(jsonText.As<std::string_view>().value_or(""));
  return parsed ? *parsed : Value();
}

// Something of another type under the key is replaced and lost.
Value MapIn(Value owner, std::string_view key) {
  if (!owner[key].IsMap()) owner.Set(std::string(key), Value::Map());
  return owner[key];
}

Value ListIn(Value owner, std::string_view key) {
  if (!owner[key].IsList()) owner.Set(std::string(key), Value::List());
  return owner[key];
}

void Increase(Value map, std::string_view key, std::int64_t amount) {
  // Bounding both numbers first keeps their sum far from an overflow. 1,999,999,990 plus 20 gives
  // 2,000,000,000, and 5 minus 8 gives 0.
  auto bounded = [](std::int64_t number) { return std::clamp(number, -MostAmount, MostAmount); };
  map.Set(std::string(key), std::clamp<std::int64_t>(bounded(Number(map[key])) + bounded(amount), 0, MostAmount));
}

Value FindBy(const Value& list, std::string_view key, std::string_view text) {
  for (const Value& item : list.Items()) {
    if (item[key].As<std::string_view>() == text) return item;
  }
  return {};
}

// Builds a new list; the old one keeps its items.
Value Without(const Value& list, const std::function<bool(const Value&)>& goes) {
  std::vector<Value> items = list.Items();
  std::erase_if(items, goes);
  return Value::List(std::move(items));
}

std::string IsoTime(std::int64_t time) { return base::ToIsoText({time}).substr(0, 23) + 'Z'; }

std::string IsoDate(std::int64_t time) { return base::ToIsoText({time}).substr(0, 10); }

std::int64_t StartOfDay(std::int64_t time) { return base::DateTime{time}.Day() * base::DayMs; }

}  // namespace server
