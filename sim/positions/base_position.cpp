#include "sim/positions/base_position.h"

#include "sim/units/play_field.h"

namespace Kalvon::ZarnVorda {

// The order of these questions is a rule of the game: the end of the match comes before everything, death before a
// pause, a lock before a fall, and a defender who has not reacted yet still plays his pick-a-play decision.
void ZarnBasePosition::Update(Frame& f, ZarnUnit& unit) const {
  const ZarnMatchState& match = *f.GetMatchState();
  if (match.matchState == MatchState::Finish || f.Globals().matchFinished) return OnMatchFinished(f, unit);

  const GamePhase phase = f.GetGameData().currentState.gamePhase;
  if (unit.IsDead()) {
    // Who has begun to fade out goes on: he has no team any more and no part in the play.
    const bool fadesOut = unit.GetCurrentBehaviourType() == &DeadBehaviour::Class;
    const bool betweenPlays = phase < GamePhase::Snap || phase >= GamePhase::DeadBall;
    if (fadesOut || (betweenPlays && !(phase >= GamePhase::DeadBall && CanActivateCelebrateBehaviour(f, unit)))) {
      return OnDead(f, unit);
    }
  }

  if (match.paused) return;
  if (UpdateLockBehaviour(f, unit)) return;
  if (unit.HasFallen() && OnHasFallen(f, unit)) return;

  if (unit.reactionDelayTime > 0) {
    if (phase >= GamePhase::PickAPlay && phase <= GamePhase::PlayResolution) {
      unit.reactionDelayTime -= f.DeltaTime();
      return GetPickAPlayBehaviour(f, unit);
    }
    unit.reactionDelayTime = 0;
  }

  switch (phase) {
    case GamePhase::Setup:
      return OnSetupPhase(f, unit);
    case GamePhase::PreSnap:
      return GetPreSnapBehaviour(f, unit);
    case GamePhase::Snap:
      return GetSnapBehaviour(f, unit);
    case GamePhase::Kickoff:
      return GetKickoffBehaviour(f, unit);
    case GamePhase::Punt:
      return GetPuntBehaviour(f, unit);
    case GamePhase::SnapFieldGoal:
      return GetSnapFieldGoalBehaviour(f, unit);
    case GamePhase::PickAPlay:
      return GetPickAPlayBehaviour(f, unit);
    case GamePhase::FieldGoalAttempt:
      return GetFieldGoalAttemptBehaviour(f, unit);
    case GamePhase::BallFlying:
      return GetBallFlyingBehaviour(f, unit);
    case GamePhase::BallFlyingKick:
      return GetBallFlyingKickBehaviour(f, unit);
    case GamePhase::Fumble:
      return OnFumblePhase(f, unit);
    case GamePhase::PlayResolution:
      return GetPlayResolutionBehaviour(f, unit);
    case GamePhase::DeadBall:
      break;
  }
  OnDeadBallPhase(f, unit);
}

// Aims at where the receiver will be when the ball is there: a first estimate of the flight, and a second one from it.
FPVector2 ZarnBasePosition::GetPassTargetPosition(Frame& f, const ZarnUnit& unit, FP ballSpeed) const {
  constexpr FP leadStretch = FP(1) + FP_0_05;
  const ZarnUnit* carrier = f.GetGameData().GetBallCarrier(f);
  const FPVector2 receiver = unit.GetXZPosition(), passer = carrier ? carrier->GetXZPosition() : receiver;
  const FP speed = unit.GetMutableAttributeValue(UnitAttributeEnum::Speed);
  auto lead = [&](FPVector2 target) {
    const FP flightTime = ballSpeed > 0 ? Distance(passer, target) / ballSpeed : FP(0);
    return unit.intendedDirection * flightTime * speed;
  };
  const FPVector2 estimate = receiver + lead(receiver);
  return f.Globals().playField->ClampPosition(f, receiver + lead(estimate) * leadStretch);
}

PlayCall ZarnBasePosition::GetPlayType(Frame&, const IUnit&, std::span<const IUnit* const>) const {
  return {.playType = PlayType::Run};
}

}  // namespace Kalvon::ZarnVorda
