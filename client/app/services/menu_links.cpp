#include "client/app/services/menu_links.h"

#include "client/app/menu/navigation_bar.h"
#include "client/app/menu/ui_manager.h"

namespace Kalvon::ZarnVorda {

void ZarnDeepLink::Open(const std::string& address) { OpenTab(std::string_view(address).substr(0, address.find('/'))); }

void ZarnDeepLink::OpenTab(std::string_view tabName) {
  TabButton* tab = UIManager::Instance()->NavigationBar()->FindTab(fmt::format("tab_button_{}", tabName));
  if (!tab) return Logger::LogError("Tab button is null Deeplink has no effect!");
  if (!tab->IsOn()) tab->InvokeClick();
}

void ZarnDeepLinkButton::SetupLink(std::string address) {
  if (!m_button) return;
  m_button->clicked.Clear();
  m_button->clicked.Add(*this, [this, address] {
    OnClick.Raise();
    if (ZarnDeepLink* links = ZarnDeepLink::Instance()) links->Open(address);
  });
}

}  // namespace Kalvon::ZarnVorda
