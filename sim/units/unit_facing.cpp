// What a unit plays and where it looks.

#include "sim/behaviours/ai_util.h"
#include "sim/behaviours/animation_data.h"
#include "sim/behaviours/behaviours.h"
#include "sim/schema/frame.h"
#include "sim/units/unit.h"

namespace Kalvon::ZarnVorda {

// Each shorter overload fills in what it wasn't given from the animator's present values and calls
// the next longer one. A caller that leaves out success or the variant therefore carries on with
// those of the animation before.
void ZarnUnit::PlayAnimation(Frame& f, UnitAnimationTrigger trigger) {
  PlayAnimation(f, trigger, unitAnimator.animSuccess, unitAnimator.animVariantIndex);
}
void ZarnUnit::PlayAnimation(Frame& f, UnitAnimationTrigger trigger, bool success, std::uint8_t variantIndex) {
  PlayAnimation(f, trigger, unitAnimator.animVariantTrigger, success, variantIndex);
}
void ZarnUnit::PlayAnimation(Frame& f, UnitAnimationTrigger trigger, FP variantTrigger, bool success,
                             std::uint8_t variantIndex) {
  PlayAnimation(f, trigger, variantTrigger, unitAnimator.animDirection, success, variantIndex);
}
void ZarnUnit::PlayAnimation(Frame& f, UnitAnimationTrigger trigger, FP variantTrigger, FP direction, bool success,
                             std::uint8_t variantIndex) {
  // The shorter overloads all end here, so this one check keeps units that aren't deployed from
  // playing anything.
  if (deployed) unitAnimator.PlayAnimation(f, trigger, variantTrigger, direction, success, variantIndex);
}

void ZarnUnit::PlayAnimationRandom(Frame& f, UnitAnimationTrigger trigger, FP variantTrigger, bool success,
                                   int variations) {
  // Checked here as well as in PlayAnimation, so that a unit that isn't deployed draws no random
  // number and doesn't shift the sequence for later draws.
  if (!deployed) return;
  // Fewer than one variation means variant 0, without a draw. The index is passed on in eight
  // bits, which limits how many variations can be told apart.
  int variant = variations < 1 ? 0 : f.RNG().NextInt(0, variations);
  PlayAnimation(f, trigger, variantTrigger, success, static_cast<std::uint8_t>(variant));
}
void ZarnUnit::PlayAnimationRandom(Frame& f, UnitAnimationTrigger trigger, bool success, int variations) {
  // Passes 0 as the variant trigger instead of keeping the animator's present one, unlike the
  // short forms of PlayAnimation.
  PlayAnimationRandom(f, trigger, 0, success, variations);
}

void ZarnUnit::PlayMotionAnimation(Frame& f, FPVector2 origin, FPVector2 rotation,
                                   std::span<const AnimationMotionData> motion, UnitAnimationTrigger trigger,
                                   FP variantTrigger, FP direction, bool success, std::uint8_t variantIndex) {
  // The motion starts only if the animator accepted the animation; otherwise the unit would be
  // moved along a path that doesn't match what it shows.
  if (deployed && unitAnimator.PlayAnimation(f, trigger, variantTrigger, direction, success, variantIndex)) {
    unitAnimator.PlayMotion(f, origin, rotation, direction, motion);
  }
}

void ZarnUnit::UpdateMoveAnimation(Frame& f) {
  // A held unit that marks nobody keeps whatever animation it has. Being marked doesn't count as
  // held here, but blocking does, even for a marked unit.
  if ((IsImmobilized(false) && !IsMarked()) || IsBlocking()) {
    if (IsMarking()) PlayAnimation(f, UnitAnimationTrigger::Mark);
  } else {
    // Moving units come through here too, since GoToPosition and AttemptToMove call this method;
    // Idle is not just for standing still.
    PlayAnimation(f, UnitAnimationTrigger::Idle);
  }
}

bool ZarnUnit::KeepLastAnimation() const {
  using enum UnitAnimationTrigger;
  // Looks at the trigger the animator played last. A new trigger counts as replaceable until it
  // gets a case of its own here.
  switch (unitAnimator.animTrigger) {
    case ReceptionMove:
    case ReceptionMoveJump:
    case Tackle:
    case Tackled:
    case SackOffense:
    case SackDefense:
    case TipPasses:
      return true;
    default:
      return false;
  }
}

void ZarnUnit::SetTackledAnimation(Frame& f, const ZarnUnit* tackler) {
  // fallenType has to be set before this call, or nothing is played. The tackler only has to
  // exist; who it is makes no difference.
  if (!tackler || fallenType != FallenType::Tackled) return;
  // With a ball runner in play the fall is a tackle, without one it is a sack.
  PlayAnimation(f,
                f.GetGameData().GetBallRunner(f) ? UnitAnimationTrigger::Tackled : UnitAnimationTrigger::SackOffense);
}

void ZarnUnit::SetReceptionParameters(Frame& f, const ReceptionAnimationData& animation, FP transferTime,
                                      FPVector2 ballPosition) {
  // Starts the animation late enough for its action point to meet the ball, less one simulation
  // step. With a transfer of 1.0, an action time of 0.4 and a step of 0.05, the delay is 0.55 and
  // the reception comes at 0.95.
  FP delay = Max(transferTime - animation.actionTime, 0) - f.DeltaTime();
  // Duration and reception time both include the delay, so all three times count from the same
  // start. The whole structure is replaced, and nothing of an earlier reception remains.
  receptionParameters = {
      .active = true,
      .type = animation.reception,
      .timeDelay = delay,
      .timeDuration = animation.duration + delay,
      .timeReception = animation.actionTime + delay,
      .direction = AIUtil::GetAnimDirection(*this, ballPosition, false),
      .trigger = animation.trigger,
      .variantTrigger = ReceiveBallBehaviour::GetReceptionVariantTrigger(animation.reception),
      .variantIndex = animation.variantIndex,
      .success = animation.success,
  };
}

// ---- Facing

void ZarnUnit::SetBodyFacing(FacingState state, bool immediately) { targetLooker.SetBodyFacing(state, immediately); }
void ZarnUnit::SetHeadFacing(FacingState state, bool immediately) { targetLooker.SetHeadFacing(state, immediately); }
// Body and head are set one after the other with the same state; use the single setters to let the
// head look elsewhere.
void ZarnUnit::SetFacing(FacingState state, bool immediately) {
  SetBodyFacing(state, immediately);
  SetHeadFacing(state, immediately);
}

void ZarnUnit::SetBodyFacingTarget(EntityRefOf<ZarnUnit> target, bool immediately) {
  targetLooker.SetBodyFacingTarget(target, immediately);
}
void ZarnUnit::SetHeadFacingTarget(EntityRefOf<ZarnUnit> target, bool immediately) {
  targetLooker.SetHeadFacingTarget(target, immediately);
}
// Hands the target to the looker in one call, whereas SetFacingPosition goes through the separate
// setters for body and head.
void ZarnUnit::SetFacingTarget(EntityRefOf<ZarnUnit> target, bool immediately) {
  targetLooker.SetFacingTarget(target, immediately);
}

void ZarnUnit::SetBodyFacingPosition(FPVector2 position, bool immediately) {
  targetLooker.SetBodyFacingPosition(position, immediately);
}
void ZarnUnit::SetHeadFacingPosition(FPVector2 position, bool immediately) {
  targetLooker.SetHeadFacingPosition(position, immediately);
}
void ZarnUnit::SetFacingPosition(FPVector2 position, bool immediately) {
  SetBodyFacingPosition(position, immediately);
  SetHeadFacingPosition(position, immediately);
}

void ZarnUnit::SetFacingDirection(FPVector2 direction, bool immediately) {
  // The state of body and head is set to None first, so a facing state chosen earlier doesn't
  // remain beside the fixed heading.
  SetFacing(FacingState::None, immediately);
  targetLooker.SetHeading(direction, immediately);
}

void ZarnUnit::LookOpponentGoal(Frame& f, bool immediately) {
  FPVector2 toGoal = GetOpponentTeamGameData(f).GetDirectionToEndZone(f, GetXZPosition());
  // Drops the sideways part, so the unit looks straight down the field instead of at the middle of
  // the goal: an offset of (3, -40) gives (0, -1).
  SetFacingDirection({0, Sign(toGoal.y)}, immediately);
}

}  // namespace Kalvon::ZarnVorda
