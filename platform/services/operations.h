/*
 * Describes each request as a constant object whose function signature gives the types of its
 * result and arguments. The sending side calls Pack to make the argument map; the receiving side
 * calls Serve, which unpacks the map, runs the handler and turns its result into a Value. Both
 * directions use the same object, so keys and types agree as long as both sides are built from the
 * same table. Keys and argument types are matched by position alone. The conversions themselves
 * are ToValue and FromValue, so a type used here must be one that they can handle.
 */
#pragma once
// Every request of backend and chat, written once for client and server: its name, the keys and types of its arguments,
// its result, and what the caller has to show.
//
//   if (request.operation == op::AddFriend.name) {
//     return op::AddFriend.Serve(request.arguments, [&](std::string accountId) -> Outcome<bool> { ... });
//   }

#include <array>
#include <string_view>

#include "platform/services/records.h"

namespace services {

// Chat shows its token once, in Connect; from then on the link stands for the user.
enum class Proof { None, SessionTicket, EntityToken };

// Declared without a body, so that anything but a function signature fails to compile.
template <class Signature>
struct Operation;

// Splits the signature into result and arguments. It is an aggregate filled in the order name,
// keys, proof, which is why a request without arguments still writes {} before its proof.
template <class R, class... A>
struct Operation<R(A...)> {
  using Result = R;
  using Arguments = std::tuple<A...>;

  std::string_view name;
  // One key for each argument, in the same order. Too many keys do not compile, but too few do and
  // leave null pointers at the end, so count them against the signature.
  std::array<const char*, sizeof...(A)> keys{};
  // Only stated here: Serve runs the handler without looking at it, so a check of the proof
  // belongs before Serve.
  Proof proof = Proof::None;

  // The fold runs from left to right, which pairs the first key with the first argument and so on.
  // AddFriend.Pack("p1") gives a map with "p1" under accountId. The parameters have the declared
  // types, so a literal is converted before it is packed.
  Value Pack(const A&... arguments) const {
    Value map = Value::Map();
    [[maybe_unused]] auto key = keys.begin();
    (map.Set(*key++, ToValue(arguments)), ...);
    return map;
  }

  // InvalidArguments names the first one that is missing or of another kind.
  Outcome<Arguments> Unpack(const Value& map) const {
    // Starts from default values that FromValue fills in place, so each argument type needs a
    // default constructor.
    Arguments arguments;
    const char* key = nullptr;
    [[maybe_unused]] auto next = keys.begin();
    // The key is noted before its value is converted, and the fold stops at the first failure, so
    // key then names the culprit. If SignInWithEmail gets an email but no password, the first step
    // succeeds and the error says "Invalid argument: password". Without arguments the fold is true
    // and key, still null, is not used.
    if (std::apply([&](A&... argument) { return (FromValue(map[key = *next++], argument) && ...); }, arguments)) {
      return arguments;
    }
    return MakeError(ErrorCode::InvalidArguments, std::string("Invalid argument: ") + key);
  }

