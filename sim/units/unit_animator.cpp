/*
 * Turns a requested animation into an event and, where it has steps, into movement of the unit on
 * the field. PlayAnimation records the values and raises the event; PlayMotion separately converts
 * catalogue steps to field positions and restarts the clock. The system's Update then advances
 * that clock for each unit, handing due steps to the unit's movement and looker. Creation must
 * come first, since it sets the reference that the event carries.
 */
#include "sim/units/unit_animator.h"

#include "sim/behaviours/animation_data.h"
#include "sim/behaviours/behaviours.h"
#include "sim/schema/frame.h"
#include "sim/units/play_field.h"
#include "sim/units/unit_animator_system.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr std::int32_t NoMotion = -1;

UnitAnimationStance StanceOf(Frame& f, const ZarnUnit& unit) {
  GamePhase phase = f.GetGameData().currentState.gamePhase;
  if (unit.HasTheBall(f)) {
    bool inPocket = unit.GetCurrentBehaviourType() == &QuarterbackInPocketBehaviour::Class;
    // The comparison relies on the order of GamePhase: phases before Kickoff give OnBall even in
    // the pocket.
    return phase >= GamePhase::Kickoff && inPocket ? UnitAnimationStance::QB : UnitAnimationStance::OnBall;
  }
  return phase == GamePhase::Snap && unit.IsBallCarrier(f) ? UnitAnimationStance::OnBall : UnitAnimationStance::Offball;
}

}  // namespace

bool UnitAnimator::PlayAnimation(Frame& f, UnitAnimationTrigger trigger, FP variantTrigger, FP direction, bool success,
                                 std::uint8_t variantIndex) {
  if (trigger == animTrigger) return false;
  animTrigger = trigger;
  animVariantTrigger = variantTrigger;
  animDirection = direction;
  animSuccess = success;
  animVariantIndex = variantIndex;
  f.Raise<EventUnitAnimation>(entity, trigger, variantTrigger, variantIndex, direction, success);
  return true;
}

void UnitAnimator::PlayMotion(Frame& f, FPVector2 origin, FPVector2 rotation, FP direction,
                              std::span<const AnimationMotionData> motion) {
  FPVector2 forward = Normalize(rotation);
  // Mirrors before turning, so left and right swap relative to the unit: with direction -1, a step
  // of (2, 3) becomes (-2, 3).
  auto place = [&](FPVector2 v) { return TurnAlong(direction > 0 ? v : FPVector2{-v.x, v.y}, forward); };

  const PlayField& field = *f.Globals().playField;
  for (int i = 0; i < activeMotion.Size(); ++i) {
    if (static_cast<std::size_t>(i) < motion.size()) {
      const AnimationMotionData& step = motion[static_cast<std::size_t>(i)];
      activeMotion[i] = {step.startTime, step.duration, field.ClampPosition(f, origin + place(step.motion)),
                         place(step.direction)};
    } else {
      // Overwrites what a longer, earlier motion left in this slot.
      activeMotion[i] = {-1, -1, {}, {}};
    }
  }
  motionIndex = motion.empty() ? NoMotion : 0;
  motionTime = motion.empty() ? FP(-1) : FP(0);
}

void UnitAnimator::Update(Frame& f, ZarnUnit& unit) {
  // A locked unit keeps the stance it had when the lock began.
  if (unit.lockBehaviourState.IsNone()) stance = StanceOf(f, unit);

  if (motionIndex == NoMotion) return;
  motionTime += f.DeltaTime();
  // One frame can make several steps due. With starts 0, 0.1 and 0.5 and a clock at 0.2, two run
  // and the third waits.
  while (motionIndex != NoMotion) {
    const UnitAnimationMotion& motion = activeMotion[motionIndex];
    if (motionTime < motion.startTime) return;
    // Empty slots start at -1, so they are due at once and skipped until the index runs out.
    if (motion.startTime >= 0) {
      // A step without duration only turns the unit.
      if (motion.duration > 0) unit.GoToPositionInTime(motion.position, motion.duration);
      unit.targetLooker.heading = Normalize(motion.direction);
    }
    if (++motionIndex == activeMotion.Size()) motionIndex = NoMotion;
  }
}

void UnitAnimatorSystem::Update(Frame& f) {
  for (ZarnUnit& unit : f.All<ZarnUnit>()) unit.unitAnimator.Update(f, unit);
}

void UnitAnimatorSystem::OnEntityCreated(Frame&, Entity& entity) {
  if (entity.Ref().type != ZarnUnit::Type) return;
  auto& unit = static_cast<ZarnUnit&>(entity);
  unit.unitAnimator.entity = unit.Ref();
  // Zero would be a valid step, so "no motion" has to be set explicitly.
  unit.unitAnimator.motionIndex = NoMotion;
}

void UnitAnimatorSystem::OnEntityDestroy(Frame&, Entity& entity) {
  if (entity.Ref().type == ZarnUnit::Type) static_cast<ZarnUnit&>(entity).unitAnimator.entity = {};
}

}  // namespace Kalvon::ZarnVorda
