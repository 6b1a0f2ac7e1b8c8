#pragma once
// Ends the units' buffs when their time has come.

#include "sim/schema/systems.h"

namespace Kalvon::ZarnVorda {

class BuffSystem : public MatchSystem {
 public:
  void Update(Frame& f) override;
  void OnEntityDestroy(Frame& f, Entity& entity) override;
};

}  // namespace Kalvon::ZarnVorda