  // Calls a handler that takes the arguments and gives a Result, an Outcome of it or an error.
  template <class Handler>
  Outcome<Value> Serve(const Value& map, Handler&& handler) const {
    Outcome<Arguments> arguments = Unpack(map);
    // Bad arguments end the call here, before the handler has run.
    if (!arguments.Ok()) return arguments.Error();
    // Converting to Outcome<R> is what lets the handler return any of the three kinds. The
    // arguments are moved into it, so it can take them by value without a copy.
    Outcome<R> outcome = std::apply(handler, std::move(arguments.Result()));
    if (!outcome.Ok()) return outcome.Error();
    return ToValue(outcome.Result());
  }
};

namespace op {

using Text = std::string;
using Int = std::int32_t;
template <class T>
using List = std::vector<T>;
inline constexpr Proof kTicket = Proof::SessionTicket;
inline constexpr Proof kToken = Proof::EntityToken;

// clang-format off
inline constexpr Operation<SignIn(Text, bool)> SignInWithCustomId{"SignInWithCustomId", {"customId", "createAccount"}};
// The sign-in requests and RegisterUser name no proof, because their result is what first brings
// the session ticket and the entity token.
inline constexpr Operation<SignIn(Text, Text)> SignInWithEmail{"SignInWithEmail", {"email", "password"}};
// The provider travels as a number, and FromValue refuses one beyond LastOf.
inline constexpr Operation<SignIn(IdentityProvider, Text)> SignInWithIdentity{"SignInWithIdentity", {"provider", "token"}};
// The new account is signed in at once, so the whole sign-in travels; the client makes the Registration of it.
inline constexpr Operation<SignIn(Text, Text, Text)> RegisterUser{"RegisterUser", {"userName", "email", "password"}};
inline constexpr Operation<AccountInfo()> GetAccountInfo{"GetAccountInfo", {}, kTicket};
// A result of type Value goes through as the handler made it, without a fixed set of fields.
inline constexpr Operation<Value(Text)> GetPlayerProfile{"GetPlayerProfile", {"accountId"}, kTicket};
inline constexpr Operation<Nothing(Text, bool)> LinkCustomId{"LinkCustomId", {"customId", "force"}, kTicket};
inline constexpr Operation<Nothing(Text)> UnlinkCustomId{"UnlinkCustomId", {"customId"}, kTicket};
inline constexpr Operation<Nothing(IdentityProvider, Text)> LinkIdentity{"LinkIdentity", {"provider", "token"}, kTicket};
inline constexpr Operation<Nothing(IdentityProvider)> UnlinkIdentity{"UnlinkIdentity", {"provider"}, kTicket};
inline constexpr Operation<Nothing(Text, Text, Text)> AddUserNameAndPassword{"AddUserNameAndPassword", {"userName", "email", "password"}, kTicket};

inline constexpr Operation<Execution(EntityKey, Text, Value, bool)> ExecuteFunction{"ExecuteFunction", {"entity", "name", "argument", "telemetry"}, kToken};
inline constexpr Operation<Execution(Text, Value, bool)> ExecuteScript{"ExecuteScript", {"name", "argument", "telemetry"}, kTicket};

inline constexpr Operation<List<CatalogItem>()> GetCatalogItems{"GetCatalogItems", {}, kTicket};
inline constexpr Operation<List<StoreItem>(Text)> GetStoreItems{"GetStoreItems", {"storeId"}, kTicket};
// The orderId in the result is what PayForPurchase and ConfirmPurchase take, so this request comes
// first.
inline constexpr Operation<PurchaseStart(Text, Text, std::uint32_t)> StartPurchase{"StartPurchase", {"storeId", "itemId", "quantity"}, kTicket};
inline constexpr Operation<Text(Text, Text, Text)> PayForPurchase{"PayForPurchase", {"orderId", "currency", "provider"}, kTicket};
inline constexpr Operation<Value(Text)> ConfirmPurchase{"ConfirmPurchase", {"orderId"}, kTicket};

inline constexpr Operation<std::int64_t()> GetTime{"GetTime"};
inline constexpr Operation<List<Segment>()> GetSegments{"GetSegments", {}, kTicket};
inline constexpr Operation<List<Friend>()> GetFriends{"GetFriends", {}, kTicket};
inline constexpr Operation<bool(Text)> AddFriend{"AddFriend", {"accountId"}, kTicket};
inline constexpr Operation<List<Value>(Int)> GetTitleNews{"GetTitleNews", {"count"}, kTicket};
inline constexpr Operation<List<LeaderboardEntry>(Text, Int, Int)> GetLeaderboard{"GetLeaderboard", {"statistic", "start", "maximum"}, kTicket};
inline constexpr Operation<List<LeaderboardEntry>(Text, Text, Int)> GetLeaderboardAround{"GetLeaderboardAround", {"statistic", "accountId", "maximum"}, kTicket};
// The events are converted as one list, so a single malformed event refuses the whole request.
inline constexpr Operation<Nothing(List<TelemetryEvent>)> WriteTelemetry{"WriteTelemetry", {"events"}, kTicket};
inline constexpr Operation<Nothing(Text, bool, Text)> RegisterPushDevice{"RegisterPushDevice", {"token", "sendConfirmation", "message"}, kTicket};
inline constexpr Operation<Text(Text)> GetRealtimeToken{"GetRealtimeToken", {"applicationId"}, kTicket};

// The text returned is the ticket's id for GetTicket, whose result carries the matchId that
// GetMatch asks for.
inline constexpr Operation<Text(EntityKey, Value, Int, Text)> CreateTicket{"CreateTicket", {"creator", "attributes", "giveUpSeconds", "queue"}, kToken};
inline constexpr Operation<Ticket(Text, Text)> GetTicket{"GetTicket", {"ticketId", "queue"}, kToken};
// Here the queue comes before the id, while GetTicket has it after. Both are texts, so the
// compiler does not notice a swap.
inline constexpr Operation<List<MatchMember>(Text, Text, bool, bool)> GetMatch{"GetMatch", {"queue", "matchId", "returnAttributes", "escapeObject"}, kToken};
inline constexpr Operation<List<Text>(EntityKey, Text)> ListTickets{"ListTickets", {"creator", "queue"}, kToken};
inline constexpr Operation<Nothing(EntityKey, Text)> CancelAllTickets{"CancelAllTickets", {"creator", "queue"}, kToken};
inline constexpr Operation<QueueStatistics(Text)> GetQueueStatistics{"GetQueueStatistics", {"queue"}, kToken};

namespace chat {
inline constexpr Operation<ChatServiceUser(Text, Text)> Connect{"Connect", {"userId", "accessToken"}};
inline constexpr Operation<Nothing()> Disconnect{"Disconnect"};
inline constexpr Operation<List<Text>(Text)> ListOpenChannels{"ListOpenChannels", {"keyword"}};
inline constexpr Operation<Text(Text)> CreateOpenChannel{"CreateOpenChannel", {"name"}};
inline constexpr Operation<Nothing(Text)> EnterChannel{"EnterChannel", {"name"}};
inline constexpr Operation<Nothing(Text)> ExitChannel{"ExitChannel", {"name"}};
// All four arguments are texts, so only their order tells them apart.
inline constexpr Operation<ChatServiceMessage(Text, Text, Text, Text)> SendUserMessage{"SendUserMessage", {"channel", "text", "data", "customType"}};
inline constexpr Operation<List<ChatServiceMessage>(Text, Int, bool)> LoadPreviousMessages{"LoadPreviousMessages", {"channel", "limit", "reverse"}};
inline constexpr Operation<List<ChatServiceUser>(Text)> ListParticipants{"ListParticipants", {"channel"}};
inline constexpr Operation<List<ChatServiceUser>()> ListBlockedUsers{"ListBlockedUsers"};
inline constexpr Operation<Nothing(Text)> BlockUser{"BlockUser", {"userId"}};
inline constexpr Operation<Nothing(Text)> UnblockUser{"UnblockUser", {"userId"}};

// The message is a record and travels as a map of its own inside the argument map.
inline constexpr Operation<Nothing(Text, ChatServiceMessage)> Message{"Message", {"channel", "message"}};  // a notice
}  // namespace chat
// clang-format on

}  // namespace op
}  // namespace services
