#pragma once
// For the host and the presentation only: the match itself never sees a floating-point number.

#include "platform/simulation/fixed_point.h"

namespace simulation {

inline float ToFloat(FP value) { return static_cast<float>(value.raw) * (1.0f / 65536); }
FP FromFloat(float value);         // truncated and saturated; 0 for what is not a number
FP FromFloatChecked(float value);  // the same, but a number that is too large throws SimulationError

}  // namespace simulation
