#pragma once
// What is special about a unit: when its conditions are met, it gives a buff to other units or to itself, for a while.

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/value.h"
#include "platform/simulation/assets.h"
#include "sim/units/ability_condition.h"
#include "sim/units/ability_targets.h"

namespace Kalvon::ZarnVorda {

class SpecialAbility : public AssetOf<SpecialAbility> {  // guid: "ability_" and the ability's id
 public:
  struct BuffInstance {
    std::string name;
    FP magnitude;
    std::string endCondition;
    std::vector<base::Value> endConditionArgs;
  };

  void Load(const base::Value& row);
  const BuffInstance& Buff() const { return m_buff; }

  void Update(Frame& f, ZarnUnit& unit, SpecialAbilityState& state) const;

 protected:
  // Who gets the buff, and when.
  virtual void OnLoad([[maybe_unused]] std::span<const base::Value> args) {}
  virtual void OnActivate(Frame&, ZarnUnit&, SpecialAbilityState&) const {}
  virtual void OnUpdate(Frame&, ZarnUnit&, SpecialAbilityState&) const {}  // in every tick while it is active
  virtual void OnDeactivate(Frame&, ZarnUnit&, SpecialAbilityState&) const {}

  ListOfUnits GetTargets(Frame& f, const ZarnUnit& unit) const { return m_targets.GetTargets(f, unit); }
  void Deactivate(Frame& f, ZarnUnit& unit, SpecialAbilityState& state) const;

 private:
  void LoadBuff(const base::Value& buff);
  void LoadActivateConditions(std::string_view id, const base::Value& conditions);
  void LoadDuration(std::string_view id, const base::Value& duration);
  void Activate(Frame& f, ZarnUnit& unit, SpecialAbilityState& state) const;

  std::vector<AbilityCondition> m_activateConditions;  // all must hold
  std::optional<FP> m_duration;                        // none: until the play ends
  BuffInstance m_buff;
  SpecialAbilityTargets m_targets;
};

// Every ability of the title data.
std::vector<std::shared_ptr<Asset>> CreateSpecialAbilities(const base::Value& titleData);

}  // namespace Kalvon::ZarnVorda
