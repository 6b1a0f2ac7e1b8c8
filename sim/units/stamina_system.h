#pragma once
// Tires the units while the ball is in play.

#include "sim/schema/systems.h"

namespace Kalvon::ZarnVorda {

class StaminaSystem : public MatchSystem {
 public:
  void Update(Frame& f) override;
};

}  // namespace Kalvon::ZarnVorda
