/*
 * Turns the calls of the five backend interfaces into requests over one hub connection, by handing
 * an operation and its arguments to CallThen. The session is kept in the connection's context, not
 * in the client: a successful sign-in or registration puts its tickets there by way of SetContext,
 * which makes both known to the log files as secrets. Telemetry also has a step after its answer,
 * which logs the accepted events. Connection and logs are borrowed and have to outlive the client.
 */
#include "platform/services/backend_client.h"

#include "platform/services/hub_connection.h"
#include "platform/services/log_files.h"

namespace services {
namespace {

// Takes the answer by value, so that the coroutine owns it while it waits. The tickets can be
// dropped here because SignInBy has its own step that stores them.
Answer<Registration> AsRegistration(Answer<SignIn> signingIn) {
  Outcome<SignIn> answer = co_await signingIn;
  if (!answer.Ok()) co_return answer.Error();
  // Both fields come from the backend's answer, not from what the caller typed.
  Registration registration{answer.Result().accountInfo.userName, answer.Result().accountId};
  co_return registration;
}

// Has no state of its own beside the two references. Whoever changes the connection's context
// directly also changes what Context returns.
class LinkedBackendClient final : public BackendClient {
 public:
  LinkedBackendClient(HubConnection& connection, LogFiles& logs) : m_connection(connection), m_logs(logs) {}

  void SetTitleId(std::string) override {}
  // A copy: a later sign-in does not change what a caller has kept.
  AuthenticationContext Context() const override { return m_connection.context; }
  // Replaces the context as a whole, so a field that the caller leaves empty is empty afterwards
  // and does not keep its earlier value. Sign-ins come through here too.
  void SetContext(AuthenticationContext context) override {
    // Both secrets are registered before the move below, after which the strings of the parameter
    // can no longer be relied on.
    m_logs.AddSecret(context.sessionTicket);
    m_logs.AddSecret(context.entityToken);
    m_connection.context = std::move(context);
  }

  Answer<SignIn> SignInWithCustomId(std::string customId, bool createAccount) override {
    // The id opens an account without a password, so the logs learn of it before the request is
    // made.
    m_logs.AddSecret(customId);
    return SignInBy(op::SignInWithCustomId, customId, createAccount);
  }
  Answer<SignIn> SignInWithEmail(std::string email, std::string password) override {
    return SignInBy(op::SignInWithEmail, email, password);
  }
  Answer<SignIn> SignInWithIdentity(IdentityProvider provider, std::string token) override {
    return SignInBy(op::SignInWithIdentity, provider, token);
  }
  // The operation answers with a whole SignIn, so whoever registers is signed in at once; the
  // caller is only shown the name and the account id.
  Answer<Registration> RegisterUser(std::string userName, std::string email, std::string password) override {
    return AsRegistration(SignInBy(op::RegisterUser, userName, email, password));
  }

  Answer<AccountInfo> GetAccountInfo() override { return Call(op::GetAccountInfo); }
  Answer<Value> GetPlayerProfile(std::string accountId) override { return Call(op::GetPlayerProfile, accountId); }
  Answer<Nothing> LinkCustomId(std::string customId, bool force) override {
    return Call(op::LinkCustomId, customId, force);
  }
  Answer<Nothing> UnlinkCustomId(std::string customId) override { return Call(op::UnlinkCustomId, customId); }
  Answer<Nothing> LinkIdentity(IdentityProvider provider, std::string token) override {
    return Call(op::LinkIdentity, provider, token);
  }
  Answer<Nothing> UnlinkIdentity(IdentityProvider provider) override { return Call(op::UnlinkIdentity, provider); }
  Answer<Nothing> AddUserNameAndPassword(std::string userName, std::string email, std::string password) override {
    return Call(op::AddUserNameAndPassword, userName, email, password);
  }

  Answer<Execution> ExecuteFunction(EntityKey entity, std::string name, Value argument, bool telemetry) override {
    return Call(op::ExecuteFunction, entity, name, argument, telemetry);
  }
  Answer<Execution> ExecuteScript(std::string name, Value argument, bool telemetry) override {
    return Call(op::ExecuteScript, name, argument, telemetry);
  }

  Answer<std::vector<CatalogItem>> GetCatalogItems() override { return Call(op::GetCatalogItems); }
  Answer<std::vector<StoreItem>> GetStoreItems(std::string storeId) override {
    return Call(op::GetStoreItems, storeId);
  }
  Answer<PurchaseStart> StartPurchase(std::string storeId, std::string itemId, std::uint32_t quantity) override {
    return Call(op::StartPurchase, storeId, itemId, quantity);
  }
  Answer<std::string> PayForPurchase(std::string orderId, std::string currency, std::string provider) override {
    return Call(op::PayForPurchase, orderId, currency, provider);
  }
  Answer<Value> ConfirmPurchase(std::string orderId) override { return Call(op::ConfirmPurchase, orderId); }

