/*
 * Leads the player through the account panel while the login state lasts. Entering connects the
 * panel's buttons to requests, which go through RunAlone so that one runs at a time. Login and
 * registration both send a code to an address and note the purpose and the address in
 * kalvonIDProcess. The verification step reads that note to decide whether to offer the account of
 * the address or to secure the current one. Leaving the state ends the view's lifetime and puts
 * its screens away.
 */
#include "client/screens/account/own_account_view.h"

#include "client/app/core/app_core.h"
#include "client/app/menu/ui_manager.h"
#include "client/app/services/email_account.h"
#include "client/screens/account/account_conflict.h"
#include "client/screens/account/settings_view.h"
#include "client/ui/popups/failures.h"
#include "client/ui/popups/please_wait_popup.h"
#include "sdk/core/settings_states.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

// It holds the connector, and so goes on when the view has gone: a sign-in that was sent must be taken back.
Task<std::optional<SDK::UserProfileData>> ReadEmailAccount(std::shared_ptr<KalvonIDConnect> connect,
                                                           std::string email) {
  co_return co_await connect->GetUserProfileData(email);
}

// A free function, since the conflict screen can outlast the view. For the same reason it looks up
// the panel anew after the wait.
Task<> OnEmailConflictYes() {
  const AccountError error = co_await SettleConflict(MoveDeviceToOtherAccount());
  if (!error) co_return;
  const std::string text = "Error: " + error->message;
  Logger::LogError("{}", text);
  if (LoginSetting* panel = LoginSetting::Instance()) panel->SetMessage(LoginSetting::Screen::Conflict, text);
}

}  // namespace

LoginSettingsView::LoginSettingsView(SDK::LoginState& state)
    : m_state(state), m_connect(std::make_shared<KalvonIDConnect>()) {
  state.EventOnEnterState.Add(*this, [this] { OnEnter(); });
  state.EventOnExitState.Add(*this, [this] { OnExit(); });
}

void LoginSettingsView::OnEnter() {
  m_loginUI = LoginSetting::Instance();
  if (!m_loginUI) return;
  LoginSetting& panel = *m_loginUI;
  panel.Show();

  panel.ShowConnectScreenButtonEvent.Add(*this, [&panel] { panel.ToggleConnectScreen(true, true); });
  panel.ShowRegisterScreenButtonEvent.Add(*this, [&panel] { panel.ToggleRegisterScreen(true, true); });
  panel.ShowLoginScreenButtonEvent.Add(*this, [&panel] {
    panel.ToggleConnectScreen(false, false);
    panel.ToggleLoginScreen(true, true);
  });
  for (Event<>* closed :
       {&panel.CloseRegisterScreenButtonEvent, &panel.CloseLoginScreenButtonEvent, &panel.CloseConnectScreenButtonEvent,
        &panel.CloseLoggedinScreenButtonEvent, &panel.CloseCodeVerificationScreenButtonEvent}) {
    closed->Add(*this, [this] { m_state.Back(); });
  }
  // Binds a button to a request, together with the screen on which that request's failures are
  // told.
  auto runs = [this](Event<>& button, Task<> (LoginSettingsView::*request)(), Screen screen) {
    button.Add(*this, [=, this] { base::Detach(RunAlone(request, screen)); });
  };
  runs(panel.RegisterButtonEvent, &LoginSettingsView::OnRequestRegister, Screen::Register);
  runs(panel.LoginButtonEvent, &LoginSettingsView::OnRequestLogin, Screen::Login);
  runs(panel.LogoutButtonEvent, &LoginSettingsView::OnLogoutButton, Screen::LoggedIn);
  runs(panel.ShowCodeVerificationScreenButtonEvent, &LoginSettingsView::OnRequestVerifyValidationCode,
       Screen::CodeVerification);
}

// A conflict screen stays: its buttons do not need the view.
void LoginSettingsView::OnExit() {
  // Ending the lifetime also lets the token in OfferEmailAccount expire, by which a conflict still
  // being opened learns that the view has left.
  EndLifetime();
  if (!m_loginUI) return;
  m_loginUI->ToggleLoggedInScreen(false, false);
  m_loginUI->ToggleRegisterScreen(false, false);
  m_loginUI->ToggleLoginScreen(false, false);
  m_loginUI->ToggleCodeVerificationScreen(false);
}

// The waiting popup holds taps back, but not the Return key.
Task<> LoginSettingsView::RunAlone(Task<> (LoginSettingsView::*request)(), Screen screen) {
  // The exchange sets the flag and yields its former value: the first tap gets false and goes on,
  // a second one during the request gets true and returns.
  if (std::exchange(m_requestRuns, true)) co_return;
  // Clears the flag on each way out, exceptions included. Otherwise one failed request would block
  // all later ones.
  base::OnExit release([this] { m_requestRuns = false; });
  m_loginUI->SetMessage(screen, "");
  try {
    co_await (this->*request)();
  } catch (const std::exception&) {
    // The player sees a general text, and the exception still goes on to whoever runs the task.
    // The panel is tested because it may have gone during the request.
    if (m_loginUI) m_loginUI->SetMessage(screen, DefaultErrorText());
    throw;
  }
}

// Tells whether the request succeeded, and shows the message of a timeout or of a listed code.
// With INTERNAL_ERROR and NOT_FOUND listed, for example, a FORBIDDEN answer returns false and
// leaves the screen's message empty, as RunAlone has cleared it, whereas REQUEST_TIMEOUT is shown
// though it is not listed.
bool LoginSettingsView::IsAccepted(const SDK::CloudScriptResult& result, Screen screen,
                                   std::initializer_list<SDK::ResponseCode> told) {
  Logger::Log("Status: {} Message: {}", SDK::NameOf(result.code), result.message);
  const bool cameThrough = result.code != SDK::ResponseCode::REQUEST_TIMEOUT;
  if (!cameThrough || std::ranges::count(told, result.code) > 0) m_loginUI->SetMessage(screen, result.message);
  return result.code == SDK::ResponseCode::SUCCESS;
}

