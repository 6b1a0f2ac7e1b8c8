/*
 * Ties an e-mail address to the signed-in account, or signs in to the account that has it, with a
 * password computed from the address and a secret. VerifyValidationCode keeps the secret in
 * m_secret, and RegisterAccount and GetUserProfileData give up before any request while that is
 * empty. Both go through GetPassword, so the same secret and address lead to the same password.
 */
#include "client/app/services/email_account.h"

#include <sodium.h>

#include "platform/base/encoding.h"
#include "platform/base/text.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

// Drops the response and payload, so the secret in a verification's answer doesn't travel on to
// the caller.
SDK::CloudScriptResult CodeAndMessage(const SDK::CloudScriptResult& result) { return {result.code, result.message}; }

}  // namespace

base::Task<SDK::CloudScriptResult> KalvonIDConnect::SendRegisterValidationCode(std::string email) {
  co_return CodeAndMessage(co_await SDK::SignedInUser().SendRegisterValidationCode(email));
}

base::Task<SDK::CloudScriptResult> KalvonIDConnect::SendRecoverValidationCode(std::string email) {
  co_return CodeAndMessage(co_await SDK::SignedInUser().SendRecoverValidationCode(email));
}

base::Task<SDK::CloudScriptResult> KalvonIDConnect::VerifyValidationCode(std::int32_t code) {
  const SDK::CloudScriptResult result = co_await SDK::SignedInUser().VerifyValidationCode(code);
  // An answer without a secret stores an empty one, which also discards the secret of an earlier
  // code.
  m_secret = result.response["payload"]["secret"].As<std::string>().value_or("");
  co_return CodeAndMessage(result);
}

base::Task<std::optional<services::ServiceError>> KalvonIDConnect::RegisterAccount(std::string username,
                                                                                   std::string email) {
  services::ServiceError refusal;
  refusal.message = "The address has not been verified";
  if (m_secret.empty()) co_return refusal;
  const auto result = co_await SDK::SignedInUser().AddUserPassword(username, email, GetPassword(email));
  if (SDK::Succeeded(result)) co_return std::nullopt;
  co_return result ? result->Error() : refusal;
}

base::Task<std::optional<SDK::UserProfileData>> KalvonIDConnect::GetUserProfileData(std::string email) {
  if (m_secret.empty()) co_return std::nullopt;
  const SDK::LoginResult login = co_await SDK::SignedInUser().LoginWithEmailAsync(email, GetPassword(email));
  if (!SDK::Succeeded(login)) co_return std::nullopt;
  // The login itself brings no profile. It comes with the player's start, which therefore has to
  // follow the login.
  const SDK::CloudScriptResult player = co_await SDK::SignedInUser().InitPlayer();
  const base::Value* profile = player.payload.Find("profile");
  // A missing entry breaks the contract and throws, while an entry that is present but none means
  // an account without a profile.
  if (!profile) throw std::runtime_error("The player's start has brought no profile");
  if (profile->IsNone()) co_return std::nullopt;
  co_return SDK::UserProfileData::LoadUserProfiledata(*profile);
}

// Over the address as the backend reads it, so that it may be typed in another case the next time.
std::string KalvonIDConnect::GetPassword(std::string_view email) const {
  auto bytes = [](const std::string& text) { return reinterpret_cast<const unsigned char*>(text.data()); };
  // Registration and recovery must arrive at the same bytes. A change to this clean-up, to the
  // hash or to the encoding would give existing accounts another password and shut their players
  // out.
  const std::string address = base::ToLower(base::Trim(email));
  std::string hash(crypto_auth_hmacsha256_BYTES, '\0');
  crypto_auth_hmacsha256_state state;
  // The init, update and final calls take a key of any length, whereas the one-shot function
  // expects exactly 32 bytes. The result is 32 raw bytes, or 44 characters in padded Base64.
  crypto_auth_hmacsha256_init(&state, bytes(m_secret), m_secret.size());
  crypto_auth_hmacsha256_update(&state, bytes(address), address.size());
  crypto_auth_hmacsha256_final(&state, reinterpret_cast<unsigned char*>(hash.data()));
  return base::ToBase64(hash);
}

}  // namespace Kalvon::ZarnVorda
