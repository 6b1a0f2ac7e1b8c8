// The user's sign-ins: how one is linked to his account, or taken off it.

#include "platform/base/text.h"
#include "sdk/analytics/analytics_bodies.h"
#include "sdk/backend/backend_client.h"
#include "sdk/core/core.h"
#include "sdk/user/account_link_reward.h"
#include "sdk/user/other_account.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

using services::IdentityProvider;

// What differs between the providers when a link is reported: the value for analytics, the name in
// the success log and the start of the failure log. An empty failure text makes that line begin
// with the error report itself.
struct LinkKind {
  Analytics::Social social;
  std::string_view linkedName;
  std::string_view failure;
};

// In the order of IdentityProvider.
constexpr LinkKind IdentityLinks[] = {{Analytics::Social::Google, "google", "Playfab google account link failed: "},
                                      {Analytics::Social::Facebook, "facebook", ""},
                                      {Analytics::Social::Apple, "Apple", "Playfab Apple account link failed: "}};

// The provider's value is the index of the row, so a provider added to the enum needs a row at the
// same position, or this reads outside the table.
const LinkKind& KindOf(IdentityProvider provider) { return IdentityLinks[static_cast<std::size_t>(provider)]; }

}  // namespace

// An empty result means that offline mode kept the request from being sent; a refusal by the
// service is a result that holds an error. The other calls here that return an AccountResult and
// test OfflineMode keep to the same rule, so callers must tell the two apart.
Task<AccountResult<>> User::LinkDeviceToAccountAsync(bool force) {
  if (OfflineMode()) co_return std::nullopt;
  auto link = co_await Accounts().LinkCustomId(DeviceID(), force);
  if (link.Ok()) {
    Logger::Log("Successfully linked current customId: {}", DeviceIDForLog());
    // Remembers which account the device id now belongs to; UnlinkCurrentDevice clears it again.
    // Both happen only after the service has agreed, so a failed request leaves the value as it
    // was.
    m_deviceAccount = EntityKey().id;
    // The |= keeps a refresh that was already due, even if this test says false.
    m_refreshIsDue |= LooksIntoOtherAccount(*this);
  } else {
    Logger::Log("Playfab LinkCurrentCustomID failed");
    Logger::Log("{}", link.Error().Report());
  }
  co_return link;
}

Task<AccountResult<>> User::UnlinkCurrentDevice() {
  if (OfflineMode()) co_return std::nullopt;
  auto unlink = co_await Accounts().UnlinkCustomId(DeviceID());
  if (unlink.Ok()) {
    Logger::Log("Successfully unlinked device: {}", DeviceIDForLog());
    m_deviceAccount.clear();
  } else {
    Logger::Log("Playfab unlink device failed: {}", unlink.Error().Report());
  }
  co_return unlink;
}

Task<AccountResult<>> User::LinkAppleAccount(std::string identityToken) {
  return LinkIdentity(IdentityProvider::Apple, std::move(identityToken));
}

Task<AccountResult<>> User::LinkGoogleAccount(std::string serverAuthCode) {
  return LinkIdentity(IdentityProvider::Google, std::move(serverAuthCode));
}

Task<AccountResult<>> User::LinkFacebookAccount(std::string accessToken, bool setAlias) {
  AccountResult<> link = co_await LinkIdentity(IdentityProvider::Facebook, accessToken);
  // The alias comes from the linked Facebook data, so the link has to succeed first. An exception
  // from UseFacebookAlias reaches the caller in place of the link's result.
  if (Succeeded(link) && setAlias) co_await UseFacebookAlias();
  co_return link;
}

// Links first, then reads the account again, because the analytics event and the achievement both
// need the data of the account with the new sign-in in it. Once the link has succeeded, that
// outcome is what the caller gets, whether or not the account can be read or the achievement is
// accepted.
Task<AccountResult<>> User::LinkIdentity(IdentityProvider provider, std::string token) {
  if (OfflineMode()) co_return std::nullopt;
  const LinkKind& kind = KindOf(provider);
  auto link = co_await Accounts().LinkIdentity(provider, token);
  if (!link.Ok()) {
    Logger::LogError("{}{}Error code: {}", kind.failure, link.Error().Report(), link.Error().name);
    co_return link;
  }
  Logger::Log("Successfully linked {} acccount to customid: {}", kind.linkedName, DeviceIDForLog());
  AccountResult<services::AccountInfo> account = co_await GetAccountInfo();
  if (!Succeeded(account)) co_return link;  // it is linked all the same
  Analytics::SendSocialConnectEvent(kind.social, account->Result());
  Transaction transaction(fmt::format("Link{}Account", base::NameOf(provider)));
  co_await ConnectAccountAchievement(account->Result(), kind.social, transaction);
  co_return link;
}

Task<AccountResult<>> User::UnlinkAppleAccount() { return UnlinkIdentity(IdentityProvider::Apple); }
Task<AccountResult<>> User::UnlinkGoogleAccount() { return UnlinkIdentity(IdentityProvider::Google); }
Task<AccountResult<>> User::UnlinkFacebookAccount() { return UnlinkIdentity(IdentityProvider::Facebook); }

// Changes no local state, unlike UnlinkCurrentDevice; the outcome is logged and handed on, errors
// included.
Task<AccountResult<>> User::UnlinkIdentity(IdentityProvider provider) {
  if (OfflineMode()) co_return std::nullopt;
  auto unlink = co_await Accounts().UnlinkIdentity(provider);
  if (unlink.Ok()) {
    Logger::Log("Successfully unlinked {} acccount to customid: {}", base::NameOf(provider), DeviceIDForLog());
  } else {
    Logger::Log("Playfab {} account unlink failed: {}", base::NameOf(provider), unlink.Error().Report());
  }
  co_return unlink;
}

