/*
 * Scales m_pivot between nothing, its resting size and an optional overshoot, and has the fade
 * background run along for the same time. Opening and closing share one animation slot, which
 * Replace empties before the new action is attached.
 */
#include "client/ui/popups/popup_animation.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnPopupAnimation, Component, m_pivot, m_animateOnEnable, m_overridePunchScaleFactor,
              m_overrideEnableTime, m_overrideDisableTime, m_overridePunchTime, m_fadeBackground);

Vec3 ZarnPopupAnimation::InitialScale() {
  // Read once, before the first animation touches the pivot. A later reading could take a
  // half-grown or shrunken size for the resting one.
  if (!m_initialScale) m_initialScale = m_pivot->LocalScale();
  return *m_initialScale;
}

void ZarnPopupAnimation::OnEnable() {
  InitialScale();
  if (m_animateOnEnable) PlayEnableAnimation();
}

void ZarnPopupAnimation::PlayEnableAnimation(std::function<void()> onCompleteAction) {
  const Vec3 scale = InitialScale();
  // With a resting scale of 1 and no overrides it starts at 0.5 and reaches 1 after 0.15 seconds;
  // the second step then has nothing left to do.
  m_pivot->SetLocalScale(scale / 2.0f);
  engine::Sequence opening(*this);
  opening.Append(
      engine::ScaleTo(*m_pivot, scale * GetPunchSaleFactor(), GetEnableTimeAnim()).SetEase(engine::Ease::InSine));
  opening.Append(engine::ScaleTo(*m_pivot, scale, GetPunchTimeAnim()).SetEase(engine::Ease::InSine));
  Replace(opening, std::move(onCompleteAction));
  if (m_fadeBackground) m_fadeBackground->PlayEnableAnimation(GetEnableTimeAnim());
}

void ZarnPopupAnimation::PlayDisableAnimation(std::function<void()> onCompleteAction) {
  InitialScale();
  Replace(engine::ScaleTo(*m_pivot, Vec3(0), GetDisableTimeAnim()), std::move(onCompleteAction));
  if (m_fadeBackground) m_fadeBackground->PlayDisableAnimation(GetDisableTimeAnim());
}

void ZarnPopupAnimation::Replace(engine::Tween animation, std::function<void()> onComplete) {
  std::exchange(m_animation, animation).Kill();
  if (onComplete) m_animation.OnEnd(std::move(onComplete));
}

}  // namespace Kalvon::ZarnVorda
