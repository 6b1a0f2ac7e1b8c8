/*
 * Keeps rows of tabs and the pages of a Navigation in step, in both directions. Each row hands its
 * tabs to Navigation::Setup() in page order, so that a click moves the pages, and listens to
 * OnStartTransitionEvent, so that a page reached by a drag or by code clicks its tab. The main bar
 * has a fixed row and also sets the widths of its tabs; the card bar builds its row anew at each
 * Setup() and stops listening in Disable().
 */
#include "client/app/menu/navigation_bar.h"

#include "client/app/menu/info_holder.h"
#include "client/ui/common/ui_element.h"
#include "game/tutorial/handler_lookup.h"
#include "sdk/analytics/analytics.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnNavigationBar, Component, m_navigation, m_storeTab, m_deckTab, m_machtTab, m_socialTab,
              m_statisticsTab, m_activatedButtonWidth, m_deactivatedButtonWidth);

std::vector<Ref<TabButton>> ZarnNavigationBar::OrderedTabs() const {
  // The position in this list is the page's index; the tab names for analytics in OnStart() follow
  // the same order.
  return {m_storeTab, m_deckTab, m_machtTab, m_socialTab, m_statisticsTab};
}

void ZarnNavigationBar::OnStart() {
  SDK::Analytics::SendMenuNavEvent("tab_button", "main");
  RegisterTutorialHandler<INavigationBar>(*this);
  const ZarnInfoHolder* info = ZarnInfoHolder::Instance();
  const MainMenuTab first = info ? info->Tab() : MainMenuTab::Main;
  m_navigation->Setup(static_cast<int>(first), OrderedTabs(), {"store", "deck", "main", "social", "event"});
  m_navigation->OnStartTransitionEvent.Add(*this, [this](int index) { OnStartTransition(index); });
}

void ZarnNavigationBar::OnStartTransition(int index) {
  TabButton& tab = *OrderedTabs().at(index);
  if (!tab.IsOn()) tab.InvokeClick();
  // After the click, because the widths depend on which tab is on.
  RefreshTabsLayout();
}

void ZarnNavigationBar::RefreshTabsLayout() {
  for (const Ref<TabButton>& tab : OrderedTabs()) {
    const int width = tab->IsOn() ? m_activatedButtonWidth : m_deactivatedButtonWidth;
    tab->GetRect()->SetSizeDelta({width, tab->GetRect()->SizeDelta().y});
  }
  RebuildLayoutNow(*m_storeTab->GetObject().Parent()->GetRect());
}

TabButton* ZarnNavigationBar::FindTab(std::string_view elementId) const {
  for (const Ref<TabButton>& tab : OrderedTabs()) {
    const UIElement* element = tab->GetObject().Get<UIElement>();
    if (elementId == (element ? element->ElementIdentifier() : tab->GetObject().name)) return tab.Get();
  }
  return nullptr;
}

bool ZarnNavigationBar::GetActiveTab(std::string_view elementId) const {
  TabButton* tab = FindTab(elementId);
  return tab && tab->IsOn();
}

DEFINE_FIELDS(ZarnNavigationCardBar, Component, m_navigation, m_orderedTabs, m_contentTabs);

void ZarnNavigationCardBar::Setup(const std::vector<int>& showIndex) {
  m_navigation->Activate();
  m_following = m_navigation->OnStartTransitionEvent.Add([this](int index) {
    if (index < std::ssize(m_selectedTabs)) m_selectedTabs[index]->InvokeClick();
  });
  m_selectedTabs.clear();
  for (int i = 0; i < std::ssize(m_orderedTabs); ++i) {
    // The row keeps the order of m_orderedTabs, whatever the order in showIndex, and a repeated
    // index counts once.
    const bool shown = std::ranges::count(showIndex, i) > 0;
    Rect& page = *m_contentTabs.at(i);
    m_orderedTabs[i]->SetActive(shown);
    page.SetActive(shown);
    if (!shown) continue;
    // Anchors are counted in page widths, so hidden pages leave no gap: with 0 and 2 shown, page 2
    // spans 1 to 2.
    const auto slot = static_cast<float>(m_selectedTabs.size());
    page.SetAnchorMin({slot, page.AnchorMin().y});
    page.SetAnchorMax({slot + 1, page.AnchorMax().y});
    m_selectedTabs.push_back(m_orderedTabs[i]);
  }
  for (const Ref<TabButton>& tab : m_selectedTabs) tab->RecalculateSiblings();
  m_navigation->Setup(0, m_selectedTabs);
  if (!m_selectedTabs.empty()) m_selectedTabs.front()->InvokeClick();
}

void ZarnNavigationCardBar::Disable() {
  // Forced, so that the return to the first page takes place even from index 0, and done before
  // the subscription ends, so that the tab follows.
  m_navigation->SetIndex(0, false, true);
  m_following.End();
}

}  // namespace Kalvon::ZarnVorda
