/*
 * Runs the clan chat: it connects, loads the latest messages, queues what arrives and turns the
 * queue into views. A connection object marks the chat as shown; showing or reconnecting clears
 * the old state and makes a new one, and hiding drops it. Messages wait in the queue until
 * connection and member list are ready, and OnFrame then creates one view for each, by type.
 * Donation requests are kept in a list beside the messages, refreshed by events and polls, which
 * the request views follow. The game's variant adds pinned titles, an emoji panel and a loading
 * phase of its own.
 */
#include "client/screens/social/clan_chat.h"

#include "client/app/core/app_core.h"
#include "client/app/menu/navigation.h"
#include "client/app/menu/ui_manager.h"
#include "client/match/hud/emotes.h"
#include "client/screens/social/card_requests.h"
#include "client/screens/social/chat_donation.h"
#include "client/screens/social/clan_cards.h"
#include "client/screens/social/clan_screen.h"
#include "client/screens/social/donation_list.h"
#include "client/screens/social/social_tools.h"
#include "client/ui/common/ui_items.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/failures.h"
#include "client/ui/popups/please_wait_popup.h"
#include "client/ui/popups/response_popup.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/main_queue.h"
#include "platform/engine/services/localization.h"
#include "sdk/core/core.h"
#include "sdk/social/chat_client_wrapper.h"
#include "sdk/social/clan.h"
#include "sdk/social/signed_in.h"
#include "sdk/social/user_donations_listener.h"
#include "sdk/user/public_user.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

// Gives a reference, so callers need no null test; without a client the exception ends the call
// that asked.
SDK::ChatClientWrapper& ClanChatClient() {
  SDK::ChatClientWrapper* client = SDK::SignedIn::TheCore().ChatClient();
  if (!client) throw base::OwnerGone{};  // the core is shutting down
  return *client;
}

int LoadedEmojiCount() { return UnityCore::Instance()->EmotesCollection()->LoadedAssetsCount(); }

}  // namespace

DEFINE_FIELDS(ClanChatUIController, Component, m_clanInfoUI, m_InitialMessagesCount, scrollView, messagesContainer,
              m_pinnedMessage, m_noConnection, m_ownTextTemplate, m_othersTextTemplate, m_systemTemplate,
              m_emojiTemplate, m_donationTemplate, m_SendMessageUI, m_ChatTextInput, m_ChatSendMessageButton,
              m_emojiButtonRoot, m_chatAdminTextInput, m_chatAdminSendMessageButton, &ClanChatUIController::Show,
              &ClanChatUIController::Hide, &ClanChatUIController::OnReconnectClicked,
              &ClanChatUIController::OnRequestCardClicked, &ClanChatUIController::ShowDonationUI,
              &ClanChatUIController::ScrollToLastElement, &ClanChatUIController::OnRequestSendMessageClicked,
              &ClanChatUIController::OnCancelSendMessageClicked, &ClanChatUIController::OnSendNewMessageClicked,
              &ClanChatUIController::OnSendNewAdminMessageClicked);

// The messages are written in the player's language and with his name.
void ClanChatUIController::OnWake() {
  // A hidden chat has no connection and is left alone; it is written anew anyway when shown.
  auto writeAnew = [this] {
    if (m_connection) OnReconnectClicked();
  };
  engine::Localization::Changed().Add(*this, writeAnew);
  SDK::User& player = SDK::SignedIn::Player();
  // The event also fires for changes other than the name, such as card counts after a gift. The
  // lambda keeps the last alias and reconnects only when it differs, then remembers the new one.
  player.UserDataReceivedEvent.Add(*this, [&player, writeAnew, alias = player.Alias()]() mutable {
    if (alias == player.Alias()) return;
    alias = player.Alias();
    writeAnew();
  });
}

// ---- The connection

void ClanChatUIController::Show() {
  OnCancelSendMessageClicked();
  OnReconnectClicked();
  BuildEmojiBar();
}

// Brings the controller back to an empty state. The channel itself stays joined; Disconnect is
// what closes the client.
void ClanChatUIController::Hide() {
  // Goes first, since OnFrame and the message handler take a missing connection as the sign to do
  // nothing.
  m_connection.reset();
  m_donationRequests.clear();
  m_userCache.clear();
  m_MessagesQueue.clear();
  // The pinned view lives among the messages but is a single, reused object, so it is spared while
  // the copies are destroyed.
  engine::DestroyChildren(messagesContainer->GetObject(), m_pinnedMessage ? &m_pinnedMessage->GetObject() : nullptr);
}

