/*
 * Runs the clan chat over the service's client and turns its outcomes into results with a text.
 * Initialize connects and registers OnMessageReceived under the player's id; ConnectToChannel then
 * finds or creates the clan's channel and enters it, and sending and history work on m_channel
 * from there on. Live messages, the player's own sent ones and history all pass through Convert,
 * which drops blocked senders by the service's mark or by m_blockedUsers. The state can change
 * during a wait, so what is needed afterwards is copied before it or checked again.
 */
#include "sdk/social/chat_service_client.h"

#include "platform/base/logger.h"

namespace Kalvon::SDK {
namespace {

template <class T>
ChatCallResult ChatResultOf(const services::Outcome<T>& outcome) {
  return outcome.Ok() ? ChatCallResult() : ChatCallResult::Error(outcome.Error().message);
}

ChatUserConnectionStatusType StatusOf(services::ChatConnection connection) {
  using Status = ChatUserConnectionStatusType;
  if (connection == services::ChatConnection::Online) return Status::Online;
  return connection == services::ChatConnection::Offline ? Status::Offline : Status::Unknown;
}

}  // namespace

ChatServiceClient::ChatServiceClient(services::IChatClient& service, std::string appId)
    : m_service(service), m_appId(std::move(appId)) {}

ChatServiceClient::~ChatServiceClient() {
  EndLifetime();
  // The handler is bound to a bare this, so the service must let go of it before the object is
  // gone. Without a user id none was registered.
  if (m_userId) m_service.RemoveChannelHandler(*m_userId);
}

base::Task<ChatCallResult> ChatServiceClient::Initialize(std::string userId, std::string accessToken) {
  m_service.Initialize(m_appId);
  auto user = co_await m_service.Connect(userId, std::move(accessToken));
  if (user.Ok()) {
    // Set only after the service has accepted the connection, because IsInitialized and the
    // removal of the handler both go by this id.
    m_userId = userId;
    m_service.SetChannelHandler(userId, std::bind_front(&ChatServiceClient::OnMessageReceived, this));
    // Detached, so the caller does not wait for the list, and a failure to load it does not fail
    // the connection.
    base::Detach(LoadBlockedUsers());
  }
  co_return ChatResultOf(user);
}

// Until the list has come, the service's own mark on a message keeps blocked senders out.
base::Task<> ChatServiceClient::LoadBlockedUsers() {
  // Close keeps the blocked players, so those of an earlier connection, perhaps of another player,
  // are dropped here before the new list is asked for.
  m_blockedUsers.clear();
  ChatParticipantsResult blocked = co_await RetrieveBlockedUserList();
  if (!blocked.Ok()) base::Logger::LogWarning("{}", blocked.errorMsg);
}

base::Task<ChatCallResult> ChatServiceClient::Close() {
  // The channel is left while the connection still stands. A refusal is ignored here:
  // DisconnectFromChannel then keeps m_channel, and the ForgetChannel below clears it anyway.
  if (m_channel) co_await DisconnectFromChannel();
  if (m_userId) m_service.RemoveChannelHandler(*m_userId);
  co_await m_service.Disconnect();
  m_userId.reset();
  ForgetChannel();
  co_return ChatCallResult();
}

base::Task<ChatCallResult> ChatServiceClient::ConnectToChannel(std::string clanId,
                                                               ChatMessageHandler onMessageReceived) {
  base::Logger::Log("Channel ID: {} App ID: {}", clanId, m_appId);

  // Only a list that has come says that there is no channel yet; a second one would split the clan's chat.
  auto channels = co_await m_service.ListOpenChannels(clanId);
  if (!channels.Ok()) co_return ChatResultOf(channels);
  if (std::ranges::find(channels.Result(), clanId) == channels.Result().end()) {
    auto created = co_await m_service.CreateOpenChannel(clanId);
    if (!created.Ok()) {
      co_return ChatCallResult::Error(
          fmt::format("Unable to auto-create channel [{}]: {}", clanId, created.Error().message));
    }
  }

  auto entered = co_await m_service.EnterChannel(clanId);
  // Close may have finished during the waits above. Storing the channel then would make
  // IsConnectedToClanChat true without a connection.
  if (entered.Ok() && IsInitialized()) {
    m_channel = clanId;
    m_onMessageReceived = std::move(onMessageReceived);
  }
  co_return ChatResultOf(entered);
}

base::Task<ChatCallResult> ChatServiceClient::DisconnectFromChannel() {
  if (!m_channel) co_return ChatCallResult::Error("Unable to exit: invalid chat channel");
  auto left = co_await m_service.ExitChannel(*m_channel);
  // If the service refuses, channel and handler stay, so messages keep arriving and the call can
  // be repeated.
  if (left.Ok()) ForgetChannel();
  co_return ChatResultOf(left);
}

// Clears this side only and sends nothing to the service. Channel and handler go together, which
// also releases whatever the handler has captured.
void ChatServiceClient::ForgetChannel() {
  m_channel.reset();
  m_onMessageReceived = nullptr;
}

base::Task<ChatCallResult> ChatServiceClient::SendSimpleMessageToChannel(std::string message) {
  // A simple message travels in the text with empty data; Convert picks the same field when it
  // reads the type back.
  return SendComplexMessageToChannel(std::move(message), {}, ChatMessageType::Simple);
}

base::Task<ChatCallResult> ChatServiceClient::SendComplexMessageToChannel(std::string message, std::string data,
                                                                          ChatMessageType type) {
  if (!m_channel) co_return ChatCallResult::Error("Unable to send message without valid chat channel");
  // The channel is copied because m_channel may be reset or replaced during the send.
  // OnMessageReceived compares the copy with the current channel, so a message sent to a channel
  // that was left meanwhile does not reach the handler.
  const std::string channel = *m_channel, customType(base::NameOf(type));
  auto sent = co_await m_service.SendUserMessage(channel, std::move(message), std::move(data), customType);
  if (!sent.Ok()) co_return ChatCallResult::Error("Unable to send message: " + sent.Error().message);
  OnMessageReceived(channel, sent.Result());
  co_return ChatCallResult();
}

base::Task<ChatMessagesResult> ChatServiceClient::GetPreviousMessagesFromChannel(std::int32_t amount) {
  if (!m_channel) {
    co_return ChatMessagesResult{ChatCallResult::Error("Unable to retrieve messages: invalid chat channel")};
  }
  auto history = co_await m_service.LoadPreviousMessages(*m_channel, amount, true);
  if (!history.Ok()) {
    co_return ChatMessagesResult{ChatCallResult::Error("Unable to retrieve messages: " + history.Error().message)};
  }

  ChatMessagesResult result;
  for (const services::ChatServiceMessage& message : history.Result()) {
    // Dropped messages are not made up for: if 20 were loaded and 3 came from blocked players, the
    // result has 17.
    if (auto converted = Convert(message)) result.messages.push_back(std::move(*converted));
  }
  co_return result;
}

base::Task<ChatParticipantsResult> ChatServiceClient::RetrieveChannelParticipants() {
  // Stands for the case without a channel; a refusal by the service replaces it, so both failures
  // share the return at the end.
  std::string reason = "invalid chat channel";
  if (m_channel) {
    auto users = co_await m_service.ListParticipants(*m_channel);
    if (users.Ok()) co_return Convert(users.Result());
    reason = users.Error().message;
  }
  co_return ChatParticipantsResult{ChatCallResult::Error("Unable to retrieve participants: " + reason)};
}

base::Task<ChatCallResult> ChatServiceClient::BlockUserById(std::string uId) {
  auto blocked = co_await m_service.BlockUser(uId);
  // Changed only once the service has agreed, so a refused call leaves the local filter as it was.
  if (blocked.Ok()) m_blockedUsers.insert(uId);
  co_return ChatResultOf(blocked);
}

base::Task<ChatCallResult> ChatServiceClient::UnblockUserById(std::string uId) {
  auto unblocked = co_await m_service.UnblockUser(uId);
  if (unblocked.Ok()) m_blockedUsers.erase(uId);
  co_return ChatResultOf(unblocked);
}

base::Task<ChatParticipantsResult> ChatServiceClient::RetrieveBlockedUserList() {
  auto users = co_await m_service.ListBlockedUsers();
  if (!users.Ok()) {
    co_return ChatParticipantsResult{
        ChatCallResult::Error("Unable to retrieve blocked users list: " + users.Error().message)};
  }
  // A failed request has returned by now and kept the old set. The set must be filled before
  // Convert runs, which takes isBlockedByMe from it.
  m_blockedUsers.clear();
  for (const services::ChatServiceUser& user : users.Result()) m_blockedUsers.insert(user.id);
  co_return Convert(users.Result());
}

void ChatServiceClient::OnMessageReceived(const std::string& channel, const services::ChatServiceMessage& message) {
  // An empty m_channel equals no name, so messages that arrive after ForgetChannel end here too.
  if (channel != m_channel) return;
  std::optional<ChatMessage> converted = Convert(message);
  // ForgetChannel, called from inside the handler, would otherwise destroy the function object
  // while it runs.
  ChatMessageHandler handler = m_onMessageReceived;  // it may leave the channel
  if (converted && handler) handler(*converted);
}

std::optional<ChatMessage> ChatServiceClient::Convert(const services::ChatServiceMessage& message) const {
  using Kind = services::ChatMessageKind;
  base::Logger::Log("Chat Message type: {}", base::NameOf(message.kind));
  ChatMessage converted;
  converted.id = message.id;
  converted.creationTs = message.created;
  // A custom type that is no name of ChatMessageType, such as an empty one, reads as Simple, so
  // its text is still shown.
  converted.type = base::EnumOf<ChatMessageType>(message.customType).value_or(ChatMessageType::Simple);

  if (message.kind == Kind::User) {
    bool blocked = message.senderBlocked || IsUserIdBlockedByMe(message.senderId);
    base::Logger::Log("Chat sender userid: {} ({})", message.senderId, blocked ? "blocked" : "unblocked");
    if (blocked) return std::nullopt;
    converted.senderId = message.senderId;
    // Only the service says who was kicked or promoted.
    if (converted.type == ChatMessageType::System) converted.type = ChatMessageType::Simple;
  } else if (message.kind != Kind::Service) {
    base::Logger::LogError("Unknown message type: {}", base::NameOf(message.kind));
    return std::nullopt;
  }

  // Chosen after the type was corrected: a player's message marked "System" with the text "hi" and
  // a record in its data comes out as Simple with "hi", and the record is ignored. Donation, JSON,
  // Emoji and Admin take their content from data.
  bool isText = converted.type == ChatMessageType::Simple || converted.type == ChatMessageType::System;
  converted.content = isText ? message.text : message.data;
  return converted;
}

ChatParticipantsResult ChatServiceClient::Convert(const std::vector<services::ChatServiceUser>& users) const {
  ChatParticipantsResult result;
  for (const services::ChatServiceUser& user : users) {
    result.users.push_back(
        {user.id, user.nickname, StatusOf(user.connection), user.lastSeen, IsUserIdBlockedByMe(user.id)});
  }
  return result;
}

}  // namespace Kalvon::SDK
