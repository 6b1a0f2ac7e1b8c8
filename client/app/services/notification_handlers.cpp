/*
 * Takes the player's pending notices from the core's tracker, clears them and passes them to a
 * screen's callback. The public handlers choose the type and the arguments; the work is done by
 * HandleAdvance for level, rank and stadium, by HandleClanNotice for clans, and by ClearEach for
 * the other types cleared here. These run detached, so a handler can return before its callback is
 * made. WhileAlive wraps the callbacks that may come late; division rewards are passed on
 * directly.
 */
#include "client/app/services/notification_handlers.h"

#include "sdk/analytics/analytics.h"
#include "sdk/core/core.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/liveops/notifications/typed_notifications.h"
#include "sdk/liveops/progression/daily_challenges.h"
#include "sdk/social/social_notifications.h"
#include "sdk/user/deprecated_cards.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

template <class T>
using Notices = std::vector<std::shared_ptr<T>>;

// The list is empty when there is no core or no tracker. A list with something in it therefore
// proves that the core exists, and callers rely on that when they dereference it.
template <class T>
Notices<T> Pending() {
  const SDK::Core* core = SDK::Core::Instance();
  return core && core->NotificationTracker() ? core->NotificationTracker()->GetNotifications<T>() : Notices<T>{};
}

// Holds only a token that can expire, so it doesn't keep the owner alive, and tests it at the
// moment of the call, after all the waiting. An empty action is skipped too; calling an empty
// std::function would throw.
template <class... A>
OnNotice<A...> WhileAlive(const base::Lifetime& owner, OnNotice<A...> action) {
  return [life = owner.Token(), action](A... arguments) {
    if (action && !life.expired()) action(arguments...);
  };
}

// One after the other; it ends with the core.
template <class T, class Then>
Task<> ClearEach(SDK::Core& core, Notices<T> notices, Then then) {
  // The list is the routine's own copy, so the notices live through the waits. If clearing one
  // throws, those after it stay pending and get no call.
  for (const auto& notice : notices) {
    if (!core.NotificationTracker()->TryGetNotification(notice->ID())) continue;  // another run has taken it
    co_await notice->ClearAsync();
    then(*notice);
  }
}

template <class T, class Then>
void ClearAndCall(Notices<T> notices, Then then) {
  if (!notices.empty()) base::Detach(ClearEach(*SDK::Core::Instance(), std::move(notices), std::move(then)));
}

// Clearing one asks for the next run, which would overtake it: they come one at a time.
template <class T, class Report>
Task<> HandleAdvance(SDK::Core& core, OnAdvance action, Report report) {
  // Each notice type has its own flag, since this is a template: a level-up under way doesn't hold
  // back a rank-up.
  static bool s_isAtWork = false;
  const Notices<T> pending = Pending<T>();
  if (s_isAtWork || pending.empty()) co_return;
  {
    s_isAtWork = true;
    // Also resets the flag when clearing throws; otherwise no notice of this type would be handled
    // again.
    base::OnExit done([] { s_isAtWork = false; });
    const std::shared_ptr<T> first = pending.front();
    // The report goes out before the clearing and the callback after it, so a failed clearing
    // leaves the report sent and the screen not called.
    report(first->current, first->previous);
    co_await first->ClearAsync();
    action(first->current, first->previous);
  }
  // Raised after the block has ended, when the flag is down again, or the next run would turn back
  // at once. The count dates from before the clearing: with three pending, the first is done and
  // two remain to be asked for.
  if (pending.size() > 1) core.NotificationTracker()->NotificationsUpdatedEvent.Raise();
}

template <class T, class Report>
void StartAdvance(const base::Lifetime& owner, OnAdvance action, Report report) {
  if (SDK::Core* core = SDK::Core::Instance()) {
    base::Detach(HandleAdvance<T>(*core, WhileAlive(owner, std::move(action)), report));
  }
}

// These are still pending while their clan is fetched, and may not be handled twice.
std::set<const SDK::ClanNotification*> s_clanNoticesInHand;

