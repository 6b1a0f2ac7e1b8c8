/*
 * Defines the state that a unit keeps for its buffs and the operations on it. Each BuffState ties
 * a buff asset to an end condition and carries what both need later: who gave it, when, how
 * strong, and the condition's own data. BuffManager fills and empties these records, and its
 * Update ends those whose condition is met. Whoever wants to take a buff back needs the slot that
 * AddBuff returned and the source that was passed to it.
 */
#pragma once
// The buffs of a unit: changes of its working attributes that last until their end condition is met.

#include <cstdint>
#include <span>
#include <string_view>

#include "platform/simulation/assets.h"
#include "platform/simulation/collections.h"
#include "platform/simulation/entity.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace base {
class Value;
}

namespace Kalvon::ZarnVorda {

struct DurationConditionState {
  // Measured on the clock of simulationTime, from BuffData::startTime.
  FP duration;
  using Fields = FieldList<&DurationConditionState::duration>;
};

struct RadiusConditionState {
  FP maxRadius;
  EntityRef source;
  using Fields = FieldList<&RadiusConditionState::maxRadius, &RadiusConditionState::source>;
};

struct ValueConditionState {
  FP value;
  // Stands between the current value and the stored one: Lower means current < value.
  ConditionOperator comparison;
  using Fields = FieldList<&ValueConditionState::value, &ValueConditionState::comparison>;
};

struct NumberOfDownsConditionState {
  // Counted from startOnDownNumber.
  std::uint8_t numberOfDowns;
  using Fields = FieldList<&NumberOfDownsConditionState::numberOfDowns>;
};

// Each end condition uses the one that it needs.
struct BuffConditionData {
  DurationConditionState durationState;
  RadiusConditionState radiusState;
  ValueConditionState valueState;
  NumberOfDownsConditionState numberOfDownsState;
  using Fields = FieldList<&BuffConditionData::durationState, &BuffConditionData::radiusState,
                           &BuffConditionData::valueState, &BuffConditionData::numberOfDownsState>;
};

struct BuffData {
  FP startTime;
  // Scales just those attributes of the buff that go by magnitude; the events report it in any
  // case.
  FP magnitude;
  std::uint8_t startOnDownNumber;
  using Fields = FieldList<&BuffData::startTime, &BuffData::magnitude, &BuffData::startOnDownNumber>;
};

struct BuffState {
  AssetRef<BuffAsset> buffAsset;
  AssetRef<BuffConditionAsset> conditionAsset;
  std::uint8_t sourceType;  // BuffSourceTypes
  EntityRef sourceEntity;
  BuffConditionData conditionData;
  BuffData buffData;
  using Fields = FieldList<&BuffState::sourceType, &BuffState::buffAsset, &BuffState::conditionAsset,
                           &BuffState::sourceEntity, &BuffState::conditionData, &BuffState::buffData>;

  // Id 0 marks an empty slot, which is why assigning {} is enough to free one.
  bool IsLive() const { return buffAsset.id != 0; }
};

// A unit that a special ability has buffed, and where that buff sits.
struct BuffedEntity {
  EntityRef entity;
  // A freed slot can go to another buff, so the index alone does not tell whether this one is
  // still there.
  std::int16_t buffIndex;
  AssetRef<BuffAsset> buffAsset;
  using Fields = FieldList<&BuffedEntity::buffIndex, &BuffedEntity::entity, &BuffedEntity::buffAsset>;
};

struct BuffManager {
  // At most ten at once, with indices 0 to 9; a further one is refused and does not replace
  // another.
  FixedArray<BuffState, 10> buffs;
  using Fields = FieldList<&BuffManager::buffs>;

  // The slot that the buff has taken, or -1 when it was refused.
  int AddBuff(Frame& f, std::string_view buffName, FP magnitude, EntityRef source, ZarnUnit& target,
              BuffSourceTypes sourceType, std::string_view conditionName, const BuffConditionData& conditionData = {});
  int AddBuff(Frame& f, std::string_view buffName, FP magnitude, EntityRef source, ZarnUnit& target,
              BuffSourceTypes sourceType, std::string_view conditionName, std::span<const base::Value> conditionArgs);

  bool RemoveBuff(Frame& f, ZarnUnit& target, int index, EntityRef source);
  void RemoveAllBuffs(Frame& f, ZarnUnit& target);

  // Wants the full guid with its "buff_" prefix, unlike AddBuff, which takes the bare name.
  bool ContainsBuffAsset(std::string_view assetName) const;
  bool ContainsBuff(EntityRef source, int index) const;
  int GetBuffCount() const;

  void Update(Frame& f, ZarnUnit& target);

 private:
  BuffState* InitializeBuff(Frame& f, std::string_view buffName, FP magnitude, EntityRef source,
                            BuffSourceTypes sourceType, std::string_view conditionName);
  int ApplyBuff(Frame& f, ZarnUnit& target, BuffState& buff);
};

}  // namespace Kalvon::ZarnVorda
