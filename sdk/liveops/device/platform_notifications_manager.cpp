/*
 * Keeps the list m_pending of notifications that are held back or already with the device, and
 * moves them between the two as the app loses and gains focus. In Queue mode, those with a time
 * wait in the list while UpdateTick counts them down; losing focus hands the rest to the device
 * and saves what should last. Coming back reloads that file, then keeps, cancels or schedules
 * again according to the mode. Register has to come before Initialize, and without a platform
 * scheduling returns null.
 */
#include "sdk/liveops/device/platform_notifications_manager.h"

#include <ranges>

#include "platform/base/clock.h"
#include "platform/base/dictionary_tools.h"
#include "platform/base/text.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/error_codes.h"
#include "sdk/gamedata/game_data.h"

namespace Kalvon::SDK {
namespace {

constexpr std::int64_t MinimumNotificationTimeMs = 2000;  // what is due sooner would only disturb a player who leaves

// Has a time but is not with the device yet: these are the ones that can still be renumbered, or
// dropped when the app is left.
bool IsHeldBack(const GameNotification& notification) { return notification.deliveryTime && !notification.scheduled; }

std::string IdText(const GameNotification& notification) {
  return notification.id ? std::to_string(*notification.id) : "";
}

std::string DeliveryText(const GameNotification& notification) {
  if (!notification.deliveryTime) return "";
  return base::GeneralDateText(base::ToLocalTime(base::DateTime::Clamped(*notification.deliveryTime)));
}

std::string DataOf(const NotificationOfKind& request, const PlatformNotificationDataObject& kind) {
  Value data = base::MergeDictionary(Value::Map(), request.additionalData);
  for (const auto& [key, action] : kind.actions.Entries()) base::TryAdd(data, key, action);
  // Set last, after the request's data and the kind's actions. The JSON comes back to the
  // handler's AppOpenByNotification, which looks for "command" in it.
  data.Set("notificationId", request.type);
  return base::WriteJson(data);
}

}  // namespace

void PlatformNotificationsManager::Register(std::unique_ptr<PlatformNotificationsHandler> handler,
                                            std::unique_ptr<PlatformNotificationsConfig> config) {
  // The first handler and the first config stay; a later one is destroyed when the call ends.
  if (!m_handler) m_handler = std::move(handler);
  if (!m_config) m_config = std::move(config);
}

void PlatformNotificationsManager::Initialize() {
  if (Initialized()) return;
  if (!m_handler) {
    Logger::LogError(ErrorCodesCore::BootPlatformNotificationsManagerNoHandler,
                     "There is no Handler class for notifications. Please create a class that implements "
                     "PlatformNotificationsHandler");
    return;
  }
  if (!m_config) {
    Logger::LogError(ErrorCodesCore::PlatformNotificationsConfigNoConfigClass,
                     "There is no config class for notifications. Please create a class that implements "
                     "PlatformNotificationsConfig");
    return;
  }
  // Mode and badging are read once here, whereas CanScheduleNotifications is asked at each
  // scheduling.
  m_mode = m_config->OperatingMode();
  m_autoBadging = m_config->AutoBadging();
  m_platform = m_config->Platform(*m_handler);
  if (!m_platform) {
    Logger::Log("[Notifications] Disabling - not supported in this platform: {}",
                base::NameOf(m_core.PlatformConfig().runtimePlatform));
    return;
  }
  m_platform->NotificationReceived.Add(*this, [this](const auto& received) { OnNotificationReceived(received); });
  m_serializer = m_config->Serializer();
  // Has to precede handler.Initialize(): it empties m_pending, and whatever the handler schedules
  // while initializing would be lost.
  OnForegrounding();

  PlatformNotificationsHandler& handler = *m_handler;
  handler.Initialize();
  AppOpenByNotification.Add(handler, [&handler](const auto& opening) { handler.AppOpenByNotification(opening); });
  LocalNotificationDelivered.Add(handler, [&handler](const auto& due) { handler.OnLocalNotificationDelivered(due); });
  LocalNotificationExpired.Add(handler, [&handler](const auto& due) { handler.OnLocalNotificationExpired(due); });
  // Comes last so that the handler is already listening when the notification that opened the app
  // is announced.
  CheckForLastNotification();
}

void PlatformNotificationsManager::Terminate() {
  m_platform.reset();
  m_inForeground = false;
}

bool PlatformNotificationsManager::Has(OperatingMode flag) const {
  // True when a single bit is shared, so ask for one flag at a time: Has(QueueAndClear) would also
  // hold for plain Queue.
  return (static_cast<std::int32_t>(m_mode) & static_cast<std::int32_t>(flag)) != 0;
}

void PlatformNotificationsManager::UpdateTick(double deltaTime) {
  if (!Initialized() || !Has(OperatingMode::Queue)) return;
  std::vector<PendingNotificationPtr> expired;
  for (const PendingNotificationPtr& pending : m_pending | std::views::reverse) {
    // Expiry shows on the tick after the time has run out: with 0.5 s left and ticks of 0.3 s, the
    // rest goes to 0.2, then -0.1, and the third tick collects it. A time already past starts at
    // -1 and is collected at once.
    if (pending->notification.deliveryTime && pending->remainingTime <= 0) {
      expired.push_back(pending);
    } else {
      pending->remainingTime -= deltaTime;
    }
  }
  // A listener may schedule and cancel.
  for (const PendingNotificationPtr& pending : expired) {
    // Nothing is erased, and no event raised, if an earlier listener has cancelled this one. The
    // pointers in `expired` keep the object alive while its listeners run.
    if (std::erase(m_pending, pending) > 0) LocalNotificationExpired.Raise(*pending);
  }
}

// ---- Leaving the app and coming back ----

void PlatformNotificationsManager::OnApplicationFocus(bool hasFocus) {
  // The handler hears of it first, so what it schedules on leaving is still part of the hand-over
  // below.
  if (m_handler) m_handler->OnApplicationFocus(hasFocus);
  if (!Initialized()) return;
  m_inForeground = hasFocus;
  if (hasFocus) {
    CheckForLastNotification();
    OnForegrounding();
  } else {
    m_platform->OnBackground();
    // Has to come before Save, which keeps only what the device has.
    if (Has(OperatingMode::Queue)) HandOverQueue();
    Save();
  }
}

void PlatformNotificationsManager::HandOverQueue() {
  const std::int64_t earliest = base::UtcNow() + MinimumNotificationTimeMs;
  // Due in 1.5 s is dropped without an event, due in exactly 2 s stays. What is already with the
  // device is left alone.
  std::erase_if(m_pending, [&](const PendingNotificationPtr& pending) {
    return IsHeldBack(pending->notification) && *pending->notification.deliveryTime < earliest;
  });

  // One badge number set by the application turns automatic numbering off for the whole list.
  const bool numbersBadges = m_autoBadging && std::ranges::none_of(m_pending, [](const auto& pending) {
                               return pending->notification.badgeNumber.has_value();
                             });
  // iOS sets the icon's badge to the number in the notification and doesn't add up, so numbers
  // must rise in order of delivery. With a cap of 3 and five queued, the first three get 1, 2 and
  // 3, the others none.
  if (numbersBadges && m_core.PlatformConfig().runtimePlatform == Platform::iOS) {
    std::int32_t number = 0;
    for (GameNotification* notification : QueuedByTime()) {
      if (++number <= m_core.GameData()->general.badgeCountCap) notification->badgeNumber = number;
    }
  }
  for (const PendingNotificationPtr& pending : m_pending | std::views::reverse) {
    if (!pending->notification.scheduled) m_platform->ScheduleNotification(pending->notification);
    // A number left here would look like the application's own to the test above and stop the next
    // numbering.
    if (numbersBadges) pending->notification.badgeNumber.reset();  // they are numbered anew the next time
  }
}

void PlatformNotificationsManager::Save() {
  if (!m_serializer) return;
  std::vector<GameNotification> toSave;
  for (const PendingNotificationPtr& pending : m_pending) {
    // When coming back clears the device, saving is only of use for those that will be scheduled
    // again. In mode QueueAndClear that is none of them.
    const bool outlastsReturn = !Has(OperatingMode::ClearOnForegrounding) ||
                                (Has(OperatingMode::RescheduleAfterClearing) && pending->reschedule);
    if (pending->notification.scheduled && outlastsReturn) toSave.push_back(pending->notification);
  }
  try {
    // Called with an empty list too, so that notifications from an earlier save don't return.
    m_serializer->Serialize(toSave);
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Failed to serialize platform notifications");
  }
}

void PlatformNotificationsManager::OnForegrounding() {
  m_platform->OnForeground();
  // Has to run before m_pending is cleared, because it fills in the saved ones from that list.
  std::vector<GameNotification> saved = LoadFutureNotifications();
  m_pending.clear();

  if (!Has(OperatingMode::ClearOnForegrounding)) {
    for (GameNotification& notification : saved) {
      m_pending.push_back(std::make_shared<PendingNotification>(notification));
    }
    return;
  }
  m_platform->CancelAllScheduledNotifications();
  if (!Has(OperatingMode::RescheduleAfterClearing)) return;
  for (GameNotification& notification : saved) {
    // The device has just cancelled it. With the flag still set, HandOverQueue would pass over it.
    notification.scheduled = false;
    // In Queue mode this only holds it back again until the app is left. The new entry starts
    // without the mark, and without it the next Save would leave it out.
    ScheduleNotification(notification)->reschedule = true;
  }
}

std::vector<GameNotification> PlatformNotificationsManager::LoadFutureNotifications() {
  std::vector<GameNotification> saved;
  try {
    // If this throws, `saved` stays empty and the app goes on without the old notifications.
    if (m_serializer) saved = m_serializer->Deserialize(*m_platform);
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Failed to deserialize loaded platform notifications");
  }
  // An empty optional compares as less, so an entry without a time goes too.
  std::erase_if(saved,
                [](const GameNotification& notification) { return notification.deliveryTime <= base::UtcNow(); });

  // The file keeps neither data nor icons nor repeats. What this run has scheduled is still known in full.
  for (GameNotification& notification : saved) {
    // After a fresh start the list is empty and the file's version stands.
    if (auto held = FindPending(notification.id); held != m_pending.end()) notification = (*held)->notification;
  }
  return saved;
}

void PlatformNotificationsManager::CheckForLastNotification() {
  const std::optional<GameNotification> opening = GetLastNotification();
  // The platform can report the same opening at each return to the app; the delivery time tells
  // whether it is a new one.
  if (!opening || (m_lastOpening && m_lastOpening->deliveryTime == opening->deliveryTime)) return;
  // Noted before the event, so a listener that leads back here doesn't raise it twice.
  m_lastOpening = opening;
  AppOpenByNotification.Raise(*opening);
  Logger::Log("[Notifications] App Open By Notification with ID \"{}\" at time {} data {}", IdText(*opening),
              DeliveryText(*opening), opening->data);
}

void PlatformNotificationsManager::OnNotificationReceived(const GameNotification& notification) {
  if (!m_inForeground) return;
  Logger::Log("[Notifications] Notification received on foreground with ID \"{}\" at time {}", IdText(notification),
              DeliveryText(notification));
  const auto found = FindPending(notification.id);
  if (found == m_pending.end()) return;
  // A copy of the pointer, not the iterator: listeners may change m_pending, which would
  // invalidate `found`. The entry is still in the list while they run, unlike in UpdateTick.
  const PendingNotificationPtr delivered = *found;
  LocalNotificationDelivered.Raise(*delivered);
  std::erase(m_pending, delivered);
}

// ---- Scheduling ----

bool PlatformNotificationsManager::MaySchedule() const {
  // Silent without a platform, with a warning when the config forbids it. The overload that takes
  // a GameNotification doesn't ask the config, so rescheduling on return isn't stopped by it.
  if (!Initialized()) return false;
  if (m_config->CanScheduleNotifications()) return true;
  Logger::LogWarning("[Notifications] Can't schedule notifications, CanScheduleNotifications is set to false");
  return false;
}

// The three overloads form a chain: this one turns a kind from the game data into text and times,
// the next builds the device's notification from that, and the last queues it or sends it off.
// Null means that nothing was scheduled.
PendingNotificationPtr PlatformNotificationsManager::ScheduleNotification(const NotificationOfKind& request) {
  if (!MaySchedule()) return nullptr;
  const auto* kind = m_core.GameData()->platformNotificationsData.GetNotification(request.type);
  if (!kind || !kind->enabled) {
    Logger::LogWarning("[Notifications] The notification of type \"{}\" can't be created because {}", request.type,
                       kind ? "is disabled" : "doesn't exists");
    return nullptr;
  }

  PlatformNotificationsConfig::Parameters parameters = request.localizationParams;
  if (request.translateParams) {
    // Works on the copy, and before the texts are built, because the translated values are
    // inserted into title and body.
    for (auto& [name, text] : parameters) text = m_config->GetTranslationOrDefault(text, {});
  }
  // The kind's delay is added to the requested time, or to now if there is none: a delay of
  // 3,600,000 without a time means in one hour. A kind without a title id gets an empty title and
  // no lookup.
  return ScheduleNotification(NotificationContent{
      .title = kind->titleId.empty() ? "" : m_config->GetTranslationOrDefault(kind->titleId, parameters),
      .body = m_config->GetTranslationOrDefault(kind->messageId, parameters),
      .deliveryTime = request.deliveryTime.value_or(base::UtcNow()) + kind->delay,
      .data = DataOf(request, *kind),
      .id = request.id,
      .badgeNumber = request.badgeNumber,
      .smallIcon = kind->smallIcon,
      .largeIcon = kind->largeIcon,
      .repeatInterval = kind->repeatInterval});
}

PendingNotificationPtr PlatformNotificationsManager::ScheduleNotification(const NotificationContent& content) {
  if (!MaySchedule()) return nullptr;
  // Badges are shared out before the new notification joins the list; the answer says whether
  // there is room for it as well.
  GameNotification notification = m_platform->CreateNotification(RearrangeAndUpdateNotifications());
  notification.id = content.id;
  notification.title = content.title;
  notification.body = content.body;
  notification.deliveryTime = content.deliveryTime;
  // Zero or less leaves the interval unset, which means no repeat.
  if (content.repeatInterval > 0) notification.repeatInterval = content.repeatInterval;
  notification.smallIcon = content.smallIcon;
  notification.largeIcon = content.largeIcon;
  notification.data = content.data;
  notification.badgeNumber = content.badgeNumber;

  const PendingNotificationPtr pending = ScheduleNotification(std::move(notification));
  pending->reschedule = content.reschedule;
  // Id and time come from the entry, since the notification has been moved away and may have got
  // its id only on the way.
  Logger::Log("[Notifications] Queued notification with ID \"{}\" title {} message {} at time {} with data {}",
              IdText(pending->notification), content.title, content.body, DeliveryText(pending->notification),
              content.data);
  return pending;
}

PendingNotificationPtr PlatformNotificationsManager::ScheduleNotification(GameNotification notification) {
  if (!Initialized()) return nullptr;
  // Without Queue, or without a time, the device gets it at once. Otherwise it waits for
  // HandOverQueue.
  if (!Has(OperatingMode::Queue) || !notification.deliveryTime) {
    m_platform->ScheduleNotification(notification);
  } else if (!notification.id) {
    // The platform gives an id only when it schedules, but a held-back notification needs one now,
    // so that the caller can cancel it.
    notification.id = NewId();
  }
  // List and caller share one object, so later changes to badge or state are visible to both.
  return m_pending.emplace_back(std::make_shared<PendingNotification>(std::move(notification)));
}

std::int32_t PlatformNotificationsManager::NewId() {
  // Two calls at the same moment start from the same hash; the second finds the id taken and goes
  // on to the next. The mask clears the sign bit, so ids are not negative, and the unsigned
  // counter may wrap.
  for (std::uint32_t hash = base::HashOf(base::ToIsoText(base::DateTime::Now()));; ++hash) {
    const auto id = static_cast<std::int32_t>(hash & 0x7fff'ffff);
    if (FindPending(id) == m_pending.end()) return id;
  }
}

// Android adds up the numbers of all notifications that it shows: the first ones count 1 each, the others nothing.
bool PlatformNotificationsManager::RearrangeAndUpdateNotifications() {
  // Returns whether the notification about to be added may show a badge. Where Android numbering
  // doesn't apply, the answer is yes.
  if (!Initialized() || !m_autoBadging || m_core.PlatformConfig().runtimePlatform != Platform::Android) return true;
  std::int32_t room = m_core.GameData()->general.badgeCountCap;
  for (GameNotification* notification : QueuedByTime()) {
    // With a cap of 3 and two queued, room falls to 1 and the new one gets a badge; with three
    // queued it falls to 0 and the new one gets none.
    const bool showsBadge = room-- > 0;
    notification->badgeNumber = showsBadge ? std::optional(1) : std::nullopt;
    // Number and channel have to change together, as the channel decides whether a badge shows.
    m_platform->UpdateNotification(*notification, showsBadge);
  }
  return room > 0;
}

std::vector<GameNotification*> PlatformNotificationsManager::QueuedByTime() {
  // Sorts m_pending itself, so iterators into it no longer point to the same entries. Entries
  // without a time go last, and equal times keep their order.
  std::ranges::stable_sort(m_pending, {}, [](const PendingNotificationPtr& pending) {
    return pending->notification.deliveryTime.value_or(std::numeric_limits<std::int64_t>::max());
  });
  std::vector<GameNotification*> queued;
  for (const PendingNotificationPtr& pending : m_pending) {
    // The pointers lead to the shared objects, not into the vector: they hold while the entry
    // exists, even if the list is sorted again.
    if (IsHeldBack(pending->notification)) queued.push_back(&pending->notification);
  }
  return queued;
}

std::vector<PendingNotificationPtr>::iterator PlatformNotificationsManager::FindPending(
    std::optional<std::int32_t> id) {
  // Gives the first match or end(). Use the iterator before the list changes.
  return std::ranges::find_if(m_pending, [&](const auto& pending) { return pending->notification.id == id; });
}

// ---- What only goes on to the device ----

void PlatformNotificationsManager::CancelNotification(std::int32_t notificationId) {
  if (!Initialized()) return;
  m_platform->CancelNotification(notificationId);
  // A held-back one is unknown to the device; if it stayed here, it would still be handed over on
  // leaving.
  if (auto found = FindPending(notificationId); found != m_pending.end()) m_pending.erase(found);
}

void PlatformNotificationsManager::CancelAllNotifications() {
  if (!Initialized()) return;
  Logger::Log("[Notifications] Cancel all notifications");
  m_platform->CancelAllScheduledNotifications();
  // Drops the held-back ones too, without raising an expiry event.
  m_pending.clear();
}

void PlatformNotificationsManager::DismissNotification(std::int32_t notificationId) {
  if (!Initialized()) return;
  Logger::Log("[Notifications] Dismiss notifications {}", notificationId);
  // Concerns only what is on display; m_pending and what is still to come stay as they are.
  m_platform->DismissNotification(notificationId);
}

void PlatformNotificationsManager::DismissAllNotifications() {
  if (!Initialized()) return;
  Logger::Log("[Notifications] Dismiss all notifications");
  m_platform->DismissAllDisplayedNotifications();
}

std::optional<GameNotification> PlatformNotificationsManager::GetLastNotification() {
  // Empty both without a platform and when no notification has opened the app.
  return Initialized() ? m_platform->GetLastNotification() : std::nullopt;
}

std::optional<GameNotification> PlatformNotificationsManager::CreateNotification(bool showsBadge) {
  // Only creates the object; nothing is queued until it is passed to ScheduleNotification.
  return Initialized() ? std::optional(m_platform->CreateNotification(showsBadge)) : std::nullopt;
}

void PlatformNotificationsManager::UpdateNotification(GameNotification& notification, bool showsBadge) {
  if (Initialized()) m_platform->UpdateNotification(notification, showsBadge);
}

}  // namespace Kalvon::SDK
