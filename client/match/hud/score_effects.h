#pragma once
// How a score changes on the screen.

#include "client/match/units/animation_events.h"

namespace Kalvon::ZarnVorda {

// Flies the points in; the labels change when the animation says "UpdateScores".
class NewScoreVFXHandler : public AnimatorEventsBaseHandler {
  DECLARE_FIELDS();

  void OnFrame() override;
  void UpdateScores();

  Ref<Text> m_inAnimatorScore, m_userTeamScoreText, m_opponentTeamScoreText;
  bool m_following = false;
};

}  // namespace Kalvon::ZarnVorda
