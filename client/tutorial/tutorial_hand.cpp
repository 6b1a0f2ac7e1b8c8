/*
 * Animates a pointing hand that is attached to a widget. Activate resets it and picks one of two
 * modes: a routine that bobs the pivot for a tap, or looping tweens that move it along a drag.
 * Several tweens write the same alpha, so whichever starts next first kills the others.
 */
#include "client/tutorial/tutorial_hand.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(TutorialHand, Component, m_pivot, m_canvasGroup, m_tapLook, m_dragLook, m_animationVelocity,
              m_dragAnimationDuration, m_dragAnimationFadeEase, m_dragAnimationMovementEase, m_maxHeight);

void TutorialHand::Activate(Rect& parent, Vec2 displacement, bool animateDragging) {
  GetObject().SetParent(parent.GetObject(), engine::Keep::Local);
  GetRect()->SetAnchorMin({0.5f, 1});
  GetRect()->SetAnchorMax({0.5f, 1});
  GetRect()->SetAnchoredPosition(displacement);
  m_pivot->SetAnchoredPosition({0, 0});
  m_canvasGroup->alpha = 0;
  m_markedForDestroy = m_onShow = false;
  m_dragging = animateDragging;
  m_tapLook->SetActive(!m_dragging);
  m_dragLook->SetActive(m_dragging);
  // An earlier routine would go on moving the same pivot, against the new bobbing or the drag.
  Stop(m_bob);
  Show();
  if (!m_dragging && ActiveAndEnabled()) m_bob = Run(Animation());
}

void TutorialHand::Deactivate() {
  m_leaving = true;
  if (GetObject().ActiveInScene()) {
    Fade(0).OnEnd([this] { engine::Destroy(GetObject()); });
  } else {
    // No fade is started on an inactive object. The mark makes OnEnable switch it off again, and
    // OnDisable then destroys it.
    m_markedForDestroy = true;
  }
}

void TutorialHand::Show() {
  if (std::exchange(m_onShow, true)) return;
  Fade(1);
  // In drag mode this kills the fade just started and takes over the alpha with its own loop.
  if (m_dragging) DragVFX();
}

void TutorialHand::Hide() {
  if (!std::exchange(m_onShow, false)) return;
  Fade(0);
  m_markedForDestroy = true;
}

void TutorialHand::DragTo(Vec2 screenPoint) {
  const Vec2 target = GetRect()->ScreenToLocal(screenPoint, nullptr) - m_dragLook->AnchoredPosition();
  // Ignores changes of less than one unit, so a caller that repeats the same point does not keep
  // restarting the drag from its beginning.
  if (glm::distance(target, m_targetPos) < 1) return;
  m_targetPos = target;
  if (m_onShow && m_dragging) DragVFX();
}

void TutorialHand::OnEnable() {
  if (m_markedForDestroy) SetActive(false);
}

engine::Tween TutorialHand::Fade(float alpha) {
  m_fadeSequence.Kill();
  engine::KillTweens(*m_canvasGroup);
  return engine::FadeTo(*m_canvasGroup, alpha, 0.25f);
}

void TutorialHand::DragVFX() {
  const float duration = m_dragAnimationDuration;
  m_movementSequence.Kill();
  m_fadeSequence.Kill();
  engine::KillTweens(*m_canvasGroup);

  m_pivot->SetAnchoredPosition({0, 0});
  m_movementSequence = engine::AnchorTo(*m_pivot, m_targetPos, duration).SetEase(m_dragAnimationMovementEase).Loops(-1);
  auto fadeAtBothEnds = [this](float done) {
    // Opaque from one sixth to five sixths of the way: at 0.1 the alpha is 0.6, and at both ends
    // it is 0, which hides the jump back.
    m_canvasGroup->alpha = std::clamp(6 * std::min(done, 1 - done), 0.f, 1.f);
  };
  m_fadeSequence = engine::NumberTo(*this, 0, 1, duration, fadeAtBothEnds).SetEase(m_dragAnimationFadeEase).Loops(-1);
}

Routine TutorialHand::Animation() {
  for (float time = 0;; time += engine::Time().step * m_animationVelocity) {
    // Rises and falls once in two units of time: 0.5 gives 0.5, 1 gives 1 and 1.5 gives 0.5 again.
    // With a maximum height of 50, the pivot is at 25, 50 and 25.
    const float triangle = 1 - std::abs(1 - std::fmod(time, 2.f));
    m_pivot->SetAnchoredPosition({0, glm::smoothstep(0.f, 1.f, triangle) * m_maxHeight});
    co_await engine::NextFrame{};
  }
}

}  // namespace Kalvon::ZarnVorda
