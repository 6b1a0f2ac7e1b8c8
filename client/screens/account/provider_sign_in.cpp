/*
 * Links or unlinks a Facebook or Google identity at a tap, and opens the conflict popup when the
 * identity is claimed by another account. Two paths share ToggleLink and StartConflict and differ
 * in how they report: EnterLoginByToggle lights the button and tells the ILoginProvider above it,
 * while EnterLoginWithEvents raises the events of Authenticator. The popup gets three handlers,
 * which outlive the coroutine that made them. They run the callback onUnsettled when the conflict
 * is cancelled or an answer fails, but not when it is settled.
 */
#include "client/screens/account/provider_sign_in.h"

#include "client/app/menu/menu_setting.h"
#include "client/screens/account/account_conflict.h"
#include "client/screens/account/login_provider.h"
#include "client/screens/account/provider_connectors.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/please_wait_popup.h"

namespace Kalvon::ZarnVorda {
namespace {

// The functions that differ between providers, so that the coroutines below are written once. It
// holds plain pointers to static functions and is passed by value, so a suspended coroutine keeps
// its own copy.
struct Connector {
  LoginRequestType type;
  Task<AutheticationResult> (*toggle)();
  Task<std::optional<SDK::UserProfileData>> (*readOtherProfile)();
  Task<AccountError> (*linkBack)();
};

template <class Connect>
constexpr Connector ConnectorOf(LoginRequestType type) {
  // The order must follow the fields of Connector. The "no" answer, linkBack, is served by the
  // provider's UnlinkFromPlayFabAccount.
  return {type, Connect::ToggleAuthentication, Connect::GetUserProfileData, Connect::UnlinkFromPlayFabAccount};
}

constexpr Connector kFacebookConnector = ConnectorOf<FacebookConnect>(LoginRequestType::Facebook);
constexpr Connector kGoogleConnector = ConnectorOf<GooglePlayConnect>(LoginRequestType::Google);

// Needs both the Failed code and one of the two "already claimed" errors. A failure with another
// error code is an ordinary one and opens no popup.
bool IsConflict(const AutheticationResult& result) {
  return result.resultCode == ResultCode::Failed &&
         (result.playFabErrorCode == services::ErrorCode::LinkedAccountAlreadyClaimed ||
          result.playFabErrorCode == services::ErrorCode::LinkedIdentifierAlreadyClaimed);
}

Task<AutheticationResult> ToggleLink(Connector connector) {
  const AutheticationResult result = co_await connector.toggle();
  Logger::Log("[Link Account] Login Result Code: {} PlayFabErrorCode {} LoginRequestType {}",
              base::NameOf(result.resultCode), result.ErrorName(), base::NameOf(connector.type));
  co_return result;
}

// An empty error means that the conflict is settled, and then the callback is left out. The "no"
// handler below keeps the same rule.
Task<> OnProviderConflictYes(std::function<void()> onUnsettled) {
  const AccountError error = co_await SettleConflict(MoveDeviceToOtherAccount());
  if (!error) co_return;
  Logger::Log("Error Linking Device to Account. Error: {}", error->name);
  RunIfSet(onUnsettled);
}

Task<> OnProviderConflictNo(Connector connector, std::function<void()> onUnsettled) {
  const AccountError error = co_await SettleConflict(connector.linkBack());
  if (!error) co_return;
  Logger::Log("Error: {} UnlinkFromPlayFabAccount failed. Error: {}", base::NameOf(connector.type), error->Report());
  RunIfSet(onUnsettled);
}

Task<> OnProviderConflictCancel(std::function<void()> onUnsettled) {
  co_await CancelConflict();
  RunIfSet(onUnsettled);
}

Task<> StartConflict(Connector connector, std::function<void()> onUnsettled) {
  // Each handler holds its own copies of what is bound here, so it can still run after this
  // coroutine has ended. The order is yes, no, cancel. The callback may be empty, as it is when
  // the call comes from a toggle.
  const ConflictChoices choices{std::bind_front(OnProviderConflictYes, onUnsettled),
                                std::bind_front(OnProviderConflictNo, connector, onUnsettled),
                                std::bind_front(OnProviderConflictCancel, onUnsettled)};
  const bool isOpen = co_await OpenConflict(connector.readOtherProfile(), choices);
  if (isOpen) co_return Logger::LogError("[Link Account] Show conflict popup");
  Logger::LogError("[Link Account] Something went wrong when try to get the user profile data");
}

// The waiting popup stays up until the coroutine ends, thus also while the other account's profile
// is read. A null button is allowed: the link is still made or removed, but no toggle and no
// provider hears of it.
Task<> EnterLoginByToggle(Connector connector, Ref<HighlightButtonUI> button) {
  PleaseWaitPopup::Scope waiting;
  const AutheticationResult result = co_await ToggleLink(connector);
  // A failure leaves the toggle as it was. With other results it lights up for Linked and goes
  // dark for the rest, such as Unlinked.
  if (button && result.resultCode != ResultCode::Failed) button->Highlight(result.resultCode == ResultCode::Linked);
  if (IsConflict(result)) {
    Logger::LogError("[Link Account] Start Conflict Account Popup");
    co_await StartConflict(connector, nullptr);
  }
  if (auto* provider = button ? button->GetObject().GetAbove<ILoginProvider>() : nullptr) {
    // A conflict carries the Failed code too and has been dealt with above, so it is taken out
    // here. Failed with LinkedAccountAlreadyClaimed gives false; Failed with an unrelated error
    // gives true and has the state of the provider checked again.
    const bool hasFailed = result.resultCode == ResultCode::Failed && !IsConflict(result);
    if (hasFailed) base::Detach(CheckConnectProviderState(provider));  // perhaps only the answer was lost
    provider->OnAuthenticationResult(result);
  }
}

// The tests are independent of each other, so a cancelled result raises OnCanceled whatever its
// result code is. OnConflict is raised before the popup opens, which lets listeners prepare for
// it.
Task<> EnterLoginWithEvents(Connector connector) {
  PleaseWaitPopup::Scope waiting;
  const AutheticationResult result = co_await ToggleLink(connector);
  if (result.resultCode == ResultCode::Linked) Authenticator::OnLinked.Raise(connector.type);
  if (result.resultCode == ResultCode::Unlinked) Authenticator::OnUnlinked.Raise(connector.type);
  if (result.cancelled) Authenticator::OnCanceled.Raise(connector.type);
  if (!IsConflict(result)) co_return;
  Authenticator::OnConflict.Raise(connector.type);
  Logger::LogWarning("[Link Account] Start Conflict Account Popup");
  co_await StartConflict(connector, Authenticator::EnableConnectButtons);
}

}  // namespace

// Hands on the task of the shared coroutine without being one itself. The same holds for the other
// Facebook and Google entries.
Task<> LoginUtil::EnterFacebookLogin(Ref<HighlightButtonUI> button) {
  return EnterLoginByToggle(kFacebookConnector, button);
}
Task<> LoginUtil::EnterGoogleLogin(Ref<HighlightButtonUI> button) {
  return EnterLoginByToggle(kGoogleConnector, button);
}
// Completes at once, so callers can await it like the other two.
Task<> LoginUtil::EnterAppleLogin(Ref<HighlightButtonUI>) { co_return; }

Task<> Authenticator::EnterFacebookLogin() { return EnterLoginWithEvents(kFacebookConnector); }
Task<> Authenticator::EnterGoogleLogin() { return EnterLoginWithEvents(kGoogleConnector); }
Task<> Authenticator::EnterAppleLogin() { co_return; }

// Looks the menu up at the moment of the call, since it runs as a late callback of a conflict.
// Without a menu nothing happens, and a button that the menu lacks is skipped.
void Authenticator::EnableConnectButtons() {
  const MenuSetting* menu = MenuSetting::Instance();
  if (!menu) return;
  for (const auto& button :
       {menu->FacebookConnectButton(), menu->AppleConnectButton(), menu->GooglePlayConnectButton()}) {
    if (button) button->interactable = true;
  }
}

}  // namespace Kalvon::ZarnVorda
