/*
 * Loads the player's friends, shows them as rows and keeps their online state up to date; it also
 * sends invitations. RefreshFriendList clears the old rows, fetches the friends with their
 * profiles, sorts them and builds the rows, and only the newest load may do so. From then on
 * OnFrame passes the polled states to the rows. The base controller leaves the order, the row's
 * reaction to a state and the signs of loading to overridable methods, with which the game's panel
 * splits the friends into an online and an offline group.
 */
#include "client/screens/social/friend_list.h"

#include "client/app/core/app_core.h"
#include "client/app/screens/loading_ball.h"
#include "client/screens/account/provider_connectors.h"
#include "client/screens/common/feature_lock.h"
#include "client/screens/social/friend_rows.h"
#include "client/screens/social/profile_base.h"
#include "client/screens/social/profile_compare.h"
#include "client/screens/social/social_tools.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/failures.h"
#include "client/ui/popups/please_wait_popup.h"
#include "client/ui/text/ordinals.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/task_tools.h"
#include "platform/engine/services/localization.h"
#include "platform/services/services.h"
#include "sdk/analytics/analytics.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/social/signed_in.h"
#include "sdk/user/player_summaries.h"
#include "sdk/user/public_user.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

// The limit handed to AddParallel for the profile loads of one refresh.
constexpr int kMaxRequests = 25;
constexpr auto kFriendsFeature = UnityCore::UnlockThesholdsFeature::Friends;

void ShowFriendProfile(std::shared_ptr<SDK::PublicUser> friendInfo) {
  if (ProfileInspectBaseUI* screen = ProfileInspectBaseUI::Instance()) screen->Show(*friendInfo);
}

void ShowProfileCompareStats(std::shared_ptr<SDK::PublicUser> friendInfo) {
  if (ProfileCompareStatsUI* popup = ProfileCompareStatsUI::Instance()) popup->Show(std::move(friendInfo));
}

void ShowFriendOptions(std::shared_ptr<SDK::PublicUser> friendInfo) {
  FriendOptionsPopupUI* popup = FriendOptionsPopupUI::Instance();
  if (popup) popup->Show(std::move(friendInfo), ShowFriendProfile, ShowProfileCompareStats);
}

// The pointer is taken by value, so the coroutine keeps the profile alive across its awaits even
// if the list is dropped meanwhile.
Task<> LoadProfile(std::shared_ptr<SDK::PublicUser> profile) {
  co_await profile->GetUserDataFromPlayFab();
  co_await profile->GetClanAsync();
}

Task<> SendGameInvitation() {
  services::ISocialSignIn& network = UnityCore::Services().SocialSignIn();
  const std::string result = co_await network.SendGameRequest(
      ZarnLoc::GetTranslationOrDefault("facebook/gameinvite"),
      ZarnLoc::GetTranslationOrDefault("facebook/gameinvitetitle"), SDK::SignedIn::PlayerId());
  Logger::Log("Invitation sent! {}", result);
}

}  // namespace

DEFINE_FIELDS(FriendListController, Component, m_friendListUIElementPrefab, m_friendsRoot, m_addFriendButton,
              m_addFriendFBButton, m_sortFriendsBy, m_root, m_ownPlace);

void FriendListController::OnWake() {
  OnTap(m_addFriendButton, *this, [this] { InviteFriend(); });
  OnTap(m_addFriendFBButton, *this, [this] { base::Detach(InviteFriendFacebook()); });
}

void FriendListController::OnEnable() {
  // Checked on every enabling. While the feature is locked, nothing is loaded and the root stays
  // hidden.
  const bool isOpen = CheckFeatureLock(base::NameOf(kFriendsFeature));
  if (isOpen) Initialize();
  SetShown(m_root, isOpen);
}

void FriendListController::Initialize() {
  Refresh();
  if (m_addFriendFBButton) return m_addFriendFBButton->SetActive(true);
  Logger::LogWarning("The friends list has no button for the social network: that invitation is disabled");
}

void FriendListController::OnFrame() {
  m_onlineStatus.Tick([this](const std::string& playerId, const SDK::UserStatusOnline* status) {
    // at() throws for an id without a row, so the watched ids and the map of rows have to change
    // together, as they do in BuildRows and ClearRows.
    SetStatusOnline(*m_friendListUIElements.at(playerId), status);
  });
}

void FriendListController::SetStatusOnline(FriendListUIElement& row, const SDK::UserStatusOnline* status) {
  row.SetStatusOnline(status);
}

// ---- Loading

