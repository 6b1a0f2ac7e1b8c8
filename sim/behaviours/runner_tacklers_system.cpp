/*
 * Decides in each tick whether the ball carrier is brought down, held or gets away. While a play
 * is being picked it tries sacks; during the resolution it runs five steps on the runner, from
 * perfect tacklers through jukes at a distance and dodges within reach to the struggle at close
 * quarters. The steps roll odds and pass the result to shared handlers, which lock units, drain
 * stamina and raise events. Tries are marked in each tackler's state, while the struggle timer and
 * the count of broken tackles sit in one controller, which OnInit must create first.
 */
#include "sim/behaviours/runner_tacklers_system.h"

#include <fmt/format.h>

#include "platform/simulation/log.h"
#include "sim/behaviours/archetypes_data.h"
#include "sim/behaviours/behaviours.h"
#include "sim/positions/position.h"
#include "sim/positions/safeties/safeties.h"
#include "sim/rules/attributes_sum.h"
#include "sim/rules/constants_data.h"
#include "sim/rules/match_log.h"
#include "sim/rules/tutorial_rules.h"
#include "sim/schema/frame.h"
#include "sim/units/unit_attributes.h"

namespace Kalvon::ZarnVorda {
namespace {

using Tacklers = FixedList<ZarnUnit*, ZarnUnit::MaxCount>;  // for the moment: units last until the tick ends

// Hands out a reference into the frame, so callers change the timer and the counter in place.
TacklerController& GetFields(Frame& f) {
  for (TacklerController& controller : f.All<TacklerController>()) return controller;
  throw SimulationError("There is no tackler controller");  // the frame came from a changed client
}

void Log(Frame& f, std::string_view text) { Helpers::Log(f, fmt::format("[Tackling] : {}", text)); }

// ---- Who may tackle whom

bool IsAllowedToTackle(const TutorialRules& tutorial, const ZarnUnit& unit) {
  // This check comes before the roles, so a listed role does not help a free unit. An empty role
  // list lets every role tackle.
  if (tutorial.ignoreFreeUnitsInTackle && unit.IsFreeUnit()) return false;
  const auto& roles = tutorial.canTackleBRunnerList;
  return roles.empty() || std::find(roles.begin(), roles.end(), unit.GetAttributes()->Role()) != roles.end();
}

// After a turnover a defender who has not noticed it yet still chases the ball: he does not tackle his own man.
Tacklers GetTacklers(Frame& f, const ZarnUnit& runner, FP radius) {
  const TutorialRules* tutorial = TutorialRules::Current();
  Tacklers tacklers;
  for (ZarnUnit& unit : f.All<ZarnUnit>()) {
    // The behaviour is also what StateOf relies on: a unit that is not in this one need not have a
    // TackleUnitState.
    if (unit.GetCurrentBehaviourType() != &TackleUnitBehaviour::Class || unit.team == runner.team) continue;
    if (unit.IsImmobilized() || !unit.deployed) continue;
    if (!IsWithin(runner.GetXZPosition(), unit.GetXZPosition(), radius)) continue;
    if (!tutorial || IsAllowedToTackle(*tutorial, unit)) tacklers.Add(&unit);
  }
  return tacklers;
}

// Those who wrestle with the runner, on his side or against him.
Tacklers GetStrugglers(Frame& f, const ZarnUnit& runner, bool supporters) {
  Tacklers strugglers;
  for (ZarnUnit& unit : f.All<ZarnUnit>()) {
    // Distance plays no part here: whoever is in the struggling behaviour counts as part of this
    // struggle.
    if (unit.GetCurrentBehaviourType() != &RunStrugglingBehaviour::Class) continue;
    if ((unit.team == runner.team) == supporters) strugglers.Add(&unit);
  }
  return strugglers;
}

// Call this while the unit is still tackling. Once a contest has moved him to another state, it
// may throw.
TackleUnitState& StateOf(Frame& f, const ZarnUnit& tackler) {
  TackleUnitState* state = f.Get<TackleUnitState>(tackler.behaviourController.behaviourState);
  if (!state) throw SimulationError("A tackler has no state");
  return *state;
}

// A tutorial that sets canTackleRunner overrules the runner's own flag in both directions. Without
// a tutorial, or when it leaves the value unset, the flag decides.
bool CanTackleRunner(Frame& f, const ZarnUnit& runner) {
  if (!runner.GetBallRunnerState(f)) return false;
  const TutorialRules* tutorial = TutorialRules::Current();
  return tutorial && tutorial->canTackleRunner ? *tutorial->canTackleRunner : runner.unitTackle.canBeTackled;
}

// Once a struggle has begun the interaction is no longer None, so he cannot juke his way out of
// it.
bool CanRunnerDeceive(Frame& f, const ZarnUnit& runner) {
  const BallRunnerState* state = runner.GetBallRunnerState(f);
  return state && state->tackleInteraction == TackleInteractionType::None && !runner.IsFreeUnit() &&
         runner.positionController.position->CanDeceiveAsBallRunner(f);
}

// ---- Contests

RatingsList GetOdds(Frame& f, Interaction interaction, const ZarnUnit* tackler) {
  return f.Globals().archetypesData->InteractionsData().GetInteractionOdds(f, interaction, tackler);
}

// The more tackles a runner has broken in this play, the smaller his chance to evade the next one.
void DecrementEvadedRating(Frame& f, const ZarnUnit& runner, RatingsList& odds) {
  const int attempts = GetFields(f).tackleAttemptsThisPlay;
  if (attempts == 0) return;
  const int most = runner.GetArchetypeData(f).maxNumberBrokenTacklesPerPlay;
  // With a maximum of 4, one broken tackle leaves 0.75 of the rating, three leave 0.25, and four
  // or more leave nothing. The comparison also guards the division: attempts is at least 1 here,
  // so a maximum of 0 takes the other branch.
  const FP factor = attempts < most ? FP(1) - FP(attempts) / FP(most) : FP(0);
  const FP base = odds[0].rating;
  odds.ApplyModifier(0, factor);
  if (IsLoggingEnabled(f)) {
    Log(f, fmt::format("Tackle Attempts {} -- baseRating: {} -- dec per: {} -- final: {}", attempts, ToString(base),
                       ToString(factor), ToString(base * factor)));
  }
}

// Returns the index of the outcome drawn. In the contests here, 0 means that the runner has won.
int Roll(Frame& f, const RatingsList& odds, const ZarnUnit& runner, UnitAttributeEnum runnerSkill, FP tacklerSkill) {
  return RandomnessData::RollInteractionSuccess(f, odds, runner.GetMutableAttributeValue(runnerSkill), tacklerSkill);
}

bool AttemptToJuke(Frame& f, const ZarnUnit& runner, const ZarnUnit& tackler) {
  RatingsList odds = GetOdds(f, Interaction::Deception, &tackler);
  DecrementEvadedRating(f, runner, odds);
  return Roll(f, odds, runner, UnitAttributeEnum::DeceptionSkill,
              tackler.GetMutableAttributeValue(UnitAttributeEnum::InsightSkill)) == 0;
}

TackleResolutionType AttemptToDodge(Frame& f, const ZarnUnit& runner, const ZarnUnit& tackler) {
  constexpr int Evaded = 0, Fumbled = 1;
  // A struggle is already going on, so the newcomer does not roll. He counts as not dodged and can
  // join in UpdateStrength once he is close enough.
  if (runner.GetBallRunnerState(f)->tackleInteraction == TackleInteractionType::High) {
    return TackleResolutionType::Struggle;
  }

  auto roll = [&](Interaction interaction, UnitAttributeEnum skill) {
    RatingsList odds = GetOdds(f, interaction, &tackler);
    DecrementEvadedRating(f, runner, odds);
    if (f.GetGameData().currentState.fumbleHappended) odds.ApplyModifier(Fumbled, 0);  // one per play
    FP tacklerSkill = tackler.GetMutableAttributeValue(skill);
    if (tackler.IsDefaultSafety()) tacklerSkill = SafetyPrevent::ApplyStatsDebuff(f, tacklerSkill);
    return Roll(f, odds, runner, skill, tacklerSkill);
  };
  // Agility is rolled first, and a fumble there ends the contest before strength is drawn.
  // Otherwise the two results combine: winning both is a clean escape, winning agility alone a
  // plain one, winning strength alone leads to a struggle, and losing both brings him down.
  const int agility = roll(Interaction::Tackle, UnitAttributeEnum::AgilitySkill);
  if (agility == Fumbled) return TackleResolutionType::Fumble;
  const int strength = roll(Interaction::TackleStrength, UnitAttributeEnum::StrengthSkill);
  if (strength == Fumbled) return TackleResolutionType::Fumble;

  if (agility == Evaded) {
    return strength == Evaded ? TackleResolutionType::CleanEvaded : TackleResolutionType::Evaded;
  }
  return strength == Evaded ? TackleResolutionType::Struggle : TackleResolutionType::TakenDown;
}

// ---- How a contest ends

void OnRunnerTakenDown(Frame& f, ZarnUnit& runner, ZarnUnit& tackler, TackleInteractionType interaction) {
  // The release comes before the check, so the tackler is freed even when the runner cannot be
  // tackled. In that case nobody loses stamina and the runner stays up, as with a quarterback in
  // the middle of his pass.
  tackler.ReleaseRunStrugglingLock(f);
  if (!runner.unitTackle.canBeTackled) return;
  UnitStamina::ReceiveTackledDamage(runner, tackler);
  UnitStamina::ReceiveTackledDamage(tackler, runner);
  UnitTackle::Tackle(f, tackler, runner, interaction);
}

void SetFailedTackle(Frame& f, const ZarnUnit& runner, ZarnUnit& tackler) {
  if (auto* state = LockInto<TackleFailedState>(f, tackler, "tackleFailedState")) state->target = runner.Ref();
}

void SetDodgeAnim(Frame& f, ZarnUnit& runner, const ZarnUnit& tackler, TackleEvadedType type) {
  // When no lock is granted, the runner has nothing to protect him from the later steps of the
  // same tick.
  auto* state = LockInto<JukeState>(f, runner, "jukeState");
  if (!state) return;
  state->juke = type == TackleEvadedType::CleanDodge ? JukeType::Clean : JukeType::Default;
  state->jukeTarget = tackler.Ref();
}

void OnTackleAvoided(Frame& f, ZarnUnit& runner, ZarnUnit& tackler, TackleEvadedType type) {
  if (IsLoggingEnabled(f)) Log(f, "Tackle avoided");
  tackler.ReleaseRunStrugglingLock(f);
  UnitStamina::ReceiveTackleAttemptDamage(f, runner, tackler);
  UnitStamina::ReceiveTackleAttemptDamage(f, tackler, runner);

  // These tacklers go through UnitTackle::TackleAvoided. For the other kinds, the tackler is
  // locked into a failed tackle and the runner into a juke.
  const bool pushedAway = type == TackleEvadedType::Sack || type == TackleEvadedType::StrengthBreak ||
                          type == TackleEvadedType::StruggleBreak;
  // Jukes, dodges and broken struggles count, sacks do not. It counts tacklers, not contests:
  // shaking off three at once adds 3 and weakens his next odds accordingly.
  if (!pushedAway || type == TackleEvadedType::StruggleBreak) ++GetFields(f).tackleAttemptsThisPlay;
  if (pushedAway) {
    UnitTackle::TackleAvoided(f, tackler, runner);
  } else {
    SetFailedTackle(f, runner, tackler);
    SetDodgeAnim(f, runner, tackler, type);
  }
  f.Raise<EventOnTackleFailed>(tackler.Ref(), runner.Ref(), TackleFailType::Juke);
  f.Signal(&MatchSystem::OnBrokenTackle, &tackler, runner);
}

// Neither man brings the other down, so TackleAvoided is called once each way.
void OnFumble(Frame& f, ZarnUnit& runner, ZarnUnit& tackler) {
  UnitTackle::TackleAvoided(f, tackler, runner);
  UnitTackle::TackleAvoided(f, runner, tackler);
  f.Raise<EventOnFumble>(runner.Ref(), tackler.Ref());
  f.Signal(&MatchSystem::OnFumble);
}

// The runner may be null, as after a play that ended without one; the timer is cleared all the
// same.
void ResetStruggleData(Frame& f, const ZarnUnit* runner) {
  GetFields(f).struggleTime = 0;
  BallRunnerState* state = runner ? runner->GetBallRunnerState(f) : nullptr;
  if (state) state->tackleInteraction = TackleInteractionType::None;
}

// ---- The steps of a tick

// The quarterback still holds the ball behind the line.
void UpdateSack(Frame& f) {
  ZarnGameData& game = f.GetGameData();
  ZarnUnit* carrier = game.GetBallCarrier(f);
  if (!carrier || game.GetOffenseCoach(f)->playType != PlayType::Pass || carrier->CrossedLoS(f)) return;

  for (ZarnUnit* tackler : GetTacklers(f, *carrier, f.Globals().constants->tackleRadius)) {
    // A free unit gets no roll against a tackler who is not one: he goes down at once.
    const bool hopeless = carrier->IsFreeUnit() && !tackler->IsFreeUnit();
    if (hopeless || Roll(f, GetOdds(f, Interaction::Sack, tackler), *carrier, UnitAttributeEnum::AgilitySkill,
                         tackler->GetMutableAttributeValue(UnitAttributeEnum::AgilitySkill)) != 0) {
      return OnRunnerTakenDown(f, *carrier, *tackler, TackleInteractionType::Sack);
    }
    OnTackleAvoided(f, *carrier, *tackler, TackleEvadedType::Sack);
  }
}

// No roll and no check for tutorial permission on the runner: the first perfect tackler found in
// reach decides.
void UpdateInstaTackle(Frame& f, ZarnUnit& runner) {
  for (ZarnUnit* tackler : GetTacklers(f, runner, f.Globals().constants->tackleRadius)) {
    if (tackler->perfectTackler) return OnRunnerTakenDown(f, runner, *tackler, TackleInteractionType::High);
  }
}

// A runner may juke who comes at him from the front, before he is in reach; each tackler once.
void UpdateDeception(Frame& f, ZarnUnit& runner) {
  if (!CanRunnerDeceive(f, runner)) return;
  const ConstantsData& constants = *f.Globals().constants;
  Tacklers tacklers = GetTacklers(f, runner, constants.deceptionRadius);
  // What remains is a ring in front of him. With a tackle radius of 1 and a deception radius of 3,
  // a tackler at 2 can be juked, while one at 1 is left to UpdateAgility. The angle is taken from
  // where the runner wants to go.
  tacklers.RemoveIf([&](const ZarnUnit* tackler) {
    const FPVector2 toTackler = Normalize(tackler->GetXZPosition() - runner.GetXZPosition());
    return StateOf(f, *tackler).deceptionChecked || runner.DistanceFromUnit(*tackler) <= constants.tackleRadius ||
           Angle(Normalize(runner.intendedDirection), toTackler) > constants.deceptionAngle;
  });
  for (ZarnUnit* tackler : tacklers) {
    const bool juked = AttemptToJuke(f, runner, *tackler);
    // Marked before the outcome is applied, because OnTackleAvoided may lock the tackler into
    // another state. A failed juke uses up his chance too.
    StateOf(f, *tackler).deceptionChecked = true;
    if (juked) OnTackleAvoided(f, runner, *tackler, TackleEvadedType::Juke);
  }
}

// In reach, the runner must dodge every tackler at once, the nearest first; each tackler has one try.
void UpdateAgility(Frame& f, ZarnUnit& runner) {
  if (!CanTackleRunner(f, runner)) return;
  const ConstantsData& constants = *f.Globals().constants;
  Tacklers tacklers = GetTacklers(f, runner, constants.tackleRadius);
  // Tacklers within the struggle radius are left to UpdateStrength, which needs no roll to take
  // hold.
  tacklers.RemoveIf([&](const ZarnUnit* tackler) {
    return StateOf(f, *tackler).agilityChecked || runner.DistanceFromUnit(*tackler) <= constants.struggleRadius;
  });
  // The order matters, since the first takedown or fumble ends the step and those further away
  // keep their try. A stable sort leaves equal distances in the frame's order.
  SortStable(tacklers.Items(), [&](const ZarnUnit* a, const ZarnUnit* b) {
    return runner.DistanceFromUnit(*a) < runner.DistanceFromUnit(*b);
  });

  bool allDodged = true, cleanly = false;
  for (ZarnUnit* tackler : tacklers) {
    const TackleResolutionType result = AttemptToDodge(f, runner, *tackler);
    StateOf(f, *tackler).agilityChecked = true;
    if (result == TackleResolutionType::TakenDown) {
      return OnRunnerTakenDown(f, runner, *tackler, TackleInteractionType::Low);
    }
    if (result == TackleResolutionType::Fumble) return OnFumble(f, runner, *tackler);
    if (result == TackleResolutionType::Struggle) allDodged = false;
    if (result == TackleResolutionType::CleanEvaded) cleanly = true;
  }
  // One struggle spoils the escape from all: after a clean evasion, a plain one and a struggle,
  // nobody is shaken off, yet all three have used their try. Without the struggle, the single
  // clean evasion would make both dodges clean.
  if (!allDodged) return;
  for (ZarnUnit* tackler : tacklers) {
    OnTackleAvoided(f, runner, *tackler, cleanly ? TackleEvadedType::CleanDodge : TackleEvadedType::Dodge);
  }
}

// Who gets hold of the runner begins a struggle with him, or joins the one that is going on.
void UpdateStrength(Frame& f, ZarnUnit& runner) {
  if (!CanTackleRunner(f, runner)) return;
  // CanTackleRunner has already made sure that this state exists.
  BallRunnerState& state = *runner.GetBallRunnerState(f);
  for (ZarnUnit* tackler : GetTacklers(f, runner, f.Globals().constants->struggleRadius)) {
    UnitStamina::ReceiveTackleStruggleDamage(f, runner, *tackler);
    UnitStamina::ReceiveTackleStruggleDamage(f, *tackler, runner);
    // The first to take hold becomes the main tackler and starts the timer. Later ones join
    // without restarting it: with a struggle time of 2, a man who comes after 1.5 leaves 0.5 to
    // run.
    if (state.tackleInteraction != TackleInteractionType::High) {
      state.tackleInteraction = TackleInteractionType::High;
      state.tackler = tackler->Ref();
      GetFields(f).struggleTime = runner.GetArchetypeData(f).runStruggleTime;
    }
    tackler->StartRunStruggle(f, runner);
    f.Raise<EventOnTackleStruggleBegan>(tackler->Ref(), runner.Ref());
  }
}

bool WinsStruggle(Frame& f, const ZarnUnit& runner, const Tacklers& supporters, const Tacklers& tacklers) {
  auto strengthOf = [&](const Tacklers& units, const ZarnUnit* one, bool checkDefaultSafetyDebuff) {
    FixedList<UnitAttributeSet, ZarnUnit::MaxCount> sets;
    for (const ZarnUnit* unit : units) sets.Add({unit->Ref(), UnitAttributeEnum::StrengthSkill});
    if (one) sets.Add({one->Ref(), UnitAttributeEnum::StrengthSkill});
    return GetAttributesSum(f, sets.Items(), checkDefaultSafetyDebuff);
  };
  RatingsList odds = GetOdds(f, Interaction::TackleStruggle, nullptr);
  // Tackles broken earlier in the play make this contest harder as well.
  DecrementEvadedRating(f, runner, odds);
  FP drawn;
  // The runner's strength is added to that of his supporters. The safety debuff is checked for the
  // tacklers alone.
  const int outcome = RandomnessData::RollInteractionSuccess(f, odds, strengthOf(supporters, &runner, false),
                                                             strengthOf(tacklers, nullptr, true), &drawn);
  if (IsLoggingEnabled(f)) Log(f, "Runner struggle check. Roll: " + ToString(drawn));

  // With a value of 3, three tacklers bring him down even if he wins the roll; 0 switches this
  // rule off.
  const int tooMany = f.Globals().constants->minUnitsInstantTackle;
  return outcome == 0 && !(tooMany > 0 && tacklers.Count() >= tooMany);
}

void UpdateStruggle(Frame& f, ZarnUnit& runner) {
  BallRunnerState* state = runner.GetBallRunnerState(f);
  if (!state || state->tackleInteraction != TackleInteractionType::High) return;
  FP& time = GetFields(f).struggleTime;
  if (time > 0) {
    // The tick that uses up the time still returns. With 0.05 left and a tick of 0.1, the timer
    // goes to -0.05 and the contest is decided in the next tick.
    time -= f.DeltaTime();
    return;
  }

  const Tacklers supporters = GetStrugglers(f, runner, true), tacklers = GetStrugglers(f, runner, false);
  ZarnUnit* tackler = f.Get(state->tackler);
  // The man who began the struggle may be gone, so another struggler takes his place. If there is
  // none, the runner goes free even on a lost roll.
  if (!tackler && !tacklers.IsEmpty()) tackler = tacklers[0];
  if (!WinsStruggle(f, runner, supporters, tacklers) && tackler) {
    OnRunnerTakenDown(f, runner, *tackler, TackleInteractionType::High);
    for (ZarnUnit* unit : tacklers) unit->ReleaseRunStrugglingLock(f);
  } else {
    for (ZarnUnit* unit : tacklers) OnTackleAvoided(f, runner, *unit, TackleEvadedType::StruggleBreak);
  }
  // His helpers are released and the struggle is reset whoever wins. Otherwise the interaction
  // would stay High with no time left, and the contest would be rolled again in the next tick.
  for (ZarnUnit* unit : supporters) unit->ReleaseRunStrugglingLock(f);
  ResetStruggleData(f, &runner);
}

}  // namespace

void RunnerTacklersSystem::OnInit(Frame& f) { f.Create<TacklerController>(); }

void RunnerTacklersSystem::Update(Frame& f) {
  if (!f.CanUpdateSystems() || f.IsMatchPaused()) return;

  const ZarnGameData& game = f.GetGameData();
  // Kept as a reference on purpose: the loop below must see a phase that one of its own steps has
  // changed.
  const GamePhase& phase = game.currentState.gamePhase;
  if (phase == GamePhase::PickAPlay) return UpdateSack(f);
  ZarnUnit* runner = game.GetBallRunner(f);
  if (!runner) return;

  // Each step may end the play, or give the runner a lock that protects him from the next one.
  for (auto step : {UpdateInstaTackle, UpdateDeception, UpdateAgility, UpdateStrength, UpdateStruggle}) {
    if (phase != GamePhase::PlayResolution || !runner->lockBehaviourState.IsNone() ||
        runner->fallenType == FallenType::Tackled) {
      return;
    }
    step(f, *runner);
  }
}

// Without this, the next runner would start with odds already lowered by the tackles broken in the
// last play.
void RunnerTacklersSystem::OnStopPlay(Frame& f, StopPlayType) {
  ResetStruggleData(f, f.GetGameData().GetBallRunner(f));
  GetFields(f).tackleAttemptsThisPlay = 0;
}

}  // namespace Kalvon::ZarnVorda
