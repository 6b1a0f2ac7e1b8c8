#pragma once
// The chat of the player's clan.
//
//   the chat client's callback --> queue --> a view for each, once a frame --> three frames later the list scrolls
//
// The pinned message is one view for good, and always the list's last.

#include <deque>

#include "client/engine.h"
#include "platform/services/chat.h"
#include "sdk/social/chat_records.h"
#include "sdk/social/donation_records.h"

namespace Kalvon::SDK {
class Clan;
class PublicUser;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

class ClanChatDonationMessageUIElement;
class ClanChatEmojiMessageUIElement;
class ClanChatMessageUIElement;
class ClanInfoUI;
class UIItemBase;

// Stays active while its tab is hidden, so that it can close the connection when the menu goes.
class ClanChatUIController : public Component {
  DECLARE_FIELDS();

 public:
  virtual void Show();  // connects anew
  void Hide();
  void Disconnect();

  void OnReconnectClicked();
  void OnRequestCardClicked();
  void ShowDonationUI();
  void OnRequestSendMessageClicked();
  void OnCancelSendMessageClicked();
  void OnSendNewMessageClicked();
  void OnSendNewAdminMessageClicked();
  void ScrollToLastElement();

  // For the views of messages.
  void AddUserCache(std::shared_ptr<SDK::PublicUser> publicUser) { m_userCache.push_back(std::move(publicUser)); }
  std::shared_ptr<SDK::PublicUser> GetUserCache(std::string_view playfabId) const;
  void ScheduleScrollToLastPosition();

 protected:
  void OnWake() override;
  void OnFrame() override;
  void OnDestroy() override { Disconnect(); }

  virtual void OnShowPleaseWaitPopup();
  virtual void OnHidePleaseWaitPopup();
  virtual const ClanChatEmojiMessageUIElement& EmojiTemplate(bool /*isOwn*/) const;
  virtual void CreateAdminPinnedMessageObject(const SDK::ChatMessage& message);

  virtual void CheckInput() { m_ChatSendMessageButton->interactable = !m_isSending; }
  virtual std::string TextOfSendError(const std::string& error) const { return error; }
  virtual Task<bool> SendNewAdminMessage(std::string text);  // false when it was refused
  virtual std::string TextOfSentAdminMessage(const std::string& /*text*/) const { return "Message sent!"; }
  Task<> SendEmojiMessageTask(int emojiIndex);

  Ref<ClanInfoUI> m_clanInfoUI;
  Ref<Rect> messagesContainer;
  Ref<ClanChatMessageUIElement> m_pinnedMessage;
  Ref<engine::TextInput> m_ChatTextInput;
  Ref<Button> m_ChatSendMessageButton, m_chatAdminSendMessageButton;
  Ref<Object> m_emojiButtonRoot;
  std::deque<SDK::ChatMessage> m_MessagesQueue;
  std::shared_ptr<SDK::Clan> m_clan;  // as of the last connection
  bool m_isSending = false;

 private:
  // What one connection has begun ends with it: an older sequence never touches the list of a newer one.
  struct Connection : base::Lifetime {
    ~Connection() { EndLifetime(); }
    bool isLoading = true;  // the latest messages; those that arrive meanwhile wait
    int donationLoads = 0;
  };

  static Task<> ReconnectSequence(Connection& connection, ClanChatUIController& chat);
  static Task<> UpdateDonationRequests(Connection& connection, ClanChatUIController& chat);
  static Task<> CreateDonationMessageObject(Connection& connection, ClanChatUIController& chat,
                                            SDK::ChatMessage message);
  void OfferRetry(const std::string& error);
  void FollowDonations();
  void HandleOnMessageReceived(const SDK::ChatMessage& message);
  void BuildEmojiBar();

  void CreateMessageObject(const SDK::ChatMessage& message);
  void CreateEmojiMessageObject(const SDK::ChatMessage& message);
  template <class View>
  View& AddView(const View& viewTemplate);
  bool ExistsClanMember(const std::string& memberId) const;

  void OnNewDonationAdded(const SDK::DonationRequest& request);
  void OnDonationRequestsUpdated(const std::vector<SDK::DonationRequest>& requests);
  Task<> SendNewMessage(std::string text);

  int m_InitialMessagesCount = 10;
  Ref<ScrollView> scrollView;
  Ref<ClanChatMessageUIElement> m_ownTextTemplate, m_othersTextTemplate, m_systemTemplate;
  Ref<ClanChatEmojiMessageUIElement> m_emojiTemplate;
  Ref<ClanChatDonationMessageUIElement> m_donationTemplate;
  Ref<UIItemBase> m_SendMessageUI;  // absent where the text input is always there
  Ref<engine::TextInput> m_chatAdminTextInput;
  Ref<Object> m_noConnection;  // after a failed one

  std::vector<std::shared_ptr<SDK::PublicUser>> m_userCache;  // senders who are no members
  std::vector<SDK::DonationRequest> m_donationRequests;
  int m_FramesToRefresh = -1;              // until the list scrolls
  std::optional<Connection> m_connection;  // while the chat is shown
};

// It waits behind its own spinner, has a short emoji bar, and pinned messages with a title that can be withdrawn.
class ZarnClanChatUIController : public ClanChatUIController {
  DECLARE_FIELDS();

 public:
  static constexpr const char* kDisabledPinnedMessage = services::DisabledPinnedMessage;
  static constexpr char kTitleMessageSeparator[] = "<br>";

  void Show() override;
  void OnRequestSendEmojiClicked() { EmojiRootSetActive(true); }
  void EmojiRootSetActive(bool active);
  void DisableAdminPinnedMessage();
  void CheckInput() override;

 private:
  void OnStart() override;
  Routine WaitForChatLoadComplete();
  void SetLoadingAnimationState(bool state);

  void OnShowPleaseWaitPopup() override { SetLoadingAnimationState(true); }
  void OnHidePleaseWaitPopup() override { SetLoadingAnimationState(false); }
  const ClanChatEmojiMessageUIElement& EmojiTemplate(bool isOwn) const override;
  void CreateAdminPinnedMessageObject(const SDK::ChatMessage& message) override;

  std::string TextOfSendError(const std::string& error) const override;
  Task<bool> SendNewAdminMessage(std::string text) override;
  std::string TextOfSentAdminMessage(const std::string& text) const override;

  Ref<engine::TextInput> m_titleAdminTextInput;
  Ref<ClanChatEmojiMessageUIElement> m_othersEmojiTemplate;
  Ref<Object> m_fadeBg, m_loadingAnimation;
  int m_emojisNumber = 4;
  float m_chatDefaultLoadingTime = 4.5f;
  engine::RoutineHandle m_waitForChat;
};

}  // namespace Kalvon::ZarnVorda
