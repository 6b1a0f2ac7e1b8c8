/*
 * Runs the screen of one clan: it fills in the clan's data, decides which buttons the viewer gets,
 * and carries joining and leaving from the tap to the outcome. For a join, JoinClan starts
 * JoinClanAsync, whose BeginLoading closes the screen and moves the hub to its loading tab, and
 * the answer then goes to the success or the failure handler. IsLoading is static and bars a
 * second join or leave, so each way out has to clear it. m_isWaiting is a separate flag, which
 * pairs the showing and hiding of the wait popup.
 */
#include "client/screens/social/clan_screen.h"

#include "client/app/menu/wait_popup.h"
#include "client/screens/social/clan_cards.h"
#include "client/screens/social/clan_hub.h"
#include "client/screens/social/clan_members.h"
#include "client/screens/social/profile_base.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/confirm_popup.h"
#include "client/ui/popups/failures.h"
#include "client/ui/popups/response_popup.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/failure.h"
#include "sdk/social/clan.h"
#include "sdk/social/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

void LogClanScreenFailure(std::string_view operation, std::exception_ptr failure) {
  Logger::LogError("[ZarnClanInspectUI.{}] Failed with reason: {}", operation, base::TextOf(failure));
}

// Without a hub nothing is opened and the caller simply goes on.
void ShowHubTab(ClanHubUI::TabTypes tab) {
  if (ClanHubUI* hub = ClanHubUI::Instance()) hub->Show(tab);
}

}  // namespace

DEFINE_FIELDS(ZarnClanInspectUI, ClanInspectUI, m_messageBtn, m_settingsBtn, m_pinnedMessagePopup, m_closePinnedPopup,
              m_membersScrollView, m_sizeDeltaMembersScrollView, m_anchoredPositionMembersScrollView,
              m_clanTypeLocalize, m_clanTrophies, m_clanLocationLocalize, m_clanTag,
              &ZarnClanInspectUI::ClosePinnedMessagePopup);

void ZarnClanInspectUI::OnSingletonAwake() {
  OnTap(m_messageBtn, *this, [this] { ShowPinnedMessagePopup(); });
  OnTap(m_closePinnedPopup, *this, [this] { ClosePinnedMessagePopup(); });
  OnTap(m_settingsBtn, *this, [this] { OnClickSettings(); });
  // Leaving goes through a confirmation first, while the join below starts at once.
  OnTap(m_quitBtn, *this, [this] { OnClickQuit(); });
  OnTap(m_joinBtn, *this, [this] { JoinClan(); });
  OnTap(m_inviteBtn, *this, [this] { InviteClan(); });
}

// ---- Showing

Task<> ZarnClanInspectUI::ShowAsync(std::shared_ptr<SDK::Clan> clan, OnShown onCompleteShow, std::function<void()>) {
  // Both are off until membership is known, so a tap during the load can't act on the state of the
  // clan shown before.
  m_quitBtn->SetActive(false);
  m_joinBtn->SetActive(false);
  // Only for the same clan does the member list already at hand answer the question; for another
  // one the buttons wait for the load.
  if (clan == m_clan) FillClanUserMember(m_clanMembersController->IsUserMemberOfThisClan());
  ProfileInspectBaseUI* profile = ProfileInspectBaseUI::Instance();
  if (profile && profile->IsBeingShown()) profile->Hide();

  OnShowPleaseWait();
  // Runs on a normal return and on an exception alike, so the wait popup can't outlast the load.
  base::OnExit shown([this] { OnHidePleaseWait(); });
  try {
    SocialTools::HideResponse();
    const std::function<void()> onException = TellDefaultError;
    co_await ClanInspectUI::ShowAsync(clan, onCompleteShow, onException);
  } catch (const std::exception&) {
    LogClanScreenFailure("ShowAsync", std::current_exception());
    TellDefaultError();
  }
}

Task<> ZarnClanInspectUI::OnShow() {
  try {
    co_await ClanInspectUI::OnShow();
  } catch (const std::exception&) {
    LogClanScreenFailure("OnShow", std::current_exception());
    TellDefaultError();
  }
  // Stands after the catch, so the admin buttons are set from m_clan even when the base class's
  // part has failed.
  ShowAdminButtons();
}

