/*
 * Reads one match type's row of the game data into plain fields, together with the odds, the extra
 * rules and the growth factors that go with it. Reading happens in the constructors; afterwards
 * the objects just answer lookups. Missing numbers, flags and texts fall back to 0, false or
 * empty, and an unknown rule is logged and skipped, but game data without a single row of odds end
 * in an exception.
 */
#include "sim/rules/match_type.h"

#include <fmt/format.h>

#include "platform/simulation/collections.h"
#include "platform/simulation/log.h"
#include "sim/behaviours/odds_tables.h"
#include "sim/schema/json_utils.h"
#include "sim/units/args_parser.h"
#include "sim/units/unit_spawn_system.h"

namespace Kalvon::ZarnVorda {
namespace {

// A key that is missing and a key that holds 0 give the same result, so a row cannot tell "not
// set" from 0.
int WholeOf(const base::Value& row, std::string_view key) { return row[key].As<int>().value_or(0); }
bool TruthOf(const base::Value& row, std::string_view key) { return row[key].As<bool>().value_or(false); }
std::string TextOf(const base::Value& row, std::string_view key) { return row[key].As<std::string>().value_or(""); }

}  // namespace

// The radius is written in tenths: 15 in the data becomes 1.5. The points for a forced win come
// from the general parameters and not from the match type's row.
MatchTypeData::MatchTypeData(const base::Value& titleData, const base::Value& matchType)
    : matchTypeId(TextOf(matchType, "id")),
      offenseStartScore(WholeOf(matchType, "offenseStartScore")),
      defenseStartScore(WholeOf(matchType, "defenseStartScore")),
      skipKickoff(TruthOf(matchType, "skipKickoff")),
      lineStartYard(WholeOf(matchType, "lineStartYard")),
      startTime(WholeOf(matchType, "startTime")),
      enableManaSpeedUp(TruthOf(matchType, "enableManaSpeedUp")),
      showLastSecondsUI(TruthOf(matchType, "showLastSecondsUI")),
      timeout(WholeOf(matchType, "timeout")),
      throwReceiverInterceptorsRadius(FP(WholeOf(matchType, "throwReceiverInterceptorsRadius")) / 10),
      presnapFreeUnitsOCategory(TextOf(matchType, "presnapFreeUnitsOCategory")),
      presnapFreeUnitsDCategory(TextOf(matchType, "presnapFreeUnitsDCategory")),
      enablePassReaction(TruthOf(matchType, "enablePassReaction")),
      pointsForForceWin(titleData["generalParameters"]["pointsForForceWin"].As<int>().value_or(50)) {
  enum class MatchMode { Offline, Online, Replay };
  online = base::ParseEnum<MatchMode>(base::TextOf(matchType["mode"]), true) == MatchMode::Online;
  // A fixed level goes before a maximum: fixed 5 and maximum 9 give 5, fixed 0 and maximum 9 give
  // 9.
  highestCardLevel = base::IntOf(matchType["fixedCardLevel"]).value_or(0);
  if (highestCardLevel == 0) highestCardLevel = base::IntOf(matchType["maxCardLevel"]).value_or(0);

  PossessionStart possession{};
  // Without this key the optional stays empty, which differs from holding the enumeration's first
  // value.
  if (base::TryGetEnum(matchType, "team0InitialPossession", possession, base::EOnNotFound::Nothing)) {
    team0InitialPossession = possession;
  }
  InitInteractionOdds(titleData);
}

// Defined here because the header merely declares UnitInteractionsOdds, and unique_ptr needs the
// complete type to delete it.
MatchTypeData::~MatchTypeData() = default;

// A match type without odds of its own plays by the first ones: without any, the first contest would have no answer.
void MatchTypeData::InitInteractionOdds(const base::Value& titleData) {
  const auto& rows = titleData["matchTypesBaseOdds"].Items();
  auto row = std::find_if(rows.begin(), rows.end(), [&](const base::Value& odds) {
    return odds["id"].As<std::string_view>() == std::string_view(matchTypeId);
  });
  if (row == rows.end()) {
    if (rows.empty()) throw SimulationError("The game data have no odds");
    SimulationLog().Error(fmt::format("Match type {} has no odds", matchTypeId));
    row = rows.begin();
  }
  // InteractionsOdds() dereferences this pointer unchecked; every way out of this method either
  // sets it or throws.
  m_odds = std::make_unique<UnitInteractionsOdds>(*row);
}

// ---- Rules

void DownsToChangePossessionRule::Load(std::span<const base::Value> args) {
  numberOfDowns = ArgsParser::GetIntValue(0, args);
}

void ExhaustedMagnitudeRule::Load(std::span<const base::Value> args) {
  magnitude = ArgsParser::GetFPValue(100, 0, args);
}

namespace {

// Tries the types in turn and stops at the first whose TypeName equals the text; no match leaves
// the pointer null. A new rule has to be added to KnownRules to be found.
template <class... Rules>
std::unique_ptr<MatchTypesRule> CreateRule(std::string_view type, TypeList<Rules...>) {
  std::unique_ptr<MatchTypesRule> rule;
  ((type == TypeName<Rules>() && (rule = std::make_unique<Rules>())) || ...);
  return rule;
}

using KnownRules = TypeList<DownsToChangePossessionRule, ExhaustedMagnitudeRule, SpawnUnitsBySecondsRule,
                            SpawnUnitsOnTurnOverRule, SpawnUnitBySecondsOrOnTurnOverRule>;

}  // namespace

// Keeps the rules of all match types, so that GetRule can be asked about another one than the
// current.
MatchTypesRulesData::MatchTypesRulesData(const base::Value& titleData, std::string matchType)
    : m_matchType(std::move(matchType)) {
  base::Value rows;
  base::TryGetList(titleData, "matchTypesRules", rows, base::EOnNotFound::LogError);
  for (const base::Value& row : rows.Items()) {
    std::string type = TextOf(row, "type");
    std::vector<base::Value> args = ArgsParser::GetClassArguments(row["args"]);
    std::vector<Entry>& rules = m_rulesByMatchType[TextOf(row, "matchType")];
    // The first row of a type loads the rule and later ones go to Add, which does nothing unless
    // overridden. Two rows for DownsToChangePossessionRule, 4 and then 3, leave 4.
    auto known = std::find_if(rules.begin(), rules.end(), [&](const Entry& entry) { return entry.type == type; });
    if (known != rules.end()) {
      known->rule->Add(args);
    } else if (auto rule = CreateRule(type, KnownRules{})) {
      rule->Load(args);
      rules.push_back(Entry{std::move(type), std::move(rule)});
    } else {
      SimulationLog().Warning(type + " not supported");
    }
  }
}

MatchTypesRulesData::~MatchTypesRulesData() = default;

// ---- Growth by level

LevelFactorData::LevelFactorData(const base::Value& titleData) {
  // A row's place in the list is its level; the first row is level 1.
  base::Value rows;
  base::TryGetList(titleData, "levelFactor", rows, base::EOnNotFound::LogError);
  for (const base::Value& row : rows.Items()) m_factors.push_back(JsonUtils::GetFloatValue(row, "factor", 100));
}

FP LevelFactorData::Factor(int level) const {
  // This test must come before the clamp, whose upper bound would otherwise be 0 and lie below its
  // lower bound of 1.
  if (m_factors.empty()) return 1;
  // With three factors, level 0 takes index 0, level 2 takes index 1 and level 7 takes index 2.
  return m_factors[static_cast<std::size_t>(std::clamp(level, 1, static_cast<int>(m_factors.size())) - 1)];
}

}  // namespace Kalvon::ZarnVorda
