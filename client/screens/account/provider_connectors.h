#pragma once
// Each connector signs the player in with one identity provider, and ties that identity to his account. They keep
// nothing: the provider's session is the sign-in service's, the account the SDK's.

#include "client/screens/account/account_access.h"
#include "platform/services/device.h"
#include "sdk/user/user_profile_data.h"

namespace Kalvon::ZarnVorda {

enum class ResultCode { None, Linked, Unlinked, Failed };

struct AutheticationResult {
  ResultCode resultCode = ResultCode::None;
  std::int32_t playFabErrorCode = 0;  // of a refusal
  bool cancelled = false;

  std::string ErrorName() const;
};

// What the three have in common:
//
//   ToggleAuthentication      links the identity, or unlinks it when the account has one
//   LinkAccountToPlayFab      signs in with the provider, and links
//   GetUserProfileData        signs in to the account that owns the identity, and stays there
//   UnlinkFromPlayFabAccount  takes the identity from that account, returns to the device's, and links it there
struct FacebookConnect {
  static base::Task<AutheticationResult> ToggleAuthentication();
  static base::Task<AccountError> LinkAccountToPlayFab();
  static base::Task<std::optional<SDK::UserProfileData>> GetUserProfileData();
  static base::Task<AccountError> UnlinkFromPlayFabAccount();

  static base::Task<bool> InitAsync();
  static base::Task<services::SocialLogin> LogInWithReadPermissions(std::vector<std::string> permissions = {});
};

struct GooglePlayConnect {
  static base::Task<AutheticationResult> ToggleAuthentication();
  static base::Task<AccountError> LinkAccountToPlayFab();
  static base::Task<std::optional<SDK::UserProfileData>> GetUserProfileData();
  static base::Task<AccountError> UnlinkFromPlayFabAccount();

  static base::Task<> InitializeGooglePlayGames();  // does not wait for the sign-in of a linked account
  static void SetupGooglePlayGames();
  static base::Task<bool> LogInToGolglePlayGames();
  static base::Task<std::string> GetAnotherServerAuthCodeAsync();  // a code serves one exchange
};

// No screen of this platform offers it.
struct AppleConnect {
  static base::Task<AutheticationResult> ToggleAuthentication();
  static base::Task<AccountError> LinkAccountToPlayFab();
  static base::Task<std::optional<SDK::UserProfileData>> GetUserProfileData();
  static base::Task<AccountError> UnlinkFromPlayFabAccount();

  static base::Task<services::PlatformLogin> AppleSignIn();
};

}  // namespace Kalvon::ZarnVorda
