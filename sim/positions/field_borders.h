#pragma once
// Where a line meets the borders of the field.

#include "platform/simulation/vectors.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

FP GetSlope(FPVector2 point1, FPVector2 point2);  // for points with different x

// The border on the side of the field on which `to` lies. A line that never meets it is logged and gives `to`.
FPVector2 GetHorizontalIntersectionWithPlayfield(Frame& f, FPVector2 from, FPVector2 to);  // a side line
FPVector2 GetVerticalIntersectionWithPlayfield(Frame& f, FPVector2 from, FPVector2 to);    // an end line

}  // namespace Kalvon::ZarnVorda
