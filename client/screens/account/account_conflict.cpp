/*
 * Leads the player through a conflict between two accounts. OpenConflict reads the other profile
 * and shows the choice, SettleConflict carries out the chosen step, and CancelConflict goes back.
 * Where the choice cannot be shown, the device's account is restored at once.
 */
#include "client/screens/account/account_conflict.h"

#include "client/app/core/app_core.h"
#include "client/ui/popups/please_wait_popup.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

Task<bool> OpenConflict(Task<std::optional<SDK::UserProfileData>> reading, ConflictChoices choices,
                        std::function<bool()> isStillWanted) {
  std::optional<SDK::UserProfileData> profile;
  try {
    profile = co_await reading;
  } catch (const std::exception&) {
    // The profile stays empty, which leads to the return below.
    Logger::LogException(std::current_exception(), "The other account could not be read");
  }
  LoginSetting* panel = LoginSetting::Instance();
  // Asked after the wait, during which the asker may have gone; without a function he counts as
  // present.
  if (profile && panel && (!isStillWanted || isStillWanted())) {
    panel->ShowConflictPopup(&*profile, choices);
    co_return true;
  }
  co_await ReturnToDeviceAccount();
  co_return false;
}

Task<AccountError> SettleConflict(Task<AccountError> step) {
  PleaseWaitPopup::Scope waiting;
  const AccountError error = co_await step;
  if (!error) co_await UnityCore::ResetGame();
  co_return error;
}

Task<AccountError> MoveDeviceToOtherAccount() {
  co_return ErrorOf(co_await SDK::SignedInUser().LinkDeviceToAccountAsync(true));
}

Task<> CancelConflict() {
  // Not a coroutine, so the popup is hidden at the call, before the task is awaited.
  if (LoginSetting* panel = LoginSetting::Instance()) panel->HideConflictPopup();
  return ReturnToDeviceAccount();
}

}  // namespace Kalvon::ZarnVorda
