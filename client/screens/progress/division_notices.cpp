/*
 * Queues up to two season popups for a visit to the menu: one for a season that is running and new
 * to the player, and one for the result of the last season. OnStart launches the check for the
 * first. An update of the notifications launches the second, which waits for that check to end
 * before it joins the queue. The group id stored in the user's custom data tells a new season from
 * one already announced, and m_checkedNotifications keeps the result from being queued twice.
 */
#include "client/screens/progress/division_notices.h"

#include "client/app/menu/zarn_utils.h"
#include "client/screens/common/popup_queue.h"
#include "client/screens/news/news_controller.h"
#include "client/screens/progress/division_rows.h"
#include "client/tutorial/tutorial_utils.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/json_tools.h"
#include "platform/base/main_queue.h"
#include "sdk/core/core.h"
#include "sdk/core/game_state_manager.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/liveops/notifications/typed_notifications.h"
#include "sdk/social/division.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

using SeasonState = ZarnDivisionNotificationsManager::UserDivisionSeasonState;

constexpr float kSeasonPopupAfterlife = 0.1f;

int LevelForDivisionPopups(std::string_view key, int otherwise) {
  int level = 0;
  // A missing setting is logged as a warning and replaced by the given level.
  TryGetInt(SDK::LoadedGameData().general.sourceData, key, level, base::EOnNotFound::Warning, otherwise);
  return level;
}

auto SeasonResults() {
  return SDK::RunningCore().NotificationTracker()->GetNotifications<SDK::DivisionUpdateNotification>();
}

}  // namespace

DEFINE_FIELDS(ZarnDivisionNotificationsManager, ZarnBadgeUpdaterBase, m_divisionUpdate, m_divisionStartedPopupPrefab,
              m_divisionIntroductionPopupPrefab);

void ZarnDivisionNotificationsManager::OnStart() {
  if (!SDK::User::GetInstance()) return;
  ZarnBadgeUpdaterBase::OnStart();
  m_checkIfAnyDivisionSeasonIsStarted = CheckAnyDivisionSeasonIsStarted();
  // Set last. While m_level is still -1, OnNotifictaionsUpdated ignores every call, so
  // UpdatePendingNotification cannot await the season check before the task has been stored.
  m_level = LevelForDivisionPopups("levelShowDivisionPopup", 0);
}

// ---- The new season

bool ZarnDivisionNotificationsManager::CanShowDivisionStartedPopup() {
  const TitleNewsController* news = TitleNewsController::Instance();
  if (news && news->HomeBannerIsActive()) return false;
  // Reaching the level is enough here, whereas CanShowPopupDivision asks for more than its level.
  // With the fallbacks, 2 and 0, the first popup needs level 2 and the other level 1.
  return SDK::SignedInUser().ExperienceLevel() >= LevelForDivisionPopups("divisionPopupLevelUnlock", 2);
}

// Failures are logged and end the task normally. UpdatePendingNotification awaits it, and an
// exception passed on from here would cost the player the season's result too.
Task<> ZarnDivisionNotificationsManager::CheckAnyDivisionSeasonIsStarted() {
  const char* failure = "[Divisions] Error showing popup";
  try {
    while (!SDK::RunningCore().GameStateManager()->IsInMainMenu()) co_await base::MainQueue::NextFrame();
    co_await base::MainQueue::NextFrame();
    if (!CanShowDivisionStartedPopup() || TutorialUtils::OnFtue()) co_return;
    try {
      if (!SDK::SignedInUser().Division().Initialized()) co_await SDK::SignedInUser().Division().Init();
    } catch (const std::exception&) {
      // A failed Init does not stop the check: the season is still asked for below.
      Logger::LogException(std::current_exception(), "[Divisions] Error initializing divisions");
    }
    // From here on the outer handler reports this step instead of the popup.
    failure = "[Divisions] Failed to request if division season is active!";
    const bool isSeason = co_await SDK::SignedInUser().Division().IsDivisionSeasonActive();
    if (!isSeason || GetUserDivisionState() == SeasonState::SameSeason) co_return;
    // The last callback reports the popup as open from its creation until its close callback
    // empties m_baseDivisionsPopup.
    PopupQueue::Add(
        PopupQueue::Kind::Season, *this, [this] { ShowDivisionsPopup(); }, [this] { return !!m_baseDivisionsPopup; });
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "{}", failure);
  }
}

