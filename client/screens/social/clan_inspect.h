/*
 * Declares the screen for one clan as a fixed sequence with hooks. The base class owns the order
 * of the steps, the clan on screen and the last action, and a subclass supplies what is seen at
 * each step. It is also popup content, so a popup container can show and hide it through the
 * IPopupContent methods.
 */
#pragma once
// One clan with its members, and the way into it and out of it. This file has the sequences and the plain screen; the
// game's is in clan_screen.h.
//
//   base::Detach(ClanInspectBaseUI::Instance()->ShowAsync(clan));

#include "client/app/core/singleton.h"
#include "client/ui/popups/popup_container.h"

namespace Kalvon::SDK {
class Clan;
struct ClanNotification;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

class ClanInfoUI;
class ClanMembersUIController;

class ClanInspectBaseUI : public MonoSingleton<ClanInspectBaseUI>, public IPopupContent {
  DECLARE_FIELDS();

 public:
  enum class TypeClanAction { None, Join, Quit, Kicked };
  using OnShown = std::function<void(SDK::Clan&)>;

  // It is shown whatever fails meanwhile. For the record that is on the screen already nobody is called.
  virtual Task<> ShowAsync(std::shared_ptr<SDK::Clan> clan, OnShown onCompleteShow = {},
                           std::function<void()> onException = {});
  virtual void Hide();
  // The visual root's active state is the one record of being shown; OnShowContent and
  // OnHideContent change it.
  bool IsBeingShown() const { return m_visualRoot->ActiveSelf(); }

  virtual void JoinClan();
  virtual void QuitClan();
  bool IsLastClanAction(const SDK::Clan* clan, TypeClanAction action) const;

  void UpdatedView();
  void UpdatedView(const SDK::ClanNotification& notification);
  void SetForceUpdateMembers(bool force);
  void UpdateMembers(std::function<void()> onException = {});

  Rect* GetRectTransform() override { return m_visualRoot->GetRect(); }
  void OnShowContent() override { m_visualRoot->SetActive(true); }
  void OnHideContent() override { m_visualRoot->SetActive(false); }
  std::string GetTitle() override { return "League"; }
  bool IsPopupContent() override { return m_isPopup; }

 protected:
  // Called by ShowAsync before OnShow, on the first showing after a Hide.
  virtual void OnInitialize() {}
  // An override that waits should compare m_clan with its own copy afterwards, as ClanInspectUI
  // does, since the screen may have been hidden or given another clan. Throwing doesn't end the
  // showing.
  virtual Task<> OnShow() = 0;
  virtual void OnFinishShow() = 0;
  // Called on showing and again on each refresh of the shown clan, so it must be fit to run
  // repeatedly on the same record.
  virtual void FillDataClan(std::shared_ptr<SDK::Clan> clan) = 0;
  // Gets the final word on membership once the member list has been handled.
  virtual void FillClanUserMember(bool isMemberOfTheClan) = 0;

  virtual Task<> JoinClanAsync();
  virtual void OnJoinClan() = 0;
  virtual void OnJoinClanFailed(const std::string& error) = 0;
  virtual void OnJoinClanSuccess() = 0;

  Task<> QuitClanAsync();
  virtual void OnQuitClan() = 0;
  virtual void OnQuitClanFailed(const std::string& error) = 0;
  // Called after the player's own request succeeded. ClanInspectUI refreshes the player's clan and
  // then calls the overload without a clan.
  virtual void OnQuitClanSuccess(SDK::Clan& clan) = 0;  // he has left
  // Called directly for a notification with resetClan, so an override can't rely on OnQuitClan
  // having run before it.
  virtual void OnQuitClanSuccess() = 0;                 // he is out, in whatever way

  void SetLastClanAction(const SDK::Clan* clan, TypeClanAction action);

  Ref<Object> m_visualRoot;
  Ref<ClanMembersUIController> m_clanMembersController;
  bool m_isPopup = true;
  // Null while nothing is shown. It also tells a waiting ShowAsync whether it is still current, so
  // changing it ends that call.
  std::shared_ptr<SDK::Clan> m_clan;

 private:
  void RefreshShownClan();

  bool m_init = false;
  TypeClanAction m_lastClanAction = TypeClanAction::None;
  // An id instead of a pointer, so the last action can still be asked about after the record
  // itself is gone.
  std::string m_idLastClanAction;
};

class ClanInspectUI : public ClanInspectBaseUI {
  DECLARE_FIELDS();

 public:
  void Hide() override;
  virtual void InviteClan();  // always into the player's own clan

  Button* QuitButton() const { return m_quitBtn.Get(); }
  Button* JoinButton() const { return m_joinBtn.Get(); }
  Button* InviteButton() const { return m_inviteBtn.Get(); }

 protected:
  void OnSingletonAwake() override;
  Task<> OnShow() override;
  // Takes down the waiting message that OnShow put up, which is why the two belong together in a
  // subclass.
  void OnFinishShow() override { OnHidePleaseWait(); }
  void FillDataClan(std::shared_ptr<SDK::Clan> clan) override;
  void FillClanUserMember(bool isMemberOfTheClan) override;

  void OnJoinClan() override { OnShowPleaseWait(); }
  void OnJoinClanFailed(const std::string& error) override;
  void OnJoinClanSuccess() override;
  void OnQuitClan() override { OnShowPleaseWait(); }
  void OnQuitClanFailed(const std::string& error) override;
  void OnQuitClanSuccess(SDK::Clan& clan) override;
  void OnQuitClanSuccess() override;

  virtual void OnShowPleaseWait();
  virtual void OnHidePleaseWait();

  Ref<Button> m_quitBtn, m_joinBtn, m_inviteBtn;
  Ref<ClanInfoUI> m_clanInfoUI;
};

}  // namespace Kalvon::ZarnVorda
