/*
 * Counts the player's own statistics during an event's match against the first step that he has
 * not completed, and shows the result in a counter and a banner. FollowMatch waits for the match's
 * listener, subscribes, and takes the starting values from the stored progress. Each matching
 * statistic then updates the criteria and the counter and sets flags, which the next announcement
 * takes and turns into one banner. The stored progress is not written here, so a step reached in
 * this match is shown as the completed count plus one.
 */
#include "client/screens/events/match_event_bar.h"

#include "client/app/menu/main_canvas.h"
#include "client/screens/events/events_utils.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "game/match/kalvon_game_match.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr float kCornerScale = 0.4f;  // of the counter

}  // namespace

// ---- A condition

EventStepProgressCriteria::EventStepProgressCriteria(const SDK::StatCondition& condition, float progress)
    : m_operator(condition.op), m_progress(progress), m_goal(condition.value) {
  // "damage.max" becomes the field "damage" with the action "max"; a plain "damage" keeps the
  // action "sum".
  const std::vector<std::string_view> parts = base::Split(condition.field, '.');
  m_field = parts[0];
  if (parts.size() > 1) m_action = parts[1];
}

bool EventStepProgressCriteria::Report(std::string_view stat, int value) {
  if (stat != m_field) return false;
  const bool replaces = m_action == "min" || m_action == "max" || m_action == "occurrences";
  // With 3 counted and 2 reported, a sum gives 5, and the replacing actions give 2. A sum
  // therefore expects increments, while for "min" and "max" the reported value must already be the
  // extreme, as nothing is compared here.
  m_progress = static_cast<float>(value) + (replaces ? 0 : m_progress);
  return true;
}

bool EventStepProgressCriteria::IsCompleted() const {
  const std::pair<std::string_view, bool> outcomes[] = {{"greater than or equal", m_progress >= m_goal},
                                                        {"greater than", m_progress > m_goal},
                                                        {"less than", m_progress < m_goal},
                                                        {"less than or equal", m_progress <= m_goal},
                                                        {"equals", m_progress == m_goal}};
  // Looks for the pair of this operator's name and true. With "less than", a progress of 2 and a
  // goal of 3, that pair is in the table; an unknown name has no row and so never matches.
  return std::ranges::count(outcomes, std::pair<std::string_view, bool>(m_operator, true)) > 0;
}

// ---- The banner

DEFINE_FIELDS(ZarnEventUIProgressionInGameAnimation, Component, m_winConditionText, m_root, m_centerPosition,
              m_outOfScreenPosition, m_enterAnimationTime, m_enterEase, m_exitAnimationTime, m_exitEase,
              m_barProgressTime, m_barProgressEase, m_unlockAnimationTime);

void ZarnEventUIProgressionInGameAnimation::Initialize(EventStepsView& steps, bool animate) {
  m_eventProgressInGame = steps;
  // The stored count still stands as it was before the match. With 2 steps done and the third just
  // reached this is 3: the banner names step 3, shows it locked and leaves the bar at 2 until
  // AnimateBarProgress. Without a step reached it is 2, and step 3 is marked as the one being
  // played.
  m_currentCompleteSteps = steps.GetCompletedSteps() + (animate ? 1 : 0);
  if (!animate) {
    steps.SetBarProgress(m_currentCompleteSteps);
    return ShowStepBeingPlayed();
  }
  SetWinCondition(m_currentCompleteSteps);
  if (ZarnEventsUIPreviewStepItem* reached = steps.GetStepContainer(m_currentCompleteSteps)) reached->SetLocked();
  steps.SetBarProgress(m_currentCompleteSteps - 1);
}

engine::Tween ZarnEventUIProgressionInGameAnimation::PlayEnterAnimation() {
  if (GameMainCanvas* canvas = GameMainCanvas::Instance()) {
    canvas->FadeInBackground(m_enterAnimationTime / 2, 0).SetEase(engine::Ease::OutExpo);
  }
  engine::KillTweens(*m_root);  // it may be about to leave
  // A delay that the caller sets on the returned tween holds back this slide only; the background
  // above has started already.
  return engine::AnchorTo(*m_root, m_centerPosition->AnchoredPosition(), m_enterAnimationTime).SetEase(m_enterEase);
}

