/*
 * Turns the JSON description of a unit into fixed-point attribute values and scales them by card
 * level. The constructor reads the level 1 values through one table of keys and, for any other
 * level, replaces itself with the result of AtLevel. AtLevel works on a copy, so the object it is
 * called on keeps its own level. RevertAttributeValue undoes the same growth for a working value,
 * so it and Grow have to change together.
 */
#include "sim/units/unit_attributes.h"

#include <fmt/format.h>

#include "platform/base/json_tools.h"
#include "platform/base/logger.h"
#include "platform/simulation/log.h"

namespace Kalvon::ZarnVorda {
namespace {

using enum UnitAttributeEnum;

// The data holds integers; the divisor gives them their decimals. A speed of 65 with divisor 10
// becomes 6.5, and a drain of 250 with divisor 10000 becomes 0.025.
struct SheetAttribute {
  std::string_view key;
  UnitAttributeEnum attribute;
  int divisor;
};

// The order of rows is free, since each row names the slot it fills. The assert below compares
// counts only, so two rows must not name the same attribute.
constexpr SheetAttribute SheetAttributes[] = {
    {"power", Power, 1},
    {"speed", Speed, 10},
    {"stamina", Stamina, 1},
    {"dodgeSpeed", DodgeSpeed, 10},
    {"dashTime", DashTime, 10},
    {"dashSpeed", DashSpeed, 10},
    {"staminaDrainPercentage", StaminaDrainPercentage, 10000},
    {"passSkill", PassSkill, 1},
    {"catchSkill", CatchSkill, 1},
    {"interceptSkill", InterceptSkill, 1},
    {"deceptionSkill", DeceptionSkill, 1},
    {"insightSkill", InsightSkill, 1},
    {"agilitySkill", AgilitySkill, 1},
    {"strengthSkill", StrengthSkill, 1},
    {"ballSpeedBullet", BallSpeedBullet, 10},
    {"ballSpeedLob", BallSpeedLob, 10},
    {"bulletPassMaxYards", BulletPassMaxYards, 1},
    {"lobPassMaxYards", LobPassMaxYards, 1},
};
static_assert(std::size(SheetAttributes) == UnitAttributeCount - 1);  // CurrentStamina starts at Stamina

// Compares enum values, so the skills have to stay together in the enum, from PassSkill to
// StrengthSkill.
bool IsSkill(UnitAttributeEnum attribute) { return attribute >= PassSkill && attribute <= StrengthSkill; }
bool IsNonSkill(UnitAttributeEnum attribute) { return attribute == Stamina || attribute == Power; }

// One product per level, because each one rounds.
FP Grow(FP value, UnitAttributeEnum attribute, const LevelGrowth& growth, int level) {
  // Level 1 adds nothing. With an amount of 29, a skill of 50 becomes 50 + 2 * 29 = 108 at level
  // 3.
  if (IsSkill(attribute)) return value + FP(level - 1) * growth.skillAmount;
  if (IsNonSkill(attribute)) {
    // Runs level - 1 times: with a factor of 1.1, a stamina of 100 goes over 110 to about 121 at
    // level 3.
    for (int i = 1; i < level; ++i) value *= growth.nonSkillFactor;
  }
  // Speeds, times and distances don't grow. CurrentStamina also ends up here, which is why AtLevel
  // sets it separately.
  return value;
}

int ReadInt(const base::Value& data, std::string_view key) {
  int value = 0;
  base::TryGetInt(data, key, value, base::EOnNotFound::LogError);
  return value;
}

ZarnPosition ReadRole(const base::Value& unitData) {
  const int role = ReadInt(unitData, "role");
  // OLine has to remain the last role: this check and the group array in GroupedCollection both
  // take their range from it.
  if (role >= 0 && role <= static_cast<int>(ZarnPosition::OLine)) return static_cast<ZarnPosition>(role);
  base::Logger::LogError("There is no role {}", role);
  return {};
}

std::string ReadText(const base::Value& data, std::string_view key, base::EOnNotFound policy) {
  std::string text;
  base::TryGetString(data, key, text, policy);
  return text;
}

}  // namespace

LevelGrowth LevelGrowth::Read(const base::Value& generalData) {
  int nonSkill = 0, skill = 0;
  base::TryGetInt(generalData, "UnitNonSkillLevelUpFactor", nonSkill, base::EOnNotFound::Warning, 11);
  base::TryGetInt(generalData, "UnitSkillLevelUpFactor", skill, base::EOnNotFound::Warning, 290);
  // Both settings are in tenths: 11 becomes a factor of 1.1, and 290 becomes 29 points per level.
  return {FP(nonSkill) / 10, FP(skill) / 10};
}

UnitAttributes::UnitAttributes(const base::Value& unitData, const LevelGrowth& growth, int level)
    : m_growth(growth),
      m_level(1),
      m_role(ReadRole(unitData)),
      m_archetype(ReadText(unitData, "archetype", base::EOnNotFound::LogError)),
      m_specialAbility(ReadText(unitData, "specialAbility", base::EOnNotFound::Nothing)),
      m_jerseyNumber(ReadInt(unitData, "jerseyNumber")),
      m_team(ReadText(unitData, "team", base::EOnNotFound::LogError)),
      m_hairStyle(ReadText(unitData, "hairStyle", base::EOnNotFound::Nothing)),
      m_hairColor(ReadText(unitData, "hairColor", base::EOnNotFound::Nothing)),
      m_skinColor(ReadText(unitData, "skinColor", base::EOnNotFound::Nothing)) {
  auto value = [this](UnitAttributeEnum attribute) -> FP& { return m_attributes[static_cast<std::size_t>(attribute)]; };
  for (const auto& [key, attribute, divisor] : SheetAttributes) {
    value(attribute) = FP(ReadInt(unitData, key)) / divisor;
  }
  // No row of the table fills this slot, so it has to be copied after the loop has read Stamina.
  value(CurrentStamina) = value(Stamina);
  // Has to come last, because AtLevel grows the values read above and expects them at level 1.
  if (level != 1) *this = AtLevel(level);
}

UnitAttributes UnitAttributes::AtLevel(int level) const {
  UnitAttributes grown = *this;
  grown.m_level = level;
  // Reads from this object and writes to the copy. Called on attributes that have already grown,
  // it would apply the growth a second time.
  for (std::size_t i = 0; i < m_attributes.size(); ++i) {
    grown.m_attributes[i] = Grow(m_attributes[i], static_cast<UnitAttributeEnum>(i), m_growth, level);
  }
  // A unit starts with full stamina at its own level; without this line it would keep the amount
  // of level 1.
  grown.m_attributes[static_cast<std::size_t>(CurrentStamina)] = grown.GetBaseAttributeValue(Stamina);
  return grown;
}

FP UnitAttributes::GetBaseAttributeValue(UnitAttributeEnum attribute, bool logError) const {
  auto index = static_cast<std::size_t>(attribute);
  // A negative enum value turns into a huge index in the cast, so this one comparison covers both
  // ends of the array.
  if (index < m_attributes.size()) return m_attributes[index];
  if (logError) SimulationLog().Error(fmt::format("Attribute {} not found", index));
  return 1;
}

FP UnitAttributes::RevertAttributeValue(UnitAttributeEnum attribute, FP currentValue) const {
  if (IsSkill(attribute)) {
    // A skill that was lowered during play could fall below zero here: 20 at level 3 with an
    // amount of 29 would give -38, so it stops at 0. At level 1 the value passes through
    // unchanged.
    return m_level == 1 ? currentValue : Max(currentValue - FP(m_level - 1) * m_growth.skillAmount, 0);
  }
  // The test for zero keeps the loop from dividing by zero. Dividing once per level mirrors the
  // multiplications in Grow.
  if (IsNonSkill(attribute) && m_growth.nonSkillFactor != 0) {
    for (int i = 1; i < m_level; ++i) currentValue /= m_growth.nonSkillFactor;
  }
  return currentValue;
}

// One and a half times the base speed, so changes to a unit's working speed don't affect it.
FP UnitAttributes::Acceleration() const { return GetBaseAttributeValue(Speed) * (FP(1) + FP_0_50); }

}  // namespace Kalvon::ZarnVorda
