/*
 * Turns a destination into a running move behaviour, and a field direction into a vector that
 * depends on the unit's team and side of the field.
 */
#include "sim/positions/position_moves.h"

#include "sim/behaviours/behaviours.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

void MoveToPosition(Frame& f, ZarnUnit& unit, FPVector2 position, const ZarnUnit* targetLook) {
  // Shared by both paths below, so that a redirected move carries over no look direction or
  // animation from the earlier one.
  auto setTarget = [&](MoveToPositionState& state) {
    state.targetPosition = position;
    state.lookTarget = RefTo(targetLook);
    state.invertLookDirection = false;
    state.moveAnimation = UnitAnimationTrigger::None;
  };

  const BehaviourController& running = unit.behaviourController;
  if (running.GetBehaviourType() == &MoveToPositionBehaviour::Class) {
    if (MoveToPositionState* state = f.Get<MoveToPositionState>(running.behaviourState)) {
      setTarget(*state);
      state->updateDirection = true;
      return;
    }
  }
  // The cast holds only while MoveToPositionBehaviour runs on a MoveToPositionState.
  auto init = [&](Frame&, Entity& state) { setTarget(static_cast<MoveToPositionState&>(state)); };
  unit.ChangeBehaviour(f, MoveToPositionBehaviour::Class, init, true);
}

// Both teams read a direction in the same way, so that neither gains by the end that it defends.
FPVector2 GetDirection(Frame& f, FieldDirection direction, const ZarnUnit& unit) {
  // The signs mirror the field: x points to the centre from either side, and team 1 advances
  // towards negative y. A unit of team 1 on the left has center 1 and ahead -1, so AheadOutside
  // gives {-1, -1}.
  const FP center = unit.IsOnLeftSideOfField(f) ? 1 : -1, ahead = unit.team.index == 1 ? -1 : 1;
  switch (direction) {
    case FieldDirection::StraightAhead:
      return {0, ahead};
    case FieldDirection::AheadCenter:
      return {center, ahead};
    case FieldDirection::Center:
      return {center, 0};
    case FieldDirection::BackCenter:
      return {center, -ahead};
    case FieldDirection::Back:
      return {0, -ahead};
    case FieldDirection::BackOutside:
      return {-center, -ahead};
    case FieldDirection::Outside:
      return {-center, 0};
    case FieldDirection::AheadOutside:
      return {-center, ahead};
  }
  return {};
}

}  // namespace Kalvon::ZarnVorda
