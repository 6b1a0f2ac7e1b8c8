/*
 * Ties markers to units and removes them once their reason is gone. They keep a reference to the
 * unit and look up the unit or its view again each frame, so one that has vanished is noticed. The
 * cone and the dash effect share a pattern: a routine brings them in, a flag lets Deactivate work
 * once, and the routine that takes them out ends by destroying the object. Waypoints and marking
 * lines disappear at once.
 */
#include "client/match/effects/unit_markers.h"

#include "client/match/stage/game_object_manager.h"
#include "client/match/stage/quantum_helper.h"
#include "client/ui/common/timed_routines.h"
#include "sim/behaviours/runner_behaviours.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr float kConeFadeSeconds = 0.15f;
// One turn takes 0.72 seconds.
constexpr float kAuraDegreesPerSecond = 500;

}  // namespace

// ---- UICone

DEFINE_FIELDS(UICone, Component, m_circle);

void UICone::Activate(float radius, float angle, Colour color, EntityRefOf<ZarnUnit> unitRef) {
  m_unitRef = unitRef;
  if (!QuantumHelper::CurrentFrame()) return;
  EventTogglePassCone::OnRaised.Add(*this, [this](const EventTogglePassCone& event) {
    if (!event.active) Deactivate();
  });
  m_initialAlpha = color.a;
  m_onDeactivate = false;
  m_circle->colour = color;
  m_circle->fillAmount = angle / 360;
  // The rectangle spans the whole circle, so a radius of 10 needs a side of 20.
  m_circle->GetRect()->SetSizeDelta(Vec2(2 * radius));
  // Half the angle is added so that the wedge stays centred on the same axis whatever its width:
  // 130 degrees give 65 - 90 = -25.
  m_circle->GetObject().SetLocalEuler({0, 0, angle / 2 - 90});
  Run(CoroutinesUtils::Lerp(kConeFadeSeconds, 0, m_initialAlpha, [this](float alpha) { ChangeAlpha(alpha); }));
}

void UICone::Deactivate() {
  // A missing view calls this again on every late frame; without the flag each call would start
  // another fade.
  if (std::exchange(m_onDeactivate, true)) return;
  Run(CoroutinesUtils::Lerp(
      kConeFadeSeconds, m_initialAlpha, 0, [this](float alpha) { ChangeAlpha(alpha); },
      [this] { Destroy(GetObject()); }));
}

void UICone::OnLateFrame() {
  if (!QuantumHelper::CurrentFrame()) return;
  const Object* view = ZarnGameObjectManager::ViewOf(m_unitRef);
  if (!view) return Deactivate();
  GetObject().SetPosition(view->Position());
  // The world position brings the view's height along. Setting local z to 0 puts the cone back on
  // the plane of the field.
  GetObject().SetLocalPosition({Vec2(GetObject().LocalPosition()), 0});
}

// ---- Waypoint

DEFINE_FIELDS(Waypoint, Component, m_destroyTime);

void Waypoint::OnFrame() {
  const ZarnGameData* game = QuantumHelper::GameData();
  if (!game) return;
  // The early end; otherwise the timer set in OnStart removes the arrow.
  if (!QuantumHelper::FindUnit(m_unit) || game->currentState.gamePhase != GamePhase::PickAPlay) Destroy(GetObject());
}

// ---- DashEffect

DEFINE_FIELDS(DashEffect, Component, m_aura, m_meshRenderer, m_colorsByStrength, particles);

void DashEffect::OnWake() {
  EventToggleDashEffect::OnRaised.Add(*this, [this](const EventToggleDashEffect& event) {
    if (!event.active) Deactivate(0.5f);
  });
}

