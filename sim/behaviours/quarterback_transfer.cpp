// The quarterback passes, hands off or throws the ball away. It takes its time: he winds up, the ball leaves his hand,
// the movement runs out. Meanwhile nobody tackles him.

#include "sim/behaviours/ai_util.h"
#include "sim/behaviours/animation_data.h"
#include "sim/behaviours/ball.h"
#include "sim/behaviours/basic_behaviours.h"
#include "sim/behaviours/catching_behaviours.h"
#include "sim/behaviours/quarterback_behaviours.h"
#include "sim/rules/constants_data.h"
#include "sim/units/stat_modifiers.h"

namespace Kalvon::ZarnVorda {

namespace {

constexpr FP FacingAhead = FP_0_50 + FP_0_25;  // of the dot product: about 41 degrees to either side

bool IsHandoff(const QuarterbackTransferBallState& state) { return state.transferType == TransferType::HandOff; }
bool IsSelfTransfer(const ZarnUnit& unit, const QuarterbackTransferBallState& state) {
  return IsHandoff(state) && state.target == unit.Ref();
}

PassType GetPassType(const QuarterbackTransferBallState& state) {
  if (IsHandoff(state)) return PassType::Handoff;
  return state.transferMove ? PassType::Move : PassType::Default;
}

// The back gets ready to take the ball just when it comes.
void StartHandoffReception(Frame& f, const ZarnUnit& unit, const QuarterbackTransferBallState& state) {
  ZarnUnit* target = f.Get(state.target);
  auto* reception = target ? f.Create<ReceiveBallState>() : nullptr;
  if (!reception) return;  // the hand-off happens all the same
  ZarnGameData& game = f.GetGameData();
  const FP speed = game.GetBallSpeed(f, TransferType::HandOff, &unit);
  const FP flight = speed > 0 ? Distance(game.GetBall(f)->Position(), target->GetXZPosition()) / speed : 0;
  reception->transferUnit = unit.Ref();
  reception->transferType = TransferType::HandOff;
  reception->transferTime = state.passTime + flight;
  target->SetLockBehaviourState(f, reception);
}

// Where the animation turns the ball to when the back stands aside or behind: the quarterback himself looks ahead then.
FP FaceHandoff(Frame& f, ZarnUnit& unit, const QuarterbackTransferBallState& state) {
  const ZarnUnit* target = f.Get(state.target);
  const FPVector2 position = unit.GetXZPosition(), back = target ? target->GetXZPosition() : FPVector2{};
  const FPVector2 ahead = unit.GetPointToOpponentEndzone(f);
  if (Dot(Normalize(ahead - position), Normalize(back - position)) >= FacingAhead) {
    unit.SetFacingTarget(state.target);
    return 0;
  }
  unit.SetFacingPosition(ahead, true);
  return AIUtil::GetAnimDirection(unit, back, true);
}

void FaceStandingPass(Frame& f, ZarnUnit& unit, const QuarterbackTransferBallState& state) {
  f.Get(state.target) ? unit.SetFacingTarget(state.target) : unit.SetFacingPosition(state.position);
  unit.StopMovement();
}

// He runs on. Who was heading nowhere runs to the receiver's side.
void FacePassOnTheMove(Frame& f, ZarnUnit& unit, const QuarterbackTransferBallState& state) {
  unit.LookOpponentGoal(f);
  unit.SetHeadFacingTarget(state.target);
  if (unit.intendedDirection != FPVector2{}) return;
  const ZarnUnit* target = f.Get(state.target);
  unit.intendedDirection = {target && target->GetXZPosition().x < 0 ? -1 : 1, 0};
}

// False when the receiver has left the match before the ball could leave the hand.
bool StartTransfer(Frame& f, ZarnUnit& unit, const QuarterbackTransferBallState& state) {
  ZarnUnit* target = f.Get(state.target);
  FPVector2 point;
  if (state.transferType == TransferType::PassOutOfBounds) {
    point = unit.ThrowBallAway(f, state.position, target);
  } else if (target) {
    point = unit.TransferBall(f, state.transferType, *target, state.wobblyThrow);
  } else {
    return false;
  }
  if (!IsHandoff(state)) unit.SetFacingPosition(point);
  if (state.transferMove) unit.unitAnimator.stance = UnitAnimationStance::Offball;
  return true;
}

}  // namespace

void QuarterbackTransferBallBehaviour::OnStart(Frame& f, ZarnUnit& unit, QuarterbackTransferBallState& state) const {
  if (IsSelfTransfer(unit, state)) return;

  const PassAnimationData& animation = f.AnimationData()->GetPassAnimation(f, GetPassType(state));
  state.passTime = animation.actionTime;
  state.time = Max(animation.actionTime, animation.duration);
  unit.targetLooker.inverseDirection = false;
  unit.unitTackle.canBeTackled = false;

  FP direction = 0;
  if (IsHandoff(state)) {
    StartHandoffReception(f, unit, state);
    direction = FaceHandoff(f, unit, state);
  } else if (state.transferMove) {
    FacePassOnTheMove(f, unit, state);
  } else {
    FaceStandingPass(f, unit, state);
  }
  const FP variant = animation.pass == PassType::Handoff ? 0 : 1;
  unit.PlayAnimation(f, animation.trigger, variant, direction, true, animation.variantIndex);
}

// The effort costs him speed, whether he has passed or handed off.
void QuarterbackTransferBallBehaviour::OnStop(Frame& f, ZarnUnit& unit, QuarterbackTransferBallState* state) const {
  unit.unitTackle.canBeTackled = true;
  unit.StopMovement(true);
  if (!state || IsSelfTransfer(unit, *state)) return;
  const ConstantsData& constants = *f.Globals().constants;
  if (StatModifierList* modifiers = unit.GetSpeedModifiers(f)) {
    modifiers->RegisterMultiplyModifier(constants.qbHandoffSpeedDebuff, constants.qbHandoffDebuffTime);
  }
}

void QuarterbackTransferBallBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit,
                                                           QuarterbackTransferBallState& state) const {
  if (IsSelfTransfer(unit, state)) {
    ReleaseLock(f, unit);
    unit.TransferBall(f, TransferType::HandOff, unit);
    return;
  }

  if (RunsOut(f, state.passTime) && !StartTransfer(f, unit, state)) {
    ReleaseLock(f, unit);
    return unit.ChangeBehaviour(f, IdleBehaviour::Class);
  }

  if (RunsOut(f, state.time)) {
    if (state.transferMove) {
      unit.StopMovement();
    } else if (IsHandoff(state)) {
      ReleaseLock(f, unit);
    } else {
      unit.unitAnimator.stance = UnitAnimationStance::Offball;
    }
  } else if (state.transferMove && state.time > 0) {
    unit.AttemptToMove(f, unit.intendedDirection, false);
  }

  // A passer follows his ball with his eyes until it comes down.
  const bool ballFlies = f.GetGameData().currentState.gamePhase == GamePhase::BallFlying;
  if (state.time <= 0 && !IsHandoff(state) && !ballFlies) ReleaseLock(f, unit);
}

}  // namespace Kalvon::ZarnVorda
