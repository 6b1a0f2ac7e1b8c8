#pragma once
// What the tests of positions ask of a scene.

#include <gtest/gtest.h>

#include "sim/positions/position.h"
#include "sim/rules/field_areas.h"
#include "support/match_scene.h"

namespace Kalvon::ZarnVorda {

inline void Decide(MatchScene& scene, ZarnUnit& unit) { unit.positionController.Update(scene.f, unit); }

inline std::string_view Runs(const ZarnUnit& unit) {
  const AssetClass* type = unit.GetCurrentBehaviourType();
  return type ? type->name : "none";
}

// What the unit does after its next decision.
inline std::string_view Decision(MatchScene& scene, ZarnUnit& unit) {
  Decide(scene, unit);
  return Runs(unit);
}

template <class State>
State& StateOf(MatchScene& scene, const ZarnUnit& unit) {
  return *scene.f.Get<State>(unit.positionController.positionState);
}

// Where a unit that walks to a point is going.
inline FPVector2 TargetPoint(MatchScene& scene, const ZarnUnit& unit) {
  return scene.f.Get<MoveToPositionState>(unit.behaviourController.behaviourState)->targetPosition;
}

}  // namespace Kalvon::ZarnVorda
