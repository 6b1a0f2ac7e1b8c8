/*
 * Ties the application's handler to the arrival of user data, and turns the data of a notification
 * that has opened the app into a queued instruction.
 */
#include "sdk/liveops/device/notifications_handler.h"

#include "sdk/core/core.h"
#include "sdk/core/game_state_manager.h"
#include "sdk/core/instruction_text.h"
#include "sdk/gamedata/rows.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {

void PlatformNotificationsHandler::Initialize() {
  m_core.User()->UserDataReceivedEvent.Add(*this, [this] { OnUserDataReceived(); });
  OnInitialization();
  // Called directly as well, so the first call doesn't wait for the event.
  OnUserDataReceived();
}

void PlatformNotificationsHandler::AppOpenByNotification(const GameNotification& notification) {
  // Unreadable JSON becomes a null value, which is no map and is logged below unless the data was
  // empty.
  const Value data = base::ParseJson(notification.data, base::JsonRules::Lenient).value_or(Value());
  if (const Value* command = data.Find("command")) {
    const std::string instruction = base::TextOf(*command);
    Logger::Log("[Notifications] Execute command {}", MaskInstruction(instruction));
    m_core.GameStateManager()->EnqueueExternalInstruction(instruction, "notification");
  } else if (!data.IsMap() && !notification.data.empty()) {
    Logger::LogError("[Notifications] Error no JSON object while Deserialize notification data {}", notification.data);
  }
  // Runs with or without a command.
  OnAppOpenByNotification(notification);
}

}  // namespace Kalvon::SDK
