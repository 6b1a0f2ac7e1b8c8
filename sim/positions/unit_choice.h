#pragma once
// Picking one unit out of many by where it stands.

#include "sim/rules/list_of_units.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

// The unit nearest to a point of all that pass the test; the first in the match's order on a tie.
template <class Test>
ZarnUnit* FindClosestUnit(Frame& f, FPVector2 position, Test passes) {
  ZarnUnit* closest = nullptr;
  FP shortest;
  for (ZarnUnit& unit : f.All<ZarnUnit>()) {
    if (!passes(unit)) continue;
    const FP distance = Distance(position, unit.GetXZPosition());
    if (closest && distance >= shortest) continue;
    closest = &unit;
    shortest = distance;
  }
  return closest;
}

template <class Test>
ListOfUnits GetOpponents(Frame& f, const ZarnUnit& unit, Test passes) {
  const EntityRefOf<Team> team = f.GetGameData().GetOpponentTeam(unit.team);
  ListOfUnits opponents;
  for (ZarnUnit& other : f.All<ZarnUnit>()) {
    if (other.team == team && passes(other)) opponents.Add(other.Ref());
  }
  return opponents;
}

ZarnUnit* GetClosestOponent(Frame& f, const ZarnUnit& unit);  // in whatever state he is

// Units that have left the match do not count.
ZarnUnit* GetMostOpenUnit(Frame& f, const ListOfUnits& units);  // the one whose closest opponent is farthest away
ListOfUnits GetHeighestLevelUnits(Frame& f, const ListOfUnits& units);
FPVector2 GetUnitsCenter(Frame& f, const ListOfUnits& units);  // the origin without units

}  // namespace Kalvon::ZarnVorda
