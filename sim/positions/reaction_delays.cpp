#include "sim/positions/reaction_delays.h"

#include "sim/rules/field_areas.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

namespace {

// Does the ball come down in the zone that the unit covers?
bool IsInvolvedInPass(Frame& f, const ZarnUnit& unit) {
  const FieldArea* zone = unit.GetCoverZone(f);
  return zone && zone->IsPositionInside(f, unit.team, f.GetGameData().currentState.ballTargetPosition);
}

}  // namespace

bool CheckInitialDelay(Frame& f, ZarnUnit& unit) {
  if (unit.initialDelay || !unit.HasInitialDelay(f)) return false;
  unit.SetRunInitialDelay(f);
  return true;
}

bool CheckReactionDelay(Frame& f, ZarnUnit& unit) {
  if (CheckInitialDelay(f, unit)) return true;

  const ZarnGameData& gameData = f.GetGameData();
  const GameState& state = gameData.currentState;
  const ZarnUnit* carrier = gameData.GetBallCarrier(f);
  if (!carrier || unit.team == carrier->team) return false;
  if (state.lastUnitBeforePass < unit.orderPlayed) return false;  // came after the pass
  if (unit.reactedToPass) return false;

  if (state.lastQBEvent == QBEventType::Handoff || state.lastQBEvent == QBEventType::TuckAndRun) {
    unit.SetRunReactionDelay(f, carrier);
  } else {
    unit.SetPassReactionDelay(f, IsInvolvedInPass(f, unit));
  }
  unit.reactedToPass = true;  // also when there was nobody to react to: the unit is asked again in this very tick
  return true;
}

}  // namespace Kalvon::ZarnVorda
