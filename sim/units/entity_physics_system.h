#pragma once
// Pushes apart the units that stand too close to each other.

#include "sim/schema/systems.h"

namespace Kalvon::ZarnVorda {

class EntityPhysicsSystem : public MatchSystem {
 public:
  void Update(Frame& f) override;
};

}  // namespace Kalvon::ZarnVorda
