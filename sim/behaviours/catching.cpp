// Who gets the ball, and who reached for it in vain.

#include "sim/behaviours/ai_util.h"
#include "sim/behaviours/animation_data.h"
#include "sim/behaviours/ball.h"
#include "sim/behaviours/catching_behaviours.h"

namespace Kalvon::ZarnVorda {
namespace {

// A hand-off is taken with the face to the goal unless the ball comes from clearly behind.
constexpr FP HandoffForwardMin = FP_0_10 - FP_0_50;
constexpr FP ReceptionOffsetMin = FP(1) + FP_0_25;  // from the ball, for a hand-off
// Seconds to spare that a receiver needs at the target to catch standing or jumping; with less he
// catches on the move. The first is for balls other than a quarterback's pass, the second for such
// a pass.
constexpr FP ReceptionTimeMinStand = FP::FromRaw(22939);
constexpr FP ReceptionTimeMinJump = FP_0_50;
// Measured from the target of the pass; nearer than this he does not throw himself after it.
constexpr FP DiveDistMin = 1;

// Would the unit reach the ball's target with less than `spare` seconds left?
bool ArrivesLate(Frame& f, const ZarnUnit& unit, FP transferTime, FP spare) {
  FP distance = unit.DistanceFromPassTargetPosition(f);
  // Within 0.10 he counts as there and is never late. The floor of 0.01 keeps a unit without speed
  // from dividing by zero. For a pass with 1.2 s to fly, 4 away at speed 5: 1.2 - 0.8 leaves 0.4,
  // less than the 0.5 needed, so he is late.
  return distance > FP_0_10 && transferTime - distance / Max(FP_0_01, unit.movement.originalSpeed) < spare;
}

void SetReceptionPosition(Frame& f, const ZarnUnit& unit, const Ball& ball, ReceiveBallState& state) {
  const FPVector2 position = unit.GetXZPosition();
  const FPVector2 toGoal = Normalize(unit.GetPointToOpponentEndzone(f) - position);
  if (state.transferType == TransferType::HandOff) {
    const FPVector2 fromBall = position - ball.Position();
    const FPVector2 direction = Normalize(fromBall);
    bool isFarEnough = Length(fromBall) >= ReceptionOffsetMin;
    // A receiver too close to the ball is moved out along the same line: from 0.5 away to 1.25
    // away. Farther out he stays where he is.
    state.targetPosition = isFarEnough ? position : ball.Position() + direction * ReceptionOffsetMin;
    // The minus turns the direction towards the ball. The limit is -0.4, so a ball square to the
    // side (0) still counts as forward and one straight behind (-1) does not.
    state.receptionForward = Dot(toGoal, -direction) > HandoffForwardMin;
  } else {
    state.targetPosition = f.GetGameData().currentState.ballTargetPosition;
    // Forward here means that the ball flies towards the goal he attacks, so he can take it in his
    // stride.
    state.receptionForward = Dot(toGoal, ball.movement.Direction()) > 0;
  }
}

// Reads receptionForward, so SetReceptionPosition must have run before. In a forward hand-off only
// the head turns to the giver; otherwise the whole unit does.
void FaceForReception(Frame& f, ZarnUnit& unit, const ReceiveBallState& state) {
  if (state.transferType != TransferType::HandOff) {
    unit.SetBodyFacing(FacingState::Movement);
    unit.SetHeadFacing(FacingState::Ball);
  } else if (state.receptionForward) {
    unit.LookOpponentGoal(f);
    unit.SetHeadFacingTarget(state.transferUnit);
  } else {
    unit.SetFacingTarget(state.transferUnit);
  }
}

void StartReception(Frame& f, ZarnUnit& unit, const ReceiveBallState& state) {
  const FPVector2 ball = f.GetGameData().GetBall(f)->Position();
  // Receptions that look at the ball need no side, so they play with direction 0.
  FP direction =
      ReceiveBallBehaviour::IsReceptionLookAt(state.reception) ? FP(0) : AIUtil::GetAnimDirection(unit, ball);
  unit.PlayAnimation(f, state.animTrigger, ReceiveBallBehaviour::GetReceptionVariantTrigger(state.reception), direction,
                     true, state.animVariantIndex);
  // Standing and jumping catches turn to where the ball is now; the others keep the facing they
  // have.
  if (state.reception == ReceptionType::Stand || state.reception == ReceptionType::Jump) unit.SetFacingPosition(ball);
}

// Hands the ball over. It is reached from OnStart when the moment of the catch has already come,
// and otherwise from the action phase when animTime runs out.
void Catch(Frame& f, ZarnUnit& unit) {
  unit.unitAnimator.stance = UnitAnimationStance::OnBall;
  f.GetGameData().GetBall(f)->CompleteTransfer(f);
}

}  // namespace

// ---- Reception

const ReceptionAnimationData& ReceiveBallBehaviour::GetReceptionAnimation(Frame& f, const ZarnUnit& unit,
                                                                          TransferType transfer, FP transferTime) {
  // Hand-offs and fumbles have a reception of their own; for the rest the time to spare at the
  // target decides.
  auto choose = [&] {
    if (transfer == TransferType::HandOff) return ReceptionType::Handoff;
    if (transfer == TransferType::Fumble) return ReceptionType::Fumble;
    const bool isPass = Ball::IsQBPass(transfer);
    if (ArrivesLate(f, unit, transferTime, isPass ? ReceptionTimeMinJump : ReceptionTimeMinStand)) {
      return ReceptionType::Move;
    }
    return isPass ? ReceptionType::Jump : ReceptionType::Stand;
  };
  return f.AnimationData()->GetReceptionAnimation(f, choose(), true);
}

void ReceiveBallBehaviour::OnStart(Frame& f, ZarnUnit& unit, ReceiveBallState& state) const {
  Ball& ball = *f.GetGameData().GetBall(f);
  // None means that whoever set up the state left the transfer open, so type and time are taken
  // from the ball.
  if (state.transferType == TransferType::None) {
    state.transferType = ball.transferType;
    state.transferTime = ball.transferTime;
  }
  SetReceptionPosition(f, unit, ball, state);
  FaceForReception(f, unit, state);

  // A reception prepared beforehand brings its own timings, and nothing is drawn or started anew
  // for it.
  if (const ReceptionParameters& prepared = unit.receptionParameters; prepared.active) {
    state.reception = prepared.type;
    state.delay = prepared.timeDelay;
    state.time = prepared.timeDuration;
    state.animTime = prepared.timeReception;
    state.animTrigger = prepared.trigger;
    state.animVariantIndex = prepared.variantIndex;
    // Must follow the copies above, since prepared is a reference to the very parameters that are
    // reset.
    unit.ResetReceptionParameters();
  } else {
    const ReceptionAnimationData& animation = GetReceptionAnimation(f, unit, state.transferType, state.transferTime);
    state.reception = animation.reception;
    // Delays the animation so that its action falls on the ball's arrival. With a transfer of 1.0,
    // an action at 0.4 and a duration of 0.9, delay is 0.6, animTime 1.0 and time 1.5. A transfer
    // of 0.3 gives delay 0, and the catch comes at 0.4.
    state.delay = Max(0, state.transferTime - animation.actionTime);
    state.time = state.delay + Max(animation.actionTime, animation.duration);
    state.animTime = state.delay + animation.actionTime;
    state.animTrigger = animation.trigger;
    state.animVariantIndex = animation.variantIndex;
    // With a delay, the action phase starts the animation instead.
    if (state.delay == 0) StartReception(f, unit, state);
  }
  state.receptionMove = IsReceptionMove(state.reception);
  state.time = Max(state.time, FP_0_01);

  // The ball must know its catcher before Catch completes the transfer on the next line. A
  // prepared time that has already passed counts as 0.
  ball.ActivateCatch(f, unit, state.transferType, Max(state.animTime, 0));
  if (state.animTime <= 0) Catch(f, unit);
}

void ReceiveBallBehaviour::OnStop(Frame&, ZarnUnit& unit, ReceiveBallState*) const {
  unit.SetFacing(FacingState::None);
  unit.ResetReceptionParameters();
}

void ReceiveBallBehaviour::OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, ReceiveBallState& state) const {
  // After the catch, and throughout a hand-off, the facing set at the start stays.
  if (state.animTime <= 0 || state.transferType == TransferType::HandOff) return;
  if (!state.receptionMove) {
    if (state.transferType == TransferType::Kick) return unit.LookOpponentGoal(f);
    FPVector2 flight = f.GetGameData().GetBall(f)->movement.Direction();
    // A receiver who stands still looks against the flight: a ball flying along (0, 1) makes him
    // face (0, -1). One who is moving falls through to the lines below.
    if (!unit.movement.IsMoving()) return unit.SetFacingDirection(-flight, true);
  }
  unit.SetBodyFacing(FacingState::Movement);
  unit.SetHeadFacing(FacingState::Ball);
}

void ReceiveBallBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, ReceiveBallState& state) const {
  // Caught in stride, he keeps running his own way; in any other case he goes to the reception
  // position and stops there.
  if (state.receptionForward && state.receptionMove) {
    const bool isCatching = state.delay <= 0;  // from then on plain running must not replace the animation
    unit.AttemptToMove(f, unit.intendedDirection, !isCatching);
  } else {
    AIUtil::MoveOrStop(f, unit, state.targetPosition);
  }
  // The order matters when timers run out in the same tick: the animation starts, then the ball is
  // caught, and last the lock goes. Released first, the unit could leave before it has the ball.
  if (RunsOut(f, state.delay)) StartReception(f, unit, state);
  if (RunsOut(f, state.animTime)) Catch(f, unit);
  if (RunsOut(f, state.time)) ReleaseLock(f, unit);
}

// ---- Missed catch

namespace {

// Takes the reception from the animation found, as StumblesTo later picks the distance by it.
void PlayMissAnimation(Frame& f, ZarnUnit& unit, MissCatchState& state, ReceptionType reception) {
  const ReceptionAnimationData& animation = f.AnimationData()->GetReceptionAnimation(f, reception, false);
  state.time = animation.duration;
  state.timeMove = animation.actionTime;
  state.reception = animation.reception;
  unit.PlayAnimation(f, animation.trigger, ReceiveBallBehaviour::GetReceptionVariantTrigger(animation.reception), false,
                     animation.variantIndex);
}

// Only the offence dives for a ball that it cannot reach.
ReceptionType DrawMiss(Frame& f, const ZarnUnit& unit) {
  if (!unit.movement.IsMoving()) return f.RNG().NextInt(0, 2) == 1 ? ReceptionType::Jump : ReceptionType::Stand;
  // Sounds for every miss on the run, whether or not he dives.
  f.Raise<EventPlaySfx>(Sfxs::PlayPlayerDiveTD);
  // The random number is drawn only for the offence. Swapping the two conditions would add draws
  // and shift all later ones from the same generator.
  bool dives = unit.IsPlayingOffense(f) && f.RNG().NextInt(0, 2) == 1;
  return dives ? ReceptionType::Rozi : ReceptionType::Move;
}

// Does a receiver on the run, whose pass is lost, still throw himself after the ball?
bool DivesInstead(Frame& f, const ZarnUnit& unit, const MissCatchState& state) {
  // All must hold: he was to catch on the run, he plays offence, the pass is incomplete, and its
  // target is at least 1 away.
  return state.reception == ReceptionType::Move && unit.IsPlayingOffense(f) &&
         f.GetGameData().GetBall(f)->passResolution == PassResolutionType::Incomplete &&
         unit.DistanceFromPassTargetPosition(f) >= DiveDistMin;
}

// He stumbles on for as long as the animation carries him.
FPVector2 StumblesTo(const ZarnUnit& unit, const MissCatchState& state) {
  // Standing and jumping misses stay on the spot, MoveJump and Rozi carry him for timeMove, and
  // the others for the whole time. At speed 4 with time 1.5 and timeMove 0.5 that is 0, 2 or 6.
  FP time = state.time;
  if (state.reception == ReceptionType::Stand || state.reception == ReceptionType::Jump) time = 0;
  if (state.reception == ReceptionType::MoveJump || state.reception == ReceptionType::Rozi) time = state.timeMove;
  return unit.GetXZPosition() + unit.intendedDirection * unit.movement.Speed() * time;
}

}  // namespace

