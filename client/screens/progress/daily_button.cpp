/*
 * Keeps the daily challenges button up to date: its bar, glow, badge, animation and countdown.
 * Events, the match tab and the player's updates all lead to OnDailyChallengesUpdate, which waits
 * a little and then calls UpdateState and UpdateUIObjectState. Both count the challenges afresh
 * and compare them with CompleteOnBar, the count that the bar last showed, which is kept outside
 * the component. The countdown runs apart from this, driven by OnFrame.
 */
#include "client/screens/progress/daily_button.h"

#include "client/app/menu/navigation_bar.h"
#include "client/app/menu/ui_manager.h"
#include "client/app/menu/zarn_utils.h"
#include "client/screens/progress/challenge_tabs.h"
#include "client/screens/progress/challenges_screen.h"
#include "client/screens/store/per_game_data.h"
#include "client/ui/common/follow_player.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/core/core.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr float kAnimationTransitionTime = 0.45f;

struct DayOfChallenges {
  int count = 0, complete = 0;  // complete ones may be claimed or not
  bool rewardWaits = false;
  // Also true for a day without challenges, since 0 equals 0.
  bool AllComplete() const { return complete == count; }
};

DayOfChallenges ChallengesOfToday() {
  DayOfChallenges day;
  for (const SDK::DailyChallengesProgress& progress : SDK::RunningCore().DailyChallenges()->GetProgress()) {
    ++day.count;
    // A claimed challenge counts as complete even if it is still reported as not finished.
    day.complete += !progress.IsNotFinished() || progress.IsClaimed();
    day.rewardWaits |= progress.IsReadyToBeClaimed();
  }
  return day;
}

// It outlives the menu's scene, so that after a match the bar fills by what that match has added.
struct ShownDailyCount {
  // Starts from the present count, so the first bar does not animate progress that was made before
  // it existed.
  explicit ShownDailyCount(const SDK::GameData&) : complete(ChallengesOfToday().complete) {}
  int complete;
};

int& CompleteOnBar() { return PerGameData<ShownDailyCount>().complete; }

}  // namespace

DEFINE_FIELDS(ZarnDailyChallengesButton, Component, m_button, m_fragmentBar, m_unlockFeature, m_animator, m_glowImage,
              m_nextDailyChallengegsRemainingTime, m_updateUITimerDelay, m_newDailyChallengesBadge,
              m_onDailyChallengesComplete, m_onDailyChallengesRemaining, m_dailyChallengesUpdateDelay,
              m_dailyChallengesStateUpdateDelay);

void ZarnDailyChallengesButton::OnWake() {
  OnTap(m_button, *this, [this] { ShowDailyChallenges(); });
  SetShown(m_newDailyChallengesBadge, false);
}

void ZarnDailyChallengesButton::OnStart() {
  if (!SDK::Core::Instance()) return;
  // The bar is first set to the remembered count; the delayed update then moves it on. If it was
  // left at 1 and a match completed another challenge, it appears at 1 and then fills to 2.
  ConstructBar();
  OnDailyChallengesUpdate();
  UpdateRemainingTime();
  Listen();
  UpdateUIObjectState();
  FollowPlayer(*this, GetObject(), [this] { OnDailyChallengesUpdate(); });
}

void ZarnDailyChallengesButton::ConstructBar() {
  m_fragmentBar->Setup(ChallengesOfToday().count);
  m_fragmentBar->SetValueImmediately(CompleteOnBar());
}

