#pragma once
// Picking one unit out of many by where it stands.

#include "sim/units/unit_search.h"

namespace Kalvon::ZarnVorda {

template <class Test>
ListOfUnits GetOpponents(Frame& f, const ZarnUnit& unit, Test passes) {
  const EntityRefOf<Team> team = f.GetGameData().GetOpponentTeam(unit.team);
  return FindUnits(f, [&](const ZarnUnit& other) { return other.team == team && passes(other); });
}

ZarnUnit* GetClosestOponent(Frame& f, const ZarnUnit& unit);  // in whatever state he is

// Units that have left the match do not count.
ZarnUnit* GetMostOpenUnit(Frame& f, const ListOfUnits& units);  // the one whose closest opponent is farthest away
ListOfUnits GetHeighestLevelUnits(Frame& f, const ListOfUnits& units);
FPVector2 GetUnitsCenter(Frame& f, const ListOfUnits& units);  // the origin without units

}  // namespace Kalvon::ZarnVorda
