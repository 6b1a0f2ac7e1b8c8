/*
 * Shows the events list or its lock, and beside it claims completed steps and presents their
 * rewards. ZarnEventsUI starts a routine that polls the progress while the tab is open. A step
 * that waits for its claim is queued as a popup turn, and the turn opens the event's page, plays
 * the animation, claims and shows the reward. Progress is read again after waits, since a step can
 * be claimed in the meantime.
 */
#include "client/screens/events/events_tab.h"

#include "client/app/core/app_core.h"
#include "client/app/menu/info_holder.h"
#include "client/app/menu/navigation_bar.h"
#include "client/app/menu/ui_manager.h"
#include "client/screens/chests/chest_rewards_screen.h"
#include "client/screens/common/feature_lock.h"
#include "client/screens/common/popup_queue.h"
#include "client/screens/events/events_utils.h"
#include "client/screens/events/joined_event_page.h"
#include "client/screens/events/step_reward_popup.h"
#include "client/ui/popups/failures.h"
#include "sdk/core/core.h"
#include "sdk/liveops/events/events.h"
#include "sdk/match/match_tracker.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr auto kEventsFeature = UnityCore::UnlockThesholdsFeature::Events;
constexpr float kSecondsToSeeCard = 2;

// An event without progress, or a step without a status, does not wait for a claim.
bool WaitsForClaim(const SDK::EventDefinition& event, const SDK::EventStepDefinition& step) {
  const std::optional<SDK::EventStepStatus> status = ZarnEventsUtils::GetStepProgress(event.id, step.index);
  return status && status->completed && !status->claimed;
}

EventRewardType FirstRewardType(const SDK::EventStepDefinition& step) {
  return EventReward(EventReward::Split(step.assetName)).RewardType();
}

bool IsTabOpen() {
  const UIManager* menu = UIManager::Instance();
  return menu && menu->NavigationBar()->StatisticsTab().IsOn();
}

}  // namespace

// ---- The list

DEFINE_FIELDS(ZarnEventSectionUI, EventsUIBase, m_title, m_lockView);

// A page is written when it opens; in another language it would stay as it is.
void ZarnEventSectionUI::OnWake() {
  engine::Localization::Changed().Add(*this, [this] { BackToList(); });
}

void ZarnEventSectionUI::Show() {
  const bool isOpen =
      ZarnUnlockThresholds::GetUnlockThresholdState(kEventsFeature) == ZarnUnlockThresholds::State::Unlock;
  m_infoView->SetActive(isOpen);
  m_linearEventView->SetActive(isOpen);
  if (isOpen) {
    m_userLevel.End();
    ShowEvents();
  } else {
    // A locked tab runs Show again when user data arrives, until the feature proves unlocked and
    // the branch above ends the subscription.
    m_userLevel = SDK::SignedInUser().UserDataReceivedEvent.Add([this] { Show(); });
    m_root->SetActive(false);
  }
  m_lockView->Show(kEventsFeature);
}

void ZarnEventSectionUI::OnDisable() {
  EventsUIBase::OnDisable();
  m_userLevel.End();
}

// The list is hidden first and the join view closed, so that the page is not shown together with
// them.
void ZarnEventSectionUI::MakeWayFor(EventsUIInfoBase& page, const SDK::EventDefinition& event) {
  Hide();
  m_infoView->Hide();
  page.Show(event);
}

bool ZarnEventSectionUI::BackToList() {
  const bool isOnPage = m_infoView->IsBeingShowed() || m_linearEventView->IsBeingShowed();
  if (isOnPage) Show();
  return isOnPage;
}

// Hide only switches off m_root and leaves the page views alone, so the page opened just before
// stays up.
void ZarnEventSectionUI::OnClickListEventItem(const SDK::EventDefinition& definition) {
  IsUserOnEvent(definition.id) ? ShowJoinedEvent(definition) : ShowJoinView(definition);
  Hide();
}

void ZarnEventSectionUI::OnJoinEvent(const SDK::EventDefinition& definition) {
  EventsUIBase::OnJoinEvent(definition);
  Hide();
}

void ZarnEventSectionUI::OnShow() {
  if (m_title) m_title->SetTerm("MainMenu/tab_events");
}

// ---- What the last match has brought

DEFINE_FIELDS(ZarnEventsUI, MonoSingleton, m_eventInfo, m_eventSectionUI, m_checkStepsCompletedDelay);

void ZarnEventsUI::OnStart() { Run(CheckEventsStepsCompleted()); }

// What is claimed on a page that the player does not see, he never learns of.
Routine ZarnEventsUI::CheckEventsStepsCompleted() {
  co_await engine::Seconds{m_checkStepsCompletedDelay};
  co_await engine::Until{IsTabOpen};
  co_await engine::Until{[] { return !SDK::RunningCore().MatchTracker()->IsGivingUp(); }};
  ClaimNewSteps();
  const ZarnInfoHolder* holder = ZarnInfoHolder::Instance();
  if (holder && !holder->MainMenuEventInfo().IsStepComplete()) {
    TakeTurn([this, event = holder->MainMenuEventInfo().eventDefinition] { return ShowFailedTry(event); });
  }
  while (true) {  // a match may be counted late, or have been played elsewhere
    co_await engine::Seconds{m_checkStepsCompletedDelay};
    co_await engine::Until{IsTabOpen};
    ClaimNewSteps();
  }
}