// Offline it does nothing. Online, an account without Facebook data is an exception, not a silent
// return, so call it after a successful link.
Task<> User::UseFacebookAlias() {
  if (OfflineMode()) co_return;
  services::AccountInfo account = co_await RequireAccountInfo();
  if (!account.facebook) throw std::runtime_error("The account has no Facebook name");
  co_await SetAlias(account.facebook->fullName, "en");
}

Task<AccountResult<services::Registration>> User::RegisterEmail(std::string userName, std::string email,
                                                                std::string password) {
  if (OfflineMode()) co_return std::nullopt;
  auto registration = co_await Accounts().RegisterUser(userName, email, password);
  if (!registration.Ok()) {
    Logger::Log("Playfab RegisterEmail failed: {}", registration.Error().Report());
    co_return registration;
  }
  Logger::Log("Successfully registered email: {}", email);
  // Name and account id are taken from the service's answer, not from the arguments.
  UpdateAccountAndDeviceInfo(registration.Result().userName, registration.Result().accountId);
  co_return registration;
}

// Adds a name and password to the account in use. The account is read after the request in either
// case: on success for the analytics event, on failure to find out whether the request took effect
// after all.
Task<AccountResult<>> User::AddUserPassword(std::string userName, std::string email, std::string password) {
  if (OfflineMode()) co_return std::nullopt;
  auto added = co_await Accounts().AddUserNameAndPassword(userName, email, password);
  AccountResult<services::AccountInfo> account = co_await GetAccountInfo();
  const bool hasAddress = Succeeded(account) && account->Result().privateEmail == base::ToLower(base::Trim(email));
  // A connection error does not tell whether the service carried out the request. If the account
  // now shows the requested email, it did, and only the answer was lost. The email is trimmed and
  // put in lower case for the comparison, so capitals or a trailing space in the input do not hide
  // a match. Any other error, or an account that cannot be read, remains a failure.
  const bool isOnlyAnswerLost = !added.Ok() && added.Error().code == services::ErrorCode::ConnectionError && hasAddress;
  if (!added.Ok() && !isOnlyAnswerLost) {
    Logger::Log("Playfab AddUserNamePassword failed: {}", added.Error().Report());
    co_return added;
  }
  Logger::Log("Successfully added username and password login to current playfabID");
  if (Succeeded(account)) Analytics::SendAccountRegisterEvent(account->Result());
  // The account stays the same one, so its present id is kept and only the user name is new.
  UpdateAccountAndDeviceInfo(userName, PlayFabId());
  // A new success is made because added may still hold the connection error.
  co_return services::Outcome<services::Nothing>(services::Nothing());
}

Task<CloudScriptResult> User::SendRegisterValidationCode(std::string email) {
  return Backend().SendRegisterValidationCode(std::move(email), Transaction("User.SendRegisterValidationCode"));
}

Task<CloudScriptResult> User::SendRecoverValidationCode(std::string email) {
  return Backend().SendRecoverValidationCode(std::move(email), Transaction("User.SendRecoverValidationCode"));
}

Task<CloudScriptResult> User::VerifyValidationCode(std::int32_t code) {
  return Backend().VerifyValidationCode(code, Transaction("User.VerifyValidationCode"));
}

Task<CloudScriptResult> User::ResetUserData() { return Backend().ResetUserData(Transaction("ResetUserData")); }

Task<AccountResult<Value>> User::GetPlayFabAccountProfile() {
  if (OfflineMode()) co_return std::nullopt;
  co_return co_await Accounts().GetPlayerProfile(PlayFabId());
}

// False also when the account cannot be read: the && then stops before the email sign-in is asked
// about. It is therefore no proof that the account is unsecured.
Task<bool> User::HasSecuredAccount() {
  AccountResult<services::AccountInfo> account = co_await GetAccountInfo();
  co_return Succeeded(account) && (account->Result().facebook || account->Result().google || IsLoggedinUsingEmail());
}

Task<bool> User::IsAppleAccountLinked() { return IsLinked(IdentityProvider::Apple); }
Task<bool> User::IsGooglePlayAccountLinked() { return IsLinked(IdentityProvider::Google); }
Task<bool> User::IsFacebookAccountLinked() { return IsLinked(IdentityProvider::Facebook); }

// A provider counts as linked if the account has a social id for it. An account that cannot be
// read gives false too.
Task<bool> User::IsLinked(IdentityProvider provider) {
  AccountResult<services::AccountInfo> account = co_await GetAccountInfo();
  co_return Succeeded(account) && Analytics::SocialIdOf(account->Result(), KindOf(provider).social);
}

Task<std::optional<ResolveAccountLinkRewardResult>> User::ResolveAccountLinkReward() {
  return Backend().ResolveAccountLinkReward(Transaction("User.ResolveAccountLinkReward"));
}

Task<> User::ConnectAccountAchievement(services::AccountInfo account, Analytics::Social social,
                                       Transaction transaction) {
  std::string name = base::ToLower(base::NameOf(social));
  if (name.empty()) Logger::LogError("Unhandled social id for: {}", static_cast<int>(social));
  std::string id = Analytics::SocialIdOf(account, social).value_or("");
  // Without an id there is nothing to connect, and no request is sent.
  if (id.empty()) co_return;
  RequestResult<> result = co_await Backend().ConnectAccountAchievement(name, id, transaction);
  // A refusal is only logged, so it cannot turn a successful link into a failure.
  if (!result.success) Logger::LogWarning("{}", result.message);
}

}  // namespace Kalvon::SDK