void DashEffect::Activate(EntityRefOf<ZarnUnit> unit) {
  Object* view = QuantumHelper::FindUnit(unit) ? ZarnGameObjectManager::ViewOf(unit) : nullptr;
  // With nothing to follow, the effect still has to go through Deactivate, or its object would
  // stay in the scene.
  if (!view) return Deactivate(0.05f);
  GetObject().SetParent(view, engine::Keep::Local);
  GetObject().SetLocalPosition({0, 0.4f, 0});
  m_unitRef = unit;
  Run(Scale(0, 1, 0.5f));
}

void DashEffect::UpdateColor(StrengthTier tier) {
  const auto listed = std::ranges::find(m_colorsByStrength, tier, &ColorInfo::strength);
  // The change starts from the tint now in use. A tier that is not listed leads to the default
  // colour.
  const Colour from = m_meshRenderer->BlockOf(0).GetColour("_TintColor");
  const Colour to = listed == m_colorsByStrength.end() ? Colour{} : listed->color;
  Run(CoroutinesUtils::Lerp(0.5f, 0, 1, [this, from, to](float share) {
    particles->colour = engine::Lerp(from, to, share);
    engine::MaterialBlock block;
    // The present block is read first, so that setting it again changes the tint and keeps its
    // other properties.
    m_meshRenderer->GetBlock(block);
    block.SetColour("_TintColor", particles->colour);
    m_meshRenderer->SetBlock(block);
  }));
}

void DashEffect::Deactivate(float time) {
  if (std::exchange(m_onDeactivate, true)) return;
  m_unitRef = {};
  // Growth and colour change are stopped first, or they would go on working beside the shrinking.
  StopAll();
  Run(Scale(1, 0, time, [this] { Destroy(GetObject()); }));
}

void DashEffect::OnFrame() {
  if (m_onDeactivate || !QuantumHelper::CurrentFrame()) return;
  const ZarnUnit* unit = QuantumHelper::FindUnit(m_unitRef);
  // The whirl belongs to running with the ball: it ends when the unit is gone or does anything
  // else.
  if (!unit || unit->GetCurrentBehaviourType() != &BallRunnerBehaviour::Class) return Deactivate(0.25f);
  m_aura->SetLocalEuler({0, std::fmod(engine::Time().time * kAuraDegreesPerSecond, 360.0), 90});
}

Routine DashEffect::Scale(float from, float to, float time, std::function<void()> onFinish) {
  // The scale is read when Scale is called, and the share applies to that. An effect stopped at
  // half its growth therefore shrinks from half, without a jump.
  return CoroutinesUtils::Lerp(
      time, from, to, [this, full = GetObject().LocalScale()](float share) { GetObject().SetLocalScale(full * share); },
      std::move(onFinish));
}

// ---- MarkingLine

DEFINE_FIELDS(MarkingLine, Component);

void MarkingLine::Init(EntityRefOf<ZarnUnit> unitRef, EntityRefOf<ZarnUnit> targetRef, float yOffset) {
  m_unitRef = unitRef;
  m_targetRef = targetRef;
  m_yOffset = yOffset;
  EventRemoveMarkingLink::OnRaised.Add(*this, [this](const EventRemoveMarkingLink& event) {
    if (event.unit == m_unitRef) Destroy(GetObject());
  });
  // Draws the line at once instead of a frame later; the references and the offset must be set by
  // now.
  OnFrame();
}

void MarkingLine::OnFrame() {
  if (!QuantumHelper::CurrentFrame()) return;
  const Object* marker = ZarnGameObjectManager::ViewOf(m_unitRef);
  const Object* marked = ZarnGameObjectManager::ViewOf(m_targetRef);
  // A line needs both ends, so losing either view ends it.
  if (!marker || !marked) return Destroy(GetObject());
  const Vec3 lift(0, m_yOffset, 0);
  GetObject().Get<engine::LineRenderer>()->SetPoints(std::array{marker->Position() + lift, marked->Position() + lift});
  const ZarnUnit* unit = QuantumHelper::FindUnit(m_unitRef);
  if (unit && !unit->IsMarking()) Destroy(GetObject());
}

}  // namespace Kalvon::ZarnVorda
