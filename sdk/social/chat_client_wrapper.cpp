/*
 * Stands between the game and the chat service's client, checks whether a call can be made at all
 * and turns refusals into logged error results. Initialize has to succeed before a clan channel
 * can be joined, and a channel has to be joined before messages can be sent. The tasks for
 * connecting and disconnecting are kept, so that callers share one that is still running. The
 * player, his clan and the backend are asked for through SignedIn at the time of the call.
 */
#include "sdk/social/chat_client_wrapper.h"

#include "platform/base/logger.h"
#include "platform/services/services.h"
#include "sdk/backend/backend_client.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/social/chat_service_client.h"
#include "sdk/social/clan.h"
#include "sdk/social/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

constexpr std::string_view ChatNotReady = "Unable to join to clan chat. client is not ready";

// The result type is a parameter so that calls which return messages or participants can fail in
// the same way; it must be constructible from a ChatCallResult.
template <class Result = ChatCallResult>
Result ChatFailure(std::string_view text) {
  base::Logger::LogError("{}", text);
  return Result{ChatCallResult::Error(std::string(text))};
}

// Logs the outcome; the service's reason for a failure follows our own words.
ChatCallResult Reported(const ChatCallResult& result, std::string_view failure, std::string_view success) {
  if (!result.Ok()) return ChatFailure(fmt::format("{}: {}", failure, result.errorMsg));
  base::Logger::Log("{}", success);
  return result;
}

}  // namespace

ChatClientWrapper::ChatClientWrapper(Core& core, std::string appId)
    : m_core(core), m_client(std::make_unique<ChatServiceClient>(core.Services().Chat(), std::move(appId))) {}

// The body runs before the members are destroyed, so m_client still exists during EndLifetime.
ChatClientWrapper::~ChatClientWrapper() { EndLifetime(); }

Task<ChatCallResult> ChatClientWrapper::Initialize() {
  // A caller who comes while a connection is being made gets the task already running. A finished
  // one is replaced, so calling again after a failure makes a new attempt.
  if (!m_connecting || m_connecting->Done()) m_connecting = Connect();
  return *m_connecting;
}

Task<ChatCallResult> ChatClientWrapper::Connect() {
  // Without this wait the next check could still see the old connection and report success for one
  // that is about to end.
  if (m_closing) co_await *m_closing;
  if (m_client->IsInitialized()) co_return ChatCallResult();

  // A token is fetched for each connection and kept nowhere; one that is refused gets a second chance.
  ChatCallResult result = ChatCallResult::Error("There is no chat in offline mode");
  // The error set above lets the loop begin, and it is the answer in offline mode, where the loop
  // is never entered. If both tries fail, the error of the second is reported.
  for (int tries = 0; tries < 2 && !result.Ok() && !m_core.Config().offlineMode; ++tries) {
    auto token = co_await SignedIn::Backend().GetChatAccessToken(Transaction("GetChatAccessToken"));
    if (!token.success || !token.data) {
      result = ChatCallResult::Error(token.message);
      // Only a refused connection is tried again; without a token there is nothing to connect
      // with.
      break;
    }
    result = co_await m_client->Initialize(SignedIn::PlayerId(), *token.data);
  }
  co_return Reported(result, "Unable to initialize chat client", "Chat client initialization complete");
}

Task<ChatCallResult> ChatClientWrapper::Close() {
  if (!m_closing || m_closing->Done()) m_closing = Disconnect();
  return *m_closing;
}

Task<ChatCallResult> ChatClientWrapper::Disconnect() {
  // Closing what is not connected counts as success and logs nothing.
  if (!m_client->IsInitialized()) co_return ChatCallResult();
  ChatCallResult result = co_await m_client->Close();
  co_return Reported(result, "Unable to disconnect current chat client", "Client disconnected");
}

Task<ChatCallResult> ChatClientWrapper::JoinClanChat(ChatMessageHandler onMessageReceived) {
  if (!m_client->IsInitialized()) co_return ChatFailure(ChatNotReady);
  if (!SignedIn::Player().HasClan()) co_return ChatFailure("Unable to join to clan chat. User is not part of any clan");

  // An own copy, so the channel and the log name the same clan even if the player's clan changes
  // during the waits below.
  const std::string clanId = SignedIn::ClanId();
  // Already in the right channel: the handler passed in is not used in this case.
  if (m_client->Channel() == clanId) co_return ChatCallResult();
  if (m_client->IsConnectedToClanChat()) {  // that of a clan which has kicked the player out
    // The outcome of leaving is not looked at; ForgetChannel follows in either case, and then the
    // new channel is joined.
    co_await m_client->DisconnectFromChannel();
    ForgetChannel();
  }

  ChatCallResult result = co_await m_client->ConnectToChannel(clanId, std::move(onMessageReceived));
  co_return Reported(result, fmt::format("Unable to connect to channel {}. Error", clanId),
                     fmt::format("Chat client connected to channel {} successfully", clanId));
}

void ChatClientWrapper::ForgetChannel() { m_client->ForgetChannel(); }

