/*
 * Loads the base chances of each contest from a JSON row and hands them out as lists that the
 * caller may change. InteractionOddsData asks the match type's UnitInteractionsOdds, which chooses
 * a table by pass type or kickoff, and then bends that copy for the defender's archetype. Places
 * in a list carry meaning throughout: the order of Outcomes fixes them, and the draw and the
 * archetype factors rely on them.
 */
#include "sim/behaviours/odds_tables.h"

#include "sim/behaviours/archetypes_data.h"
#include "sim/behaviours/ball.h"
#include "sim/rules/match_type.h"
#include "sim/schema/frame.h"
#include "sim/schema/json_utils.h"
#include "sim/units/unit_attributes.h"

namespace Kalvon::ZarnVorda {
namespace {

// Every outcome in the order of its contest's draw.
struct Outcome {
  Interaction interaction;
  std::string_view key;
  bool favorsOffense;
};
// Moving a row within its contest changes which outcome the fixed indices in GetInteractionOdds
// bend. A contest has room for four outcomes, which BlockStruggle already uses up.
constexpr Outcome Outcomes[] = {
    {Interaction::BlockStruggle, "block_blockerOverpower", true},
    {Interaction::BlockStruggle, "block_blockerReengage", true},
    {Interaction::BlockStruggle, "block_targetDisengage", false},
    {Interaction::BlockStruggle, "block_targetOverpowers", false},
    {Interaction::Deception, "deception_Success", true},
    {Interaction::Knockdown, "knockDown_failed", true},
    {Interaction::Sack, "sack_Evaded", true},
    {Interaction::SackResult, "sack_QBGrounded", false},
    {Interaction::SackResult, "sack_Fumble", false},
    {Interaction::Tackle, "tackle_agility_dodge", true},
    {Interaction::Tackle, "tackle_agility_fumble", false},
    {Interaction::TackleStrength, "tackle_strength_dodge", true},
    {Interaction::TackleStrength, "tackle_strength_fumble", false},
    {Interaction::TackleStruggle, "tackleStruggle_RunnerWins", true},
    {Interaction::Pass, "pass_Incomplete", false},
    {Interaction::Pass, "pass_Interception", false},
};

RatingsList Load(const base::Value& row, Interaction interaction, std::string_view suffix = {}) {
  RatingsList ratings;
  for (const Outcome& outcome : Outcomes) {
    if (outcome.interaction != interaction) continue;
    // The suffix picks the column: "pass_Interception" with "_Lob" reads "pass_Interception_Lob".
    ratings.Add({JsonUtils::GetFloatValue(row, std::string(outcome.key).append(suffix)), outcome.favorsOffense});
  }
  return ratings;
}

constexpr Interaction KickoffInteractions[] = {Interaction::Tackle, Interaction::TackleStrength,
                                               Interaction::TackleStruggle};

std::size_t IndexOf(Interaction interaction) { return static_cast<std::size_t>(interaction); }

}  // namespace

// Keeps the whole at 100, counting the share for no outcome. With ratings 40 and 20, a factor of
// 1.5 on the first makes 60 and a total of 120, so scaling back gives 50 and about 16.7.
void RatingsList::ApplyModifier(int index, FP modifier) {
  if (index < 0 || index >= Count()) return;
  FP& changed = (*this)[index].rating;
  FP old = changed;
  changed *= modifier;
  FP delta = changed - old;
  FP newTotal = FP(100) + delta;

  if (newTotal > 100) {
    // The changed rating and the implied share for no outcome are scaled down too, not just the
    // others.
    for (Rating& rating : *this) rating.rating = rating.rating / newTotal * 100;
  } else if (FP rest = newTotal - changed; newTotal < 100 && rest != 0) {
    // With ratings 40 and 20, a factor of 0.5 on the first frees 20. The rest is 60, including the
    // 40 for no outcome, so the second rating gets a third of the gain and becomes about 26.7. If
    // the changed rating was 100, the rest is 0 and the freed part goes to no outcome.
    for (Rating& rating : *this) {
      if (&rating.rating != &changed) rating.rating += rating.rating / rest * -delta;
    }
  }
}

InteractionOddsModifiers::InteractionOddsModifiers(const base::Value& row)
    : interceptionModDef(JsonUtils::GetFloatValue(row, "interceptionModDef", 10)),
      fumbleAgilityModDef(JsonUtils::GetFloatValue(row, "fumbleAgilityModDef", 10)),
      fumbleStrengthModDef(JsonUtils::GetFloatValue(row, "fumbleStrengthModDef", 10)),
      knockdownFailedModDef(JsonUtils::GetFloatValue(row, "knockdownFailedModDef", 10)) {}

RatingsList InteractionOddsData::GetInteractionOdds(Frame& f, Interaction interaction, const ZarnUnit* defender) const {
  RatingsList ratings = f.Globals().matchTypeData->InteractionsOdds().GetInteractionOdds(f, interaction);
  const InteractionOddsModifiers* modifiers = defender ? Find(defender->GetAttributes()->Archetype()) : nullptr;
  // Without a defender, or without an entry for his archetype, the match type's odds stand.
  if (!modifiers) return ratings;

  auto bend = [&](int index, FP modifier) {
    // A factor of 0 does count: it rules the outcome out.
    if (modifier >= 0) ratings.ApplyModifier(index, modifier);
  };
  if (interaction == Interaction::Knockdown) bend(0, modifiers->knockdownFailedModDef);
  if (interaction == Interaction::Tackle) bend(1, modifiers->fumbleAgilityModDef);
  if (interaction == Interaction::TackleStrength) bend(1, modifiers->fumbleStrengthModDef);
  if (interaction == Interaction::Pass) bend(1, modifiers->interceptionModDef);
  return ratings;
}

UnitInteractionsOdds::UnitInteractionsOdds(const base::Value& row)
    : m_lobPass(Load(row, Interaction::Pass, "_Lob")), m_hailMaryPass(Load(row, Interaction::Pass, "_HailMary")) {
  // The loop index is cast to Interaction, so the size of the array and the values of the enum
  // must go together.
  for (std::size_t i = 0; i < m_interactions.size(); ++i) m_interactions[i] = Load(row, static_cast<Interaction>(i));
  // Copied first, so that contests without kickoff columns keep their normal odds.
  m_kickoffInteractions = m_interactions;
  for (Interaction interaction : KickoffInteractions) {
    m_kickoffInteractions[IndexOf(interaction)] = Load(row, interaction, "_kickoff");
  }
}

RatingsList UnitInteractionsOdds::GetInteractionOdds(Frame& f, Interaction interaction) const {
  ZarnGameData& game = f.GetGameData();
  // Lob and Hail Mary passes have tables of their own; other passes go on to the general one.
  if (interaction == Interaction::Pass) {
    TransferType pass = game.GetBall(f)->transferType;
    if (pass == TransferType::PassLob) return m_lobPass;
    if (pass == TransferType::PassHailMary) return m_hailMaryPass;
  }
  return (game.OnKickoff() ? m_kickoffInteractions : m_interactions)[IndexOf(interaction)];
}

}  // namespace Kalvon::ZarnVorda
