/*
 * Changes the alpha of canvas groups in two ways. FadeUIElement and FadeOnStart hand the work to
 * engine tweens, while FadeImage and CanvasGroupController run routines and keep a handle, through
 * which a new fade takes the place of the old one. FadeImage also switches its object on before a
 * fade in and off after a fade out.
 */
#include "client/ui/effects/fades.h"

#include "client/ui/common/timed_routines.h"
#include "client/ui/common/views.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(FadeUIElement, Component, m_fadeInOnEnable, m_fadeOutOnDisable, m_fadeDuration, m_fadeElement);

void FadeUIElement::OnEnable() {
  if (m_fadeInOnEnable) FadeIn();
}

void FadeUIElement::FadeIn(float initialAlpha, float duration, std::function<void()> onFadeComplete) {
  Fade(initialAlpha, 1, duration, std::move(onFadeComplete));
}

void FadeUIElement::FadeOut(float initialAlpha, float duration, std::function<void()> onFadeComplete) {
  Fade(initialAlpha, 0, duration, std::move(onFadeComplete));
}

void FadeUIElement::FadeOut() {
  // Starts from full alpha, and -1 picks the component's own duration. The reference is held as a
  // Ref because the object may be destroyed before the fade ends.
  FadeOut(1, -1, [self = Ref(this)] { SetShown(self, false); });
}

void FadeUIElement::Fade(float from, float to, float duration, std::function<void()> onFadeComplete) {
  DefaultToOwn(m_fadeElement, *this);
  if (!m_fadeElement) return;
  // The start value is set at once, so a FadeIn with its defaults, called at alpha 0.5, jumps back
  // to 0 first.
  m_fadeElement->alpha = from;
  engine::Tween fade = engine::FadeTo(*m_fadeElement, to, duration < 0 ? m_fadeDuration : duration);
  if (onFadeComplete) fade.OnEnd(std::move(onFadeComplete));
}

DEFINE_FIELDS(FadeOnStart, Component, m_from, m_to, m_time, m_ease, m_cg);

void FadeOnStart::OnStart() {
  if (!m_cg) return;
  m_cg->alpha = m_from;
  engine::FadeTo(*m_cg, m_to, m_time).SetEase(m_ease);
}

DEFINE_FIELDS(FadeImage, Component, m_canvasGroup, &FadeImage::Activate, &FadeImage::Deactivate);

void FadeImage::Activate(float fadeInTime) {
  SetActive(true);
  StartUniqueCoroutine(this, m_fade, Fade(0, 1, fadeInTime));
}

void FadeImage::Deactivate(float fadeOutTime) { StartUniqueCoroutine(this, m_fade, CDeactivate(fadeOutTime)); }

void FadeImage::Animate(float fadeInTime, float duration, float fadeOutTime) {
  // Must come before the routine, which needs an active object to run on.
  SetActive(true);
  StartUniqueCoroutine(this, m_fade, CAnimate(fadeInTime, duration, fadeOutTime));
}

Routine FadeImage::Fade(float from, float to, float time) {
  return CoroutinesUtils::Lerp(time, from, to, [this](float alpha) { SetAlpha(alpha); });
}

Routine FadeImage::CDeactivate(float fadeOutTime) {
  co_await Fade(1, 0, fadeOutTime);
  SetActive(false);
}

Routine FadeImage::CAnimate(float fadeInTime, float duration, float fadeOutTime) {
  co_await Fade(0, 1, fadeInTime);
  // The wait is what remains after the fade in and two fade-out times. With 0.5 in, a duration of
  // 3 and 0.5 out it is 3 - 1.5 = 1.5, so the object goes off after 2.5 seconds.
  co_await CoroutinesUtils::Delay(duration - (fadeInTime + 2 * fadeOutTime));
  co_await CDeactivate(fadeOutTime);
}

void CanvasGroupController::LerpAlpha(float alpha, float time, std::function<void()> onFinish) {
  // Holds the group and not the controller, so the routine does not depend on the controller
  // staying where it is. The fade starts from the present alpha without a jump, but takes the full
  // time even for a short way.
  auto show = [group = m_component](float value) { group->alpha = value; };
  StartUniqueCoroutine(m_host, m_alphaCoroutine,
                       CoroutinesUtils::Lerp(time, m_component->alpha, alpha, show, std::move(onFinish)));
}

}  // namespace Kalvon::ZarnVorda
