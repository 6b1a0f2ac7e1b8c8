#include "client/screens/account/account_access.h"

#include "client/app/core/app_core.h"
#include "client/ui/popups/please_wait_popup.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

SDK::User& SignedInUser() {
  SDK::User* user = SDK::User::GetInstance();
  if (!user) throw std::runtime_error("Nobody is signed in");
  return *user;
}

Task<> ReturnToDeviceAccount() {
  PleaseWaitPopup::Scope waiting;
  AccountError error;
  try {
    error = ErrorOf(co_await SignedInUser().LoginWithDeviceID(false));
  } catch (const std::exception& failure) {
    error = services::MakeError(services::ErrorCode::InternalError, failure.what());
  }
  if (error) {
    Logger::LogError("Error: {}", error->message);
    co_await UnityCore::ResetGame();
  } else {
    co_await SignedInUser().RequestPlayerProfile(true);  // a poll may have loaded the other's meanwhile
  }
}

Task<AccountError> LogOutAndRestart() {
  PleaseWaitPopup::Scope waiting;
  const AccountError error = ErrorOf(co_await SignedInUser().UnlinkCurrentDevice());
  if (error) {
    Logger::LogError("Error: {}", error->message);
  } else {
    co_await UnityCore::ResetGame();
  }
  co_return error;
}

}  // namespace Kalvon::ZarnVorda
