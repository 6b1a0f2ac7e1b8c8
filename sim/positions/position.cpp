/*
 * Pairs each unit's position state with its position, creating it before OnInit and removing it
 * after OnDestroy, so both hooks can use it.
 */
#include "sim/positions/position.h"

#include <utility>

#include "sim/rules/field_areas.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

void Position::Init(Frame& f, ZarnUnit& unit) const {
  unit.positionController.positionState = CreateStateEntity(f);
  OnInit(f, unit);
}

void Position::Destroy(Frame& f, ZarnUnit& unit) const {
  OnDestroy(f, unit);
  // The exchange empties the unit's reference, so none to the destroyed entity remains.
  f.Destroy(std::exchange(unit.positionController.positionState, {}));
}

const FieldPositionArea* Position::GetClosestCoverageArea(Frame& f, const ZarnUnit& unit) const {
  return f.Globals().fieldAreasData->CoverageZones().GetClosestAreaToUnit(f, unit);
}

}  // namespace Kalvon::ZarnVorda
