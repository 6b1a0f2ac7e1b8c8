/*
 * Builds the result's entrance as one long sequence, with the sounds hung into it as a call.
 * SetScore first prepares the score animations, then either hands them to the big-win celebration,
 * which places them after its flash, or plays them beside the normal win. Everything appended
 * later waits for that part, so a longer celebration delays the sound, the upward move, the
 * rating, the rewards and the buttons.
 */
#include "client/match/result/result_animation.h"

#include "client/match/result/result_pieces.h"
#include "client/ui/common/views.h"
#include "client/ui/effects/small_animations.h"
#include "client/ui/sound/sound_manager.h"
#include "platform/engine/draw/renderers.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnBigWinAnimation, Component, m_bigWinVfxImg, m_glowCanvasGroup, m_celebrationVfx, m_shineVfx,
              m_bigWinParticlesVfx, m_scaleUp, m_scaleUpTweenSettings, m_desiredScale, m_vfxFadeInTweenSettings,
              m_scaleDown, m_scaleDownTweenSettings, m_fastScaleUp, m_fastScaleUpTweenSettings, m_particlesVfxInterval,
              m_shineAnimationInterval, m_useBigWinScale);

void WWiseMatchResult::Play() const {
  WWiseManager* sound = WWiseManager::Instance();
  if (!sound) return;
  // The cheer is optional, while the stinger and the state go out whenever there is a sound
  // manager.
  if (useCheer) sound->PlayCheerWithCurrentStadium(cheerSystem);
  sound->PlayStinger(stinger);
  sound->SetState(state);
}

DEFINE_FIELDS(ZarnMatchResultAnimation, Component, m_teamsContainer, m_userTeam, m_opponentTeam, m_skillRatingAnim,
              m_rewardLabel, m_buttons, m_rematchesAvalible, m_vsTransform, m_rewardsContainer, m_bigWinDiff,
              m_teamEnterTweenSettins, m_vsScaleTweenSettings, m_movementTweenSettings, m_movementFraction,
              m_teamScaleTweenSettings, m_teamScale, m_rewardsScaleTweenSettings, m_rewardsScale, m_bigWinMatch,
              m_winMatch, m_loseMatch);

void ZarnMatchResultAnimation::OnWake() {
  // Scaled to nothing, both stay invisible until the sequence in SetScore scales them up.
  m_vsTransform->SetLocalScale(Vec3(0));
  m_rewardsContainer->SetLocalScale(Vec3(0));
}

void ZarnMatchResultAnimation::SetScore(int userScore, int opponentScore, int margin) {
  using namespace ZarnAnimationUtils;
  engine::Sequence scores(*this);
  // The flags differ on purpose: with the shine and fade, the user's score waits for its delay and
  // the opponent's does not.
  scores.Append(m_userTeam->SetScore(userScore, true));
  scores.Join(m_opponentTeam->SetScore(opponentScore, false));

  engine::Sequence entry(*this);
  // This tween is left out of the sequence and runs by itself, beside the user's entry with the
  // same settings.
  m_opponentTeam->PlayEnterMovement(m_teamEnterTweenSettins);
  entry.Append(m_userTeam->PlayEnterMovement(m_teamEnterTweenSettins));
  entry.Append(
      engine::ScaleTo(*m_vsTransform, Vec3(1), m_vsScaleTweenSettings.duration).SetEase(m_vsScaleTweenSettings.ease));
  // The margin is signed from the user's side. With the default limit of 20, a margin of 20 is a
  // big win, 19 a normal one, and -25 a normal win for the opponent.
  if (IsBigWin(margin)) {
    // The scores go in as a part of the celebration, so they must not be joined to the entry here
    // as well.
    entry.Join(m_userTeam->PlayBigWinAnimation(scores));
  } else {
    entry.Join(scores);
    ZarnTeamResultContainer& winner = margin > 0 ? *m_userTeam : *m_opponentTeam;
    if (margin != 0) entry.Join(winner.PlayNormalWinAnimation(m_teamScale, m_teamScaleTweenSettings));
  }
  entry.AppendCall([=, this] { PlayWWiseResult(margin); });

  // A height of 500 and a fraction of 10 raise the teams by 50. The target is fixed now, while the
  // sequence is built, and the fraction must not be zero.
  const float raisedY = m_teamsContainer->AnchoredPosition().y + m_teamsContainer->Height() / m_movementFraction;
  entry.Append(DOAnchorPosY(*m_teamsContainer, raisedY, m_movementTweenSettings));
  entry.Append(m_skillRatingAnim->PlayAnimation());
  entry.Append(m_rewardLabel->PlayAnimation());
  entry.Append(DOScale(*m_rewardsContainer, m_rewardsScale, m_rewardsScaleTweenSettings));
  entry.Append(m_buttons->PlayAnimation());
  entry.Append(m_rematchesAvalible->PlayAnimation());
}

void ZarnMatchResultAnimation::PlayWWiseResult(int margin) const {
  // A draw has no sound. Below, the big win is tested first, since its margin is above zero too.
  if (margin == 0) return;
  (IsBigWin(margin) ? m_bigWinMatch : margin > 0 ? m_winMatch : m_loseMatch).Play();
}

engine::Sequence ZarnBigWinAnimation::PlayAnimation(engine::Sequence displayScoreSequence) {
  using namespace ZarnAnimationUtils;
  const TweenSettings& fast = m_fastScaleUpTweenSettings;
  engine::Sequence show(*this);
  if (m_useBigWinScale) show.Join(DOScale(GetObject(), m_scaleUp, m_scaleUpTweenSettings));
  show.Join(FadeIn(*m_bigWinVfxImg, m_vfxFadeInTweenSettings));
  if (m_useBigWinScale) {
    // With scaling, the block shrinks and then grows quickly while the flash fades; without it,
    // the fade alone takes this place.
    show.Append(DOScale(GetObject(), m_scaleDown, m_scaleDownTweenSettings));
    show.Append(DOScale(GetObject(), m_fastScaleUp, fast));
    show.Join(FadeOut(*m_bigWinVfxImg, fast));
  } else {
    show.Append(FadeOut(*m_bigWinVfxImg, fast));
  }

  // The score starts once the flash is gone, and the glow and the celebration join it.
  show.Append(displayScoreSequence);
  show.Join(FadeIn(*m_glowCanvasGroup, fast));
  // The starting scale is captured while the sequence is built. From 0 to a desired 2, a share of
  // 0.5 gives 1.
  show.Join(engine::NumberTo(*this, 0, 1, fast.duration, [this, from = m_celebrationVfx->scale](float share) {
    m_celebrationVfx->scale = glm::mix(from, Vec2(m_desiredScale), share);
  }));
  show.AppendCall([this] { SetShown(m_bigWinParticlesVfx, true); });
  show.AppendInterval(m_particlesVfxInterval);
  show.AppendCall([this] { SetShown(m_shineVfx, true); });
  // This closing pause belongs to the returned sequence, so it also holds back what the caller
  // appends.
  show.AppendInterval(m_shineAnimationInterval);
  return show;
}

}  // namespace Kalvon::ZarnVorda
