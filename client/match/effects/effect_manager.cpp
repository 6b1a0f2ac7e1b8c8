/*
 * Subscribes to match events on waking and answers them with copies of prefabs, in two systems of
 * coordinates: arrows, cones and the circle become children of m_Field and are laid out in its
 * local x and y, while bursts, dust and shadows are placed in the world. Block and landing bursts
 * come from two pools and go back when GameplayVfx has counted out its time. The preview arrow and
 * the circle are held and reused; other markers are copied afresh. Hints about play ask the debug
 * config at the moment they are wanted. OnSingletonAwake builds the pools, so it must run before a
 * burst is asked for.
 */
#include "client/match/effects/effect_manager.h"

#include "client/match/effects/unit_markers.h"
#include "client/match/stage/conversions.h"
#include "client/match/stage/field_rotator.h"
#include "client/match/stage/game_object_manager.h"
#include "client/match/stage/quantum_helper.h"
#include "client/match/units/followers.h"
#include "client/ui/common/views.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr Colour kKickTargetColour{1, 0.92156863f, 0.015686275f, 1};
// UICone turns this into a share of a full circle: 130 / 360 fills about 0.36 of it.
constexpr float kPassConeDegrees = 130;

// Asked at every event: online the scene is older than the match.
bool ShowsGameplayEffects() {
  // Without a config the answer is no, so a hint that comes too early is dropped, not kept for
  // later.
  const DebugConfigFields* config = QuantumHelper::Config();
  return config && !config->hideOnFieldGameplayEffects;
}

// The prefab's own rotation is passed on, so an effect that was built tilted stays tilted.
Object& CopyAt(const EffectManager::Effect& effect, Vec3 position) {
  return Copy(*effect->root, position, effect->root->LocalRotation());
}

}  // namespace

DEFINE_FIELDS(GameplayVfx, Component, m_visibleTime);

// A pooled effect is used again, so the timer starts over here. Otherwise the second use would
// find its time already up and end on its first frame.
void GameplayVfx::ShowVfx(std::function<void()> onDestroyVfx) {
  m_onDestroyVfx = std::move(onDestroyVfx);
  m_timer = 0;
}

void GameplayVfx::OnFrame() {
  m_timer += engine::Time().step;
  // The callback is emptied before it is called, so it runs once per ShowVfx even if frames go on.
  // With a visible time of 1 and steps of 0.4 the timer reads 0.4, 0.8, 1.2, and the third frame
  // ends the effect.
  if (m_timer >= m_visibleTime && m_onDestroyVfx) std::exchange(m_onDestroyVfx, {})();
}

DEFINE_FIELDS(EffectManager, MonoSingleton, m_blockEffectPrefab, m_landingEffectPrefab, m_celebrationEffectPrefab,
              m_dustEffectPrefab, m_dashEffectPrefab, m_markingEffectPrefab, m_coneUIPrefab, m_uICircleOutlinePrefab,
              m_UIArrowPrefab, m_waypointArrowColor, m_blobShadowPrefab, m_ballBlobShadowPrefab, m_shadowOffset,
              m_shadowRotation, m_shadowsScale, m_Field, previewArrowX, previewArrowLength, previewArrowWidth,
              previewArrowHeadSize, previewArrowColor, passArrowColor, coneColorLocal, coneColorOpponent);

void EffectManager::OnSingletonAwake() {
  m_blockEffectPool.emplace(*m_blockEffectPrefab->root);
  m_landingEffectPool.emplace(*m_landingEffectPrefab->root);

  EventSpawnBlockEffect::OnRaised.Add(*this, [this](const auto& event) { SpawnBlockEffect(event); });
  EventToggleDashEffect::OnRaised.Add(*this, [this](const auto& event) { ToggleDashEffect(event); });
  EventShowMarkingLink::OnRaised.Add(*this, [this](const auto& event) { ShowMarkingLink(event); });
  EventTogglePassCone::OnRaised.Add(*this, [this](const auto& event) { TogglePassCone(event); });
  EventShowWaypoint::OnRaised.Add(*this, [this](const auto& event) { ShowWaypoint(event); });
  EventSpawnDustEffect::OnRaised.Add(*this, [this](const auto& event) { SpawnDust(ToWorld(event.position)); });
  // The circle does not ask ShowsGameplayEffects, so it appears even where the arrows and cones
  // are hidden.
  EventShowKickTargetCircle::OnRaised.Add(
      *this, [this](const auto& event) { DisplayCircleOutline(AsVector2(event.position), ToFloat(event.duration)); });
  EventSpawnCelebrationEffect::OnRaised.Add(*this, [this](const auto& event) {
    Object& burst = CopyAt(m_celebrationEffectPrefab, ToWorld(event.position));
    burst.SetLocalScale(burst.LocalScale() * 1.5f);
  });
}

