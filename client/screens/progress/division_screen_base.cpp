/*
 * Drives two pages, the player's group and the list of all divisions. Open initialises the
 * division if needed, checks for a season, starts loading the group in a detached task and builds
 * the list of divisions without waiting for it. The group is split by ZoneOf and laid out as
 * promotion, middle and demotion; later FollowLeaderBoard rebuilds it quietly when it has changed.
 * One flag turns away a second Open during initialisation, another a second load of the group.
 * Derived classes replace templates, waiting displays and error messages through the virtual
 * hooks.
 */
#include "client/screens/progress/division_screen_base.h"

#include "client/screens/chests/reward_popups.h"
#include "client/screens/social/profile_base.h"
#include "client/ui/common/follow_player.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/please_wait_popup.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/social/division.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

enum class DivisionZone { Promotion, Middle, Demotion };

// In a group so small that the zones overlap, promotion wins.
DivisionZone ZoneOf(const SDK::DivisionGroupRank& entry, const SDK::DivisionDefinition& division, int lastRank) {
  // With ten ranks and both zones 3, a rated player is promoted up to rank 3, stays in the middle
  // from 4 to 7 and is demoted from 8. With four ranks, rank 2 fits both zones and is promoted. A
  // rating of 0 never promotes.
  if (entry.rank <= division.promotionZone && entry.skillRating > 0) return DivisionZone::Promotion;
  const bool isDemoted = entry.rank > lastRank - division.demotionZone || entry.skillRating == 0;
  // Without a demotion zone nobody is demoted, so even players with a rating of 0 land in the
  // middle.
  return division.demotionZone > 0 && isDemoted ? DivisionZone::Demotion : DivisionZone::Middle;
}

// Order matters, as entries are compared in pairs. Names are left out, so a changed alias alone
// does not cause a rebuild.
bool IsSameGroup(const SDK::Division::Ranking& one, const SDK::Division::Ranking& other) {
  return std::ranges::equal(one, other, [](const SDK::DivisionGroupRank& a, const SDK::DivisionGroupRank& b) {
    return std::tie(a.playerId, a.rank, a.skillRating) == std::tie(b.playerId, b.rank, b.skillRating);
  });
}

}  // namespace

// ---- Opening

DEFINE_FIELDS(DivisionController, Component, m_divisionPlayerUIViewPromote, m_divisionPlayerUIViewNormal,
              m_divisionPlayerUIViewDemote, m_divisionPlayerUIViewHighlight, m_divisionSeparatorPromote,
              m_divisionSeparatorDemote, m_divisionUIView, m_visualRoot, m_leaderBoardContentRoot,
              m_divisionsContentRoot, m_leaderBoards, m_divisions, m_divisionNameLabel, m_fetchingDataLabel,
              m_divisionNextRunTimeLabel, &DivisionController::ToggleScreens);

void DivisionController::OnStart() {
  FollowPlayer(*this, m_visualRoot, [this] { base::Detach(FollowLeaderBoard()); });
  if (SDK::Core* core = SDK::Core::Instance()) {
    core->OnNewDay.Add(*this, [this] {
      if (IsActive()) Show();  // the season may be another
    });
  }
}

Task<> DivisionController::Open() {
  // After a failed initialisation the flag is still set, so Open stays closed until the error
  // display clears it.
  if (m_isInitializingDivision) co_return;
  if (!SDK::SignedInUser().Division().Initialized()) {
    m_isInitializingDivision = true;
    const bool initialized = co_await InitDivision();
    if (!initialized) co_return ShowDivisionError();
    m_isInitializingDivision = false;
  }
  const bool isSeason = co_await SDK::SignedInUser().Division().IsDivisionSeasonActive();
  if (!isSeason) co_return ShowDivisionError();
  m_visualRoot->SetActive(true);
  // Not awaited, so the list of divisions does not depend on how the group's request turns out.
  base::Detach(LoadLeaderBoard());
  BuildDivisionsUI();
}

Task<bool> DivisionController::InitDivision() {
  OnStartLoadingDivisions();
  bool initialized = false, failed = false;
  try {
    const Task<bool> init = SDK::SignedInUser().Division().Init();
    co_await SDK::SignedInUser().RequestPlayerProfile(true);
    initialized = co_await init;
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Failed to request player profile!");
    failed = true;
  }
  // Runs on both paths so that the waiting display ends. The hook learns only of exceptions: if
  // Init answers false without throwing, it hears of no error, and Open shows one from the
  // returned value.
  OnFinishLoadingDivisions(failed);
  co_return initialized;
}

