/*
 * Declares the views of a single friend and the callback type that ties them together. A row does
 * not know what its tap opens: whoever fills it passes a FriendAction, and the popup takes two
 * more for its own buttons. The views share the profile by pointer, except the card, which only
 * reads it during Show().
 */
#pragma once
// One friend: his row in the list, his card, and the choice of what to look at.

#include "client/app/core/singleton.h"

namespace Kalvon::SDK {
class PublicUser;
struct UserStatusOnline;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

using FriendAction = std::function<void(std::shared_ptr<SDK::PublicUser>)>;

class FriendListUIElement : public Component {
  DECLARE_FIELDS();

 public:
  // viewPopup is not called here, but at each tap on the row's button, with this same friendInfo.
  virtual void Show(std::shared_ptr<SDK::PublicUser> friendInfo, FriendAction viewPopup);
  virtual void SetStatusOnline(const SDK::UserStatusOnline* userStatusOnline);

 private:
  Ref<Text> m_alias, m_skillRating;
  Ref<Image> m_avatar, m_statusOnline;
  Ref<Button> m_inspectButton;
};

class ZarnFriendListUIElement : public FriendListUIElement {
  DECLARE_FIELDS();

 public:
  void Show(std::shared_ptr<SDK::PublicUser> friendInfo, FriendAction viewPopup) override;
  void SetStatusOnline(const SDK::UserStatusOnline* userStatusOnline) override;
  // Answers from the last SetStatusOnline() and asks no one anew; Show() sets it back to false.
  bool IsOnline() const { return m_isOnline; }

 private:
  Ref<Text> m_league, m_level;
  Ref<Image> m_onlineBadge;
  engine::Asset<Sprite> m_offlineBadgeSprite, m_onlineBadgeSprite;
  bool m_isOnline = false;
};

class FriendListProfileUIElement : public Component {
  DECLARE_FIELDS();

 public:
  void Show(const SDK::PublicUser& friendInfo);
  // Only hides the card; the texts and picture stay until the next Show() writes over them.
  void Close() { SetActive(false); }

 private:
  void OnWake() override;

  Ref<Text> m_alias, m_skillRating;
  Ref<Image> m_avatar;
  Ref<Button> m_closeButton;
};

// It stays open beneath what its buttons show.
class FriendOptionsPopupUI : public MonoSingleton<FriendOptionsPopupUI> {
  DECLARE_FIELDS();

 public:
  void Show(std::shared_ptr<SDK::PublicUser> friendInfo, FriendAction viewProfileAction,
            FriendAction viewCompareStatsAction);
  void Hide() { m_visualRoot->SetActive(false); }

 private:
  void OnSingletonAwake() override;

  Ref<Object> m_visualRoot;
  Ref<Button> m_closeBtn, m_viewProfileBtn, m_viewCompareStatBtn;
  Ref<Text> m_title;  // his name; may be absent
  // Held until the next Show() replaces it; Hide() does not let it go.
  std::shared_ptr<SDK::PublicUser> m_friendInfo;
  FriendAction m_viewProfileAction, m_viewCompareStatsAction;
};

}  // namespace Kalvon::ZarnVorda