SeasonState ZarnDivisionNotificationsManager::GetUserDivisionState() {
  const SDK::User& user = SDK::SignedInUser();
  // A value that is absent or no string reads as empty, which means a first season. With "a"
  // stored and "b" as the present group, the season is new.
  const std::string last = user.GetCustomData(kLastDivisionGroupKey).As<std::string>().value_or("");
  if (last.empty()) return SeasonState::FirstSeason;
  return last == user.Division().GroupId() ? SeasonState::SameSeason : SeasonState::NewSeason;
}

// The group counts as seen only now: the player may have left the menu while the popup waited for its turn.
void ZarnDivisionNotificationsManager::ShowDivisionsPopup() {
  SDK::User& user = SDK::SignedInUser();
  // Read before the group is stored below; afterwards it would come out as SameSeason and the
  // wrong prefab would be chosen.
  const SeasonState state = GetUserDivisionState();
  if (state == SeasonState::SameSeason) {
    return Logger::LogWarning(
        "[ZarnDivisionNotificationsManager.ShowDivisionsPopup] Current User division is same season...");
  }
  // Without an initialized division there is no group to store, so the popup may come again at a
  // later check.
  if (user.Division().Initialized()) {
    base::Detach(user.SetCustomDataByKey(kLastDivisionGroupKey, user.Division().GroupId()));
  }
  const bool isFirst = state == SeasonState::FirstSeason;
  m_baseDivisionsPopup =
      engine::Copy(isFirst ? *m_divisionIntroductionPopupPrefab : *m_divisionStartedPopupPrefab, GetObject());
  m_baseDivisionsPopup->Setup(isFirst ? "" : ZarnLoc::GetDivisionName(user.Division().DivisionId()), [this] {
    // The reference is emptied first, so the popup counts as closed at once and a second call
    // finds nothing to destroy. The object itself lives on for 0.1, since this call comes from
    // inside its own Close.
    if (auto popup = std::exchange(m_baseDivisionsPopup, nullptr)) Destroy(popup->GetObject(), kSeasonPopupAfterlife);
  });
}

// ---- The last one

bool ZarnDivisionNotificationsManager::CanShowPopupDivision() const {
  return !TutorialUtils::OnFtue() && m_level < ZarnUtils::GetPlayerCurrentLevel() && !m_checkedNotifications;
}

void ZarnDivisionNotificationsManager::OnNotifictaionsUpdated(SDK::NotificationTracker&, ZarnBadge*) {
  if (m_level == -1 || !CanShowPopupDivision()) return;
  // Set before the task starts, so that further updates during its wait do not queue the result
  // again.
  m_checkedNotifications = true;
  base::Detach(UpdatePendingNotification());
}

Task<> ZarnDivisionNotificationsManager::UpdatePendingNotification() {
  if (!m_divisionUpdate) {
    co_return Logger::LogError(
        "[ZarnDivisionNotificationsManager.CheckPendingNotification] Division Update Notification Window is null...");
  }
  // Lets the popup of the new season enter the queue ahead of the result.
  co_await *m_checkIfAnyDivisionSeasonIsStarted;
  auto isOpen = [this] {
    const auto* reward = ZarnDivisionRewardsPopup::Instance();
    // The two windows count as one popup. The result is still fading out when its action opens the
    // reward, so there is no gap between them in which neither is shown.
    return m_divisionUpdate->IsBeingShown() || (reward && reward->IsBeingShown());
  };
  PopupQueue::Add(
      PopupQueue::Kind::Season, *this, [this] { CheckPendingNotification(); }, isOpen);
}

// Of several seasons the last one is shown.
void ZarnDivisionNotificationsManager::CheckPendingNotification() {
  const auto results = SeasonResults();
  if (results.empty()) return;
  ZarnDivisionPlayerUIView::SetLastSeenRank(0);
  // All are cleared, including the older ones that are never shown; otherwise they would turn up
  // at a later visit.
  for (const auto& result : results) base::Detach(result->ClearAsync());
  if (auto* badge = ZarnBadgeNewDivision::Instance()) base::Detach(badge->SetDivisionBadge("1"));
  // Held by value, because the callback below runs long after the list of results has gone.
  const auto last = results.back();
  m_divisionUpdate->OnDivisionChanges(last->previousDivisionId, last->newDivisionId, last->rank, [last] {
    auto* reward = ZarnDivisionRewardsPopup::Instance();
    if (reward && !last->previousReward.empty()) reward->Show(last->rank, last->newDivisionId);
  });
}

}  // namespace Kalvon::ZarnVorda
