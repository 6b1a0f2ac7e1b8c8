/*
 * Keeps a list of friends with a row for each, and leaves the steps of loading, sorting, status
 * and inviting to virtual hooks that a derived panel can replace. A load is framed by
 * OnStartLoadingFriendList and OnFinishLoadingFriendList, and adding a friend passes through the
 * same pair unless its own hooks are overridden. The derived panel replaces both, and adds its own
 * sorting and separate content for online and offline rows.
 */
#pragma once
// The player's friends, and the ways to invite more. The menu has one panel of them:
//
//   engine::FindFirst<ZarnFriendsPanelUI>(true)->Show();

#include "client/screens/social/online_poll.h"

namespace Kalvon::SDK {
class PublicUser;
}

namespace Kalvon::ZarnVorda {

class FriendListUIElement;
class LoadingBall;

// Loads its list whenever it is enabled.
class FriendListController : public Component {
  DECLARE_FIELDS();

 public:
  enum class FriendsSorting { None, SkillRating };

  // Returns at once, with the load still under way; a caller that needs the new list must await
  // RefreshFriendList() instead.
  void Refresh() { base::Detach(RefreshFriendList()); }
  Task<> RefreshFriendList();
  // Zero is kept for "no load", so a load that runs must carry another number.
  bool IsFetchingData() const { return m_runningLoad != 0; }

  virtual void InviteFriend();  // by a link
  Task<> InviteFriendFacebook();
  Task<> AddFriend();

 protected:
  struct Friend {
    std::string id;
    std::shared_ptr<SDK::PublicUser> profile;  // empty of values when it could not be loaded
  };
  using Friends = std::vector<Friend>;

  void OnWake() override;
  void OnEnable() override;
  void OnFrame() override;
  // Runs at every disabling, whether or not a load is under way, so an override must bear a finish
  // that had no start.
  void OnDisable() override { OnFinishLoadingFriendList(false); }

  virtual void Initialize();
  virtual void SortFriends(Friends& friends) const;
  virtual void SetStatusOnline(FriendListUIElement& row, const SDK::UserStatusOnline* status);
  virtual void ClearRows();
  void ShareInvitation(const std::string& subject);

  virtual void OnStartLoadingFriendList();
  virtual void OnFinishLoadingFriendList(bool error);
  virtual void OnStartInviteFriendFacebook() {}
  virtual void OnEndInviteFriendFacebook() {}
  virtual void OnStartAddFriend() { OnStartLoadingFriendList(); }
  virtual void OnFinishAddFriend(bool error) { OnFinishLoadingFriendList(error); }

  Ref<Object> m_friendsRoot;
  Ref<Button> m_addFriendFBButton;
  // One id can have only one row here. Walking the map goes by id, not in the order that
  // SortFriends gives.
  std::map<std::string, Ref<FriendListUIElement>> m_friendListUIElements;  // by player id

 private:
  Task<Friends> LoadFriends();
  void BuildRows(Friends friends);
  void ShowOwnPlace(const Friends& friends);

  Ref<FriendListUIElement> m_friendListUIElementPrefab;
  Ref<Button> m_addFriendButton;
  Ref<Object> m_root;
  Ref<Text> m_ownPlace;  // optional: where the player's trophies put him among them
  FriendsSorting m_sortFriendsBy = FriendsSorting::None;
  OnlineStatusPoll m_onlineStatus;
  int m_loads = 0, m_runningLoad = 0;
};

// In two groups: who is online, and who is not.
class ZarnFriendsPanelUI : public FriendListController {
  DECLARE_FIELDS();

 public:
  // The base keeps its own sorting choice private, so the panel has a separate one.
  enum class ZarnFriendsSorting { None, SkillRatingDesc, Name };

  void Show();
  void Hide() { SetActive(false); }
  void InviteFriend() override;

 private:
  void OnWake() override;
  void OnEnable() override;
  void OnFrame() override;

  void SortFriends(Friends& friends) const override;
  void SetStatusOnline(FriendListUIElement& row, const SDK::UserStatusOnline* status) override;
  void ClearRows() override;
  void SetTitles();
  void SetLoadingState(bool state);

  // Covers adding a friend too, since OnStartAddFriend() is not overridden and leads here.
  void OnStartLoadingFriendList() override { SetLoadingState(true); }
  void OnFinishLoadingFriendList(bool error) override;
  void OnStartInviteFriendFacebook() override;
  void OnEndInviteFriendFacebook() override;

  Ref<Object> m_onlineContent, m_offlineContent, m_noFriends, m_inputBlocker;
  Ref<Button> m_closeBtn, m_inviteMultiFriendButton;
  Ref<Text> m_onlineTitle, m_offlineTitle;
  Ref<LoadingBall> m_loading;
  ZarnFriendsSorting m_zarnSortFriendsBy = ZarnFriendsSorting::None;
};

}  // namespace Kalvon::ZarnVorda
