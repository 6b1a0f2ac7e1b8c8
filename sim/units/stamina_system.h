#pragma once

#include "sim/schema/systems.h"

namespace Kalvon::ZarnVorda {

// Tires the units while the ball is in play.
class StaminaSystem : public MatchSystem {
 public:
  void Update(Frame& f) override;
};

}  // namespace Kalvon::ZarnVorda
