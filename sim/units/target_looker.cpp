/*
 * Turns wishes about where a unit should look into a body rotation and a point for the head. The
 * setters only store the mode, its target or position, and whether to turn at once. Update then
 * works out the body's heading, next the head's point, which may fall back on that heading, and
 * finally rotates the transform.
 */
#include "sim/units/target_looker.h"

#include "sim/rules/match_data.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

void TargetLooker::SetBodyFacing(FacingState state, bool atOnce) {
  bodyFacing = state;
  // One flag serves body and head, so the last setter called before an update decides whether the
  // body snaps round.
  immediately = atOnce;
}
void TargetLooker::SetHeadFacing(FacingState state, bool atOnce) {
  headFacing = state;
  immediately = atOnce;
}

void TargetLooker::SetBodyFacingTarget(EntityRefOf<ZarnUnit> target, bool atOnce) {
  bodyFacingTarget = target;
  SetBodyFacing(FacingState::Target, atOnce);
}
void TargetLooker::SetHeadFacingTarget(EntityRefOf<ZarnUnit> target, bool atOnce) {
  headFacingTarget = target;
  SetHeadFacing(FacingState::Target, atOnce);
}
void TargetLooker::SetFacingTarget(EntityRefOf<ZarnUnit> target, bool atOnce) {
  SetBodyFacingTarget(target, atOnce);
  SetHeadFacingTarget(target, atOnce);
}

void TargetLooker::SetBodyFacingPosition(FPVector2 position, bool atOnce) {
  bodyFacingPosition = position;
  SetBodyFacing(FacingState::Position, atOnce);
}
void TargetLooker::SetHeadFacingPosition(FPVector2 position, bool atOnce) {
  headFacingPosition = position;
  SetHeadFacing(FacingState::Position, atOnce);
}

void TargetLooker::SetHeading(FPVector2 direction, bool atOnce) {
  // Lasts only while the body's mode leaves the heading alone, as None does. Ball and Position,
  // for example, compute it anew in the next update.
  heading = direction;
  immediately = atOnce;
}

void TargetLooker::LookAtPoint(FPVector2 target, const Transform3D& transform) {
  heading = Normalize(target - Ground(transform.position));
}

void TargetLooker::Update(Frame& f, const Movement& movement, Transform3D& transform) {
  UpdateBody(f, movement, transform);
  UpdateHead(f, movement, transform);

  // Without a direction the rotation stays, and a pending request to turn at once waits for the
  // first real heading.
  if (heading == FPVector2{}) return;
  // Only the rotation is reversed. The heading itself keeps its direction for the head and for
  // later updates.
  FPVector2 forward = inverseDirection ? -heading : heading;
  if (immediately) {
    transform.rotation = LookRotation(forward);
    immediately = false;
  } else {
    // The limit is in degrees per second: at 360 and a tick of 0.05 seconds the body turns by 18
    // degrees at most.
    transform.rotation =
        RotateTowards(transform.rotation, forward, f.GetGameData().matchData->unitRotateMaxDegrees * f.DeltaTime());
  }
}

void TargetLooker::UpdateBody(Frame& f, const Movement& movement, const Transform3D& transform) {
  const ZarnUnit* target = bodyFacing == FacingState::Target ? f.Get(bodyFacingTarget) : nullptr;
  // A target that has vanished switches the body to Movement for good. If none was ever set, the
  // mode stays and the heading is kept.
  if (bodyFacing == FacingState::Target && !target && !bodyFacingTarget.IsNone()) bodyFacing = FacingState::Movement;

  switch (bodyFacing) {
    case FacingState::None:
      break;
    case FacingState::Ball:
      LookAtPoint(f.GetGameData().GetBall(f)->Position(), transform);
      break;
    case FacingState::Movement:
      // A unit that stands still keeps its last heading.
      if (movement.IsMoving()) heading = movement.Direction();
      break;
    case FacingState::Position:
      LookAtPoint(bodyFacingPosition, transform);
      break;
    case FacingState::Target:
      if (target) LookAtPoint(target->GetXZPosition(), transform);
      break;
  }
}

void TargetLooker::UpdateHead(Frame& f, const Movement& movement, const Transform3D& transform) {
  FPVector2 position = Ground(transform.position);
  switch (headFacing) {
    case FacingState::None:
      // A point straight ahead along the body's heading, so the head looks where the body does.
      headFacingPosition = position + heading;
      break;
    case FacingState::Ball:
      headFacingPosition = f.GetGameData().GetBall(f)->Position();
      break;
    case FacingState::Movement:
      headFacingPosition = position + (movement.IsMoving() ? movement.Direction() : heading);
      break;
    // The point set by SetHeadFacingPosition stays in force.
    case FacingState::Position:
      break;
    case FacingState::Target:
      const ZarnUnit* target = f.Get(headFacingTarget);
      // Unlike the body, the head keeps its mode when the target is gone, and looks ahead for as
      // long as that lasts.
      headFacingPosition = target ? target->GetXZPosition() : position + heading;
      break;
  }
}

}  // namespace Kalvon::ZarnVorda
