#pragma once
// One badge for each achievement, daily challenge and login bonus that can be claimed. It goes with the claim.

#include <map>

#include "sdk/liveops/notifications/notification.h"

namespace Kalvon::SDK {

class Core;
class TimedLoginCycleStep;

class RewardBadgeProvider : public base::Lifetime {
 public:
  bool HasNotifications() const { return !m_notifications.empty(); }

 protected:
  explicit RewardBadgeProvider(Core& core) : m_core(core) {}

  void Show(const std::string& id, const char* type);  // unless it shows already
  bool Remove(const std::string& id);                  // false: there was none
  bool Shows(std::string_view type) const;

  Core& m_core;

 private:
  base::Task<bool> DeleteNotification(NotificationPtr notification);

  std::map<std::string, NotificationPtr> m_notifications;
};

// The badge has the achievement's id.
class AchievementNotificationProvider : public RewardBadgeProvider {
 public:
  static constexpr const char* NotificationType = "Achievement";

  explicit AchievementNotificationProvider(Core& core) : RewardBadgeProvider(core) {}
  void Initialize();
  void UpdateNotifications();
};

// The badge has the challenge's id. Once a day there is also a notice of new challenges, with the day's stamp as id.
class DailyChallengesNotificationsProvider : public RewardBadgeProvider {
 public:
  static constexpr const char* NotificationType = "DailyChallenges";
  static constexpr const char* NotificationTypeNewChallenges = "NEW_DAILY_CHALLENGES";

  explicit DailyChallengesNotificationsProvider(Core& core) : RewardBadgeProvider(core) {}
  void Initialize();
  void UpdateNotifications();
  bool IsNewNotificationRequired();
};

// Shows what was ready when the app started or the day began.
class TimedLoginBonusNotificationsProvider : public RewardBadgeProvider {
 public:
  static constexpr const char* NotificationType = "DAILY_LOGIN_READY_TO_CLAIM";
  static std::string GetTimedLoginNotificationId(const TimedLoginCycleStep& step);  // "weekly2"

  explicit TimedLoginBonusNotificationsProvider(Core& core) : RewardBadgeProvider(core) {}
  void Initialize();
  void UpdateNotifications();
};

}  // namespace Kalvon::SDK
