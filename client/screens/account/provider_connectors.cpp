/*
 * Ties a provider's identity to the player's account by joining the provider's sign-in with the
 * SDK's account calls. Expected refusals travel as an AccountError, which is empty on success, or
 * as a result made from one, while exceptions are logged and passed on. If the identity belongs to
 * another account, GetUserProfileData signs in there, and UnlinkFromPlayFabAccount must come after
 * it, since unlinking acts on the account that is signed in at that moment. Both rely on an
 * earlier sign-in with the provider.
 */
#include "client/screens/account/provider_connectors.h"

#include "client/app/core/app_core.h"
#include "platform/services/services.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

using OtherProfile = std::optional<SDK::UserProfileData>;

constexpr int kUnknownErrorCode = 1;  // a toggle that has succeeded carries it too
constexpr char kFacebookCancelled[] = "FBAuthCancelled";

services::ISocialSignIn& Providers() { return UnityCore::Services().SocialSignIn(); }
// Without a session the token is an empty string.
std::string FacebookToken() { return Providers().AccessToken().value_or(""); }

// The platform's sign-in keeps no session, so its last token is kept for it.
std::string g_lastAppleToken;

// Names the failed operation in the log and rethrows, so the caller still has to deal with the
// failure.
template <class T>
Task<T> LoggingFailure(const char* operation, Task<T> call) {
  try {
    co_return co_await call;
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "{}", operation);
    throw;
  }
}

// Gives a failure met on the device the same shape as a refusal by the service, so callers handle
// both alike.
AccountError LocalFailure(int code, std::string message = {}) {
  services::ServiceError error;
  error.code = code;
  error.message = std::move(message);
  return error;
}

// A cancelled login is known by its message: code 1 with kFacebookCancelled becomes {Failed, 1,
// true}. A successful link becomes {Linked, 1, false}, so success must be read from resultCode and
// not from the error code.
AutheticationResult ToggleResult(const AccountError& error, ResultCode success) {
  if (!error) return {success, kUnknownErrorCode, false};
  return {ResultCode::Failed, error->code, error->message == kFacebookCancelled};
}

// Signs in and loads that account's profile, leaving the player signed in there. A refused sign-in
// or an empty profile gives nullopt, whereas an answer without any profile field throws.
Task<OtherProfile> ProfileAfter(Task<SDK::LoginResult> signIn) {
  const SDK::LoginResult login = co_await signIn;
  if (!SDK::Succeeded(login)) co_return std::nullopt;
  const SDK::CloudScriptResult player = co_await SDK::SignedInUser().InitPlayer();
  const base::Value* profile = player.payload.Find("profile");
  if (!profile) throw std::runtime_error("The player's start has brought no profile");
  if (profile->IsNone()) {
    Logger::LogError("Error executing CloudScript! Error: ");
    co_return std::nullopt;
  }
  co_return SDK::UserProfileData::LoadUserProfiledata(*profile);
}

// An identity that is unlinked already counts as done, so that a second try gets past the step that has succeeded.
Task<AccountError> UnlinkAndReturn(Task<SDK::AccountResult<>> unlinking) {
  const AccountError error = ErrorOf(co_await unlinking);
  if (error && error->code != services::ErrorCode::NotLinked) co_return error;
  // The device's account must be signed in again before the caller links the identity, or the link
  // would go to the account just left.
  co_return ErrorOf(co_await SDK::SignedInUser().LoginWithDeviceID(false));
}

Task<> WelcomeBackGamesUser() {
  const services::GamesAuthentication result = co_await Providers().AuthenticateGames();
  if (!result.success) co_return Logger::LogError("Google Auth Failed!");
  Logger::Log("Welcome back {}!", Providers().CurrentGamesUser().name);
}

}  // namespace

std::string AutheticationResult::ErrorName() const {
  return playFabErrorCode == 0 ? "Success" : services::MakeError(playFabErrorCode, {}).name;
}

// ---- The social network

Task<bool> FacebookConnect::InitAsync() {
  // Answers true or throws; there is no false to test for.
  co_await LoggingFailure("InitAsync", Providers().InitializeNetwork());
  co_return true;
}

Task<services::SocialLogin> FacebookConnect::LogInWithReadPermissions(std::vector<std::string> permissions) {
  const services::SocialLogin login =
      co_await LoggingFailure("LogInWithReadPermissions", Providers().LogIn(permissions));
  if (login.error.empty() && !login.accessToken.empty()) {
    // Detached, so the login does not wait for the app requests.
    base::Detach(SDK::SignedInUser().CheckAppRequests(login.accessToken));
  }
  co_return login;
}

Task<AutheticationResult> FacebookConnect::ToggleAuthentication() {
  const bool linked = co_await SDK::SignedInUser().IsFacebookAccountLinked();
  if (linked) {
    co_return ToggleResult(ErrorOf(co_await SDK::SignedInUser().UnlinkFacebookAccount()), ResultCode::Unlinked);
  }
  // An earlier session is ended first, so that the token to be linked comes from the login that
  // follows.
  Providers().LogOut();
  co_return ToggleResult(co_await LinkAccountToPlayFab(), ResultCode::Linked);
}

Task<AccountError> FacebookConnect::LinkAccountToPlayFab() {
  const services::SocialLogin login = co_await LogInWithReadPermissions();
  // An empty error text is not enough: a login that leaves no access token counts as failed too.
  if (!login.error.empty() || !Providers().AccessToken()) {
    // Not the answer's raw text, which may hold a token.
    Logger::LogError("Facebook Auth Failed: {}\ncancelled: {}", login.error, login.cancelled);
    co_return LocalFailure(kUnknownErrorCode, login.cancelled ? kFacebookCancelled : login.error);
  }
  co_return ErrorOf(co_await SDK::SignedInUser().LinkFacebookAccount(FacebookToken(), false));
}

