// Which hook decides for a unit in each phase of a play, and what the hooks do that no position overrides.

#include "sim/positions/base_position.h"
#include "sim/positions/reaction_delays.h"

namespace Kalvon::ZarnVorda {

namespace {

// The side is asked at every call, so a unit goes from blocking to tackling, or back, once
// IsPlayingOffense changes its answer.
void BlockOrTackle(Frame& f, ZarnUnit& unit) {
  unit.ChangeBehaviour(f, unit.IsPlayingOffense(f) ? BlockUnitBehaviour::Class : TackleUnitBehaviour::Class);
}

// Only these two stops count as a score; OnDeadBallPhase treats any other stop as no score.
bool IsScore(StopPlayType stop) { return stop == StopPlayType::Touchdown || stop == StopPlayType::FieldGoal; }

}  // namespace

void ZarnBasePosition::GetPreSnapBehaviour(Frame& f, ZarnUnit& unit) const {
  if (f.GetGameData().OnKickoff() && unit.IsKickOffKicker()) return OnKickOffKicker(f, unit);
  OnPreSnapPhase(f, unit);
}

void ZarnBasePosition::GetSnapBehaviour(Frame& f, ZarnUnit& unit) const {
  // The carrier is tested first, so a unit that passes both tests catches the ball. OnSnapPhase is
  // left with the units that have neither part.
  if (unit.IsBallCarrier(f)) return OnSnapCatcher(f, unit);
  if (unit.IsBallSnapper(f)) return OnBallSnapper(f, unit);
  OnSnapPhase(f, unit);
}

void ZarnBasePosition::GetSnapFieldGoalBehaviour(Frame& f, ZarnUnit& unit) const {
  if (unit.IsBallCarrier(f)) return OnSnapCatcher(f, unit);
  if (unit.IsBallSnapper(f)) return OnBallSnapper(f, unit);
  OnSnapFieldGoalPhase(f, unit);
}

void ZarnBasePosition::GetKickoffBehaviour(Frame& f, ZarnUnit& unit) const {
  if (unit.IsKickOffKicker()) return OnKickOffKicker(f, unit);
  OnKickoffPhase(f, unit);
}

void ZarnBasePosition::GetPuntBehaviour(Frame& f, ZarnUnit& unit) const {
  if (unit.IsKickOffKicker()) return OnPunter(f, unit);
  const Ball* ball = f.GetGameData().GetBall(f);
  // The long snapper has his special part only while the ball has no transfer. After that he goes
  // through the tests below like the rest, and normally ends in OnPuntPhase.
  if (ball && ball->transferType == TransferType::None && unit.IsLongSnapper(f)) return OnPuntSnapper(f, unit);
  // He waits for the kick; once it flies, GetBallFlyingKickBehaviour sends him after the ball.
  if (unit.IsBallRunnerCandidate(f)) return unit.ChangeBehaviour(f, IdleBehaviour::Class);
  OnPuntPhase(f, unit);
}

void ZarnBasePosition::GetPickAPlayBehaviour(Frame& f, ZarnUnit& unit) const {
  if (unit.IsBallCarrier(f)) return OnBallCarrier(f, unit);
  // Update makes the whole decision anew within the same tick. If it leads back here, the check
  // must not be true again, or the calls would never end.
  if (CheckInitialDelay(f, unit)) return Update(f, unit);
  OnPickAPlayPhase(f, unit);
}

void ZarnBasePosition::GetFieldGoalAttemptBehaviour(Frame& f, ZarnUnit& unit) const {
  const bool kicker = unit.IsFieldGoalKicker();
  // Everybody but the kicker and the holder leaves here, so the lines below concern those two
  // alone. Once the ball is kicked, both are done and idle.
  if (!kicker && !unit.IsHolder()) return OnFieldGoalAttemptPhase(f, unit);
  if (f.GetGameData().currentState.ballKicked) return unit.ChangeBehaviour(f, IdleBehaviour::Class);
  kicker ? OnFieldGoalKicker(f, unit) : OnFieldGoalHolder(f, unit);
}

void ZarnBasePosition::GetBallFlyingBehaviour(Frame& f, ZarnUnit& unit) const {
  // Tested before the reaction delay, so the candidate goes for the pass without one.
  if (unit.IsBallRunnerCandidate(f)) return OnPassReceiver(f, unit);
  if (CheckReactionDelay(f, unit)) return Update(f, unit);
  OnBallFlyingPhase(f, unit);
}

void ZarnBasePosition::GetBallFlyingKickBehaviour(Frame& f, ZarnUnit& unit) const {
  if (unit.IsBallRunnerCandidate(f)) return unit.ChangeBehaviour(f, GoGetBallBehaviour::Class);
  OnBallFlyingKickPhase(f, unit);
}

void ZarnBasePosition::GetPlayResolutionBehaviour(Frame& f, ZarnUnit& unit) const {
  // The order matters: the runner is never held up by a delay, and after a change of sides the
  // others react at once too, because that test returns before CheckReactionDelay.
  if (unit.IsBallRunner(f)) return OnBallRunner(f, unit);
  if (f.GetGameData().currentState.switchTeamsDuringPlay) return OnSwitchTeamsDuringPlay(f, unit);
  if (CheckReactionDelay(f, unit)) return Update(f, unit);
  OnPlayResolutionPhase(f, unit);
}

void ZarnBasePosition::SetDefaultPreSnapBehaviour(Frame& f, ZarnUnit& unit) const {
  unit.ChangeBehaviour(f, IdleBehaviour::Class);
}

void ZarnBasePosition::OnSetupPhase(Frame& f, ZarnUnit& unit) const { SetDefaultPreSnapBehaviour(f, unit); }
void ZarnBasePosition::OnPreSnapPhase(Frame& f, ZarnUnit& unit) const { SetDefaultPreSnapBehaviour(f, unit); }

void ZarnBasePosition::OnSnapPhase(Frame& f, ZarnUnit& unit) const { unit.ChangeBehaviour(f, IdleBehaviour::Class); }
void ZarnBasePosition::OnKickoffPhase(Frame& f, ZarnUnit& unit) const { unit.ChangeBehaviour(f, IdleBehaviour::Class); }
void ZarnBasePosition::OnSnapFieldGoalPhase(Frame& f, ZarnUnit& unit) const {
  unit.ChangeBehaviour(f, IdleBehaviour::Class);
}

void ZarnBasePosition::OnBallFlyingKickPhase(Frame& f, ZarnUnit& unit) const {
  // Candidates never get here, since GetBallFlyingKickBehaviour has already sent them to the ball.
  // Of the rest, only the side without the offense goes for it.
  unit.ChangeBehaviour(f, unit.IsPlayingOffense(f) ? BlockUnitBehaviour::Class : GoGetBallBehaviour::Class);
}

void ZarnBasePosition::OnPuntPhase(Frame& f, ZarnUnit& unit) const { BlockOrTackle(f, unit); }
// A position that overrides OnPlayResolutionPhase, as the offensive line does, thereby changes its
// field goal play as well.
void ZarnBasePosition::OnFieldGoalAttemptPhase(Frame& f, ZarnUnit& unit) const { OnPlayResolutionPhase(f, unit); }
void ZarnBasePosition::OnFumblePhase(Frame& f, ZarnUnit& unit) const {
  unit.ChangeBehaviour(f, GoGetBallBehaviour::Class);
}
void ZarnBasePosition::OnSwitchTeamsDuringPlay(Frame& f, ZarnUnit& unit) const { BlockOrTackle(f, unit); }

// Does the end of the play move the unit, in joy or in sorrow?
bool ZarnBasePosition::CanActivateCelebrateBehaviour(Frame& f, const ZarnUnit& unit) const {
  const ZarnGameData& gameData = f.GetGameData();
  // A score moves both teams, whereas a sack moves only the sacker's. The sacker is looked up only
  // when sackedQB is set, so a leftover reference does not count.
  if (IsScore(gameData.currentState.stopType)) return true;
  const ZarnUnit* sacker = gameData.sackedQB ? f.Get(gameData.sacker) : nullptr;
  return sacker && sacker->team == unit.team;
}

void ZarnBasePosition::OnDeadBallPhase(Frame& f, ZarnUnit& unit) const {
  const ZarnGameData& gameData = f.GetGameData();
  const GameState& state = gameData.currentState;
  // IsOffenseTeam is read after the change of sides, so it picks the team that now has the ball. A
  // turnover on downs is left out because no player took the ball.
  const bool tookTheBallAway = state.switchTeamsDuringPlay && !state.onTurnOverOnDowns &&
                               gameData.IsOffenseTeam(&unit);  // the sides changed with the ball
  if (state.stopType == StopPlayType::Tackle && tookTheBallAway) {
    return unit.ChangeBehaviour(f, CelebrateBehaviour::Class);
  }

  // After a sack, the team of the sacked quarterback ends here and idles.
  if (!CanActivateCelebrateBehaviour(f, unit)) return unit.ChangeBehaviour(f, IdleBehaviour::Class);
  const ZarnUnit* holder = f.Get(state.unitHasBall);
  // The holder's team goes first; teamScored decides when nobody holds the ball.
  const EntityRefOf<Team> winners = holder ? holder->team : state.teamScored;
  // Without a score nobody has conceded, so a sacker's team celebrates whoever holds the ball.
  // After a touchdown by one team, that team celebrates and the other gets DefeatBehaviour.
  const bool conceded = IsScore(state.stopType) && unit.team != winners;
  unit.ChangeBehaviour(f, conceded ? DefeatBehaviour::Class : CelebrateBehaviour::Class);
}

}  // namespace Kalvon::ZarnVorda