// What waits in a pool stands outside the scene's own objects.
void EffectManager::OnSingletonDestroy() {
  // Needs both optionals filled by OnSingletonAwake. The loop goes over pointers, so it works on
  // the pools themselves.
  for (ZarnObjectPool* pool : {&*m_blockEffectPool, &*m_landingEffectPool}) {
    pool->IterateAllElements([](Object& effect) { Destroy(effect); });
  }
}

// ---- Markers

Object& EffectManager::InstantiateUIOnField(const Object& prefab) {
  // Whatever offset or tilt the prefab carries is dropped once it hangs under m_Field; its scale
  // is kept. Only then can later code use field coordinates as local positions.
  Object& marker = Copy(prefab, m_Field);
  marker.SetLocalPosition(Vec3(0));
  marker.SetLocalEuler(Vec3(0));
  return marker;
}

// Without a Show the arrow's OnFrame does nothing, so it has to be painted here, once, at full
// length.
UIArrow& EffectManager::DrawUIArrow(Vec2 startPosition, Vec2 targetPosition, const UIArrow::Look& look) {
  UIArrow& arrow = *InstantiateUIOnField(*m_UIArrowPrefab->root).Get<UIArrow>();
  arrow.InitializeArrow(startPosition, targetPosition, look);
  arrow.UpdateArrow();
  return arrow;
}

UIArrow& EffectManager::DrawAnimatedUIArrow(Vec2 startPosition, Vec2 targetPosition, const UIArrow::Look& look,
                                            const UIArrow::Show& show) {
  UIArrow& arrow = *InstantiateUIOnField(*m_UIArrowPrefab->root).Get<UIArrow>();
  // The Show makes InitializeArrow draw a first, transparent picture, and OnFrame does the rest;
  // no UpdateArrow is needed here.
  arrow.InitializeArrow(startPosition, targetPosition, look, show);
  return arrow;
}

UIArrow::Look EffectManager::PreviewLook(Colour colour) const {
  return {.color = colour, .headSize = previewArrowHeadSize, .bodyWidth = previewArrowWidth};
}

void EffectManager::DisplayPreviewArrow(PreviewArrowPositions position) {
  if (!ShowsGameplayEffects()) return;
  // Relies on the order Left, Center, Right: with previewArrowX at 3 they give -3, 0 and 3.
  const float x = previewArrowX * (static_cast<float>(position) - 1);
  // A length of 10 gives a tip at 5 and a tail at -5. On a rotated field the two change places,
  // while x stays as it is.
  const float tip = previewArrowLength / (FieldOpponentRotator::IsFieldRotated() ? -2.0f : 2.0f);
  if (!m_previewArrow) m_previewArrow = InstantiateUIOnField(*m_UIArrowPrefab->root).Get<UIArrow>();
  m_previewArrow->SetActive(true);
  m_previewArrow->InitializeArrow({x, -tip}, {x, tip}, PreviewLook(previewArrowColor));
  m_previewArrow->UpdateArrow();
}

void EffectManager::HidePreviewArrow() { SetShown(m_previewArrow, false); }

void EffectManager::DisplayPassArrow(Vec2 qbPosition, Vec2 targetPosition) {
  if (!ShowsGameplayEffects()) return;
  // circleSize keeps its default of 1, so the body starts half a unit away from qbPosition, at the
  // edge of the circle.
  UIArrow::Look look = PreviewLook(passArrowColor);
  look.showCircleOutline = true;
  DrawAnimatedUIArrow(qbPosition, targetPosition, look, {.animateArrowLength = true, .duration = 0.75f});
}

void EffectManager::DisplayCircleOutline(Vec2 position, float duration) {
  // The circle destroys itself after fading out, so a later call may have to make a new one. A
  // call while it still shows moves it and starts its time again. The fades come on top of the
  // duration: 2 seconds become 2.4.
  if (!m_circleOutline) m_circleOutline = InstantiateUIOnField(*m_uICircleOutlinePrefab->root).Get<UICircleOutline>();
  m_circleOutline->SetActive(true);
  m_circleOutline->Activate(position, duration, 0.2f, kKickTargetColour);
}

void EffectManager::ShowMarkingLink(const EventShowMarkingLink& event) {
  if (!ShowsGameplayEffects()) return;
  Copy(*m_markingEffectPrefab->root, m_Field).Get<MarkingLine>()->Init(event.unit, event.target, 0.5f);
}

