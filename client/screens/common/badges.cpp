/*
 * Turns notifications, upgradeable cards and stored custom data into the numbers on the menu's
 * badges. For the tracker's badges an event only sets a flag and the next frame counts, so many
 * events in one frame cost a single count; the subclasses just say which types they accept. The
 * division and training camp badges read a number kept with the user and have methods that write
 * it. Both ways end in ShowCount.
 */
#include "client/screens/common/badges.h"

#include "client/app/menu/zarn_utils.h"
#include "client/screens/cards/card_collection_extensions.h"
#include "client/screens/common/feature_lock.h"
#include "client/tutorial/tutorial_utils.h"
#include "platform/base/json_tools.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/social/division.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

// Null as long as there is no core, so callers have to check it.
SDK::NotificationTracker* BadgeTracker() {
  const SDK::Core* core = SDK::Core::Instance();
  return core ? core->NotificationTracker() : nullptr;
}

void ShowCount(const Ref<ZarnBadge>& badge, int count) {
  // Only zero hides the badge. An unset badge is ignored.
  if (badge) count != 0 ? badge->Show(count) : badge->Hide();
}

// Custom data holds the number as a text.
void ShowStored(const Ref<ZarnBadge>& badge, const base::Value& stored, int whenAbsent = 0) {
  // A stored "3" shows 3, and a text that is no number counts as 0 and hides the badge. whenAbsent
  // applies only if nothing is stored.
  ShowCount(badge, stored.IsNone() ? whenAbsent : base::IntOf(stored).value_or(0));
}

}  // namespace

DEFINE_FIELDS(ZarnBadgeUpdaterBase, Component, m_badge);

void ZarnBadgeUpdaterBase::OnStart() {
  SDK::NotificationTracker* tracker = BadgeTracker();
  // Without a tracker at this point nothing is subscribed, so m_changed stays false and OnFrame
  // has no work.
  if (!tracker) return;
  OnNotifictaionsUpdated(*tracker, m_badge.Get());
  tracker->NotificationsUpdatedEvent.Add(*this, [this] { m_changed = true; });
}

void ZarnBadgeUpdaterBase::OnFrame() {
  // The flag is cleared before counting, so a change that arrives during the count is picked up in
  // the next frame.
  if (std::exchange(m_changed, false) && BadgeTracker()) OnNotifictaionsUpdated(*BadgeTracker(), m_badge.Get());
}

void ZarnBadgeCountingUpdater::OnNotifictaionsUpdated(SDK::NotificationTracker& tracker, ZarnBadge* badge) {
  ShowCount(badge,
            tracker.CountNotifications([this](const auto& notice) { return IsValidNotification(notice.Type()); }));
}

DEFINE_FIELDS(ZarnBadgeChallengesUpdater, ZarnBadgeUpdaterBase);

bool ZarnBadgeChallengesUpdater::IsValidNotification(std::string_view type) const {
  if (type != "DailyChallenges") return type == "Achievement";
  // Asked anew at each count; unlocking the feature shows on the badge once the tracker is next
  // counted.
  return ZarnUnlockThresholds::IsUnlocked("DailyChallenges");
}

DEFINE_FIELDS(ZarnBadgeNewCardsUpdater, ZarnBadgeUpdaterBase, m_cardUpgradeBadge);

void ZarnBadgeNewCardsUpdater::OnEnable() {
  SDK::User* user = SDK::User::GetInstance();
  if (!user) return;
  // The subscription lasts until OnDisable ends it. The direct call after it catches up with
  // whatever changed while the badge was disabled.
  m_userData = user->UserDataReceivedEvent.Add([this] { OnDeckUpdate(); });
  OnDeckUpdate();
}

void ZarnBadgeNewCardsUpdater::OnDeckUpdate() {
  const auto cards = CardCollectionExtensions::GetUpgradeableCards(SDK::SignedInUser().CardCollection());
  ShowCount(m_cardUpgradeBadge, static_cast<int>(cards.size()));
}