// A second load takes the place of one that is running.
Task<> FriendListController::RefreshFriendList() {
  // Each load takes a new number and makes itself the running one. If load 2 starts while load 1
  // waits, m_runningLoad is 2, and load 1 finds on its return that it no longer matches.
  const int load = m_runningLoad = ++m_loads;
  OnStartLoadingFriendList();
  ClearRows();
  // Offline counts as a failure from the start: no request is made, an empty list is built and the
  // finish handler is told.
  bool failed = SDK::SignedIn::TheCore().Config().offlineMode;
  if (failed) Logger::LogError("Couldn't get friend list!");
  try {
    Friends friends;
    if (!failed) friends = co_await LoadFriends();
    if (load == m_runningLoad) BuildRows(std::move(friends));
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Error while loading FriendList:");
    failed = true;
  }
  // A load that was overtaken doesn't report its end, since that would take down the waiting sign
  // of the newer one.
  if (load != m_runningLoad) co_return;
  m_runningLoad = 0;
  OnFinishLoadingFriendList(failed);
}

Task<FriendListController::Friends> FriendListController::LoadFriends() {
  const std::vector<services::Friend> entries = co_await SDK::SignedIn::Player().GetFriendList();
  Friends friends;
  base::ParallelTasks<> loads;
  for (const services::Friend& entry : entries) {
    const std::shared_ptr<SDK::PublicUser> profile = SocialTools::PlayerOf(entry.accountId);
    // Entered before its profile is loaded, so the order is that of the friend list and not that
    // in which the loads finish.
    friends.push_back({entry.accountId, profile});
    const std::function<Task<>()> load = [profile] { return LoadProfile(profile); };
    co_await base::AddParallel(loads, load, kMaxRequests);
  }
  // Waits for the loads still running, because sorting and the rows need the ratings and names. An
  // exception from one of these awaits fails the whole refresh.
  for (Task<>& load : loads) co_await load;
  co_return friends;
}

void FriendListController::BuildRows(Friends friends) {
  // Sorting comes first, as the rows and the watched ids both take over this order.
  SortFriends(friends);
  std::vector<std::string> playerIds;
  for (const Friend& each : friends) {
    FriendListUIElement& row = engine::Copy(*m_friendListUIElementPrefab, m_friendsRoot);
    row.SetActive(true);
    row.Show(each.profile, ShowFriendOptions);
    m_friendListUIElements[each.id] = row;
    playerIds.push_back(each.id);
  }
  m_onlineStatus.Watch(std::move(playerIds));
  ShowOwnPlace(friends);
}

// He shares his place with those who have as many.
void FriendListController::ShowOwnPlace(const Friends& friends) {
  const int own = SDK::SignedIn::Player().SkillRating();
  // Only strictly higher ratings count. With 1200 against friends at 1500, 1200 and 900, one is
  // ahead, so the player is second of 4, himself included.
  const auto ahead =
      std::ranges::count_if(friends, [own](const Friend& each) { return each.profile->SkillRating() > own; });
  const std::string place = NumberUtils::NumberToOrdinalPosition(static_cast<int>(ahead) + 1);
  SetText(m_ownPlace, ZarnLoc::Format("Leaderboards/placeAmongFriends", {place, std::to_string(friends.size() + 1)}));
  SetShown(m_ownPlace, !friends.empty());
}

void FriendListController::ClearRows() {
  m_friendListUIElements.clear();
  // Stops the polling for the rows that go, or an answer would look up an id the map has lost.
  m_onlineStatus.Watch({});
  engine::DestroyChildren(*m_friendsRoot);
  SetShown(m_ownPlace, false);
}

void FriendListController::SortFriends(Friends& friends) const {
  if (m_sortFriendsBy != FriendsSorting::SkillRating) return;
  std::ranges::stable_sort(friends, {}, [](const Friend& each) { return each.profile->SkillRating(); });
}

void FriendListController::OnStartLoadingFriendList() { PleaseWaitPopup::SetVisible(true); }

void FriendListController::OnFinishLoadingFriendList(bool) { PleaseWaitPopup::SetVisible(false); }

// ---- Inviting

void FriendListController::InviteFriend() { ShareInvitation({}); }

void FriendListController::ShareInvitation(const std::string& subject) {
  SocialTools::ShareInvitation(SocialTools::InvitationLink("friendrequest", SDK::SignedIn::PlayerId()), subject);
  SDK::Analytics::SendFriendInvite("");
}

Task<> FriendListController::InviteFriendFacebook() {
  OnStartInviteFriendFacebook();
  // Reports the end even if the sign-in throws, so a button switched off at the start comes back.
  base::OnExit ended([this] { OnEndInviteFriendFacebook(); });
  if (!UnityCore::Services().SocialSignIn().AccessToken()) {
    const Task<services::SocialLogin> signIn = FacebookConnect::LogInWithReadPermissions();
    co_await signIn;
  }
  // Detached, so the end is reported without waiting for the invitation to be sent.
  base::Detach(SendGameInvitation());
}

Task<> FriendListController::AddFriend() {
  const std::string friendId;  // nothing gives it one
  OnStartAddFriend();
  bool failed = false;
  try {
    const bool added = co_await SDK::SignedIn::Player().AddFriendByFriendPlayFabId(friendId);
    if (added) {
      Logger::Log("Successfully added friend: {}", friendId);
      co_await RefreshFriendList();
    } else {
      Logger::LogError("Can't add friend: {}", friendId);
    }
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Exception while trying to add a friend.");
    failed = true;
  }
  OnFinishAddFriend(failed);
}

