/*
 * Keeps one badge per provider in step with a count of unseen things. Each Initialize loads the
 * remembered state, subscribes to changes and then compares count and badge; the load has to come
 * first, or the count would ignore what was seen before. Clearing the badge leads through
 * DeleteNotification to SeeAll, which remembers, saves and compares again.
 */
#include "sdk/liveops/notifications/unseen_badges.h"

#include "sdk/core/clock.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/events.h"
#include "sdk/gamedata/stores.h"
#include "sdk/liveops/content/news_controller.h"
#include "sdk/liveops/events/events.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/store/store.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {

NotificationPtr UnseenBadgeProvider::GetNotification() const {
  return m_core.NotificationTracker()->TryGetNotification(m_id);
}

void UnseenBadgeProvider::UpdateNotificationState() {
  NotificationTracker& tracker = *m_core.NotificationTracker();
  const NotificationPtr badge = GetNotification();
  const bool hasUnseen = CountUnseen() > 0;
  // Count and badge agree, so no event is raised. This also ends a clear, whose handler comes back
  // here when the badge has already left the tracker.
  if (hasUnseen == (badge != nullptr)) return;
  if (hasUnseen) {
    tracker.AddNotification(std::make_shared<Notification>(m_id, m_type),
                            [this](NotificationPtr) { return DeleteNotification(); });
  } else {
    // This runs the clear handler too, so everything is marked as seen even when the count fell to
    // zero by itself.
    base::Detach(tracker.ClearNotification(badge));
  }
  tracker.InvokeNotificationsUpdated();
}

void UnseenBadgeProvider::SeeAll() {
  RememberAsSeen();
  UpdateNotificationState();
}

base::Task<bool> UnseenBadgeProvider::DeleteNotification() {
  SeeAll();
  co_return true;
}

Value UnseenBadgeProvider::LoadState() const { return m_core.User()->GetCustomData(m_id); }

void UnseenBadgeProvider::SaveState(Value state) {
  // Not awaited: the members already hold the new state, and the counts use those.
  base::Detach(m_core.User()->SetCustomDataByKey(m_id, std::move(state)));
}

void ShopNotificationProvider::Initialize() {
  const Value seen = LoadState();
  for (const Value& id : seen.Items()) m_seenStoreIds.insert(base::TextOf(id));
  m_core.Store()->Availability().UpdateAvailableShopsEvent.Add(*this, [this] { UpdateNotificationState(); });
  UpdateNotificationState();
}

int ShopNotificationProvider::CountShop() const {
  const StoreIds& open = m_core.Store()->Availability().AvailableShops();
  // With a and b seen, open stores a, b and c count 3, and a alone counts 1. Open stores a and c
  // also count 1, for c.
  if (m_seenStoreIds.size() != open.size()) return static_cast<int>(open.size());
  return static_cast<int>(std::ranges::count_if(open, [this](auto& id) { return !m_seenStoreIds.contains(id); }));
}

void ShopNotificationProvider::RememberAsSeen() {
  // Replaces the set instead of adding to it, so stores that have closed are forgotten.
  m_seenStoreIds = m_core.Store()->Availability().AvailableShops();
  SaveState(Value::List({m_seenStoreIds.begin(), m_seenStoreIds.end()}));
}

void LastSeenBadgeProvider::LoadStateFromBackend() {
  m_lastTime = base::ToDatimeOrNull(base::TextOf(LoadState()), true);
}

void LastSeenBadgeProvider::SetLastTimeSeen(base::DateTime time) {
  m_lastTime = time;
  SaveState(base::ToIsoText(time));
}

void LastSeenBadgeProvider::RememberAsSeen() { SetLastTimeSeen(m_core.Clock()->Time()); }

void EventNotificationProvider::Initialize() {
  LoadStateFromBackend();
  m_core.OnEventAvailabilityChanged.Add(*this, [this](const EventDefinition&, bool) { UpdateNotificationState(); });
  UpdateNotificationState();
}

int EventNotificationProvider::CountEvents() const {
  return static_cast<int>(std::ranges::count_if(m_core.Events()->GetAvailableEvents(), [this](const auto* event) {
    // Unseen is what could not be played at the last look, shifted by the player clock's warp:
    // 1000 ms with a warp of 500 asks about 1500.
    return !m_lastTime ||
           !event->CanEventBePlayedInDate(m_lastTime->milliseconds + m_core.User()->PlayerClock().Warp());
  }));
}

void NewsNotificationProvider::Initialize() {
  LoadStateFromBackend();
  m_core.NewsController()->UpdateNewsEvent.Add(*this, [this] { UpdateNotificationState(); });
  UpdateNotificationState();
}

int NewsNotificationProvider::CountNews() const {
  return static_cast<int>(std::ranges::count_if(m_core.NewsController()->News(), [this](const News& article) {
    // An article stamped exactly at the last look counts as seen.
    return m_lastTime && article.timestamp > *m_lastTime;
  }));
}

}  // namespace Kalvon::SDK
