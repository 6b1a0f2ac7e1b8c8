#pragma once
// The backend as its clients see it. All five interfaces share one link and act for the session of the last sign-in:
// ExecuteFunction and matchmaking show the entity token, everything else the session ticket.

#include <optional>

#include "platform/services/common.h"

namespace services {

struct EntityKey {
  std::string id;
  std::string type;  // "title_player_account"
};

struct AppleIdentity {
  std::string subject;
};

struct GoogleIdentity {
  std::string id;
  std::string email;
};

struct FacebookIdentity {
  std::string id;
  std::string fullName;
};

struct AccountInfo {
  std::string accountId;
  std::string userName;
  std::string privateEmail;
  std::string titlePlayerId;
  bool hasCustomId = false;
  std::optional<AppleIdentity> apple;
  std::optional<GoogleIdentity> google;
  std::optional<FacebookIdentity> facebook;
};

struct TreatmentAssignment {
  std::vector<std::string> variants;
  std::vector<std::pair<std::string, std::string>> variables;
};

struct SignIn {
  std::string accountId;
  std::string sessionTicket;
  std::string entityToken;
  EntityKey entity;
  AccountInfo accountInfo;
  TreatmentAssignment treatment;
};

struct AuthenticationContext {
  std::string sessionTicket;
  std::string entityToken;
  EntityKey entity = {};  // the account that both belong to
};

struct Registration {
  std::string userName;
  std::string accountId;
};

enum class IdentityProvider { Google, Facebook, Apple };

class IAccounts {
 public:
  virtual ~IAccounts() = default;

  virtual void SetTitleId(std::string titleId) = 0;  // the backend has one title: no effect
  virtual AuthenticationContext Context() const = 0;
  virtual void SetContext(AuthenticationContext context) = 0;

  // A sign-in or registration that succeeds replaces the context. Earlier sessions stay valid.
  virtual Answer<SignIn> SignInWithCustomId(std::string customId, bool createAccount) = 0;
  virtual Answer<SignIn> SignInWithEmail(std::string email, std::string password) = 0;
  virtual Answer<SignIn> SignInWithIdentity(IdentityProvider provider, std::string token) = 0;
  virtual Answer<Registration> RegisterUser(std::string userName, std::string email, std::string password) = 0;

  virtual Answer<AccountInfo> GetAccountInfo() = 0;
  virtual Answer<Value> GetPlayerProfile(std::string accountId) = 0;  // "PlayerId", "DisplayName"
  virtual Answer<Nothing> LinkCustomId(std::string customId, bool force) = 0;
  virtual Answer<Nothing> UnlinkCustomId(std::string customId) = 0;
  virtual Answer<Nothing> LinkIdentity(IdentityProvider provider, std::string token) = 0;
  virtual Answer<Nothing> UnlinkIdentity(IdentityProvider provider) = 0;
  virtual Answer<Nothing> AddUserNameAndPassword(std::string userName, std::string email, std::string password) = 0;
};

struct ScriptError {
  std::string error;
  std::string message;
  std::string stackTrace;
};

struct Execution {
  std::string returnText;  // the envelope {"code", "message", "payload"} as JSON text
  std::optional<ScriptError> error;
};

// The named requests. Functions and scripts are two sets of names.
class IFunctions {
 public:
  virtual ~IFunctions() = default;

  virtual Answer<Execution> ExecuteFunction(EntityKey entity, std::string name, Value argument, bool telemetry) = 0;
  virtual Answer<Execution> ExecuteScript(std::string name, Value argument, bool telemetry) = 0;
};

using Prices = std::vector<std::pair<std::string, std::uint32_t>>;  // by currency code

struct CatalogItem {
  std::string id;
  std::string itemClass;
  std::string displayName;
  std::string customData;
  Prices prices;
};

struct StoreItem {
  std::string id;
  std::string customData;
  std::optional<std::uint32_t> displayPosition;
  Prices prices;
};

struct PurchaseStart {
  std::string orderId;
  std::vector<std::string> providers;
};

// An order is started, paid, confirmed and then redeemed by the script "RedeemPurchase". Each step may be repeated.
class ICommerce {
 public:
  virtual ~ICommerce() = default;