// ---- The game's panel

DEFINE_FIELDS(ZarnFriendsPanelUI, FriendListController, m_onlineContent, m_offlineContent, m_noFriends, m_inputBlocker,
              m_closeBtn, m_inviteMultiFriendButton, m_onlineTitle, m_offlineTitle, m_loading, m_zarnSortFriendsBy,
              &ZarnFriendsPanelUI::Show, &ZarnFriendsPanelUI::Hide);

void ZarnFriendsPanelUI::OnWake() {
  FriendListController::OnWake();
  OnTap(m_closeBtn, *this, [this] { Hide(); });
  // Both fields may hold the same button, which already has its handler from the base class; a
  // second one would invite twice.
  if (m_inviteMultiFriendButton != m_addFriendFBButton) {
    OnTap(m_inviteMultiFriendButton, *this, [this] { base::Detach(InviteFriendFacebook()); });
  }
}

void ZarnFriendsPanelUI::OnEnable() {
  // Clears what an interrupted load may have left visible when the panel was last closed.
  SetLoadingState(false);
  if (ZarnUnlockThresholds::IsUnlocked(kFriendsFeature)) Initialize();
}

void ZarnFriendsPanelUI::OnFrame() {
  FriendListController::OnFrame();
  // The counts are renewed each frame, as any online answer can move a row from one group to the
  // other.
  SetTitles();
}

void ZarnFriendsPanelUI::Show() {
  SetActive(true);
  SetTitles();
}

void ZarnFriendsPanelUI::SetTitles() {
  auto title = [](std::string_view term, const Object& group) {
    return fmt::format("{} {}", ZarnLoc::GetTranslationOrDefault(term), group.ChildCount());
  };
  m_onlineTitle->text = title("FriendList/onlineText", *m_onlineContent);
  m_offlineTitle->text = title("FriendList/offlineText", *m_offlineContent);
  // No rows during a load doesn't mean no friends, so the notice waits until the fetching is over.
  SetShown(m_noFriends, m_friendListUIElements.empty() && !IsFetchingData());
}

// The answers come in the order of the list, so both groups stay sorted.
void ZarnFriendsPanelUI::SetStatusOnline(FriendListUIElement& row, const SDK::UserStatusOnline* status) {
  row.SetStatusOnline(status);
  // A missing status counts as offline.
  row.GetObject().SetParent(status && status->online ? m_onlineContent : m_offlineContent, engine::Keep::Local);
  // Needed for rows that stay in their group too. With A and C online and B joining them, the
  // answers for A, B and C each put their row last, which gives A, B, C.
  row.GetObject().SetLast();
}

void ZarnFriendsPanelUI::ClearRows() {
  // The base class empties only m_friendsRoot, but rows with a known state have been moved into
  // the two groups and must be destroyed there.
  FriendListController::ClearRows();
  engine::DestroyChildren(*m_onlineContent);
  engine::DestroyChildren(*m_offlineContent);
}

void ZarnFriendsPanelUI::SortFriends(Friends& friends) const {
  if (m_zarnSortFriendsBy == ZarnFriendsSorting::None) return;
  std::ranges::stable_sort(friends, [this](const Friend& a, const Friend& b) {
    // By rating the highest comes first, by name the order is that of the localization's
    // comparison. Equal friends keep the order in which they were loaded.
    if (m_zarnSortFriendsBy != ZarnFriendsSorting::Name) return a.profile->SkillRating() > b.profile->SkillRating();
    return engine::Localization::Compare(a.profile->Alias(), b.profile->Alias()) < 0;
  });
}

void ZarnFriendsPanelUI::SetLoadingState(bool state) {
  constexpr float kFadeSeconds = 0.25f;
  if (m_loading) {
    state ? m_loading->FadeIn(kFadeSeconds, true) : m_loading->FadeOut(kFadeSeconds);
  }
  // The blocker goes at once, so the panel takes taps while the loading sign is still fading out.
  SetShown(m_inputBlocker, state);
}

void ZarnFriendsPanelUI::OnFinishLoadingFriendList(bool error) {
  SetLoadingState(false);
  // The load may end after the panel was closed, and then its failure is not worth a popup over
  // another screen.
  if (error && ActiveAndEnabled()) TellDefaultError();
}

void ZarnFriendsPanelUI::InviteFriend() {
  ShareInvitation(ZarnLoc::GetTranslationOrDefault("FriendList/inviteFriendSubject"));
}

void ZarnFriendsPanelUI::OnStartInviteFriendFacebook() {
  // Off during the sign-in, so a second tap on it can't start another.
  if (m_inviteMultiFriendButton) m_inviteMultiFriendButton->interactable = false;
}

void ZarnFriendsPanelUI::OnEndInviteFriendFacebook() {
  if (m_inviteMultiFriendButton) m_inviteMultiFriendButton->interactable = true;
}

}  // namespace Kalvon::ZarnVorda
