#pragma once
// How a screen takes the notifications that the backend has left for the player. Each handler reports them where that
// is due, clears them, and then calls back, unless the owner has ended. After a failure nobody is called.

#include "client/engine.h"

namespace Kalvon::SDK {
struct ClanNotification;
class DeprecatedCardNotification;
struct DivisionRewardsNotification;
struct DivisionUpdateNotification;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

template <class... A>
using OnNotice = std::function<void(A...)>;
using OnAdvance = OnNotice<int /*current*/, int /*previous*/>;

// The first that is pending; the next call takes the next.
void HandlerNotificationPlayerLevelUp(const base::Lifetime& owner, OnAdvance action = {});
void HandlerNotificationPlayerRankUp(const base::Lifetime& owner, OnAdvance action = {});
void HandlerNotificationStadiumUnlock(const base::Lifetime& owner, OnAdvance action = {});
void HandlerNotificationDeprecatedCards(const base::Lifetime& owner,
                                        OnNotice<const SDK::DeprecatedCardNotification&> action);
// The player's clan is brought up to date first.
void HandlerNotificationClanNotification(const base::Lifetime& owner, OnNotice<const SDK::ClanNotification&> action);

// All that are pending, with one call after the last.
void HandlerNotificationPlayerInstall(const base::Lifetime& owner, OnNotice<> action = {});
void HandlerNotificationNewDailyChallenges(const base::Lifetime& owner, OnNotice<> action);

// All that are pending, with a call for each.
void HandlerNotificationFacebookReward(const base::Lifetime& owner,
                                       OnNotice<const std::string& /*id*/, const std::string& /*alias*/> action);
void HandlerNotificationDivisionUpdate(const base::Lifetime& owner,
                                       OnNotice<const SDK::DivisionUpdateNotification&> action);
// At once, and they stay until they are claimed.
void HandlerNotificationDivisionRewards(const OnNotice<const SDK::DivisionRewardsNotification&>& action);

}  // namespace Kalvon::ZarnVorda
