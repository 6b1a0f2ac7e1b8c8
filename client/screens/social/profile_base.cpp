/*
 * Decides whose profile is shown, gets the data and hands it to the derived screen. The ways to
 * show a player meet in Open, which records the id, takes over what is known and draws it; a
 * request may follow. Answers and notifications arrive later and are compared with the player
 * shown, as another one may have been opened meanwhile. The signed-in player is read live, while
 * anybody else is held in m_otherPlayer.
 */
#include "client/screens/social/profile_base.h"

#include "client/screens/social/clan_inspect.h"
#include "client/screens/social/social_tools.h"
#include "client/ui/popups/failures.h"
#include "client/ui/popups/please_wait_popup.h"
#include "client/ui/popups/response_popup.h"
#include "sdk/social/clan.h"
#include "sdk/social/signed_in.h"
#include "sdk/social/social_notifications.h"
#include "sdk/user/public_user.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ProfileInspectBaseUI, MonoSingleton, m_visualRoot, m_content, m_isPopup, &ProfileInspectBaseUI::Hide);

void ProfileInspectBaseUI::Show(const SDK::BasicUserProfile& userProfile, std::shared_ptr<SDK::Clan> clan) {
  // The reference may be to the player in m_otherPlayer, which Open replaces, so the id is copied
  // first and the reference is not used after Open.
  const std::string playerId = userProfile.PlayFabId();
  Open(playerId, std::move(clan), &userProfile);
  if (!IsSelfProfile()) return base::Detach(GetPublicUserData(playerId));
  base::Detach(SDK::SignedIn::Player().RequestPlayerProfile(true));
}

void ProfileInspectBaseUI::Show(std::shared_ptr<SDK::Clan> clan, const SDK::BasicUserProfile& userProfile) {
  Open(userProfile.PlayFabId(), std::move(clan), &userProfile);
}

void ProfileInspectBaseUI::Show(const std::string& playfabId, std::shared_ptr<SDK::Clan> clan) {
  if (SocialTools::IsOwnId(playfabId)) return Show(SDK::SignedIn::Player(), std::move(clan));
  Open(playfabId, std::move(clan), nullptr);
  base::Detach(GetPublicUserData(playfabId));
}

void ProfileInspectBaseUI::Open(const std::string& playerId, std::shared_ptr<SDK::Clan> clan,
                                const SDK::BasicUserProfile* known) {
  m_playerId = playerId;
  m_clan = std::move(clan);
  Take(known);
  if (!std::exchange(m_init, true)) OnInitialize();
  // The handler stays in place until Hide, also while others are viewed, so it checks again whose
  // profile is shown.
  m_ownData = SDK::SignedIn::Player().UserDataReceivedEvent.Add([this] {
    if (IsSelfProfile() && IsBeingShown()) Refill();
  });

  if (IsBeingShown()) return Refill();
  if (PopupContainerBaseUI* container = PopupContainerBaseUI::Instance()) container->Show(*this);
  // The container may have called OnShowContent already. This covers the case without a container,
  // and avoids filling the screen twice.
  if (!IsBeingShown()) OnShowContent();
}

// Needs m_playerId to be set, since IsSelfProfile reads it. A null profile and the own one both
// leave m_otherPlayer empty: the first leads to the loading view, the second is read from the
// signed-in player.
void ProfileInspectBaseUI::Take(const SDK::BasicUserProfile* profile) {
  std::shared_ptr<SDK::PublicUser> copy;
  if (profile && !IsSelfProfile()) {
    copy = SocialTools::PlayerOf(m_playerId);
    copy->SetProfile(*profile);
    if (profile->HasClan()) copy->Clan()->SetClan(*profile->Clan());
  }
  // Comes last because the profile may belong to the player that is let go here.
  m_otherPlayer = std::move(copy);
}

// Also on the way back from a picker, which may have changed something.
void ProfileInspectBaseUI::OnShowContent() {
  m_visualRoot->SetActive(true);
  Refill();
}

void ProfileInspectBaseUI::Refill() {
  const SDK::BasicUserProfile* profile = UserProfile();
  profile ? FillView(*profile) : FillLoadingView();
}

void ProfileInspectBaseUI::Hide() {
  // With the root hidden, an answer that is still on its way is stored but no longer drawn.
  OnHideContent();
  m_ownData.End();
  SocialTools::CloseContainer(*this);
}

void ProfileInspectBaseUI::UpdateData(const SDK::BasicUserProfile& userProfile) {
  if (userProfile.PlayFabId() != m_playerId) return;
  Take(&userProfile);
  if (IsBeingShown()) Refill();
}

