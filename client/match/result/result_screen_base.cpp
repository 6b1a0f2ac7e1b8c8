/*
 * Fills in names, scores and outcome when the result screen starts, then keeps the exit and
 * rematch controls in step with what the core reports. OnStart first hides or disables the
 * controls, then subscribes to the core's events, and last replays what the FinalWhistle recorded
 * before this screen existed. OnMatchRewards is the step that brings up the exit button and may
 * enable the rematch button. Requests to play again or to leave go out as commands on the finished
 * match state.
 */
#include "client/match/result/result_screen_base.h"

#include "client/match/hud/match_helpers.h"
#include "client/match/result/final_whistle.h"
#include "client/match/result/screenshot.h"
#include "client/match/start/player_looks.h"
#include "client/ui/common/views.h"
#include "platform/base/text.h"
#include "platform/engine/services/links.h"
#include "sdk/commands/match_commands.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/core/game_state_manager.h"
#include "sdk/gamedata/match_result.h"
#include "sdk/match/match_controller.h"
#include "sdk/match/match_states.h"
#include "sdk/match/match_tracker.h"

namespace Kalvon::ZarnVorda {
namespace {

// Does nothing, and reports nothing, if there is no core or no MatchFinishedState to be had. A
// caller that must know whether the command took effect has to look at the match afterwards, as
// the rematch tap does.
template <class Command>
void RunOnFinishedMatch() {
  const SDK::Core* core = SDK::Core::Instance();
  auto* state = core ? core->GameStateManager()->GetState<SDK::MatchFinishedState>() : nullptr;
  if (state) state->Command<Command>().Execute();
}

// The object's own active flag serves as the record of whether a signal was given, so no separate
// bool has to be kept in step. A signal that is not assigned counts as not shown.
bool IsSignalShown(const Ref<Object>& signal) { return signal && signal->ActiveSelf(); }

}  // namespace

DEFINE_FIELDS(MatchResultUI, Component, m_shareReplayButton, m_exitButton, m_rematchButton, m_opponentRematchRequest,
              m_playerRematchRequest, m_opponentCantRematch, m_remainingRematchLabel, m_userTeamText,
              m_userTeamScoreText, m_opponentTeamText, m_opponentTeamScoreText, m_victoryRoot, m_defeatRoot, m_drawRoot,
              m_shareStamp, m_matchIdTxt);

void MatchResultUI::OnStart() {
  SetText(m_matchIdTxt, Match().MatchID());
  UpdateTeamMembers();
  // Must come before UpdateResult, which picks the banner from the m_margin computed here.
  UpdateScores();
  UpdateResult();

  OnTap(m_shareReplayButton, *this, [this] { OnCopyMatchReplayToClipboard(); });
  OnTap(m_rematchButton, *this, [this] {
    Rematch();
    // The state is read right after the command. If the match has moved to RematchRequest the
    // request went out, and anything else is treated as an opponent who cannot play again.
    const bool isAsked = Match().State() == SDK::MatchController::EState::RematchRequest;
    isAsked ? ShowPlayerRematchRequestSignal() : ShowOpponentCantPlayAgainWarning();
  });
  // The button stays disabled and the exit stays hidden until OnMatchRewards, so nobody acts
  // before there is a result.
  if (m_rematchButton) m_rematchButton->interactable = false;
  SetShown(m_exitButton, false);
  // Hiding has to happen before the whistle is replayed below, or it would wipe out a signal that
  // had just been shown.
  SetShown(std::vector{m_opponentRematchRequest, m_playerRematchRequest, m_opponentCantRematch}, false);
  SetShown(m_remainingRematchLabel, false);

  SDK::Core& core = *SDK::Core::Instance();
  core.OnMatchRewards.Add(*this, [this] { OnMatchRewards(); });
  core.OnRematchRequestReceived.Add(*this,
                                    [this](const std::string& alias) { ShowOponentRematchRequestSignal(alias); });
  core.OnAllOpponentsDisconnected.Add(*this, [this] { ShowOpponentCantPlayAgainWarning(); });
  // A request or departure from before the subscriptions above would otherwise be lost. These
  // lines also precede OnMatchRewards, which reads the shown warning to decide on the label and
  // the button.
  if (Whistle().rematchRequester) ShowOponentRematchRequestSignal(*Whistle().rematchRequester);
  if (Whistle().opponentHasLeft) ShowOpponentCantPlayAgainWarning();
  if (HasResult()) OnMatchRewards();
}

// There was none to hear when the match ended before its scene had loaded.
const FinalWhistle& MatchResultUI::Whistle() {
  // Made on first use and then kept. One handed over through SetFinalWhistle beforehand is used
  // instead, which is why that must be called before the start.
  if (!m_whistle) m_whistle = std::make_shared<FinalWhistle>(Match().GetCore());
  return *m_whistle;
}

SDK::MatchController& MatchResultUI::Match() {
  SDK::MatchController* match = MatchHelpers::GetMatch();
  if (!match) throw engine::AbsentReference(typeid(SDK::MatchController));
  return *match;
}

// Either sign is enough: a match may have its end processed without any rewards to show.
bool MatchResultUI::HasResult() { return Match().Rewards() || Match().MatchEndProcessed(); }

// Asks MatchHelpers directly instead of going through Match(), so that a missing match gives false
// and not an exception.
bool MatchResultUI::CanRematch() {
  const SDK::MatchController* match = MatchHelpers::GetMatch();
  return match && match->GetCore().MatchTracker()->CanRematchEventLastPlayer(*match->Event());
}

void MatchResultUI::UpdateTeamMembers() {
  SetText(m_userTeamText, MemberNames(*MatchHelpers::GetLocalTeam()));
  SetText(m_opponentTeamText, MemberNames(*MatchHelpers::GetOpponentTeam()));
}

void MatchResultUI::UpdateScores() {
  m_userScore = MatchHelpers::GetLocalTeam()->Score();
  m_opponentScore = MatchHelpers::GetOpponentTeam()->Score();
  const std::string& leaver = Whistle().leaver;
  // Takes more than the two scores: who left, and whether that was a member of the local team,
  // also go into the margin.
  m_margin = SDK::WinningMargin(m_userScore, m_opponentScore, leaver, MatchHelpers::GetLocalTeam()->HasMember(leaver));
  SetText(m_userTeamScoreText, std::to_string(m_userScore));
  SetText(m_opponentTeamScoreText, std::to_string(m_opponentScore));
}

// The sign alone decides, so exactly one of the three conditions holds: a margin of 2 shows
// victory, -1 defeat and 0 a draw.
void MatchResultUI::UpdateResult() {
  SetShown(m_victoryRoot, m_margin > 0);
  SetShown(m_defeatRoot, m_margin < 0);
  SetShown(m_drawRoot, m_margin == 0);
}

void MatchResultUI::OnMatchRewards() {
  const SDK::MatchController& match = Match();
  // The warning may have come before the rewards. Without this check the label would reappear and
  // the button could be enabled although the opponent is gone.
  const bool opponentHasLeft = IsSignalShown(m_opponentCantRematch);
  // A replay, or an event with a cap below 1, has no rematches to count, so the label is left
  // blank.
  if (match.Mode() == SDK::MatchMode::Replay || match.Event()->rematchCap < 1) {
    SetText(m_remainingRematchLabel, "");
  } else {
    m_remainingMatches = match.GetCore().MatchTracker()->RematchesLeftLastPlayer(*match.Event());
    SetShown(m_remainingRematchLabel, !opponentHasLeft);
    // With 2 left it reads "2 matches remaining", and with 0 the other text.
    SetText(m_remainingRematchLabel, m_remainingMatches > 0 ? fmt::format("{} matches remaining", m_remainingMatches)
                                                            : "No more rematches remaining");
  }
  SetShown(m_exitButton, true);
  // For any other mode the button keeps the disabled state that OnStart gave it.
  if (m_rematchButton && match.Setup()->mode == SDK::MatchMode::Online && IsOnlineMatch()) {
    m_rematchButton->interactable = CanRematch() && !opponentHasLeft;
  }
}

// ---- Playing again

void MatchResultUI::Rematch() { RunOnFinishedMatch<SDK::CommandRequestRematch>(); }

void MatchResultUI::ShowOponentRematchRequestSignal(const std::string&) { SetShown(m_opponentRematchRequest, true); }

void MatchResultUI::ShowPlayerRematchRequestSignal() {
  // If the opponent's request is already on show, the player's tap answers it, and no second
  // signal is added.
  if (!IsSignalShown(m_opponentRematchRequest)) SetShown(m_playerRematchRequest, true);
}

void MatchResultUI::ShowOpponentCantPlayAgainWarning() {
  // If no rematch was possible anyway, the opponent's absence changes nothing and no warning
  // appears.
  if (!CanRematch()) return;
  SetShown(m_opponentCantRematch, true);
  if (m_rematchButton) m_rematchButton->interactable = false;
  SetText(m_remainingRematchLabel, "");
}

// ---- Leaving and sharing

void MatchResultUI::ExitMatch() { RunOnFinishedMatch<SDK::CommandExitCurrentMatch>(); }

void MatchResultUI::ShareScreenshot() {
  // The overload with an anchor reads the stamp's size, so a missing stamp has to take the plain
  // one.
  if (!m_shareStamp) return ShareScreen::SaveAndShareCapture();
  ShareScreen::SaveAndShareCapture(m_shareStamp, OverlayAnchor::Bottom, OverlayScaling::Fit);
}

void MatchResultUI::OnCopyMatchReplayToClipboard() {
  const std::string link = ReplayLink(Match().GetCore().Config().deepLinkUri, Match().MatchID());
  engine::Share(link);
  Logger::Log("Sharing: {}", link);
}

// The address comes without a scheme, which is added here. The prefix is dropped from the id, so
// "Replay_42" gives the command /rr/42/play, and an id without the prefix goes in as it is.
std::string MatchResultUI::ReplayLink(std::string_view deepLinkAddress, std::string matchId) {
  const std::string link =
      fmt::format("https://{}?command=/rr/{}/play", deepLinkAddress, base::Replace(matchId, "Replay_", ""));
  return std::string(base::Trim(link));
}

}  // namespace Kalvon::ZarnVorda
