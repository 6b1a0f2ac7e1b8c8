/*
 * Keeps the device's notices in step with the player's login bonus, chests, events and absence.
 * Each notice has a number made from a text, so a later call can replace or cancel it without
 * having stored anything. Finished unlock calls and arriving user data drive the chest notices,
 * while losing focus renews those for the login bonus, the events and the reminders to play. The
 * helpers at the end stand apart: they read from the game data when to ask for push notifications.
 */
#include "client/screens/news/device_notices.h"

#include "client/app/core/app_core.h"
#include "client/screens/chests/chest_requests.h"
#include "client/ui/text/zarn_loc.h"
#include "game/match/kalvon_game_match.h"
#include "platform/base/clock.h"
#include "platform/base/json_tools.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/liveops/device/platform_notifications_manager.h"
#include "sdk/liveops/events/events.h"
#include "sdk/liveops/progression/timed_login_bonus.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

// The kinds, as the game data's table names them.
constexpr char kLoginReward[] = "timed login reward", kLoginChaseReward[] = "timed login chase reward";
constexpr char kTimedChestUnlocked[] = "timed chest unlocked", kFreeChestUnlocked[] = "free chest unlocked";
constexpr char kChestForgotten[] = "chest forgotten", kEventAboutToEnd[] = "about to end event";
// Each number becomes part of a kind's name, such as "remember play 7", so a new one needs its
// kind in the game data's table.
constexpr int kReminderDays[] = {1, 3, 5, 7, 14, 30};

constexpr char kNoticeGrey[] = "#6D6D6D";

SDK::PlatformNotificationsManager& Notices() { return *SDK::RunningCore().PlatformNotifications(); }

// Scheduling and cancelling meet only through this number, so both sides must build exactly the
// same text. The hash is cut to 32 bits to fit the id.
std::int32_t NoticeId(std::string_view idText) { return static_cast<std::int32_t>(base::HashOf(idText)); }

bool IsNoticePending(std::int32_t id) {
  return std::ranges::any_of(Notices().PendingNotifications(), [id](auto& it) { return it->notification.id == id; });
}

// In place of the one with its number. A kind that is switched off gives nothing.
void ScheduleNotice(const SDK::NotificationOfKind& request, bool settingsOfKind = true) {
  // The old notice goes first, since cancelling after scheduling would remove the new one. It also
  // goes when the kind is switched off and nothing takes its place. The request must carry an id,
  // as it is read unchecked.
  Notices().CancelNotification(*request.id);
  if (const SDK::PendingNotificationPtr pending = Notices().ScheduleNotification(request)) {
    ZarnNotificationsHandler::SetupAndroidNotificationCustomData(request.type, pending->notification, settingsOfKind);
  }
}

std::string ChasePrizeName(const SDK::TimedLoginData::TimedLoginReward& reward) {
  switch (reward.type) {
    case SDK::TimedLoginData::RewardType::Currency:
      return UnityCore::GetTranslationOrDefault(reward.item);
    case SDK::TimedLoginData::RewardType::Card: {
      const SDK::CardTemplate* card = SDK::RunningCore().CardDef()->GetCardTemplate(reward.item);
      return card ? UnityCore::GetCardLabelLocalized(*card) : "";
    }
    // Any reward that is neither a currency nor a card is named as a chest.
    default:
      return ZarnLoc::GetChestDisplayName(reward.item);
  }
}

}  // namespace

// Android fixes a channel's behaviour once it has been created under its id, so on devices that
// already have the channel, a change such as its importance needs a new id.
SDK::NotificationChannels ZarnNotificationsHandler::GetNotificationChannels() const {
  return {.defaultChannel = {"game_channel0", "Default Game Channel", "Generic notifications"},
          .defaultNoBadgesChannel = {.id = "game_channel0_silent",
                                     .name = "Default Silent Game Channel",
                                     .description = "Generic notifications",
                                     .showsBadge = false,
                                     .style = SDK::GameNotificationChannel::NotificationStyle::Default},
          .channels = {{"news_channel2", "News Channel", "News feed notifications"},
                       {"reminder_channel1", "Reminder Channel", "Reminder notifications"}}};
}