void ClanChatUIController::Disconnect() {
  // Both the core and its client may already be gone, so this tests them instead of using
  // ClanChatClient, which would throw.
  const SDK::Core* core = SDK::Core::Instance();
  if (core && core->ChatClient()) base::Detach(core->ChatClient()->Close());
}

void ClanChatUIController::OnReconnectClicked() {
  if (SDK::SignedIn::ClanId().empty()) return Logger::LogWarning("Unable to connect to chat. user doesn't have a clan");
  // Clears views, queue and caches before the new connection, or the latest messages would be
  // shown twice after a reconnect.
  Hide();
  SetShown(m_pinnedMessage, false);  // it comes with the latest messages, while its sender leads the clan
  SetShown(m_noConnection, false);
  // The matching hide is in the exit guard of ReconnectSequence, so the popup has to be shown
  // before that starts.
  OnShowPleaseWaitPopup();
  m_clan = SDK::SignedIn::OwnClan();
  m_clanInfoUI->Setup(m_clan);
  base::Detach(ReconnectSequence(m_connection.emplace(), *this));
}

// Initializes the client, joins the channel, loads donations, members and messages, and puts the
// result into the queue. A failure of the first two steps offers a retry; one in the loading part
// shows the connection notice.
Task<> ClanChatUIController::ReconnectSequence(Connection& connection, ClanChatUIController& chat) {
  // Runs on each way out, success or failure, and so OnFrame is released and the wait popup hidden
  // in any case. The screen may have been destroyed during a wait, hence the tested reference.
  base::OnExit loaded([&connection, screen = Ref(chat)] {
    connection.isLoading = false;
    if (screen) screen->OnHidePleaseWaitPopup();
  });
  // The client keeps its first handler for as long as it is in the channel.
  const SDK::ChatMessageHandler receive = [screen = Ref(chat)](const SDK::ChatMessage& message) {
    // Leads to the controller and not to this connection, because the handler outlives a
    // reconnect.
    if (screen) screen->HandleOnMessageReceived(message);
  };
  SDK::ChatCallResult result = co_await ClanChatClient().Initialize();
  if (result.Ok()) result = co_await ClanChatClient().JoinClanChat(receive);
  if (!result.Ok()) co_return chat.OfferRetry(result.errorMsg);

  // Starts with what the listener already knows; the load below replaces it with a fresh list.
  chat.m_donationRequests = SDK::SignedIn::TheCore().UserDonationsListener()->DonationRequests();
  SDK::ChatMessagesResult latest;
  try {
    const Task<SDK::ChatMessagesResult> messages = ClanChatClient().GetLastMessages(chat.m_InitialMessagesCount);
    const Task<> donations = UpdateDonationRequests(connection, chat);
    // Members are loaded unless still fresh, because names, pinned messages and the check on
    // donation senders depend on them.
    if (!chat.m_clan->MembersAreFresh()) co_await SocialTools::LoadMembers(chat.m_clan);
    co_await donations;
    latest = co_await messages;
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "An error happened while connecting to chat");
    SetShown(chat.m_noConnection, true);
    co_return SocialTools::TellFailure("An error happened while connecting to chat ...");
  }
  // Placed after the loading, so events are followed only when it has succeeded.
  chat.FollowDonations();
  // What has arrived meanwhile is newer than these, or one of them.
  std::erase_if(chat.m_MessagesQueue, [&](const SDK::ChatMessage& arrived) {
    // A message can come both through the handler and in the loaded batch. The batch's copy is
    // kept, as it has the right place in the order.
    return std::ranges::count(latest.messages, arrived.id, &SDK::ChatMessage::id) > 0;
  });
  // The batch is newest first and is inserted in reverse. With 7, 6, 5 loaded and 7, 8 arrived,
  // the queue becomes 5, 6, 7, 8.
  chat.m_MessagesQueue.insert(chat.m_MessagesQueue.begin(), latest.messages.rbegin(), latest.messages.rend());
}

