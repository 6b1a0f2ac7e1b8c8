// The set pieces that begin a play.

#include "sim/behaviours/animation_data.h"
#include "sim/behaviours/archetypes_data.h"
#include "sim/behaviours/ball.h"
#include "sim/behaviours/snap_and_kick_behaviours.h"
#include "sim/units/play_field.h"
#include "sim/units/unit_attributes.h"

namespace Kalvon::ZarnVorda {

// ---- Snapper

void SnapperBehaviour::OnStart(Frame& f, ZarnUnit& unit, SnapperState&) const {
  f.GetGameData().SetBallSnapper(f, &unit);  // gives him the ball as well
}

// Needs a receiver and the ball in his own hands. The second check also keeps later ticks from
// snapping again once the ball has left him. On a punt the receiver is the punter, otherwise
// whoever the game data names as ball carrier.
void SnapperBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, SnapperState&) const {
  ZarnGameData& game = f.GetGameData();
  const bool toPunter = game.currentState.gamePhase == GamePhase::Punt;
  const ZarnUnit* receiver = toPunter ? game.GetPunter(f) : game.GetBallCarrier(f);
  if (!receiver || !unit.HasTheBall(f)) return;

  unit.PlayAnimation(f, UnitAnimationTrigger::Snap);
  if (!toPunter) f.Raise<EventOnSnap>(unit.Ref());
  FPVector2 target = receiver->GetXZPosition();
  // For a field goal only the receiver's z counts. If he stands at x 2 and the field's centre is
  // at x 0, the ball goes to x 0.
  if (game.OnFieldGoal()) target.x = f.Globals().playField->Center.x;
  game.SendBallToPosition(f, target, unit.Ref(), TransferType::Snap, true, false);
  // Comes after the send because the event passes on the ball's transferTimeMax. The snap for a
  // field goal raises no such event.
  if (!game.OnFieldGoal()) {
    f.Raise<EventTransferBallToUnit>(unit.GetXZPosition(), target, game.GetBall(f)->transferTimeMax, TransferType::Snap,
                                     unit.Ref(), receiver->Ref());
  }
}

// ---- Snap catcher

namespace {

// Runs from OnStart if there is no wait, otherwise in the tick in which the delay runs out.
void StartSnapCatch(Frame& f, ZarnUnit& unit, const CatchSnapState& state) {
  unit.PlayAnimation(f, state.animTrigger, true, state.animVariantIndex);
}

}  // namespace

void CatchSnapBehaviour::OnStart(Frame& f, ZarnUnit& unit, CatchSnapState& state) const {
  unit.LookOpponentGoal(f);
  const ReceptionAnimationData& animation = f.AnimationData()->GetReceptionAnimation(f, ReceptionType::QB, true);
  // Waits so that the catching moment of the animation meets the ball. With 0.6 s of flight left
  // and an actionTime of 0.25 the delay is 0.35; with only 0.2 s left it is 0 and the animation
  // starts at once.
  state.delay = Max(0, f.GetGameData().GetBall(f)->transferTime - animation.actionTime);
  state.animTrigger = animation.trigger;
  state.animVariantIndex = animation.variantIndex;
  // Kept on the unit and not in the state, because CatchSnapEndBehaviour reads what is left of it
  // when it takes over.
  unit.receptionParameters.timeDuration = state.delay + animation.duration;
  if (state.delay == 0) StartSnapCatch(f, unit, state);
}

void CatchSnapBehaviour::OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, CatchSnapState& state) const {
  if (RunsOut(f, state.delay)) StartSnapCatch(f, unit, state);
  // The result is not needed here; the call only counts the time down.
  RunsOut(f, unit.receptionParameters.timeDuration);
}