// Fetches into a local player, and the screen changes when both requests are over. A failure is
// logged and does not end the method: if the user data came and the clan did not, the player is
// still shown.
Task<> ProfileInspectBaseUI::GetPublicUserData(std::string playfabId) {
  const std::shared_ptr<SDK::PublicUser> player = SocialTools::PlayerOf(playfabId);
  try {
    co_await player->GetUserDataFromPlayFab();
    co_await player->GetClanAsync();
  } catch (const std::exception& failure) {
    Logger::LogError("[ProfileInspectBaseUI.GetPublicUserData] Failed with reason: {}", failure.what());
  }
  if (playfabId != m_playerId) co_return;  // another profile was opened meanwhile
  if (player->PlayFabId().empty()) {       // nothing has come: what is shown stays
    // An error is told just when there is nothing on the screen to fall back on.
    if (!m_otherPlayer && IsBeingShown()) TellDefaultError();
    co_return;
  }
  if (player->HasClan() && !player->Clan()->GetMember(playfabId)) player->ResetClan();  // removed meanwhile
  m_otherPlayer = player;
  // Overrides the clan given at opening, also with null.
  m_clan = player->HasClan() ? player->Clan() : nullptr;
  if (IsBeingShown()) Refill();
}

bool ProfileInspectBaseUI::IsSelfProfile() const { return SocialTools::IsOwnId(m_playerId); }

// Do not keep the pointer across a wait: the next opening or answer can release a player held in
// m_otherPlayer.
SDK::BasicUserProfile* ProfileInspectBaseUI::UserProfile() const {
  if (IsSelfProfile()) return &SDK::SignedIn::Player();
  return m_otherPlayer.get();
}

SDK::CardTemplates ProfileInspectBaseUI::CurrentDeckOf(const SDK::BasicUserProfile& profile) {
  SDK::CardTemplates cards;
  // With 3 decks the indices 0 to 2 pass, while -1 and 3 give an empty list. Cards without an
  // owned template are left out below, so the result can be shorter than the deck.
  if (profile.CurrentDeckIndex() < 0 || profile.CurrentDeckIndex() >= profile.GetDeckCount()) return cards;
  for (const std::string& name : profile.CurrentDeck().CardNames()) {
    if (const auto* card = profile.CardCollection().GetCurrentlyOwnedCardTemplate(name)) cards.push_back(card);
  }
  return cards;
}

// ---- His clan

Task<bool> ProfileInspectBaseUI::LoadClan() {
  // Keeps the player alive during the wait and tells afterwards whether he is still the one shown.
  // Objects are compared, not ids, so an answer is also dropped when the same player has been
  // loaded anew.
  const std::shared_ptr<SDK::PublicUser> player = m_otherPlayer;
  if (!player || player->PlayFabId().empty()) co_return false;  // the signed-in player's is always known
  co_await player->GetClanAsync();
  if (player != m_otherPlayer || !player->HasClan()) co_return false;
  m_clan = player->Clan();
  co_return true;
}

bool ProfileInspectBaseUI::CanKickShownPlayer() const { return m_clan && m_clan->CanKickPlayer() && !IsSelfProfile(); }

Task<> ProfileInspectBaseUI::ClanKick(std::string message) {
  // Fixed before the wait, so that the clan is cleared below just if this player is still shown.
  const std::string playerId = m_playerId;
  PleaseWaitPopup::Scope waiting;
  co_await SDK::SignedIn::Player().KickOutMemberClan(playerId);
  // The outcome is read from the own clan, not from the awaited call.
  const std::shared_ptr<SDK::Clan> own = SDK::SignedIn::OwnClan();
  if (!own->ActionIsOk()) co_return SocialTools::TellFailure(own->Message());
  TellPlayer(SocialTools::InMarkup(message));
  if (playerId == m_playerId) ForgetClan();
  if (ClanInspectBaseUI* inspect = ClanInspectBaseUI::Instance()) inspect->SetForceUpdateMembers(true);
}

// Both places must be cleared: if the player kept his clan, the next fill could take it from his
// profile again.
void ProfileInspectBaseUI::ForgetClan() {
  if (m_otherPlayer) m_otherPlayer->ResetClan();
  CleanClan(nullptr);
}

void ProfileInspectBaseUI::UpdatedView(const SDK::ClanNotification& notification) {
  using enum SDK::ClanNotification::TypeNotification;
  if (!UserProfile()) return;
  const bool isAboutHim = notification.playfabId == m_playerId;
  const bool isAboutHisClan = m_clan && m_clan->Id() == notification.groupId;
  const bool hasGone = notification.kind == GROUP_PLAYER_LEFT || notification.kind == GROUP_PLAYER_KICKED_OUT;
  // Another member's leaving changes nothing here, nor does the shown player's leaving a clan
  // other than the one on the screen.
  if (isAboutHisClan && (notification.kind == GROUP_DELETED || (hasGone && isAboutHim))) {
    ForgetClan();
  } else if (notification.kind == GROUP_PLAYER_JOINED && isAboutHim && !isAboutHisClan) {
    // Empties m_clan first, so that FillClan does not draw the former clan again. A join to the
    // clan already shown does not get here.
    ForgetClan();
    FillClan();
  }
}

}  // namespace Kalvon::ZarnVorda
