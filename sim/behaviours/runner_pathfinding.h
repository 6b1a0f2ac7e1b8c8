#pragma once
// The ball runner's choice of lane.

#include "platform/simulation/vectors.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda::RunnerPathfinding {

// The point to run to: through the best gap between the opponents ahead, or straight to the goal line. After the first
// time he only turns round for a gap that is much better.
FPVector2 GetNextPoint(Frame& f, const ZarnUnit& runner, bool firstTime);

}  // namespace Kalvon::ZarnVorda::RunnerPathfinding
