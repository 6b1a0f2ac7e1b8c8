#pragma once
// Where the next leg of a route may lead, and how closely the defence covers it.

#include <initializer_list>
#include <optional>

#include "sim/positions/route.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

// The end of a leg that begins where the unit stands. A route's first leg has a length of its own.
FPVector2 GetWaypointForDirection(Frame& f, const ZarnUnit& unit, bool firstWaypoint, FieldDirection direction);

// How many opponents near the point are free to move and could intercept a pass;
// WaypointCoverage::Unusable outside the field.
std::int32_t GetWaypointCoverage(Frame& f, const ZarnUnit& unit, FPVector2 waypoint);

WaypointCoverage GetWaypointCoverageForDirection(Frame& f, const ZarnUnit& unit, bool firstWaypoint,
                                                 FieldDirection direction);

// Near enough to be misled by a turn, whatever side the two play for and wherever they look.
bool IsCloseToDeceiveInterceptor(Frame& f, const ZarnUnit& unit, const ZarnUnit& opponent);

// The least covered of a later leg's directions; chance decides between equal ones. None for no directions.
std::optional<WaypointCoverage> GetWaypointWithLowestCoverage(Frame& f, const ZarnUnit& unit,
                                                              std::initializer_list<FieldDirection> directions,
                                                              std::optional<FieldDirection> without = {});

// The main direction when nobody covers it, else the least covered of the others, even when they are worse.
std::optional<WaypointCoverage> CheckCoverageInDirections(Frame& f, const ZarnUnit& unit, FieldDirection mainDirection,
                                                          std::initializer_list<FieldDirection> fallbackDirections);

}  // namespace Kalvon::ZarnVorda
