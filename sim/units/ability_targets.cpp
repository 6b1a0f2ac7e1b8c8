/*
 * Turns target names from ability data into the units they mean for a given source unit. AddTarget
 * sorts each name into single targets, team filters, positions or archetypes, and GetTargets
 * evaluates them against the current frame. As soon as there is a filter it starts from all units
 * and removes those that fail Passes. Names are stored, not units, so one object can serve many
 * sources and ticks.
 */
#include "sim/units/ability_targets.h"

#include "platform/base/logger.h"
#include "sim/positions/position_registry.h"
#include "sim/schema/frame.h"
#include "sim/units/unit_attributes.h"

namespace Kalvon::ZarnVorda {
namespace {

using enum ZarnPosition;

struct PositionsName {
  std::string_view name;
  std::vector<ZarnPosition> positions;
};

// A group may cover several positions; "Offense" and "Defense" join those of the single groups.
const PositionsName PositionsNames[] = {
    {"QBs", {OQuarterback}},
    {"RBs", {ORunningBack}},
    {"WRs", {OWideReceiver}},
    {"OLs", {OLine}},
    {"CBs", {DCornerback}},
    {"LBs", {DMiddleLinebacker}},
    {"DLs", {DLine}},
    {"Ss", {DSafety}},
    {"Offense", {OLine, OQuarterback, ORunningBack, OWideReceiver}},
    {"Defense", {DCornerback, DLine, DSafety, DMiddleLinebacker}},
};

template <class T, class U>
bool Contains(const std::vector<T>& items, const U& item) {
  return std::find(items.begin(), items.end(), item) != items.end();
}

}  // namespace

bool SpecialAbilityTargets::AddTarget(std::string_view name) {
  if (auto single = base::EnumOf<Single>(name)) {
    if (!HasFilter()) m_singles.push_back(*single);  // later it could add nobody
    return true;
  }
  if (name == "Team" || name == "NonDefaultTeam" || name == "OpponentTeam" || name == "NonDefaultOpponentTeam") {
    // "Team" gives own and no other demand; "NonDefaultOpponentTeam" gives the other team without
    // its free units.
    m_teams.push_back({!name.ends_with("OpponentTeam"), name.starts_with("NonDefault")});
    return true;
  }
  for (const PositionsName& group : PositionsNames) {
    if (group.name != name) continue;
    m_positions.insert(m_positions.end(), group.positions.begin(), group.positions.end());
    return true;
  }
  if (IsPositionName(name)) {
    m_archetypes.emplace_back(name);
    return true;
  }
  // Nothing has been stored at this point, so the object stays as it was and the caller decides
  // what a false result means.
  base::Logger::LogError("Can't create target {}", name);
  return false;
}

ListOfUnits SpecialAbilityTargets::GetTargets(Frame& f, const ZarnUnit& source) const {
  ListOfUnits units;
  for (Single single : m_singles) AddSingle(f, source, single, units);
  // The filter goes over the singles too, so it alone decides: "Self" followed by "DLs" gives the
  // units in the DLine position, with the source among them only if it is one.
  if (HasFilter()) {
    units.LoadWithAllUnits(f);
    units.RemoveIf([&](EntityRefOf<ZarnUnit> unit) { return !Passes(f, source, *f.Get(unit)); });
  }
  return units;
}

void SpecialAbilityTargets::AddSingle(Frame& f, const ZarnUnit& source, Single single, ListOfUnits& units) {
  switch (single) {
    case Single::Self:
      units.Add(source.Ref());
      break;
    case Single::BallCarrier:
      // Means the source while it carries the ball, not whichever unit has it; otherwise nobody is
      // added.
      if (source.IsBallCarrier(f)) units.Add(source.Ref());
      break;
    case Single::Coverage:
      // The source may have no coverage target, and then the list stays as it is.
      if (const ZarnUnit* target = source.GetCoverageTarget(f)) units.Add(target->Ref());
      break;
    case Single::All:
      units.LoadWithAllUnits(f);
      break;
  }
}

bool SpecialAbilityTargets::Passes(Frame& f, const ZarnUnit& source, const ZarnUnit& unit) const {
  // Team filters must all hold, so "Team" together with "OpponentTeam" leaves nobody.
  for (const TeamFilter& filter : m_teams) {
    if (unit.team != (filter.own ? source.team : f.GetGameData().GetOpponentTeam(source.team))) return false;
    if (filter.ignoreFreeUnits && unit.IsFreeUnit()) return false;
  }
  const UnitAttributes& attributes = *unit.GetAttributes();
  // Within a list one match is enough, but the lists narrow each other: "WRs" and "RBs" accept
  // both positions, and an added archetype keeps only those of them that have it. An empty list
  // demands nothing.
  return (m_positions.empty() || Contains(m_positions, attributes.Role())) &&
         (m_archetypes.empty() || Contains(m_archetypes, attributes.Archetype()));
}

}  // namespace Kalvon::ZarnVorda