void DivisionController::Hide() {
  m_visualRoot->SetActive(false);
  // Ends the waiting display at once, though the request goes on. Its end calls the same hook
  // again, so overrides must bear being called twice for one load.
  if (m_isFetchingData) OnFinishLoadingLeaderBoards(false);
}

void DivisionController::OnStartLoadingDivisions() { PleaseWaitPopup::SetVisible(true); }
void DivisionController::OnFinishLoadingDivisions(bool) { PleaseWaitPopup::SetVisible(false); }
void DivisionController::OnStartLoadingLeaderBoards() { PleaseWaitPopup::SetVisible(true); }
void DivisionController::OnFinishLoadingLeaderBoards(bool) { PleaseWaitPopup::SetVisible(false); }

void DivisionController::ShowDivisionError() {
  // The popup can outlive this screen, so the callback holds a Ref and tests it before clearing
  // the flag.
  Ref(RewardPopupUI::Instance())->Show("DIVISIONS", "Divisions not available!", "OK", [self = Ref(this)] {
    if (self) self->m_isInitializingDivision = false;
    RewardPopupUI::Instance()->Hide();
  });
}

// ---- The group

Task<> DivisionController::LoadLeaderBoard() {
  // Comes before the test for a running load: Hide may have closed the waiting display, and
  // opening again brings it back. The load already under way will then close it.
  OnStartLoadingLeaderBoards();
  if (std::exchange(m_isFetchingData, true)) co_return;
  bool failed = false;
  try {
    co_await SDK::SignedInUser().Division().UpdateLeaderBoard();
    const SDK::User& user = SDK::SignedInUser();
    if (user.Division().DivisionPlayers().empty()) {
      SetText(m_fetchingDataLabel, GetDefaultNoDataFoundMessage());
    } else {
      BuildLeaderBoardUI();
      const auto own = m_divisionPlayerUIViewList.find(user.PlayFabId());
      // The user may be missing from the group; the list then stays at its start.
      if (own != m_divisionPlayerUIViewList.end()) ScrollToElement(own->second->GetObject());
    }
    SetDivisionName(user.Division().DivisionId());
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Error while loading Division leader board:");
    failed = true;
  }
  // Both success and failure arrive here. A flag left set would block later loads and the quiet
  // updates.
  m_isFetchingData = false;
  OnFinishLoadingLeaderBoards(failed);
}

// Without a word, and the list stays where he has scrolled it. The player's row notes his rank in his profile, so an
// unchanged group must stay as it is: each list would bring the next profile, and with it the next list.
Task<> DivisionController::FollowLeaderBoard() {
  // Only a list that is already built is followed; the first one is left to LoadLeaderBoard.
  if (m_isFetchingData || m_divisionPlayerUIViewList.empty()) co_return;
  SDK::Division& own = SDK::SignedInUser().Division();
  // A copy, since the update changes the ranking that the division holds and the old one is needed
  // for comparison.
  const SDK::Division::Ranking shown = own.DivisionPlayers();
  co_await own.UpdateLeaderBoard();
  // The flag is tested again because a load may have begun during the wait, and that load builds
  // the list itself. An empty answer leaves the shown rows in place.
  if (!m_isFetchingData && !own.DivisionPlayers().empty() && !IsSameGroup(own.DivisionPlayers(), shown)) {
    BuildLeaderBoardUI();
  }
}

void DivisionController::BuildLeaderBoardUI() {
  m_divisionPlayerUIViewList.clear();
  DestroyChildren(*m_leaderBoardContentRoot);
  const SDK::Division& own = SDK::SignedInUser().Division();
  const SDK::DivisionDefinition& division = ZarnDivisionUtils::Definition(own.DivisionId());
  // Takes the highest rank, not the number of players, as the base of the demotion zone. It needs
  // at least one player, which both callers check beforehand.
  const int lastRank = std::ranges::max(own.DivisionPlayers(), {}, &SDK::DivisionGroupRank::rank).rank;
  // Goes through the whole group once per zone. ZoneOf gives each entry exactly one zone, and
  // within a zone the order of the ranking is kept.
  auto addRows = [&](DivisionZone zone, const DivisionPlayerUIView& ofZone) {
    for (const SDK::DivisionGroupRank& entry : own.DivisionPlayers()) {
      if (ZoneOf(entry, division, lastRank) == zone) InstantiateDivisionPrefab(entry, ofZone);
    }
  };
  auto addSeparator = [this](const Object& separator) { Copy(separator, m_leaderBoardContentRoot).SetActive(true); };

  addRows(DivisionZone::Promotion, *m_divisionPlayerUIViewPromote);
  // At this point the map holds promotion rows only, so an empty map means nobody is promoted. The
  // test would not work after the middle rows.
  if (!m_divisionPlayerUIViewList.empty()) addSeparator(*m_divisionSeparatorPromote);
  addRows(DivisionZone::Middle, *m_divisionPlayerUIViewNormal);
  // Depends on the division, not on the rows: the separator appears even when nobody stands below
  // it.
  if (division.demotionZone != 0) addSeparator(*m_divisionSeparatorDemote);
  addRows(DivisionZone::Demotion, *m_divisionPlayerUIViewDemote);
}