void ZarnNotificationsHandler::OnInitialization() {
  // The chest screens may be created at any later time, so each is watched from the moment it
  // reports itself.
  ChestUI::EventCreated.Add(*this, [this](ChestUI& slots) { Watch(slots); });
  FreeChestUI::EventCreated.Add(*this, [this](FreeChestUI& freeChest) { Watch(freeChest); });
  // This clears what an earlier run left on the device. The login notice is set again at once;
  // chests and events follow in OnUserDataReceived.
  Notices().CancelAllNotifications();
  SetTimedLoginNotifications();
}

void ZarnNotificationsHandler::Watch(ChestUI& slots) {
  slots.UnlockChestAsyncFinished.Add(*this, [](SDK::Chest& chest) {
    SetUnlockTimeChestNotification(*chest.UnlockData(), kTimedChestUnlocked);
    // The chest is passed along so that its own unlock data is used in place of the stored
    // entry's. Free chests skip this step, since the forgotten notice looks at timed chests only.
    SetForgotToUnlockChestNotification(&chest);
  });
}

void ZarnNotificationsHandler::Watch(FreeChestUI& freeChest) {
  freeChest.UnlockChestAsyncFinished.Add(
      *this, [](SDK::Chest& chest) { SetUnlockTimeChestNotification(*chest.UnlockData(), kFreeChestUnlocked); });
}

void ZarnNotificationsHandler::OnUserDataReceived() {
  const SDK::ChestCollection& chests = m_core.User()->ChestCollection();
  for (const auto& chest : chests.TimedChests()) {
    SetUnlockTimeChestNotification(*chest->UnlockData(), kTimedChestUnlocked);
  }
  SetForgotToUnlockChestNotification(nullptr);
  for (const auto& chest : chests.FreeChests()) {
    SetUnlockTimeChestNotification(*chest->UnlockData(), kFreeChestUnlocked);
  }
  SetAboutToEndEventNotifications();
}

void ZarnNotificationsHandler::OnApplicationFocus(bool hasFocus) {
  // Notices are renewed on leaving the game, when the remaining times are the latest the player
  // has seen.
  if (hasFocus) return;
  // Test notices use the same numbers as the real ones, so with the debug flag on they are left
  // alone here.
  if (!UnityDebugConfig::attributes.fields.debugNotificationActive) {
    SetTimedLoginNotifications();
    SetAboutToEndEventNotifications();
  }
  for (int days : kReminderDays) {  // the table's delays space them
    const std::string kind = fmt::format("remember play {}", days);
    // Each loss of focus replaces all the reminders, so their delays count from the last time the
    // player left.
    ScheduleNotice({.type = kind, .id = NoticeId(kind)});
  }
}

// Type 0 tries the login notice and type 1 the event notices; any other type does nothing.
void ZarnNotificationsHandler::NotificationTest(int type, std::int64_t debugMilliseconds) {
  if (type == 0) SetTimedLoginNotifications(debugMilliseconds);
  if (type == 1) SetAboutToEndEventNotifications(debugMilliseconds);
}

// ---- The login bonus

bool ZarnNotificationsHandler::IsTimedLoginBonusCycleActive(const SDK::TimedLoginCycle& cycle) {
  return cycle.data && !base::IsBlank(cycle.data->id);
}

bool ZarnNotificationsHandler::IsWaitingTimedLoginBonus() {
  const SDK::User* user = SDK::User::GetInstance();
  return user && IsTimedLoginBonusCycleActive(user->TimedLoginBonus().GetActiveCycle()) &&
         user->TimedLoginBonus().IsUnlocked() && user->TimedLoginBonus().IsWaiting();
}

void ZarnNotificationsHandler::SetTimedLoginNotifications(std::int64_t debugMilliseconds) {
  const SDK::TimedLoginBonus& bonus = SDK::SignedInUser().TimedLoginBonus();
  if (!bonus.IsUnlocked()) return;
  // Both kinds are cancelled because the notice set earlier may have been of the other kind, which
  // has another number. This comes before the check for waiting, so a bonus that no longer waits
  // loses its notice.
  Notices().CancelNotification(NoticeId(kLoginReward));
  Notices().CancelNotification(NoticeId(kLoginChaseReward));
  if (!IsWaitingTimedLoginBonus()) return;

  const SDK::TimedLoginData::TimedLoginReward* prize = bonus.GetActiveStep()->Data().GetChaseReward();
  const char* kind = prize ? kLoginChaseReward : kLoginReward;
  // Times are in milliseconds: with 7,200,000 remaining the notice is due two hours from now. A
  // debug value other than 0 replaces the remaining time.
  const std::int64_t wait = debugMilliseconds != 0 ? debugMilliseconds : bonus.GetStepTimeRemaining();
  SDK::NotificationOfKind request{.type = kind, .deliveryTime = base::UtcNow() + wait, .id = NoticeId(kind)};
  if (prize) request.localizationParams["ChasePrize"] = ChasePrizeName(*prize);
  Notices().ScheduleNotification(request);
}

