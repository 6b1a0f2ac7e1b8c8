/*
 * Keeps the notifications that are shown to the player and tells listeners when they change.
 * Providers add entries with a clear handler; ClearNotification takes an entry out at once and
 * then lets its handler retire it at the source. Ids in the middle of that are held in a separate
 * set, which AddNotification checks so that a poll cannot bring them back. CheckNotifications
 * limits how often the backend is polled.
 */
#include "sdk/liveops/notifications/notification_tracker.h"

#include "platform/base/logger.h"
#include "platform/base/profiler.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/liveops/inbox/auto_claims.h"
#include "sdk/liveops/notifications/backend_notification_provider.h"
#include "sdk/liveops/notifications/reward_badges.h"
#include "sdk/liveops/notifications/unseen_badges.h"

namespace Kalvon::SDK {
namespace {

constexpr std::int64_t NotificationsCheckIntervalMs = 5000;

// One that fails does not keep the others from starting.
template <class Provider>
void StartProvider(Provider& provider) {
  try {
    provider.Initialize();
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Failed to initialize {}", base::TypeName<Provider>());
  }
}

}  // namespace

NotificationTracker::NotificationTracker(Core& core)
    : m_core(core),
      m_backendProvider(std::make_unique<BackendNotificationProvider>(core)),
      m_eventProvider(std::make_unique<EventNotificationProvider>(core)),
      m_newsProvider(std::make_unique<NewsNotificationProvider>(core)),
      m_shopProvider(std::make_unique<ShopNotificationProvider>(core)),
      m_achievementProvider(std::make_unique<AchievementNotificationProvider>(core)),
      m_dailyChallengesProvider(std::make_unique<DailyChallengesNotificationsProvider>(core)),
      m_timedLoginBonusProvider(std::make_unique<TimedLoginBonusNotificationsProvider>(core)),
      m_autoClaims(std::make_unique<SDK::AutoClaims>(core)) {}

NotificationTracker::~NotificationTracker() { EndLifetime(); }

base::Task<> NotificationTracker::Initialize() {
  // The backend's badges come first. A failed poll yields false, which is dropped, so the other
  // providers start anyway.
  co_await UpdateNotifications();
  StartProvider(*m_eventProvider);
  StartProvider(*m_newsProvider);
  StartProvider(*m_shopProvider);
  StartProvider(*m_achievementProvider);
  StartProvider(*m_dailyChallengesProvider);
  StartProvider(*m_timedLoginBonusProvider);
}

void NotificationTracker::CheckNotifications() {
  const std::int64_t now = base::Profiler::TimeMs();
  if (m_core.Config().offlineMode || now < m_nextNotificationsCheck) return;
  // Set before the poll starts, so the interval counts from its start: a check at 12000 allows the
  // next one at 17000, however long the answer takes.
  m_nextNotificationsCheck = now + NotificationsCheckIntervalMs;
  base::Detach(UpdateNotifications());
}

base::Task<> NotificationTracker::UpdateNotifications() { co_await m_backendProvider->UpdateBackendNotifications(); }

std::int64_t NotificationTracker::RoundtripTime() const { return m_backendProvider->RoundtripTime(); }

// The first object under an id stays: a later one with the same id is dropped without a log,
// together with its handler. That is the usual case, since each poll builds fresh objects for
// known badges.
void NotificationTracker::AddNotification(NotificationPtr notification, ClearHandler clearHandler) {
  const std::string id = notification->ID();
  if (id.empty()) {
    Logger::LogError("Trying to add a notification with no ID");
  } else if (m_notificationsBeingCleared.contains(id)) {
    Logger::LogWarning("Trying to add already cleared notification");
  } else if (!m_notifications.ContainsKey(id)) {
    m_notifications.Add(id, std::move(notification));
    m_handlers[id] = std::move(clearHandler);
  }
}

base::Task<> NotificationTracker::ClearNotification(NotificationPtr notification) {
  const std::string id = notification->ID();
  if (!m_notifications.ContainsKey(id)) {
    Logger::LogWarning("Can't remove notification, not registered, ID: {}", id);
    co_return;
  }
  // AddNotification fills both maps together, so a registered id has a handler entry to extract,
  // even if the handler in it is empty.
  const ClearHandler handler = std::move(m_handlers.extract(id).mapped());
  m_notifications.Remove(id);
  // Removal and mark both happen before the first wait. A second clear of the same id therefore
  // stops at the check above, and a poll cannot add it again meanwhile.
  m_notificationsBeingCleared.insert(id);
  // Lifts the mark on every way out, also on the early return and after an exception.
  base::OnExit cleared([&] { m_notificationsBeingCleared.erase(id); });
  // Listeners see the badge gone before the handler has answered.
  InvokeNotificationsUpdated();

  if (!handler) {
    Logger::LogError("No handler registered for notification: {}", id);
    co_return;
  }
  try {
    const bool isRetired = co_await handler(notification);
    // A failed clear does not put the badge back. If the backend still lists it, a later poll adds
    // it again.
    if (!isRetired) Logger::Log("Failed to clear notification, handler failed: {}", id);
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Failed to clear notification, handler failed: {}", id);
  }
}

NotificationPtr NotificationTracker::TryGetNotification(std::string_view id) const {
  const NotificationPtr* found = m_notifications.Find(id);
  return found ? *found : nullptr;
}

int NotificationTracker::CountNotifications(const Filter& countRule) const {
  return static_cast<int>(GetNotificationsFiltered(countRule).size());
}

// The result shares ownership, so its notifications stay valid even if they are cleared
// afterwards.
std::vector<NotificationPtr> NotificationTracker::GetNotificationsFiltered(const Filter& filter) const {
  std::vector<NotificationPtr> found;
  for (const NotificationPtr& notification : m_notifications) {
    if (filter(*notification)) found.push_back(notification);
  }
  return found;
}

void NotificationTracker::InvokeNotificationsUpdated() { NotificationsUpdatedEvent.Raise(); }

bool NotificationTracker::IsFirstReport(const BackendNotification& notification) {
  // insert reports true only for an id not yet in the set. AfterCreated runs on a new object at
  // every poll, so the object itself cannot remember that it was reported.
  return m_reported.insert(notification.BackendUID()).second;
}

}  // namespace Kalvon::SDK
