/*
 * Keeps badges for rewards that wait to be claimed, each filed both in its provider's own map and
 * in the tracker. An update pass walks the progress and calls Show for what is ready; a claim
 * event that carries items calls Remove. A clear that starts in the tracker comes back through
 * DeleteNotification, which drops the entry from the map. Initialize runs one pass at once for
 * what is already loaded; later changes arrive through the events.
 */
#include "sdk/liveops/notifications/reward_badges.h"

#include "sdk/core/core.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/liveops/progression/achievements.h"
#include "sdk/liveops/progression/daily_challenges.h"
#include "sdk/liveops/progression/timed_login_bonus.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {

void RewardBadgeProvider::Show(const std::string& id, const char* type) {
  if (m_notifications.contains(id)) return;
  m_notifications[id] = std::make_shared<Notification>(id, type);
  m_core.NotificationTracker()->AddNotification(m_notifications[id],
                                                std::bind_front(&RewardBadgeProvider::DeleteNotification, this));
}

bool RewardBadgeProvider::Remove(const std::string& id) {
  // Extracting takes the entry out of the map but keeps the badge alive for ClearAsync. Should
  // DeleteNotification then run for the same id, its erase finds nothing.
  const auto badge = m_notifications.extract(id);
  if (!badge) return false;
  base::Detach(badge.mapped()->ClearAsync());
  m_core.NotificationTracker()->InvokeNotificationsUpdated();
  return true;
}

bool RewardBadgeProvider::Shows(std::string_view type) const {
  return std::ranges::any_of(m_notifications, [&](const auto& badge) { return badge.second->Type() == type; });
}

// The clear handler given to the tracker. These badges need no request to the backend, so there is
// nothing to wait for and the answer is true.
base::Task<bool> RewardBadgeProvider::DeleteNotification(NotificationPtr notification) {
  m_notifications.erase(notification->ID());
  co_return true;
}

void AchievementNotificationProvider::Initialize() {
  UpdateNotifications();
  // A failed claim raises the event too, but without items, and its badge stays. An empty
  // collection still counts as items.
  m_core.Achievements()->AchievementClaimedEvent.Add(*this, [this](const auto& progress, const auto& items) {
    if (items) Remove(progress.ID());
  });
  m_core.User()->UserDataReceivedEvent.Add(*this, [this] { UpdateNotifications(); });
}

void AchievementNotificationProvider::UpdateNotifications() {
  for (const AchievementProgress& progress : m_core.Achievements()->GetAchievementsProgress()) {
    if (progress.IsReadyToBeClaimed()) Show(progress.ID(), NotificationType);
    if (progress.IsClaimed()) Remove(progress.ID());  // by another program, or by a request that was given up
  }
}

void DailyChallengesNotificationsProvider::Initialize() {
  UpdateNotifications();
  m_core.DailyChallenges()->DailyChallengesClaimedEvent.Add(*this, [this](const auto& progress, const auto& items) {
    if (items) Remove(progress.ID());
  });
  m_core.User()->UserDataReceivedEvent.Add(*this, [this] { UpdateNotifications(); });
}

void DailyChallengesNotificationsProvider::UpdateNotifications() {
  const DailyChallenges& challenges = *m_core.DailyChallenges();
  std::vector<DailyChallengesProgress> today = challenges.GetProgress();
  std::ranges::copy(challenges.GetExtraProgress(), std::back_inserter(today));
  std::set<std::string> ready;
  for (const DailyChallengesProgress& progress : today) {
    if (!progress.IsReadyToBeClaimed()) continue;
    ready.insert(progress.ID());
    Show(progress.ID(), NotificationType);
  }
  // A reward that was not claimed lapses with its day.
  const auto hasLapsed = [&](const Notification& badge) {
    return badge.Type() == NotificationType && !ready.contains(badge.ID());
  };
  // The tracker hands out a vector of its own, so Remove may change the registry during the loop.
  // If a and b had badges and b alone is ready now, a goes.
  for (const NotificationPtr& badge : m_core.NotificationTracker()->GetNotificationsFiltered(hasLapsed)) {
    Remove(badge->ID());
  }
  if (!IsNewNotificationRequired()) return;
  Logger::Log("You have new challenges for today!");
  Show(std::to_string(challenges.LastNotificationNewDailyChallenges()), NotificationTypeNewChallenges);
}

bool DailyChallengesNotificationsProvider::IsNewNotificationRequired() {
  // Asks by type, since the id changes with the day: while an older notice still shows, no second
  // one is added.
  return !Shows(NotificationTypeNewChallenges) && m_core.DailyChallenges()->HasNewDailyChallenges();
}

std::string TimedLoginBonusNotificationsProvider::GetTimedLoginNotificationId(const TimedLoginCycleStep& step) {
  return step.CycleData().id + std::to_string(step.Index());
}

void TimedLoginBonusNotificationsProvider::Initialize() {
  m_core.User()->TimedLoginBonus().OnTimedLoginBonusClaimedEvent.Add(
      *this, [this](const TimedLoginCycle&, const auto& step) { Remove(GetTimedLoginNotificationId(step)); });
  m_core.OnNewDay.Add(*this, [this] { UpdateNotifications(); });
  UpdateNotifications();
}

void TimedLoginBonusNotificationsProvider::UpdateNotifications() {
  const TimedLoginBonus& bonus = m_core.User()->TimedLoginBonus();
  // Allows one login badge at a time. Readiness also has to be tested before GetActiveStep is
  // dereferenced below.
  if (HasNotifications() || !bonus.IsReadyToClaim()) return;
  Show(GetTimedLoginNotificationId(*bonus.GetActiveStep()), NotificationType);
}

}  // namespace Kalvon::SDK