void MissCatchBehaviour::OnStart(Frame& f, ZarnUnit& unit, MissCatchState& state) const {
  if (const ReceptionParameters& prepared = unit.receptionParameters; prepared.active) {
    state.time = prepared.timeDuration;
    state.reception = prepared.type;
    if (DivesInstead(f, unit, state)) {
      PlayMissAnimation(f, unit, state, ReceptionType::Rozi);
    } else {
      // No animation is played here; the flag alone turns the prepared catch into a failed one.
      unit.unitAnimator.animSuccess = false;
    }
    unit.ResetReceptionParameters();
  } else {
    PlayMissAnimation(f, unit, state, DrawMiss(f, unit));
  }
  state.time = Max(state.time, FP_0_01);  // a prepared catch may have run out already
  // Comes last because it needs the final reception, time and timeMove.
  state.targetPosition = StumblesTo(unit, state);
}

void MissCatchBehaviour::OnUpdateDecisionPhase(Frame&, ZarnUnit& unit, MissCatchState& state) const {
  // The misses on the move keep the facing they had.
  if (state.reception == ReceptionType::Stand || state.reception == ReceptionType::Jump) {
    unit.SetFacing(FacingState::Ball);
  }
}

void MissCatchBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, MissCatchState& state) const {
  AIUtil::MoveOrStop(f, unit, state.targetPosition);
  if (RunsOut(f, state.time)) ReleaseLock(f, unit);
}

