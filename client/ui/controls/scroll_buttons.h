#pragma once
// Buttons that take a vertical list to its top and to its bottom. Positions run from 0, the bottom, to 1.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

// On a list's content: tells, a frame later and once, that its children have changed.
class ScrollRectContent : public Component {
  DECLARE_FIELDS();

 public:
  Event<Rect&> OnTransformChildrenChangedEvent;

 private:
  void OnChildrenChanged() override;
  Routine InvokeEvent();

  engine::RoutineHandle m_routine;
};

// Each button shows while there is something further in its direction.
class ScrollRectHandlers : public Component {
  DECLARE_FIELDS();

 public:
  enum class EMovement { None, Down, Up };

  void MoveToPosition(float position, bool instant = false);
  float LastPosition() const { return m_lastPosition; }
  void UpdateButtons(float positionY);
  void ShowBottomBtn(bool show);
  void ShowTopBtn(bool show);

 private:
  void OnWake() override;
  void OnScrollViewChanged(Vec2 position);
  Routine GoToPosition(float targetPosition);

  Ref<Button> m_bottomBtn, m_topBtn;
  Ref<ScrollView> m_scrollRect;
  float m_goToPositionDuration = 0.5f;
  engine::Curve m_goToPositionCurve{{{0, 0}, {1, 1}}};

  float m_lastPosition = 1;
  engine::RoutineHandle m_goToPositionRoutine;
  EMovement m_movement = EMovement::None;
  bool m_showButtons = false;  // the content is taller than the viewport
};

// Arrows that appear for a while when the list moves, and stop at the player's own row on their way.
class ZarnFastScroll : public Component {
  DECLARE_FIELDS();

 public:
  void Enable();
  void Disable() { m_listening.clear(); }
  void SetupInitialPosition(float pos) { m_highlightPosition = pos; }  // 0: nowhere to stop
  void GoUp() { GoTowards(1); }
  void GoDown() { GoTowards(0); }
  void FadeArrows(bool fade);

 private:
  void OnWake() override;
  void ShowArrows();
  void GoTowards(float end);

  Ref<ScrollView> m_scrollRect;
  Ref<Button> m_up, m_down;
  Ref<CanvasGroup> m_topContainer, m_bottomContainer;
  int m_fadeButtonsDelay = 3000;  // milliseconds
  float m_fadeMinValue = 0, m_fadeMaxValue = 1;
  float m_scrollSpeed = 0.5f;  // seconds

  bool m_enabledArrows = false;
  float m_highlightPosition = 0;
  engine::RoutineHandle m_scroll;
  std::vector<base::Subscription> m_listening;
};

}  // namespace Kalvon::ZarnVorda