// With no coach or on a run he does not step back, and neither timer is set here.
// OnUpdateActionPhase then releases the lock as soon as it finds a time that is not above 0.
void CatchSnapEndBehaviour::OnStart(Frame& f, ZarnUnit& unit, CatchSnapEndState& state) const {
  const Coach* coach = unit.GetCoach(f);
  if (!coach || coach->playType == PlayType::Run) return;

  const std::string& archetype = unit.GetAttributes()->Archetype();
  FP distance = f.Globals().archetypesData->QuaterbackData()[archetype].catchSnapEndDistance;
  FP speed = unit.movement.originalSpeed;
  // A distance of 3 at speed 6 takes 0.5 s. A speed of 0 is replaced by 0.01, which avoids a
  // division by zero but makes the time very long.
  state.time = distance / (speed > 0 ? speed : FP_0_01);
  state.timeAnim = unit.receptionParameters.timeDuration;
  unit.LookOpponentGoal(f);
  FPVector2 toGoal = f.GetGameData().GetDirectionToOpponentEndZone(f, unit);
  unit.GoToPositionInTime(unit.GetXZPosition() - toGoal * distance, state.time);
}

void CatchSnapEndBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, CatchSnapEndState& state) const {
  // Leaves early in the tick in which the catch animation ends, so the step back is not counted
  // and the lock not released in that tick.
  if (RunsOut(f, state.timeAnim)) return unit.PlayAnimation(f, UnitAnimationTrigger::Idle);
  RunsOut(f, state.time);
  // Looks at the value and not at the result of RunsOut, so that a time that was 0 from the start
  // also releases the lock.
  if (state.time <= 0) ReleaseLock(f, unit);
}

// ---- Holder

void HolderBehaviour::OnStart(Frame& f, ZarnUnit& unit, HolderState& state) const {
  state.delay = FP_0_50;
  unit.PlayAnimation(f, UnitAnimationTrigger::BallHolder);
  // Turns him across the field towards x 0: at x 2 he faces -1, at x -2 he faces 1. Exactly at 0
  // he faces 1.
  unit.SetFacingDirection({unit.transform.position.x > 0 ? -1 : 1, 0});
}

void HolderBehaviour::OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, HolderState& state) const {
  // The order of the two conditions matters: the delay runs only in ticks in which he is without
  // the ball. Holding the ball pauses the count but does not reset it.
  if (!unit.HasTheBall(f) && RunsOut(f, state.delay)) unit.SetFacing(FacingState::Ball);
}

// ---- Kicker

namespace {

constexpr FP DelayKickoff = FP_0_33 + FP_0_33;  // before the end of the pre-snap time
constexpr FP LeastTime = FP_0_01;               // a time of 0 would never run out, and the ball never be kicked

// The punt phase is asked first, so it wins even for a unit that is also the kick-off kicker.
KickType KindOfKick(Frame& f, const ZarnUnit& unit) {
  if (f.GetGameData().OnPunt()) return KickType::Punt;
  return unit.IsKickOffKicker() ? KickType::Kickoff : KickType::FieldGoal;
}

// Looks the animation up again by the index that OnStart stored, so that what is played matches
// the times computed there. An animation with valid motion starts from the stored position and
// direction; any other is played on the spot.
void PlayKickAnimation(Frame& f, ZarnUnit& unit, const KickerState& state) {
  const KickAnimationData& animation = f.AnimationData()->GetKickAnimation(f, state.kick, state.animIndex);
  const FP variant = state.kick == KickType::Punt ? 0 : 1;
  if (animation.MotionValid()) {
    unit.PlayMotionAnimation(f, state.position, state.direction, animation.motion, animation.trigger, variant, 0, true,
                             animation.variantIndex);
  } else {
    unit.PlayAnimation(f, animation.trigger, variant, true, animation.variantIndex);
  }
}

void KickBall(Frame& f, ZarnUnit& unit) {
  ZarnGameData& game = f.GetGameData();
  // Must come before ballTargetPosition is read, since on a field goal the target is settled here.
  if (game.OnFieldGoal()) game.SetKickPassPosition(f);
  const FPVector2 target = game.currentState.ballTargetPosition;
  const bool isFieldGoal = game.OnFieldGoal() && game.IsFieldGoal(f, target);

  KickType kick = KickType::FieldGoal;
  if (game.OnPunt()) {
    f.Raise<EventOnPunt>(unit.Ref());
    kick = KickType::Punt;
  } else if (!isFieldGoal) {
    f.Raise<EventOnKickoff>(unit.Ref());
    kick = KickType::Kickoff;
  }

  const Ball& ball = *game.GetBall(f);
  game.SendBallToPosition(f, target, unit.Ref(), TransferType::Kick, kick != KickType::FieldGoal, false);
  // Other systems get this signal only for punts and kick-offs, and only after the ball has been
  // sent.
  if (!game.OnFieldGoal()) f.Signal(&MatchSystem::OnBallKicked);
  f.Raise<EventPlaySfx>(Sfxs::PlayKick);
  f.Raise<EventKickBall>(ball.Position(), target, ball.transferTimeMax, isFieldGoal, kick);
}

}  // namespace

