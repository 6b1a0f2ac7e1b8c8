/*
 * Builds a debug menu on first opening and only shows it afterwards. Initialized has the derived
 * menu's FillView place the widgets, then selects the default tab. DebugOptionsMenuUI puts its
 * switches and the bots list on that one tab, and each change goes straight to the setting.
 */
#include "client/devtools/options_menu.h"

#include "client/devtools/option_widgets.h"
#include "sdk/core/core.h"
#include "sim/schema/runtime_player.h"

namespace Kalvon::ZarnVorda {

void DebugOptionsMenuBaseUI::Describe(engine::Fields& fields) {
  // The names pair off with the arguments by position, so both lists must change together.
  fields.OfClass(typeid(DebugOptionsMenuBaseUI))(
      "m_visualRoot, m_closeBtn, m_widgets, m_keyDefaultTab, m_keysTab, Initialized, Show, Hide", m_visualRoot,
      m_closeBtn, m_widgets, m_keyDefaultTab, m_keysTab, &DebugOptionsMenuBaseUI::Initialized,
      &DebugOptionsMenuBaseUI::Show, &DebugOptionsMenuBaseUI::Hide);
}

void DebugOptionsMenuBaseUI::Initialized() {
  // FillView must place at least one widget: while m_widgets is empty, each call adds the close
  // handler again.
  if (m_widgets->IsEmpty()) {
    m_closeBtn->clicked.Add(*this, [this] { Hide(); });
    FillView(*m_widgets);
    // Only after FillView, since a tab exists once a widget is on it.
    m_widgets->SelectTab(m_keyDefaultTab);
  }
  Show();
}

DEFINE_FIELDS(DebugOptionsMenuUI, DebugOptionsMenuBaseUI);

void DebugOptionsMenuUI::FillView(DebugWidgets& widgets) {
  const std::string& tab = KeyDefaultTab();
  widgets.CreateToggleButton("Show Force win or lose", tab, GlobalDebugSettings::attributes.enableForceWinLose,
                             [](bool on) { GlobalDebugSettings::attributes.enableForceWinLose = on; });
  widgets.CreateToggleButton("Unlimited energy", tab, GlobalDebugSettings::attributes.enableUnlimitedEnergy,
                             [](bool on) { GlobalDebugSettings::attributes.enableUnlimitedEnergy = on; });
  widgets.CreateBotsDropDown(tab);
  widgets.CreateToggleButton("Simulate backend", tab, SDK::Core::Instance()->IsSimulatorDispatcher(),
                             [](bool on) { SDK::Core::Instance()->SetSimulatorDispatcher(on); });
}

}  // namespace Kalvon::ZarnVorda
