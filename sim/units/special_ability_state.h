#pragma once
// What the frame keeps of the units' special abilities.

#include <cstdint>
#include <string_view>

#include "platform/simulation/assets.h"
#include "platform/simulation/collections.h"
#include "platform/simulation/entity.h"
#include "sim/schema/forward.h"
#include "sim/units/buffs.h"

namespace Kalvon::ZarnVorda {

struct SpecialAbilityState {
  AssetRef<SpecialAbility> specialAbilityAsset;
  BuffConditionData conditionState;  // reserved
  FixedArray<BuffedEntity, 30> buffedEntities;
  bool activated;
  bool conditionsMet;  // waits only for its unit to land
  bool completed;
  std::uint8_t numberOfActivations;
  FP activationTime;
  using Fields = FieldList<&SpecialAbilityState::activated, &SpecialAbilityState::conditionsMet,
                           &SpecialAbilityState::completed, &SpecialAbilityState::numberOfActivations,
                           &SpecialAbilityState::activationTime, &SpecialAbilityState::specialAbilityAsset,
                           &SpecialAbilityState::conditionState, &SpecialAbilityState::buffedEntities>;

  // The ability's buff, as its unit gives it to others. Who has it keeps it.
  void AddBuffToEntity(Frame& f, const ZarnUnit& source, ZarnUnit& target);
  void RemoveBuffFromEntity(Frame& f, const ZarnUnit& source, EntityRef target);
  void RemoveAllBuffs(Frame& f, const ZarnUnit& source);
  void ForgetAllBuffs() { buffedEntities = {}; }  // they last until they end by themselves

 private:
  BuffedEntity* FindRecord(EntityRef entity);
};

struct SpecialAbilityManager {
  FixedArray<SpecialAbilityState, 3> specialAbilities;
  using Fields = FieldList<&SpecialAbilityManager::specialAbilities>;

  void AddSpecialAbility(Frame& f, std::string_view name);
  void Update(Frame& f, ZarnUnit& unit);
};

// What happened since the abilities were last updated; they look at it once, then it is cleared.
struct SpecialAbilitySystemState {
  struct PassThrown {
    EntityRefOf<ZarnUnit> qb, target;
    using Fields = FieldList<&PassThrown::qb, &PassThrown::target>;
  };
  struct Catch {
    EntityRefOf<ZarnUnit> catcher, interceptor;
    using Fields = FieldList<&Catch::catcher, &Catch::interceptor>;
  };
  struct BrokenTackle {
    EntityRefOf<ZarnUnit> tackler, tackled;
    using Fields = FieldList<&BrokenTackle::tackler, &BrokenTackle::tackled>;
  };

  bool onStartPlay;
  bool onSnap;
  PassThrown onPassThrown;
  Catch onCatch;
  EntityRefOf<ZarnUnit> onHandOff;  // who got the ball
  BrokenTackle onBrokenTackle;
  FixedArray<EntityRefOf<ZarnUnit>, 15> playedUnits;
  using Fields = FieldList<&SpecialAbilitySystemState::onStartPlay, &SpecialAbilitySystemState::onSnap,
                           &SpecialAbilitySystemState::onPassThrown, &SpecialAbilitySystemState::onCatch,
                           &SpecialAbilitySystemState::onHandOff, &SpecialAbilitySystemState::onBrokenTackle,
                           &SpecialAbilitySystemState::playedUnits>;

  void AddPlayedZarnUnit(EntityRefOf<ZarnUnit> unit);
  bool UnitWasPlayed(EntityRefOf<ZarnUnit> unit) const;
};

}  // namespace Kalvon::ZarnVorda
