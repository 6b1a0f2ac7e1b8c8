#include "sim/positions/position_moves.h"

#include "sim/behaviours/behaviours.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

void MoveToPosition(Frame& f, ZarnUnit& unit, FPVector2 position, const ZarnUnit* targetLook) {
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
  auto init = [&](Frame&, Entity& state) { setTarget(static_cast<MoveToPositionState&>(state)); };
  unit.ChangeBehaviour(f, MoveToPositionBehaviour::Class, init, true);
}

FPVector2 GetDirection(Frame& f, FieldDirection direction, const ZarnUnit& unit) {
  const FP center = unit.IsOnLeftSideOfField(f) ? 1 : -1;
  FPVector2 vector{};
  switch (direction) {
    case FieldDirection::StraightAhead:
      vector = {0, 1};
      break;
    case FieldDirection::AheadCenter:
      vector = {center, 1};
      break;
    case FieldDirection::Center:
      vector = {center, 0};
      break;
    case FieldDirection::BackCenter:
      vector = {center, -1};
      break;
    case FieldDirection::Back:
      vector = {0, -1};
      break;
    case FieldDirection::BackOutside:
      vector = {-center, -1};
      break;
    case FieldDirection::Outside:
      vector = {-center, 0};
      break;
    case FieldDirection::AheadOutside:
      vector = {-center, 1};
      break;
  }
  // The second team plays the other way. Both axes turn, though the side is absolute: its "center" leads outside.
  return unit.team.index == 1 ? -vector : vector;
}

}  // namespace Kalvon::ZarnVorda