void DivisionController::InstantiateDivisionPrefab(const SDK::DivisionGroupRank& entry,
                                                   const DivisionPlayerUIView& ofZone) {
  // Of two entries with the same player id only the first gets a row.
  if (m_divisionPlayerUIViewList.contains(entry.playerId)) return;
  const SDK::User& user = SDK::SignedInUser();
  const bool isOwn = entry.playerId == user.PlayFabId();
  DivisionPlayerUIView& row =
      engine::Copy(isOwn ? *m_divisionPlayerUIViewHighlight : RowTemplateFor(entry, ofZone), m_leaderBoardContentRoot);
  row.SetActive(true);
  // The tap action copies the id, because it can run long after this entry has been replaced.
  row.FillView(entry.playerId, entry.rank, entry.playerAlias, entry.skillRating,
               user.Division().GetRankReward(entry.playerId).asset, [this, id = entry.playerId] { ShowProfile(id); });
  m_divisionPlayerUIViewList[entry.playerId] = row;
}

void DivisionController::ShowProfile(const std::string& playFabId) {
  if (ProfileInspectBaseUI* profile = ProfileInspectBaseUI::Instance()) profile->Show(playFabId);
}

void DivisionController::SetDivisionName(int id) { m_divisionNameLabel->text = ZarnDivisionUtils::Definition(id).name; }
void DivisionController::SetResetLabel(const std::string& nextRunTime) {
  SetText(m_divisionNextRunTimeLabel, nextRunTime);
}

// ---- All divisions, the highest at the top

void DivisionController::BuildDivisionsUI() {
  const auto& definitions = SDK::LoadedGameData().divisions.definitions;
  // Without definitions the entries built earlier are left standing.
  if (definitions.Count() == 0) return;
  // Clearing first lets this be called repeatedly without doubling the list.
  DestroyChildren(*m_divisionsContentRoot);
  for (const SDK::DivisionDefinition& definition : definitions) {
    DivisionUIView& entry = engine::Copy(EntryTemplateFor(definition), m_divisionsContentRoot);
    entry.SetActive(true);
    entry.FillView(definition);
    // Each entry moves to the front, which reverses the order: definitions 0, 1, 2 end up as 2, 1,
    // 0.
    entry.GetObject().SetFirst();
  }
}

void DivisionController::ToggleScreens() {
  m_leaderBoards->SetActive(!m_leaderBoards->ActiveSelf());
  m_divisions->SetActive(!m_divisions->ActiveSelf());
  // Counts from the end because the list is reversed: with five entries, division 1 is child 5 - 1
  // - 1 = 3. This relies on ids that run from 0 without gaps, in the order of the definitions.
  const int own = m_divisionsContentRoot->ChildCount() - 1 - SDK::SignedInUser().Division().DivisionId();
  // The range test covers a list that has not been built and an id that has no entry.
  if (m_divisions->ActiveSelf() && own >= 0 && own < m_divisionsContentRoot->ChildCount()) {
    ScrollToElement(*m_divisionsContentRoot->Child(own));
  }
}

void DivisionController::ScrollToElement(const Object& element) {
  if (ScrollView* view = element.GetAbove<ScrollView>()) ScrollTo(*view, element);
}

void DivisionController::ScrollTo(ScrollView& view, const Object& element) {
  // Rows added just now have no final position until the layout is rebuilt, so this must precede
  // reading it.
  RebuildLayoutNow(*view.content);
  // Otherwise a swipe still rolling would carry the view away from the element.
  view.StopMovement();
  const Vec3 place = view.content->LocalPosition();
  // An element at y -300 moves the content to 300, which brings it to the top. Near the end of the
  // list that would go too far, and the next call pulls it back.
  view.content->SetLocalPosition({place.x, -element.LocalPosition().y, 0});
  view.KeepWithinContent();
}

}  // namespace Kalvon::ZarnVorda
