#pragma once
// Decides, once for each visit to the menu, what the player is told of his season: first that a new one has begun, then
// how the last one ended.

#include "client/screens/common/badges.h"
#include "client/screens/progress/division_popups.h"

namespace Kalvon::ZarnVorda {

class ZarnDivisionNotificationsManager : public ZarnBadgeUpdaterBase {
  DECLARE_FIELDS();

 public:
  enum class UserDivisionSeasonState { FirstSeason, NewSeason, SameSeason };
  static constexpr char kLastDivisionGroupKey[] = "lastDivisionGroup";

  static UserDivisionSeasonState GetUserDivisionState();
  static bool CanShowDivisionStartedPopup();
  bool CanShowPopupDivision() const;

 private:
  void OnStart() override;
  void OnNotifictaionsUpdated(SDK::NotificationTracker& tracker, ZarnBadge*) override;
  Task<> CheckAnyDivisionSeasonIsStarted();
  void ShowDivisionsPopup();
  Task<> UpdatePendingNotification();
  void CheckPendingNotification();

  Ref<ZarnDivisionUpdateNotificationWindow> m_divisionUpdate;
  Ref<BaseDivisionsPopup> m_divisionStartedPopupPrefab, m_divisionIntroductionPopupPrefab;

  std::optional<Task<>> m_checkIfAnyDivisionSeasonIsStarted;
  Ref<BaseDivisionsPopup> m_baseDivisionsPopup;
  int m_level = -1;
  bool m_checkedNotifications = false;
};

}  // namespace Kalvon::ZarnVorda
