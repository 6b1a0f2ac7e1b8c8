#pragma once
// Tells both players of a new friendship: who has sent the link, and who has opened it.

#include "client/app/core/singleton.h"

namespace Kalvon::SDK {
class MenuState;
struct NewFriendNotification;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

// Whoever opens a friend's link sees his new friend, or reads why he has none.
void FollowFriendLinks(const SDK::MenuState& menu, const base::Lifetime& owner);

// One message names all of them.
class FriendListNotificationManager : public Component {
  DECLARE_FIELDS();

 protected:
  using Notifications = std::vector<std::shared_ptr<SDK::NewFriendNotification>>;

  virtual void Announce(const Notifications& cleared);

 private:
  void OnStart() override;
  Task<> OnNotificationsUpdatedEvent();

  bool m_working = false;
};

// A popup shows the last of them.
class ZarnFriendListNotificationManager : public FriendListNotificationManager {
  DECLARE_FIELDS();

  void Announce(const Notifications& cleared) override;
};

class ZarnNewFriendPopup : public MonoSingleton<ZarnNewFriendPopup> {
  DECLARE_FIELDS();

 public:
  Task<> SetContentAsync(std::string friendID);  // and shows it, once his profile has come
  void Show() { m_visualRoot->SetActive(true); }
  void Hide() { m_visualRoot->SetActive(false); }

 private:
  void OnSingletonAwake() override;

  Ref<Object> m_visualRoot;
  Ref<Text> m_friendName;
  Ref<Image> m_friendAvatar;
  Ref<Button> m_okButton;
};

}  // namespace Kalvon::ZarnVorda
