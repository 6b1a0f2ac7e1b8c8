/*
 * Runs the showing, joining and leaving of one clan, with the steps that differ between screens
 * left to virtual hooks. ShowAsync stores the clan in m_clan, then loads and fills, and after its
 * waits compares m_clan with its own copy to learn whether it is still wanted. Joining and leaving
 * send the request through the signed-in player and read the result from the clan record.
 * Notifications end in the same success hooks or in a refresh. ClanInspectUI fills the hooks with
 * buttons, a waiting message and moves to the clan page.
 */
#include "client/screens/social/clan_inspect.h"

#include "client/screens/social/card_requests.h"
#include "client/screens/social/clan_cards.h"
#include "client/screens/social/clan_hub.h"
#include "client/screens/social/clan_members.h"
#include "client/screens/social/donation_list.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/response_popup.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/social/clan.h"
#include "sdk/social/signed_in.h"
#include "sdk/social/social_notifications.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ClanInspectBaseUI, MonoSingleton, m_visualRoot, m_clanMembersController, m_isPopup,
              &ClanInspectBaseUI::Hide);

// ---- Showing

Task<> ClanInspectBaseUI::ShowAsync(std::shared_ptr<SDK::Clan> clan, OnShown onCompleteShow,
                                    std::function<void()> onException) {
  // Taken before the container is asked to show the content, since IsBeingShown reads the current
  // state of the visual root.
  const bool wasShown = IsBeingShown();
  PopupContainerBaseUI* container = PopupContainerBaseUI::Instance();
  if (container && !wasShown) container->Show(*this);
  // OnInitialize runs once per opening: the flag is set here and Hide clears it, so switching to
  // another clan on an open screen doesn't run it again.
  if (!std::exchange(m_init, true)) OnInitialize();
  if (wasShown && clan == m_clan) co_return;
  SetLastClanAction(clan.get(), TypeClanAction::None);
  // Set before the first wait, so that a later ShowAsync or a Hide can be noticed by the
  // comparisons below.
  m_clan = clan;

  // Loading and filling have separate try blocks, so a failure in OnShow still lets the data be
  // filled. If both fail, onException is called twice.
  try {
    co_await OnShow();
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "[ClanInspectBaseUI.ShowAsync] OnShow() Failed ");
    RunIfSet(onException);
  }
  if (m_clan != clan) co_return;  // hidden meanwhile, or another one is on its way
  try {
    FillDataClan(clan);
    co_await m_clanMembersController->ShowMembersAsync(clan);
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "[ClanInspectBaseUI.InitializeAsync] Failed");
    RunIfSet(onException);
  }
  if (m_clan != clan) co_return;
  // FillDataClan may have set a first answer; this one comes after the member list has had its
  // chance to load.
  FillClanUserMember(m_clanMembersController->IsUserMemberOfThisClan());
  OnShowContent();
  OnFinishShow();
  if (onCompleteShow) onCompleteShow(*clan);
}

// Clearing m_clan also stops a ShowAsync that is still waiting: it finds another value than its
// own and returns before it can bring the content back.
void ClanInspectBaseUI::Hide() {
  OnHideContent();
  m_clanMembersController->CleanClanMembers();
  m_clan = nullptr;
  m_init = false;
  SocialTools::CloseContainer(*this);
}

// ---- Joining and leaving

void ClanInspectBaseUI::SetLastClanAction(const SDK::Clan* clan, TypeClanAction action) {
  m_idLastClanAction = clan ? clan->Id() : "";
  m_lastClanAction = action;
}

// Compares ids, not objects, so another record of the same clan matches. A null clan counts as a
// blank id, here and in SetLastClanAction.
bool ClanInspectBaseUI::IsLastClanAction(const SDK::Clan* clan, TypeClanAction action) const {
  return m_idLastClanAction == (clan ? clan->Id() : "") && m_lastClanAction == action;
}

void ClanInspectBaseUI::JoinClan() { base::Detach(JoinClanAsync()); }

