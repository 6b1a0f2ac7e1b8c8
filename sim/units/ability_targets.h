#pragma once
// Whom a special ability works on.

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "sim/rules/list_of_units.h"
#include "sim/schema/enumerations.h"

namespace Kalvon::ZarnVorda {

// Names that stand for single units ("Self", "Coverage") add up. As soon as one stands for a kind of units ("Team",
// "QBs", an archetype), only units that are of every kind are targets:
// "Team" and "QBs" are the team's own quarterbacks.
class SpecialAbilityTargets {
 public:
  bool AddTarget(std::string_view name);  // false, and an error in the log, for an unknown name
  ListOfUnits GetTargets(Frame& f, const ZarnUnit& source) const;

 private:
  enum class Single { Self, BallCarrier, Coverage, All };
  struct TeamFilter {
    bool own;
    bool ignoreFreeUnits;
  };
  static void AddSingle(Frame& f, const ZarnUnit& source, Single single, ListOfUnits& units);
  bool HasFilter() const { return !m_teams.empty() || !m_positions.empty() || !m_archetypes.empty(); }
  bool Passes(Frame& f, const ZarnUnit& source, const ZarnUnit& unit) const;

  std::vector<Single> m_singles;
  std::vector<TeamFilter> m_teams;
  std::vector<ZarnPosition> m_positions;  // one of them
  std::vector<std::string> m_archetypes;  // one of them
};

}  // namespace Kalvon::ZarnVorda
