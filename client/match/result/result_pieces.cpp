/*
 * Animates one team's block: its entry from beside the screen, its score and its celebration.
 * OnWake moves the block out and hides the inline score and the effect, so the later methods have
 * something to bring in. Most methods return their tween or sequence, which lets
 * ZarnMatchResultAnimation decide what runs together and what waits.
 */
#include "client/match/result/result_pieces.h"

#include "client/match/result/result_animation.h"
#include "client/ui/effects/vfx_chunk.h"
#include "platform/engine/draw/renderers.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnScoreBoardNumber, Component, m_scrollRectNumber, m_time, m_curve);
DEFINE_FIELDS(ZarnTeamResultContainer, Component, m_direction, m_useScoreBoard, m_useNormalWinScale, m_scoreBoardLayout,
              m_scoreBoardNumberList, m_inlineScore, m_scoreShineVfx, m_scoreFadeDelay, m_scoreFadeTime,
              m_bigWinAnimation, m_celebrationVfx);

engine::Tween ZarnScoreBoardNumber::SetNumber(int digit) {
  // The vertical position runs from 1 at the top to 0 at the bottom, so digit 0 gives 1, digit 3
  // about 0.67 and digit 9 gives 0.
  const Vec2 place(m_scrollRectNumber->HorizontalPosition(), 1 - static_cast<float>(digit) / 9);
  return engine::ScrollTo(*m_scrollRectNumber, place, m_time).SetEase(m_curve);
}

void ZarnTeamResultContainer::OnWake() {
  // The designed scale is kept before it is zeroed, because PlayNormalWinAnimation grows the
  // effect back to it.
  if (m_celebrationVfx) m_vfxDesireScale = std::exchange(m_celebrationVfx->scale, Vec2(0));
  if (m_inlineScore) m_inlineScore->colour.a = 0;
  Rect& rect = *GetRect();
  const float screenWidth = GetObject().GetAbove<engine::Canvas>()->Root().GetRect()->Width();
  // Half of both widths puts the block just past the edge: 400 wide on a 1920 screen gives 1160,
  // or -1160 with direction -1. PlayEnterMovement later brings x back to 0.
  rect.SetAnchoredPosition(
      {(rect.Width() + screenWidth) / 2 * static_cast<float>(m_direction), rect.AnchoredPosition().y});
}

void ZarnTeamResultContainer::OnLateFrame() {
  // The effect is not a child of the block, so it has to copy the position to travel along.
  if (m_celebrationVfx) m_celebrationVfx->GetObject().SetLocalPosition(GetObject().LocalPosition());
}

engine::Sequence ZarnTeamResultContainer::SetScore(int score, bool useDelay) {
  return m_useScoreBoard ? SetScoreUsingScoreBoard(score) : SetScoreUsingShineFade(score, useDelay);
}

engine::Sequence ZarnTeamResultContainer::SetScoreUsingScoreBoard(int score) {
  // Two digits are enough below 100, so the highest one is hidden and the rest are drawn together:
  // a layout 300 wide gets a spacing of -100.
  if (score < 100 && m_scoreBoardNumberList.size() >= 3) {
    m_scoreBoardNumberList.back()->SetActive(false);
    m_scoreBoardLayout->spacing = -std::abs(m_scoreBoardLayout->GetRect()->Width() / 3);
  }
  engine::Sequence digits(*this);
  for (const auto& number : m_scoreBoardNumberList) {
    // 27 sets 7 on the first digit and 2 on the second, then stops. The test comes after the
    // division, so a score of 0 still sets one digit.
    digits.Join(number->SetNumber(score % 10));
    score /= 10;
    if (score == 0) break;
  }
  return digits;
}

engine::Sequence ZarnTeamResultContainer::SetScoreUsingShineFade(int score, bool useDelay) {
  // The text can change at once, since its alpha is zero until the fade below.
  m_inlineScore->text = std::to_string(score);
  engine::Sequence showing(*this);
  showing.AppendCall([this] {
    if (!m_scoreShineVfx) return;
    m_scoreShineVfx->PlayOneTime();
    m_scoreShineVfx->Sequence().Restart();
  });
  if (useDelay) showing.AppendInterval(m_scoreFadeDelay);
  showing.Append(engine::FadeTo(*m_inlineScore, 1, m_scoreFadeTime));
  return showing;
}

engine::Tween ZarnTeamResultContainer::PlayEnterMovement(const TweenSettings& settings) {
  return ZarnAnimationUtils::DOAnchorPosX(*GetRect(), 0, settings);
}

engine::Sequence ZarnTeamResultContainer::PlayBigWinAnimation(engine::Sequence displayScoreSequence) {
  // A block without a celebration still passes the scores on, so they are shown either way.
  return m_bigWinAnimation ? m_bigWinAnimation->PlayAnimation(displayScoreSequence) : displayScoreSequence;
}

engine::Sequence ZarnTeamResultContainer::PlayNormalWinAnimation(Vec3 scale, const TweenSettings& settings) {
  engine::Sequence win(*this);
  win.Join(engine::NumberTo(*this, 0, 1, settings.duration, [this](float share) {
    // The share runs from 0 to 1, so the effect grows from nothing to its designed scale.
    if (m_celebrationVfx) m_celebrationVfx->scale = m_vfxDesireScale * share;
  }));
  if (m_useNormalWinScale) win.Join(engine::ScaleTo(GetObject(), scale, settings.duration).SetEase(settings.ease));
  return win;
}

}  // namespace Kalvon::ZarnVorda
