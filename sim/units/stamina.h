#pragma once
// What running, contact and throws cost a unit. Its stamina lies in the working attribute CurrentStamina.

#include <span>

#include "platform/simulation/entity.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct UnitStamina {
  FP lastDrainTime;    // simulation time
  bool deBuffApplied;  // the unit is exhausted and has got the buff for it
  bool invulnerable;   // carried, not read
  using Fields = FieldList<&UnitStamina::lastDrainTime, &UnitStamina::deBuffApplied, &UnitStamina::invulnerable>;

  static bool CanDrainStamina(Frame& f);
  static FP GetCurrentStamina(const ZarnUnit& unit);
  static void SetCurrentStamina(ZarnUnit& unit, FP value);
  static void AddToCurrentStamina(ZarnUnit& unit, FP value);
  static void ReduceStamina(ZarnUnit& unit, FP damage);  // to 0 at the least

  static void ReceivePassDamage(Frame& f, ZarnUnit& quarterback);
  static void ReceiveCatchDamageNoOpponents(Frame& f, ZarnUnit& receiver);

  // The unit pays for the opponent's power.
  static void ReceiveCatchAttemptDamage(Frame& f, ZarnUnit& unit, const ZarnUnit& opponent);
  static void ReceiveWaypointReachDamage(Frame& f, ZarnUnit& unit, const ZarnUnit& opponent);
  static void ReceiveBlockDamage(Frame& f, ZarnUnit& unit, const ZarnUnit& opponent);
  static void ReceiveTackleAttemptDamage(Frame& f, ZarnUnit& unit, const ZarnUnit& opponent);
  static void ReceiveTackleStruggleDamage(Frame& f, ZarnUnit& unit, const ZarnUnit& opponent);
  static void ReceiveTackledDamage(ZarnUnit& unit, const ZarnUnit& opponent);

  // Once per opponent, in list order; opponents that are gone cost nothing.
  using Opponents = std::span<const EntityRefOf<ZarnUnit>>;
  static void ReceiveCatchAttemptDamage(Frame& f, ZarnUnit& unit, Opponents opponents);
  static void ReceiveWaypointReachDamage(Frame& f, ZarnUnit& unit, Opponents opponents);
  static void ReceiveBlockDamage(Frame& f, ZarnUnit& unit, Opponents opponents);

  void Update(Frame& f, ZarnUnit& unit);
};

}  // namespace Kalvon::ZarnVorda
