// Going for a ball that flies or lies about.

#include "sim/behaviours/ai_util.h"
#include "sim/behaviours/animation_data.h"
#include "sim/behaviours/ball.h"
#include "sim/behaviours/catching_behaviours.h"
#include "sim/behaviours/grid_search.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr FP LastStepsDistance = 2;  // nobody makes a detour on the last steps
constexpr FP PreparationTime = 1;    // seconds before the ball arrives

// Also called when the delay has run out, so it takes everything from the stored parameters and
// not from the ball.
void PlayReceptionAnimation(Frame& f, ZarnUnit& unit) {
  const ReceptionParameters& reception = unit.receptionParameters;
  FP direction = ReceiveBallBehaviour::IsReceptionLookAt(reception.type) ? FP(0) : reception.direction;
  unit.PlayAnimation(f, reception.trigger, reception.variantTrigger, direction, reception.success,
                     reception.variantIndex);
}

// In the last second of the flight, as soon as the unit can get there.
void PrepareReception(Frame& f, ZarnUnit& unit, const Ball& ball) {
  // Nothing to prepare without a flight, or once the outcome of the pass is settled.
  if (ball.transferType == TransferType::None || ball.passResolution != PassResolutionType::None) return;
  if (ball.transferTime > PreparationTime) return;
  if (ball.transferType != TransferType::Kick && !ball.IsInQBPass()) return;
  // The way the unit can still run before the ball arrives. At speed 6 with 0.5 seconds left that
  // is 3, so it must be nearer to the target than 3 plus PassResolutionDistance.
  const FP reach = unit.movement.Speed() * ball.transferTime;
  if (unit.DistanceFromPassTargetPosition(f) - Ball::PassResolutionDistance >= reach) return;

  unit.SetReceptionParameters(
      f, ReceiveBallBehaviour::GetReceptionAnimation(f, unit, ball.transferType, ball.transferTime), ball.transferTime,
      f.GetGameData().currentState.ballTargetPosition);
  // With a delay the animation waits, and UpdateReceptionAnimation plays it when the time is over.
  if (unit.receptionParameters.timeDelay <= 0) PlayReceptionAnimation(f, unit);
}

// Goes from choosing the reception, through its delay, to steering the animation that plays. Must
// run after the decision phase has set ballTargetPoint, which it may replace.
void UpdateReceptionAnimation(Frame& f, ZarnUnit& unit, GoGetBallState& state) {
  const Ball& ball = *f.GetGameData().GetBall(f);
  ReceptionParameters& reception = unit.receptionParameters;
  if (!reception.active) return PrepareReception(f, unit, ball);

  if (reception.timeDelay > 0) {
    if (RunsOut(f, reception.timeDelay)) PlayReceptionAnimation(f, unit);
  } else {
    bool looksAt = ReceiveBallBehaviour::IsReceptionLookAt(reception.type);
    // Refreshed in every decision phase, because ball and unit both move while the animation
    // plays.
    unit.unitAnimator.animDirection = looksAt ? FP(0) : AIUtil::GetAnimDirection(unit, ball.Position());
    // Makes the unit's own place the target, so the action phase no longer drives it towards the
    // ball.
    if (!ReceiveBallBehaviour::IsReceptionMove(reception.type)) state.ballTargetPoint = unit.GetXZPosition();
  }
  // Both timers also run during the delay. They stop counting once at or below 0 and may end
  // slightly negative.
  if (reception.timeDuration > 0) reception.timeDuration -= f.DeltaTime();
  if (reception.timeReception > 0) reception.timeReception -= f.DeltaTime();
}

// The receiver of a pass runs around the others; everybody else, and he on his last steps or on his way back, runs
// straight.
bool RunsAroundOthers(Frame& f, const ZarnUnit& unit, FPVector2 target) {
  // Both phases ask this, the action phase with the target the decision phase left. If that is the
  // unit's own place, the way is zero and the answer is no.
  const FPVector2 way = target - unit.GetXZPosition();
  // The y of a field vector is its z in the world. Multiplied by the goal direction it is positive
  // on the way to the goal: -5 with direction -1 gives 5.
  return unit.IsPlayingOffense(f) && f.GetGameData().currentState.gamePhase == GamePhase::BallFlying &&
         way.y * unit.GetZDirectionToGoal(f) > 0 && Length(way) > LastStepsDistance;
}

}  // namespace

void GoGetBallBehaviour::OnStart(Frame& f, ZarnUnit& unit, GoGetBallState& state) const {
  state.path.Reset();
  unit.SetFacing(FacingState::Movement);
  unit.PlayAnimation(f, UnitAnimationTrigger::Idle);
  state.canBeMarked = true;
  state.catchSpeedFactor = 1;
  // Gives the action phase a valid target even before the first decision.
  state.ballTargetPoint = f.GetGameData().currentState.ballTargetPosition;
}

void GoGetBallBehaviour::OnStop(Frame&, ZarnUnit& unit, GoGetBallState*) const { unit.SetFacing(FacingState::None); }

void GoGetBallBehaviour::OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, GoGetBallState& state) const {
  // Read again in each decision phase, so a changed target is followed.
  const FPVector2 target = state.ballTargetPoint = f.GetGameData().currentState.ballTargetPosition;
  if (RunsAroundOthers(f, unit, target)) {
    // The path goes around others and yields only the next direction, which the action phase
    // follows until the next decision.
    state.path.CalculatePathToTarget(f, Astar::Shared(), unit, target, false);
    unit.intendedDirection = state.path.movementDirection;
  } else {
    unit.intendedDirection = Normalize(target - unit.GetXZPosition());
  }

  // A unit that stands turns its body to the ball; one that runs looks where it goes and only its
  // head follows the ball.
  unit.SetBodyFacing(unit.movement.IsMoving() ? FacingState::Movement : FacingState::Ball);
  unit.SetHeadFacing(FacingState::Ball);
  UpdateReceptionAnimation(f, unit, state);
}

void GoGetBallBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, GoGetBallState& state) const {
  // Must branch as the decision phase did, since intendedDirection holds the path's direction only
  // in that case.
  if (RunsAroundOthers(f, unit, state.ballTargetPoint)) return unit.AttemptToMove(f, unit.intendedDirection, false);
  AIUtil::MoveOrStop(f, unit, state.ballTargetPoint);
}

}  // namespace Kalvon::ZarnVorda