void ClanChatUIController::OfferRetry(const std::string& error) {
  SetShown(m_noConnection, true);
  SimpleOkPopUp* popup = SimpleOkPopUp::Instance();
  if (popup) popup->Show(TextOfFailure(error), [chat = Ref(this)] { chat->OnReconnectClicked(); });
}

void ClanChatUIController::OnShowPleaseWaitPopup() { PleaseWaitPopup::SetVisible(true); }

void ClanChatUIController::OnHidePleaseWaitPopup() { PleaseWaitPopup::SetVisible(false); }

// ---- Showing messages

void ClanChatUIController::HandleOnMessageReceived(const SDK::ChatMessage& message) {
  Logger::Log("About to receive message from: {}", message.senderId);
  if (!m_connection) return;  // it comes with the latest ones, when the chat is shown again
  // The message carries an id whose request may not be in the list yet. The refresh is asked for
  // before the message is queued, so the view's creation can wait for it.
  if (message.type == SDK::ChatMessageType::Donation) base::Detach(UpdateDonationRequests(*m_connection, *this));
  m_MessagesQueue.push_back(message);
}

void ClanChatUIController::OnFrame() {
  // A countdown that rests at -1. Set to 3, it passes 2, 1 and 0 and scrolls in the fourth frame,
  // which leaves new views time to get their size.
  if (m_FramesToRefresh >= 0 && m_FramesToRefresh-- == 0) ScrollToLastElement();
  // The queue is kept, not dropped, while the connection loads or the member search runs.
  if (!m_connection || m_connection->isLoading || m_clan->IsRunningSearchMembers()) return;
  // The queue is emptied before the loop, so a message that arrives while views are made goes into
  // the new queue and does not disturb the iteration.
  for (const SDK::ChatMessage& message : std::exchange(m_MessagesQueue, {})) CreateMessageObject(message);
}

// Copies a template to the end of the messages, switches the copy on and plans a scroll. The view
// is still empty when returned; the caller fills it.
template <class View>
View& ClanChatUIController::AddView(const View& viewTemplate) {
  View& view = engine::Copy(viewTemplate, messagesContainer->GetObject());
  view.SetActive(true);
  ScheduleScrollToLastPosition();
  return view;
}

void ClanChatUIController::CreateMessageObject(const SDK::ChatMessage& message) {
  switch (message.type) {
    // The player's own messages and those of others differ just in the template that is copied.
    case SDK::ChatMessageType::Simple:
      return AddView(SocialTools::IsOwnId(message.senderId) ? *m_ownTextTemplate : *m_othersTextTemplate)
          .Setup(m_clan, message, *this);
    case SDK::ChatMessageType::Donation:
      // Detached, because this view may first have to wait for the list of requests.
      return base::Detach(CreateDonationMessageObject(*m_connection, *this, message));
    case SDK::ChatMessageType::Emoji:
      return CreateEmojiMessageObject(message);
    case SDK::ChatMessageType::Admin:
      return CreateAdminPinnedMessageObject(message);
    case SDK::ChatMessageType::System:
      Logger::Log("ID: {} - Type: System - TS: {} - SenderID: {} - Content: {}", message.id, message.creationTs,
                  message.senderId, SocialTools::Readable(message.content));
      // A chat without a template for news logs the message and shows nothing.
      if (m_systemTemplate) AddView(*m_systemTemplate).Setup(m_clan, message, *this);
      return;
    default:
      Logger::LogWarning("Unable to display message {}. Unsupported type: {}", message.id, base::NameOf(message.type));
  }
}

// The base has one template for both sides and ignores whose emoji it is.
const ClanChatEmojiMessageUIElement& ClanChatUIController::EmojiTemplate(bool) const { return *m_emojiTemplate; }

void ClanChatUIController::CreateEmojiMessageObject(const SDK::ChatMessage& message) {
  // Unreadable content and an index without an emoji end the same way, with a warning and no view.
  const auto payload = SDK::ChatCustomMessageTypes::Emoji::Read(message.content);
  const auto emoji = payload ? EmojiController::GetEmoji(payload->emojiIndex) : nullptr;
  if (!emoji) {
    return Logger::LogWarning("Unable to show emoji message [{}] with content: [{}]", message.id,
                              SocialTools::Readable(message.content));
  }
  AddView(EmojiTemplate(SocialTools::IsOwnId(message.senderId))).SetupEmojiMessage(m_clan, message, *emoji, *this);
}

