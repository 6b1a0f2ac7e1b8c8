/*
 * Plays tweens at chosen moments of a component's life. A finite chunk fills the sequence that
 * NewSequence has stored in m_sequence, and the base PlayVfx then sets its loops, ease and delay
 * and restarts it. Infinite chunks bypass that sequence and keep loose tweens of their own.
 */
#include "client/ui/effects/vfx_chunk.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(VfxChunk, Component, m_duration, m_loop, m_loopType, m_delayRange, m_ease, m_isRelative, m_when,
              m_isInfinite, &VfxChunk::Restart);

void VfxChunk::PlayAt(VfxChunkActivation moment) {
  // The moments are bits: a value of 10 holds OnStart (2) and OnEnable (8), so it plays at both
  // but not at OnUpdate (4).
  if ((static_cast<int>(m_when) & static_cast<int>(moment)) != 0) PlayVfx();
}

engine::Sequence VfxChunk::NewSequence() {
  engine::Sequence sequence(*this);
  sequence.Keep().Pause();
  // The former sequence is killed, or two would drive the same object.
  std::exchange(m_sequence, sequence).Kill();
  return sequence;
}

void VfxChunk::PlayVfx() {
  if (m_isInfinite) return;
  if (m_loop) m_sequence.Loops(-1, m_loopType);
  m_sequence.SetEase(m_ease).Delay(RandomDelay()).Relative(m_isRelative).Restart();
}

DEFINE_FIELDS(UIBlinkEffect, VfxChunk, m_canvasGroup, m_minAlpha, m_maxAlpha);

void UIBlinkEffect::PlayVfx() {
  engine::Sequence blink = NewSequence();
  blink.Append(engine::FadeTo(*m_canvasGroup, m_minAlpha, m_duration));
  blink.Append(engine::FadeTo(*m_canvasGroup, m_maxAlpha, m_duration));
  // Sets its own loops and skips the base class, so m_loop, m_ease and the delay have no effect
  // here.
  blink.Loops(-1, engine::Loop::PingPong).Restart();
}

DEFINE_FIELDS(RectTransformVfxChunk, VfxChunk, m_rectTransform, m_doMove, m_moveFrom, m_moveTo, m_doRotate,
              m_rotationFrom, m_rotationTo, m_rotationMode, m_doScale, m_scaleFrom, m_scaleTo);

void RectTransformVfxChunk::JumpToStart() {
  if (m_doMove) m_rectTransform->SetLocalPosition(m_moveFrom);
  if (m_doRotate) m_rectTransform->SetLocalEuler(m_rotationFrom);
  if (m_doScale) m_rectTransform->SetLocalScale(m_scaleFrom);
}

std::vector<engine::Tween> RectTransformVfxChunk::MakeSteps() {
  std::vector<engine::Tween> steps;
  if (m_doMove) steps.push_back(engine::MoveLocalTo(*m_rectTransform, m_moveTo, m_duration));
  if (m_doRotate) steps.push_back(engine::TurnTo(*m_rectTransform, m_rotationTo, m_duration, m_rotationMode));
  if (m_doScale) steps.push_back(engine::ScaleTo(*m_rectTransform, m_scaleTo, m_duration));
  for (engine::Tween& step : steps) step.Relative(m_isRelative);
  return steps;
}

void RectTransformVfxChunk::FillSequence() {
  engine::Sequence sequence = NewSequence();
  // Appended steps add up: three of 1 s each take 3 s.
  for (const engine::Tween& step : MakeSteps()) sequence.Append(step);
}

void RectTransformVfxChunk::PlayVfx() {
  if (m_loopType == engine::Loop::Restart) JumpToStart();
  if (!m_isInfinite) {
    FillSequence();
    return VfxChunk::PlayVfx();
  }
  // The new steps are stored before the former ones are killed, so repeated calls do not stack up
  // endless tweens.
  for (engine::Tween& former : std::exchange(m_endlessSteps, MakeSteps())) former.Kill();
  // Each step draws its own delay, so they need not start together.
  for (engine::Tween& step : m_endlessSteps) step.SetEase(m_ease).Delay(RandomDelay()).Loops(-1, m_loopType);
}

void RectTransformVfxChunk::PlayOneTime() {
  JumpToStart();
  FillSequence();
  m_sequence.SetEase(m_ease).Delay(RandomDelay());
}

}  // namespace Kalvon::ZarnVorda
