/*
 * Checks the fixed-point numbers behind a unit's attributes and its temporary modifiers. One row
 * is built at levels 1 and 3 to compare the grown values and to turn them back, and one modifier
 * list is taken through filling, expiry and clearing.
 */
#include "sim/units/unit_attributes.h"

#include <gtest/gtest.h>

#include "platform/base/json.h"
#include "sim/units/stat_modifiers.h"

namespace Kalvon::ZarnVorda {
namespace {

using enum UnitAttributeEnum;

const LevelGrowth DefaultGrowth = LevelGrowth::Read(base::Value::Map());

UnitAttributes Runner(int level) {
  base::Value row = *base::ParseJson(R"({"role": 7, "archetype": "RunningBackPowerRunner", "team": "", "speed": 19,
                                         "stamina": 100, "strengthSkill": 500, "staminaDrainPercentage": 100})");
  for (const char* key : {"jerseyNumber", "power", "dodgeSpeed", "dashTime", "dashSpeed", "passSkill", "catchSkill",
                          "interceptSkill", "deceptionSkill", "insightSkill", "agilitySkill", "ballSpeedBullet",
                          "ballSpeedLob", "bulletPassMaxYards", "lobPassMaxYards"}) {
    row.Set(key, 20);
  }
  return {row, DefaultGrowth, level};
}

TEST(UnitAttributes, GrowWithTheCardLevelAndComeBackToLevelOne) {
  UnitAttributes first = Runner(1);
  EXPECT_EQ(first.GetBaseAttributeValue(Speed), FP(19) / 10);
  EXPECT_EQ(first.GetBaseAttributeValue(StrengthSkill), FP(500));
  // Raw values count 65536ths. The row's 100 becomes 0.01, and 655.36 is cut to 655.
  EXPECT_EQ(first.GetBaseAttributeValue(StaminaDrainPercentage).raw, 655);
  EXPECT_EQ(first.GetBaseAttributeValue(static_cast<UnitAttributeEnum>(25)), FP(1));

  UnitAttributes third = Runner(3);
  EXPECT_EQ(third.GetBaseAttributeValue(Speed), first.GetBaseAttributeValue(Speed));
  EXPECT_EQ(third.GetBaseAttributeValue(StrengthSkill), FP(558));
  // 72089 is 1.1 in 65536ths. Level 3 lies two steps above level 1, so 100 grows to about 110 and
  // then 121.
  EXPECT_EQ(third.GetBaseAttributeValue(Stamina).raw, (6553600LL * 72089 >> 16) * 72089 >> 16);  // each step rounds
  EXPECT_EQ(third.GetBaseAttributeValue(CurrentStamina), third.GetBaseAttributeValue(Stamina));

  EXPECT_EQ(third.RevertAttributeValue(StrengthSkill, 558), FP(500));
  // Strength gained 58, which is taken off again: 558 gives 500, but 40 - 58 would be negative and
  // stops at 0.
  EXPECT_EQ(third.RevertAttributeValue(StrengthSkill, 40), FP(0));
  EXPECT_EQ(third.RevertAttributeValue(Speed, 40), FP(40));
  EXPECT_LE(Abs(third.RevertAttributeValue(Stamina, third.GetBaseAttributeValue(Stamina)) - 100), FP_0_01);
}

TEST(StatModifierList, CombinesThreeModifiersOfEachKindUntilTheyExpire) {
  StatModifierList modifiers{};
  EXPECT_EQ(modifiers.ApplyModifiersToValue(6), FP(6));

  modifiers.RegisterAddModifier(1, 2);
  modifiers.RegisterMultiplyModifier(FP_0_50, 2);
  // Adding comes before multiplying: (6 + 1) * 0.5 is 3.5, while the other order would give 4.
  EXPECT_EQ(modifiers.ApplyModifiersToValue(6), FP(3) + FP_0_50);

  modifiers.RegisterAddModifier(10, 1);
  modifiers.RegisterAddModifier(100, 3);
  modifiers.RegisterAddModifier(1000, 3);  // no slot left
  EXPECT_EQ(modifiers.GetAddAmount(), FP(111));

  // After one second the 10 has run out, while the 1 has one second left and the 100 has two.
  modifiers.Update(1);
  EXPECT_EQ(modifiers.GetAddAmount(), FP(101));
  modifiers.RegisterAddModifier(20, 1);  // takes the slot that has become free
  EXPECT_EQ(modifiers.GetAddAmount(), FP(121));

  modifiers.Clear();
  EXPECT_EQ(modifiers.ApplyModifiersToValue(6), FP(6));
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
