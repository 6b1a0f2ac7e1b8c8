#pragma once
// Sending a unit somewhere, and the field's directions as the unit sees them.

#include "sim/positions/route.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

// Ends whatever else the unit does. A unit that is on its way already only gets the new point, so a position may call
// this in every tick. Without somebody to look at, the unit looks where it goes.
void MoveToPosition(Frame& f, ZarnUnit& unit, FPVector2 position, const ZarnUnit* targetLook = nullptr);

// Diagonals are not normalised: a diagonal leg ends as far ahead as a straight one.
FPVector2 GetDirection(Frame& f, FieldDirection direction, const ZarnUnit& unit);

}  // namespace Kalvon::ZarnVorda
