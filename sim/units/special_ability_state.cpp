/*
 * Keeps the frame's record of special abilities: who holds a buff, which abilities a unit has, and
 * what happened since the last update. The event handlers of SpecialAbilitySystem only write into
 * one shared state in the globals. Its Update then lets the abilities of every unit run against
 * that state and clears it, so an event counts for a single update. Each buff record joins a unit
 * with the buff's index and asset, which is what allows a later removal to find the right buff.
 */
#include "sim/units/special_ability_state.h"

#include <fmt/format.h>

#include "sim/rules/match_log.h"
#include "sim/schema/frame.h"
#include "sim/schema/named_asset.h"
#include "sim/units/buff_asset.h"
#include "sim/units/special_ability.h"
#include "sim/units/special_ability_system.h"

namespace Kalvon::ZarnVorda {

// ---- Who has the ability's buff

BuffedEntity* SpecialAbilityState::FindRecord(EntityRef entity) {
  // Unused records hold an empty reference, so searching for {} yields the first free one.
  auto* record = std::find_if(buffedEntities.begin(), buffedEntities.end(),
                              [&](const BuffedEntity& other) { return other.entity == entity; });
  return record == buffedEntities.end() ? nullptr : record;
}

void SpecialAbilityState::AddBuffToEntity(Frame& f, const ZarnUnit& source, ZarnUnit& target) {
  // A unit has at most one record per ability state, so giving the buff again changes nothing.
  if (FindRecord(target.Ref())) return;
  for (BuffedEntity& record : buffedEntities) {
    if (!f.Get<ZarnUnit>(record.entity)) record = {};  // or units that are long gone would use up the records
  }
  BuffedEntity* record = FindRecord({});
  // With all 30 records held by existing units, the buff is not given, since it could not be
  // tracked for removal.
  if (!record) return;

  const SpecialAbility::BuffInstance& buff = specialAbilityAsset->Buff();
  const int index =
      target.buffManager.AddBuff(f, buff.name, buff.magnitude, source.Ref(), target, BuffSourceTypes::SpecialAbility,
                                 buff.endCondition, buff.endConditionArgs);
  // A negative index means no buff was added, and the record stays free.
  if (index >= 0) *record = {target.Ref(), static_cast<std::int16_t>(index), target.buffManager.buffs[index].buffAsset};
}

void SpecialAbilityState::RemoveBuffFromEntity(Frame& f, const ZarnUnit& source, EntityRef target) {
  BuffedEntity* record = FindRecord(target);
  if (!record) return;
  ZarnUnit* unit = f.Get<ZarnUnit>(target);
  // The index alone is not enough, as the slot may hold another buff by now. If index 2 was
  // recorded with one asset and slot 2 now has a different one, that buff stays and only the
  // record is cleared.
  if (unit && unit->buffManager.buffs[record->buffIndex].buffAsset == record->buffAsset) {
    unit->buffManager.RemoveBuff(f, *unit, record->buffIndex, source.Ref());
  }
  *record = {};
}

void SpecialAbilityState::RemoveAllBuffs(Frame& f, const ZarnUnit& source) {
  // Removal empties records in place and moves none, so the loop can go on safely over the fixed
  // array.
  for (const BuffedEntity& record : buffedEntities) {
    if (!record.entity.IsNone()) RemoveBuffFromEntity(f, source, record.entity);
  }
}

// ---- A unit's abilities

void SpecialAbilityManager::AddSpecialAbility(Frame& f, std::string_view name) {
  const SpecialAbility* ability = FindAsset<SpecialAbility>("ability_{}", name);
  if (!ability) {
    return Helpers::LogError(f, fmt::format("Can't add the specialAbility {}, asset not found", name));
  }
  // Checked before a slot is taken, so an ability whose buff is unknown uses up none.
  if (!BuffAsset::GetBuffAsset(ability->Buff().name)) {
    return Helpers::LogError(
        f, fmt::format("Can't add the specialAbility {} buff {} not found", name, ability->Buff().name));
  }
  for (SpecialAbilityState& state : specialAbilities) {
    // An asset id of 0 marks a free slot. Names are not compared, so adding an ability twice takes
    // two slots.
    if (state.specialAbilityAsset.id != 0) continue;
    state.specialAbilityAsset = ability;
    return;
  }
  Helpers::LogError(f, fmt::format("Can't add the specialAbility {}", name));
}

void SpecialAbilityManager::Update(Frame& f, ZarnUnit& unit) {
  for (SpecialAbilityState& state : specialAbilities) {
    if (const SpecialAbility* ability = state.specialAbilityAsset.Get()) ability->Update(f, unit, state);
  }
}

// ---- What has happened

void SpecialAbilitySystemState::AddPlayedZarnUnit(EntityRefOf<ZarnUnit> unit) {
  // Takes the first free entry. A sixteenth unit in the same tick finds none and is not recorded.
  for (EntityRefOf<ZarnUnit>& played : playedUnits) {
    if (!played.IsNone()) continue;
    played = unit;
    return;
  }
}

bool SpecialAbilitySystemState::UnitWasPlayed(EntityRefOf<ZarnUnit> unit) const {
  // An empty reference has to be ruled out first, because it would match any unused entry.
  return !unit.IsNone() && std::find(playedUnits.begin(), playedUnits.end(), unit) != playedUnits.end();
}

void SpecialAbilitySystem::Update(Frame& f) {
  for (ZarnUnit& unit : f.All<ZarnUnit>()) unit.specialAbilityManager.Update(f, unit);
  // Cleared after the whole loop, so that the order of the units does not decide who sees an
  // event.
  f.Globals().specialAbilitySystemState = {};
}

void SpecialAbilitySystem::OnUnitDeploy(Frame& f, ZarnUnit& unit) {
  f.Globals().specialAbilitySystemState.AddPlayedZarnUnit(unit.Ref());
}

void SpecialAbilitySystem::StartPlay(Frame& f, GamePhase phase) {
  SpecialAbilitySystemState& state = f.Globals().specialAbilitySystemState;
  state.onStartPlay = true;
  // Or-ed in, so a second start in the same tick with another phase does not wipe out the snap.
  state.onSnap |= phase == GamePhase::Snap;
}

void SpecialAbilitySystem::OnPassThrown(Frame& f, ZarnUnit& quarterback, ZarnUnit& target) {
  f.Globals().specialAbilitySystemState.onPassThrown = {quarterback.Ref(), target.Ref()};
}

void SpecialAbilitySystem::OnTransferComplete(Frame& f, ZarnUnit* unit, TransferType type, ZarnUnit* interceptedUnit) {
  SpecialAbilitySystemState& state = f.Globals().specialAbilitySystemState;
  if (type == TransferType::HandOff) {
    state.onHandOff = RefTo(unit);
  } else if (type >= TransferType::PassBullet) {
    state.onCatch = {RefTo(unit), RefTo(interceptedUnit)};
  }
}

void SpecialAbilitySystem::OnBrokenTackle(Frame& f, ZarnUnit* tackler, ZarnUnit& tackled) {
  f.Globals().specialAbilitySystemState.onBrokenTackle = {RefTo(tackler), tackled.Ref()};
}

}  // namespace Kalvon::ZarnVorda
