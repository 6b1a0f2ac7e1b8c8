#pragma once
// Small questions about the field that many behaviours and positions ask.

#include "platform/simulation/entity.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct TeamGameData;

namespace AIUtil {

// Where a team's own end zone lies: -1, 0 or 1 along the field.
FP GetEndzoneDirection(Frame& f, const TeamGameData& team);
FP GetEndzoneDirection(Frame& f, const ZarnUnit& unit);
FP GetEndzoneDirection(Frame& f, bool offense);

FPVector2 GetBallTarget(Frame& f);                                 // the receiver of a flying ball, else the ball
FP GetSrimmageOffsetY(Frame& f, const ZarnUnit& unit, FP offset);  // positive: on the unit's own side of the line
FP GetScrimmageToEndzoneDistance(Frame& f);                        // left for the offence to go
EntityRefOf<ZarnUnit> GetMostDangerousOffensiveUnit(Frame& f);

void MoveOrStop(Frame& f, ZarnUnit& unit, FPVector2 target);

// Share of its speed at which a unit follows a target that is ahead of it on the way to the goal. Only the closest of
// those who do the same as the unit sprints from afar.
FP GetPursuitSpeedFactor(Frame& f, const ZarnUnit& unit, const ZarnUnit& target);

// On which side of the unit's heading a point lies: -1 left, 1 right, 0 about ahead or behind; dynamic: all between.
FP GetAnimDirection(const ZarnUnit& unit, FPVector2 position, bool dynamicDirection = false);

}  // namespace AIUtil
}  // namespace Kalvon::ZarnVorda
