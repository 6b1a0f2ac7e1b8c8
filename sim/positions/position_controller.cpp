/*
 * Runs a unit's position and swaps it together with its state, so that a state is always destroyed
 * by the position that created it.
 */
#include "sim/positions/position_controller.h"

#include <fmt/format.h>

#include "sim/positions/position.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

void PositionController::Update(Frame& f, ZarnUnit& unit) {
  if (const Position* current = position.Get()) current->Update(f, unit);
}

void PositionController::ChangePosition(Frame& f, ZarnUnit& unit, const Position* next) {
  if (!next || next == position.Get()) return;
  // Has to come before the assignment: Destroy is called on the position that the field still
  // names.
  DestroyPosition(f, unit);
  position = next;
  next->Init(f, unit);
}

void PositionController::ChangePosition(Frame& f, ZarnUnit& unit, const AssetClass& positionType) {
  const Asset* found = f.Globals().positions->GetAssetObject(positionType);
  if (!found) {
    SimulationLog().Error(fmt::format("Cant find position of type {}", positionType.name));
    return;
  }
  // The cast is unchecked, so positionType must be the class of a position. The other overload
  // then handles the case of an unchanged position.
  ChangePosition(f, unit, static_cast<const Position*>(found));
}

void PositionController::DestroyPosition(Frame& f, ZarnUnit& unit) {
  if (const Position* current = position.Get()) current->Destroy(f, unit);
  position = nullptr;
}

const AssetClass* PositionController::GetPositionType() const {
  const Position* current = position.Get();
  return current ? &current->GetClass() : nullptr;
}

}  // namespace Kalvon::ZarnVorda
