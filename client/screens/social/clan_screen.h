#pragma once
// The game's screen of one clan. While the player joins or leaves it is closed, and the clan page shows that it waits.

#include "client/screens/social/clan_inspect.h"

namespace Kalvon::ZarnVorda {

class ZarnClanInspectUI : public ClanInspectUI {
  DECLARE_FIELDS();

 public:
  static inline bool IsLoading = false;  // a join or a leave is under way

  Task<> ShowAsync(std::shared_ptr<SDK::Clan> clan, OnShown onCompleteShow = {},
                   std::function<void()> onException = {}) override;
  void JoinClan() override;
  void QuitClan() override;
  void InviteClan() override;

  void ShowPinnedMessagePopup() { m_pinnedMessagePopup->SetActive(true); }
  void ClosePinnedMessagePopup() { m_pinnedMessagePopup->SetActive(false); }

  void OnShowContent() override;
  void OnHideContent() override;
  std::string GetTitle() override;

 private:
  void OnSingletonAwake() override;
  void OnSingletonDestroy() override { IsLoading = false; }

  Task<> OnShow() override;
  void FillDataClan(std::shared_ptr<SDK::Clan> clan) override;
  void FillClanUserMember(bool isMemberOfTheClan) override;
  void ShowAdminButtons();
  void OnClickQuit();
  void OnClickSettings();

  void BeginLoading();
  void EndLoadingWith(const std::string& message);

  Task<> JoinClanAsync() override;
  void OnJoinClan() override { BeginLoading(); }
  void OnJoinClanFailed(const std::string& error) override { EndLoadingWith(error); }
  void OnQuitClan() override { BeginLoading(); }
  void OnQuitClanFailed(const std::string& error) override;
  using ClanInspectUI::OnQuitClanSuccess;
  void OnQuitClanSuccess(SDK::Clan& clan) override;

  void OnShowPleaseWait() override;
  void OnHidePleaseWait() override;

  Ref<Button> m_messageBtn, m_settingsBtn, m_closePinnedPopup;
  Ref<Object> m_pinnedMessagePopup;
  Ref<Rect> m_membersScrollView;  // makes room for a member's buttons
  Vec2 m_sizeDeltaMembersScrollView{0, -180}, m_anchoredPositionMembersScrollView{0, -90};
  Ref<Text> m_clanTypeLocalize, m_clanTrophies, m_clanLocationLocalize, m_clanTag;
  NavigationLock m_navigationLock;
  bool m_isWaiting = false;
};

}  // namespace Kalvon::ZarnVorda
