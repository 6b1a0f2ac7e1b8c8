/*
 * Registers the device for push messages, logs those that arrive, and gives the SDK's local
 * notifications their settings. PushNotifications subscribes in its constructor, and each token it
 * receives starts a detached registration that repeats until the backend accepts it or a newer
 * token arrives. MobileNotificationsConfig is separate from that: it builds the Android parts and
 * reads its options from UnityCore.
 */
#include "client/app/services/push_notifications.h"

#include "client/app/core/app_core.h"
#include "platform/base/json_tools.h"
#include "platform/base/main_queue.h"
#include "platform/engine/services/device.h"
#include "platform/engine/services/localization.h"
#include "platform/services/backend.h"
#include "platform/services/device.h"
#include "platform/services/services.h"
#include "sdk/backend/service_errors.h"
#include "sdk/liveops/device/android_notifications_platform.h"
#include "sdk/liveops/device/default_serializer.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr std::int64_t kPushRegistrationPauseMs = 5000;

void LogPushMessage(const services::PushMessage& message) {
  Logger::Log("[PushNotifications] Received a message from {}", message.sender);
  if (!message.data.Entries().empty()) Logger::Log("[PushNotifications] Data:");
  for (const auto& [key, value] : message.data.Entries()) {
    Logger::Log("[PushNotifications] {},{}", key, base::TextOf(value));
  }
  // A message that carries only data ends here, without empty title and body lines.
  if (message.title.empty() && message.body.empty()) return;
  Logger::Log("[PushNotifications] Title: {}", message.title);
  Logger::Log("[PushNotifications] Body: {}", message.body);
}

}  // namespace

PushNotifications::PushNotifications(services::Services& services) : m_services(services) {
  Logger::Log("[PushNotifications] Requesting token...");
  services.PushMessages().messageReceived.Add(*this, LogPushMessage);
  services.PushMessages().tokenReceived.Add(*this, [this](const std::string& token) {
    Logger::Log("[PushNotifications] Received a registration token");  // whoever reads it could address the device
    base::Detach(RegisterNotificationAndroid(token));
  });
}

Task<> PushNotifications::RegisterNotificationAndroid(std::string pushToken) {
  // Each token takes the next number. When a second one comes, m_tokens becomes 2 and the loop
  // holding 1 stops after its pause, so an outdated token isn't sent again.
  const int mine = ++m_tokens;
  const std::string confirmation = "Push notifications registered successfully";
  for (bool refused = true; refused;) {
    // The pause comes before the first attempt as well, so a token is sent five seconds after its
    // arrival at the earliest.
    co_await base::MainQueue::Delay(kPushRegistrationPauseMs);
    if (mine != m_tokens) co_return;
    const auto result = co_await m_services.Players().RegisterPushDevice(pushToken, true, confirmation);
    // True means that the backend reported an error. There is no limit to the attempts, only the
    // pause between them.
    refused =
        SDK::PlayFabErrorHandler::CheckPlayFabErrorAndLogDescription(result, "Error RegisterNotificationAndroid:");
  }
  Logger::Log("[PushNotifications] Registration succeeded!");
}

std::unique_ptr<SDK::IGameNotificationsPlatform> MobileNotificationsConfig::Platform(
    SDK::PlatformNotificationsHandler& handler) {
  return std::make_unique<SDK::AndroidNotificationsPlatform>(UnityCore::Services().DeviceNotifications(),
                                                             handler.GetNotificationChannels());
}

std::unique_ptr<SDK::IPendingNotificationsSerializer> MobileNotificationsConfig::Serializer() {
  // Kept in the persistent folder, so that the pending notifications can be read back after a
  // restart.
  return std::make_unique<SDK::DefaultSerializer>(engine::Device::PersistentFolder() / DefaultFilename);
}

SDK::OperatingMode MobileNotificationsConfig::OperatingMode() const {
  // A plain cast without a check: the numbers of the setting and of SDK::OperatingMode have to
  // stay the same.
  return static_cast<SDK::OperatingMode>(UnityCore::Instance()->NotificationsOperatingMode());
}

bool MobileNotificationsConfig::AutoBadging() const { return UnityCore::Instance()->NotificationsAutoBadging(); }

std::string MobileNotificationsConfig::GetTranslationOrDefault(const std::string& textId,
                                                               const Parameters& parameters) const {
  // The text is translated first and filled in afterwards, so the placeholders must survive in
  // each translation.
  return engine::Localization::Fill(UnityCore::GetTranslationOrDefault(textId), parameters);
}

}  // namespace Kalvon::ZarnVorda
