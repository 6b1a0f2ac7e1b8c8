#pragma once
// The one way into the clan chat. A failure is a result with a text that a screen may show, never an exception.
//
//   not initialised --Initialize--> initialised --JoinClanChat--> in the clan's channel;  Close leads back from both

#include <memory>
#include <optional>

#include "platform/base/task.h"
#include "sdk/social/chat_records.h"

namespace Kalvon::SDK {

class ChatServiceClient;
class Core;
struct DonationRequest;

class ChatClientWrapper : public base::Lifetime {
 public:
  ChatClientWrapper(Core& core, std::string appId);
  ~ChatClientWrapper();

  base::Task<ChatCallResult> Initialize();  // shares a connection that is being made, waits for one that closes
  base::Task<ChatCallResult> Close();

  // The handler gets the player's own messages too. In the clan's channel already, the earlier handler stays.
  base::Task<ChatCallResult> JoinClanChat(ChatMessageHandler onMessageReceived);
  void ForgetChannel();  // the service puts out of the channel who leaves the clan, also if he comes back

  base::Task<ChatCallResult> SendSimpleTextMessage(std::string message);
  base::Task<ChatCallResult> SendEmojiMessage(std::int32_t emojiIndex);
  base::Task<ChatCallResult> SendCardDonationMessage(const DonationRequest& donationRequest);
  base::Task<ChatCallResult> SendClanAdminMessage(std::string message);  // also into the members' inboxes
  base::Task<ChatMessagesResult> GetLastMessages(std::int32_t amount);

  // Nothing of a blocked player is shown, old messages included. These need no channel.
  base::Task<ChatCallResult> BlockUserById(std::string uId);
  base::Task<ChatCallResult> UnblockUserById(std::string uId);
  bool IsUserIdBlockedByMe(std::string_view uId) const;
  base::Task<ChatParticipantsResult> RetrieveBlockedUsersList();

 private:
  base::Task<ChatCallResult> Connect();
  base::Task<ChatCallResult> Disconnect();
  std::optional<ChatCallResult> RefusalToSend() const;
  base::Task<ChatCallResult> SendData(ChatMessageType type, std::string data);

  Core& m_core;
  std::unique_ptr<ChatServiceClient> m_client;
  std::optional<base::Task<ChatCallResult>> m_connecting;
  std::optional<base::Task<ChatCallResult>> m_closing;
};

}  // namespace Kalvon::SDK
