#pragma once
// States of behaviours that no unit runs or waits for: nobody would ever destroy them.

#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

inline int LostStates(Frame& f) {
  int lost = 0;
  f.Each<>([&](Entity& state) {
    if (state.Ref().type < MoveToUnitState::Type || state.Ref().type > KnockDownState::Type) return;
    bool used = false;
    for (ZarnUnit& unit : f.All<ZarnUnit>()) {
      used |= unit.behaviourController.behaviourState == state.Ref() || unit.lockBehaviourState == state.Ref();
    }
    if (!used) ++lost;
  });
  return lost;
}

}  // namespace Kalvon::ZarnVorda
