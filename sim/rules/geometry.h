#pragma once
// Lines and circles on the ground.

#include <optional>

#include "sim/rules/list_of_units.h"

namespace Kalvon::ZarnVorda {

FPVector2 GetClosestPointToSegment(FPVector2 start, FPVector2 end, FPVector2 point);

// Of the endless lines through two points each; none for parallel ones.
std::optional<FPVector2> LineLineIntersection(FPVector2 a1, FPVector2 a2, FPVector2 b1, FPVector2 b2);

// Where the segment crosses the circle, the point nearer to its start first.
FixedList<FPVector2, 2> FindLineCircleIntersectionPoint(FPVector2 centre, FP radius, FPVector2 start, FPVector2 end);

FP GetSlope(FPVector2 point1, FPVector2 point2);  // of points with different X

// Where the line meets the side line, or the end line, on the side of `to`. A line that runs along it gives `to`.
FPVector2 GetHorizontalIntersectionWithPlayfield(Frame& f, FPVector2 from, FPVector2 to);
FPVector2 GetVerticalIntersectionWithPlayfield(Frame& f, FPVector2 from, FPVector2 to);

}  // namespace Kalvon::ZarnVorda