void ZarnEventsUI::ClaimNewSteps() {
  const SDK::User* user = SDK::User::GetInstance();
  if (!user) return;
  for (const SDK::EventProgress* progress : user->EventsState().GetAllEventsProgress()) {
    const SDK::EventDefinition* event = user->EventsState().GetEventDefinition(progress->id);
    if (!event || !event->stepsDefinition) continue;
    for (const SDK::EventStepDefinition& step : event->stepsDefinition->steps) {
      // The order of the tests matters: a step enters the set only when it waits for its claim, so
      // one completed later can still get its turn. The set keeps the polling from queueing the
      // same step again while its turn is pending.
      if (!WaitsForClaim(*event, step) || !m_stepsWithTurn.insert(&step).second) continue;
      // The turn keeps pointers to the event and the step, so both definitions must outlive it.
      TakeTurn([this, event, &step] { return SetProgressBar(event, &step); });
    }
  }
}

// All of them use the one page of an event, and a chest may follow.
void ZarnEventsUI::TakeTurn(std::function<Routine()> show) {
  // The first function starts the routine when the turn comes; the second tells the queue whether
  // it is still running.
  PopupQueue::Add(
      PopupQueue::Kind::EventStep, *this, [this, show] { m_turn = Run(show()); }, [this] { return m_turn.Running(); });
}

Routine ZarnEventsUI::SetProgressBar(const SDK::EventDefinition* event, const SDK::EventStepDefinition* step) {
  // Time may have passed since the step was queued, so a claim made meanwhile ends the turn before
  // the page opens.
  if (!WaitsForClaim(*event, *step)) co_return;
  m_eventSectionUI->MakeWayFor(*m_eventInfo, *event);
  co_await m_eventInfo->AnimateToNextStep(step->index);
  if (WaitsForClaim(*event, *step)) co_await ClaimStepReward(*event, *step);
  // A step still waiting here was not claimed. Of the claimed ones, only a card gets the extra
  // look at the details, for two seconds.
  if (WaitsForClaim(*event, *step) || FirstRewardType(*step) != EventRewardType::Card) co_return;
  m_eventInfo->ShowDetails(*event, *step);
  co_await engine::Seconds{kSecondsToSeeCard};
}

Routine ZarnEventsUI::ShowFailedTry(const SDK::EventDefinition* event) {
  m_eventSectionUI->MakeWayFor(*m_eventInfo, *event);
  if (SDK::SignedInUser().Streak().lose > 0) m_eventInfo->AnimateLastFailedStep();
  co_await engine::Seconds{1.3f};
}

Task<> ZarnEventsUI::ClaimStepReward(const SDK::EventDefinition& event, const SDK::EventStepDefinition& step) {
  const bool isChest = FirstRewardType(step) == EventRewardType::Chest;
  const Ref<ZarnChestRewardsUI> opening = isChest ? ZarnChestRewardsUI::Instance() : nullptr;
  // The chest screen saves currencies and cards before the claim can change them, and a failed
  // claim resets what was saved.
  if (opening) opening->SaveCurrenciesAndCardsBeforeShow();

  base::TaskSource<> done;
  ZarnEventsUtils::ClaimStepReward(
      *this, event.id, step.index, [done]() mutable { done.Set(); },
      [this, &step](const SDK::ItemCollection& rewards) { ShowStepReward(step, rewards); },
      [opening] {
        if (opening) opening->ResetSavedCurrenciesAndCards();
        Logger::LogError("[ZarnEvents] {}", DefaultErrorText());
      });
  // The task ends through onComplete, which comes after onSuccess or onFail, so the caller resumes
  // when the outcome has been handled.
  return done.GetTask();
}

// A currency has flown into the top bar, and a card is seen in the step's details.
void ZarnEventsUI::ShowStepReward(const SDK::EventStepDefinition& step, const SDK::ItemCollection& chestRewards) {
  m_listRewards = ZarnEventsUtils::GetRewards(step.assetName, ZarnEventsUtils::GetEventRewardBundle(step.eventReward));
  m_totalPopUps = static_cast<int>(m_listRewards.size());
  // GetRewards returns one or two rewards, never an empty vector, which front() relies on.
  const EventReward& first = m_listRewards.front();
  if (first.RewardType() == EventRewardType::Chest && !chestRewards.Empty() && ZarnChestRewardsUI::Instance()) {
    ZarnChestRewardsUI::Instance()->ShowReward(chestRewards, first.AssetID());
  }
}

// Two rewards move the counter from -1 to 0 and then to 1; the second call finds 2 == 1 + 1 and
// resets.
void ZarnEventsUI::ShowStepReward(const SDK::BundleDefinition* stepReward, const SDK::EventDefinition& event,
                                  const SDK::EventStepDefinition& step) {
  if (++m_currentPopUp < m_totalPopUps) {
    ZarnEventsClaimReward::Present(m_listRewards[m_currentPopUp], stepReward, event, step);
  }
  if (FinishStepReward()) Reset();
}

void ZarnEventsUI::Reset() {
  m_listRewards.clear();
  // With both at -1, FinishStepReward is false, as -1 is not 0.
  m_currentPopUp = m_totalPopUps = -1;
}

}  // namespace Kalvon::ZarnVorda
