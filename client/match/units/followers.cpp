/*
 * Keeps a model, its shadow and its alpha in step with the objects they follow. The two followers
 * copy positions in the late frame, after the ordinary frame's movement, and destroy themselves
 * once their target has gone. Fading writes a tint into the renderers and the shadow's sprite.
 */
#include "client/match/units/followers.h"

#include "client/match/stage/conversions.h"
#include "client/match/stage/field_rotator.h"
#include "client/match/stage/game_object_manager.h"
#include "client/ui/common/timed_routines.h"
#include "sim/schema/unit_events.h"
#include "sim/units/unit.h"

namespace Kalvon::ZarnVorda {

void SetRendererAlpha(engine::Renderer& renderer, float alpha) {
  engine::MaterialBlock block;
  // The present block is read first, so its other properties survive when it is set again.
  renderer.GetBlock(block);
  Colour tint = block.GetColour("_Color");
  // An all-zero tint counts as not set, and the material's own colour is used instead; otherwise
  // the renderer would turn black.
  if (tint == Colour{0, 0, 0, 0}) {
    tint = renderer.MaterialOf(0) ? renderer.MaterialOf(0)->GetColour("_Color") : Colour{};
  }
  tint.a = alpha;
  block.SetColour("_Color", tint);
  renderer.SetBlock(block);
}

// ---- ShadowFollower

DEFINE_FIELDS(ShadowFollower, Component, m_spriteRenderer);

void ShadowFollower::Setup(Object& parent, Vec3 offset, Vec3 normalScale) {
  m_parent = parent;
  m_offset = offset;
  m_normalScale = normalScale;
  UpdatePosition();
}

void ShadowFollower::UpdatePosition() {
  Vec3 place = m_parent->Position();
  // On a turned field the sideways offset is reversed. A parent at (3, 1, 4) with offset (0.2,
  // 0.05, 0.1) puts the shadow at (3.2, 0.05, 4.1), or at (2.8, 0.05, 3.9) when turned.
  if (const auto* rotator = FieldOpponentRotator::Instance()) place += rotator->IsRotated() ? -m_offset : m_offset;
  GetObject().SetPosition({place.x, m_offset.y, place.z});
}

// The starting scale is read at the call, not when the routine first runs.
Routine ShadowFollower::ScaleAnimation(float duration, Vec3 finalScale) {
  // Others run it too, and may outlive the shadow.
  return CoroutinesUtils::Lerp(
      duration, 0, 1, [shadow = Ref<Object>(GetObject()), from = GetObject().LocalScale(), finalScale](float share) {
        if (shadow) shadow->SetLocalScale(engine::Lerp(from, finalScale, share));
      });
}

void ShadowFollower::SetAlpha(float alpha) { m_spriteRenderer->colour.a = alpha; }

void ShadowFollower::OnLateFrame() {
  // This check comes first because UpdatePosition uses the parent without testing it.
  if (m_destroy || !m_parent) return Destroy(GetObject());
  UpdatePosition();
}

// ---- ZarnUnitFade

DEFINE_FIELDS(ZarnUnitFade, Component, useEvent);

void ZarnUnitFade::OnWake() {
  EventFadeOutZranUnit::OnRaised.Add(*this, [this](const auto& event) { FadeOut(event); });
}

void ZarnUnitFade::AddRenderer(engine::Renderer& render) {
  // A renderer added twice is kept once.
  if (std::ranges::count(m_renders, Ref(render)) == 0) m_renders.push_back(render);
}

void ZarnUnitFade::AddRenderers(const std::vector<Ref<engine::Renderer>>& renderers) {
  for (const Ref<engine::Renderer>& render : renderers) AddRenderer(*render);
}

void ZarnUnitFade::SetAlpha(float alpha) {
  for (const Ref<engine::Renderer>& render : m_renders) SetRendererAlpha(*render, alpha);
  if (m_shadow) m_shadow->SetAlpha(alpha);
}

void ZarnUnitFade::SetCastsShadow(bool casts) {
  for (const Ref<engine::Renderer>& render : m_renders) render->castsShadow = casts;
}

void ZarnUnitFade::FadeOut(const EventFadeOutZranUnit& event) {
  // The event reaches every fade that is awake; only the one on the unit's own view object
  // answers.
  if (!useEvent || ZarnGameObjectManager::ViewOf(event.unit) != &GetObject()) return;
  // Ends an earlier fade, or two routines would write the alpha in turn.
  StopAll();
  Run(CoroutinesUtils::Lerp(ToFloat(event.time), 1, 0, [this](float alpha) { SetAlpha(alpha); }));
}

// ---- ZarnUnitTransformManager

DEFINE_FIELDS(ZarnUnitTransformManager, Component, m_modelRoot);

void ZarnUnitTransformManager::GotoEntityPos() { GetObject().SetPosition(quantumGameObject->Position()); }

void ZarnUnitTransformManager::OnLateFrame() {
  // The order matters: a ghost may have no view and must not be destroyed for it, while a falling
  // model still goes when its view does.
  if (isGhost) return;
  if (!quantumGameObject) return Destroy(GetObject());
  if (onFall) return;
  if (forceRotation) GetObject().SetRotation(quantumGameObject->Rotation());
  if (forcePosition) GetObject().SetPosition(quantumGameObject->LocalPosition());
}

}  // namespace Kalvon::ZarnVorda