  virtual Answer<std::vector<CatalogItem>> GetCatalogItems() = 0;
  virtual Answer<std::vector<StoreItem>> GetStoreItems(std::string storeId) = 0;
  virtual Answer<PurchaseStart> StartPurchase(std::string storeId, std::string itemId, std::uint32_t quantity) = 0;
  virtual Answer<std::string> PayForPurchase(std::string orderId, std::string currency, std::string provider) = 0;
  virtual Answer<Value> ConfirmPurchase(std::string orderId) = 0;
};

struct Segment {
  std::string id;
  std::string name;
  std::string abTestParent;
};

struct Friend {
  std::string accountId;
  std::string displayName;
};

struct Statistic {
  std::string name;
  std::int32_t value = 0;
};

struct LeaderboardEntry {
  std::string accountId;
  std::string displayName;
  std::string avatarUrl;
  std::int32_t position = 0;  // from 0
  std::int32_t value = 0;
  std::vector<Statistic> statistics;
};

struct TelemetryEvent {
  std::string eventNamespace;
  std::string name;
  Value payload;
};

class IPlayers {
 public:
  virtual ~IPlayers() = default;

  virtual Answer<std::int64_t> GetTime() = 0;  // needs no session
  virtual Answer<std::vector<Segment>> GetSegments() = 0;
  virtual Answer<std::vector<Friend>> GetFriends() = 0;
  virtual Answer<bool> AddFriend(std::string accountId) = 0;  // false: they were friends before
  virtual Answer<std::vector<Value>> GetTitleNews(std::int32_t count) = 0;
  virtual Answer<std::vector<LeaderboardEntry>> GetLeaderboard(std::string statistic, std::int32_t start,
                                                               std::int32_t maximum) = 0;
  virtual Answer<std::vector<LeaderboardEntry>> GetLeaderboardAround(std::string statistic, std::string accountId,
                                                                     std::int32_t maximum) = 0;
  // What the backend has accepted is written to the profile's log file "telemetry".
  virtual Answer<Nothing> WriteTelemetry(std::vector<TelemetryEvent> events) = 0;
  virtual Answer<Nothing> RegisterPushDevice(std::string token, bool sendConfirmation, std::string message) = 0;
  virtual Answer<std::string> GetRealtimeToken(std::string applicationId) = 0;
};

struct Ticket {
  std::string status;  // "WaitingForMatch", "Matched", "Canceled"
  std::string matchId;
  std::string cancellationReason;  // "Timeout", "CanceledByUser", "Outdated": the game was updated while it was open
};

struct MatchMember {
  EntityKey entity;
  std::string attributes;  // JSON text
};

struct QueueStatistics {
  std::int32_t playersMatching = 0;
  double averageSeconds = 0;
  double percentile50 = 0;
  double percentile90 = 0;
  double percentile99 = 0;
};

class IMatchmaking {
 public:
  virtual ~IMatchmaking() = default;

  virtual Answer<std::string> CreateTicket(EntityKey creator, Value attributes, std::int32_t giveUpSeconds,
                                           std::string queue) = 0;
  virtual Answer<Ticket> GetTicket(std::string ticketId, std::string queue) = 0;
  virtual Answer<std::vector<MatchMember>> GetMatch(std::string queue, std::string matchId, bool returnAttributes,
                                                    bool escapeObject) = 0;
  virtual Answer<std::vector<std::string>> ListTickets(EntityKey creator, std::string queue) = 0;
  virtual Answer<Nothing> CancelAllTickets(EntityKey creator, std::string queue) = 0;  // succeeds without tickets too
  virtual Answer<QueueStatistics> GetQueueStatistics(std::string queue) = 0;
};

}  // namespace services
