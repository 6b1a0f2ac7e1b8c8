#pragma once
// A team's coach: places the units before a play, calls the play and gives the units their opponents.

#include "platform/simulation/collections.h"
#include "platform/simulation/entity.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct Coach : EntityOf<Coach, 85, 2> {
  PlayType playType;
  PlayType forcedPlay;  // chosen by the player or by the card dropped last
  bool isPlayingOffense;
  bool isTeam1;  // attacks towards growing Z
  FixedArray<std::int32_t, 10> unitsInFieldArea;
  EntityRefOf<Team> team;
  EntityRefOf<ZarnUnit> playTargetUnit;
  EntityRefOf<ZarnUnit> lastPlayedUnit;
  EntityRefOf<ZarnUnit> closestBlockerToCarrier;
  EntityRefOf<ZarnUnit> closestTacklerToCarrier;
  FixedArray<EntityRefOf<ZarnUnit>, 40> unassignedTargets;
  FixedArray<EntityRefOf<ZarnUnit>, 10> linemen;
  using C = Coach;
  using Fields = FieldList<&C::playType, &C::forcedPlay, &C::isPlayingOffense, &C::isTeam1, &C::unitsInFieldArea,
                           &C::team, &C::playTargetUnit, &C::lastPlayedUnit, &C::closestBlockerToCarrier,
                           &C::closestTacklerToCarrier, &C::unassignedTargets, &C::linemen>;
};

}  // namespace Kalvon::ZarnVorda