// ---- Knock-down

namespace {

void StartKnockDown(Frame& f, ZarnUnit& unit, const KnockDownState& state) {
  // Read when the animation starts, not when the behaviour does, so a result that is settled
  // during the delay still counts.
  bool success = f.GetGameData().GetBall(f)->passResolution == PassResolutionType::Knockdown;
  unit.PlayAnimation(f, UnitAnimationTrigger::TipPasses, success, state.variantIndex);
}

}  // namespace

// Expects transferTime and targetPosition to be in the state already; unlike ReceiveBallBehaviour
// it does not fetch them from the ball.
void KnockDownBehaviour::OnStart(Frame& f, ZarnUnit& unit, KnockDownState& state) const {
  unit.SetBodyFacing(FacingState::Movement);
  unit.SetHeadFacing(FacingState::Ball);

  const ReceptionAnimationData& animation = f.AnimationData()->GetReceptionAnimation(f, ReceptionType::Tipped, true);
  state.variantIndex = animation.variantIndex;
  state.type = animation.reception;
  // Timed like a reception: the tip falls on the ball's arrival, or on the action of the animation
  // if that comes later.
  state.delay = Max(0, state.transferTime - animation.actionTime);
  state.time = Max(state.delay + Max(animation.actionTime, animation.duration), FP_0_01);
  // Kept above zero because the knock-down is completed in the action phase alone, while
  // ReceiveBallBehaviour can also finish a catch in OnStart.
  state.animTime = Max(state.delay + animation.actionTime, FP_0_01);
  if (state.delay == 0) StartKnockDown(f, unit, state);
}

void KnockDownBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, KnockDownState& state) const {
  AIUtil::MoveOrStop(f, unit, state.targetPosition);
  if (RunsOut(f, state.delay)) StartKnockDown(f, unit, state);
  // animTime is never longer than time, so the ball is dealt with before the lock goes, even when
  // both run out in one tick.
  if (RunsOut(f, state.animTime)) f.GetGameData().GetBall(f)->KnockDownComplete(f);
  if (RunsOut(f, state.time)) ReleaseLock(f, unit);
}

}  // namespace Kalvon::ZarnVorda
