/*
 * Lets a linebacker follow a target sideways until that target passes the line of scrimmage, then
 * tackle him if he has the ball or cover him if not. The target comes from the unit's state, or
 * else is the current ball carrier; with neither, the running behaviour stays.
 */
#include "sim/positions/lines/linebackers.h"

#include "sim/positions/man_cover.h"
#include "sim/positions/position_moves.h"

namespace Kalvon::ZarnVorda {

namespace {

// The target's place across the field, at the unit's own depth.
void MirrorTargetPosition(Frame& f, ZarnUnit& unit, const ZarnUnit& target) {
  // Marks are dropped before the unit moves off. A target at (3, -1) sends a unit at (5, 4) to (3,
  // 4).
  if (unit.IsMarking()) unit.unitMarkManager.ReleaseAllMarkedUnits(f, unit);
  MoveToPosition(f, unit, {target.GetXZPosition().x, unit.GetXZPosition().y});
}

}  // namespace

void LinebackerRunStopper::OnPickAPlayPhase(Frame& f, ZarnUnit& unit) const {
  const LBRunStopperState* state = StateOf(f, unit);
  const ZarnUnit* target = state ? f.Get(state->target) : nullptr;
  if (!target) target = f.GetGameData().GetBallCarrier(f);
  if (!target) return;

  if (!target->IsPastLineOfScrimmage(f)) return MirrorTargetPosition(f, unit, *target);
  if (target->IsBallCarrier(f)) return unit.ChangeBehaviour(f, TackleUnitBehaviour::Class);
  CoverUnit(f, unit, target);
}

}  // namespace Kalvon::ZarnVorda
