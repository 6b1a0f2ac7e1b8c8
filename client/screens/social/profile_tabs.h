#pragma once
// Over the player's own profile: the tabs that lead to his inbox and back.

#include "client/ui/controls/header_tabs.h"

namespace Kalvon::ZarnVorda {

class ZarnProfileHeaderTabs : public HeaderTabs {
  DECLARE_FIELDS();

 public:
  void Initialize() override;

  // Each does nothing while its tab is the selected one.
  void ShowProfile();
  void ShowInbox();

  void CloseTabsPopup();
  void LeaveInbox();  // back to the profile's tab, without opening anything

 private:
  Ref<Button> m_closeTabs;
  std::string m_profileTabID = "Profile", m_inboxTabID = "Inbox";
  bool m_inboxSelected = false;
};

}  // namespace Kalvon::ZarnVorda
