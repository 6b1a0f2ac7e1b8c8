#pragma once
// The one registry of badges. Providers fill it, the screens draw from it.
//
// A badge that is cleared leaves at once; then its provider is asked to retire it at its source. Until that has
// answered, its id cannot be registered again, so that a poll which still lists it does not bring it back.

#include <functional>
#include <map>
#include <set>
#include <vector>

#include "platform/base/event.h"
#include "platform/base/listed_values_dictionary.h"
#include "sdk/liveops/notifications/notification.h"

namespace Kalvon::SDK {

class AchievementNotificationProvider;
class AutoClaims;
class BackendNotificationProvider;
class Core;
class DailyChallengesNotificationsProvider;
class EventNotificationProvider;
class NewsNotificationProvider;
class ShopNotificationProvider;
class TimedLoginBonusNotificationsProvider;

class NotificationTracker : public base::Lifetime {
 public:
  using ClearHandler = std::function<base::Task<bool>(NotificationPtr)>;  // true: the source has retired it
  using Filter = std::function<bool(const Notification&)>;

  explicit NotificationTracker(Core& core);
  ~NotificationTracker();

  base::Task<> Initialize();           // the first refresh, then the local providers
  void CheckNotifications();           // every tick; refreshes every five seconds
  base::Task<> UpdateNotifications();  // refreshes the backend's badges now
  std::int64_t RoundtripTime() const;  // of the last refresh, milliseconds; -1 before the first and after a failure

  // The first registration of an id holds. No event is raised: the provider does that after its batch.
  void AddNotification(NotificationPtr notification, ClearHandler clearHandler);
  base::Task<> ClearNotification(NotificationPtr notification);

  // All of these keep the order of registration.
  const base::ListedValuesDictionary<std::string, NotificationPtr>& Notifications() const { return m_notifications; }
  NotificationPtr TryGetNotification(std::string_view id) const;  // null when there is none
  int CountNotifications(const Filter& countRule) const;
  std::vector<NotificationPtr> GetNotificationsFiltered(const Filter& filter) const;
  template <class T>
  std::vector<std::shared_ptr<T>> GetNotifications() const;  // those of one class

  base::Event<> NotificationsUpdatedEvent;
  void InvokeNotificationsUpdated();

  EventNotificationProvider& EventProvider() { return *m_eventProvider; }
  NewsNotificationProvider& NewsProvider() { return *m_newsProvider; }
  ShopNotificationProvider& ShopProvider() { return *m_shopProvider; }
  AchievementNotificationProvider& AchievementProvider() { return *m_achievementProvider; }
  DailyChallengesNotificationsProvider& DailyChallengesProvider() { return *m_dailyChallengesProvider; }
  TimedLoginBonusNotificationsProvider& TimedLoginBonusProvider() { return *m_timedLoginBonusProvider; }

  // For what the backend lists again and again but must happen once.
  SDK::AutoClaims& AutoClaims() { return *m_autoClaims; }
  bool IsFirstReport(const BackendNotification& notification);  // true once a run for each

 private:
  Core& m_core;
  base::ListedValuesDictionary<std::string, NotificationPtr> m_notifications;
  std::map<std::string, ClearHandler> m_handlers;  // by id
  std::set<std::string> m_notificationsBeingCleared;
  std::set<std::string> m_reported;
  std::int64_t m_nextNotificationsCheck = 0;

  std::unique_ptr<BackendNotificationProvider> m_backendProvider;
  std::unique_ptr<EventNotificationProvider> m_eventProvider;
  std::unique_ptr<NewsNotificationProvider> m_newsProvider;
  std::unique_ptr<ShopNotificationProvider> m_shopProvider;
  std::unique_ptr<AchievementNotificationProvider> m_achievementProvider;
  std::unique_ptr<DailyChallengesNotificationsProvider> m_dailyChallengesProvider;
  std::unique_ptr<TimedLoginBonusNotificationsProvider> m_timedLoginBonusProvider;
  std::unique_ptr<SDK::AutoClaims> m_autoClaims;
};

template <class T>
std::vector<std::shared_ptr<T>> NotificationTracker::GetNotifications() const {
  std::vector<std::shared_ptr<T>> found;
  for (const NotificationPtr& notification : m_notifications) {
    if (auto typed = std::dynamic_pointer_cast<T>(notification)) found.push_back(std::move(typed));
  }
  return found;
}

}  // namespace Kalvon::SDK
