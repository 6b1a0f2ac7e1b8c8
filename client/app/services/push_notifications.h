#pragma once
// The device's notifications: those that the backend pushes, and the settings of those that the game schedules itself.

#include "client/engine.h"
#include "sdk/liveops/device/notifications_handler.h"

namespace services {
class Services;
}

namespace Kalvon::ZarnVorda {

// Hands each token of the push service to the backend, until that has taken it or a newer one comes.
class PushNotifications : public base::Lifetime {
 public:
  explicit PushNotifications(services::Services& services);
  ~PushNotifications() { EndLifetime(); }

 private:
  Task<> RegisterNotificationAndroid(std::string pushToken);

  services::Services& m_services;
  int m_tokens = 0;
};

class MobileNotificationsConfig : public SDK::PlatformNotificationsConfig {
 public:
  static constexpr char DefaultFilename[] = "notifications.bin";

  std::unique_ptr<SDK::IGameNotificationsPlatform> Platform(SDK::PlatformNotificationsHandler& handler) override;
  std::unique_ptr<SDK::IPendingNotificationsSerializer> Serializer() override;
  SDK::OperatingMode OperatingMode() const override;
  bool AutoBadging() const override;
  bool CanScheduleNotifications() const override { return true; }
  std::string GetTranslationOrDefault(const std::string& textId, const Parameters& parameters) const override;
};

}  // namespace Kalvon::ZarnVorda
