#pragma once
// Messages and users of the clan chat, and how its operations end.
//
// Whatever a message holds was written by another player: it is shown as it is, and never obeyed.

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Kalvon::SDK {

// A message carries its type by name.
enum class ChatMessageType { Simple, Donation, JSON, Emoji, Admin, System };

struct ChatMessage {
  std::int64_t id = 0;
  std::int64_t creationTs = 0;  // milliseconds since 1970
  std::string senderId;         // empty: the service itself
  ChatMessageType type = ChatMessageType::Simple;
  std::string content;  // a text, or for Donation, Emoji and System one of the records below as JSON
};

using ChatMessageHandler = std::function<void(const ChatMessage&)>;

// Read gives none for a content that is not such a record.
namespace ChatCustomMessageTypes {

struct Emoji {
  std::int32_t emojiIndex = 0;

  std::string Write() const;
  static std::optional<Emoji> Read(std::string_view content);
};

struct Donation {
  std::string donationId;

  std::string Write() const;
  static std::optional<Donation> Read(std::string_view content);
};

enum class SystemMessageTypes {
  GroupUpdate = 101,
  GroupPlayerJoin,
  GroupPlayerLeave,
  GroupPlayerKicked,
  GroupNewAdmin
};

struct System {
  SystemMessageTypes type = SystemMessageTypes::GroupUpdate;
  std::string playFabId;  // whom it concerns
  std::string message;

  static std::optional<System> Read(std::string_view content);
};

}  // namespace ChatCustomMessageTypes

enum class ChatUserConnectionStatusType { Unknown, Online, Offline };

struct ChatUser {
  std::string id;
  std::string name;
  ChatUserConnectionStatusType onlineStatus = ChatUserConnectionStatusType::Unknown;
  std::int64_t lastSeenTs = 0;
  bool isBlockedByMe = false;
};

enum class ChatCallStatus { OK, Error };

struct ChatCallResult {
  ChatCallStatus status = ChatCallStatus::OK;
  std::string errorMsg;  // empty on success

  bool Ok() const { return status == ChatCallStatus::OK; }
  static ChatCallResult Error(std::string text) { return {ChatCallStatus::Error, std::move(text)}; }
};

struct ChatMessagesResult : ChatCallResult {
  std::vector<ChatMessage> messages = {};  // the newest first
};

struct ChatParticipantsResult : ChatCallResult {
  std::vector<ChatUser> users = {};
};

}  // namespace Kalvon::SDK
