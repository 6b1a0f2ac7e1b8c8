#pragma once
// Moves units and ball, and turns the units.

#include "sim/schema/systems.h"

namespace Kalvon::ZarnVorda {

class MovementSystem : public MatchSystem {
 public:
  void Update(Frame& f) override;
};

}  // namespace Kalvon::ZarnVorda
