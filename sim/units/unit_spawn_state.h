#pragma once
// When each timed spawn of free units last came.

#include "platform/simulation/collections.h"
#include "platform/simulation/entity.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct UnitSpawnSystemState {
  FP internalTime;  // seconds in which free units could have come
  bool spawnTurnOverUnits;
  FixedArray<FP, 10> spawnTimes;  // one per timed entry of the match type's rules, in internal time
  using Fields = FieldList<&UnitSpawnSystemState::internalTime, &UnitSpawnSystemState::spawnTurnOverUnits,
                           &UnitSpawnSystemState::spawnTimes>;
};

}  // namespace Kalvon::ZarnVorda
