/*
 * Decides what two kinds of cornerback do once the offence's call has been read as a pass. Both
 * look up the man held in their state and cover him if he still exists. Without one, the first
 * waits in a zone on a timer and then locks into tackling, while the second falls back on the
 * family's zone cover.
 */
#include "sim/positions/cornerbacks/cornerbacks.h"

#include "sim/positions/man_cover.h"
#include "sim/rules/constants_data.h"

namespace Kalvon::ZarnVorda {

void CornerbackBallHawk::OnInit(Frame& f, ZarnUnit& unit) const { OnPreSnapStart(f, unit); }

void CornerbackBallHawk::OnPreSnapStart(Frame& f, ZarnUnit& unit) const {
  CBBallHawkState* state = StateOf(f, unit);
  if (!state) return;
  state->zoneWaitTime = f.Globals().constants->ballHawkZoneWaitTime;
  state->tacklerLock = false;
}

void CornerbackBallHawk::OnPassPlay(Frame& f, ZarnUnit& unit) const {
  CBBallHawkState* state = StateOf(f, unit);
  if (!state) return;
  // The lock outranks a target that turns up later, and holds until OnPreSnapStart clears it.
  if (state->tacklerLock) return unit.ChangeBehaviour(f, TackleUnitBehaviour::Class);

  const ConstantsData& constants = *f.Globals().constants;
  if (const ZarnUnit* target = f.Get(state->targetUnit)) {
    state->zoneWaitTime = constants.ballHawkZoneWaitTime;
    return CoverUnit(f, unit, target, f.YardsToFieldUnits(constants.ballHawkTargetPositionYardsOffset));
  }
  // The test comes before the subtraction: with a wait of 1 and ticks of 0.25, four ticks cover
  // the zone and the fifth sets the lock.
  if (state->zoneWaitTime <= 0) {
    state->tacklerLock = true;
    return unit.ChangeBehaviour(f, TackleUnitBehaviour::Class);
  }
  state->zoneWaitTime -= f.DeltaTime();
  unit.ChangeBehaviour(f, CoverZoneBehaviour::Class);
}

void CornerbackNextToMenExpert::OnPassPlay(Frame& f, ZarnUnit& unit) const {
  const CBManToManExpertState* state = StateOf(f, unit);
  const ZarnUnit* target = state ? f.Get(state->targetUnit) : nullptr;
  if (!target) return Cornerback::OnPassPlay(f, unit);
  CoverUnit(f, unit, target);
}

}  // namespace Kalvon::ZarnVorda
