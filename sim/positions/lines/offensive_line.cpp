/*
 * Keeps offensive linemen blocking through the play, with one kind that turns to shielding a
 * receiver when it has had nobody to block for a while. Its state holds the idle time and the
 * chosen receiver, and the block behaviour's own state tells whether there is a target.
 */
#include "sim/positions/lines/offensive_line.h"

#include "sim/positions/position_moves.h"
#include "sim/rules/constants_data.h"
#include "sim/units/unit_attributes.h"
#include "sim/units/unit_search.h"

namespace Kalvon::ZarnVorda {

namespace {

// Returning to the block always drops the receiver. The idle time is cleared only on request,
// since the waiting ticks pass through here too and must keep adding up.
void GoToBlock(Frame& f, ZarnUnit& unit, OLRunBlockerState& state, bool resetTime) {
  if (resetTime) state.timeWithoutTarget = 0;
  state.receiverTarget = {};
  unit.ChangeBehaviour(f, BlockUnitBehaviour::Class);
}

// Between the receiver and the blocker, so that the blocker needs not run past him.
void ShieldReceiver(Frame& f, ZarnUnit& unit, const ZarnUnit& receiver) {
  const FPVector2 position = receiver.GetXZPosition();
  const FPVector2 toBlocker = Normalize(unit.GetXZPosition() - position);
  MoveToPosition(f, unit, position + toBlocker * f.Globals().constants->runBlockerProtectDistance);
}

// The nearest wide receiver, without one the nearest running back; of either team.
const ZarnUnit* GetReceiverToProtect(Frame& f, const ZarnUnit& unit) {
  // Role outranks distance: a running back is considered only when no wide receiver is found,
  // however near he stands.
  for (ZarnPosition role : {ZarnPosition::OWideReceiver, ZarnPosition::ORunningBack}) {
    auto hasRole = [&](const ZarnUnit& other) { return other.GetAttributes()->Role() == role; };
    if (const ZarnUnit* receiver = FindClosestUnit(f, unit.GetXZPosition(), hasRole)) return receiver;
  }
  return nullptr;
}

}  // namespace

void OffensiveLine::OnPickAPlayPhase(Frame& f, ZarnUnit& unit) const {
  unit.ChangeBehaviour(f, BlockUnitBehaviour::Class);
}
void OffensiveLine::OnBallFlyingPhase(Frame& f, ZarnUnit& unit) const {
  unit.ChangeBehaviour(f, BlockUnitBehaviour::Class);
}
void OffensiveLine::OnPlayResolutionPhase(Frame& f, ZarnUnit& unit) const {
  unit.ChangeBehaviour(f, BlockUnitBehaviour::Class);
}

void OffensiveLineRunBlocker::OnPickAPlayPhase(Frame& f, ZarnUnit& unit) const {
  OLRunBlockerState* state = StateOf(f, unit);
  if (!state) return;
  const EntityRef behaviourState = unit.behaviourController.behaviourState;
  if (behaviourState.IsNone()) return GoToBlock(f, unit, *state, true);
  // Once chosen, the receiver is kept without a new search, until he no longer resolves or the
  // unit has no behaviour state.
  if (const ZarnUnit* receiver = f.Get(state->receiverTarget)) return ShieldReceiver(f, unit, *receiver);

  const bool blocks = unit.GetCurrentBehaviourType() == &BlockUnitBehaviour::Class;
  BlockUnitState* block = blocks ? f.Get<BlockUnitState>(behaviourState) : nullptr;
  // Having a target, or not being in the block behaviour at all, starts the idle count afresh.
  if (!block || f.Get(block->target)) return GoToBlock(f, unit, *state, true);

  state->timeWithoutTarget += f.DeltaTime();
  // With a protect time of 1 and ticks of 0.25, three idle ticks wait and the fourth looks for a
  // receiver. If none is found the time stays above the limit, so the search repeats in the next
  // idle tick.
  if (state->timeWithoutTarget < f.Globals().constants->runBlockerProtectTime) {
    block->wait = true;
  } else if (const ZarnUnit* receiver = GetReceiverToProtect(f, unit)) {
    state->receiverTarget = receiver->Ref();
    return ShieldReceiver(f, unit, *receiver);
  }
  GoToBlock(f, unit, *state, false);
}

}  // namespace Kalvon::ZarnVorda
