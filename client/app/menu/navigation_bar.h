#pragma once
// Rows of tabs that keep in step with the pages of a navigation.

#include "client/app/menu/navigation.h"
#include "client/ui/controls/tab_button.h"

namespace Kalvon::ZarnVorda {

// The main menu's five: store, deck, home, clan, events.
class ZarnNavigationBar : public Component, public INavigationBar {
  DECLARE_FIELDS();

 public:
  TabButton& StoreTab() const { return *m_storeTab; }
  TabButton& DeckTab() const { return *m_deckTab; }
  TabButton& MacthTab() const { return *m_machtTab; }
  TabButton& SocialTab() const { return *m_socialTab; }
  TabButton& StatisticsTab() const { return *m_statisticsTab; }  // the events
  std::vector<Ref<TabButton>> OrderedTabs() const;
  Navigation* GetNavigation() const { return m_navigation.Get(); }

  // A tab's id is that of its tutorial element, or else the name of its object: "tab_button_deck".
  TabButton* FindTab(std::string_view elementId) const;
  bool GetActiveTab(std::string_view elementId) const override;
  void RefreshTabsLayout();

 private:
  void OnStart() override;
  void OnStartTransition(int index);

  Ref<Navigation> m_navigation;
  Ref<TabButton> m_storeTab, m_deckTab, m_machtTab, m_socialTab, m_statisticsTab;
  int m_activatedButtonWidth = 0, m_deactivatedButtonWidth = 0;
};

// For a smaller paged view, which chooses among its pages each time it opens.
class ZarnNavigationCardBar : public Component {
  DECLARE_FIELDS();

 public:
  void Setup(const std::vector<int>& showIndex);  // opens the first of these
  void Disable();
  Navigation* GetNavigation() const { return m_navigation.Get(); }

 private:
  Ref<Navigation> m_navigation;
  std::vector<Ref<TabButton>> m_orderedTabs, m_selectedTabs;
  std::vector<Ref<Rect>> m_contentTabs;
  base::Subscription m_following;
};

}  // namespace Kalvon::ZarnVorda
