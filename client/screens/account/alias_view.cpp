/*
 * Joins the SDK's settings state to the name popup. Entering the state subscribes to the results
 * of both commands and opens the popup, or a later tick opens it once it exists. A tap on save or
 * pay runs Send() with the matching command, and a failure comes back through
 * OnSetAliasCommandResult(), which writes it on the popup or offers to buy currency. Leaving the
 * state ends this lifetime and hides the popup.
 */
#include "client/screens/account/alias_view.h"

#include "client/app/core/app_core.h"
#include "client/app/menu/ui_manager.h"
#include "client/screens/account/alias_popup.h"
#include "client/screens/store/buy_prompts.h"
#include "client/ui/popups/failures.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/commands/profile_commands.h"
#include "sdk/core/core.h"
#include "sdk/core/menu_state.h"
#include "sdk/core/settings_states.h"
#include "sdk/gamedata/game_data.h"

namespace Kalvon::ZarnVorda {

PlayerSettingsView::PlayerSettingsView(SDK::PlayerSettingsState& state) : m_state(state) {
  state.EventOnEnterState.Add(*this, [this] { OnEnterState(); });
  state.EventTick.Add(*this, [this](float) { InitializeUIObjects(); });
  state.EventOnExitState.Add(*this, [this] { OnExit(); });
  // No instructions are processed until there is a popup; InitializeUIObjects() lifts this.
  state.CanProcessInstructions = [] { return false; };
}

// A success never gets here: the state leaves first.
void PlayerSettingsView::OnEnterState() {
  auto onResult = [this](SDK::ResponseCode code, const std::string&, bool, const std::string& errorMessage) {
    OnSetAliasCommandResult(code, errorMessage);
  };
  const SDK::MenuState& menu = *m_state.Nearest<SDK::MenuState>();
  menu.Command<SDK::CommandSetAliasDef>().OnSetAliasResult.Add(*this, onResult);
  menu.Command<SDK::CommandPaySetAliasDef>().OnPaySetAliasResult.Add(*this, onResult);
  InitializeUIObjects();
}

void PlayerSettingsView::InitializeUIObjects() {
  // This runs at every tick, so m_popup doubles as the mark that the listeners are in place;
  // without it they would be added again each time.
  if (m_popup || !SettingsPopup::Instance()) return;
  m_popup = SettingsPopup::Instance();
  m_popup->OnClosedButtonEvent.Add(*this, [this] { RequestExit(); });
  m_popup->OnSetAliasButtonEvent.Add(*this, [this] { Send<SDK::CommandSetAliasDef>(); });
  m_popup->OnPayForSetAliasButtonEvent.Add(*this, [this] { Send<SDK::CommandPaySetAliasDef>(); });
  m_popup->SettingShow();
  m_state.CanProcessInstructions = [] { return true; };
}

void PlayerSettingsView::OnExit() {
  EndLifetime();
  if (m_popup) m_popup->OnHideContent();
}

void PlayerSettingsView::RequestExit() {
  if (m_state.CanClosePopup()) m_state.Back();
}

template <class Command>
void PlayerSettingsView::Send() {
  ZarnSettingsPopup* popup = ZarnSettingsPopup::Instance();
  // Marked as running before Execute(): if the result came during that call, a later start would
  // have no end.
  if (popup) popup->OnChangeNameStart();
  Command& command = m_state.Nearest<SDK::MenuState>()->Command<Command>();
  const Task<> request = command.Execute(m_popup->Alias(), UnityCore::GetCurrentLanguageCode());
  // The popup keeps the task so that, when opened again, it can tell whether the name is still on
  // its way.
  if (popup) popup->Follow(request);
  base::Detach(request);
}

void PlayerSettingsView::OnSetAliasCommandResult(SDK::ResponseCode responseCode, const std::string& errorMessage) {
  ZarnSettingsPopup* popup = ZarnSettingsPopup::Instance();
  if (!popup) return;
  // Has to come first: it runs ChangeText(), which would hide the error set below and could
  // replace its message.
  popup->OnChangeNameEnd();
  if (responseCode == SDK::ResponseCode::INSUFFICIENT_FUNDS) {
    return ZarnShopBuyCurrencyPopup::ShowFor(m_state.GetCore().GameData()->general.changeAliasCurrency,
                                             [this, life = Token()] {
                                               // The prompt may outlive this view, so the token is
                                               // tested before the view is touched.
                                               if (!life.expired()) OnGoToStore();
                                             });
  }
  popup->SetErrorContainer(true);
  if (UnityCore::HasProfanityWords(responseCode)) {
    popup->SetMessage(ZarnLoc::GetTranslationOrDefault(UnityCore::Instance()->ProfanityFilteringMessage()));
  } else {
    popup->SetMessage(TextOfFailure(errorMessage));
  }
}

void PlayerSettingsView::OnGoToStore() {
  // Looked up before RequestExit(), while the state has not been left yet; what follows uses no
  // member.
  SDK::SettingsMenuState* settings = m_state.Nearest<SDK::SettingsMenuState>();
  RequestExit();
  if (settings) settings->Back();
  const UIManager* menu = UIManager::Instance();
  if (menu && menu->OptionsMenuContainer()) menu->OptionsMenuContainer()->SetActive(false);
}

}  // namespace Kalvon::ZarnVorda