// Also on the way back from a member's profile, where he may have been removed.
void ZarnClanInspectUI::OnShowContent() {
  ClanInspectUI::OnShowContent();
  // While m_isWaiting is set, a load is already under way and is left to do the filling. Otherwise
  // the clan is filled in again only if somebody has marked the members as out of date.
  if (m_clan && !m_isWaiting && m_clanMembersController->ForceUpdateMembers) {
    FillDataClan(m_clan);
    UpdateMembers();
  }
}

// BeginLoading calls this too, so everything opened on top of the screen is taken down here,
// whichever way it closes.
void ZarnClanInspectUI::OnHideContent() {
  ClanInspectUI::OnHideContent();
  ClosePinnedMessagePopup();
  OnHidePleaseWait();
  m_navigationLock.SetHeld(false);
  ZarnConfirmPopupUI* popup = ZarnConfirmPopupUI::Instance();
  if (popup) popup->Hide();  // the question whether to leave: the clan may have ended the membership
}

std::string ZarnClanInspectUI::GetTitle() { return ZarnLoc::GetTranslationOrDefault(ZarnLoc::kLeague); }

void ZarnClanInspectUI::OnShowPleaseWait() {
  m_navigationLock.SetHeld(true);
  GamePleaseWaitPopup* popup = GamePleaseWaitPopup::Instance();
  // The flag makes repeated calls show the popup once. It is no counter: after two shows a single
  // OnHidePleaseWait closes it. It is set only if there is a popup to show.
  if (popup && !std::exchange(m_isWaiting, true)) popup->Show(true, false);
}

void ZarnClanInspectUI::OnHidePleaseWait() {
  GamePleaseWaitPopup* popup = GamePleaseWaitPopup::Instance();
  // The exchange comes first in the condition, so the flag is cleared even when the popup no
  // longer exists.
  if (std::exchange(m_isWaiting, false) && popup) popup->Hide();
}

void ZarnClanInspectUI::FillDataClan(std::shared_ptr<SDK::Clan> clan) {
  m_clanInfoUI->Setup(clan);
  if (m_clanTypeLocalize) {
    m_clanTypeLocalize->SetTerm(clan->IsPublic() ? "Social/league_type_public" : "Social/league_type_nopublic");
  }
  // Only the public state is checked beforehand. The trophy requirement is merely displayed, and a
  // player below it learns so from the refusal of the join.
  m_joinBtn->interactable = clan->IsPublic();
  SetText(m_clanTrophies, std::to_string(clan->TrophyJoinRequirement()));
  SetText(m_clanTag, clan->Id());
  SocialTools::ShowCountry(m_clanLocationLocalize, SocialTools::CustomValue(*clan, "country"));
  ShowAdminButtons();
}

void ZarnClanInspectUI::FillClanUserMember(bool isMemberOfTheClan) {
  ClanInspectUI::FillClanUserMember(isMemberOfTheClan);
  SetShown(m_inviteBtn, isMemberOfTheClan);
  if (!m_membersScrollView) return;
  // A member gets a smaller list, anybody else the full one at zero offsets. With the defaults the
  // height changes by -180 and the position by -90, half as much, which keeps one edge in place
  // for a rect with its pivot in the middle.
  m_membersScrollView->SetSizeDelta(isMemberOfTheClan ? m_sizeDeltaMembersScrollView : Vec2(0));
  m_membersScrollView->SetAnchoredPosition(isMemberOfTheClan ? m_anchoredPositionMembersScrollView : Vec2(0));
}

void ZarnClanInspectUI::ShowAdminButtons() {
  // Without a clan the player counts as no admin, and both buttons are hidden.
  const bool isAdmin = m_clan && m_clan->IsAdmin();
  SetShown(m_messageBtn, isAdmin);
  SetShown(m_settingsBtn, isAdmin);
}

// ---- Its buttons

void ZarnClanInspectUI::OnClickSettings() {
  ShowHubTab(ClanHubUI::TabTypes::Admin);
  Hide();
}

void ZarnClanInspectUI::InviteClan() {
  const std::string text = ZarnLoc::GetTranslationOrDefault("FriendList/inviteFriendMessage") + " " +
                           SocialTools::InvitationLink("joinclan", SDK::SignedIn::ClanId());
  SocialTools::ShareInvitation(std::string(base::Trim(text)));
}

