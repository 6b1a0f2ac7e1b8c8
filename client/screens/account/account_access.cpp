/*
 * Signs the device back in to its own account behind a waiting popup, then fetches the profile
 * anew or, on failure, resets the game.
 */
#include "client/screens/account/account_access.h"

#include "client/app/core/app_core.h"
#include "client/ui/popups/please_wait_popup.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

Task<> ReturnToDeviceAccount() {
  PleaseWaitPopup::Scope waiting;
  AccountError error;
  try {
    error = ErrorOf(co_await SDK::SignedInUser().LoginWithDeviceID(false));
  } catch (const std::exception& failure) {
    // An exception becomes an ordinary error, so that it ends in the same reset as a refused
    // login.
    error = services::MakeError(services::ErrorCode::InternalError, failure.what());
  }
  if (error) {
    Logger::LogError("Error: {}", error->message);
    co_await UnityCore::ResetGame();
  } else {
    co_await SDK::SignedInUser().RequestPlayerProfile(true);  // what he chose without a link may not have arrived
  }
}

}  // namespace Kalvon::ZarnVorda
