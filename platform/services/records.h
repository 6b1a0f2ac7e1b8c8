/*
 * Converts between C++ types and Value, choosing the way at compile time from the type. ToValue
 * and FromValue mirror each other branch by branch, and both call themselves for the parts of
 * optionals, pairs, lists and records. For records they walk the same kFields table, so a field
 * added there is both sent and read. A new kind of record needs a WIRE_RECORD line, and a new
 * enumeration that is read back needs a LastOf. A change to one of the two functions usually needs
 * its counterpart in the other.
 */
#pragma once
// Records as the values that travel on the wire, and back. A record is a map under the names of its fields, a list of
// pairs a list of two-item lists, an enumeration an int32, an absent optional none.

#include <concepts>
#include <optional>
#include <tuple>

#include "platform/services/backend.h"
#include "platform/services/chat.h"
#include "platform/services/rooms.h"

namespace services {

// Ties a key to a pointer to member, so the same entry serves to read the field and to fill it.
template <class Record, class T>
struct Field {
  const char* key;
  T Record::*member;
};
// Lets Field("id", &EntityKey::id) find both template arguments by itself.
template <class Record, class T>
Field(const char*, T Record::*) -> Field<Record, T>;

// The fields of each record, in one list for both directions.
template <class Record>
inline constexpr auto kFields = nullptr;

// The key is the spelling of the field, so renaming a field in C++ also changes what travels.
#define WIRE_FIELD(name) Field(#name, &Record::name)
// Specialises kFields with a lambda that is called on the spot; its body is the place where Record
// can stand for the type that WIRE_FIELD needs. A type without such a line keeps the nullptr, and
// converting it as a record does not compile.
#define WIRE_RECORD(Type, ...)               \
  template <>                                \
  inline constexpr auto kFields<Type> = [] { \
    using Record [[maybe_unused]] = Type;    \
    return std::make_tuple(__VA_ARGS__);     \
  }()

// With no fields, this travels as an empty map.
WIRE_RECORD(Nothing);
WIRE_RECORD(ServiceError, WIRE_FIELD(code), WIRE_FIELD(name), WIRE_FIELD(httpStatus), WIRE_FIELD(httpStatusText),
            WIRE_FIELD(message), WIRE_FIELD(details));
WIRE_RECORD(EntityKey, WIRE_FIELD(id), WIRE_FIELD(type));
WIRE_RECORD(AppleIdentity, WIRE_FIELD(subject));
WIRE_RECORD(GoogleIdentity, WIRE_FIELD(id), WIRE_FIELD(email));
WIRE_RECORD(FacebookIdentity, WIRE_FIELD(id), WIRE_FIELD(fullName));
WIRE_RECORD(AccountInfo, WIRE_FIELD(accountId), WIRE_FIELD(userName), WIRE_FIELD(privateEmail),
            WIRE_FIELD(titlePlayerId), WIRE_FIELD(hasCustomId), WIRE_FIELD(apple), WIRE_FIELD(google),
            WIRE_FIELD(facebook));
WIRE_RECORD(TreatmentAssignment, WIRE_FIELD(variants), WIRE_FIELD(variables));
WIRE_RECORD(SignIn, WIRE_FIELD(accountId), WIRE_FIELD(sessionTicket), WIRE_FIELD(entityToken), WIRE_FIELD(entity),
            WIRE_FIELD(accountInfo), WIRE_FIELD(treatment));
WIRE_RECORD(ScriptError, WIRE_FIELD(error), WIRE_FIELD(message), WIRE_FIELD(stackTrace));
WIRE_RECORD(Execution, WIRE_FIELD(returnText), WIRE_FIELD(error));
WIRE_RECORD(CatalogItem, WIRE_FIELD(id), WIRE_FIELD(itemClass), WIRE_FIELD(displayName), WIRE_FIELD(customData),
            WIRE_FIELD(prices));
WIRE_RECORD(StoreItem, WIRE_FIELD(id), WIRE_FIELD(customData), WIRE_FIELD(displayPosition), WIRE_FIELD(prices));
WIRE_RECORD(PurchaseStart, WIRE_FIELD(orderId), WIRE_FIELD(providers));
WIRE_RECORD(Segment, WIRE_FIELD(id), WIRE_FIELD(name), WIRE_FIELD(abTestParent));
WIRE_RECORD(Friend, WIRE_FIELD(accountId), WIRE_FIELD(displayName));
WIRE_RECORD(Statistic, WIRE_FIELD(name), WIRE_FIELD(value));
WIRE_RECORD(LeaderboardEntry, WIRE_FIELD(accountId), WIRE_FIELD(displayName), WIRE_FIELD(avatarUrl),
            WIRE_FIELD(position), WIRE_FIELD(value), WIRE_FIELD(statistics));
WIRE_RECORD(TelemetryEvent, WIRE_FIELD(eventNamespace), WIRE_FIELD(name), WIRE_FIELD(payload));
WIRE_RECORD(Ticket, WIRE_FIELD(status), WIRE_FIELD(matchId), WIRE_FIELD(cancellationReason));
WIRE_RECORD(MatchMember, WIRE_FIELD(entity), WIRE_FIELD(attributes));
WIRE_RECORD(QueueStatistics, WIRE_FIELD(playersMatching), WIRE_FIELD(averageSeconds), WIRE_FIELD(percentile50),
            WIRE_FIELD(percentile90), WIRE_FIELD(percentile99));
WIRE_RECORD(ChatServiceUser, WIRE_FIELD(id), WIRE_FIELD(nickname), WIRE_FIELD(connection), WIRE_FIELD(lastSeen));
WIRE_RECORD(ChatServiceMessage, WIRE_FIELD(kind), WIRE_FIELD(id), WIRE_FIELD(created), WIRE_FIELD(customType),
            WIRE_FIELD(data), WIRE_FIELD(text), WIRE_FIELD(senderId), WIRE_FIELD(senderBlocked));
WIRE_RECORD(RoomPlayer, WIRE_FIELD(actor), WIRE_FIELD(userId), WIRE_FIELD(nickname), WIRE_FIELD(inactive),
            WIRE_FIELD(properties));

// The last enumerator of each enumeration that travels; higher numbers are refused.
constexpr IdentityProvider LastOf(IdentityProvider) { return IdentityProvider::Apple; }
// The argument only selects the overload. An enumerator added after the last one must be named
// here, or FromValue refuses it.
constexpr ChatConnection LastOf(ChatConnection) { return ChatConnection::Offline; }
constexpr ChatMessageKind LastOf(ChatMessageKind) { return ChatMessageKind::Other; }
constexpr DisconnectCause LastOf(DisconnectCause) { return DisconnectCause::Replaced; }

// Tells whether a type is made from a given template: true for std::vector<int> with std::vector,
// false for plain int.
template <class T, template <class...> class Template>
inline constexpr bool kIsA = false;
template <template <class...> class Template, class... A>
inline constexpr bool kIsA<Template<A...>, Template> = true;

template <class T>
Value ToValue(const T& thing) {
  if constexpr (std::is_enum_v<T>) {
    return static_cast<std::int32_t>(thing);
  } else if constexpr (kIsA<T, std::optional>) {
    return thing ? ToValue(*thing) : Value();
  } else if constexpr (kIsA<T, std::pair>) {
    return Value::List({ToValue(thing.first), ToValue(thing.second)});
  } else if constexpr (kIsA<T, std::vector>) {
    // An empty vector still becomes a list, as FromValue does not accept none in its place.
    Value list = Value::List();
    for (const auto& item : thing) list.Add(ToValue(item));
    return list;
  } else if constexpr (std::convertible_to<T, Value>) {
    // Values, and plain types that convert to one, need no table.
    return thing;
  } else {
    Value map = Value::Map();
    std::apply([&](auto... field) { (map.Set(field.key, ToValue(thing.*field.member)), ...); }, kFields<T>);
    return map;
  }
}

// False when a part is missing or of another kind; the thing is then half filled.
template <class T>
bool FromValue(const Value& value, T& thing) {
  if constexpr (std::same_as<T, Value>) {
    // Anything is accepted here, none included.
    thing = value;
    return true;
  } else if constexpr (std::is_enum_v<T>) {
    // A value that is no int32 becomes -1 and fails the range test below, as does a number beyond
    // the last enumerator.
    std::int32_t number = value.As<std::int32_t>().value_or(-1);
    thing = static_cast<T>(number);
    return number >= 0 && thing <= LastOf(thing);
  } else if constexpr (kIsA<T, std::optional>) {
    // None leaves the thing untouched, so it should be empty beforehand. Otherwise emplace makes a
    // default value for the inner call to fill.
    return value.IsNone() || FromValue(value, thing.emplace());
  } else if constexpr (kIsA<T, std::pair>) {
    const std::vector<Value>& items = value.Items();
    // The size is tested first, because the two indexes rely on it.
    return items.size() == 2 && FromValue(items[0], thing.first) && FromValue(items[1], thing.second);
  } else if constexpr (kIsA<T, std::vector>) {
    for (const Value& item : value.Items()) {
      // Items are added to what the vector already holds, so pass an empty one.
      if (!FromValue(item, thing.emplace_back())) return false;
    }
    // Without this test, a value that is no list and has no items would pass for an empty list.
    return value.IsList();
  } else if constexpr (std::convertible_to<T, Value>) {
    std::optional<T> plain = value.As<T>();
    // On a mismatch a plain value stays as it was.
    if (plain) thing = std::move(*plain);
    return plain.has_value();
  } else {
    // Stops at the first field that does not fit, with the earlier ones already filled. Keys
    // outside the table are not looked at.
    return std::apply([&](auto... field) { return (FromValue(value[field.key], thing.*field.member) && ...); },
                      kFields<T>);
  }
}

}  // namespace services
