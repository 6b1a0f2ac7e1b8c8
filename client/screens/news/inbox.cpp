/*
 * Fetches the signed-in player's mail and lists it, with one copied template for each message.
 * Show and a rise of the unread count while the inbox is visible both end in UpdateMessages, and
 * callers that come during a refresh share its task, so two do not rebuild the list at once. A
 * refresh updates the inbox, takes the messages out, destroys the old views and makes new ones in
 * turn, behind a hidden list. The subclass changes where a template is looked for and what is
 * shown during the wait.
 */
#include "client/screens/news/inbox.h"

#include "client/app/core/app_core.h"
#include "client/app/screens/loading_ball.h"
#include "client/screens/news/inbox_message.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/failures.h"
#include "client/ui/popups/please_wait_popup.h"
#include "platform/engine/services/localization.h"
#include "sdk/core/clock.h"
#include "sdk/core/core.h"
#include "sdk/liveops/inbox/inbox.h"
#include "sdk/liveops/inbox/inbox_message.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

// An empty term gives an empty format, on which FormatTimespan falls back to base::DurationText.
static std::string TimeFormatOf(const std::string& term) {
  return term.empty() ? "" : UnityCore::GetTranslationOrDefault(term);
}

// Beside days the minutes say nothing, and what has just come is a minute old.
static std::int64_t Rounded(std::int64_t milliseconds) {
  // 20 seconds become 1 minute, and 1 day 5 h 42 min become 1 day 5 h. A negative span, as of an
  // expiry just past, is also raised to 1 minute.
  return milliseconds < base::DayMs ? std::max(milliseconds, base::MinuteMs)
                                    : milliseconds - milliseconds % base::HourMs;
}

const bool InboxUI::s_known = engine::AddType<InboxUI>("InboxUI");

void InboxUI::Describe(engine::Fields& fields) {
  MonoSingleton::Describe(fields);
  fields("m_inboxRoot, m_closeButton, m_listArea, m_defaultMessageUI, m_forceDefaultUI", m_inboxRoot, m_closeButton,
         m_listArea, m_defaultMessageUI, m_forceDefaultUI);
  fields("m_sentTimeLocalization, m_expiryTimeLocalization", m_sentTimeLocalization, m_expiryTimeLocalization);
}

void InboxUI::OnSingletonAwake() {
  OnTap(m_closeButton, *this, [this] { Hide(); });
  SDK::User* user = SDK::User::GetInstance();
  if (!user) return;
  m_unread = user->Inbox().GetUnreadCount();
  // The exchange stands left of the &&, so the count is kept up to date while the inbox is hidden
  // too. A drop, say from 3 to 0, refreshes nothing but lowers the mark that the next mail is
  // compared with.
  user->Inbox().UnreadInboxUpdated.Add(*this, [this, &inbox = user->Inbox()] {
    const int unread = inbox.GetUnreadCount();
    if (unread > std::exchange(m_unread, unread) && m_inboxRoot->ActiveInScene()) base::Detach(UpdateMessages());
  });
}

void InboxUI::Show() {
  m_inboxRoot->SetActive(true);
  base::Detach(UpdateMessages());
}

void InboxUI::Hide() {
  // The profile says this whenever it closes; only mail that was on the screen has been read.
  if (!m_inboxRoot->ActiveSelf()) return;
  m_inboxRoot->SetActive(false);
  if (SDK::User* user = SDK::User::GetInstance()) base::Detach(user->Inbox().ClearAllUnread(true));
}

Task<> InboxUI::UpdateMessages() {
  // A finished task stays here until the next call replaces it, so only a running one is shared.
  if (!m_refresh || m_refresh->Done()) m_refresh = Refresh();
  return *m_refresh;
}

