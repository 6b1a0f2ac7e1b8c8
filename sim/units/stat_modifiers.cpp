/*
 * Holds timed additions and factors for one value, in separate fixed slots. Registering fills a
 * free slot, Update counts the time down and empties what has run out, and the getters combine
 * whatever still has time left.
 */
#include "sim/units/stat_modifiers.h"

namespace Kalvon::ZarnVorda {
namespace {

void Register(FixedArray<StatModifier, 3>& modifiers, FP value, FP duration) {
  for (StatModifier& slot : modifiers) {
    if (!slot.IsEmpty()) continue;
    slot = {value, duration};
    return;
  }
}

void Age(FixedArray<StatModifier, 3>& modifiers, FP deltaTime) {
  for (StatModifier& slot : modifiers) {
    if (slot.time > 0) slot.time -= deltaTime;
    // Resets the value along with the time, because a slot counts as free only when both are 0.
    if (slot.time <= 0) slot = {};
  }
}

}  // namespace

void StatModifierList::RegisterAddModifier(FP value, FP duration) { Register(addModifiers, value, duration); }
void StatModifierList::RegisterMultiplyModifier(FP value, FP duration) { Register(multiplyModifiers, value, duration); }

FP StatModifierList::GetAddAmount() const {
  FP amount = 0;
  for (const StatModifier& slot : addModifiers) {
    if (slot.time > 0) amount += slot.value;
  }
  return amount;
}

FP StatModifierList::GetMultiplyAmount() const {
  // Starts at 1, so that without modifiers the value stays as it is.
  FP amount = 1;
  for (const StatModifier& slot : multiplyModifiers) {
    if (slot.time > 0) amount *= slot.value;
  }
  return amount;
}

// Additions come first and are scaled too: 5 with +2 and a factor of 1.5 gives (5 + 2) * 1.5 =
// 10.5.
FP StatModifierList::ApplyModifiersToValue(FP value) const { return (value + GetAddAmount()) * GetMultiplyAmount(); }

void StatModifierList::Update(FP deltaTime) {
  Age(addModifiers, deltaTime);
  Age(multiplyModifiers, deltaTime);
}

void StatModifierList::Clear() {
  addModifiers = {};
  multiplyModifiers = {};
}

}  // namespace Kalvon::ZarnVorda