void ClanChatUIController::CreateAdminPinnedMessageObject(const SDK::ChatMessage& message) {
  // Judged by the sender's rank now, not when he wrote: a message from someone who has left or no
  // longer leads is not pinned.
  const SDK::ClanMember* sender = m_clan->GetMember(message.senderId);
  if (!sender || !sender->IsAdmin()) return;
  if (!m_pinnedMessage) return Logger::LogError("The chat has no view for a pinned message");
  // The one pinned view is overwritten each time, and as messages come oldest first, the newest
  // remains.
  m_pinnedMessage->Setup(m_clan, message, *this);
  m_pinnedMessage->SetActive(true);
  ScheduleScrollToLastPosition();
}

void ClanChatUIController::ScheduleScrollToLastPosition() {
  // New copies are added behind the pinned view, so it is moved back to the end each time.
  if (m_pinnedMessage) m_pinnedMessage->GetObject().SetLast();
  m_FramesToRefresh = 3;
}

void ClanChatUIController::ScrollToLastElement() {
  const int count = messagesContainer->GetObject().ChildCount();
  if (count == 0) return;
  // The layout has to be brought up to date before the position is set, or the new messages would
  // not count in the height. Stopping the movement keeps a running swipe from carrying the view
  // away again.
  engine::UpdateLayoutsBelow(scrollView->GetObject());
  scrollView->StopMovement();
  scrollView->SetPosition({0, 0});
  Logger::Log("Scrolling to element: {}", count);
}

// Gives null for a player not loaded since the last Hide; the caller then loads the profile and
// adds it.
std::shared_ptr<SDK::PublicUser> ClanChatUIController::GetUserCache(std::string_view playfabId) const {
  auto found = std::ranges::find(m_userCache, playfabId, &SDK::PublicUser::PlayFabId);
  return found != m_userCache.end() ? *found : nullptr;
}

// ---- Donations

Task<> ClanChatUIController::UpdateDonationRequests(Connection& connection, ClanChatUIController& chat) {
  // A count and not a flag, because loads can overlap: with two running, the end of the first
  // leaves 1 and waiting views go on waiting. The guard lowers it even when the load throws.
  ++connection.donationLoads;
  base::OnExit loaded([&connection] { --connection.donationLoads; });
  chat.m_donationRequests = co_await chat.m_clan->GetListOfRequestedDonationsAsync();
}

// Shows a request only if it is known, still open and from a present member. The message is taken
// by value, since the coroutine may wait long after the queue is gone.
Task<> ClanChatUIController::CreateDonationMessageObject(Connection& connection, ClanChatUIController& chat,
                                                         SDK::ChatMessage message) {
  const auto payload = SDK::ChatCustomMessageTypes::Donation::Read(message.content);
  if (!payload) {
    co_return Logger::LogWarning("Unable to show donation message [{}] with content: [{}]", message.id,
                                 SocialTools::Readable(message.content));
  }
  while (connection.donationLoads > 0) co_await base::MainQueue::Delay(50);
  // Searched after the wait, because a load replaces the whole list. No wait follows before the
  // entry is used, so the iterator stays valid.
  auto request = std::ranges::find(chat.m_donationRequests, payload->donationId, &SDK::DonationRequest::donationId);
  if (request == chat.m_donationRequests.end() || request->IsComplete()) co_return;
  if (!chat.ExistsClanMember(message.senderId)) co_return;
  ClanChatDonationMessageUIElement& view = chat.AddView(*chat.m_donationTemplate);
  // The handlers come first, as Setup draws the request they bring.
  view.SetDonationHandlers(*request, DonateOrTellWhyNot);
  view.Setup(chat.m_clan, message, chat);
}

bool ClanChatUIController::ExistsClanMember(const std::string& memberId) const {
  // An empty list is merely logged; the search below then finds nobody and the request is not
  // shown.
  if (m_clan->ClanMembers().empty()) {
    Logger::LogWarning("Unable to check if clan member {} exists. current clan members list is empty", memberId);
  }
  return std::ranges::any_of(m_clan->ClanMembers(), [&](const SDK::ClanMember& member) {
    // Ids are compared without regard to case, so two spellings of one id still match.
    return base::EqualsIgnoringCase(member.memberId, memberId);
  });
}