Task<> ClanInspectBaseUI::JoinClanAsync() {
  // This copy keeps the record alive across the request and lets its message be read afterwards,
  // even if Hide has cleared m_clan meanwhile.
  const std::shared_ptr<SDK::Clan> clan = m_clan;
  if (!clan) co_return;
  OnJoinClan();
  SetLastClanAction(clan.get(), TypeClanAction::Join);
  auto logIds = [&] {
    Logger::Log("Core.Instance.User?.Clan?.Id {}, m_clan.id {}", SDK::SignedIn::ClanId(), clan->Id());
  };
  try {
    logIds();
    co_await SDK::SignedIn::Player().JoinClan(clan);
    logIds();
    // The request can finish without an exception and still be refused, so the record decides. A
    // refusal and an exception both go on to OnJoinClanFailed.
    if (clan->ActionIsOk()) co_return OnJoinClanSuccess();
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "[ClanInspectBaseUI.JoinClanAsync] Failed");
  }
  OnJoinClanFailed(clan->Message());
}

void ClanInspectBaseUI::QuitClan() {
  base::Detach(QuitClanAsync(), [](std::exception_ptr failure) {
    Logger::LogException(failure, "[ClanInspectBaseUI.QuitClan] Failed");
  });
}

Task<> ClanInspectBaseUI::QuitClanAsync() {
  SetLastClanAction(m_clan.get(), TypeClanAction::Quit);
  OnQuitClan();
  // Taken before the request, because leaving can change which clan the player has, while the
  // result and the message are read from the one he left.
  const std::shared_ptr<SDK::Clan> own = SDK::SignedIn::OwnClan();
  try {
    co_await SDK::SignedIn::Player().LeaveClan();
    if (own->ActionIsOk()) co_return OnQuitClanSuccess(*own);
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "[ClanInspectBaseUI.QuitClanAsync] Failed ");
  }
  OnQuitClanFailed(base::IsBlank(own->Message()) ? "Quit failed" : own->Message());
}

// ---- Changes from outside

void ClanInspectBaseUI::SetForceUpdateMembers(bool force) { m_clanMembersController->ForceUpdateMembers = force; }

void ClanInspectBaseUI::UpdateMembers(std::function<void()> onException) {
  // The flag must be set first: the controller's UpdatedView does nothing without it.
  SetForceUpdateMembers(true);
  base::Detach(m_clanMembersController->UpdatedView(), [onException](std::exception_ptr) { RunIfSet(onException); });
}

void ClanInspectBaseUI::UpdatedView() {
  // The player's own clan may now be held in a different object, so the screen moves to that one
  // before refreshing.
  if (m_clan && m_clan->Id() == SDK::SignedIn::ClanId()) m_clan = SDK::SignedIn::OwnClan();
  RefreshShownClan();
}

void ClanInspectBaseUI::RefreshShownClan() {
  // The clan page is refreshed even when no clan is being inspected.
  if (ClanHubUI* hub = ClanHubUI::Instance()) hub->UpdateView();
  if (!m_clan) return;
  FillDataClan(m_clan);
  UpdateMembers();
}

// A reset comes before everything else. Without a reload, the notification matters if it concerns
// the clan on screen. With one, GROUP_PLAYER_JOINED carrying the player's own id counts as a
// successful join, while the same kind with another member's id just refreshes.
void ClanInspectBaseUI::UpdatedView(const SDK::ClanNotification& notification) {
  using enum SDK::ClanNotification::TypeNotification;
  if (notification.resetClan) return OnQuitClanSuccess();  // he has left, was removed, or the clan is no more
  if (!notification.reloadClan) {
    if (m_clan && IsBeingShown() && notification.groupId == m_clan->Id()) RefreshShownClan();
  } else if (notification.kind == GROUP_PLAYER_JOINED && SocialTools::IsOwnId(notification.playfabId)) {
    OnJoinClanSuccess();
  } else {
    UpdatedView();
  }
}

