#pragma once
// Whether the match runs, is paused, goes into overtime or is over.

#include "platform/simulation/entity.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct ZarnMatchState : EntityOf<ZarnMatchState, 47, 1> {
  MatchState matchState;
  bool matchFinished;
  bool matchTimeWasPaused;
  bool paused;
  bool canBePaused;
  FP time;  // seconds spent in a state that waits
  bool overtimePlayed;
  using M = ZarnMatchState;
  using Fields = FieldList<&M::matchState, &M::matchFinished, &M::matchTimeWasPaused, &M::paused, &M::canBePaused,
                           &M::time, &M::overtimePlayed>;
};

}  // namespace Kalvon::ZarnVorda