void ClanChatUIController::FollowDonations() {
  SDK::UserDonationsListener& listener = *SDK::SignedIn::TheCore().UserDonationsListener();
  // The three subscriptions belong to the connection and not to the controller, so they end with
  // it and a reconnect does not handle an event twice.
  m_clan->OnDonationRequestUpdated.Add(*m_connection, [this](auto&, auto& request) { OnNewDonationAdded(request); });
  listener.NewDonationEvent.Add(*m_connection, [this](auto& request) { OnNewDonationAdded(request); });
  listener.UpdatedDonationsListEvent.Add(*m_connection, [this](auto& all) { OnDonationRequestsUpdated(all); });
}

void ClanChatUIController::OnNewDonationAdded(const SDK::DonationRequest& request) {
  // Replaces the entry with the same id or appends a new one, so the list holds no request twice.
  // It only keeps the data; creating a view is left to the chat message.
  auto known = std::ranges::find(m_donationRequests, request.donationId, &SDK::DonationRequest::donationId);
  if (known != m_donationRequests.end()) {
    *known = request;
  } else {
    m_donationRequests.push_back(request);
  }
}

// Only these polls tell what the others have given.
void ClanChatUIController::OnDonationRequestsUpdated(const std::vector<SDK::DonationRequest>& requests) {
  // The poll is complete, so it replaces the list; a request that is missing from it tells its
  // view that it has been filled or has run out.
  m_donationRequests = requests;
  for (auto* view : messagesContainer->GetObject().GetAllBelow<ClanChatDonationMessageUIElement>(true)) {
    view->FollowList(requests);
  }
}

void ClanChatUIController::OnRequestCardClicked() { Ref(ClanDonationRequestBaseUI::Instance())->Show(); }

void ClanChatUIController::ShowDonationUI() { Ref(BaseClanDonationsUI::Instance())->Show(true); }

// ---- Sending

void ClanChatUIController::OnRequestSendMessageClicked() {
  if (m_SendMessageUI) m_SendMessageUI->Show();
}

void ClanChatUIController::OnCancelSendMessageClicked() {
  if (m_SendMessageUI) m_SendMessageUI->Hide();
}

void ClanChatUIController::OnSendNewMessageClicked() {
  // The text is read and passed by value before the send clears the field.
  base::Detach(SendNewMessage(m_ChatTextInput->GetText()));
  OnCancelSendMessageClicked();
  m_ChatTextInput->Focus();  // for the next line, unless it has just been hidden
}

// Clears the field at once, so the player can type on while the message is under way. Blank text
// is dropped without a word.
Task<> ClanChatUIController::SendNewMessage(std::string text) {
  if (base::IsBlank(text)) co_return;
  m_isSending = true;
  m_ChatTextInput->SetText("");
  CheckInput();
  // Releases the send button however the send ends. The controls are tested because they may have
  // been destroyed by then.
  base::OnExit sent([this] {
    m_isSending = false;
    if (m_ChatSendMessageButton && m_ChatTextInput) CheckInput();
  });
  const SDK::ChatCallResult result = co_await ClanChatClient().SendSimpleTextMessage(text);
  if (result.Ok()) co_return;
  // The refused text is put back only into an empty field, so it does not overwrite a line begun
  // in the meantime.
  if (m_ChatTextInput->GetText().empty()) m_ChatTextInput->SetText(text);  // to be mended and sent again
  TellPlayer(TextOfSendError(result.errorMsg));
}

void ClanChatUIController::OnSendNewAdminMessageClicked() {
  base::Detach(SendNewAdminMessage(m_chatAdminTextInput->GetText()));
}

// A refused text stays, to be mended and sent again.
Task<bool> ClanChatUIController::SendNewAdminMessage(std::string text) {
  if (base::IsBlank(text)) co_return false;
  // Remembers the field itself, which can differ from the text to send: an override may have put a
  // title in front, and a disabling message does not come from the field at all.
  const std::string typed = m_chatAdminTextInput->GetText();
  m_chatAdminSendMessageButton->interactable = false;
  // Holds the button and not the controller, so it still works if the screen has gone during the
  // send.
  base::OnExit sent([button = m_chatAdminSendMessageButton] {
    if (button) button->interactable = true;
  });
  const SDK::ChatCallResult result = co_await ClanChatClient().SendClanAdminMessage(text);
  if (result.Ok()) {
    Logger::Log("Admin message: {} sent!", SocialTools::Readable(text));
    // Cleared only if it still holds what was there at the start; anything typed since is kept.
    if (m_chatAdminTextInput && m_chatAdminTextInput->GetText() == typed) m_chatAdminTextInput->SetText("");
  }
  TellPlayer(result.Ok() ? TextOfSentAdminMessage(text) : TextOfSendError(result.errorMsg));
  // Tells the override whether it may clear its title and close its window.
  co_return result.Ok();
}

