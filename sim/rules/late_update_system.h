#pragma once
// After all movement: keeps the units on the field, then lets units and ball look at where everybody stands now.

#include "sim/schema/systems.h"

namespace Kalvon::ZarnVorda {

class LateUpdateSystem : public MatchSystem {
 public:
  void Update(Frame& f) override;
};

}  // namespace Kalvon::ZarnVorda
