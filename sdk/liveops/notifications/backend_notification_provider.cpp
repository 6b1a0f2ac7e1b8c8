/*
 * Polls the backend for the player's badges, builds a typed notification from each entry and hands
 * it to the tracker. The constructor fills a table of builders by type name, and BuildNotification
 * picks from it. Each badge is registered together with DeleteBackendNotification as its clear
 * handler, so the tracker calls back into this class when a badge is cleared. The stored refresh
 * task links both directions: callers share it while it runs, and a deletion waits for it.
 */
#include "sdk/liveops/notifications/backend_notification_provider.h"

#include "platform/base/profiler.h"
#include "sdk/analytics/analytics.h"
#include "sdk/backend/backend_client.h"
#include "sdk/core/core.h"
#include "sdk/liveops/inbox/auto_claims.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/liveops/notifications/typed_notifications.h"
#include "sdk/social/social_notifications.h"
#include "sdk/user/deprecated_cards.h"

namespace Kalvon::SDK {

template <class... T>
void BackendNotificationProvider::RegisterClasses() {
  (RegisterBuilder(std::string(T::TypeName), [](const Value& entry) { return std::make_shared<T>(entry); }), ...);
}

BackendNotificationProvider::BackendNotificationProvider(Core& core) : m_core(core) {
  RegisterClasses<EventCompletedNotification, NewCardNotification, DivisionRewardsNotification,
                  DivisionUpdateNotification, FacebookRewardNotification, HomeBannerNotification, NewFriendNotification,
                  PlayerInstallNotification, PlayerLevelUpNotification, PlayerRankUpNotification,
                  StadiumUnlockNotification, DeprecatedCardNotification, NewInboxNotification, AutoClaimReward>();

  using Kind = ClanNotification::TypeNotification;
  // Walks the enum from 0 until a value has no name, so the kinds must be numbered without gaps:
  // one would end the loop early. The lambda copies kind because the loop goes on changing it.
  for (Kind kind{}; !base::NameOf(kind).empty(); kind = static_cast<Kind>(static_cast<int>(kind) + 1)) {
    RegisterBuilder(std::string(base::NameOf(kind)),
                    [kind](const Value& entry) { return std::make_shared<ClanNotification>(entry, kind); });
  }
}

BackendNotificationProvider::~BackendNotificationProvider() { EndLifetime(); }

base::Task<bool> BackendNotificationProvider::UpdateBackendNotifications() {
  // A finished task is replaced and a running one is returned again, so two polls never overlap.
  if (!m_updateNotificationsTask || m_updateNotificationsTask->Done()) m_updateNotificationsTask = Refresh();
  return *m_updateNotificationsTask;
}

base::Task<bool> BackendNotificationProvider::Refresh() {
  bool isRefreshed = false;
  try {
    const std::int64_t sentAt = base::Profiler::TimeMs();
    const Transaction transaction("UpdateBackendNotifications");
    const RequestResult<> answer = co_await m_core.BackendClient()->GetBadges(transaction);
    if (answer.success) {
      m_roundtripTime = base::Profiler::TimeMs() - sentAt;
      // An exception from here is caught below, so the refresh reports false and the round trip
      // just measured is reset to -1.
      Register(answer.data.value_or(Value()));
      isRefreshed = true;
    } else {
      Logger::LogWarning("Couldn't update notifications from the backend");
    }
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Failed to update notifications");
  }
  if (!isRefreshed) m_roundtripTime = -1;
  Analytics::SendCompletedEventSteps();
  co_return isRefreshed;
}

void BackendNotificationProvider::Register(const Value& entries) {
  NotificationTracker& tracker = *m_core.NotificationTracker();
  for (const Value& entry : entries.Items()) {
    // This ends the pass: if the third entry is no object, the first two stay in the tracker and
    // the rest are not read.
    if (!entry.IsMap()) throw std::runtime_error("A notification is no object");
    const NotificationPtr notification = BuildNotification(entry);
    if (!notification) continue;
    // The handler holds a plain pointer to this provider, so it may run only while the provider
    // lives. The tracker owns both.
    tracker.AddNotification(notification,
                            std::bind_front(&BackendNotificationProvider::DeleteBackendNotification, this));
    notification->AfterCreated();
  }
  // Raised once for the whole list, so listeners do not refresh for each badge.
  tracker.InvokeNotificationsUpdated();
}

void BackendNotificationProvider::RegisterBuilder(const std::string& notificationType, Builder builder) {
  if (m_notificationBuilders.emplace(notificationType, std::move(builder)).second) return;
  Logger::LogError("Builder already registered for type:{}", notificationType);
  throw std::invalid_argument("There is a builder for " + notificationType);
}

NotificationPtr BackendNotificationProvider::BuildNotification(const Value& entry) const {
  // A type that is missing or is no string becomes empty here; the checks below tell the two apart
  // for the log.
  const std::string type = entry["type"].As<std::string>().value_or("");
  const auto builder = m_notificationBuilders.find(type);
  if (!entry.Find("type")) {
    Logger::LogError("Couldn't find notification type");
  } else if (type.empty()) {
    // A missing payload passes the next check, and only one that is present and no map is refused.
    // BackendNotification puts an empty map in its place.
    Logger::LogError("Notification has no type");
  } else if (entry.Find("payload") && !entry["payload"].IsMap()) {
    Logger::LogError("Notification payload has bad format for notification of type: {}", type);
  } else if (builder == m_notificationBuilders.end()) {
    Logger::LogError("No builder set for notification type: {}", type);
  } else {
    // Caught here so that one entry that cannot be built does not stop Register from adding those
    // after it.
    try {
      if (NotificationPtr notification = builder->second(entry)) return notification;
      Logger::LogError("Couldn't build notification");
    } catch (const std::exception&) {
      Logger::LogException(std::current_exception(), "Exception ocurred while building notification: {}", type);
    }
  }
  return nullptr;
}

base::Task<bool> BackendNotificationProvider::DeleteBackendNotification(NotificationPtr notification) {
  // The parameter is held by value, which keeps this pointer valid across the waits below.
  const auto* held = dynamic_cast<const BackendNotification*>(notification.get());
  if (!held) {
    Logger::LogException(std::make_exception_ptr(std::bad_cast()), "Trying to clear a non backend exception");
    co_return false;
  }
  const Transaction transaction("BackendNotifProvider.DeleteBackendNotification");
  const RequestResult<> answer = co_await m_core.BackendClient()->RemoveBadges(held->BackendUID(), transaction);
  // Works on a copy, as a new poll may replace the member meanwhile. The tracker refuses the id
  // until this handler returns, so waiting here keeps an older answer from bringing the badge
  // back.
  if (const auto refresh = m_updateNotificationsTask) co_await *refresh;  // its answer may be older, and still list it
  co_return answer.success;
}

}  // namespace Kalvon::SDK
