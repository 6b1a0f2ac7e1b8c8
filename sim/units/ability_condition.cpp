/*
 * Turns the name and arguments of an ability's condition into a predicate that can be asked again
 * and again. MakeAbilityCondition finds the name in the Conditions table and calls its factory,
 * which parses the arguments once. The returned function holds only the parsed values, so the
 * argument span needn't outlive the call. Everything else is read from the frame, the unit and the
 * ability state at the moment of asking. The conditions about recent happenings read the globals'
 * specialAbilitySystemState and so depend on what is recorded there.
 */
#include "sim/units/ability_condition.h"

#include "platform/base/logger.h"
#include "sim/schema/frame.h"
#include "sim/units/ability_targets.h"
#include "sim/units/args_parser.h"

namespace Kalvon::ZarnVorda {
namespace {

using Args = std::span<const base::Value>;
using Ability = SpecialAbilityState;

// Distances and times share this scale of 100, whereas points, downs and counts are read as whole
// numbers with GetIntValue.
FP Hundredths(Args args, std::size_t index = 0) { return ArgsParser::GetFPValue(100, index, args); }

// ---- Where the unit stands

AbilityCondition CloseToLoS(Args args) {
  // The limit is inclusive here and in the two goal conditions, unlike in UnitProximity.
  return [yards = Hundredths(args)](Frame& f, const ZarnUnit& unit, const Ability&) {
    return f.FieldUnitsToYards(unit.DistanceFromLoS(f)) <= yards;
  };
}
AbilityCondition CloseToOpponentGoal(Args args) {
  return [yards = Hundredths(args)](Frame& f, const ZarnUnit& unit, const Ability&) {
    return f.FieldUnitsToYards(unit.DistanceFromOpponentGoal(f)) <= yards;
  };
}
AbilityCondition CloseToOwnGoal(Args args) {
  return [yards = Hundredths(args)](Frame& f, const ZarnUnit& unit, const Ability&) {
    return f.FieldUnitsToYards(unit.DistanceFromGoal(f)) <= yards;
  };
}
AbilityCondition LeaveThePocket(Args) {
  return [](Frame& f, const ZarnUnit& unit, const Ability&) { return unit.IsOutsidePocket(f); };
}

// ---- Clock and score

AbilityCondition TimeRemaining(Args args) {
  return [seconds = Hundredths(args)](Frame& f, const ZarnUnit&, const Ability&) {
    return f.GetTimer()->value <= seconds;
  };
}
AbilityCondition HalfTimeRemaining(Args args) {
  return [seconds = Hundredths(args)](Frame& f, const ZarnUnit&, const Ability&) {
    FP left = f.GetTimer()->value;
    // The timer runs through both halves, so before half-time the second half's share is taken
    // off. With a match time of 180 and the timer at 100, the first half has 100 - 90 = 10 left;
    // after half-time a timer of 10 counts as it is. Should the timer drop below the half before
    // the flag is set, the result is negative and meets any limit from 0 up.
    if (!f.GetGameData().currentState.halfTimeActivated) {
      left -= f.GetDebugConfig()->fields.matchTimeOverride * FP_0_50;
    }
    return left <= seconds;
  };
}

// Signed from the view of the unit's team: at 7 to 10 it is -3, which meets LosingBy 3 but not
// LosingBy 4. A tie gives 0 and meets both LosingBy 0 and WinningBy 0.
int Lead(Frame& f, const ZarnUnit& unit) {
  return f.Get(unit.team)->score - f.Get(f.GetGameData().GetOpponentTeam(unit.team))->score;
}
AbilityCondition LosingBy(Args args) {
  return [points = ArgsParser::GetIntValue(0, args)](Frame& f, const ZarnUnit& unit, const Ability&) {
    return -Lead(f, unit) >= points;
  };
}
AbilityCondition WinningBy(Args args) {
  return [points = ArgsParser::GetIntValue(0, args)](Frame& f, const ZarnUnit& unit, const Ability&) {
    return Lead(f, unit) >= points;
  };
}

AbilityCondition OnDownAfterPlay(Args args) {
  return [downs = ArgsParser::GetIntValue(0, args)](Frame& f, const ZarnUnit& unit, const Ability&) {
    // An exact match, not a minimum: a unit played on down 2 with argument 1 qualifies on down 3
    // and no longer on down 4.
    return f.GetGameData().currentState.downs == unit.playedOnDown + downs;
  };
}
AbilityCondition NumberOfActivations(Args args) {
  return [count = ArgsParser::GetIntValue(0, args)](Frame&, const ZarnUnit&, const Ability& ability) {
    // Strictly less, so a count of 1 holds while there have been no activations and fails from the
    // first one on.
    return ability.numberOfActivations < count;
  };
}

// ---- Other units

// Pairs of a target's name and how many of it there must be.
AbilityCondition NumberOfUnits(Args args) {
  std::vector<std::pair<SpecialAbilityTargets, int>> counts;
  // Each pair gets its own SpecialAbilityTargets, so the filters of one don't narrow another.
  for (std::size_t i = 0; i < args.size(); i += 2) {
    SpecialAbilityTargets targets;
    // AddTarget has logged the unknown name. The pair is dropped with its count and demands
    // nothing; if no pair is left, all_of over the empty list is true.
    if (!targets.AddTarget(ArgsParser::GetStringValue(i, args))) continue;
    counts.emplace_back(std::move(targets), ArgsParser::GetIntValue(i + 1, args));
  }
  return [counts = std::move(counts)](Frame& f, const ZarnUnit& unit, const Ability&) {
    // Every pair must be met, and each count is a minimum: 2 is met by three units as well. The
    // targets are looked up anew on each call.
    return std::all_of(counts.begin(), counts.end(),
                       [&](const auto& entry) { return entry.first.GetTargets(f, unit).Count() >= entry.second; });
  };
}

AbilityCondition UnitProximity(Args args) {
  SpecialAbilityTargets targets;
  // An argument that isn't a string gives no name here; that is logged, and a condition is still
  // returned.
  const std::optional<std::string> name = args.empty() ? std::string() : args[0].As<std::string>();
  if (name) {
    targets.AddTarget(*name);
  } else {
    base::Logger::LogError("target not found on UnitProximityCondition");
  }
  return [targets = std::move(targets), yards = Hundredths(args, 1)](Frame& f, const ZarnUnit& unit, const Ability&) {
    for (EntityRefOf<ZarnUnit> other : targets.GetTargets(f, unit)) {
      // One target near enough will do. The comparison is strict, so a unit exactly at the limit
      // doesn't count.
      if (f.FieldUnitsToYards(unit.DistanceFromUnit(*f.Get(other))) < yards) return true;
    }
    // Also the answer when the target list is empty.
    return false;
  };
}

// ---- The unit itself, now

AbilityCondition None(Args) {
  return [](Frame&, const ZarnUnit&, const Ability&) { return true; };
}
AbilityCondition OnExhaust(Args) {
  // Being exhausted is the same as IsDead here.
  return [](Frame&, const ZarnUnit& unit, const Ability&) { return unit.IsDead(); };
}
AbilityCondition OnBallRunner(Args) {
  return [](Frame& f, const ZarnUnit& unit, const Ability&) { return unit.IsBallRunner(f); };
}

// ---- What has just happened

template <bool (*Happened)(const SpecialAbilitySystemState&, EntityRefOf<ZarnUnit>)>
AbilityCondition Signal(Args) {
  // Happened is a template argument, so the lambda captures nothing and this one factory fits the
  // table's function pointer type for each of the signals.
  return [](Frame& f, const ZarnUnit& unit, const Ability&) {
    return Happened(f.Globals().specialAbilitySystemState, unit.Ref());
  };
}

using State = SpecialAbilitySystemState;
using Unit = EntityRefOf<ZarnUnit>;

// Ignores the unit: the snap counts for whoever asks.
bool OnSnap(const State& state, Unit) { return state.onSnap; }
bool OnPassThrown(const State& state, Unit unit) {
  // Holds for the thrower only, and only if the pass has a target.
  return state.onPassThrown.qb == unit && !state.onPassThrown.target.IsNone();
}
bool OnCatch(const State& state, Unit unit) {
  // With an interceptor recorded the pass doesn't count as a catch for the catcher.
  return state.onCatch.interceptor.IsNone() && state.onCatch.catcher == unit;
}
bool OnHandoff(const State& state, Unit unit) { return state.onHandOff == unit; }
bool OnBreakTackle(const State& state, Unit unit) { return state.onBrokenTackle.tackled == unit; }
bool OnPlayCard(const State& state, Unit unit) { return state.UnitWasPlayed(unit); }

struct NamedCondition {
  std::string_view name;
  AbilityCondition (*make)(Args);
};

// The names are what ability data refers to. They are compared exactly, including case, and the
// first match wins.
constexpr NamedCondition Conditions[] = {
    {"None", None},
    {"CloseToLoS", CloseToLoS},
    {"CloseToOpponentGoal", CloseToOpponentGoal},
    {"CloseToOwnGoal", CloseToOwnGoal},
    {"TimeRemaining", TimeRemaining},
    {"HalfTimeRemaining", HalfTimeRemaining},
    {"LosingBy", LosingBy},
    {"WinningBy", WinningBy},
    {"OnDownAfterPlay", OnDownAfterPlay},
    {"NumberOfActivations", NumberOfActivations},
    {"NumberOfUnits", NumberOfUnits},
    {"UnitProximity", UnitProximity},
    {"LeaveThePocket", LeaveThePocket},
    {"OnExhaust", OnExhaust},
    {"OnBallRunner", OnBallRunner},
    {"OnSnap", Signal<OnSnap>},
    {"OnPassThrown", Signal<OnPassThrown>},
    {"OnCatch", Signal<OnCatch>},
    {"OnHandoff", Signal<OnHandoff>},
    {"OnBreakTackle", Signal<OnBreakTackle>},
    {"OnPlayCard", Signal<OnPlayCard>},
};

}  // namespace

// Test the result before calling it: an empty std::function throws when called.
AbilityCondition MakeAbilityCondition(std::string_view type, Args args) {
  for (const NamedCondition& condition : Conditions) {
    if (condition.name == type) return condition.make(args);
  }
  return {};
}

}  // namespace Kalvon::ZarnVorda
