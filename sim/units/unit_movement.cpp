// How a unit moves, and where it expects others to be.

#include "sim/rules/constants_data.h"
#include "sim/schema/frame.h"
#include "sim/units/play_field.h"
#include "sim/units/unit.h"

namespace Kalvon::ZarnVorda {

void ZarnUnit::GoToPositionInTime(FPVector2 position, FP time, AssetRef<GameAction> onPositionReached) {
  // Leaves the animation alone, so the caller has to choose one; GoToPosition can update it
  // itself.
  if (deployed) movement.GoToPositionInTime(position, time, transform, onPositionReached);
}

void ZarnUnit::GoToPosition(Frame& f, FPVector2 position, bool setMoveAnimation) {
  if (!deployed) return;
  movement.GoToPosition(position, transform);
  if (setMoveAnimation) UpdateMoveAnimation(f);
}

void ZarnUnit::AttemptToMove(Frame& f, FPVector2 direction, bool setMoveAnimation) {
  AttemptToMove(f, direction, 1, setMoveAnimation);
}

void ZarnUnit::AttemptToMove(Frame& f, FPVector2 direction, FP speedFactor, bool setMoveAnimation) {
  // The shorter overloads fill in factor 1 and the unit's working speed, which may differ from the
  // card's base value.
  AttemptToMove(f, direction, speedFactor, GetMutableAttributeValue(UnitAttributeEnum::Speed), setMoveAnimation);
}

void ZarnUnit::AttemptToMove(Frame& f, FPVector2 direction, FP speedFactor, FP speed, bool setMoveAnimation) {
  if (!deployed) return;
  // A zero direction means stop, and it returns before the animation is touched or a block is
  // looked at.
  if (direction == FPVector2{}) return StopMovement();
  if (setMoveAnimation) UpdateMoveAnimation(f);
  // Has to come before the block below, which replaces the speed: modifiers don't change how fast
  // a blocking pair moves, though speedFactor still does.
  if (StatModifierList* modifiers = GetSpeedModifiers(f)) speed = modifiers->ApplyModifiersToValue(speed);

  // Who fights for a block moves as a pair: the blocker pushes, the other one goes with him.
  if (IsBlocking()) {
    SetFacingTarget(unitBlockManager.blockTarget, true);
    speed = unitBlockManager.translationSpeed;
  } else if (ZarnUnit* blocker = unitBlockManager.GetBlocker(f)) {
    SetFacingTarget(blocker->Ref(), true);
    // Also overwrites the stored direction, so whoever predicts this unit's path sees it going
    // where the blocker pushes it.
    direction = intendedDirection = blocker->intendedDirection;
    speed = unitBlockManager.translationSpeed;
  }
  movement.MoveDirection(direction, speedFactor, speed);
}

void ZarnUnit::StopMovement(bool instant) { movement.Stop(instant); }

FPVector2 ZarnUnit::PredictPosition(Frame& f, const ZarnUnit& target, FP predictionFactor) const {
  FPVector2 position = target.GetXZPosition();
  // A target that isn't deployed or doesn't intend to move is expected to stay where it is.
  if (!target.deployed || target.intendedDirection == FPVector2{}) return position;

  // From far away it is enough to know where the target wants to get to in the end.
  FP distance = DistanceFromUnit(target);
  FPVector2 direction =
      distance < predictionFactor ? target.intendedDirection : f.GetGameData().GetDirectionToOpponentEndZone(f, target);
  // The lead grows with the distance: at 10 units and a multiplier of 0.5, the point lies 5 ahead
  // of the target, and it is kept inside the field.
  FPVector2 predicted = f.Globals().playField->ClampPosition(
      f, position + direction * distance * f.Globals().constants->predictionDistanceMultiplier);
  // A predicted point less than half a unit away would give PredictDirection almost no length to
  // work with, so the target's real position is used instead.
  return Distance(predicted, GetXZPosition()) < FP_0_50 ? position : predicted;
}

FPVector2 ZarnUnit::PredictDirection(Frame& f, const ZarnUnit& target, FP predictionFactor) const {
  return Normalize(PredictPosition(f, target, predictionFactor) - GetXZPosition());
}

}  // namespace Kalvon::ZarnVorda
