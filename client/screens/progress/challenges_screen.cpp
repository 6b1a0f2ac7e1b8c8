/*
 * Opens and closes the challenges popup, leads to one of its two tabs, and keeps two bars and a
 * badge in step with them. Choosing a tab marks it in the header and calls Show on its controller,
 * which raises OnShow. The bars count again on that event and the badge goes out on it, so neither
 * is called by the popup. They find the controllers through Instance when they start.
 */
#include "client/screens/progress/challenges_screen.h"

#include "client/screens/progress/challenge_tabs.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/fade_background.h"
#include "sdk/core/core.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {
namespace {

// Claimed or not makes no difference here: 3 finished out of 5 sets a maximum of 5 and a value of
// 3. An empty list sets both to 0.
template <class Progress>
void ShowFinishedShare(ZarnBarUI& bar, const std::vector<Progress>& challenges) {
  bar.SetMaxValue(static_cast<float>(challenges.size()));
  bar.UpdateBarValue(static_cast<int>(std::ranges::count(challenges, false, &Progress::IsNotFinished)));
}

}  // namespace

DEFINE_FIELDS(ZarnChallengesHeaderTabs, HeaderTabs, m_achievementsUI, m_dailyChallengesUI, m_achievementsTabID,
              m_dailyChallengesTabID);

void ZarnChallengesHeaderTabs::Initialize() {
  // A second run would add the tap handlers again, and one tap would then load the list twice.
  if (m_initialized) return;
  HeaderTabs::Initialize();
  for (const TabButtonVFXData& tab : m_tabButtonsData) {
    // Buttons are matched by id, so a tab with any other id gets no handler here.
    if (tab.id == m_achievementsTabID) OnTap(tab.button, *this, [this] { ShowAchievements(); });
    if (tab.id == m_dailyChallengesTabID) OnTap(tab.button, *this, [this] { ShowDailyChallenges(); });
  }
}

void ZarnChallengesHeaderTabs::ShowAchievements() {
  ChangeTab(m_achievementsTabID);
  m_achievementsUI->Show();
}

void ZarnChallengesHeaderTabs::ShowDailyChallenges() {
  ChangeTab(m_dailyChallengesTabID);
  m_dailyChallengesUI->Show();
}

DEFINE_FIELDS(ZarnChallengesUI, MonoSingleton, m_headerTabs, m_root, m_closeButton, m_fadeBackground,
              &ZarnChallengesUI::Show, &ZarnChallengesUI::Hide);

// The popup starts closed, whatever state the scene left its root in.
void ZarnChallengesUI::OnStart() {
  OnTap(m_closeButton, *this, [this] { Hide(); });
  m_fadeBackground->OnPointerUpAction.Add(*this, [this] { Hide(); });
  Hide();
}

void ZarnChallengesUI::Show() {
  m_root->SetActive(true);
  ShowAchievements();
}

// Neither this nor ShowDailyChallenges switches the root on; that is done by Show, which then
// picks the achievements. To open at the daily challenges, call Show first.
void ZarnChallengesUI::ShowAchievements() {
  if (m_headerTabs) m_headerTabs->ShowAchievements();
}

void ZarnChallengesUI::ShowDailyChallenges() {
  // Asked here because the header's own method goes to the tab without looking at the lock.
  if (!ZarnUnlockThresholds::IsUnlocked("DailyChallenges")) return ShowAchievements();
  if (m_headerTabs) m_headerTabs->ShowDailyChallenges();
}

DEFINE_FIELDS(ZarnAchievementsBar, ZarnBarUI);

void ZarnAchievementsBar::OnStart() {
  ZarnBarUI::OnStart();
  // Counted once at the start, so the bar is filled before the tab is first shown. If there is no
  // such tab, this remains the only count.
  UpdateBarProgress();
  if (auto* tab = ZarnAchievementsController::Instance()) tab->OnShow.Add(*this, [this] { UpdateBarProgress(); });
}

void ZarnAchievementsBar::UpdateBarProgress() {
  ShowFinishedShare(*this, SDK::RunningCore().Achievements()->GetAchievementsProgress());
}

DEFINE_FIELDS(ZarnDailyChallengesBar, ZarnBarUI);

void ZarnDailyChallengesBar::OnStart() {
  ZarnBarUI::OnStart();
  UpdateBarProgress();
  if (auto* tab = ZarnDailyChallengesController::Instance()) tab->OnShow.Add(*this, [this] { UpdateBarProgress(); });
}

void ZarnDailyChallengesBar::UpdateBarProgress() {
  ShowFinishedShare(*this, SDK::RunningCore().DailyChallenges()->GetProgress());
}

DEFINE_FIELDS(ZarnNewDailyChallengesBadge, ZarnCustomBadge);

void ZarnNewDailyChallengesBadge::OnStart() {
  ZarnCustomBadge::OnStart();
  auto* tab = ZarnDailyChallengesController::Instance();
  if (!tab) return;
  tab->OnNewDailyChallengesAvalible.Add(*this, [this] { SetBadgeEnableValue(true); });
  tab->OnShow.Add(*this, [this] {
    // OnShow may be raised while the badge itself is out of sight. It then stays lit, and goes out
    // at a later OnShow that finds it in the scene.
    if (GetObject().ActiveInScene()) SetBadgeEnableValue(false);
  });
}

}  // namespace Kalvon::ZarnVorda
