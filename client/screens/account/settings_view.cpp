/*
 * Connects the SDK's settings state with the menu on the screen. The constructor wires the sign-in
 * toggles and listens to the state; entering shows the menu and binds its buttons, a child state
 * hides it for a while, and leaving ends the bindings. Commands go back to the state, which in
 * turn drives the view by its events.
 */
#include "client/screens/account/settings_view.h"

#include "client/app/core/app_core.h"
#include "client/screens/account/settings_menu.h"
#include "client/screens/account/welcome_prompts.h"
#include "client/screens/social/profile_base.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/please_wait_popup.h"
#include "platform/base/main_queue.h"
#include "sdk/commands/account_commands.h"
#include "sdk/core/settings_states.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

// The steps run strictly one after another under the waiting popup: the user's data is reset, a
// pause follows, and then the game restarts.
Task<> ResetUserProfile() {
  PleaseWaitPopup::Scope waiting;
  co_await SDK::SignedInUser().ResetUserData();
  co_await base::MainQueue::Delay(1000);
  co_await UnityCore::ResetGame();
}

}  // namespace

MenuSettingsView::MenuSettingsView(SDK::SettingsMenuState& state)
    : m_settingsState(state), m_menu(ZarnMenuSettings::Instance()) {
  // Instance() casts to ZarnMenuSettings and gives null for another type. Having no menu at all is
  // allowed, but a menu of the wrong type is an error of the setup and stops here.
  if (MenuSetting::HasInstance() && !m_menu) throw std::logic_error("The settings menu is no ZarnMenuSettings");
  if (ZarnWelcomePopup* welcome = ZarnWelcomePopup::Instance()) {
    SetupLoginButtons(welcome->LoginPopup());
    base::Detach(CheckConnectProviderState(welcome->LoginPopup()));
  }
  // The welcome popup is wired before this return, so its toggles work even when there is no
  // settings menu.
  if (!m_menu) return;
  SetupLoginButtons(*m_menu);
  state.EventOnEnterState.Add(*this, [this] { OnEnterState(); });
  state.EventOnExitState.Add(*this, [this] { OnExitState(); });
  state.EventChildChanged.Add(*this, [this](const SDK::CoreState* child) { ChildChanged(child); });
}

void MenuSettingsView::OnEnterState() {
  base::Detach(CheckConnectProviderState(m_menu));
  m_menu->Show();
  OnTap(m_menu->PlayerSettingsButton(), *this,
        [this] { m_settingsState.Command<SDK::EnterPlayerSettingsState>().Execute(m_settingsState); });
  OnTap(m_menu->ProfileButton(), *this, [] {
    if (ProfileInspectBaseUI* profile = ProfileInspectBaseUI::Instance()) profile->Show(SDK::SignedInUser());
  });
  OnTap(m_menu->DebugResetProfileButton(), *this, [] { base::Detach(ResetUserProfile()); });
  OnTap(m_menu->CloseButton(), *this, [this] { m_settingsState.Back(); });
}

void MenuSettingsView::OnExitState() {
  // Ends the lifetime under which the taps and the events of the state were registered, then hides
  // the menu.
  EndLifetime();
  if (m_menu) m_menu->Hide();
}

// A null child means that the state is on top again, so the menu comes back.
void MenuSettingsView::ChildChanged(const SDK::CoreState* child) {
  if (m_menu) child ? m_menu->Hide() : m_menu->Show();
}

// Lights the Kalvon toggle of all providers found, passing over those that have none. The welcome
// popup is closed last, since closing destroys it and hides the settings as well.
void MenuSettingsView::OnKalvonAccountConnected() {
  for (ILoginProvider* provider : engine::FindAll<ILoginProvider>()) {
    if (provider->KalvonToggle()) provider->KalvonToggle()->Highlight(true);
  }
  if (ZarnWelcomePopup* welcome = ZarnWelcomePopup::Instance()) welcome->Close();
}

}  // namespace Kalvon::ZarnVorda
