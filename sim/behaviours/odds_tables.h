#pragma once
// How likely each outcome of a contest is: the match type's tables, and how single archetypes bend them.

#include <array>
#include <string_view>

#include "sim/positions/archetype_table.h"
#include "sim/rules/list_of_units.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct Rating {
  FP rating;  // of 100
  bool favorsOffense = true;
};

// The outcomes of one contest in the order of the draw. What they leave of 100 is the chance that none of them happens.
class RatingsList : public FixedList<Rating, 4> {
 public:
  void ApplyModifier(int index, FP modifier);  // the other outcomes make room, or fill the gap
};

enum class Interaction {
  BlockStruggle,   // blocker overpowers, re-engages; target disengages, overpowers
  Deception,       // success
  Knockdown,       // failed
  Sack,            // evaded
  SackResult,      // grounded, fumble
  Tackle,          // dodged, fumble
  TackleStrength,  // broken, fumble
  TackleStruggle,  // runner wins
  Pass,            // incomplete, interception
};

// How a defender of one archetype bends single outcomes. A factor below 0 changes nothing.
struct InteractionOddsModifiers {
  InteractionOddsModifiers() = default;
  explicit InteractionOddsModifiers(const base::Value& row);

  FP interceptionModDef = -1;
  FP fumbleAgilityModDef = -1;
  FP fumbleStrengthModDef = -1;
  FP knockdownFailedModDef = -1;
};

class InteractionOddsData : public ArchetypeTable<InteractionOddsModifiers> {
 public:
  static constexpr std::string_view SheetName = "interactionsOdds";
  explicit InteractionOddsData(const base::Value& gameData) : ArchetypeTable(gameData, SheetName) {}

  // The match type's table for this contest, as the defender bends it.
  RatingsList GetInteractionOdds(Frame& f, Interaction interaction, const ZarnUnit* defender) const;
};

// The tables of one match type: a row of "matchTypesBaseOdds".
class UnitInteractionsOdds {
 public:
  explicit UnitInteractionsOdds(const base::Value& row);

  RatingsList GetInteractionOdds(Frame& f, Interaction interaction) const;

 private:
  std::array<RatingsList, 9> m_interactions;  // by Interaction; bullet passes
  std::array<RatingsList, 9> m_kickoffInteractions;
  RatingsList m_lobPass, m_hailMaryPass;
};

}  // namespace Kalvon::ZarnVorda