engine::Tween ZarnEventUIProgressionInGameAnimation::PlayExitAnimation(float delay) {
  if (GameMainCanvas* canvas = GameMainCanvas::Instance()) {
    // The background is given the same delay as the slide, so both begin to leave together.
    canvas->FadeOutBackground(m_exitAnimationTime / 2, delay).SetEase(engine::Ease::OutExpo);
  }
  return engine::AnchorTo(*m_root, m_outOfScreenPosition->AnchoredPosition(), m_exitAnimationTime)
      .SetEase(m_exitEase)
      .Delay(delay);
}

void ZarnEventUIProgressionInGameAnimation::AnimateBarProgress() {
  // For the first step the bar has no way to go, so the step is unlocked at once.
  if (m_currentCompleteSteps == 1) UnlockCurrentCompleteStep();
  if (m_currentCompleteSteps <= 1) return;
  const float place = m_eventProgressInGame->GetBarProgress(m_currentCompleteSteps);
  engine::SlideTo(m_eventProgressInGame->Slider(), place, m_barProgressTime).SetEase(m_barProgressEase);
  // By default this comes after 0.3 s, while the bar is still on its 0.45 s way. It runs on real
  // time, whatever the speed of the game.
  engine::After(*this, m_unlockAnimationTime, [this] { UnlockCurrentCompleteStep(); }).RealTime();
}

void ZarnEventUIProgressionInGameAnimation::UnlockCurrentCompleteStep() {
  if (ZarnEventsUIPreviewStepItem* reached = m_eventProgressInGame->GetStepContainer(m_currentCompleteSteps)) {
    reached->SetCompleted();
    reached->SetClaimed(true, false);
  }
  // From here the banner tells what the following step asks for.
  ShowStepBeingPlayed();
}

void ZarnEventUIProgressionInGameAnimation::ShowStepBeingPlayed() {
  const int step = m_currentCompleteSteps + 1;
  if (ZarnEventsUIPreviewStepItem* item = m_eventProgressInGame->GetStepContainer(step)) item->SetAsActiveStep();
  SetWinCondition(step);
}

void ZarnEventUIProgressionInGameAnimation::SetWinCondition(int step) {
  const ZarnEventsUIPreviewStepItem* item = m_eventProgressInGame->GetStepContainer(step);
  // A step without a condition leaves the former text standing.
  if (!item || !item->StepDefinition()->condition) return;
  m_winConditionText->text = ZarnLoc::GetEventStepCondition(*item->StepDefinition()->condition);
}

// ---- Following the match

DEFINE_FIELDS(ZarnEventsUIEventProgressInGame, EventStepsView, m_winCounter, m_winContainerText,
              m_topLeftPositionHolder, m_elementHolders, m_laurelGroup, m_barGroup, m_barSlider, m_animDuration,
              m_animEase, m_animation, m_enterDelay, m_visibleTime);

// Stays only in a match whose event has steps and has been entered by the player. The listener may
// come later than the match, so both are asked for again in each frame.
Routine ZarnEventsUIEventProgressInGame::FollowMatch() {
  const KalvonGameMatch* match = KalvonGameMatch::Current();
  const SDK::EventDefinition* event = match ? match->Event() : nullptr;
  if (!event || !event->hasSteps || !ZarnEventsUtils::GetEventProgress(event->id)) {
    co_return engine::Destroy(GetObject());
  }

  while (!(match = KalvonGameMatch::Current()) || !match->GameEventsListener()) co_await engine::NextFrame{};
  match->GameEventsListener()->OnUnitStatUpdate.Add(
      *this, [this](MemberPlace member, std::string_view, std::string_view stat, int value) {
        OnStatUpdate(member, stat, value);
      });
  match->GameEventsListener()->OnCardStatUpdate.Add(
      *this, std::bind_front(&ZarnEventsUIEventProgressInGame::OnStatUpdate, this));
  // Kept in a member so that OnShowPlayPhaseUI can end it once the step has been reached.
  m_announcements = EventShowPlayPhaseUI::OnRaised.Add([this](const EventShowPlayPhaseUI&) { OnShowPlayPhaseUI(); });
  Show(*event);
  // Asks for a banner at the first announcement, before any statistic has changed.
  m_isProgressNotificationQueued = true;
}