// An empty optional means that sending may go ahead. A refusal has already been logged here, so
// callers just return it.
std::optional<ChatCallResult> ChatClientWrapper::RefusalToSend() const {
  if (!m_client->IsInitialized()) return ChatFailure(ChatNotReady);
  if (m_client->IsConnectedToClanChat()) return std::nullopt;
  return ChatFailure("Unable to send chat message. client is not part of any clan chat");
}

Task<ChatCallResult> ChatClientWrapper::SendSimpleTextMessage(std::string message) {
  if (auto refusal = RefusalToSend()) co_return *refusal;
  ChatCallResult result = co_await m_client->SendSimpleMessageToChannel(std::move(message));
  co_return Reported(result, "Unable to send chat message", "Chat message sent");
}

Task<ChatCallResult> ChatClientWrapper::SendEmojiMessage(std::int32_t emojiIndex) {
  return SendData(ChatMessageType::Emoji, ChatCustomMessageTypes::Emoji{emojiIndex}.Write());
}

Task<ChatCallResult> ChatClientWrapper::SendCardDonationMessage(const DonationRequest& donationRequest) {
  // The id is written into the string before SendData starts, so the request need not outlive this
  // call.
  return SendData(ChatMessageType::Donation, ChatCustomMessageTypes::Donation{donationRequest.donationId}.Write());
}

Task<ChatCallResult> ChatClientWrapper::SendData(ChatMessageType type, std::string data) {
  if (auto refusal = RefusalToSend()) co_return *refusal;
  // The text stays empty, since the content is in the data and the type tells how to read it. The
  // client's result is returned without a log entry of its own.
  co_return co_await m_client->SendComplexMessageToChannel("", std::move(data), type);
}

Task<ChatCallResult> ChatClientWrapper::SendClanAdminMessage(std::string message) {
  if (!m_client->IsInitialized()) co_return ChatFailure("Unable to join to clan chat. Client is not ready!");
  if (!m_client->IsConnectedToClanChat()) {
    co_return ChatFailure("Unable to send chat message. Client is not part of any clan chat!");
  }
  if (!SignedIn::OwnClan()->IsAdmin()) {
    co_return ChatFailure("Unable to send chat message. User is not an admin of the clan!");
  }

  // Detached, so the message goes to the channel without waiting for the backend, and a failure
  // there does not show in the result.
  base::Detach(SignedIn::Backend().SendClanAdminMessage(SignedIn::ClanId(), message, SignedIn::PlayerId(),
                                                        Transaction("SendClanAdminMessage")));
  co_return co_await m_client->SendComplexMessageToChannel(message, message, ChatMessageType::Admin);
}

Task<ChatMessagesResult> ChatClientWrapper::GetLastMessages(std::int32_t amount) {
  // The reason assumes that there is no channel to ask. When there is one and the call fails, the
  // service's own message takes its place.
  std::string reason = m_client->IsInitialized() ? "client is not part of any clan chat" : "client is not ready";
  if (m_client->IsConnectedToClanChat()) {
    ChatMessagesResult result = co_await m_client->GetPreviousMessagesFromChannel(amount);
    if (result.Ok()) co_return result;
    reason = result.errorMsg;
  }
  co_return ChatFailure<ChatMessagesResult>("Unable to retrieve last chat messages: " + reason);
}

// The id is taken by value because the log text after the wait still needs it.
Task<ChatCallResult> ChatClientWrapper::BlockUserById(std::string uId) {
  if (!m_client->IsInitialized()) co_return ChatFailure("Unable to block user. Client is not ready");
  ChatCallResult result = co_await m_client->BlockUserById(uId);
  co_return Reported(result, "Unable to block userId " + uId, fmt::format("UserId {} blocked", uId));
}

Task<ChatCallResult> ChatClientWrapper::UnblockUserById(std::string uId) {
  if (!m_client->IsInitialized()) co_return ChatFailure("Unable to unblock user. Client is not ready");
  ChatCallResult result = co_await m_client->UnblockUserById(uId);
  co_return Reported(result, "Unable to unblock userId " + uId, fmt::format("UserId {} unblocked", uId));
}

// Asks the client directly, without a check for a connection.
bool ChatClientWrapper::IsUserIdBlockedByMe(std::string_view uId) const { return m_client->IsUserIdBlockedByMe(uId); }

Task<ChatParticipantsResult> ChatClientWrapper::RetrieveBlockedUsersList() {
  if (!m_client->IsInitialized()) {
    co_return ChatFailure<ChatParticipantsResult>("Unable to retrieve blocked user list. Client is not ready");
  }
  ChatParticipantsResult result = co_await m_client->RetrieveBlockedUserList();
  if (!result.Ok()) {
    co_return ChatFailure<ChatParticipantsResult>("Unable to retrieve blocked user list: " + result.errorMsg);
  }
  base::Logger::Log("Blocked user list retrieved");
  // A successful but empty list logs only the line above.
  for (const ChatUser& user : result.users) base::Logger::Log("id={}", user.id);
  co_return result;
}

}  // namespace Kalvon::SDK