// The address is read once, before the request: the code must count only for the mailbox to which it went.
Task<> LoginSettingsView::OnRequestLogin() {
  using enum SDK::ResponseCode;
  const std::string email = m_loginUI->GetLoginEmail();
  if (!m_loginUI->IsValidEmail(email, Screen::Login)) co_return;
  PleaseWaitPopup::Scope waiting;
  Logger::Log("[Login Account]");
  const SDK::CloudScriptResult result = co_await m_connect->SendRecoverValidationCode(email);
  if (!IsAccepted(result, Screen::Login, {INTERNAL_ERROR, NOT_FOUND})) co_return;
  m_loginUI->ToggleLoginScreen(false, false);
  m_loginUI->ToggleCodeVerificationScreen(true);
  // Noted only after the code was sent. The new value also resets isVerified to false, so an
  // earlier verification for registering no longer counts.
  kalvonIDProcess = {KalvonIDProcessEnum::LOGIN, email};
}

Task<> LoginSettingsView::OnRequestRegister() {
  using enum SDK::ResponseCode;
  const std::string email = m_loginUI->GetRegisterEmail();
  if (!m_loginUI->IsValidEmail(email, Screen::Register)) co_return;
  if (!m_loginUI->IsValidUserName(m_loginUI->GetRegisterUserName(), Screen::Register)) co_return;
  PleaseWaitPopup::Scope waiting;
  // An address that is already verified needs no further code, for instance when the player
  // returns with another name after a refusal. A different address fails the comparison and gets a
  // code of its own.
  if (kalvonIDProcess.isVerified && kalvonIDProcess.email == email) co_return co_await SecureThisAccount();
  Logger::Log("[Register Account]");
  const SDK::CloudScriptResult result = co_await m_connect->SendRegisterValidationCode(email);
  if (!IsAccepted(result, Screen::Register, {INTERNAL_ERROR, FORBIDDEN})) co_return;
  m_loginUI->ToggleRegisterScreen(false, false);
  m_loginUI->ToggleCodeVerificationScreen(true);
  kalvonIDProcess = {KalvonIDProcessEnum::REGISTER, email};
}

Task<> LoginSettingsView::OnRequestVerifyValidationCode() {
  using enum SDK::ResponseCode;
  Logger::Log("[Code Verification]");
  const std::int32_t code = m_loginUI->GetVerificationCode();
  // The value -1 stands for input that is not a number, and is answered here without a request.
  if (code == -1) {
    co_return m_loginUI->SetMessage(Screen::CodeVerification, "The verification code must only contain numbers!");
  }
  PleaseWaitPopup::Scope waiting;
  const SDK::CloudScriptResult result = co_await m_connect->VerifyValidationCode(code);
  if (!IsAccepted(result, Screen::CodeVerification, {NOT_FOUND, NOT_ACCEPTABLE, GONE})) co_return;
  if (kalvonIDProcess.process == KalvonIDProcessEnum::LOGIN) {
    co_await OfferEmailAccount();
  } else if (kalvonIDProcess.process == KalvonIDProcessEnum::REGISTER) {
    // Set before the account is secured, so that it still holds if the registration is refused and
    // the player tries again.
    kalvonIDProcess.isVerified = true;
    co_await SecureThisAccount();
  }
}

Task<> LoginSettingsView::OfferEmailAccount() {
  const ConflictChoices choices{OnEmailConflictYes, nullptr, CancelConflict};
  // The test captures a token and not the view, so it can be asked after the view has gone.
  const std::function<bool()> isStillHere = [life = Token()] { return !life.expired(); };
  const bool isOpen = co_await OpenConflict(ReadEmailAccount(m_connect, kalvonIDProcess.email), choices, isStillHere);
  if (!isOpen) m_loginUI->SetMessage(Screen::CodeVerification, "Something went wrong when GetUserProfileData!");
}

Task<> LoginSettingsView::SecureThisAccount() {
  // The name is read from the register screen at this moment, so a newly typed one counts. The
  // address comes from kalvonIDProcess, because that is the one the code has proved.
  const AccountError error =
      co_await m_connect->RegisterAccount(m_loginUI->GetRegisterUserName(), kalvonIDProcess.email);
  if (error) {  // the name may be taken: he chooses another one, and needs no second code
    m_loginUI->ToggleCodeVerificationScreen(false);
    m_loginUI->ToggleRegisterScreen(true, false);
    co_return m_loginUI->SetMessage(Screen::Register, error->message);
  }
  if (UIManager* menu = UIManager::Instance()) co_await menu->CheckSecureAccountRewards();
  // Leaving the state runs OnExit and ends the view's lifetime, so the rewards are awaited before
  // it, and what follows uses no member.
  m_state.Back();
  MenuSettingsView::OnKalvonAccountConnected();
}

Task<> LoginSettingsView::OnLogoutButton() {
  // The game is reset only once the device is unlinked. A refusal is told on the panel and leaves
  // the running game as it was.
  const AccountError error = ErrorOf(co_await SDK::SignedInUser().UnlinkCurrentDevice());
  if (error) {
    if (LoginSetting* panel = LoginSetting::Instance()) panel->SetMessage(Screen::LoggedIn, error->message);
    co_return Logger::LogError("Error: {}", error->message);
  }
  co_await UnityCore::ResetGame();
}

}  // namespace Kalvon::ZarnVorda
