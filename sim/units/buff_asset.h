#pragma once
// What a buff changes and when it ends, as the game data say.

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "platform/simulation/assets.h"
#include "sim/schema/enumerations.h"
#include "sim/units/buffs.h"

namespace base {
class Value;
}

namespace Kalvon::ZarnVorda {

class BuffAsset : public AssetOf<BuffAsset> {  // guid: "buff_" and the buff's name
 public:
  explicit BuffAsset(const base::Value& row);
  static BuffAsset* GetBuffAsset(std::string_view buffId);

  bool IsStackable() const { return m_stackable; }  // a unit may have several of it
  void ApplyBuff(ZarnUnit& unit, const BuffState& buff) const;
  void RemoveBuff(ZarnUnit& unit, const BuffState& buff) const;  // a permanent change stays

  std::string asset, inverseAsset;  // names of the effects that show it

 private:
  struct Attribute {
    UnitAttributeEnum id;
    FP amount;
    bool isPercentage;  // of the value that the card gives; else a sum
    bool byMagnitude;
  };
  static Attribute ReadAttribute(const base::Value& entry);
  static FP Change(const Attribute& attribute, const ZarnUnit& unit, const BuffState& buff);

  std::vector<Attribute> m_attributes;
  bool m_stackable = false;
  bool m_permanent = false;
};

class BuffConditionAsset : public AssetOf<BuffConditionAsset> {  // guid: name of the condition
 public:
  virtual bool IsComplete(Frame& f, const ZarnUnit& unit, const BuffState& buff) const = 0;  // the buff ends
  virtual void Load(std::span<const base::Value>, BuffConditionData&) const {}
};

// Every buff of the title data, and every condition that can end one.
std::vector<std::shared_ptr<Asset>> CreateBuffs(const base::Value& titleData);

}  // namespace Kalvon::ZarnVorda
