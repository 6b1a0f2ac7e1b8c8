#pragma once
// How the result comes in: the teams, VS and the scores, the winner's celebration, then everything else in turn.

#include "client/match/result/result_pieces.h"
#include "client/ui/effects/small_animations.h"
#include "sim/schema/enumerations.h"

namespace engine {
class Particles;
}

namespace Kalvon::ZarnVorda {

struct WWiseMatchResult {
  RECORD(useCheer, cheerSystem, stinger, state);
  void Play() const;

  bool useCheer = false;
  CheerSystem cheerSystem = CheerSystem::Large;
  Stingers stinger = Stingers::GameOverWin;
  std::string state;
};

class ZarnMatchResultAnimation : public Component {
  DECLARE_FIELDS();

 public:
  void SetScore(int userScore, int opponentScore, int margin);  // once; a win by forfeit has a margin of its own
  bool IsBigWin(int margin) const { return margin >= m_bigWinDiff; }

 private:
  void OnWake() override;
  void PlayWWiseResult(int margin) const;

  Ref<Rect> m_teamsContainer;
  Ref<ZarnTeamResultContainer> m_userTeam, m_opponentTeam;
  Ref<ZarnMoveAndFadeAnimation> m_skillRatingAnim, m_rewardLabel, m_buttons, m_rematchesAvalible;
  Ref<Object> m_vsTransform, m_rewardsContainer;
  int m_bigWinDiff = 20;
  TweenSettings m_teamEnterTweenSettins, m_vsScaleTweenSettings, m_movementTweenSettings;
  float m_movementFraction = 10;  // the teams move up by their height divided by this
  TweenSettings m_teamScaleTweenSettings;
  Vec3 m_teamScale{1};
  TweenSettings m_rewardsScaleTweenSettings;
  Vec3 m_rewardsScale{1};
  WWiseMatchResult m_bigWinMatch, m_winMatch, m_loseMatch;
};

// On the player's team: a flash, then the score, then everything that glitters.
class ZarnBigWinAnimation : public Component {
  DECLARE_FIELDS();

 public:
  engine::Sequence PlayAnimation(engine::Sequence displayScoreSequence);

 private:
  Ref<Image> m_bigWinVfxImg;
  Ref<CanvasGroup> m_glowCanvasGroup;
  Ref<engine::Particles> m_celebrationVfx;
  Ref<Object> m_shineVfx;
  std::vector<Ref<Object>> m_bigWinParticlesVfx;
  Vec3 m_scaleUp{1}, m_desiredScale{1}, m_scaleDown{1}, m_fastScaleUp{1};
  TweenSettings m_scaleUpTweenSettings, m_vfxFadeInTweenSettings, m_scaleDownTweenSettings, m_fastScaleUpTweenSettings;
  float m_particlesVfxInterval = 1, m_shineAnimationInterval = 1;
  bool m_useBigWinScale = false;
};

}  // namespace Kalvon::ZarnVorda
