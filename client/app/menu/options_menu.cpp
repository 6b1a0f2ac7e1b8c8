/*
 * Wires the taps of a small menu panel: closing it, opening the leaderboards and asking for
 * support. The two methods that open another screen hide the panel whether or not that screen
 * exists. The settings button gets its action from the menu state passed to Show.
 */
#include "client/app/menu/options_menu.h"

#include "client/app/menu/menu_setting.h"
#include "client/screens/account/support_links.h"
#include "client/screens/progress/leaderboard_screen_base.h"
#include "client/ui/common/views.h"
#include "sdk/commands/developer_commands.h"
#include "sdk/core/core.h"
#include "sdk/core/menu_state.h"
#include "sdk/gamedata/game_data.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(Menu, MonoSingleton, m_visualRoot, m_closeBtn, m_settingsBtn, m_leaderboardsBtn, m_help, &Menu::Hide,
              &Menu::ShowSettings);

void Menu::OnStart() {
  OnTap(m_closeBtn, *this, [this] { Hide(); });
  OnTap(m_leaderboardsBtn, *this, [this] { ShowLeaderboards(); });
  OnTap(m_help, *this, [] { Ref(SupportMenu::Instance())->Show(); });
  const SDK::Core* core = SDK::Core::Instance();
  // Without a core or any support links the help button would lead nowhere. This is decided once,
  // at start.
  if (!core || core->GameData()->supportLinks.links.empty()) SetShown(m_help, false);
}

void Menu::Show(SDK::MenuState& state) {
  Show();
  // The handler of the last call goes first, or a panel shown twice would run the settings command
  // twice for one tap.
  m_settingsBtn->clicked.Remove(m_menuAction);
  m_menuAction = m_settingsBtn->clicked.Add(state, [&state] { state.Command<SDK::CommandSettingsDef>().Execute(); });
}

void Menu::ShowLeaderboards() {
  if (LeaderboardsUI* rankings = LeaderboardsUI::Instance()) rankings->Show();
  Hide();
}

void Menu::ShowSettings() {
  if (MenuSetting* settings = MenuSetting::Instance()) settings->Show();
  Hide();
}

DEFINE_FIELDS(ZarnOptionsMenu, MonoSingleton, m_logButton, m_trainingButton, m_settingsButton, m_challengesButton,
              m_comunityButton, m_debugButton, m_trainingCampButton);

}  // namespace Kalvon::ZarnVorda
