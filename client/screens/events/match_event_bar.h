#pragma once
// In an event's match: the player's own count towards the step that he is at. The server decides afterwards.
//
//   a statistic of his -> the step's criteria -> the counter; at the next announcement of the match, the banner
//
// The banner comes at the first announcement, after every change, and for the last time when the step is reached.

#include "client/screens/events/step_item.h"

namespace Kalvon::ZarnVorda {

struct MemberPlace;
class ZarnEventsUIEventProgressInGame;

// One condition of a step.
class EventStepProgressCriteria {
 public:
  EventStepProgressCriteria(const SDK::StatCondition& condition, float progress);

  bool Report(std::string_view stat, int value);  // whether it counts that statistic
  bool IsCompleted() const;                       // never with an unknown operator
  // To be shown: a goal that is reached reads "2/2", however much he does; one that is missed tells by how much.
  float Progress() const { return IsCompleted() ? std::min(m_progress, m_goal) : m_progress; }

 private:
  std::string m_field, m_action = "sum", m_operator;  // "min", "max" and "occurrences" take the last value
  float m_progress, m_goal;
};

// The banner: it slides in with what the step asks for, and moves the bar on when that is done.
class ZarnEventUIProgressionInGameAnimation : public Component {
  DECLARE_FIELDS();

 public:
  void Initialize(EventStepsView& steps, bool animate);
  engine::Tween PlayEnterAnimation();
  engine::Tween PlayExitAnimation(float delay);
  void AnimateBarProgress();

 private:
  void SetWinCondition(int step);  // from 1; past the last one the text stays
  void ShowStepBeingPlayed();
  void UnlockCurrentCompleteStep();

  Ref<Text> m_winConditionText;
  Ref<Rect> m_root, m_centerPosition, m_outOfScreenPosition;
  float m_enterAnimationTime = 1, m_exitAnimationTime = 1, m_barProgressTime = 0.45f, m_unlockAnimationTime = 0.3f;
  engine::Ease m_enterEase = engine::Ease::OutBack, m_exitEase = engine::Ease::OutBack;
  engine::Ease m_barProgressEase = engine::Ease::OutExpo;

  Ref<EventStepsView> m_eventProgressInGame;
  int m_currentCompleteSteps = 0;
};

// In any other match it destroys itself.
class ZarnEventsUIEventProgressInGame : public EventStepsView {
  DECLARE_FIELDS();

 public:
  void Show(const SDK::EventDefinition& event, OnEvent = {}) override;
  void CalcStatOnCriterias(std::string_view stat, int value);

  // The counter and its small bar: they come in the middle, and shrink into the upper left corner.
  void VFXStartupAnimation();
  void VFXSetElementsPosition(Object& target, std::function<void()> onComplete, float delay);
  void VFXShowProgressStepsBar(std::function<void()> onComplete);
  void VFXHideProgressStepsBar(std::function<void()> onComplete);
  void VFXPulsateStep(Object& step);
  void VFXPulsateLaurel(std::string newCount);
  void AutoHideBar(float seconds) { VFXSetElementsPosition(*m_topLeftPositionHolder, {}, seconds); }

 private:
  void OnStart() override { Run(FollowMatch()); }
  Routine FollowMatch();
  void OnStatUpdate(MemberPlace member, std::string_view stat, int value);
  void OnShowPlayPhaseUI();
  void UpdateEventProgress(float progress);
  engine::Tween MoveElements(float scale);
  engine::Tween MoveStepsBar(float alpha, float y);
  void Pulsate(Object& object, float factor, std::function<void()> atTheTop = {});

  Ref<Text> m_winCounter, m_winContainerText;
  Ref<Object> m_topLeftPositionHolder, m_elementHolders;
  Ref<CanvasGroup> m_laurelGroup, m_barGroup;
  Ref<engine::Slider> m_barSlider;
  float m_animDuration = 0.7f;
  engine::Ease m_animEase = engine::Ease::InExpo;
  Ref<ZarnEventUIProgressionInGameAnimation> m_animation;
  float m_enterDelay = 0.25f, m_visibleTime = 2.5f;

  std::vector<EventStepProgressCriteria> m_stepsCriterias;
  bool m_isProgressNotificationQueued = false, m_hasProgress = false, m_hasCounter = false;
  base::Subscription m_announcements;
};

}  // namespace Kalvon::ZarnVorda
