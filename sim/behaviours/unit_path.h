#pragma once
// The way of a unit that looks for one around the others.

#include <cstdint>

#include "platform/simulation/entity.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

class Astar;

struct UnitPath {
  FP minYPosition;  // line that the unit does not fall back behind; FPMax while there is none
  std::uint8_t state;
  FPVector2 previousDirection;
  FPVector2 movementDirection;  // where to go now
  std::uint8_t framesOnSameDirection;
  bool toTheLeft;
  using Fields = FieldList<&UnitPath::minYPosition, &UnitPath::state, &UnitPath::previousDirection,
                           &UnitPath::movementDirection, &UnitPath::framesOnSameDirection, &UnitPath::toTheLeft>;

  void Reset();
  void CalculatePathToTarget(Frame& f, Astar& astar, const ZarnUnit& unit, FPVector2 targetPosition,
                             bool walkBackwards);
  void LimitBackwards(Frame& f, Astar& astar, const ZarnUnit& unit);
};

}  // namespace Kalvon::ZarnVorda
