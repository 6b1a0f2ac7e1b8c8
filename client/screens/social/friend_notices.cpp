/*
 * Brings news of a new friend to the screen by two ways. A link that this player opens runs a
 * command, whose result leads to a popup or a message of failure. Friends who accepted this
 * player's invitation come as notifications, which are cleared first and announced afterwards.
 * Both ways end by refreshing the friend lists, and neither waits for those loads.
 */
#include "client/screens/social/friend_notices.h"

#include "client/app/core/app_core.h"
#include "client/screens/social/friend_list.h"
#include "client/screens/social/social_tools.h"
#include "client/ui/common/views.h"
#include "sdk/commands/friend_commands.h"
#include "sdk/core/core.h"
#include "sdk/core/menu_state.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/liveops/notifications/typed_notifications.h"
#include "sdk/user/public_user.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {
namespace {

void ShowNewFriend(std::string id) {
  base::Detach(Ref(ZarnNewFriendPopup::Instance())->SetContentAsync(std::move(id)));
}

void RefreshOpenLists() {
  for (FriendListController* list : engine::FindAll<FriendListController>()) list->Refresh();
}

}  // namespace

void FollowFriendLinks(const SDK::MenuState& menu, const base::Lifetime& owner) {
  auto& command = menu.Command<SDK::CommandAcceptFriendRequestDef>();
  // The request event brings the id, while the result brings only a code and a message. The two
  // handlers therefore share this string, and shared ownership keeps it alive after
  // FollowFriendLinks() has returned.
  const auto inviter = std::make_shared<std::string>();  // commands run one after the other
  command.OnAcceptFriendRequestRequest.Add(owner, [inviter](const std::string& id) { *inviter = id; });
  command.OnAcceptFriendRequestResult.Add(owner, [inviter](SDK::ResponseCode code, const std::string& message) {
    if (!SDK::IsSuccess(code)) return SocialTools::TellFailure(message);
    ShowNewFriend(*inviter);
    RefreshOpenLists();
  });
}

DEFINE_FIELDS(FriendListNotificationManager, Component);

void FriendListNotificationManager::OnStart() {
  auto pass = [this] { base::Detach(OnNotificationsUpdatedEvent()); };
  SDK::RunningCore().NotificationTracker()->NotificationsUpdatedEvent.Add(*this, pass);
  // Notifications that came before the subscription raise no event for it, so the first look is
  // made by hand.
  pass();
}

Task<> FriendListNotificationManager::OnNotificationsUpdatedEvent() {
  // This is a copy of the list with shared ownership, so the notifications can still be announced
  // after the tracker has been told to clear them.
  const Notifications pending =
      SDK::RunningCore().NotificationTracker()->GetNotifications<SDK::NewFriendNotification>();
  // Each ClearAsync() below can suspend this method, and the event may come again meanwhile.
  // Without m_working a second run could find notifications not yet cleared and announce them
  // twice.
  if (m_working || pending.empty()) co_return;
  m_working = true;
  // Lowers the flag on every way out, exceptions included; left raised, it would turn away all
  // later notifications.
  base::OnExit done([this] { m_working = false; });
  try {
    Logger::Log("Friend notifications: ");
    for (const auto& notification : pending) {
      Logger::Log("{}", notification->ToLoggableString());
      co_await notification->ClearAsync();
    }
    Announce(pending);
    RefreshOpenLists();
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Error while refreshing friend request notifications!");
  }
}

void FriendListNotificationManager::Announce(const Notifications& cleared) {
  std::string message = "Friend(s)";
  // With the aliases Ann and Bob the player reads "Friend(s) Ann Bob have accepted your friend
  // invitation request."
  for (const auto& notification : cleared) message += " " + notification->friendAlias;
  SocialTools::ShowSimplePopUp(message + " have accepted your friend invitation request.");
}

DEFINE_FIELDS(ZarnFriendListNotificationManager, FriendListNotificationManager);

void ZarnFriendListNotificationManager::Announce(const Notifications& cleared) {
  // back() needs at least one element; OnNotificationsUpdatedEvent() has already left when there
  // is none.
  ShowNewFriend(cleared.back()->friendId);
}

DEFINE_FIELDS(ZarnNewFriendPopup, MonoSingleton, m_visualRoot, m_friendName, m_friendAvatar, m_okButton);

void ZarnNewFriendPopup::OnSingletonAwake() {
  OnTap(m_okButton, *this, [this] { Hide(); });
}

Task<> ZarnNewFriendPopup::SetContentAsync(std::string friendID) {
  if (friendID.empty()) co_return;
  const std::shared_ptr<SDK::PublicUser> profile = SocialTools::PlayerOf(friendID);
  co_await profile->GetUserDataFromPlayFab();
  // An id still empty after the load means that no profile came, and the popup is left as it was.
  // Show() comes last, so that it opens with the new name and picture in place.
  if (profile->PlayFabId().empty()) co_return;
  m_friendAvatar->sprite = UnityCore::Instance()->GetProfileIcon(profile.get());
  SocialTools::ShowWritten(m_friendName, profile->Alias());
  Show();
}

}  // namespace Kalvon::ZarnVorda
