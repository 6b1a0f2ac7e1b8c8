/*
 * Shows a clan's members as rows copied from a template, with their online status kept current.
 * ShowMembersAsync loads the members when needed, then FillDataMembers takes the list from the
 * clan and UpdateItems builds the rows and names the players to watch. OnFrame brings their status
 * back to the rows. The game's list sorts by rating and adds pages, and it redraws a page from the
 * list already taken. A tap on a row loads that member's profile and opens it.
 */
#include "client/screens/social/clan_members.h"

#include "client/app/core/app_core.h"
#include "client/screens/social/profile_base.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/please_wait_popup.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/social/clan.h"
#include "sdk/social/signed_in.h"
#include "sdk/user/public_user.h"

namespace Kalvon::ZarnVorda {

// ---- One member

DEFINE_FIELDS(ClanMemberItemBase, Component);

// The members are stored before FillData, so an override of it can already use them.
void ClanMemberItemBase::Initialize(const SDK::ClanMember& clanMember, std::shared_ptr<SDK::Clan> clan) {
  m_clanMember = clanMember;
  m_clan = std::move(clan);
  FillData(clanMember);
}

Task<> ClanMemberItemBase::ShowProfileMember() {
  PleaseWaitPopup::Scope waiting;  // or it would come over whatever he has opened meanwhile
  // Held here so that the profile outlives the wait even if the row is given another member.
  const std::shared_ptr<SDK::PublicUser> profile = m_clanMember->member;
  co_await profile->GetUserDataFromPlayFab();
  FillData(*m_clanMember);
  ProfileInspectBaseUI* screen = ProfileInspectBaseUI::Instance();
  // The row may have been hidden while the data loaded, and then the player has moved on and no
  // profile is opened.
  if (screen && GetObject().ActiveInScene()) screen->Show(m_clan, *profile);
}

DEFINE_FIELDS(ClanMemberItem, ClanMemberItemBase, m_roleItemTxt, m_ratingItemTxt, m_nameItemTxt, m_statusOnline,
              m_avatar, m_memberItemBtn);

void ClanMemberItem::OnWake() {
  m_memberItemBtn->Runs(*this, [this] { return ShowProfileMember(); });
}

void ClanMemberItem::FillData(const SDK::ClanMember& clanMember) {
  SocialTools::ShowWritten(m_roleItemTxt, clanMember.role.name);
  SocialTools::ShowWritten(m_nameItemTxt, clanMember.member->Alias());
  m_ratingItemTxt->text = std::to_string(clanMember.member->SkillRating());
  if (m_avatar) m_avatar->sprite = UnityCore::Instance()->GetProfileIcon(clanMember.member.get());
}

void ClanMemberItem::SetStatusOnline(const SDK::UserStatusOnline* status) {
  if (m_statusOnline) m_statusOnline->sprite = UnityCore::Instance()->GetStatusOnlineIcon(status);
}

DEFINE_FIELDS(ZarnClanMemberItem, ClanMemberItem, m_playerLvl, m_playerAvatar);

void ZarnClanMemberItem::FillData(const SDK::ClanMember& clanMember) {
  // The base version writes the plain role name, which the translated one below replaces, so it
  // has to run first. A role named Member, for example, is looked up as Social/Member.
  ClanMemberItem::FillData(clanMember);
  if (m_playerAvatar) m_playerAvatar->sprite = UnityCore::Instance()->GetProfileIcon(clanMember.member.get());
  m_roleItemTxt->text = ZarnLoc::GetTranslationOrDefault("Social/" + clanMember.role.name);
  m_playerLvl->text = std::to_string(clanMember.member->ExperienceLevel());
}

// ---- The list

DEFINE_FIELDS(ClanMembersUIController, Component, m_clanMemberContent, m_itemTemplate, &ClanMembersUIController::Show);

void ClanMembersUIController::Show() {
  if (!SDK::SignedIn::ClanId().empty()) base::Detach(ShowOwnClan());
}

Task<> ClanMembersUIController::ShowOwnClan() {
  const Task<> showing = ShowMembersAsync(SDK::SignedIn::OwnClan());
  std::optional<PleaseWaitPopup::Scope> waiting;
  // The loading is started first, and the waiting popup appears if it hasn't finished at once. A
  // list that needs no loading thus shows no popup.
  if (!showing.Done()) waiting.emplace();
  co_await showing;
}

Task<> ClanMembersUIController::UpdatedView() {
  // Callers may run this detached, so a standard exception is logged here instead of reaching
  // them.
  try {
    if (ForceUpdateMembers && m_clan) co_await ShowMembersAsync(m_clan);
  } catch (const std::exception& failure) {
    Logger::LogError("[ClanMembersUIController.UpdatedView] Failed with reason: {}", failure.what());
  }
}

bool ClanMembersUIController::IsClanAlreadyLoaded(const SDK::Clan& newClan) const {
  if (!m_clan || m_clan->Id() != newClan.Id()) return false;
  const bool isLoaded = newClan.MembersIsLoad();
  Logger::Log("membersIsLoad ----->>>>>{}", isLoaded ? "True" : "False");
  return isLoaded;
}

Task<> ClanMembersUIController::ShowMembersAsync(std::shared_ptr<SDK::Clan> clan) {
  // Rows of another clan go at once, so they aren't seen during the load. On a reload of the same
  // loaded clan they stay until TakeMembers replaces them.
  if (!IsClanAlreadyLoaded(*clan)) CleanClanMembers();
  m_clan = clan;
  try {
    const bool isStale = ForceUpdateMembers || !clan->MembersAreFresh();
    // A record with a blank id has no members to ask for, even when the update is forced.
    if (isStale && !clan->Id().empty()) co_await SocialTools::LoadMembers(clan);
  } catch (const std::exception& failure) {
    Logger::LogError("[ClanMembersUIController.ShowMembersAsync] Failed with reason: {}", failure.what());
  }
  // A later call for another clan has taken over. Returning here leaves the rows and the force
  // flag to that call.
  if (m_clan != clan) co_return;
  FillDataMembers();
  ForceUpdateMembers = false;
}

bool ClanMembersUIController::IsUserMemberOfThisClan() const {
  const std::string player = SDK::SignedIn::PlayerId();
  // The blank id is ruled out first, because a player without a clan has a blank clan id too and
  // the two would match.
  return m_clan && !m_clan->Id().empty() && (m_clan->Id() == SDK::SignedIn::ClanId() || m_clan->ExistsMember(player));
}

// Removes the old rows and takes the clan's current members. False means that there is nothing to
// draw.
bool ClanMembersUIController::TakeMembers() {
  CleanClanMembers();
  m_membersList = m_clan->ClanMembers();
  if (m_membersList.empty() && !m_clan->Id().empty()) {  // the record of a clan that was left is blank
    Logger::LogWarning("Unable to show clan members for clan {}. This should not happen", m_clan->Id());
  }
  return !m_membersList.empty();
}

void ClanMembersUIController::FillDataMembers() {
  if (TakeMembers()) UpdateItems();
}

void ClanMembersUIController::UpdateItems() {
  std::vector<std::string> playerIds;
  for (int index = 0; const SDK::ClanMember& member : m_membersList) {
    // Stops at the first member whose profile isn't loaded, as a row needs it. The game's list
    // sorts such members to the end, so there the loop stops after the loaded ones.
    if (member.memberId.empty() || !member.ProfileIsLoad()) break;
    // Added before the filter, so a member without a row is watched too. If the third of five
    // loaded members is filtered out, four rows are made and five ids are watched.
    playerIds.push_back(member.memberId);
    if (!FilterItem(member, index++)) continue;
    Logger::Log("clanMember id {} alias {}", member.memberId, SocialTools::Readable(member.member->Alias()));
    ClanMemberItemBase& item = engine::Copy(*m_itemTemplate, m_clanMemberContent);
    item.SetActive(true);
    item.Initialize(member, m_clan);
    m_clanMembers.push_back(item);
  }
  m_onlineStatus.Watch(std::move(playerIds));
}

void ClanMembersUIController::CleanClanMembers() {
  // The row list and the watch are emptied before the objects are destroyed, so OnFrame finds no
  // row that is gone. The template is spared because UpdateItems copies it.
  m_clanMembers.clear();
  m_onlineStatus.Watch({});
  engine::DestroyChildren(*m_clanMemberContent, &m_itemTemplate->GetObject());
}

void ClanMembersUIController::OnFrame() {
  m_onlineStatus.Tick([this](const std::string& playerId, const SDK::UserStatusOnline* status) {
    auto item = std::ranges::find(m_clanMembers, playerId, [](const auto& each) { return each->PlayerId(); });
    // A watched player may have no row, for example when FilterItem left him out.
    if (item != m_clanMembers.end()) (*item)->SetStatusOnline(status);
  });
}

// ---- The game's list

DEFINE_FIELDS(ZarnClanMembersUIController, ClanMembersUIController, m_pager, m_pagesLabel, m_pageDownBtn, m_pageUpBtn,
              &ZarnClanMembersUIController::PageUpBtnListener, &ZarnClanMembersUIController::PageDownBtnListener);

void ZarnClanMembersUIController::FillDataMembers() {
  // The exchange returns the clan shown before. Another clan starts on page 1, while a reload of
  // the same one keeps the player on his page.
  if (std::exchange(m_pagedClanId, m_clan->Id()) != m_clan->Id()) m_pages.page = 1;
  // The result is ignored on purpose of the pager: an empty list must still reset the page count
  // and the buttons.
  TakeMembers();
  // Highest rating first, and equal ratings keep their order. Members without a loaded profile
  // count as INT_MIN: 1500, not loaded, 1700 becomes 1700, 1500, not loaded.
  std::ranges::stable_sort(m_membersList, std::greater(), [](const SDK::ClanMember& each) {
    return each.ProfileIsLoad() ? each.member->SkillRating() : INT_MIN;
  });
  m_pages.SetCount(m_membersList.size());
  TurnPage(0);
}

// Redraws from m_membersList, which CleanClanMembers leaves alone, so turning a page loads
// nothing. With 0 it draws the current page and keeps the scroll position; a real turn goes back
// to the top.
void ZarnClanMembersUIController::TurnPage(int by) {
  m_pages.Turn(by);
  UpdatePagesComponents();
  CleanClanMembers();
  UpdateItems();
  ScrollView* view = by != 0 ? m_clanMemberContent->GetAbove<ScrollView>() : nullptr;
  if (view) view->SetVerticalPosition(1);
}

void ZarnClanMembersUIController::UpdatePagesComponents() {
  m_pages.ShowIn(m_pagesLabel, m_pageDownBtn, m_pageUpBtn);
  SetShown(m_pager, m_pages.maxPage > 1);
}

}  // namespace Kalvon::ZarnVorda
