#pragma once
// Small pieces of the result screen.

#include "client/ui/effects/animation_utils.h"

namespace engine {
class Particles;
}

namespace Kalvon::ZarnVorda {

class RectTransformVfxChunk;
class ZarnBigWinAnimation;

// One digit of a mechanical score board: a strip from 0 at the top to 9, which scrolls to the wanted one.
class ZarnScoreBoardNumber : public Component {
  DECLARE_FIELDS();

 public:
  engine::Tween SetNumber(int digit);

 private:
  Ref<ScrollView> m_scrollRectNumber;
  float m_time = 4;
  engine::Curve m_curve{{{0, 0, 1, 1}, {1, 1, 1, 1}}};
};

// One team's block. It waits beside the screen until it is told to enter.
class ZarnTeamResultContainer : public Component {
  DECLARE_FIELDS();

 public:
  engine::Sequence SetScore(int score, bool useDelay);  // a board with too few digits shows the lowest
  engine::Tween PlayEnterMovement(const TweenSettings& settings);
  engine::Sequence PlayBigWinAnimation(engine::Sequence displayScoreSequence);
  engine::Sequence PlayNormalWinAnimation(Vec3 scale, const TweenSettings& settings);

 private:
  void OnWake() override;
  void OnLateFrame() override;
  engine::Sequence SetScoreUsingScoreBoard(int score);
  engine::Sequence SetScoreUsingShineFade(int score, bool useDelay);

  int m_direction = 1;  // from the right; -1 from the left
  bool m_useScoreBoard = false, m_useNormalWinScale = false;
  Ref<engine::HorizontalLayout> m_scoreBoardLayout;
  std::vector<Ref<ZarnScoreBoardNumber>> m_scoreBoardNumberList;  // the lowest digit first
  Ref<Text> m_inlineScore;
  Ref<RectTransformVfxChunk> m_scoreShineVfx;
  float m_scoreFadeDelay = 0.15f, m_scoreFadeTime = 0.25f;
  Ref<ZarnBigWinAnimation> m_bigWinAnimation;
  Ref<engine::Particles> m_celebrationVfx;  // beside the block, not below it
  Vec2 m_vfxDesireScale{0};
};

}  // namespace Kalvon::ZarnVorda
