#pragma once

#include "sim/schema/systems.h"

namespace Kalvon::ZarnVorda {

// Pushes apart the units that stand too close to each other.
class EntityPhysicsSystem : public MatchSystem {
 public:
  void Update(Frame& f) override;
};

}  // namespace Kalvon::ZarnVorda
