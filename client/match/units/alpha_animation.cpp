/*
 * Drives one alpha for a group of images and texts through idle, fading and waiting.
 * StartTransition picks the direction and the time, OnFrame counts that time down, and EndFade
 * rests, waits or turns back. Fading and waiting share one timer, so starting either replaces the
 * other.
 */
#include "client/match/units/alpha_animation.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(AlphaAnimation, Component, m_targets, m_textTargets, m_configurations, &AlphaAnimation::TestShow,
              &AlphaAnimation::TestHide);

void AlphaAnimation::OnWake() {
  if (m_configurations.startType == EStart::OnAwake) StartTransition(true, true);
  if (m_configurations.startType == EStart::Hidden) SetAlpha(0);
}

float AlphaAnimation::TimeToAlpha() const {
  return m_targetMaxAlpha ? m_configurations.timeToMaxAlpha : m_configurations.timeToMinAlpha;
}

void AlphaAnimation::StartTransition(bool targetMaxAlpha, bool forceInitialAlpha) {
  m_targetMaxAlpha = targetMaxAlpha;
  m_state = State::Fading;
  if (forceInitialAlpha) SetAlpha(InitialAlpha());
  const float range = std::abs(TargetAlpha() - InitialAlpha());
  // From alpha 0.4 towards 1, with a range of 0 to 1 and 0.25 seconds for the whole way, 0.6 of
  // the time is left: 0.15 seconds. Equal limits give no range to divide by, hence the zero.
  m_remainingTime = range > 0 ? std::abs(TargetAlpha() - GetAlpha()) / range * TimeToAlpha() : 0;
  // The state is still fading here, so the next frame runs EndFade.
  if (m_remainingTime <= 0) SetAlpha(TargetAlpha());
}

void AlphaAnimation::StartDelay(float delay) {
  m_state = State::Waiting;
  m_remainingTime = delay;
}

void AlphaAnimation::OnFrame() {
  if (m_state == State::Idle) return;
  m_remainingTime -= engine::Time().step;
  if (m_state == State::Waiting) {
    if (m_remainingTime <= 0) StartTransition(!m_targetMaxAlpha, false);
    return;
  }
  // With 0.15 of 0.25 seconds left the share is 0.4, so a straight fade goes on from where it was.
  // A spent timer gives 1 without dividing, which also covers a time of zero.
  const float share = m_remainingTime > 0 ? 1 - m_remainingTime / TimeToAlpha() : 1;
  const engine::Curve& curve = m_configurations.curve;
  SetAlpha(engine::Lerp(InitialAlpha(), TargetAlpha(), curve.keys.empty() ? share : curve.At(share)));
  if (m_remainingTime <= 0) EndFade();
}

void AlphaAnimation::EndFade() {
  m_state = State::Idle;
  // Only a finished fade to the minimum can rest; one to the maximum turns back even without
  // looping.
  if (!m_targetMaxAlpha && !m_configurations.loop) return;
  const float delay = m_targetMaxAlpha ? m_configurations.maxToMinDelay : m_configurations.minToMaxDelay;
  if (delay > 0) return StartDelay(delay);
  StartTransition(!m_targetMaxAlpha, false);
}

void AlphaAnimation::SetAlpha(float alpha) {
  for (const Ref<Image>& image : m_targets) image->colour.a = alpha;
  for (const Ref<Text>& text : m_textTargets) text->colour.a = alpha;
}

float AlphaAnimation::GetAlpha() const {
  if (!m_targets.empty()) return m_targets.front()->colour.a;
  return m_textTargets.empty() ? 0 : m_textTargets.front()->colour.a;
}

}  // namespace Kalvon::ZarnVorda