DEFINE_FIELDS(ZarnBadgeNewDivision, MonoSingleton, m_badge);

void ZarnBadgeNewDivision::OnStart() {
  // Hidden first, so nothing shows while the season is still unknown or if one of the checks below
  // ends the method.
  ShowCount(m_badge, 0);
  if (!SDK::User::GetInstance()) return;
  const base::Value& general = SDK::LoadedGameData().general.sourceData;
  // Must be read before CanCheckSeasonActive, which compares against it. With a value of 5, a
  // player at level 5 is refused and one at level 6 passes.
  TryGetInt(general, "levelShowDivisionPopup", m_level, base::EOnNotFound::Warning, 0);
  if (!CanCheckSeasonActive()) return;
  base::Detach(CheckSeasonActive());
}

bool ZarnBadgeNewDivision::CanCheckSeasonActive() const {
  return !TutorialUtils::OnFtue() && ZarnUtils::GetPlayerCurrentLevel() > m_level;
}

Task<> ZarnBadgeNewDivision::CheckSeasonActive() {
  try {
    m_seasonActive = co_await SDK::SignedInUser().Division().IsDivisionSeasonActive();
  } catch (const std::exception& failure) {
    // After a failure m_seasonActive remains false, which also keeps SetDivisionBadge from showing
    // anything.
    co_return Logger::LogError("[ZarnBadgeNewDivision.CheckSeasonActive] Failed with reason: {}", failure.what());
  }
  // The user is fetched again because he may be gone after the wait. A player with nothing stored
  // sees 1; a stored "0" keeps the badge hidden.
  const SDK::User* user = SDK::User::GetInstance();
  if (m_seasonActive && user) ShowStored(m_badge, user->GetCustomData(kNewDivisionBadge), 1);
}

// The value is stored in any season, but shown only in an active one. It is taken by value so that
// it outlives the wait. If storing throws, the badge stays as it was and the caller gets the
// exception.
Task<> ZarnBadgeNewDivision::SetDivisionBadge(std::string value) {
  co_await SDK::SignedInUser().SetCustomDataByKey(kNewDivisionBadge, value);
  if (m_seasonActive) ShowStored(m_badge, SDK::SignedInUser().GetCustomData(kNewDivisionBadge));  // it may be newer
}

DEFINE_FIELDS(ZarnBadgeTrainingCampFromCustomDataPulse, UIElement, m_badge);

void ZarnBadgeTrainingCampFromCustomDataPulse::OnEnable() {
  if (const SDK::User* user = SDK::User::GetInstance()) {
    ShowStored(m_badge, user->GetCustomData(kFirstTrainingCampBadge));
  }
}

void ZarnBadgeTrainingCampFromCustomDataPulse::SetFirstBadge(const std::string& value) {
  // Shown at once, without waiting for the value to be stored.
  ShowStored(m_badge, value);
  base::Detach(SDK::SignedInUser().SetCustomDataByKey(kFirstTrainingCampBadge, value));
}

void ZarnBadgeTrainingCampFromCustomDataPulse::ClaimFirstBadge() {
  // Only the first call writes "0". The flag lives in this object alone, so a new object writes
  // once more.
  if (!std::exchange(m_alreadyFirstClaimed, true)) SetFirstBadge("0");
}

DEFINE_FIELDS(ZarnBadgeAchievementsUpdater, ZarnBadgeUpdaterBase);

DEFINE_FIELDS(ZarnBadgeDailyChallengesUpdater, ZarnBadgeUpdaterBase);

DEFINE_FIELDS(ZarnBadgeNewsUpdater, ZarnBadgeUpdaterBase);

DEFINE_FIELDS(ZarnBadgeShopUpdater, ZarnBadgeUpdaterBase);

}  // namespace Kalvon::ZarnVorda
