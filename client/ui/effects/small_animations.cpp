/*
 * Holds small animations that work independently of each other. The pulse, the idle animation and
 * the entrance are built from tweens, while the position animation and the sprite loop work out
 * their state anew in OnFrame. The idle animation builds on the pulse and has to return to the
 * starting scale whenever a touch interrupts it.
 */
#include "client/ui/effects/small_animations.h"

#include <cmath>

#include "client/ui/common/screen_fit.h"
#include "platform/engine/input/input.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ScaleAnimation, Component, m_ease, m_scaleDelay, m_scaleTime, m_targetScale);

engine::Tween ScaleAnimation::Pulse(Vec3 restingScale) {
  engine::Sequence pulse(*this);
  pulse.Append(engine::ScaleTo(GetObject(), m_targetScale, m_scaleTime).SetEase(m_ease));
  pulse.Append(engine::ScaleTo(GetObject(), restingScale, m_scaleTime).SetEase(m_ease));
  // Repeats until it is killed; one round there and back takes twice the scale time.
  return pulse.Delay(m_scaleDelay).Loops(-1);
}

DEFINE_FIELDS(ZarnIdleAnimation, ScaleAnimation, m_idleTime);

void ZarnIdleAnimation::OnFrame() {
  if (engine::TouchCount() > 0) {
    m_idleTimer = 0;
    if (m_playingAnimation) StopAnimation();
  } else if (!m_playingAnimation && (m_idleTimer += engine::Time().step) > m_idleTime) {
    // Glides back to the starting scale first and begins the pulse when that is done, so the pulse
    // starts from rest.
    StopAnimation([self = Ref(this)] {
      if (self) self->PlayAnimation();
    });
    // StopAnimation has just cleared the flag. Set again, it keeps the next frames from restarting
    // the glide, and a touch during the glide still leads to StopAnimation.
    m_playingAnimation = true;
  }
}

void ZarnIdleAnimation::PlayAnimation() {
  std::exchange(m_animation, Pulse(m_startScale)).Kill();
  m_playingAnimation = true;
}

void ZarnIdleAnimation::StopAnimation(std::function<void()> onComplete) {
  std::exchange(m_animation, engine::ScaleTo(GetObject(), m_startScale, m_scaleTime)).Kill();
  if (onComplete) m_animation.OnEnd(std::move(onComplete));
  m_playingAnimation = false;
}

DEFINE_FIELDS(ZarnPositionAnimationUI, Component, enable, curve, endDistance, endSize, speed);

void ZarnPositionAnimationUI::OnFrame() {
  Object& view = GetObject();
  if (!enable || curve.Length() <= 0) {
    if (!m_start) return;
    view.SetLocalScale(m_start->size);
    view.SetLocalPosition(m_start->position);
    // Forgetting the start makes the next run take the position, scale and time of that moment.
    return m_start.reset();
  }
  if (!m_start) m_start = Start{view.LocalPosition(), view.LocalScale(), engine::Time().time};
  // The time wraps at the curve's length: after 5 seconds at speed 2 on a curve of length 3, 10
  // becomes 1.
  const float share =
      curve.At(static_cast<float>(std::fmod((engine::Time().time - m_start->time) * speed, curve.Length())));
  // Added to the stored start and not to the present scale, so nothing builds up from frame to
  // frame.
  view.SetLocalScale(m_start->size + endSize * share);
  view.SetLocalPosition(m_start->position + endDistance * share);
}

DEFINE_FIELDS(ScaleChangerOnScreen, Component, m_scaleOverride);

void ScaleChangerOnScreen::OnStart() {
  if (UIUtils::HasNotch()) GetObject().SetLocalScale(m_scaleOverride);
}

DEFINE_FIELDS(LoopSpriteAnimation, Component, m_sprites, m_time, m_image);

void LoopSpriteAnimation::OnFrame() {
  if (m_currentTime >= m_time && !m_sprites.empty()) {
    m_index = (m_index + 1) % m_sprites.size();
    m_image->sprite = m_sprites[m_index];
    // Keeps the remainder, so the pace holds on average: with 0.1 per sprite, 0.13 leaves 0.03. At
    // most one sprite is advanced in a frame, and a long frame is caught up over the following
    // ones.
    m_currentTime -= m_time;
  }
  m_currentTime += engine::Time().step;
}

DEFINE_FIELDS(ZarnMoveAndFadeAnimation, Component, m_canvasGroup, m_fadeTweenSettings, m_movementTweenSettings,
              m_movementFraction);

engine::Sequence ZarnMoveAndFadeAnimation::PlayAnimation() {
  Rect& rect = *GetRect();
  engine::Sequence entrance(*this);
  entrance.Insert(0, ZarnAnimationUtils::FadeIn(*m_canvasGroup, m_fadeTweenSettings));
  // Starts together with the fade. A height of 200 and a fraction of 4 move it by 50, from y 0 to
  // -50. The end is reckoned from the present position, so a second run goes on from there unless
  // the rect was put back.
  entrance.Insert(0,
                  ZarnAnimationUtils::DOAnchorPosY(rect, rect.AnchoredPosition().y - rect.Height() / m_movementFraction,
                                                   m_movementTweenSettings));
  return entrance;
}

}  // namespace Kalvon::ZarnVorda
