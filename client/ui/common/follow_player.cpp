/*
 * Runs a page's fill function on each user data event while the page is active; without a user,
 * nothing is subscribed.
 */
#include "client/ui/common/follow_player.h"

#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

void FollowPlayer(const base::Lifetime& owner, Ref<Object> page, std::function<void()> fill) {
  SDK::User* user = SDK::User::GetInstance();
  if (!user) return;
  user->UserDataReceivedEvent.Add(owner, [page = std::move(page), fill = std::move(fill)] {
    if (page && page->ActiveInScene()) fill();
  });
}

}  // namespace Kalvon::ZarnVorda