void ZarnEventsUIEventProgressInGame::Show(const SDK::EventDefinition& event, OnEvent) {
  m_eventDefinition = &event;
  AddStepItems();
  SetGroupSpacing();
  m_barSlider->maximum = static_cast<float>(GetNumberOfSteps());
  m_barSlider->SetValue(static_cast<float>(GetCompletedSteps()));

  for (const SDK::EventStepDefinition& step : Steps()) {
    const std::optional<SDK::EventStepStatus> status = ZarnEventsUtils::GetStepProgress(event.id, step.index);
    // Passes over steps that are done and those without a condition on statistics. The first one
    // left supplies all the criteria and ends the loop; if there is none, the criteria stay empty
    // and the counter never appears.
    if ((status && status->completed) || !step.condition || step.condition->statCondition.empty()) continue;
    for (const SDK::StatCondition& condition : step.condition->statCondition) {
      m_stepsCriterias.emplace_back(condition, ZarnEventsUtils::GetStatistic(event.id, condition.field));
    }
    SetText(m_winContainerText, fmt::format("/{}", step.condition->statCondition.front().value));
    return UpdateEventProgress(m_stepsCriterias.front().Progress());
  }
}

void ZarnEventsUIEventProgressInGame::OnStatUpdate(MemberPlace member, std::string_view stat, int value) {
  const KalvonGameMatch* match = KalvonGameMatch::Current();
  // The match is looked up anew for each update, and a place outside its teams or members is
  // ignored.
  if (!match || member.team >= match->Teams().size()) return;
  const auto& members = match->Teams()[member.team]->Members();
  // Updates arrive for other members too; only those of the signed-in user count.
  if (member.member < members.size() && members[member.member]->UserId() == SDK::SignedInUser().PlayFabId()) {
    CalcStatOnCriterias(stat, value);
  }
}

void ZarnEventsUIEventProgressInGame::CalcStatOnCriterias(std::string_view stat, int value) {
  for (EventStepProgressCriteria& criteria : m_stepsCriterias) {
    if (!criteria.Report(stat, value)) continue;
    m_isProgressNotificationQueued = true;
    // Every condition of the step has to hold: 2 of 2 on one and 0 of 1 on another is not enough.
    // Once set, the flag survives a later value that falls back, until a banner takes it.
    m_hasProgress |= std::ranges::all_of(m_stepsCriterias, &EventStepProgressCriteria::IsCompleted);
    UpdateEventProgress(criteria.Progress());
    VFXPulsateLaurel("");
  }
}

void ZarnEventsUIEventProgressInGame::UpdateEventProgress(float progress) {
  SetText(m_winCounter, fmt::format("{}", progress));
}

void ZarnEventsUIEventProgressInGame::OnShowPlayPhaseUI() {
  // Taking the flag makes one banner out of however many changes came since the last announcement.
  if (!m_animation || !std::exchange(m_isProgressNotificationQueued, false)) return;
  const bool isReached = std::exchange(m_hasProgress, false);
  if (isReached) m_announcements.End();
  m_animation->Initialize(*this, isReached);
  // By default the banner waits 0.25 s, slides in for 1 s, stands for 2.5 s and leaves in 1 s. The
  // bar moves while it stands, and the counter comes the first time it leaves, if there is
  // something to count.
  m_animation->PlayEnterAnimation().Delay(m_enterDelay).OnEnd([this, isReached] {
    if (isReached) m_animation->AnimateBarProgress();
    m_animation->PlayExitAnimation(m_visibleTime).OnBegin([this] {
      if (!m_stepsCriterias.empty() && !std::exchange(m_hasCounter, true)) VFXStartupAnimation();
    });
  });
}

// ---- The counter

// In its corner at once: the middle is for the match's announcements.
void ZarnEventsUIEventProgressInGame::VFXStartupAnimation() {
  // The parent comes first, since scale and anchored position are relative to it.
  m_elementHolders->SetParent(*m_topLeftPositionHolder);
  m_elementHolders->SetLocalScale(Vec3(kCornerScale));
  m_elementHolders->GetRect()->SetAnchoredPosition(Vec2(0));
  engine::FadeTo(*m_laurelGroup, 1, m_animDuration).SetEase(m_animEase);
}

