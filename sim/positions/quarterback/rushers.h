/*
 * Collects the opponents of a unit that pass a test supplied by the caller.
 */
#pragma once
// The opponents whom a quarterback watches.

#include "sim/rules/list_of_units.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

ListOfUnits GetTacklersNearPocket(Frame& f, const ZarnUnit& unit);

template <class Test>
ListOfUnits GetOpponents(Frame& f, const ZarnUnit& unit, Test passes) {
  // Looked up once, before the loop. The test runs only on units of this team, so it need not
  // check the side itself.
  const EntityRefOf<Team> team = f.GetGameData().GetOpponentTeam(unit.team);
  ListOfUnits opponents;
  for (ZarnUnit& other : f.All<ZarnUnit>()) {
    if (other.team == team && passes(other)) opponents.Add(other.Ref());
  }
  return opponents;
}

}  // namespace Kalvon::ZarnVorda
