// The back key in the menu: it leads from an event's page to the list, from there and elsewhere to the home page, and
// there it asks whether to leave.

#include "client/app/menu/navigation_bar.h"
#include "client/app/menu/ui_manager.h"
#include "client/screens/events/events_tab.h"
#include "client/tutorial/tutorial_utils.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/back_key.h"
#include "client/ui/popups/fade_background.h"
#include "sdk/core/core.h"

namespace Kalvon::ZarnVorda {

class ZarnCloseGamePopup : public Component {
  FIELDS(ZarnCloseGamePopup, Component, m_closeKey, m_root, m_fadeBackground, m_closeButton, m_declineButton,
         m_acceptButton);

  void OnStart() override {
    OnTap(m_acceptButton, *this, [this] { CloseGame(); });
    OnTap(m_declineButton, *this, [this] { Hide(); });
    OnTap(m_closeButton, *this, [this] { Hide(); });
    if (m_fadeBackground) m_fadeBackground->OnPointerUpAction.Add(*this, [this] { Hide(); });
    Hide();
  }

  void OnFrame() override {
    const bool beginsAnew = m_presses.BeginAnew(m_closeKey);
    if (engine::KeyWentDown(m_closeKey) && FadeBackgroundUI::CloseStackIsEmpty()) HandleEscapeInput(beginsAnew);
  }

  void HandleEscapeInput(bool mayAsk) {
    const ZarnNavigationBar* bar = UIManager::HasInstance() ? UIManager::Instance()->NavigationBar() : nullptr;
    if (!bar || SDK::Core::Instance()->MatchController()) return;  // the search for an opponent covers the menu
    ZarnEventsUI* events = bar->StatisticsTab().IsOn() ? ZarnEventsUI::Instance() : nullptr;
    if (events && events->EventSectionUI().BackToList()) return;
    TabButton& home = bar->MacthTab();
    // The coach would go on pointing at a page that has gone, and lets no tap reach its tab.
    if (!home.IsOn() && !TutorialUtils::OnFtue()) return home.InvokeClick();
    if (mayAsk) m_root->SetActive(true);
  }

  void Hide() { m_root->SetActive(false); }
  void CloseGame() {
    Hide();
    engine::Quit();
  }

  engine::Key m_closeKey = engine::Key::Escape;
  BackKeyPresses m_presses;
  Ref<Object> m_root;
  Ref<FadeBackgroundUI> m_fadeBackground;
  Ref<Button> m_closeButton, m_declineButton, m_acceptButton;
};

}  // namespace Kalvon::ZarnVorda
