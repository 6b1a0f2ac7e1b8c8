/*
 * Signs the player in and out and keeps the account data that belongs to the session. The login
 * methods ask the account service, read the account through TakeSignIn and only then call
 * InvokeAuthenticated, so whoever is told finds the account data in place. A refused sign-in comes
 * back as an outcome, while an account that cannot be read afterwards is an exception. In offline
 * mode the login methods return none without asking, and Authenticate makes up a player.
 */
#include "sdk/user/user.h"

#include "platform/base/random_id.h"
#include "platform/services/services.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/gamedata/error_codes.h"

namespace Kalvon::SDK {
namespace {

// Words for the log lines of LoginWithIdentity, which uses the provider's enum value as the index.
// A new provider needs its entry at the matching position.
struct LoginTexts {
  std::string_view provider;
  std::string_view success;
};

// In the order of IdentityProvider.
constexpr LoginTexts IdentityLogins[] = {{"Google", "loged in"}, {"Facebook", "login"}, {"Apple", "login"}};

}  // namespace

User::User(Core& core) : CurrentUserProfile(core) {}
User::~User() { EndLifetime(); }

User* User::GetInstance() { return Core::Instance() ? Core::Instance()->User() : nullptr; }

void User::Update() {
  CurrentUserProfile::Update();
  RefreshWhenDue();
  CheckMatchInfoUpdated();
}

bool User::OfflineMode() const { return m_core.Config().offlineMode; }
services::IAccounts& User::Accounts() const { return m_core.Services().Accounts(); }
BackendClient& User::Backend() const { return *m_core.BackendClient(); }

Task<bool> User::Authenticate(std::string deviceId) {
  if (OfflineMode()) {
    // The offline player has a fixed name and gets a new random account id on each call.
    UpdateAccountAndDeviceInfo("OfflinePlayer", base::NewRandomId());
    co_return true;
  }
  try {
    // Has to come first, because LoginWithDeviceID takes no id and signs in with DeviceID().
    ChangeDeviceID(deviceId);
    Logger::Log("Requesting authentication for device: {}", DeviceIDForLog());
    Logger::Log("Loging to playfab with deviceId: {} and titleId: {}", DeviceIDForLog(),
                m_core.Config().playFabTitleId);
    LoginResult login = co_await LoginWithDeviceID(true);
    // None stands for offline mode, which has been dealt with above, so here it counts as an
    // error.
    if (!login) throw std::runtime_error("Unmanaged playfab login result case");
    if (!login->Ok()) {
      Logger::LogWarning("Playfab auth failed: {}", login->Error().Report());
      // False means that the service has answered with an error. Exceptions are logged below and
      // passed on, so a caller must handle both.
      co_return false;
    }
    Logger::Log("Playfab authenticated playfabId: {}", login->Result().accountId);
    Logger::Log("Authenticated user ID [{}] deviceID [{}] sessionID [***] KalvonAccID [{}]", UserID(), DeviceIDForLog(),
                PlayFabId());
    TakeAccountInfo(login->Result().accountInfo);
    m_core.InvokeAuthenticated();
    co_return true;
  } catch (const std::exception&) {
    Logger::LogException(ErrorCodesCore::BootFailedToAuthenticate, std::current_exception(), "Failed to authenticate");
    throw;
  }
}

Task<LoginResult> User::LoginWithDeviceID(bool createIfNotFound) {
  if (OfflineMode()) co_return std::nullopt;
  // Cleared before the attempt, so that a ban seen earlier does not outlast a successful sign-in.
  // A failure sets it anew through VerifyAccountBanned.
  m_accountIsBanned = false;
  auto login = co_await Accounts().SignInWithCustomId(DeviceID(), createIfNotFound);
  if (!login.Ok()) {
    VerifyAccountBanned(login.Error());
    Logger::Log("Playfab loginwithcustomid failed: {}", login.Error().Report());
    co_return login;
  }
  Logger::Log("Successfully logged to customid: {}", DeviceIDForLog());
  m_sessionId = login.Result().sessionTicket;
  // The e-mail and identity logins leave this alone. If the device signs in to account A and the
  // player then enters account B through Google, IsPlayfabIdLinkedToDevice() compares A with B and
  // answers false.
  m_deviceAccount = login.Result().entity.id;
  co_await TakeSignIn(login.Result());
  m_core.InvokeAuthenticated();
  co_return login;
}

Task<LoginResult> User::LoginWithEmailAsync(std::string email, std::string password) {
  if (OfflineMode()) co_return std::nullopt;
  auto login = co_await Accounts().SignInWithEmail(email, password);
  if (!login.Ok()) {
    Logger::LogError("Playfab LoginWithEmailAddress failed");
    Logger::LogError("{}", login.Error().Report());
    co_return login;
  }
  Logger::Log("Successfully logged in to email: {}NA: {}", email, login.Result().accountId);
  co_await TakeSignIn(login.Result());
  m_core.InvokeAuthenticated();
  co_return login;
}

Task<LoginResult> User::LoginWithAppleAccount(std::string identityToken) {
  return LoginWithIdentity(services::IdentityProvider::Apple, std::move(identityToken), false);
}

Task<LoginResult> User::LoginWithGoogleAccount(std::string serverAuthCode) {
  return LoginWithIdentity(services::IdentityProvider::Google, std::move(serverAuthCode), false);
}

Task<LoginResult> User::LoginWithFacebookAccount(std::string accessToken, bool setAlias) {
  return LoginWithIdentity(services::IdentityProvider::Facebook, std::move(accessToken), setAlias);
}

Task<LoginResult> User::LoginWithIdentity(services::IdentityProvider provider, std::string token, bool setAlias) {
  if (OfflineMode()) co_return std::nullopt;
  const LoginTexts& texts = IdentityLogins[static_cast<std::size_t>(provider)];
  auto login = co_await Accounts().SignInWithIdentity(provider, token);
  if (!login.Ok()) {
    Logger::LogError("Playfab {} account login failed: {}Error code: {}", texts.provider, login.Error().Report(),
                     login.Error().name);
    co_return login;
  }
  Logger::Log("Successfully {} {} acccount to customid: {}", texts.success, texts.provider, DeviceIDForLog());
  co_await TakeSignIn(login.Result());
  // Runs after the account has been read and before the core is told. Only
  // LoginWithFacebookAccount can ask for it; the Apple and Google logins pass false.
  if (setAlias) co_await UseFacebookAlias();
  m_core.InvokeAuthenticated();
  co_return login;
}

Task<> User::TakeSignIn(services::SignIn signIn) {
  // When this throws, the treatment keeps its former value and the calling login never gets to
  // InvokeAuthenticated.
  TakeAccountInfo(co_await RequireAccountInfo());
  m_treatmentAssignment = signIn.treatment;
}

Task<AccountResult<services::AccountInfo>> User::GetAccountInfo() {
  if (OfflineMode()) co_return std::nullopt;
  auto info = co_await Accounts().GetAccountInfo();
  if (!info.Ok()) Logger::Log("Playfab GetAccountInfo failed: {}", info.Error().Report());
  co_return info;
}

Task<services::AccountInfo> User::RequireAccountInfo() {
  AccountResult<services::AccountInfo> info = co_await GetAccountInfo();
  // Covers both a failed answer, which GetAccountInfo has logged, and the none of offline mode.
  if (!Succeeded(info)) throw std::runtime_error("The account could not be read");
  co_return info->Result();
}

void User::TakeAccountInfo(services::AccountInfo info) {
  // Reads from info, so it must stay ahead of the move.
  UpdateAccountAndDeviceInfo(info.userName, info.accountId);
  m_userAccountInfo = std::move(info);
}

void User::Logout() {
  if (!OfflineMode()) Logger::Log("Closing authentication for device: {}", DeviceIDForLog());
  UpdateAccountAndDeviceInfo({}, {});
  // With no device account, IsPlayfabIdLinkedToDevice() is false until the next sign-in by device.
  m_deviceAccount.clear();
}

services::EntityKey User::EntityKey() const {
  return OfflineMode() ? services::EntityKey() : Accounts().Context().entity;
}

bool User::ActsFor(std::string_view account) const {
  const std::string signedIn = EntityKey().id;
  // Only two known ids that differ give false: account A while B is signed in. A blank account, or
  // nobody signed in as in offline mode, gives true.
  return account.empty() || signedIn.empty() || account == signedIn;
}

// The entity key is handed back unchanged, so EntityKey() and ActsFor() answer as before.
void User::ChangeSessionTickets() { Accounts().SetContext({base::NewRandomId(), base::NewRandomId(), EntityKey()}); }

void User::VerifyAccountBanned(const services::ServiceError& error) {
  m_accountIsBanned = error.code == services::ErrorCode::AccountBanned;
  // Raised for each such error, even if the flag was already set.
  if (m_accountIsBanned) OnBanned.Raise(error.details);
}

}  // namespace Kalvon::SDK
