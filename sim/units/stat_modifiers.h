#pragma once
// Timed changes of one value; every unit has such a list for its speed.

#include "platform/simulation/collections.h"
#include "platform/simulation/entity.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct StatModifier {
  FP value;
  FP time;  // seconds left
  using Fields = FieldList<&StatModifier::value, &StatModifier::time>;

  bool IsEmpty() const { return value == 0 && time == 0; }
};

struct StatModifierList : EntityOf<StatModifierList, 87, 40> {
  FixedArray<StatModifier, 3> addModifiers;
  FixedArray<StatModifier, 3> multiplyModifiers;
  using Fields = FieldList<&StatModifierList::addModifiers, &StatModifierList::multiplyModifiers>;

  // With all three slots in use the modifier is dropped.
  void RegisterAddModifier(FP value, FP duration);
  void RegisterMultiplyModifier(FP value, FP duration);

  FP GetAddAmount() const;
  FP GetMultiplyAmount() const;
  FP ApplyModifiersToValue(FP value) const;

  void Update(FP deltaTime);
  void Clear();
};

}  // namespace Kalvon::ZarnVorda
