#pragma once
// Keeps the units' stances right and leads them through the steps of their animations.

#include "sim/schema/systems.h"

namespace Kalvon::ZarnVorda {

class UnitAnimatorSystem : public MatchSystem {
 public:
  void Update(Frame& f) override;
  void OnEntityCreated(Frame& f, Entity& entity) override;
  void OnEntityDestroy(Frame& f, Entity& entity) override;
};

}  // namespace Kalvon::ZarnVorda
