/*
 * Shared endings for a chest request: tells the player that it failed, logs the chest's id with
 * the result code, and starts a refresh of the notifications without waiting for it.
 */
#include "client/screens/chests/chest_answers.h"

#include "client/ui/popups/response_popup.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/core/core.h"
#include "sdk/liveops/notifications/notification_tracker.h"

namespace Kalvon::ZarnVorda {

void TellChestNotOpened() { TellPlayer(ZarnLoc::GetError("openChest_msg")); }

void ReportChestError(std::string_view instanceId, const ChestAnswer& answer) {
  // A result code of 0 in the log can also mean that no answer came at all.
  Logger::LogError("Error while trying to open chest - ID and result code: {};{}", instanceId,
                   answer ? answer->resultCode : 0);
  TellChestNotOpened();
}

void UpdateBadgesAfterOpening() { base::Detach(SDK::Core::Instance()->NotificationTracker()->UpdateNotifications()); }

}  // namespace Kalvon::ZarnVorda
