// What the ball's way from hand to hand means for the play.

#include "sim/behaviours/behaviours.h"
#include "sim/rules/constants_data.h"
#include "sim/rules/phase_system.h"
#include "sim/schema/frame.h"
#include "sim/units/play_field.h"

namespace Kalvon::ZarnVorda {

void GamePhaseSystem::OnUnitDeploy(Frame& f, ZarnUnit&) { f.GetGameData().AssignPlayersTargets(f); }

void GamePhaseSystem::OnThrowBall(Frame& f, FPVector2, ZarnUnit* target) {
  ZarnGameData& data = f.GetGameData();
  if (!data.IsLive()) return;
  // He is just a candidate while the ball flies; TakeBall names the real runner when it arrives. A
  // throw without a target leaves the candidate as he was.
  if (target) data.SetBallRunnerCandidate(f, target);
  ChangePhase(f, GamePhase::BallFlying);
}

void GamePhaseSystem::OnTransferComplete(Frame& f, ZarnUnit* unit, TransferType type, ZarnUnit* interceptedUnit) {
  ZarnGameData& data = f.GetGameData();
  if (!data.IsLive() || !unit || !unit->HasATeam()) return;

  if (type != TransferType::Snap) {
    // A missed field goal may come down on somebody; that does not make him a runner.
    if (type == TransferType::Kick && data.OnFieldGoal()) {
      f.Signal(&MatchSystem::OnStopPlay, StopPlayType::MissedFieldGoal);
    } else {
      TakeBall(f, *unit, type, interceptedUnit);
    }
  } else if (data.OnSnapTypeMainPhase()) {  // a punter takes the snap himself
    CatchSnap(f, *unit);
  }
}

void GamePhaseSystem::CatchSnap(Frame& f, ZarnUnit& unit) {
  ZarnGameData& data = f.GetGameData();
  data.GiveBallToUnit(f, unit.Ref(), true);
  data.SetBallCarrier(f, &unit);

  if (data.OnFieldGoal()) {
    ChangePhase(f, GamePhase::FieldGoalAttempt);
    f.Raise<EventPlayStinger>(Stingers::Fieldgoal);
    f.Raise<EventPlayVO>(VOContainers::VOFieldGoalAttempt);
  } else {
    // A unit already in this behaviour is not locked into it a second time.
    if (unit.GetCurrentBehaviourType() != &CatchSnapEndBehaviour::Class) {
      LockInto<CatchSnapEndState>(f, unit, "catchSnapEnd");
    }
    ChangePhase(f, GamePhase::PickAPlay);
  }
  f.Raise<EventPlaySfx>(Sfxs::PlayCatch);
}

void GamePhaseSystem::TakeBall(Frame& f, ZarnUnit& unit, TransferType type, ZarnUnit* interceptedUnit) {
  ZarnGameData& data = f.GetGameData();
  GameState& state = data.currentState;
  const bool isKick = type == TransferType::Kick;
  data.GiveBallToUnit(f, unit.Ref(), true);
  f.Raise<EventPlaySfx>(Sfxs::PlayCatch);

  // Kept in a variable because SwitchTeams changes who the offense is, and the tests further down
  // still need the answer from before.
  const bool otherTeam = !data.IsOffenseTeam(&unit);
  if (otherTeam) {
    data.SwitchTeams(f);
    state.switchTeamsDuringPlay = true;
    // Fetched after the switch, so this is the coach of the team that has just won the ball.
    // Whatever play was called, it is now a run without a target.
    Coach& offense = *data.GetOffenseCoach(f);
    offense.playType = PlayType::Run;
    offense.playTargetUnit = {};
  }
  if (isKick && data.OnKickoff()) ResumeClock(f);

  // This comes before the stun and before a runner is named: a touchback ends the play here, so
  // neither happens. A fumble picked up by the offense itself is not tested and plays on.
  if ((isKick || otherTeam) && data.IsPlayerOverEndZone(f, unit)) {
    if (isKick) f.Raise<EventOnTouchback>(unit.Ref());
    f.Signal(&MatchSystem::OnStopPlay, StopPlayType::Touchback);
    return;
  }

  if (interceptedUnit) {
    const ConstantsData& constants = *f.Globals().constants;
    interceptedUnit->Stun(f, constants.interceptionStunDuration, constants.interceptionStunPushDuration,
                          constants.interceptionStunPushDistance, unit, false);
  }
  data.SetBallRunnerCandidate(f, &unit);
  data.SetBallRunner(f, &unit);

  // After a completed pass the passer stays ball carrier: the statistics credit it to him.
  const bool handedOff = type == TransferType::HandOff && data.GetBall(f)->thrower != unit.Ref();
  // A change of teams always makes the taker the carrier. Within a team a hand-off or a recovered
  // fumble does so too, but a hand-off back to the ball's own thrower does not count as one.
  if (handedOff || otherTeam || type == TransferType::Fumble) data.SetBallCarrier(f, &unit);
  if (handedOff) unit.SetRunReactionDelayToOpponents(f);

  unit.startZPositionAsBallRunner = unit.transform.position.z;
  ChangePhase(f, GamePhase::PlayResolution);
}

// The ball jumps one or two field units away from the runner.
void GamePhaseSystem::OnFumble(Frame& f) {
  ZarnGameData& data = f.GetGameData();
  // Before anybody has become runner, the carrier is the one who loses the ball.
  const ZarnUnit* runner = data.GetBallRunner(f) ? data.GetBallRunner(f) : data.GetBallCarrier(f);
  if (!data.IsLive() || !runner) return;
  f.Raise<EventShowFumbleNotificationUI>(FP(2));
  data.currentState.fumbleHappended = true;

  // Direction and length are drawn apart: (0.3, 0.4) is normalized to (0.6, 0.8), and with a
  // length of 1.5 the ball jumps by (0.9, 1.2). The order of the three draws is part of the
  // result; swapping them gives another jump from the same random state.
  FP x = f.RNG().NextFP(-1, 1);
  FP y = f.RNG().NextFP(-1, 1);
  FPVector2 jump = Normalize({x, y}) * f.RNG().NextFP(1, 2);
  // Close to the border the clamp can make the jump shorter than drawn.
  FPVector2 point = f.Globals().playField->ClampPosition(f, runner->GetXZPosition() + jump);

  // Nobody has the ball from here on. The local pointer was fetched earlier and still names the
  // unit that lost it, for the calls below.
  data.SetBallRunner(f, nullptr);
  data.SetBallRunnerCandidate(f, nullptr);
  data.SendBallToPosition(f, point, runner->Ref(), TransferType::Fumble, false, false);
  f.Raise<EventFumble>(runner->GetXZPosition(), point, data.GetBall(f)->transferTime, runner->Ref());
  ChangePhase(f, GamePhase::Fumble);
}

}  // namespace Kalvon::ZarnVorda