// ---- The plain screen

DEFINE_FIELDS(ClanInspectUI, ClanInspectBaseUI, m_quitBtn, m_joinBtn, m_inviteBtn, m_clanInfoUI);

void ClanInspectUI::OnSingletonAwake() {
  OnTap(m_quitBtn, *this, [this] { QuitClan(); });
  OnTap(m_joinBtn, *this, [this] { JoinClan(); });
  OnTap(m_inviteBtn, *this, [this] { InviteClan(); });
}

void ClanInspectUI::Hide() {
  ClanInspectBaseUI::Hide();
  m_joinBtn->SetActive(false);
  m_quitBtn->SetActive(false);
}

Task<> ClanInspectUI::OnShow() {
  const std::shared_ptr<SDK::Clan> clan = m_clan;
  // Hidden until the members are there, and it stays hidden if loading them throws, because the
  // line that may show it is then skipped.
  SetShown(m_inviteBtn, false);
  if (clan->ClanMembers().empty()) co_await SocialTools::LoadMembers(clan);
  // The load may have outlasted this clan's turn on the screen, and its buttons and waiting
  // message must not touch the next one.
  if (m_clan != clan) co_return;
  SetShown(m_inviteBtn, clan->IsAdmin());
  OnShowPleaseWait();
}

void ClanInspectUI::FillDataClan(std::shared_ptr<SDK::Clan> clan) {
  m_clanInfoUI->Setup(clan);
  // The qualified name bypasses a subclass's override, so this early answer affects just the two
  // buttons. ShowAsync later makes the virtual call.
  ClanInspectUI::FillClanUserMember(clan->ExistsMember(SDK::SignedIn::PlayerId()));
}

void ClanInspectUI::FillClanUserMember(bool isMemberOfTheClan) {
  m_quitBtn->SetActive(isMemberOfTheClan);
  m_joinBtn->SetActive(!isMemberOfTheClan);
}

void ClanInspectUI::InviteClan() {
  SocialTools::ShareInvitation(SocialTools::InvitationLink("joinclan", SDK::SignedIn::ClanId()));
}

void ClanInspectUI::OnShowPleaseWait() { TellPlayer(ZarnLoc::GetLocalizePleaseWaitMessage(), false); }

void ClanInspectUI::OnHidePleaseWait() { SocialTools::HideResponse(); }

void ClanInspectUI::OnJoinClanFailed(const std::string& error) { SocialTools::TellFailure(error); }

void ClanInspectUI::OnJoinClanSuccess() {
  Hide();
  if (ClanHubUI* hub = ClanHubUI::Instance()) hub->Show(ClanHubUI::TabTypes::Chat);
  OnHidePleaseWait();
  // Makes the next ShowMembersAsync load the list again even if the record still counts as fresh,
  // so that the new member appears.
  SetForceUpdateMembers(true);
}

void ClanInspectUI::OnQuitClanFailed(const std::string& error) { SocialTools::TellFailure(error); }

void ClanInspectUI::OnQuitClanSuccess(SDK::Clan&) {
  // Detached, so closing the screens below doesn't wait for the refresh.
  base::Detach(SDK::SignedIn::Player().RefreshClanAsync());
  OnQuitClanSuccess();
}

// Also reached directly from a notification, when no request was made here. Dialogs that belong to
// the lost clan are closed and its chat is disconnected before the page opens on the finder.
void ClanInspectUI::OnQuitClanSuccess() {
  Hide();
  if (ClanDonationRequestBaseUI* asking = ClanDonationRequestBaseUI::Instance()) asking->Hide();
  if (BaseClanDonationsUI* giving = BaseClanDonationsUI::Instance()) giving->Close();
  if (ClanHubUI* hub = ClanHubUI::Instance()) {
    hub->DisconnectFromClanChat();
    hub->Show(ClanHubUI::TabTypes::Finder);
  }
  OnHidePleaseWait();
}

}  // namespace Kalvon::ZarnVorda
