/*
 * Registers the commands of the states below the menu, and closes the alias state once either of
 * two menu commands reports success.
 */
#include "sdk/core/settings_states.h"

#include "sdk/commands/profile_commands.h"
#include "sdk/core/core.h"
#include "sdk/core/menu_state.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {

SettingsMenuState::SettingsMenuState(Core& core) : CoreState(core) { AddCommands("playersettings login"); }

bool PlayerSettingsState::CanClosePopup() const { return !GetCore().User()->Alias().empty(); }

void PlayerSettingsState::OnEnterState() {
  // Kept as a function, so the alias is looked up when the player tries to leave, not on entry.
  CanGoBack = [this] { return CanClosePopup(); };
  // A refused alias leaves the state open for another try.
  auto closeOnSuccess = [this](ResponseCode, const std::string&, bool success, const std::string&) {
    if (success) Back();
  };
  MenuState& menu = *Nearest<MenuState>();
  menu.Command<CommandSetAliasDef>().OnSetAliasResult.Add(*this, closeOnSuccess);
  menu.Command<CommandPaySetAliasDef>().OnPaySetAliasResult.Add(*this, closeOnSuccess);
}

LoginState::LoginState(Core& core) : CoreState(core) { AddCommands("loginprocess"); }

}  // namespace Kalvon::SDK
