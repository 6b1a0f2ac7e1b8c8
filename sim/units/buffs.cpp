/*
 * Gives, checks and takes back the buffs of one unit in a fixed set of slots. AddBuff claims an
 * empty slot, fills in the data of the end condition and then changes the target's attributes.
 * BuffSystem has the condition of each live buff checked, and RemoveBuff undoes the change and
 * empties the slot. Slots do not move, so an index together with the source identifies a buff
 * until it ends. The target passed in has to be the unit that owns the manager.
 */
#include "sim/units/buffs.h"

#include <fmt/format.h>

#include "platform/base/logger.h"
#include "sim/rules/match_log.h"
#include "sim/schema/frame.h"
#include "sim/units/buff_asset.h"
#include "sim/units/buff_system.h"

namespace Kalvon::ZarnVorda {

// ---- Giving a buff

int BuffManager::AddBuff(Frame& f, std::string_view buffName, FP magnitude, EntityRef source, ZarnUnit& target,
                         BuffSourceTypes sourceType, std::string_view conditionName,
                         const BuffConditionData& conditionData) {
  BuffState* buff = InitializeBuff(f, buffName, magnitude, source, sourceType, conditionName);
  if (!buff) return -1;
  buff->conditionData = conditionData;
  return ApplyBuff(f, target, *buff);
}

int BuffManager::AddBuff(Frame& f, std::string_view buffName, FP magnitude, EntityRef source, ZarnUnit& target,
                         BuffSourceTypes sourceType, std::string_view conditionName,
                         std::span<const base::Value> conditionArgs) {
  BuffState* buff = InitializeBuff(f, buffName, magnitude, source, sourceType, conditionName);
  if (!buff) return -1;
  buff->conditionAsset->Load(conditionArgs, buff->conditionData);
  return ApplyBuff(f, target, *buff);
}

// Refuses an unknown buff or condition, a second copy of a buff that does not stack, and a buff
// that finds no empty slot. On success the slot counts as live at once, so ApplyBuff must follow:
// otherwise RemoveBuff would subtract a change that was never added.
BuffState* BuffManager::InitializeBuff(Frame& f, std::string_view buffName, FP magnitude, EntityRef source,
                                       BuffSourceTypes sourceType, std::string_view conditionName) {
  const BuffAsset* asset = BuffAsset::GetBuffAsset(buffName);
  const BuffConditionAsset* condition = AssetDatabase::Find<BuffConditionAsset>(conditionName);
  if (!asset) {
    base::Logger::LogError("Can't add the buff buff_{}, buff not found", buffName);
  } else if (!condition) {
    base::Logger::LogError("Can't add the buff buff_{}, condition {} not found", buffName, conditionName);
  } else if (asset->IsStackable() || !ContainsBuffAsset(asset->guid)) {
    // With all slots live the loop ends without a return, and the refusal below applies.
    for (BuffState& buff : buffs) {
      if (buff.IsLive()) continue;
      buff.buffAsset = asset;
      buff.conditionAsset = condition;
      buff.sourceType = static_cast<std::uint8_t>(sourceType);
      buff.sourceEntity = source;
      buff.buffData = {f.Globals().simulationTime, magnitude, f.GetGameData().currentState.downs};
      return &buff;
    }
  }
  if (IsLoggingEnabled(f)) Helpers::LogError(f, fmt::format("Can't add the buff {}", buffName));
  return nullptr;
}

int BuffManager::ApplyBuff(Frame& f, ZarnUnit& target, BuffState& buff) {
  // The buff must be an element of buffs: its distance from the first gives the slot, so the
  // fourth has index 3.
  const int index = static_cast<int>(&buff - buffs.begin());
  buff.buffAsset->ApplyBuff(target, buff);
  f.Raise<EventBuffActivated>(buff.buffAsset, buff.sourceEntity, target.Ref(), buff.sourceType, buff.buffData.magnitude,
                              static_cast<std::uint8_t>(index));
  return index;
}

// ---- Taking it back

bool BuffManager::RemoveBuff(Frame& f, ZarnUnit& target, int index, EntityRef source) {
  if (!ContainsBuff(source, index)) return false;  // only who gave a buff may take it back
  BuffState& buff = buffs[index];
  // Has to come before the slot is emptied, as the amounts to subtract and the event are both
  // taken from it.
  buff.buffAsset->RemoveBuff(target, buff);
  f.Raise<EventBuffDeactivated>(buff.buffAsset, source, target.Ref(), buff.sourceType, buff.buffData.magnitude,
                                static_cast<std::uint8_t>(index));
  buff = {};
  return true;
}

void BuffManager::RemoveAllBuffs(Frame& f, ZarnUnit& target) {
  // Passing each slot's own source satisfies the check in RemoveBuff, which also turns empty slots
  // away.
  for (int i = 0; i < buffs.Size(); ++i) RemoveBuff(f, target, i, buffs[i].sourceEntity);
}

void BuffManager::Update(Frame& f, ZarnUnit& target) {
  for (int i = 0; i < buffs.Size(); ++i) {
    const BuffState& buff = buffs[i];
    // IsLive comes first because an empty slot has no condition to ask. Removal inside the loop
    // skips nothing, since no other slot moves.
    if (buff.IsLive() && buff.conditionAsset->IsComplete(f, target, buff)) RemoveBuff(f, target, i, buff.sourceEntity);
  }
}

// ---- Questions

bool BuffManager::ContainsBuffAsset(std::string_view assetName) const {
  return std::any_of(buffs.begin(), buffs.end(),
                     [&](const BuffState& buff) { return buff.IsLive() && buff.buffAsset->guid == assetName; });
}

bool BuffManager::ContainsBuff(EntityRef source, int index) const {
  // The -1 of a refused AddBuff fails the range test, so RemoveBuff changes nothing when it is
  // handed one.
  return index >= 0 && index < buffs.Size() && buffs[index].IsLive() && buffs[index].sourceEntity == source;
}

int BuffManager::GetBuffCount() const {
  return static_cast<int>(std::count_if(buffs.begin(), buffs.end(), std::mem_fn(&BuffState::IsLive)));
}

// ---- Every tick

void BuffSystem::Update(Frame& f) {
  if (!f.CanUpdateSystems()) return;
  for (ZarnUnit& unit : f.All<ZarnUnit>()) unit.buffManager.Update(f, unit);
}

void BuffSystem::OnEntityDestroy(Frame& f, Entity& entity) {
  // The type test has to precede the cast, which does not check the type itself.
  if (entity.Ref().type != ZarnUnit::Type) return;
  auto& unit = static_cast<ZarnUnit&>(entity);
  unit.buffManager.RemoveAllBuffs(f, unit);
}

}  // namespace Kalvon::ZarnVorda
