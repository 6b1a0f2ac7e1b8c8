/*
 * Tells of unread mail outside the inbox, with a plain badge and with a notification that fades
 * in, introduces the inbox and opens it. Both read the count anew whenever the inbox says that it
 * changed. The banner and the notification are joined by the static OnHide event: hiding the
 * banner lets the notification fade in from then on and marks the introduction as seen.
 */
#include "client/screens/news/inbox_notice.h"

#include "client/screens/social/profile_screen.h"
#include "client/screens/social/profile_tabs.h"
#include "client/ui/common/views.h"
#include "game/tutorial/handler_lookup.h"
#include "sdk/core/core.h"
#include "sdk/liveops/inbox/inbox.h"
#include "sdk/tutorial/tutorial_manager.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

static int UnreadMail() {
  const SDK::User* user = SDK::User::GetInstance();
  return user ? user->Inbox().GetUnreadCount() : 0;
}

DEFINE_FIELDS(InboxBadgeUI, Component, m_unreadCount, m_badgeRoot);

void InboxBadgeUI::OnEnable() {
  UpdateBadge();
  if (SDK::User* user = SDK::User::GetInstance()) {
    // The event tells only of later changes, hence the call above. UpdateBadge is virtual, so a
    // derived badge is updated through this subscription too.
    m_unread = user->Inbox().UnreadInboxUpdated.Add([this] { UpdateBadge(); });
  }
}

void InboxBadgeUI::UpdateBadge() {
  m_badgeRoot->SetActive(UnreadMail() > 0);
  m_unreadCount->text = std::to_string(UnreadMail());
}

DEFINE_FIELDS(ZarnInboxIntroductionBanner, Component);

bool ZarnInboxIntroductionBanner::WasSeen() {
  const SDK::User* user = SDK::User::GetInstance();
  return user && user->GetCustomData(kIntroductionMessageKey).As<bool>().value_or(false);
}

void ZarnInboxIntroductionBanner::SetIntroductionMessageInProfile() {
  if (SDK::User* user = SDK::User::GetInstance()) base::Detach(user->SetCustomDataByKey(kIntroductionMessageKey, true));
}

void ZarnInboxIntroductionBanner::OnDisable() {
  if (GetObject().ActiveSelf()) return;  // the whole menu goes, and he may not have read it
  // Raised before the custom data is written, so a listener cannot count on WasSeen() yet.
  OnHide.Raise();
  SetIntroductionMessageInProfile();
}

DEFINE_FIELDS(ZarnInboxNotification, InboxBadgeUI, m_rootCanvas, m_inboxButton, m_introduction, m_fadeMinValue,
              m_fadeMaxValue, m_fadeDuration, &ZarnInboxNotification::FadeIn);

bool ZarnInboxNotification::CanShowNotifications() {
  return UnreadMail() > 0 || ZarnInboxIntroductionBanner::WasSeen();
}

void ZarnInboxNotification::OnWake() {
  // False when there is no mail yet and the banner was never seen. The first mail then sets the
  // number, but fading in is left to Introduce or OnHide.
  m_canShowNotification = CanShowNotifications();
  OnTap(m_inboxButton, *this, [this] { OpenInbox(); });
  ZarnInboxIntroductionBanner::OnHide.Add(*this, [this] { OnHideInboxIntroductionMessage(); });
}

void ZarnInboxNotification::UpdateBadge() {
  const int unread = UnreadMail();
  if (m_inboxButton) m_inboxButton->interactable = unread > 0;
  if (unread == 0) {
    SetShown(m_introduction, false);
    // Hiding an open introduction raises OnHide, whose handler fades in, so the fade out must come
    // after it to win.
    return FadeTo(m_fadeMinValue);
  }
  if (m_canShowNotification) FadeIn();
  m_unreadCount->text = std::to_string(unread);
}

Routine ZarnInboxNotification::Introduce() {
  if (!m_introduction || ZarnInboxIntroductionBanner::WasSeen()) co_return;
  // Both must hold for three frames in a row, and one frame that fails sets the count back to 0.
  const auto isDue = [] { return UnreadMail() > 0 && !IsTutorialRunning(); };
  // One tutorial may follow another a frame later.
  for (int frames = 0; frames < 3; frames = isDue() ? frames + 1 : 0) co_await engine::NextFrame{};
  m_introduction->SetActive(true);
  FadeIn();  // the bubble points at it
}

Routine ZarnInboxNotification::ShowInbox() {
  // Null both without a profile screen and with one of another type; the tap then does nothing.
  const Ref<ZarnProfileInspectUI> profile = dynamic_cast<ZarnProfileInspectUI*>(ProfileInspectBaseUI::Instance());
  if (!profile) co_return;
  SetShown(m_introduction, false);
  profile->Show(SDK::SignedInUser());
  co_await engine::EndOfFrame{};
  profile->ProfileHeaderTabs()->ChangeTab(kInboxTabID);
  profile->ProfileHeaderTabs()->ShowInbox();
}

void ZarnInboxNotification::OnHideInboxIntroductionMessage() {
  m_canShowNotification = true;
  FadeIn();
}

void ZarnInboxNotification::FadeTo(float alpha) {
  engine::KillTweens(*m_rootCanvas);
  engine::FadeTo(*m_rootCanvas, alpha, m_fadeDuration);
  // Follows the target, not the present alpha: with a target of 0, touches pass through as soon as
  // the fade begins.
  m_rootCanvas->blocksTouches = alpha > 0;
}

}  // namespace Kalvon::ZarnVorda