Task<OtherProfile> FacebookConnect::GetUserProfileData() {
  return ProfileAfter(SDK::SignedInUser().LoginWithFacebookAccount(FacebookToken(), false));
}

Task<AccountError> FacebookConnect::UnlinkFromPlayFabAccount() {
  const AccountError error = co_await UnlinkAndReturn(SDK::SignedInUser().UnlinkFacebookAccount());
  if (error) co_return error;
  // The session's token is used again here, unlike the games service's codes, which must be
  // fetched anew.
  co_return ErrorOf(co_await SDK::SignedInUser().LinkFacebookAccount(FacebookToken(), false));
}

// ---- The games service

void GooglePlayConnect::SetupGooglePlayGames() {
  Providers().ConfigureGames(true, "profile");
  Providers().ActivateGames();
}

Task<> GooglePlayConnect::InitializeGooglePlayGames() {
  SetupGooglePlayGames();
  const bool linked = co_await SDK::SignedInUser().IsGooglePlayAccountLinked();
  if (linked) base::Detach(WelcomeBackGamesUser());
}

Task<bool> GooglePlayConnect::LogInToGolglePlayGames() {
  const services::GamesAuthentication result =
      co_await LoggingFailure("LogInToGolglePlayGames", Providers().AuthenticateGames());
  Logger::Log("Google Play Games authentication result: {}", result.message);
  co_return result.success;
}

Task<std::string> GooglePlayConnect::GetAnotherServerAuthCodeAsync() {
  return LoggingFailure("GetAnotherServerAuthCodeAsync", Providers().AnotherAuthCode());
}

Task<AutheticationResult> GooglePlayConnect::ToggleAuthentication() {
  const bool linked = co_await SDK::SignedInUser().IsGooglePlayAccountLinked();
  if (!linked && !Providers().CurrentGamesUser().signedIn) {
    co_return ToggleResult(co_await LinkAccountToPlayFab(), ResultCode::Linked);
  }
  Providers().SignOutGames();
  co_return ToggleResult(ErrorOf(co_await SDK::SignedInUser().UnlinkGoogleAccount()), ResultCode::Unlinked);
}

Task<AccountError> GooglePlayConnect::LinkAccountToPlayFab() {
  const bool signedIn = co_await LogInToGolglePlayGames();
  if (!signedIn) {
    Logger::LogError("Google Play Games Auth Failed!");
    co_return LocalFailure(0);
  }
  Logger::Log("Google Signed In! User Id: {}", Providers().CurrentGamesUser().id);
  // This spends the code that came with the sign-in, so later exchanges have to ask for another.
  co_return ErrorOf(co_await SDK::SignedInUser().LinkGoogleAccount(Providers().AuthCode()));
}

Task<OtherProfile> GooglePlayConnect::GetUserProfileData() {
  const std::string code = co_await GetAnotherServerAuthCodeAsync();
  co_return co_await ProfileAfter(SDK::SignedInUser().LoginWithGoogleAccount(code));
}

Task<AccountError> GooglePlayConnect::UnlinkFromPlayFabAccount() {
  const AccountError error = co_await UnlinkAndReturn(SDK::SignedInUser().UnlinkGoogleAccount());
  if (error) co_return error;
  // A further code is needed, as the one from GetUserProfileData went into its login. It is
  // fetched after the unlinking, so a refusal there costs no code.
  const std::string code = co_await GetAnotherServerAuthCodeAsync();
  co_return ErrorOf(co_await SDK::SignedInUser().LinkGoogleAccount(code));
}

// ---- The other platform's account

Task<services::PlatformLogin> AppleConnect::AppleSignIn() {
  const services::PlatformLogin login = co_await LoggingFailure("AppleSignIn", Providers().LogInPlatform());
  // Stored even when empty, so that after a sign-in without a token the one from an earlier
  // sign-in is not used by mistake.
  g_lastAppleToken = login.identityToken;
  co_return login;
}

Task<AutheticationResult> AppleConnect::ToggleAuthentication() {
  const bool linked = co_await SDK::SignedInUser().IsAppleAccountLinked();
  if (linked) co_return ToggleResult(ErrorOf(co_await SDK::SignedInUser().UnlinkAppleAccount()), ResultCode::Unlinked);
  co_return ToggleResult(co_await LinkAccountToPlayFab(), ResultCode::Linked);
}

Task<AccountError> AppleConnect::LinkAccountToPlayFab() {
  const services::PlatformLogin login = co_await AppleSignIn();
  // An empty identity token is the sign that the sign-in failed.
  if (login.identityToken.empty()) {
    Logger::LogError("Apple Sign In Failed!");
    co_return LocalFailure(0);
  }
  co_return ErrorOf(co_await SDK::SignedInUser().LinkAppleAccount(login.identityToken));
}

Task<OtherProfile> AppleConnect::GetUserProfileData() {
  // The token is held in memory and starts empty, so AppleSignIn must have run since the program's
  // start.
  return ProfileAfter(SDK::SignedInUser().LoginWithAppleAccount(g_lastAppleToken));
}

Task<AccountError> AppleConnect::UnlinkFromPlayFabAccount() {
  const AccountError error = co_await UnlinkAndReturn(SDK::SignedInUser().UnlinkAppleAccount());
  if (error) co_return error;
  // The kept token serves a second time here, without asking the player to sign in again.
  co_return ErrorOf(co_await SDK::SignedInUser().LinkAppleAccount(g_lastAppleToken));
}

}  // namespace Kalvon::ZarnVorda
