#pragma once

#include "sim/schema/systems.h"

namespace Kalvon::ZarnVorda {

// Moves units and ball, and turns the units.
class MovementSystem : public MatchSystem {
 public:
  void Update(Frame& f) override;
};

}  // namespace Kalvon::ZarnVorda