// ---- Chests

std::int32_t ZarnNotificationsHandler::GetIdFromUnlockableData(const SDK::BaseUnLockProcess& unlockable,
                                                               std::string_view overrideId) {
  // A notice set with an overrideId can be cancelled only with the same overrideId, as the number
  // then no longer depends on the chest.
  return overrideId.empty() ? NoticeId(unlockable.InstanceId()) : NoticeId(overrideId);
}

void ZarnNotificationsHandler::SetUnlockTimeChestNotification(const SDK::BaseUnLockProcess& unlockable,
                                                              const std::string& kind, std::string_view overrideId) {
  const std::int32_t id = GetIdFromUnlockableData(unlockable, overrideId);
  // A chest whose time has run out needs no notice, so a pending one is withdrawn. One still
  // unlocking keeps the notice it already has, which lets OnUserDataReceived run repeatedly
  // without rescheduling.
  if (unlockable.RemainingTime() <= 0) return Notices().CancelNotification(id);
  // The times of a locked chest say nothing: they are those that it would have if it were started now.
  if (!unlockable.Unlocking() || IsNoticePending(id)) return;
  ScheduleNotice({.type = kind,
                  .deliveryTime = base::UtcNow() + unlockable.RemainingTime(),
                  .id = id,
                  .localizationParams = {{"CHEST TYPE", ZarnLoc::GetChestDisplayName(unlockable.Type())}}});
}

void ZarnNotificationsHandler::SetForgotToUnlockChestNotification(SDK::Chest* chest) {
  const SDK::User* user = SDK::User::GetInstance();
  if (!user) return;
  bool oneUnlocks = false, oneWaits = false;
  for (const auto& stored : user->ChestCollection().TimedChests()) {
    // The given chest stands in for the stored one with the same id, so the unlock just made
    // counts even if the two differ.
    const bool isGiven = chest && chest->ItemInstanceId() == stored->ItemInstanceId();
    const SDK::BaseUnLockProcess& process = *(isGiven ? *chest : *stored).UnlockData();
    oneUnlocks |= process.Unlocking() && process.RemainingTime() > 0;
    oneWaits |= !process.Unlocking();
  }
  // The notice is for a player who has a chest waiting and none running. One waiting and one with
  // five minutes left cancels it; once those minutes are over, the next call schedules it. With no
  // chest waiting it is cancelled as well.
  if (oneUnlocks || !oneWaits) return Notices().CancelNotification(NoticeId(kChestForgotten));
  ScheduleNotice({.type = kChestForgotten, .id = NoticeId(kChestForgotten)});
}

void ZarnNotificationsHandler::RemoveChestNotification(const SDK::BaseUnLockProcess& unlockable,
                                                       std::string_view overrideId) {
  Notices().CancelNotification(GetIdFromUnlockableData(unlockable, overrideId));
  // Removing a chest can change whether one is running or waiting, so the forgotten notice is
  // worked out again from the stored chests.
  SetForgotToUnlockChestNotification(nullptr);
}

// ---- Events

