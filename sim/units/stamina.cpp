/*
 * Takes stamina from units for time in play, for throws and catches, and for contact with
 * opponents. The costs all pass through ReduceStamina, which stops at zero, and the value itself
 * lives among the unit's mutable attributes. StaminaSystem calls Update for every unit while the
 * match is running. That call hands out the exhaustion buff once the stamina is gone and takes the
 * regular drain at most once per second of simulation time.
 */
#include "sim/units/stamina.h"

#include "sim/rules/constants_data.h"
#include "sim/rules/match_type.h"
#include "sim/schema/frame.h"
#include "sim/units/card_asset.h"
#include "sim/units/field_queries.h"
#include "sim/units/stamina_system.h"

namespace Kalvon::ZarnVorda {
namespace {

FP LevelFactor(Frame& f, const ZarnUnit& unit) { return f.Globals().levelFactorData->Factor(unit.GetCard()->level); }
FP PowerOf(const ZarnUnit& unit) { return unit.GetMutableAttributeValue(UnitAttributeEnum::Power); }

using ContactDamage = void (*)(Frame&, ZarnUnit&, const ZarnUnit&);

// Each opponent is charged separately. With powers of 10 and 20 and a factor of 0.5 the unit loses
// 5 and then 10, unless it reaches zero on the way.
void ReceiveFromEach(Frame& f, ZarnUnit& unit, UnitStamina::Opponents opponents, ContactDamage receive) {
  for (EntityRefOf<ZarnUnit> ref : opponents) {
    if (const ZarnUnit* opponent = f.Get(ref)) receive(f, unit, *opponent);
  }
}

}  // namespace

// Governs only the drain over time in Update. The Receive... costs do not ask it, so they apply in
// whatever phase they are called.
bool UnitStamina::CanDrainStamina(Frame& f) {
  if (!f.GetDebugConfig()->fields.staminaDrain) return false;
  switch (f.GetGameData().currentState.gamePhase) {
    case GamePhase::PickAPlay:
    case GamePhase::BallFlying:
    case GamePhase::BallFlyingKick:
    case GamePhase::Fumble:
    case GamePhase::PlayResolution:
      return true;
    default:
      return false;
  }
}

FP UnitStamina::GetCurrentStamina(const ZarnUnit& unit) {
  return unit.GetMutableAttributeValue(UnitAttributeEnum::CurrentStamina);
}
void UnitStamina::SetCurrentStamina(ZarnUnit& unit, FP value) {
  unit.GetMutableAttribute(UnitAttributeEnum::CurrentStamina) = value;
}
// Adds without a limit in either direction. For losses use ReduceStamina, which keeps the stored
// value from going below zero.
void UnitStamina::AddToCurrentStamina(ZarnUnit& unit, FP value) {
  unit.GetMutableAttribute(UnitAttributeEnum::CurrentStamina) += value;
}

void UnitStamina::ReduceStamina(ZarnUnit& unit, FP damage) {
  // From a stamina of 30, damage of 12 leaves 18, while 30 or 45 both leave exactly 0.
  if (damage >= GetCurrentStamina(unit)) {
    SetCurrentStamina(unit, 0);
  } else {
    AddToCurrentStamina(unit, -damage);
  }
}

// ---- What each action costs

void UnitStamina::ReceivePassDamage(Frame& f, ZarnUnit& quarterback) {
  // Throwing has a fixed price scaled by the level of the unit's own card, not by an opponent.
  ReduceStamina(quarterback, f.Globals().constants->passQBCost * LevelFactor(f, quarterback));
}
void UnitStamina::ReceiveCatchDamageNoOpponents(Frame& f, ZarnUnit& receiver) {
  ReduceStamina(receiver, f.Globals().constants->passReceiverCost * LevelFactor(f, receiver));
}

void UnitStamina::ReceiveCatchAttemptDamage(Frame& f, ZarnUnit& unit, const ZarnUnit& opponent) {
  ReduceStamina(unit, PowerOf(opponent) * f.Globals().constants->coverPowerFactor);
}
void UnitStamina::ReceiveWaypointReachDamage(Frame& f, ZarnUnit& unit, const ZarnUnit& opponent) {
  ReduceStamina(unit, PowerOf(opponent) * f.Globals().constants->waypointPowerFactor);
}
void UnitStamina::ReceiveBlockDamage(Frame& f, ZarnUnit& unit, const ZarnUnit& opponent) {
  ReduceStamina(unit, PowerOf(opponent) * f.Globals().constants->blockPowerFactor);
}
void UnitStamina::ReceiveTackleAttemptDamage(Frame& f, ZarnUnit& unit, const ZarnUnit& opponent) {
  ReduceStamina(unit, PowerOf(opponent) * f.Globals().constants->tackleAvoidSCF);
}
void UnitStamina::ReceiveTackleStruggleDamage(Frame& f, ZarnUnit& unit, const ZarnUnit& opponent) {
  ReduceStamina(unit, PowerOf(opponent) * f.Globals().constants->tackleStruggleSCF);
}
void UnitStamina::ReceiveTackledDamage(ZarnUnit& unit, const ZarnUnit& opponent) {
  // The full power counts here, without a factor from the constants, which is why no frame is
  // needed.
  ReduceStamina(unit, PowerOf(opponent));
}

void UnitStamina::ReceiveCatchAttemptDamage(Frame& f, ZarnUnit& unit, Opponents opponents) {
  // Of the two functions with this name, the parameter type ContactDamage picks the one for a
  // single opponent, so this does not call itself.
  ReceiveFromEach(f, unit, opponents, ReceiveCatchAttemptDamage);
}
void UnitStamina::ReceiveWaypointReachDamage(Frame& f, ZarnUnit& unit, Opponents opponents) {
  ReceiveFromEach(f, unit, opponents, ReceiveWaypointReachDamage);
}
void UnitStamina::ReceiveBlockDamage(Frame& f, ZarnUnit& unit, Opponents opponents) {
  ReceiveFromEach(f, unit, opponents, ReceiveBlockDamage);
}

// ---- Every tick

void UnitStamina::Update(Frame& f, ZarnUnit& unit) {
  // Stands before the drain check, so that stamina lost to contact leads to the buff even in
  // phases without drain. The flag keeps the buff from being added every tick, and stamina above
  // zero arms it again.
  if (GetCurrentStamina(unit) > 0) {
    deBuffApplied = false;
  } else if (!deBuffApplied) {
    const auto* rule = f.Globals().matchTypesRulesData->GetRule<ExhaustedMagnitudeRule>();
    // Without a rule for this match type the magnitude is 1. The unit counts as the source of its
    // own buff.
    unit.buffManager.AddBuff(f, "exhausted", rule ? rule->magnitude : FP(1), unit.Ref(), unit, BuffSourceTypes::None,
                             "BuffStaminaCondition");
    deBuffApplied = true;
  }

  FP now = f.Globals().simulationTime;
  // Time that was missed is not made up for: with the last drain at 10 and the next chance at 25,
  // one portion is taken, not fifteen.
  if (!CanDrainStamina(f) || now - lastDrainTime < 1) return;
  lastDrainTime = now;
  // The portion comes from the base stamina, not from what is left, so it does not shrink as the
  // unit tires. A base of 200 and a share of 0.02 cost 4 each time.
  ReduceStamina(unit, unit.GetAttributes()->GetBaseAttributeValue(UnitAttributeEnum::Stamina) *
                          unit.GetMutableAttributeValue(UnitAttributeEnum::StaminaDrainPercentage));
}

void StaminaSystem::Update(Frame& f) {
  if (!f.Globals().matchStarted || f.Globals().matchFinished || f.IsMatchPaused()) return;
  for (ZarnUnit& unit : f.All<ZarnUnit>()) unit.unitStamina.Update(f, unit);
}

bool IsGoingToDie(const ZarnUnit& unit, const ZarnUnit& fromUnit, FP factor) {
  // An attacker that is not deployed has a power of 0, and as stamina is never read below 0, the
  // answer is then no.
  return !unit.unitStamina.invulnerable && UnitStamina::GetCurrentStamina(unit) < fromUnit.GetPower() * factor;
}

}  // namespace Kalvon::ZarnVorda