void ZarnDailyChallengesButton::Listen() {
  if (const UIManager* menu = UIManager::Instance()) {
    menu->NavigationBar()->MacthTab().AddListener(*this, [this] { OnDailyChallengesUpdate(); });
  }
  SDK::RunningCore().DailyChallenges()->DailyChallengesClaimedEvent.Add(*this, [this](const auto&, const auto&) {
    // This delay comes on top of the one inside OnDailyChallengesUpdate: with the defaults, 0.5
    // and 0.5, the look changes 1 after the claim.
    ZarnUtils::DelayAction(*this, m_dailyChallengesUpdateDelay, [this] { OnDailyChallengesUpdate(); });
  });
  ZarnDailyChallengesController* tab = ZarnDailyChallengesController::Instance();
  if (!tab) return;
  tab->OnNewDailyChallengesAvalible.Add(*this, [this] {
    m_fragmentBar->SetValueImmediately(CompleteOnBar());  // yesterday's go at once
    OnDailyChallengesUpdate();
    SetShown(m_newDailyChallengesBadge, true);
  });
  tab->OnShow.Add(*this, [this] { SetShown(m_newDailyChallengesBadge, false); });
}

void ZarnDailyChallengesButton::ShowDailyChallenges() {
  ZarnChallengesUI* screen = ZarnChallengesUI::Instance();
  if (!screen) return;
  screen->Show();
  screen->ShowDailyChallenges();
}

void ZarnDailyChallengesButton::OnDailyChallengesUpdate() {
  ZarnUtils::DelayAction(*this, m_dailyChallengesStateUpdateDelay, [this] {
    // Checked when the delay is over, because the user may have gone in the meantime.
    if (!SDK::User::GetInstance()) return;
    UpdateState();
    UpdateUIObjectState();
  });
  if (m_unlockFeature) m_unlockFeature->UpdateLockFeature();
}

void ZarnDailyChallengesButton::UpdateState() {
  // The bar comes first, as its result picks the animation. If it moved and a reward waits,
  // "ScoreUp" plays for 0.45 before "ReadyToClaim"; in the other cases the lasting state is
  // triggered at once.
  const bool hasGrown = TryUpdateProgressBar(), rewardWaits = ChallengesOfToday().rewardWaits;
  SetShown(m_glowImage, rewardWaits);
  if (!hasGrown || !rewardWaits) return m_animator->SetTrigger(rewardWaits ? "ReadyToClaim" : "Normal");
  m_animator->SetTrigger("ScoreUp");
  ZarnUtils::DelayAction(*this, kAnimationTransitionTime, [this] { m_animator->SetTrigger("ReadyToClaim"); });
}

bool ZarnDailyChallengesButton::TryUpdateProgressBar() {
  const DayOfChallenges day = ChallengesOfToday();
  // A completed day is left to UpdateUIObjectState, which empties the bar. With 2 of 3 complete
  // and 1 on the bar, the bar moves to 2 and this returns true; with 3 of 3 it returns false.
  if (day.AllComplete() || day.complete == CompleteOnBar()) return false;
  m_fragmentBar->SetValue(CompleteOnBar() = day.complete, true);
  return true;
}

void ZarnDailyChallengesButton::UpdateUIObjectState() {
  if (!ChallengesOfToday().AllComplete()) return m_onDailyChallengesRemaining.ActivateState(false);
  m_onDailyChallengesComplete.ActivateState(false);
  // The remembered count goes to 0 together with the bar, so the next set of challenges fills it
  // from empty.
  m_fragmentBar->SetValueImmediately(CompleteOnBar() = 0);
}

void ZarnDailyChallengesButton::OnFrame() {
  m_timer += engine::Time().step;
  if (m_timer >= m_updateUITimerDelay) UpdateRemainingTime();
}

void ZarnDailyChallengesButton::UpdateRemainingTime() {
  // Reset before the user is checked, so that without a user the next try waits for a full delay
  // instead of coming every frame.
  m_timer = 0;
  if (!SDK::User::GetInstance()) return;
  SetText(m_nextDailyChallengegsRemainingTime, ZarnLoc::GetTranslationOrDefault("DailyChallenges/NextIn") + " " +
                                                   SDK::RunningCore().DailyChallenges()->RemainingTimeToString());
}

}  // namespace Kalvon::ZarnVorda