  Answer<std::int64_t> GetTime() override { return Call(op::GetTime); }
  Answer<std::vector<Segment>> GetSegments() override { return Call(op::GetSegments); }
  Answer<std::vector<Friend>> GetFriends() override { return Call(op::GetFriends); }
  Answer<bool> AddFriend(std::string accountId) override { return Call(op::AddFriend, accountId); }
  Answer<std::vector<Value>> GetTitleNews(std::int32_t count) override { return Call(op::GetTitleNews, count); }
  Answer<std::vector<LeaderboardEntry>> GetLeaderboard(std::string statistic, std::int32_t start,
                                                       std::int32_t maximum) override {
    return Call(op::GetLeaderboard, statistic, start, maximum);
  }
  Answer<std::vector<LeaderboardEntry>> GetLeaderboardAround(std::string statistic, std::string accountId,
                                                             std::int32_t maximum) override {
    return Call(op::GetLeaderboardAround, statistic, accountId, maximum);
  }
  Answer<Nothing> WriteTelemetry(std::vector<TelemetryEvent> events) override {
    // The copy is made now, before the request, and belongs to the step that runs after the
    // answer. Three accepted events give three entries in the log, a refused request gives none.
    auto write = [this, accepted = ToValue(events).Clone()](Nothing) {
      for (const Value& event : accepted.Items()) m_logs.Write(LogFile::Telemetry, event);
    };
    return m_connection.CallThen(Service::Backend, op::WriteTelemetry, write, events);
  }
  Answer<Nothing> RegisterPushDevice(std::string token, bool sendConfirmation, std::string message) override {
    return Call(op::RegisterPushDevice, token, sendConfirmation, message);
  }
  Answer<std::string> GetRealtimeToken(std::string applicationId) override {
    return Call(op::GetRealtimeToken, applicationId);
  }

  Answer<std::string> CreateTicket(EntityKey creator, Value attributes, std::int32_t giveUpSeconds,
                                   std::string queue) override {
    return Call(op::CreateTicket, creator, attributes, giveUpSeconds, queue);
  }
  Answer<Ticket> GetTicket(std::string ticketId, std::string queue) override {
    return Call(op::GetTicket, ticketId, queue);
  }
  // The queue comes before the match id here, but after the ticket id in GetTicket. Both are
  // strings, so the compiler does not notice when they are swapped.
  Answer<std::vector<MatchMember>> GetMatch(std::string queue, std::string matchId, bool returnAttributes,
                                            bool escapeObject) override {
    return Call(op::GetMatch, queue, matchId, returnAttributes, escapeObject);
  }
  Answer<std::vector<std::string>> ListTickets(EntityKey creator, std::string queue) override {
    return Call(op::ListTickets, creator, queue);
  }
  Answer<Nothing> CancelAllTickets(EntityKey creator, std::string queue) override {
    return Call(op::CancelAllTickets, creator, queue);
  }
  Answer<QueueStatistics> GetQueueStatistics(std::string queue) override { return Call(op::GetQueueStatistics, queue); }

 private:
  // R and A are deduced from the operation and again from the arguments, and both have to agree
  // exactly: a string literal for a std::string parameter does not compile. The nullptr means that
  // nothing happens here after the answer.
  template <class R, class... A>
  Answer<R> Call(const Operation<R(A...)>& operation, const A&... arguments) {
    return m_connection.CallThen(Service::Backend, operation, nullptr, arguments...);
  }

  // Accepts only operations that answer with a SignIn, so that each of them leaves its session in
  // the context.
  template <class... A>
  Answer<SignIn> SignInBy(const Operation<SignIn(A...)>& operation, const A&... arguments) {
    auto adopt = [this](const SignIn& session) {
      // The order is that of AuthenticationContext's fields. The two tickets are both strings and
      // would compile the wrong way round. Account info and treatment are not kept, only the
      // caller gets them.
      SetContext({session.sessionTicket, session.entityToken, session.entity});
    };
    return m_connection.CallThen(Service::Backend, operation, adopt, arguments...);
  }

  HubConnection& m_connection;
  LogFiles& m_logs;
};

}  // namespace

// The only way to the class, which is local to this unit. The interfaces have virtual destructors,
// so it may be deleted as a BackendClient.
std::unique_ptr<BackendClient> MakeBackendClient(HubConnection& connection, LogFiles& logs) {
  return std::make_unique<LinkedBackendClient>(connection, logs);
}

}  // namespace services
