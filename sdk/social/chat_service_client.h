#pragma once
// The clan chat in the terms of the chat service: a connection as the player, one open channel that is named by the
// clan's id, and the set of players whose messages he does not want to see.

#include <set>

#include "platform/base/task.h"
#include "platform/services/chat.h"
#include "sdk/social/chat_records.h"

namespace Kalvon::SDK {

class ChatServiceClient : public base::Lifetime {
 public:
  ChatServiceClient(services::IChatClient& service, std::string appId);
  ~ChatServiceClient();

  bool IsInitialized() const { return m_userId.has_value(); }
  base::Task<ChatCallResult> Initialize(std::string userId, std::string accessToken);
  base::Task<ChatCallResult> Close();  // never fails; the blocked players stay known

  bool IsConnectedToClanChat() const { return m_channel.has_value(); }
  const std::optional<std::string>& Channel() const { return m_channel; }
  base::Task<ChatCallResult> ConnectToChannel(std::string clanId, ChatMessageHandler onMessageReceived);
  base::Task<ChatCallResult> DisconnectFromChannel();
  void ForgetChannel();

  // The handler has the sent message before the task ends.
  base::Task<ChatCallResult> SendSimpleMessageToChannel(std::string message);
  base::Task<ChatCallResult> SendComplexMessageToChannel(std::string message, std::string data, ChatMessageType type);
  base::Task<ChatMessagesResult> GetPreviousMessagesFromChannel(std::int32_t amount);
  base::Task<ChatParticipantsResult> RetrieveChannelParticipants();

  base::Task<ChatCallResult> BlockUserById(std::string uId);
  base::Task<ChatCallResult> UnblockUserById(std::string uId);
  bool IsUserIdBlockedByMe(std::string_view uId) const { return m_blockedUsers.contains(uId); }
  base::Task<ChatParticipantsResult> RetrieveBlockedUserList();

 private:
  base::Task<> LoadBlockedUsers();
  void OnMessageReceived(const std::string& channel, const services::ChatServiceMessage& message);
  std::optional<ChatMessage> Convert(const services::ChatServiceMessage& message) const;  // none: it is dropped
  ChatParticipantsResult Convert(const std::vector<services::ChatServiceUser>& users) const;

  services::IChatClient& m_service;
  std::string m_appId;
  std::optional<std::string> m_userId;  // also names our handler at the service
  std::optional<std::string> m_channel;
  ChatMessageHandler m_onMessageReceived;
  std::set<std::string, std::less<>> m_blockedUsers;
};

}  // namespace Kalvon::SDK