void EffectManager::TogglePassCone(const EventTogglePassCone& event) {
  const ZarnUnit* unit = QuantumHelper::FindUnit(event.unit);
  // Switching off needs nothing here, because each cone listens to the same event and fades itself
  // out.
  if (!event.active || !unit || !ShowsGameplayEffects()) return;
  Object& cone = Copy(*m_coneUIPrefab->root, m_Field);
  // The 90 lays the cone flat; the 180 makes the cone of team 1 face the other way.
  cone.SetEuler({90, 0, unit->team.index == 1 ? 180 : 0});
  cone.Get<UICone>()->Activate(ToFloat(event.radius), kPassConeDegrees,
                               QuantumHelper::IsLocalTeam(unit->team) ? coneColorLocal : coneColorOpponent, event.unit);
}

void EffectManager::ShowWaypoint(const EventShowWaypoint& event) {
  const ZarnUnit* unit = QuantumHelper::FindUnit(event.unit);
  if (!unit || !ShowsGameplayEffects()) return;
  UIArrow& arrow =
      DrawUIArrow(AsVector2(unit->GetXZPosition()), AsVector2(event.waypoint), {.color = m_waypointArrowColor});
  // A plain arrow has no end of its own. The added Waypoint destroys it when its time or the
  // picking of plays is over.
  arrow.GetObject().Add<Waypoint>().Init(event.unit);
}

// ---- Shadows

ShadowFollower& EffectManager::MakeShadow(const Effect& prefab, Object& caster) {
  // The angle is read once, when the shadow is made; a field that turns later does not turn the
  // shadow from here.
  const float turn = FieldOpponentRotator::IsFieldRotated() ? FieldOpponentRotator::Instance()->Angle() : 0;
  ShadowFollower& shadow = *Copy(*prefab->root).Get<ShadowFollower>();
  shadow.GetObject().SetEuler(m_shadowRotation + Vec3(0, 0, turn));
  shadow.Setup(caster, m_shadowOffset, m_shadowsScale);
  return shadow;
}

ShadowFollower& EffectManager::InstantiateShadow(Object& shadowCaster) {
  return MakeShadow(m_blobShadowPrefab, shadowCaster);
}

ShadowFollower* EffectManager::InstantiateBallShadow(Object& shadowCaster) {
  const ZarnGameObjectManager* containers = ZarnGameObjectManager::Instance();
  // Checked before the copy is made, so that returning null leaves no stray shadow in the scene.
  if (!containers) return nullptr;
  ShadowFollower& shadow = MakeShadow(m_ballBlobShadowPrefab, shadowCaster);
  shadow.GetObject().SetParent(containers->EnvironmentContainer(), engine::Keep::Local);
  return &shadow;
}

// ---- Bursts

void EffectManager::ShowPooled(ZarnObjectPool& pool, Vec3 position, engine::Quat rotation) {
  GameplayVfx& effect = pool.Instantiate<GameplayVfx>(position, rotation);
  // The pool is a member of the manager, and the callback holds it only by reference. Hence the
  // manager is checked first: once it is gone, the pool must not be touched. A pool passed to
  // ShowPooled has to belong to this manager.
  effect.ShowVfx([manager = Ref(*this), &pool, &effect] {
    if (manager) pool.Destroy(effect);
  });
}

void EffectManager::SpawnBlockEffect(const EventSpawnBlockEffect& event) {
  ShowPooled(*m_blockEffectPool, ToWorld(event.position, 1), engine::LookRotation(ToWorld(event.direction)));
}

void EffectManager::SpawnLadingEffect(Vec3 position, engine::Quat rotation) {
  ShowPooled(*m_landingEffectPool, position, rotation);
}

// Height is dropped, so dust lies on the ground: (3, 1.2, 7) becomes (3, 0, 7).
Object& EffectManager::SpawnDust(Vec3 position) { return CopyAt(m_dustEffectPrefab, {position.x, 0, position.z}); }

void EffectManager::ToggleDashEffect(const EventToggleDashEffect& event) {
  // A running DashEffect hears the switch-off itself, so only the start is handled here.
  if (!event.active) return;
  DashEffect& dash = *Copy(*m_dashEffectPrefab->root).Get<DashEffect>();
  // Comes before Activate on purpose: if that finds no view, it deactivates the effect, and its
  // StopAll then ends the colour change too. The cast cuts off a fraction, so 2.7 counts as 2.
  dash.UpdateColor(static_cast<StrengthTier>(ToFloat(event.tackleResistance)));
  dash.Activate(event.unit);
}

}  // namespace Kalvon::ZarnVorda