void ZarnNotificationsHandler::SetAboutToEndEventNotifications(std::int64_t debugMilliseconds) {
  const SDK::User& user = SDK::SignedInUser();
  for (const SDK::EventDefinition* event : user.EventsState().GetAvailableEvents()) {
    // Events without steps, without an end or already over are passed by.
    if (!event->hasSteps || !event->endDate || *event->endDate < user.PlayerClock().ServerTime()) continue;
    // The event's id is part of the text, so each event has its own notice and a completed one can
    // be cancelled alone.
    const std::int32_t id = NoticeId(fmt::format("{}.{}", kEventAboutToEnd, event->id));
    if (const SDK::EventProgress* progress = user.EventsState().GetEventProgress(event->id);
        progress && progress->completed) {
      Notices().CancelNotification(id);
      continue;
    }
    std::int32_t minutes = 0;
    // The setting is added to the end, so a negative number means before it. Without the setting
    // -60 applies: an event that ends at 18:00 is announced at 17:00.
    TryGetInt(SDK::LoadedGameData().general.sourceData, "AboutToEndAnticipationTime", minutes,
              base::EOnNotFound::Warning, -60);
    const std::int64_t due =
        debugMilliseconds > 0 ? base::UtcNow() + debugMilliseconds : *event->endDate + minutes * base::MinuteMs;
    ScheduleNotice({.type = kEventAboutToEnd,
                    .deliveryTime = due,
                    .id = id,
                    .localizationParams = {{"EVENT NAME", ZarnLoc::GetEventName(event->id)}}},
                   false);
  }
}

void ZarnNotificationsHandler::SetupAndroidNotificationCustomData(std::string_view idText,
                                                                  SDK::GameNotification& notification,
                                                                  bool searchInData) {
  const SDK::GameData& data = SDK::LoadedGameData();
  // The same two settings live under different keys, depending on whether the kind has its own
  // entry or the general data is used. An unknown kind falls back to the general data too.
  const auto* kind = searchInData ? data.platformNotificationsData.GetNotification(idText) : nullptr;
  const base::Value& settings = kind ? kind->sourceData : data.general.sourceData;
  std::string text;
  TryGetBool(settings, kind ? "autoDisable" : "androidNotification_defaultAutoDisable", notification.shouldAutoCancel,
             base::EOnNotFound::Nothing, true);
  TryGetString(settings, kind ? "color" : "androidNotification_defaultColor", text, base::EOnNotFound::Nothing);

  // The grey is parsed on every call, even when the text gives a colour, so kNoticeGrey must
  // itself be a valid colour.
  notification.color = NoticeColourOf(text).value_or(*NoticeColourOf(kNoticeGrey));
}

std::optional<std::uint32_t> ZarnNotificationsHandler::NoticeColourOf(std::string_view text) {
  const std::optional<Colour> colour = engine::ParseColour(text);
  if (!colour) return std::nullopt;
  std::uint32_t rgba = 0;
  // Each part from 0 to 1 becomes one byte, red highest and alpha lowest: three parts of 0x6D with
  // full alpha give 0x6D6D6DFF. A part above 1 would spill into its neighbour's bits.
  for (float part : {colour->r, colour->g, colour->b, colour->a}) rgba = rgba << 8 | std::lround(part * 255);
  return rgba;
}

namespace ZarnNotificationUtils {

static bool PushSetting(const std::string& name, bool otherwise) {
  Settings settings;
  // The fallback serves both when no settings can be read and when this one isn't among them.
  return TryGetPushNotificationsSettings(settings) && settings.contains(name) ? settings[name] : otherwise;
}

bool AllReadyToTryGameData() { return SDK::Core::Instance() && SDK::Core::Instance()->GameData(); }

bool TryGetPushNotificationsSettings(Settings& settings) {
  settings.clear();
  if (!AllReadyToTryGameData()) {
    Logger::LogError("[Notifications] Core is not initialized.");
    return false;
  }
  const base::Value& list = SDK::LoadedGameData().sourceData["pushNotificationsSettings"];
  if (!list.IsList()) Logger::LogError("[Notifications] 'pushNotificationsSettings' data not valid.");
  for (const base::Value& entry : list.Items()) {
    std::string name;
    bool value = false;
    // Entries that aren't maps or lack a name or a value are skipped, so one bad entry doesn't
    // spoil the rest. Of two entries with the same name the first counts.
    if (entry.IsMap() && TryGetValueFromDic(entry, "name", name) && TryGetValueFromDic(entry, "value", value)) {
      settings.emplace(name, value);
    }
  }
  // An empty result counts as failure, so callers use their own defaults.
  return !settings.empty();
}

// Without a setting the game asks at the start and, by the default below, not after the second
// chest.
bool ShouldRequestAtAppStarts() { return PushSetting("requestPushAtStart", true); }

bool ShouldRequestAfterSecondChestStartsTimer() { return PushSetting("requestPushAfter2ndChestStartsTime", false); }

}  // namespace ZarnNotificationUtils
}  // namespace Kalvon::ZarnVorda