Task<> HandleClanNotice(SDK::Core& core, std::shared_ptr<SDK::ClanNotification> notice,
                        OnNotice<const SDK::ClanNotification&> action) {
  // The set is keyed by the notice's address. The shared pointer held here keeps that address from
  // being reused until the entry is erased.
  if (!s_clanNoticesInHand.insert(notice.get()).second) co_return;
  base::OnExit release([&] { s_clanNoticesInHand.erase(notice.get()); });
  if (notice->resetClan) core.User()->ResetClan();  // first, since a reload that finds no clan leaves the record alone
  // The clan is fetched before the notice is cleared, so a failed fetch leaves it pending for
  // another try.
  if (notice->resetClan || notice->reloadClan) co_await core.User()->RefreshClanAsync();
  co_await notice->ClearAsync();
  // If the player was removed from one clan and has since joined another, the refresh finds the
  // new one. The old notice is then cleared without a call.
  const bool isOld = notice->resetClan && core.User()->HasClan();  // he has joined one since
  if (!isOld) action(*notice);
}

}  // namespace

void HandlerNotificationPlayerLevelUp(const base::Lifetime& owner, OnAdvance action) {
  StartAdvance<SDK::PlayerLevelUpNotification>(owner, action, [](int current, int previous) {
    const int experience = SDK::SignedInUser().Experience();
    SDK::Analytics::SendPlayerImprove(SDK::Analytics::ImproveType::Levelup, current, experience, previous);
  });
}

void HandlerNotificationPlayerRankUp(const base::Lifetime& owner, OnAdvance action) {
  // The rank report takes the previous value first, the reverse of the callback's order.
  StartAdvance<SDK::PlayerRankUpNotification>(
      owner, action, [](int current, int previous) { SDK::Analytics::SendSkillRatingGained(previous, current); });
}

void HandlerNotificationStadiumUnlock(const base::Lifetime& owner, OnAdvance action) {
  StartAdvance<SDK::StadiumUnlockNotification>(owner, action,
                                               [](int current, int) { SDK::Analytics::SendStadiumUnlock(current); });
}

void HandlerNotificationDeprecatedCards(const base::Lifetime& owner,
                                        OnNotice<const SDK::DeprecatedCardNotification&> action) {
  auto pending = Pending<SDK::DeprecatedCardNotification>();
  // Only the first is cleared; the rest wait for later calls.
  if (pending.size() > 1) pending.resize(1);
  ClearAndCall(pending, WhileAlive(owner, action));
}

void HandlerNotificationClanNotification(const base::Lifetime& owner, OnNotice<const SDK::ClanNotification&> action) {
  const auto pending = Pending<SDK::ClanNotification>();
  if (pending.empty()) return;
  base::Detach(HandleClanNotice(*SDK::Core::Instance(), pending.front(), WhileAlive(owner, action)));
}

void HandlerNotificationPlayerInstall(const base::Lifetime& owner, OnNotice<> action) {
  const auto pending = Pending<SDK::PlayerInstallNotification>();
  // The lambda keeps its own list to recognise the last notice by its address: with three pending,
  // the first two are cleared silently and the third makes the call.
  ClearAndCall(pending, [pending, call = WhileAlive(owner, action)](const auto& notice) {
    if (&notice == pending.back().get()) call();
  });
}

void HandlerNotificationNewDailyChallenges(const base::Lifetime& owner, OnNotice<> action) {
  const SDK::Core* core = SDK::Core::Instance();
  if (!core || !core->DailyChallenges()) return;
  base::Detach(core->DailyChallenges()->ShowNotification(WhileAlive(owner, action)));
}

void HandlerNotificationFacebookReward(const base::Lifetime& owner,
                                       OnNotice<const std::string&, const std::string&> action) {
  ClearAndCall(Pending<SDK::FacebookRewardNotification>(), [call = WhileAlive(owner, action)](const auto& notice) {
    call(notice.acceptorPlayerId, notice.acceptorPlayerAlias);
  });
}

void HandlerNotificationDivisionUpdate(const base::Lifetime& owner,
                                       OnNotice<const SDK::DivisionUpdateNotification&> action) {
  ClearAndCall(Pending<SDK::DivisionUpdateNotification>(), WhileAlive(owner, action));
}

void HandlerNotificationDivisionRewards(const OnNotice<const SDK::DivisionRewardsNotification&>& action) {
  // The action runs before this returns and nothing is awaited, so no owner is needed to guard it.
  for (const auto& notice : SDK::DivisionRewardsNotification::FindPending()) action(*notice);
}

}  // namespace Kalvon::ZarnVorda