void ClanChatUIController::BuildEmojiBar() {
  // The buttons survive Hide, so they are built the first time and kept for later openings.
  if (m_emojiButtonRoot->ChildCount() > 0) return Logger::Log("Emojis are already instantiated.");
  for (int i = 0; i < LoadedEmojiCount(); ++i) {
    Object& emoji = engine::Copy(*EmojiController::GetEmoji(i)->root, m_emojiButtonRoot);
    if (!emoji.GetRect()) {
      Logger::LogError("Emoji doesn't contain a UI rect component");
      continue;
    }
    // An emoji without a button of its own gets one, so that it can be tapped.
    Button& button = emoji.Get<Button>() ? *emoji.Get<Button>() : emoji.Add<Button>();
    OnTap(button, *this, [this, i] { base::Detach(SendEmojiMessageTask(i)); });
  }
}

// A failure is only logged; unlike with text there is nothing to give back to the player.
Task<> ClanChatUIController::SendEmojiMessageTask(int emojiIndex) {
  const SDK::ChatCallResult result = co_await ClanChatClient().SendEmojiMessage(emojiIndex);
  if (!result.Ok()) Logger::LogError("{}", result.errorMsg);
}

// ---- The game's

DEFINE_FIELDS(ZarnClanChatUIController, ClanChatUIController, m_titleAdminTextInput, m_othersEmojiTemplate, m_fadeBg,
              m_loadingAnimation, m_emojisNumber, m_chatDefaultLoadingTime,
              &ZarnClanChatUIController::OnRequestSendEmojiClicked, &ZarnClanChatUIController::EmojiRootSetActive,
              &ZarnClanChatUIController::DisableAdminPinnedMessage, &ZarnClanChatUIController::CheckInput);

void ZarnClanChatUIController::OnStart() {
  // A filled bar means the taps are already wired, the admin send button included.
  if (m_emojiButtonRoot->ChildCount() > 0) return;
  OnTap(m_chatAdminSendMessageButton, *this, [this] { OnSendNewAdminMessageClicked(); });
  // Takes the smaller of the wanted and the loaded number: 8 wanted with 5 loaded gives 5 buttons,
  // and no index is asked for that is not there.
  for (int i = 0; i < std::min(m_emojisNumber, LoadedEmojiCount()); ++i) {
    const auto* emoji = engine::Copy(*EmojiController::GetEmoji(i)->root, m_emojiButtonRoot).Get<ZarnEmoji>();
    OnTap(emoji ? emoji->GetButton() : nullptr, *this, [this, i] {
      EmojiRootSetActive(false);
      base::Detach(SendEmojiMessageTask(i));
    });
  }
  if (Navigation* pages = UIManager::MenuNavigation()) {
    // Closes the emoji panel whenever the menu starts to change pages, whichever page it goes to.
    pages->OnStartTransitionEvent.Add(*this, [this](int) { EmojiRootSetActive(false); });
  }
}

// Replaces the base version without calling it, because the emoji bar is built in OnStart here.
// The clan card stays hidden until the routine below finds the chat filled.
void ZarnClanChatUIController::Show() {
  m_clanInfoUI->SetActive(false);
  CheckInput();
  EmojiRootSetActive(false);
  OnCancelSendMessageClicked();
  OnReconnectClicked();
  // A routine left from an earlier opening would bring the card back too soon for this one.
  Stop(m_waitForChat);
  m_waitForChat = Run(WaitForChatLoadComplete());
}

