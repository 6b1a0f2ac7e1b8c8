#pragma once
// The animation that a unit plays, and the steps that it takes on the field while it plays it.

#include <cstdint>
#include <span>

#include "platform/simulation/collections.h"
#include "platform/simulation/entity.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct AnimationMotionData;  // one step of the animation catalogue, relative to the unit

struct UnitAnimationMotion {
  FP startTime;  // since the animation began; -1 in an empty slot
  FP duration;
  FPVector2 position;   // on the field
  FPVector2 direction;  // heading from this step on
  using Fields = FieldList<&UnitAnimationMotion::startTime, &UnitAnimationMotion::duration,
                           &UnitAnimationMotion::position, &UnitAnimationMotion::direction>;
};

struct UnitAnimator {
  EntityRefOf<ZarnUnit> entity;  // the unit itself
  UnitAnimationStance stance;
  UnitAnimationTrigger animTrigger;
  std::uint8_t animVariantIndex;
  FP animVariantTrigger;
  FP animDirection;
  bool animSuccess;
  std::int32_t motionIndex;  // the step that comes next; -1 when there is none
  FP motionTime;
  FixedArray<UnitAnimationMotion, 3> activeMotion;
  using Fields = FieldList<&UnitAnimator::entity, &UnitAnimator::stance, &UnitAnimator::animTrigger,
                           &UnitAnimator::animVariantIndex, &UnitAnimator::animVariantTrigger,
                           &UnitAnimator::animDirection, &UnitAnimator::animSuccess, &UnitAnimator::motionIndex,
                           &UnitAnimator::motionTime, &UnitAnimator::activeMotion>;

  // False, and nothing changes, when the unit plays this animation already, whatever the other values are.
  bool PlayAnimation(Frame& f, UnitAnimationTrigger trigger, FP variantTrigger, FP direction, bool success,
                     std::uint8_t variantIndex);

  // Loads up to three steps. A direction of 0 or less mirrors them.
  void PlayMotion(Frame& f, FPVector2 origin, FPVector2 rotation, FP direction,
                  std::span<const AnimationMotionData> motion);

  void Update(Frame& f, ZarnUnit& unit);
};

}  // namespace Kalvon::ZarnVorda
