#pragma once
// Man coverage.

#include <optional>

#include "platform/simulation/fixed_point.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

// Sets the unit on a man; none changes nothing. A cover that runs already goes on: with the same man it keeps its
// marks, with another one it drops them. Without an offset it keeps the one it has.
void CoverUnit(Frame& f, ZarnUnit& unit, const ZarnUnit* target, std::optional<FP> targetPositionOffset = {});

// The unit covers a man, whether or not it has come near enough to mark him.
bool IsMarking(const ZarnUnit& unit);

}  // namespace Kalvon::ZarnVorda