void ZarnClanInspectUI::OnClickQuit() {
  ZarnConfirmPopupUI* popup = ZarnConfirmPopupUI::Instance();
  // Without the popup nothing happens: the player never leaves unasked.
  if (!popup) return;
  popup->Initialized([screen = Ref(this)] { screen->QuitClan(); },
                     ZarnLoc::GetTranslationOrDefault("Social/league_leave_title"),
                     ZarnLoc::GetTranslationOrDefault("Social/league_leave_confirmation"),
                     ZarnLoc::GetTranslationOrDefault("Social/league_leave"));
}

// ---- Joining and leaving

static std::string TextOfJoinRefusal(std::string_view message) {
  // The parts have to be in lower case, as they are sought in the lowered message, and the first
  // hit wins. "Clan is full" becomes "clan is full" and gives Social/join_error_full. An empty or
  // unknown message matches none and ends as the connection error.
  constexpr std::pair<std::string_view, std::string_view> kTerms[] = {
      {"trophy join requirement", "Social/popup_message_join_error_not_enough_trophies"},
      {"already a member", "Social/popup_message_already_a_member"},
      {"clan is full", "Social/join_error_full"},
      {"clan is private", "Social/join_error_private"},
      {"no such clan", "There is no such clan"},
      {"quit failed", "Social/popup_message_quit_failed"}};
  const std::string lowerCase = base::ToLower(message);
  for (auto [part, term] : kTerms) {
    if (lowerCase.find(part) != lowerCase.npos) return ZarnLoc::GetTranslationOrDefault(term);
  }
  return ZarnLoc::GetTranslationOrDefault("Social/connectionError");
}

void ZarnClanInspectUI::BeginLoading() {
  // From here on JoinClan and QuitClan return at once, until an outcome clears the flag.
  IsLoading = true;
  OnHideContent();
  SocialTools::CloseContainer(*this);
  ShowHubTab(ClanHubUI::TabTypes::Loading);
}

// The hub takes the finder instead for a player without a clan.
void ZarnClanInspectUI::EndLoadingWith(const std::string& message) {
  // Cleared before the hub opens, so the player can try again from there.
  IsLoading = false;
  TellPlayer(SocialTools::InMarkup(message));
  ShowHubTab(ClanHubUI::TabTypes::Chat);
}

void ZarnClanInspectUI::JoinClan() {
  if (IsLoading) return;
  // An exception from the task ends here, so that IsLoading doesn't stay set. The Ref is tested
  // because the screen may be gone by then; its destruction clears the flag itself.
  base::Detach(JoinClanAsync(), [screen = Ref(this)](std::exception_ptr failure) {
    LogClanScreenFailure("JoinClan", failure);
    if (screen) screen->EndLoadingWith(DefaultErrorText());
  });
}

Task<> ZarnClanInspectUI::JoinClanAsync() {
  // A copy of its own, since the screen closes in the next step and m_clan may be another clan by
  // the time the answer comes.
  const std::shared_ptr<SDK::Clan> clan = m_clan;
  OnJoinClan();
  SetLastClanAction(clan.get(), TypeClanAction::Join);
  // Loading has already begun, so even this early exit must go through the failure handler to end
  // it. The empty message gives the connection error.
  if (!clan) co_return OnJoinClanFailed(TextOfJoinRefusal({}));

  co_await SDK::SignedIn::Player().JoinClan(clan);
  Logger::Log("Core.Instance.User?.Clan?.Id {}", SDK::SignedIn::ClanId());
  IsLoading = false;
  // A refusal is no exception: it arrives as a state and a message on the clan object.
  if (clan->ActionIsOk()) co_return OnJoinClanSuccess();
  OnJoinClanFailed(TextOfJoinRefusal(clan->Message()));
}

void ZarnClanInspectUI::QuitClan() {
  if (IsLoading) return;
  base::Detach(QuitClanAsync(), [screen = Ref(this)](std::exception_ptr failure) {
    LogClanScreenFailure("QuitClan", failure);
    if (screen) screen->EndLoadingWith(DefaultErrorText());
  });
}

void ZarnClanInspectUI::OnQuitClanFailed(const std::string& error) { EndLoadingWith(TextOfFailure(error)); }

void ZarnClanInspectUI::OnQuitClanSuccess(SDK::Clan& clan) {
  IsLoading = false;
  ClanInspectUI::OnQuitClanSuccess(clan);
  SocialTools::HideResponse();
  // The list at hand still contains the player who left, so the next show has to fetch it again.
  SetForceUpdateMembers(true);
}

}  // namespace Kalvon::ZarnVorda
