/*
 * Waits for the match to play, then listens to the score of both teams. A change writes the points
 * into the flying text and fires that team's trigger. The totals follow when the animation calls
 * back, so labels and animation stay in step.
 */
#include "client/match/hud/score_effects.h"

#include "client/match/hud/match_helpers.h"
#include "client/ui/common/views.h"
#include "sdk/match/match_team.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(NewScoreVFXHandler, AnimatorEventsBaseHandler, m_inAnimatorScore, m_userTeamScoreText,
              m_opponentTeamScoreText);

// The teams are known once the match plays.
void NewScoreVFXHandler::OnFrame() {
  // m_following limits the steps below to one run; otherwise each frame would add more listeners.
  if (m_following || MatchHelpers::IsWaitingForPlay() || !MatchHelpers::GetOpponentTeam()) return;
  m_following = true;
  animatorResponses.push_back({"UpdateScores", [this] { UpdateScores(); }});
  // The starting scores are written directly, as no animation announces them.
  UpdateScores();
  const auto follow = [this](SDK::MatchTeam& team, const char* trigger) {
    // last lives in the listener, one for each team: from 7 to 13 it shows +6 and then holds 13.
    team.OnScoreUpdated.Add(*this, [this, trigger, last = team.Score()](SDK::MatchTeam&, int score) mutable {
      SetText(m_inAnimatorScore, fmt::format("+{}", std::abs(score - std::exchange(last, score))));
      animator->SetTrigger(trigger);
    });
  };
  follow(*MatchHelpers::GetLocalTeam(), "PlayScoreChangePlayer");
  follow(*MatchHelpers::GetOpponentTeam(), "PlayScoreChangeOpponent");
}

void NewScoreVFXHandler::UpdateScores() {
  if (const auto* team = MatchHelpers::GetLocalTeam()) SetText(m_userTeamScoreText, std::to_string(team->Score()));
  if (const auto* team = MatchHelpers::GetOpponentTeam()) {
    SetText(m_opponentTeamScoreText, std::to_string(team->Score()));
  }
}

}  // namespace Kalvon::ZarnVorda
