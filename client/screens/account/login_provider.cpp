/*
 * Wires the sign-in toggles of a provider component and lights them to match the player's account.
 * The three outside providers go straight to their sign-in, while the own account's toggle enters
 * the SDK's login state, whose view does the rest. A player who is already logged in by e-mail is
 * led to the logout instead. Lighting is a separate step, as it has to wait for answers from the
 * account service.
 */
#include "client/screens/account/login_provider.h"

#include "client/app/core/state_views.h"
#include "client/screens/account/account_panel.h"
#include "client/screens/account/provider_sign_in.h"
#include "client/screens/account/settings_menu.h"
#include "sdk/core/core.h"
#include "sdk/core/game_state_manager.h"
#include "sdk/core/settings_states.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

// Below the settings when they are open, so that they hide meanwhile.
void LoginKalvon() {
  // The settings state is tried first, then the main menu. When neither exists, the tap has no
  // effect.
  const SDK::GameStateManager& states = *SDK::Core::Instance()->GameStateManager();
  if (auto* settings = states.GetState<SDK::SettingsMenuState>()) {
    settings->Command<SDK::EnterLoginState>().Execute(*settings);
  } else if (auto* menu = states.GetState<ZarnMainMenuState>()) {
    menu->ExecuteEnterLoginCommand();
  }
}

// Through the logged-in screen, which stays when it fails.
void LogoutKalvon() {
  // The login state has to come first: its view adds the handler for LogoutButtonEvent on
  // entering, so an event raised earlier would not reach it.
  LoginKalvon();
  if (LoginSetting* panel = LoginSetting::Instance()) panel->LogoutButtonEvent.Raise();
}

void EnterLoginSettings(HighlightButtonUI&) {
  if (!SDK::SignedInUser().IsLoggedinUsingEmail()) return LoginKalvon();
  ZarnMenuSettings* settings = ZarnMenuSettings::Instance();
  // Without a settings menu there is nowhere to show the warning, and the logout starts at once.
  settings ? settings->ShowLogoutWarning(LogoutKalvon, nullptr) : LogoutKalvon();
}

void SetToggleAction(HighlightButtonUI* toggle, std::function<void(HighlightButtonUI&)> action) {
  if (!toggle) return;
  toggle->OnClickEvent.Clear();
  toggle->OnClickEvent.Add(*toggle, std::move(action));
}

// Without an answer it stays as it is.
template <class Identity>
Task<> LightToggle(Ref<HighlightButtonUI> toggle, std::optional<Identity> services::AccountInfo::*identity) {
  if (!toggle) co_return;
  const SDK::AccountResult<services::AccountInfo> account = co_await SDK::SignedInUser().GetAccountInfo();
  // The toggle is tested again because it may have gone during the wait.
  if (toggle && SDK::Succeeded(account)) toggle->Highlight((account->Result().*identity).has_value());
}

}  // namespace

void SetupLoginButtons(ILoginProvider& provider) {
  SetToggleAction(provider.KalvonToggle(), EnterLoginSettings);
  SetToggleAction(provider.FacebookToggle(), [](auto& toggle) { base::Detach(LoginUtil::EnterFacebookLogin(toggle)); });
  SetToggleAction(provider.GoogleToggle(), [](auto& toggle) { base::Detach(LoginUtil::EnterGoogleLogin(toggle)); });
  SetToggleAction(provider.AppleToggle(), [](auto& toggle) { base::Detach(LoginUtil::EnterAppleLogin(toggle)); });
  if (provider.AppleToggle()) provider.HideToggle(*provider.AppleToggle());
}

Task<> CheckConnectProviderState(Ref<ILoginProvider> provider) {
  // The toggles are taken out before the first wait, so the later steps do not touch the provider,
  // which may be gone by then.
  const Ref<HighlightButtonUI> facebook = provider->FacebookToggle(), google = provider->GoogleToggle(),
                               kalvon = provider->KalvonToggle(), apple = provider->AppleToggle();
  co_await LightToggle(facebook, &services::AccountInfo::facebook);
  co_await LightToggle(google, &services::AccountInfo::google);
  if (kalvon) kalvon->Highlight(SDK::SignedInUser().IsLoggedinUsingEmail());
  co_await LightToggle(apple, &services::AccountInfo::apple);
}

}  // namespace Kalvon::ZarnVorda
