#pragma once
// Reading what the server itself has stored or shipped, where a missing value counts as empty.

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "platform/base/value.h"

namespace server {

using base::Value;

// No balance, count or total passes it, so that the client's 32 bits hold them all.
inline constexpr std::int64_t MostAmount = 2'000'000'000;

std::string Text(const Value& value);
std::int64_t Number(const Value& value);
bool IsTrue(const Value& value);
Value Parsed(const Value& jsonText);  // none when it is not JSON

// The map or list under a key, made when it is not there. It is shared, so changes to it are changes to the owner.
Value MapIn(Value owner, std::string_view key);
Value ListIn(Value owner, std::string_view key);

// Adds to the number under a key; the sum stays between 0 and MostAmount.
void Increase(Value map, std::string_view key, std::int64_t amount);

// The first map of a list that has this text under the key, shared; none without one.
Value FindBy(const Value& list, std::string_view key, std::string_view text);
Value Without(const Value& list, const std::function<bool(const Value&)>& goes);

std::string IsoTime(std::int64_t time);  // "2024-01-02T09:00:00.000Z"
std::string IsoDate(std::int64_t time);  // "2024-01-02"
std::int64_t StartOfDay(std::int64_t time);

}  // namespace server
