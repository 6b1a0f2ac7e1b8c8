#pragma once
// What the device reminds the player of while the game is closed: login bonus, chests, events that end, and to come
// back. It keeps nothing: the manager's pending list, which outlives the app, knows each notice by a number.

#include "client/engine.h"
#include "sdk/liveops/device/notifications_handler.h"

namespace Kalvon::SDK {
class BaseUnLockProcess;
class Chest;
struct TimedLoginCycle;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

class ChestUI;
class FreeChestUI;

class ZarnNotificationsHandler : public SDK::PlatformNotificationsHandler {
 public:
  using PlatformNotificationsHandler::PlatformNotificationsHandler;

  void OnInitialization() override;
  void OnUserDataReceived() override;
  void OnApplicationFocus(bool hasFocus) override;
  SDK::NotificationChannels GetNotificationChannels() const override;

  // A developer's delay, in milliseconds, stands for the real time unless it is 0.
  static void SetTimedLoginNotifications(std::int64_t debugMilliseconds = 0);
  static void SetAboutToEndEventNotifications(std::int64_t debugMilliseconds = 0);
  static void NotificationTest(int type, std::int64_t debugMilliseconds);  // 0: the first of these, 1: the second

  static void SetUnlockTimeChestNotification(const SDK::BaseUnLockProcess& unlockable, const std::string& kind,
                                             std::string_view overrideId = {});
  static void SetForgotToUnlockChestNotification(SDK::Chest* chest);  // one that is newer than the profile, or null
  static void RemoveChestNotification(const SDK::BaseUnLockProcess& unlockable, std::string_view overrideId = {});
  static std::int32_t GetIdFromUnlockableData(const SDK::BaseUnLockProcess& unlockable,
                                              std::string_view overrideId = {});

  static bool IsWaitingTimedLoginBonus();
  static bool IsTimedLoginBonusCycleActive(const SDK::TimedLoginCycle& cycle);

  // Colour and auto-cancel: those of the kind `idText`, or the game's defaults.
  static void SetupAndroidNotificationCustomData(std::string_view idText, SDK::GameNotification& notification,
                                                 bool searchInData);
  static std::optional<std::uint32_t> NoticeColourOf(std::string_view text);  // red, green, blue and alpha

 private:
  void Watch(ChestUI& slots);
  void Watch(FreeChestUI& freeChest);
};

// When the game may ask for the permission to notify.
namespace ZarnNotificationUtils {

using Settings = std::map<std::string, bool>;

bool AllReadyToTryGameData();
bool TryGetPushNotificationsSettings(Settings& settings);  // false when there is none
bool ShouldRequestAtAppStarts();
bool ShouldRequestAfterSecondChestStartsTimer();

}  // namespace ZarnNotificationUtils
}  // namespace Kalvon::ZarnVorda
