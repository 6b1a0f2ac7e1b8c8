/*
 * Implements the ways an ability gives its buff to its targets: to all of them at activation, to
 * those within a radius at activation, or to those within a radius at each update.
 * MakeAbilityEffect picks the class by name, and OnLoad then reads the radius and duration that
 * the hooks use. The hooks are const, so whatever belongs to one use of the ability is kept in
 * SpecialAbilityState.
 */
#include "sim/units/ability_effects.h"

#include "sim/schema/frame.h"
#include "sim/units/args_parser.h"

namespace Kalvon::ZarnVorda {
namespace {

// A target that has the buff from last time gets it anew.
void RefreshBuff(Frame& f, const ZarnUnit& source, SpecialAbilityState& state, ZarnUnit& target) {
  state.RemoveBuffFromEntity(f, source, target.Ref());
  state.AddBuffToEntity(f, source, target);
}

// Has no OnDeactivate of its own, so the end of the ability is left to the base class.
class EveryTarget : public AssetOf<EveryTarget, SpecialAbility> {
  void OnActivate(Frame& f, ZarnUnit& source, SpecialAbilityState& state) const override {
    for (EntityRefOf<ZarnUnit> target : GetTargets(f, source)) RefreshBuff(f, source, state, *f.Get(target));
  }
};

class Burst : public AssetOf<Burst, SpecialAbility> {
  void OnLoad(std::span<const base::Value> args) override { m_radiusInYards = ArgsParser::GetFPValue(100, 0, args); }

  void OnActivate(Frame& f, ZarnUnit& source, SpecialAbilityState& state) const override {
    for (EntityRefOf<ZarnUnit> reference : GetTargets(f, source)) {
      ZarnUnit& target = *f.Get(reference);
      // Distance is measured only at activation, so walking in or out later changes nothing. A
      // target exactly on the radius gets no buff.
      if (f.FieldUnitsToYards(source.DistanceFromUnit(target)) < m_radiusInYards) RefreshBuff(f, source, state, target);
    }
  }
  // Gets along without frame or source, so it clears only the state's own record and doesn't reach
  // the targets. Aura, in contrast, takes its buffs back.
  void OnDeactivate(Frame&, ZarnUnit&, SpecialAbilityState& state) const override { state.ForgetAllBuffs(); }

  FP m_radiusInYards;
};

class Aura : public AssetOf<Aura, SpecialAbility> {
  // Whoever has the buff keeps it until he is this much farther away, or it would flicker at the edge.
  static constexpr FP OutOfAreaDelta = FP_0_20;

  void OnLoad(std::span<const base::Value> args) override {
    m_radiusInYards = ArgsParser::GetFPValue(100, 0, args);
    m_durationTime = ArgsParser::GetFPValue(100, 1, args);
  }

  void OnUpdate(Frame& f, ZarnUnit& source, SpecialAbilityState& state) const override {
    // Checked before any buff is given, so the last update only ends the ability. A duration of 0
    // ends it at the first update.
    if (f.Globals().simulationTime - state.activationTime >= m_durationTime) return Deactivate(f, source, state);
    // The margin is in field units and must be converted before it is added to yards. If it came
    // to 0.2 yards, a radius of 5 would add below 5, remove from 5.2 on and change nothing in
    // between.
    const FP leavingDistance = m_radiusInYards + f.FieldUnitsToYards(OutOfAreaDelta);
    for (EntityRefOf<ZarnUnit> reference : GetTargets(f, source)) {
      ZarnUnit& target = *f.Get(reference);
      const FP distance = f.FieldUnitsToYards(source.DistanceFromUnit(target));
      if (distance < m_radiusInYards) {
        // Adds without removing first, unlike RefreshBuff, as this runs at every update for those
        // who stay inside.
        state.AddBuffToEntity(f, source, target);
      } else if (distance >= leavingDistance) {
        state.RemoveBuffFromEntity(f, source, target.Ref());
      }
    }
  }
  void OnDeactivate(Frame& f, ZarnUnit& source, SpecialAbilityState& state) const override {
    // Those still inside at the end have not been removed by OnUpdate, so they lose the buff here.
    state.RemoveAllBuffs(f, source);
  }

  FP m_radiusInYards;
  FP m_durationTime;
};

}  // namespace

// The object comes without its arguments: until OnLoad has run, Burst and Aura have no radius to
// work with.
std::shared_ptr<SpecialAbility> MakeAbilityEffect(std::string_view type) {
  if (type == "Default") return std::make_shared<EveryTarget>();
  if (type == "Burst") return std::make_shared<Burst>();
  if (type == "Aura") return std::make_shared<Aura>();
  return nullptr;
}

}  // namespace Kalvon::ZarnVorda