void ZarnEventsUIEventProgressInGame::VFXSetElementsPosition(Object& target, std::function<void()> onComplete,
                                                             float delay) {
  // Already there or on its way: nothing moves, and onComplete is not called.
  if (m_elementHolders->Parent() == &target) return;
  m_elementHolders->SetParent(target);
  const auto intoTheCorner = [=, this] {
    // Into the corner the bar goes first and the counter shrinks afterwards; into sight it is the
    // other way round. The callbacks hold copies of their arguments, because they run long after
    // this call has returned.
    VFXHideProgressStepsBar([=, this] { MoveElements(kCornerScale).OnEnd([=] { RunIfSet(onComplete); }); });
  };
  const auto intoSight = [=, this] { MoveElements(1).OnEnd([=, this] { VFXShowProgressStepsBar(onComplete); }); };
  const bool isCorner = &target == m_topLeftPositionHolder.Get();
  engine::After(*this, delay, [=] { isCorner ? intoTheCorner() : intoSight(); }).RealTime();
}

void ZarnEventsUIEventProgressInGame::VFXShowProgressStepsBar(std::function<void()> onComplete) {
  MoveStepsBar(1, -180).OnEnd([=, this] {
    // Stops half a step short of the completed count: 2.5 for 3 steps, and 0 for none.
    engine::SlideTo(*m_barSlider, std::max(static_cast<float>(GetCompletedSteps()) - 0.5f, 0.0f), 1).OnEnd([=, this] {
      // Sends everything back to the corner after 2 s. If the elements have never left it, this
      // does nothing and the bar stays.
      AutoHideBar(2);
      RunIfSet(onComplete);
    });
  });
}

void ZarnEventsUIEventProgressInGame::VFXHideProgressStepsBar(std::function<void()> onComplete) {
  MoveStepsBar(0, -300).OnEnd([=] { RunIfSet(onComplete); });
}

engine::Tween ZarnEventsUIEventProgressInGame::MoveElements(float scale) {
  engine::ScaleTo(*m_elementHolders, Vec3(scale), m_animDuration).SetEase(m_animEase);
  // The scaling takes just as long, so the end of this tween stands for both.
  return engine::AnchorTo(*m_elementHolders->GetRect(), Vec2(0), m_animDuration).SetEase(m_animEase);
}

engine::Tween ZarnEventsUIEventProgressInGame::MoveStepsBar(float alpha, float y) {
  // Waits a fifth of the time and fades for the rest, to end together with the move: 0.14 s and
  // 0.56 s make the default 0.7 s.
  engine::FadeTo(*m_barGroup, alpha, 0.8f * m_animDuration).Delay(0.2f * m_animDuration).SetEase(m_animEase);
  return engine::AnchorYTo(*m_barGroup->GetRect(), y, m_animDuration);
}

void ZarnEventsUIEventProgressInGame::VFXPulsateStep(Object& step) { Pulsate(step, 1.2f); }

void ZarnEventsUIEventProgressInGame::VFXPulsateLaurel(std::string newCount) {
  // The number changes where the laurel is largest, after half the duration.
  Pulsate(m_laurelGroup->GetObject(), 1.4f, [=, this] {
    if (!newCount.empty()) m_winCounter->text = newCount;
  });
}

// A pulse that is still running ends first, or the object would keep growing.
void ZarnEventsUIEventProgressInGame::Pulsate(Object& object, float factor, std::function<void()> atTheTop) {
  engine::FinishTweens(object);
  engine::Sequence pulse(object);
  pulse.Append(engine::ScaleTo(object, object.LocalScale() * factor, m_animDuration / 2).SetEase(engine::Ease::InExpo));
  if (atTheTop) pulse.AppendCall(std::move(atTheTop));
  // Both scales are read while the sequence is being built, before it has run, so this leads back
  // to the size from before the pulse: with a factor of 1.4, from 1 to 1.4 and back to 1.
  pulse.Append(engine::ScaleTo(object, object.LocalScale(), m_animDuration / 2).SetEase(engine::Ease::OutExpo));
}

}  // namespace Kalvon::ZarnVorda
