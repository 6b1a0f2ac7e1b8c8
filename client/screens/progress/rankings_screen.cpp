/*
 * Switches the rankings screen between divisions, the global list and friends, and manages the
 * loading state of the global list. Each change of tab goes through ShowTab, which sets contents
 * and locks together. Choosing the global tab starts a load, which ends in FillData or OnPageLost,
 * and both take the loading sign away.
 */
#include "client/screens/progress/rankings_screen.h"

#include "client/ui/common/views.h"

namespace Kalvon::ZarnVorda {
namespace {

// Content needs both the selected tab and an unlocked feature. The lock view is told to show for
// the selected tab in either case.
void GateRankingsTab(bool isSelected, std::string_view feature, ZarnUnlockThresholds& lock, Object& content) {
  content.SetActive(isSelected && ZarnUnlockThresholds::IsUnlocked(feature));
  isSelected ? lock.Show(feature) : lock.Hide();
}

}  // namespace

DEFINE_FIELDS(ZarnLeaderboardUI, LeaderboardsUI, _fade, m_tabs, m_divisionsTab, m_leaderboardsTab, m_friendsTab,
              m_fastScroll, m_leaderboardLockView, m_leaderboardContent, m_divisionsLockView, m_divisionsContent,
              m_friendsLockView, m_friendsContent, m_divisionController, m_globalLeaderboardLoading, m_emptyMessage);

void ZarnLeaderboardUI::OnStart() {
  m_tabs->Initialize();  // which takes all that its buttons did
  OnTap(m_divisionsTab, *this, [this] { ShowDivisionsTab(); });
  OnTap(m_leaderboardsTab, *this, [this] { ShowLeaderboardsTab(); });
  OnTap(m_friendsTab, *this, [this] { ShowFriendsTab(); });
}

void ZarnLeaderboardUI::Show() {
  m_visualRoot->SetActive(true);
  _fade->Show();
  // Each opening starts at the divisions, so the global list is not loaded until its tab is
  // chosen.
  ShowDivisionsTab();
}

void ZarnLeaderboardUI::Hide() {
  SetLoadingAnimationState(false);
  LeaderboardsUI::Hide();
  _fade->Hide();
}

void ZarnLeaderboardUI::ShowTab(const std::string& tab) {
  m_tabs->ChangeTab(tab);
  GateRankingsTab(tab == "Divisions", "Divisions", *m_divisionsLockView, *m_divisionsContent);
  GateRankingsTab(tab == "Global", "Leaderboards", *m_leaderboardLockView, *m_leaderboardContent);
  GateRankingsTab(tab == "Friends", "Friends", *m_friendsLockView, *m_friendsContent);
  tab == "Divisions" ? m_divisionController->Show() : m_divisionController->Hide();
  // Comes after the gating above, because Initialize reads whether the global content is active.
  if (tab == "Global") Initialize();
}

void ZarnLeaderboardUI::Initialize() {
  // Behind its lock the content is inactive, so no loading sign is switched on.
  SetLoadingAnimationState(m_leaderboardContent->ActiveSelf());
  LeaderboardsUI::Initialize();
}

void ZarnLeaderboardUI::FillData(const Page& page) {
  // The base goes first: the empty message and the player's position both depend on the rows being
  // there.
  LeaderboardsUI::FillData(page);
  SetLoadingAnimationState(false);
  GetPlayerPosition();
}

void ZarnLeaderboardUI::OnPageLost() { SetLoadingAnimationState(false); }

void ZarnLeaderboardUI::SetLoadingAnimationState(bool state) {
  SetShown(m_globalLeaderboardLoading, state);
  // The empty message waits until loading has ended, so it does not appear beside the loading
  // sign.
  SetShown(m_emptyMessage, !state && Rows().empty());
}

// Where the arrows stop on their way.
void ZarnLeaderboardUI::GetPlayerPosition() {
  if (!m_currentPlayerPos) return;
  const auto rows = static_cast<float>(Rows().size());
  // Counts from 1 at the top towards 0. With 10 rows, index 2 gives 0.8 and stays. Index 7 gives
  // 0.3, which is below 0.4, and moves one row down to 0.2, so the last row ends at 0.
  const float place = 1 - static_cast<float>(std::ranges::find(Rows(), m_currentPlayerPos) - Rows().begin()) / rows;
  m_fastScroll->SetupInitialPosition(place < kScrollCorrection ? place - 1 / rows : place);
}

}  // namespace Kalvon::ZarnVorda
