/*
 * Builds ability assets from rows of the title data and steps them tick by tick for the units that
 * carry them. Update is const: what changes lies in the SpecialAbilityState handed to it, so
 * several units can share one asset. A state goes from waiting, through met conditions and the
 * landing of its unit, to active and back, and subclasses add their effect in the On... hooks
 * along the way. Load has to come first, as it fills the conditions, targets and duration that the
 * ticks rely on.
 */
#include "sim/units/special_ability.h"

#include "sim/schema/frame.h"
#include "sim/schema/named_asset.h"
#include "sim/units/ability_effects.h"
#include "sim/units/args_parser.h"
#include "sim/units/sheet_rows.h"

namespace Kalvon::ZarnVorda {

// ---- Loading

void SpecialAbility::Load(const base::Value& row) {
  const std::string id = RequiredText(row, "id");
  guid = GuidOfRow("ability_", id);
  LoadBuff(row["buff"]);
  if (!row["targets"].IsMap()) throw UnusableRow("Target not found for the Special Ability {}", id);
  for (const auto& [key, name] : row["targets"].Entries()) m_targets.AddTarget(name.As<std::string>().value_or(""));
  LoadActivateConditions(id, row["activateConditions"]);
  LoadDuration(id, row["duration"]);
  // Comes last so that a subclass finds the buff, targets, conditions and duration already in
  // place.
  OnLoad(ArgsParser::GetClassArguments(row["type"]["args"]));
}

void SpecialAbility::LoadBuff(const base::Value& buff) {
  const base::Value& end = buff["buffEndCondition"];
  m_buff = {RequiredText(buff, "name"), HundredthsOf(buff, "buffMagnitude"), RequiredText(end, "type"),
            ArgsParser::GetClassArguments(end["args"])};
}

void SpecialAbility::LoadActivateConditions(std::string_view id, const base::Value& conditions) {
  for (const auto& [key, condition] : conditions.Entries()) {
    const std::string type = RequiredText(condition, "type");
    // An unknown condition is left out without rejecting the row, and the remaining ones alone
    // decide.
    if (auto isMet = MakeAbilityCondition(type, ArgsParser::GetClassArguments(condition["args"]))) {
      m_activateConditions.push_back(std::move(isMet));
    } else {
      base::Logger::LogError("Activate Condition of type {} not found for the Special Ability {}", type, id);
    }
  }
}

// "Default" leaves m_duration empty, so no timer ends the ability. Any type besides the two
// rejects the row.
void SpecialAbility::LoadDuration(std::string_view id, const base::Value& duration) {
  if (!duration.IsMap()) throw UnusableRow("Can't found duration for special Ability {}", id);
  const std::string type = RequiredText(duration, "type");
  if (type == "Time") {
    m_duration = ArgsParser::GetIntValue(0, ArgsParser::GetClassArguments(duration["args"]));  // whole seconds
  } else if (type != "Default") {
    throw UnusableRow("Duration of type {} not found for the Special Ability {}", type, id);
  }
}

std::vector<std::shared_ptr<Asset>> CreateSpecialAbilities(const base::Value& titleData) {
  std::vector<std::shared_ptr<Asset>> abilities;
  ForEachGoodRow(titleData, "specialAbilities", [&](const base::Value& row) {
    const std::string type = RequiredText(row["type"], "name");
    std::shared_ptr<SpecialAbility> ability = MakeAbilityEffect(type);
    if (!ability) {
      throw UnusableRow("Can't create special ability {} the class {} can't be found ",
                        row["id"].As<std::string>().value_or(""), type);
    }
    ability->Load(row);
    // Reached only if Load did not throw, so a half-loaded ability never gets into the list.
    abilities.push_back(std::move(ability));
  });
  return abilities;
}

// ---- Every tick

void SpecialAbility::Update(Frame& f, ZarnUnit& unit, SpecialAbilityState& state) const {
  const GamePhase phase = f.GetGameData().currentState.gamePhase;
  // Stands before the next check, which also returns on a dead ball and would leave the ability
  // active.
  if (phase == GamePhase::DeadBall && state.activated) return Deactivate(f, unit, state);
  if (phase == GamePhase::Setup || phase == GamePhase::DeadBall || state.completed) return;

  if (state.activated) {
    // Activated at 12 with a duration of 5, the ability ends in the first tick at 17 or later,
    // without an OnUpdate in that tick.
    if (m_duration && f.Globals().simulationTime - state.activationTime >= *m_duration) {
      return Deactivate(f, unit, state);
    }
  } else if (unit.HasATeam()) {
    // Once met, the conditions need not hold until the unit has landed.
    if (!state.conditionsMet) {
      state.conditionsMet = std::all_of(m_activateConditions.begin(), m_activateConditions.end(),
                                        [&](const AbilityCondition& isMet) { return isMet(f, unit, state); });
    }
    if (state.conditionsMet && unit.deployed) Activate(f, unit, state);
  }
  // Asked again because the state may have changed above: a fresh activation gets its first
  // OnUpdate in the same tick, unless OnActivate has already ended it.
  if (state.activated) OnUpdate(f, unit, state);
}

void SpecialAbility::Activate(Frame& f, ZarnUnit& unit, SpecialAbilityState& state) const {
  state.activated = true;
  ++state.numberOfActivations;
  state.activationTime = f.Globals().simulationTime;
  // The hook sees the state as already active, with a count of 1 the first time.
  OnActivate(f, unit, state);
  f.Raise<EventActivateSpecialAbility>(state.specialAbilityAsset, unit.Ref());
}

void SpecialAbility::Deactivate(Frame& f, ZarnUnit& unit, SpecialAbilityState& state) const {
  // Runs before the flags are cleared, so the hook still sees an active state. Afterwards the
  // conditions must be met anew for another activation.
  OnDeactivate(f, unit, state);
  state.activated = false;
  state.conditionsMet = false;
  f.Raise<EventDeactivateSpecialAbility>(state.specialAbilityAsset, unit.Ref());
}

}  // namespace Kalvon::ZarnVorda
