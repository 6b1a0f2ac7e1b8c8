#pragma once
// A way of signing in leads to another account than this device's, and the player chooses. Reading that account's
// profile signs in to it, so every road from here ends in a restart or back in the device's account.

#include "client/screens/account/account_access.h"
#include "client/screens/account/account_panel.h"
#include "sdk/user/user_profile_data.h"

namespace Kalvon::ZarnVorda {

// Shows the conflict screen when the profile has come and its asker is still there.
// False: back in the device's account.
Task<bool> OpenConflict(Task<std::optional<SDK::UserProfileData>> reading, ConflictChoices choices,
                        std::function<bool()> isStillWanted = {});

// Restarts the game when the step has succeeded; otherwise the screen stays, and he can choose again.
Task<AccountError> SettleConflict(Task<AccountError> step);
Task<AccountError> MoveDeviceToOtherAccount();  // the step of "yes"

Task<> CancelConflict();

}  // namespace Kalvon::ZarnVorda
