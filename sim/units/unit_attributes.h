#pragma once
// What a card says about one of its units at one level. Never changes during a match: a unit on the field works on a
// copy of the values, which buffs may change.

#include <array>
#include <optional>
#include <string>

#include "platform/simulation/entity.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace base {
class Value;
}

namespace Kalvon::ZarnVorda {

inline constexpr int UnitAttributeCount = static_cast<int>(UnitAttributeEnum::LobPassMaxYards) + 1;

// How much a unit's values grow per card level.
struct LevelGrowth {
  FP nonSkillFactor;  // stamina and power are multiplied by it
  FP skillAmount;     // added to every skill

  static LevelGrowth Read(const base::Value& generalData);
};

class UnitAttributes {
 public:
  UnitAttributes(const base::Value& unitData, const LevelGrowth& growth, int level = 1);
  UnitAttributes AtLevel(int level) const;  // of attributes at level 1

  FP GetBaseAttributeValue(UnitAttributeEnum attribute, bool logError = false) const;  // 1 for a slot without attribute

  // Brings a working value back to the scale of level 1.
  FP RevertAttributeValue(UnitAttributeEnum attribute, FP currentValue) const;

  FP Acceleration() const;
  int Level() const { return m_level; }
  ZarnPosition Role() const { return m_role; }
  const std::string& Archetype() const { return m_archetype; }
  const std::string& SpecialAbility() const { return m_specialAbility; }  // empty for none
  int JerseyNumber() const { return m_jerseyNumber; }
  const std::string& Team() const { return m_team; }
  const std::string& HairStyle() const { return m_hairStyle; }
  const std::string& HairColor() const { return m_hairColor; }
  const std::string& SkinColor() const { return m_skinColor; }

 private:
  std::array<FP, UnitAttributeCount> m_attributes{};
  LevelGrowth m_growth;
  int m_level;
  ZarnPosition m_role;
  std::string m_archetype;
  std::string m_specialAbility;
  int m_jerseyNumber;
  std::string m_team;
  std::string m_hairStyle;
  std::string m_hairColor;
  std::string m_skinColor;
};

// One term of an attribute sum over several units.
struct UnitAttributeSet {
  EntityRefOf<ZarnUnit> unitRef;
  UnitAttributeEnum attribute;
};

}  // namespace Kalvon::ZarnVorda