Task<> InboxUI::Refresh() {
  if (!m_defaultMessageUI) {
    Logger::LogError("Can't update inbox pages without message prefab");
    co_return;
  }
  HandlePleaseWaitPopup(true);
  m_listArea->SetActive(false);
  engine::ShowListFilled(*m_listArea, false);
  // Runs on every way out, also when the update throws, so that neither the waiting sign nor the
  // hidden list outlasts the refresh.
  base::OnExit showList([this] {
    if (Instance() != this) return;  // it ends with its scene
    m_listArea->SetActive(true);
    engine::ShowListFilled(*m_listArea, m_messageUIs.empty());
    HandlePleaseWaitPopup(false);
  });

  SDK::Inbox& inbox = SDK::SignedInUser().Inbox();
  co_await inbox.UpdateMessages();
  if (inbox.HasUpdateFailed() && m_inboxRoot->ActiveSelf()) TellDefaultError();
  // The loop below suspends for every message. Holding shared pointers of its own, it is not
  // disturbed if the inbox changes meanwhile.
  std::vector<std::shared_ptr<const SDK::InboxMessage>> messages;
  for (int i = 0; i < inbox.GetMessageCount(); ++i) messages.push_back(inbox.GetMessage(i));
  for (const Ref<InboxMessageUI>& view : std::exchange(m_messageUIs, {})) engine::Destroy(view->GetObject());

  for (const auto& message : messages) {
    const Ref<InboxMessageUI> prefab = co_await GetInboxMessagePrefab(message->style);
    if (!prefab) continue;
    // The view is listed before it is filled, so the next refresh destroys it even if SetMessage
    // throws.
    const Ref<InboxMessageUI> view = m_messageUIs.emplace_back(engine::Copy(*prefab, m_listArea));
    try {
      co_await view->SetMessage(message);
    } catch (const std::exception&) {
      Logger::LogException(std::current_exception(), "Exception occurred while processing message contents with id: {}",
                           message->id);
      // A message that fails hides only its own view, and the loop goes on with the next.
      view->SetActive(false);
    }
  }
}

Task<Ref<InboxMessageUI>> InboxUI::GetInboxMessagePrefab(std::string messageStyle) {
  if (m_forceDefaultUI || messageStyle.empty()) co_return m_defaultMessageUI;
  // Looking up a new style makes an empty entry. If the load gives nothing the entry stays empty,
  // and the style is loaded again the next time it is asked for.
  if (!m_preloadMessageAssetsOp[messageStyle]) {
    const engine::Load<engine::Template> load = engine::Content::Get<engine::Template>(messageStyle);
    co_await load.Wait();
    m_preloadMessageAssetsOp[messageStyle] = load.Result();
  }
  const engine::Asset<engine::Template>& loaded = m_preloadMessageAssetsOp[messageStyle];
  if (InboxMessageUI* view = loaded ? loaded->root->Get<InboxMessageUI>() : nullptr) co_return view;
  Logger::LogWarning("Failed to get style addressable \"{}\" for inbox message, using default instead.", messageStyle);
  co_return m_defaultMessageUI;
}

void InboxUI::HandlePleaseWaitPopup(bool show) { PleaseWaitPopup::SetVisible(show); }

// Both dates are the server's, and so is the clock that they are measured with.
std::string InboxUI::SentTimeToString(base::DateTime time) const {
  return FormatTimespan(Rounded(SDK::RunningCore().Clock()->Time() - time), TimeFormatOf(m_sentTimeLocalization));
}

std::string InboxUI::ExpiryTimeToString(base::DateTime time) const {
  return FormatTimespan(Rounded(time - SDK::RunningCore().Clock()->Time()), TimeFormatOf(m_expiryTimeLocalization));
}

std::string InboxUI::FormatTimespan(std::int64_t milliseconds, const std::string& format) const {
  if (format.empty()) return base::DurationText(milliseconds);
  const std::int64_t minutes = milliseconds / base::MinuteMs;
  // 1 day 5 h is 1740 minutes: 1740 / 1440 = 1, 1740 / 60 % 24 = 5 and 1740 % 60 = 0. All three
  // are passed, and the format picks those it shows.
  return engine::Format(
      format, {std::to_string(minutes / (24 * 60)), std::to_string(minutes / 60 % 24), std::to_string(minutes % 60)});
}

const bool ZarnInboxUI::s_known = engine::AddType<ZarnInboxUI>("ZarnInboxUI");

void ZarnInboxUI::Describe(engine::Fields& fields) {
  InboxUI::Describe(fields);
  fields("m_loading, m_messageTemplatesAddressableGroup, m_messageTemplatesFileExtension", m_loading,
         m_messageTemplatesAddressableGroup, m_messageTemplatesFileExtension);
}

Task<Ref<InboxMessageUI>> ZarnInboxUI::GetInboxMessagePrefab(std::string messageStyle) {
  // With the default folder and extension the style "gift" becomes
  // "InboxMessageTemplates/gift.prefab", which is also the key that the base class caches it by.
  return InboxUI::GetInboxMessagePrefab(m_messageTemplatesAddressableGroup + messageStyle +
                                        m_messageTemplatesFileExtension);
}

void ZarnInboxUI::HandlePleaseWaitPopup(bool show) {
  show ? m_loading->FadeIn(0.25f, true) : m_loading->FadeOut(0.25f);
}

}  // namespace Kalvon::ZarnVorda
