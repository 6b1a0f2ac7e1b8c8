/*
 * Switches a unit to man coverage, then writes the man into the cover state which that behaviour
 * runs on.
 */
#include "sim/positions/man_cover.h"

#include "sim/behaviours/behaviours.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

bool IsMarking(const ZarnUnit& unit) { return unit.GetCurrentBehaviourType() == &CoverManBehaviour::Class; }

void CoverUnit(Frame& f, ZarnUnit& unit, const ZarnUnit* target, std::optional<FP> targetPositionOffset) {
  if (!target) return;
  unit.ChangeBehaviour(f, CoverManBehaviour::Class);
  // After a refused change, behaviourState would belong to some other behaviour.
  if (!IsMarking(unit)) return;
  CoverManState* state = f.Get<CoverManState>(unit.behaviourController.behaviourState);
  if (!state) return;

  // Must precede the assignment below, which would hide that the man has changed.
  if (f.Get(state->coverState.target) != target && unit.IsMarking()) {
    unit.unitMarkManager.ReleaseAllMarkedUnits(f, unit);
  }
  state->coverState.target = target->Ref();
  if (targetPositionOffset) state->targetPositionOffset = *targetPositionOffset;
}

}  // namespace Kalvon::ZarnVorda
