/*
 * Shows an effect at a unit for as long as a buff from a special ability lasts. Events only fill
 * two lists in BuffVfxManager; its OnLateFrame empties them, looks up a template by the buff's
 * asset name and copies it. The copy then follows the unit's model by itself until it is
 * deactivated, by the manager or because the model has gone.
 */
#include "client/match/effects/buff_effects.h"

#include "client/match/stage/quantum_helper.h"
#include "client/match/units/followers.h"
#include "client/match/units/unit.h"
#include "client/ui/common/timed_routines.h"
#include "sim/schema/play_events.h"
#include "sim/units/buff_asset.h"
#include "sim/units/unit.h"

namespace Kalvon::ZarnVorda {
namespace {

// Used for both events, because the end of a buff finds its start by comparing all fields. A
// negative magnitude selects the inverse asset.
template <class E>
Buff BuffOf(const E& event) {
  return {event.buff.Get(), event.source, event.target, event.sourceType, event.magnitude < 0, event.idx};
}

// One that began and ended within a frame would otherwise be shown for good.
bool IsStillHeld(const Buff& buff) {
  const ZarnUnit* unit = QuantumHelper::FindUnit(EntityRefOf<ZarnUnit>::From(buff.target));
  // The slot may have passed to another buff by now, so its asset is compared too.
  return unit && unit->buffManager.buffs[buff.idx].buffAsset.Get() == buff.buffAsset;
}

}  // namespace

std::string Buff::GetAsset() const {
  if (!buffAsset) return {};
  return useInverseAsset ? buffAsset->inverseAsset : buffAsset->asset;
}

// ---- The effects

DEFINE_FIELDS(BuffVfx, Component, m_followOffset);

void BuffVfx::Activate(const Buff& buff) {
  m_target = buff.target;
  m_active = true;
  // Placed before OnActivate, so the effect does not start at the spot where it was copied.
  FollowUnit();
  OnActivate();
}

void BuffVfx::Deactivate() {
  m_active = false;
  OnDeactivate();
}

void BuffVfx::OnLateFrame() { FollowUnit(); }

void BuffVfx::FollowUnit() {
  if (!m_active) return;
  if (const Object* followed = GetFollowTransform()) {
    // Without a model yet, the effect waits where it is. Only the loss of one it has had ends it.
    GetObject().SetPosition(followed->Position() + m_followOffset);
  } else if (m_hasTransform) {
    Deactivate();
  }
}

Object* BuffVfx::GetFollowTransform() {
  if (const Unit* unit = m_followTransform ? nullptr : Unit::Of(m_target)) {
    m_followTransform = unit->TransformManager()->ModelRoot();
    m_hasTransform = true;
  }
  return m_followTransform.Get();
}

DEFINE_FIELDS(BuffVfxNormal, BuffVfx, m_particleSystem);

// The object has to outlive its particles, since OnDeactivate destroys it.
void BuffVfxNormal::OnActivate() { m_particleSystem->whenDone = engine::Particles::WhenDone::Nothing; }

void BuffVfxNormal::OnDeactivate() {
  m_particleSystem->StopEmitting();
  Run(CoroutinesUtils::WaitCheckAndExecuteAction([this] { return !m_particleSystem->Alive(); },
                                                 [this] { Destroy(GetObject()); }));
}

DEFINE_FIELDS(BuffAssets, DataAsset, m_assets);

const BuffVfx* BuffAssets::GetBuffVfx(const std::string& assetName) const {
  auto found = m_assets.find(assetName);
  if (found != m_assets.end() && found->second) return found->second->root->Get<BuffVfx>();
  Logger::LogError("Buff Asset {} not found", assetName);
  return nullptr;
}

// ---- Who has which

DEFINE_FIELDS(BuffVfxManager, Component, m_buffAssets);

void BuffVfxManager::OnStart() {
  EventBuffActivated::OnRaised.Add(*this, [this](const EventBuffActivated& event) {
    if (BuffSourceTypes{event.sourceType} == BuffSourceTypes::SpecialAbility) m_buffsToAdd.push_back(BuffOf(event));
  });
  // Taken from all sources; those never shown are not found in DeactivateBuff and are passed over.
  EventBuffDeactivated::OnRaised.Add(*this, [this](const auto& event) { m_buffsToRemove.push_back(BuffOf(event)); });
}

void BuffVfxManager::OnLateFrame() {
  // The exchange leaves the member empty, so no buff is handled twice.
  for (const Buff& buff : std::exchange(m_buffsToRemove, {})) DeactivateBuff(buff);
  for (const Buff& buff : std::exchange(m_buffsToAdd, {})) {
    if (m_buffAssets && IsStillHeld(buff)) ActivateBuff(buff);
  }
}

void BuffVfxManager::ActivateBuff(const Buff& buff) {
  if (std::ranges::count(m_shown, buff, &Shown::buff) > 0) return;
  const std::string name = buff.GetAsset();
  const BuffVfx* prefab = name.empty() ? nullptr : m_buffAssets->GetBuffVfx(name);
  BuffVfx* effect = prefab ? &Copy(*prefab) : nullptr;
  // Noted even without an effect, so a repeated event does not search again and log the same
  // error.
  m_shown.push_back({buff, effect});
  if (effect) effect->Activate(buff);
}

void BuffVfxManager::DeactivateBuff(const Buff& buff) {
  auto shown = std::ranges::find(m_shown, buff, &Shown::buff);
  if (shown == m_shown.end()) return;
  if (shown->effect) shown->effect->Deactivate();
  m_shown.erase(shown);
}

DEFINE_FIELDS(BuffVfxDoober, BuffVfx);

}  // namespace Kalvon::ZarnVorda
