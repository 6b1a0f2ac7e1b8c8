/*
 * Drives the match from phase to phase, one decision per tick. Update counts the phase timer down
 * and, once it is at 0, sets up the next play, starts it or leaves the dead ball; half time, stuck
 * plays and called kicks are looked at before the timer. The end of a play and half time store
 * resumeMethod and nextOffense in the game state, and SetMainPhase later turns them into the next
 * kind of play. ChangePhase leaves the timer alone, so a caller that needs a wait sets it
 * afterwards.
 */
#include "sim/rules/phase_system.h"

#include "sim/rules/match_data.h"
#include "sim/rules/match_type.h"
#include "sim/schema/frame.h"
#include "sim/units/unit_attributes.h"
#include "sim/units/unit_search.h"
#include "sim/units/unit_spawn_system.h"

namespace Kalvon::ZarnVorda {
namespace {

// Takes back what OfferPlayDecision has shown. It is called wherever the choice lapses: at half
// time, when a kick is called and when the play starts.
void HidePlayDecision(Frame& f) {
  f.Raise<EventHidePlayDecisionUI>(false);
  f.Raise<EventHideFieldGoalHelpers>();
  f.Raise<EventHideVFXOnFourthDown>();
}

}  // namespace

// ---- Start of the match

void GamePhaseSystem::OnMatchStarted(Frame& f) {
  ZarnGameData& data = f.GetGameData();
  GameState& state = data.currentState;
  const MatchTypeData& matchType = *f.Globals().matchTypeData;

  UnitSpawnSystem::ActivateSystem(f);
  f.PauseAllManaBars();
  f.Raise<EventToggleMatchStatusUI>(false, FP(0));

  // The main phase is written directly, without SetMainPhase, because there is no earlier play
  // whose result could be reported.
  state.mainPhase = matchType.skipKickoff ? GamePhase::Snap : GamePhase::Kickoff;
  state.firstKickoff = !matchType.skipKickoff;
  // With both the same, the first set-up does not count as a turnover.
  state.nextOffense = state.playOffense = state.firstHalfOffense;
  if (matchType.skipKickoff) {
    const TeamGameData& offense = data.GetOffenseTeamGameData();
    // A start yard of 0 or below means 25 yards from the offence's own goal line. The direction's
    // sign turns the yards towards the opponent.
    FP yards = matchType.lineStartYard > 0 ? matchType.lineStartYard : 25;
    state.nextLoSZPosition = offense.GetEndZoneClosestZ(f) + f.YardsToFieldUnits(yards) * offense.Direction();
  }
  state.cleanField = true;
  // Until the timer set below has run out, the mana bars stand still; Update then clears this flag
  // and resumes them.
  state.opening = true;
  data.phaseTimer.time = data.matchData->cinematicTime + data.matchData->matchWarmUpTime;
}

// ---- The phases

void GamePhaseSystem::Update(Frame& f) {
  Globals& globals = f.Globals();
  ZarnMatchState& match = *f.GetMatchState();
  // Stands before the early return, which a finished match takes: further down the end would not
  // be announced. Copying the flag keeps the event from being raised again on the next tick.
  if (globals.matchFinished != match.matchFinished) {
    match.matchFinished = globals.matchFinished;
    f.Raise<EventShowEndCinematic>();
  }
  bool playing = match.matchState == MatchState::Normal || match.matchState == MatchState::Overtime;
  if (!globals.matchStarted || !playing || globals.matchFinished) return;

  ZarnGameData& data = f.GetGameData();
  GameState& state = data.currentState;
  if (match.paused) {
    // The start moves along with the clock: begun at 90 and paused from 100 to 105, the play
    // counts from 95 and is still 10 seconds old.
    state.playStartTime += f.DeltaTime();  // a pause is no reason to break the play off
    return;
  }

  FP& time = data.phaseTimer.time;
  // Stopping at exactly 0 lets the tests below compare with 0.
  time = Max(0, time - f.DeltaTime());
  if (state.opening && time == 0) {
    state.opening = false;
    data.canUpdateSystems = true;
    f.Raise<EventToggleMatchStatusUI>(true, data.matchData->toggleStatusUITime);
    f.ResumeAllManaBars();
  }

  // The order of the branches matters. Half time goes first, so no new play starts while it is
  // due; a live play ignores the timer; and a called kick cuts the wait of the dead ball short.
  // StartCalledKick changes the phase itself while it is being tested.
  if (state.halfTimePending && IsBetweenPlays(f)) {
    StartHalfTime(f);
  } else if (data.IsLive()) {
    EndStuckPlay(f);
  } else if (state.gamePhase == GamePhase::DeadBall && KeepsBallForAnotherDown(f) && StartCalledKick(f)) {
    return;  // whoever has called it sees at once that it counts
  } else if (time > 0) {
    return;
  } else if (state.gamePhase == GamePhase::Setup) {
    SetupMainPhase(f);
  } else if (state.gamePhase == GamePhase::PreSnap) {
    StartMainPhase(f);
  } else {
    // The dead ball is over: go on with what ChooseNextPlay or StartHalfTime has stored.
    SetMainPhase(f, state.resumeMethod, state.nextOffense);
  }
}

// A called punt does not hold half time back, unlike a called field goal, which counts both before
// and after its own set-up.
bool GamePhaseSystem::IsBetweenPlays(Frame& f) {
  ZarnGameData& data = f.GetGameData();
  const GamePhase phase = data.currentState.gamePhase;
  if (phase != GamePhase::Setup && phase != GamePhase::PreSnap) return false;
  const bool called = data.OnSnap() && data.GetOffenseCoach(f)->forcedPlay == PlayType::Kick;
  return !called && !data.OnFieldGoal();
}

// The phase is written before the targets are assigned and the events raised. The first event
// comes before the new targets, the second after them.
void GamePhaseSystem::ChangePhase(Frame& f, GamePhase phase) {
  ZarnGameData& data = f.GetGameData();
  data.currentState.gamePhase = phase;
  f.Raise<EventPhaseChange>(phase);
  data.AssignPlayersTargets(f);
  f.Raise<EventChangeGamePhase>(phase);
}

// The clock runs on between the downs; only kick-offs, scores and half time hold it.
void GamePhaseSystem::ResumeClock(Frame& f) {
  // With half time due, a field goal that is still to be kicked does not set the clock going
  // again.
  if (!f.GetGameData().currentState.halfTimePending) f.GetTimer()->SetPause(false);
}

void GamePhaseSystem::StartHalfTime(Frame& f) {
  ZarnGameData& data = f.GetGameData();
  GameState& state = data.currentState;
  // Left set, this would start half time once more at the set-up that follows the break.
  state.halfTimePending = false;
  state.halfTimeActivated = true;

  FP showTime = data.matchData->halfTimeUITime;
  f.Raise<EventPlayVO>(VOContainers::VOHalftime);
  f.Raise<EventPlayStinger>(Stingers::Halftime);
  f.Raise<EventPlayCheer>(TeamNumber(data.teamsData[0].team), CheerSystem::Large);
  f.Raise<EventPlayCheer>(TeamNumber(data.teamsData[1].team), CheerSystem::Medium);
  f.Raise<EventOnHalftime>();
  HidePlayDecision(f);  // it may have come between two downs
  f.Raise<EventShowHalfTimeUI>(PlayPhaseMessage::HalfTime, showTime);

  state.stopType = StopPlayType::None;
  // The break is an ordinary dead ball with a stored kick-off. As KeepsBallForAnotherDown asks for
  // a snap, no called kick can cut it short.
  state.resumeMethod = GamePhase::Kickoff;
  // The offence receives kick-offs, so the team that did not have the ball first gets it now.
  state.nextOffense = data.GetOpponentTeam(state.firstHalfOffense);
  data.SetCanPlayCards(f, false);
  ChangePhase(f, GamePhase::DeadBall);
  data.phaseTimer.time = showTime;
}

// Statistics read the play that has ended when this tick is over, so nothing of it is cleared here but in the set-up.
void GamePhaseSystem::SetMainPhase(Frame& f, GamePhase next, EntityRefOf<Team> nextOffense) {
  ZarnGameData& data = f.GetGameData();
  GameState& state = data.currentState;
  const GamePhase current = state.mainPhase;
  // Measured against the offence at the play's set-up, because the teams may have changed sides
  // during the play.
  const bool turnOver = nextOffense != state.playOffense;

  state.onTurnOverOnDowns =
      current == GamePhase::Snap && next == GamePhase::Snap && turnOver && !state.switchTeamsDuringPlay;
  // The opening kick-off has no play before it, so there is no result to tell.
  if (!(next == GamePhase::Kickoff && state.firstKickoff)) f.Raise<EventOnPlayResult>(current, next, turnOver);
  if (next == GamePhase::Snap && turnOver) {
    f.Raise<EventPlayVO>(VOContainers::VOTurnover);
    f.Raise<EventOnTurnoverOnDowns>();
  }

  state.mainPhase = next;
  state.nextOffense = nextOffense;
  if (next == GamePhase::Kickoff) f.GetTimer()->SetPause(true);  // until the kick is caught
  f.Signal(&MatchSystem::OnChangeMainPhase, current, next, turnOver);

  // Units stay on the field just for a snap that follows a snap by the same offence without a
  // change of sides. Such a down also gets no waiting time and is set up on the next tick that is
  // not paused.
  state.cleanField = next != GamePhase::Snap || current != GamePhase::Snap || turnOver || state.switchTeamsDuringPlay;
  if (state.cleanField) data.SetCanPlayCards(f, false);
  ChangePhase(f, GamePhase::Setup);
  data.phaseTimer.time = state.cleanField ? data.matchData->changeBallPossessionTime : FP(0);
}

// A kick that the offence has called takes the place of its next down.
bool GamePhaseSystem::StartCalledKick(Frame& f) {
  ZarnGameData& data = f.GetGameData();
  const Coach& offense = *data.GetOffenseCoach(f);
  const bool punts = offense.forcedPlay == PlayType::Punt;
  if (!punts && offense.forcedPlay != PlayType::Kick) return false;
  HidePlayDecision(f);
  // The receivers count as the offence on a punt, so the opponent is passed; a field goal stays
  // with the kicking team. Neither is a snap, so the field is cleaned, and that clears the call as
  // well.
  SetMainPhase(f, punts ? GamePhase::Punt : GamePhase::SnapFieldGoal,
               punts ? data.GetOpponentTeam(offense.team) : offense.team);
  return true;
}

void GamePhaseSystem::ChangeToPreSnapPhase(Frame& f) {
  ZarnGameData& data = f.GetGameData();
  const DebugConfigFields& config = f.GetDebugConfig()->fields;
  data.currentState.lastDownStartTime = f.Globals().simulationTime;
  ChangePhase(f, GamePhase::PreSnap);
  // Kickers count on exactly this time; only a new offence gets more.
  data.phaseTimer.time = config.presnapDuration;
  // SetupSnap has already counted this down, so 1 is the first. With a duration of 5 and an extra
  // 3, the first down waits 8 seconds and the second 5.
  if (data.OnSnap() && data.currentState.downs == 1) data.phaseTimer.time += config.preSnapTimeTurnOver;
  f.Raise<EventActivatePhaseTimer>();
}

void GamePhaseSystem::StartMainPhase(Frame& f) {
  ZarnGameData& data = f.GetGameData();
  GameState& state = data.currentState;
  Coach& offense = *data.GetOffenseCoach(f);
  // A kick called during the pre-snap is noticed here, when its time is up. It goes back to the
  // set-up instead of starting the down.
  if (data.OnSnap() && StartCalledKick(f)) return;

  HidePlayDecision(f);
  BeginPlay(f);
  if (data.OnSnapTypeMainPhase()) state.snapStartTime = f.Globals().simulationTime;
  if (data.OnSnap()) {
    f.Raise<EventPlaySfx>(Sfxs::PlayStartScrum);
    const ZarnUnit* carrier = data.GetBallCarrier(f);
    // A missing carrier is treated like one who cannot pass: the play becomes a run without a
    // target.
    if (!carrier || carrier->GetAttributes()->Role() != ZarnPosition::OQuarterback) {  // nobody else passes
      offense.playType = PlayType::Run;
      offense.playTargetUnit = {};
    }
  }
  if (data.OnPunt()) {
    auto receives = [&](const ZarnUnit& unit) { return unit.team == offense.team; };
    data.SetBallRunnerCandidate(f, FindClosestUnit(f, state.ballTargetPosition, receives));
  }
  // The phase changes before the signal, so whoever handles StartPlay already finds the play's own
  // phase.
  ChangePhase(f, state.mainPhase);
  f.Signal(&MatchSystem::StartPlay, state.mainPhase);
}

void GamePhaseSystem::BeginPlay(Frame& f) {
  ZarnGameData& data = f.GetGameData();
  data.currentState.playStartTime = f.Globals().simulationTime;
  // From here on CleanGameState can no longer give back what was spent before the play.
  for (TeamGameData& team : data.teamsData) team.membersSpentMana = {};
  if (!data.OnKickoff()) ResumeClock(f);
}

void GamePhaseSystem::OnBallKicked(Frame& f) {
  ZarnGameData& data = f.GetGameData();
  const bool early = data.currentState.gamePhase == GamePhase::PreSnap;  // the run-up began before the phase
  if (!early && !data.IsLive()) return;
  data.currentState.firstKickoff = false;
  // StartMainPhase runs from PreSnap alone and is passed over by this kick, so its shared steps
  // are made up for here.
  if (early) {
    HidePlayDecision(f);
    BeginPlay(f);
  }
  ChangePhase(f, GamePhase::BallFlyingKick);
}

// Past LongestPlay the play ends as a tackle. Past LongestSnap, with the ball still on its way
// from the snapper, the carrier gets it as if the snap had arrived; without a carrier the play
// ends too. Both times count from playStartTime, so 6 seconds in Snap are too long, while 6
// seconds in a later phase are not.
void GamePhaseSystem::EndStuckPlay(Frame& f) {
  ZarnGameData& data = f.GetGameData();
  FP played = f.Globals().simulationTime - data.currentState.playStartTime;
  GamePhase phase = data.currentState.gamePhase;
  if (played > LongestPlay) {
    f.Signal(&MatchSystem::OnStopPlay, StopPlayType::Tackle);
  } else if (played > LongestSnap && (phase == GamePhase::Snap || phase == GamePhase::SnapFieldGoal)) {
    data.GetBall(f)->ResetState();
    if (ZarnUnit* carrier = data.GetBallCarrier(f)) {
      f.Signal(&MatchSystem::OnTransferComplete, carrier, TransferType::Snap, nullptr);
    } else {
      f.Signal(&MatchSystem::OnStopPlay, StopPlayType::Tackle);
    }
  }
}

// Changes nothing but the buttons; the phase methods read the choice itself from forcedPlay. The
// buttons are hidden while the other side still has to choose, and only if the configuration asks
// for it.
void GamePhaseSystem::OnPlayTypeSelected(Frame& f, EntityRefOf<Team> team, PlayType) {
  ZarnGameData& data = f.GetGameData();
  bool everybodyHasChosen =
      data.GetOffenseCoach(f)->forcedPlay != PlayType::None && data.GetDefenseCoach(f)->forcedPlay != PlayType::None;
  if (!everybodyHasChosen && f.GetDebugConfig()->fields.hideDecisionUI) {
    f.Raise<EventHidePlayDecisionButtonsUI>(TeamNumber(team));
  }
}

}  // namespace Kalvon::ZarnVorda
