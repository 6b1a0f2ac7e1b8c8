#pragma once
// Defensive linemen go for the ball carrier. What tells them apart are their cards' numbers, not what they decide.

#include "sim/positions/defender.h"

namespace Kalvon::ZarnVorda {

class DefensiveLine : public AssetOf<DefensiveLine, Defender> {};

class DefensiveLinePassRusher : public PositionOf<DefensiveLinePassRusher, DefensiveLine, DLPassRusherState> {};
class DefensiveLineRunStopper : public PositionOf<DefensiveLineRunStopper, DefensiveLine, DLRunStopperState> {};
class DefensiveLineFreeUnit : public PositionOf<DefensiveLineFreeUnit, DefensiveLine, DLFreeUnitState> {};

}  // namespace Kalvon::ZarnVorda
