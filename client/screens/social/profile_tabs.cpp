/*
 * Switches between the player's profile and his inbox. m_inboxSelected records which of the two is
 * open, and each switch checks it so that a second tap does nothing. Closing goes through
 * LeaveInbox first, so the tabs are back on the profile at the next opening.
 */
#include "client/screens/social/profile_tabs.h"

#include "client/screens/news/inbox.h"
#include "client/screens/social/profile_base.h"
#include "client/ui/common/views.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnProfileHeaderTabs, HeaderTabs, m_closeTabs, m_profileTabID, m_inboxTabID);

void ZarnProfileHeaderTabs::Initialize() {
  if (m_initialized) return;
  HeaderTabs::Initialize();
  OnTap(m_closeTabs, *this, [this] { CloseTabsPopup(); });
  for (const TabButtonVFXData& tab : m_tabButtonsData) {
    if (tab.id == m_profileTabID) OnTap(tab.button, *this, [this] { ShowProfile(); });
    if (tab.id == m_inboxTabID) OnTap(tab.button, *this, [this] { ShowInbox(); });
  }
}

void ZarnProfileHeaderTabs::ShowProfile() {
  if (!m_inboxSelected) return;
  LeaveInbox();
  Ref(ProfileInspectBaseUI::Instance())->Show(SDK::SignedInUser());
}

void ZarnProfileHeaderTabs::ShowInbox() {
  InboxUI* inbox = InboxUI::Instance();
  // Without an inbox the flag stays untouched, as the exchange is not reached.
  if (inbox && !std::exchange(m_inboxSelected, true)) inbox->Show();
}

void ZarnProfileHeaderTabs::LeaveInbox() {
  ChangeTab(m_profileTabID);
  InboxUI* inbox = InboxUI::Instance();
  // Here the exchange comes first, so the flag falls even without an inbox.
  if (std::exchange(m_inboxSelected, false) && inbox) inbox->Hide();
}

void ZarnProfileHeaderTabs::CloseTabsPopup() {
  LeaveInbox();
  Ref(ProfileInspectBaseUI::Instance())->Hide();
}

}  // namespace Kalvon::ZarnVorda
