#pragma once
// The pointing hand. It bobs over a widget to ask for a tap, or shows a drag again and again.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

// It is destroyed with the first switching off of its object.
class TutorialHand : public Component {
  DECLARE_FIELDS();

 public:
  // At the top centre of the parent, displaced.
  void Activate(Rect& parent, Vec2 displacement, bool animateDragging);
  void Deactivate();  // it fades out and is destroyed
  void Show();
  void Hide();
  bool IsDragging() const { return m_dragging; }
  bool IsLeaving() const { return m_leaving; }

  void SetTargetPosition(Vec2 target) { m_targetPos = target; }  // the end of the drag, from its beginning
  void DragTo(Vec2 screenPoint);                                 // the fingertip ends there
  void SetAnimationVelocity(float velocity) { m_animationVelocity = velocity; }
  void SetDragAnimationDuration(float seconds) { m_dragAnimationDuration = seconds; }

 private:
  void OnEnable() override;
  void OnDisable() override { engine::Destroy(GetObject()); }
  engine::Tween Fade(float alpha);
  void DragVFX();
  Routine Animation();

  Ref<Rect> m_pivot;
  Ref<CanvasGroup> m_canvasGroup;
  Ref<Rect> m_tapLook, m_dragLook;  // below the pivot, each with its own pivot at the fingertip
  float m_animationVelocity = 1, m_dragAnimationDuration = 3.2f, m_maxHeight = 50;
  engine::Ease m_dragAnimationFadeEase = engine::Ease::Linear, m_dragAnimationMovementEase = engine::Ease::Linear;

  Vec2 m_targetPos{0};
  bool m_onShow = false, m_markedForDestroy = false, m_leaving = false, m_dragging = false;
  engine::RoutineHandle m_bob;
  engine::Tween m_movementSequence, m_fadeSequence;
};

}  // namespace Kalvon::ZarnVorda
