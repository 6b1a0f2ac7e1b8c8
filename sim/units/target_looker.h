#pragma once
// Where a unit's body and head look. The body turns at a limited speed, the presentation turns the head.

#include "platform/simulation/entity.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct Movement;

struct TargetLooker {
  FacingState bodyFacing, headFacing;
  EntityRefOf<ZarnUnit> bodyFacingTarget, headFacingTarget;
  FPVector2 bodyFacingPosition, headFacingPosition;
  FPVector2 heading;      // of the body, normalised
  bool inverseDirection;  // walks backwards: the body is turned away from the heading
  bool immediately;       // the next update turns the body at once
  using Fields =
      FieldList<&TargetLooker::bodyFacing, &TargetLooker::headFacing, &TargetLooker::bodyFacingTarget,
                &TargetLooker::headFacingTarget, &TargetLooker::bodyFacingPosition, &TargetLooker::headFacingPosition,
                &TargetLooker::heading, &TargetLooker::inverseDirection, &TargetLooker::immediately>;

  void SetBodyFacing(FacingState state, bool immediately = false);
  void SetHeadFacing(FacingState state, bool immediately = false);
  void SetBodyFacingTarget(EntityRefOf<ZarnUnit> target, bool immediately = false);
  void SetHeadFacingTarget(EntityRefOf<ZarnUnit> target, bool immediately = false);
  void SetFacingTarget(EntityRefOf<ZarnUnit> target, bool immediately = false);
  void SetBodyFacingPosition(FPVector2 position, bool immediately = false);
  void SetHeadFacingPosition(FPVector2 position, bool immediately = false);
  void SetHeading(FPVector2 direction, bool immediately = false);
  void LookAtPoint(FPVector2 target, const Transform3D& transform);

  void Update(Frame& f, const Movement& movement, Transform3D& transform);

 private:
  void UpdateBody(Frame& f, const Movement& movement, const Transform3D& transform);
  void UpdateHead(Frame& f, const Movement& movement, const Transform3D& transform);
};

}  // namespace Kalvon::ZarnVorda
