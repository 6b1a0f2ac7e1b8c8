#pragma once
// Chat: every clan has one channel, named by its id. After a lost link the client connects and enters its channels
// again by itself and reports nothing; the handlers get the messages of the gap late.

#include <functional>

#include "platform/services/common.h"

namespace services {

enum class ChatConnection { NotAvailable, Online, Offline };

struct ChatServiceUser {
  std::string id;
  std::string nickname;
  ChatConnection connection = ChatConnection::NotAvailable;
  std::int64_t lastSeen = 0;
};

enum class ChatMessageKind { User, Service, Other };

struct ChatServiceMessage {
  ChatMessageKind kind = ChatMessageKind::User;
  std::int64_t id = 0;
  std::int64_t created = 0;
  std::string customType;
  std::string data;
  std::string text;
  std::string senderId;
  bool senderBlocked = false;
};

// A leader's message that contains it takes back the one that he has pinned. Nobody gets mail about it.
inline constexpr char DisabledPinnedMessage[] = "[/message disabled]";

using ChatHandler = std::function<void(const std::string& channel, const ChatServiceMessage& message)>;

class IChatClient {
 public:
  virtual ~IChatClient() = default;

  virtual void Initialize(std::string applicationId) = 0;
  virtual Answer<ChatServiceUser> Connect(std::string userId, std::string accessToken) = 0;
  virtual Task<> Disconnect() = 0;
  virtual void SetChannelHandler(std::string identifier, ChatHandler handler) = 0;  // the same identifier replaces
  virtual void RemoveChannelHandler(std::string identifier) = 0;

  virtual Answer<std::vector<std::string>> ListOpenChannels(std::string keyword) = 0;
  virtual Answer<std::string> CreateOpenChannel(std::string name) = 0;
  virtual Answer<Nothing> EnterChannel(std::string name) = 0;
  virtual Answer<Nothing> ExitChannel(std::string name) = 0;

  // The sender gets his message as the answer, not through his handlers.
  virtual Answer<ChatServiceMessage> SendUserMessage(std::string channel, std::string text, std::string data,
                                                     std::string customType) = 0;
  // Reverse: the newest first.
  virtual Answer<std::vector<ChatServiceMessage>> LoadPreviousMessages(std::string channel, std::int32_t limit,
                                                                       bool reverse) = 0;

  virtual Answer<std::vector<ChatServiceUser>> ListParticipants(std::string channel) = 0;
  virtual Answer<std::vector<ChatServiceUser>> ListBlockedUsers() = 0;
  virtual Answer<Nothing> BlockUser(std::string userId) = 0;
  virtual Answer<Nothing> UnblockUser(std::string userId) = 0;
};

}  // namespace services