// Sets up the clocks that the update methods count down: delay until the kick animation,
// timeReception for a punter's catch, timeKick for the ball and time for the whole behaviour.
// Position and direction are stored now because the animation may start many ticks later.
void KickerBehaviour::OnStart(Frame& f, ZarnUnit& unit, KickerState& state) const {
  state.position = unit.GetXZPosition();
  unit.LookOpponentGoal(f, true);
  state.direction = unit.targetLooker.heading;
  state.kick = KindOfKick(f, unit);
  const KickAnimationData& animation = f.AnimationData()->GetKickAnimation(f, state.kick, -1);
  state.animIndex = animation.variantIndex;

  // A negative time does not run out, so only a punter is given the ball in OnUpdateActionPhase.
  state.timeReception = -1;
  if (state.kick == KickType::Kickoff) {
    // With a pre-snap time of 3 s the delay is 3 - 0.66 = 2.34 s. A pre-snap time below 0.66 gives
    // 0, and the animation starts at once.
    state.delay = Max(f.GetDebugConfig()->fields.presnapDuration - DelayKickoff, 0);
  } else if (state.kick == KickType::Punt) {
    state.timeReception = Max(animation.receptionTime, LeastTime);
    f.Raise<EventUnitWillCatchBall>(unit.Ref(), TransferType::Kick, state.timeReception);
  }

  if (state.delay > 0) {
    unit.PlayAnimation(f, UnitAnimationTrigger::KickerIdle);
  } else {
    PlayKickAnimation(f, unit, state);
  }
  // Both clocks include the delay. With a delay of 2.34, an actionTime of 0.5 and a duration of
  // 1.2, the ball leaves at 2.84 s and the behaviour ends at 3.54 s.
  state.timeKick = Max(state.delay + animation.actionTime, LeastTime);
  state.time = Max(state.delay + animation.duration, state.timeKick);  // never leaves before the kick
}

void KickerBehaviour::OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, KickerState& state) const {
  if (state.delay > 0) unit.PlayAnimation(f, UnitAnimationTrigger::KickerIdle);
  if (!RunsOut(f, state.time)) return;
  // Set when the whole animation is over, not when the ball leaves the foot. After a punt the flag
  // is not touched here.
  if (state.kick != KickType::Punt) f.GetGameData().currentState.ballKicked = true;
  ReleaseLock(f, unit);
}

void KickerBehaviour::OnUpdateActionPhase(Frame& f, ZarnUnit& unit, KickerState& state) const {
  // If the delay was 0, OnStart has already played the animation and this does not run out a
  // second time.
  if (RunsOut(f, state.delay)) PlayKickAnimation(f, unit, state);
  // Comes before the kick, so that a punter whose two times end in the same tick has the ball
  // before he kicks it.
  if (RunsOut(f, state.timeReception)) f.GetGameData().GiveBallToUnit(f, unit.Ref(), false);
  if (RunsOut(f, state.timeKick)) KickBall(f, unit);
}

}  // namespace Kalvon::ZarnVorda
