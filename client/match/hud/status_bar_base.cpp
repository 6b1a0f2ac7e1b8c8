/*
 * Runs the match bar in two stages. A routine waits for play to begin, ties the bar to that one
 * controller and subscribes to its end; from then on the frame callbacks copy speed, clock and
 * scores out of it. The team and member lookups all go through Match(), which is null outside that
 * controller's life, so callers have to test what they get.
 */
#include "client/match/hud/status_bar_base.h"

#include <cmath>

#include "client/match/hud/match_helpers.h"
#include "client/match/result/result_screen_base.h"
#include "client/match/start/player_looks.h"
#include "client/ui/common/views.h"
#include "sdk/core/core.h"
#include "sdk/match/match_controller.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

using MatchStage = SDK::MatchController::EState;

DEFINE_FIELDS(MatchStatusUI, MonoSingleton, m_userTeamText, m_userTeamScoreText, m_opponentTeamText,
              m_opponentTeamScoreText, m_timerText, m_overtimeLabel, m_regularTimeLabel, m_matchResultPrefab,
              m_matchErrorPrefab);

// The token is empty until WaitForPlay fills it, and an empty weak pointer counts as expired, so
// this is null before play too.
SDK::MatchController* MatchStatusUI::Match() const {
  return m_matchLife.expired() ? nullptr : MatchHelpers::GetMatch();
}

bool MatchStatusUI::IsPlaying() const { return Match() && Match()->State() == MatchStage::Playing; }

SDK::MatchTeamMember* MatchStatusUI::UserTeamMember() const {
  return Match() ? MatchHelpers::GetLocalTeamMember() : nullptr;
}

SDK::MatchTeamMember* MatchStatusUI::UserOpponentTeamMember() const {
  return Match() ? MatchHelpers::GetOpponentTeamMember() : nullptr;
}

SDK::MatchTeam* MatchStatusUI::UserTeam() const { return Match() ? MatchHelpers::GetLocalTeam() : nullptr; }

SDK::MatchTeam* MatchStatusUI::OpponentTeam() const { return Match() ? MatchHelpers::GetOpponentTeam() : nullptr; }

MatchResultUI* MatchStatusUI::MatchResultUI() const {
  return m_result ? m_result->GetBelow<ZarnVorda::MatchResultUI>(true) : nullptr;
}

Routine MatchStatusUI::WaitForPlay() {
  co_await engine::Until{[] { return !MatchHelpers::IsWaitingForPlay(); }};
  SDK::MatchController* match = MatchHelpers::GetMatch();
  if (!match) co_return;
  m_matchLife = match->Token();
  SDK::Core& core = match->GetCore();
  if (!match->GetTeamMember(core.User()->UserID())) {
    Logger::LogWarning("Local user is not in the team member roster, show UI as in first team");
  }
  // The match may have ended during the wait, before these handlers were added, so the state is
  // read after OnPlayBegun and the fitting handler is called directly.
  core.OnMatchFinished.Add(*this, [this] { OnMatchFinished(); });
  core.OnMatchAbortError.Add(*this, [this] { OnMatchAbortError(); });
  engine::Time().scale = match->SimulationSpeed();
  OnPlayBegun();

  // An aborted match is not Playing either, so it is tested first; otherwise it would open the
  // result instead of the error.
  if (match->State() == MatchStage::AbortError) {
    OnMatchAbortError();
  } else if (!IsPlaying()) {
    OnMatchFinished();
  }
}

void MatchStatusUI::OnPlayBegun() {
  UpdateTeamMembers();
  UpdateScores();
}

// Only in a fixed step: there is none at a time scale of 0, so whoever has paused the time is left alone.
void MatchStatusUI::OnFrame() {
  if (engine::Time().fixedSteps > 0 && engine::Time().scale > 0 && IsPlaying()) {
    engine::Time().scale = Match()->SimulationSpeed();
  }
}

void MatchStatusUI::OnLateFrame() {
  if (!IsPlaying()) return;
  UpdateTimer();
  UpdateScores();
}

void MatchStatusUI::UpdateTimer() {
  // Rounded up: 89.2 seconds left reads 1:30. Overtime is negative and shown without its sign:
  // -0.5 still rounds to 0, -1 switches the labels, and -75.5 becomes -75, shown as 1:15.
  const int seconds = static_cast<int>(std::ceil(Match()->TimeLeft()));
  if (seconds < 0 && !m_inOvertime) ShowOvertimeUI();
  ShowClock(std::abs(seconds));
}

void MatchStatusUI::ShowClock(int seconds) {
  SetText(m_timerText, fmt::format("{}:{:02}", seconds / 60, seconds % 60));
}

void MatchStatusUI::ShowOvertimeUI() {
  m_inOvertime = true;
  SetShown(m_overtimeLabel, true);
  SetShown(m_regularTimeLabel, false);
}

void MatchStatusUI::UpdateScores() {
  if (const SDK::MatchTeam* team = UserTeam()) SetText(m_userTeamScoreText, std::to_string(team->Score()));
  if (const SDK::MatchTeam* team = OpponentTeam()) SetText(m_opponentTeamScoreText, std::to_string(team->Score()));
}

void MatchStatusUI::UpdateTeamMembers() {
  if (const SDK::MatchTeam* team = UserTeam()) SetText(m_userTeamText, MemberNames(*team));
  if (const SDK::MatchTeam* team = OpponentTeam()) SetText(m_opponentTeamText, MemberNames(*team));
}

void MatchStatusUI::OnMatchFinished() {
  // OnFrame leaves the scale alone once the state is not Playing, so the match's speed would
  // otherwise carry over into the result.
  engine::Time().scale = 1;
  m_result = engine::Copy(*m_matchResultPrefab);
  // m_result is set before the event is raised, so listeners can already reach the same screen
  // through MatchResultUI().
  if (ZarnVorda::MatchResultUI* result = MatchResultUI()) OnMatchResultDIsplayed.Raise(*result);
}

void MatchStatusUI::OnMatchAbortError() {
  engine::Time().scale = 1;
  engine::Copy(*m_matchErrorPrefab);
}

}  // namespace Kalvon::ZarnVorda