// The configured time is a minimum. After it the routine checks each frame until members are there
// and the queue has been turned into views.
Routine ZarnClanChatUIController::WaitForChatLoadComplete() {
  co_await engine::Seconds{m_chatDefaultLoadingTime};
  while (!m_clan || m_clan->ClanMembers().empty() || !m_MessagesQueue.empty()) co_await engine::NextFrame{};
  m_clanInfoUI->SetActive(true);
  OnHidePleaseWaitPopup();
}

void ZarnClanChatUIController::SetLoadingAnimationState(bool state) {
  // Animation and messages exclude each other, so one flag drives both.
  SetShown(m_loadingAnimation, state);
  SetShown(messagesContainer, !state);
}

void ZarnClanChatUIController::EmojiRootSetActive(bool active) {
  SetShown(m_fadeBg, active);
  SetShown(m_emojiButtonRoot, active);
}

const ClanChatEmojiMessageUIElement& ZarnClanChatUIController::EmojiTemplate(bool isOwn) const {
  // Own emojis keep the base's template, and the second one is for the other side.
  return isOwn ? ClanChatUIController::EmojiTemplate(isOwn) : *m_othersEmojiTemplate;
}

void ZarnClanChatUIController::CreateAdminPinnedMessageObject(const SDK::ChatMessage& message) {
  ClanChatUIController::CreateAdminPinnedMessageObject(message);
  // The base may have refused the message, for example from a sender who is not an admin. Only if
  // the view now carries this message's id may a disabling text hide it; otherwise it would hide
  // an older pinned message.
  const bool wasTaken = m_pinnedMessage && m_pinnedMessage->MessageId() == message.id;
  if (wasTaken && message.content.find(kDisabledPinnedMessage) != std::string::npos) m_pinnedMessage->SetActive(false);
}

void ZarnClanChatUIController::CheckInput() {
  if (m_ChatSendMessageButton) {
    // Off during a send and with an empty field. Text of spaces alone passes here, but
    // SendNewMessage drops it.
    m_ChatSendMessageButton->interactable = !m_isSending && !m_ChatTextInput->GetText().empty();
  }
}

std::string ZarnClanChatUIController::TextOfSendError(const std::string& error) const {
  // Recognizes an error by a piece of its wording, so a reworded error falls through to the
  // general text at the end.
  auto says = [&](std::string_view part) { return error.find(part) != error.npos; };
  if (says("profanity filter")) return ZarnLoc::GetTranslationOrDefault("Social/league_profanityFilter_message");
  if (says("received no ack")) return ZarnLoc::GetTranslationOrDefault("Social/system_message_error_tryagain");
  return TextOfFailure(error);
}

Task<bool> ZarnClanChatUIController::SendNewAdminMessage(std::string text) {
  const std::string title = m_titleAdminTextInput ? m_titleAdminTextInput->GetText() : "";
  // Title and text are joined by the separator at which the pinned view splits them. The disabling
  // message gets no title, or the comparison in TextOfSentAdminMessage would no longer recognize
  // it.
  if (!title.empty() && text != kDisabledPinnedMessage) text = title + kTitleMessageSeparator + text;
  const bool wasSent = co_await ClanChatUIController::SendNewAdminMessage(text);
  // A refused message keeps its title in the field and the window open for another try.
  if (!wasSent) co_return false;
  // A title changed during the send belongs to the next message, so neither the field nor the
  // window is touched.
  if (m_titleAdminTextInput && m_titleAdminTextInput->GetText() != title) co_return true;  // he writes the next one
  if (m_titleAdminTextInput) m_titleAdminTextInput->SetText("");
  // The inspect screen may be absent or of another design; the cast then gives null and there is
  // no window to close.
  auto* window = dynamic_cast<ZarnClanInspectUI*>(ClanInspectBaseUI::Instance());
  if (window) window->ClosePinnedMessagePopup();
  co_return true;
}

std::string ZarnClanChatUIController::TextOfSentAdminMessage(const std::string& text) const {
  return ZarnLoc::GetTranslationOrDefault(text == kDisabledPinnedMessage ? "Social/popup_message_delete"
                                                                         : "Social/popup_message_sent");
}

void ZarnClanChatUIController::DisableAdminPinnedMessage() {
  // Unpinning is itself an admin message with a fixed text. It takes the usual way to the members,
  // whose chats hide the pinned view on receiving it.
  base::Detach(SendNewAdminMessage(kDisabledPinnedMessage));
}

}  // namespace Kalvon::ZarnVorda
