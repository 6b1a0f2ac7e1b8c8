/*
 * Drives the view of one simulated unit. At start it finds the unit behind the view's entity,
 * hands its data to the style, outline, fade and animator components, takes the model out from
 * under the view and drops it onto the field. After that the frame loop copies simulation state
 * into these components, while events bring in tackles, relocations and animation triggers. The
 * transform manager's flags tie the parts together: onFall stops the frame loop during the drop,
 * and forcePosition hides the ball carrier's pointer while a teleport fades him out.
 */
#include "client/match/units/unit.h"

#include "client/match/effects/effect_manager.h"
#include "client/match/hud/field_labels.h"
#include "client/match/stage/conversions.h"
#include "client/match/stage/field_rotator.h"
#include "client/match/stage/game_object_manager.h"
#include "client/match/stage/quantum_helper.h"
#include "client/match/stage/view_updater.h"
#include "client/match/underlays/deployment_badge.h"
#include "client/match/units/look_controller.h"
#include "client/ui/common/timed_routines.h"
#include "client/ui/common/views.h"
#include "sim/host/card_template.h"
#include "sim/rules/match_data.h"
#include "sim/schema/frame.h"
#include "sim/units/card_asset.h"

namespace Kalvon::ZarnVorda {
namespace {

// A height in the world, not above the ground: the fall blends from it to the view's own y. With
// ground at 0, half the time gives 0.625.
constexpr float kDropHeight = 1.25f;
constexpr float kOutlineSeconds = 0.25f;

}  // namespace

DEFINE_FIELDS(Unit, Component, m_ballPivotName, m_staminaBarRefPoint, m_model, m_styleUpdater, m_transformManager,
              m_outline, m_normalOutline, m_ballCarrierOutline, m_ballCarrierMark, m_ballCarrierPointer, m_animators,
              m_deploymentArchetypeIconPrefab);

Unit* Unit::Of(EntityRef unit) {
  const Object* view = ZarnGameObjectManager::ViewOf(unit);
  return view ? view->Get<Unit>() : nullptr;
}

Object* Unit::SearchChild(std::string_view name) const {
  Object* found = GetObject().FindBelow(name);
  // After OnStart the model is a sibling of the view, so a search below the view no longer reaches
  // its bones.
  return found ? found : m_model->FindBelow(name);
}

void Unit::OnStart() {
  Object& view = GetObject();
  m_unit = view.Get<EntityPrefabRoot>()->UnitRef();
  const ZarnUnit* unit = QuantumHelper::FindUnit(m_unit);
  // Without a unit in the current frame the setup ends here: no events, no shadow, no fall.
  if (!unit) return m_model->SetActive(false);
  Frame& frame = *QuantumHelper::CurrentFrame();
  m_animator = view.Get<UnitViewAnimator>();
  m_lookController = view.Get<UnitLookController>();
  m_fade = view.Get<ZarnUnitFade>();
  m_ballPivot = SearchChild(m_ballPivotName);
  m_staminaBarPoint = SearchChild(m_staminaBarRefPoint);

  m_outline->SetVisuals(m_normalOutline, 0);
  m_styleUpdater->Initialize(*unit);
  m_fade->AddRenderers(m_styleUpdater->Renders());
  // Scaled before Init below, which takes the model's world scale as the divisor for his speed.
  m_model->SetLocalScale(m_model->LocalScale() * ToFloat(QuantumHelper::Config()->unitSize));

  const UnitAttributes& attributes = *unit->GetAttributes();
  m_animator->Init(m_animators ? m_animators->GetArchetypeAnimator(attributes.Role(), attributes.Archetype()) : nullptr,
                   m_model->WorldScale().y);
  // OnFrame does nothing during the fall, so this one call gives him his stance and animation
  // while he drops.
  m_animator->UpdateAnimator(frame, *unit);

  const ZarnGameObjectManager& containers = *Ref(ZarnGameObjectManager::Instance());
  view.SetParent(containers.UnitsContainer(), engine::Keep::Local);
  // Once it is beside the view, the model can be placed apart from it, as the fall does with its
  // height. Keeping the world transform preserves the scale set above.
  m_model->SetParent(view.Parent(), engine::Keep::World);
  m_transformManager->quantumGameObject = view;
  m_transformManager->isGhost = false;
  m_shadow = Ref(EffectManager::Instance())->InstantiateShadow(*m_model);
  m_shadow->GetObject().SetParent(containers.EnvironmentContainer(), engine::Keep::Local);
  m_fade->SetShadow(m_shadow.Get());

  const float fallTime = ToFloat(frame.GetGameData().matchData->unitDeployFallTime);
  Run(FallAnimation(fallTime));
  // Same duration as the fall, so the shadow has its full size when the model lands.
  Run(m_shadow->ScaleAnimation(fallTime, m_shadow->NormalScale()));
  Subscribe();

  // Subscribe comes before this return, so units without a badge still get their events.
  if (!m_deploymentArchetypeIconPrefab || unit->IsFreeUnit()) return;
  Copy(*m_deploymentArchetypeIconPrefab->root)
      .Get<DeploymentArchetypeIcon>()
      ->Init(*m_model, attributes, FieldOpponentRotator::IsFieldRotated(), ZarnCardTemplate::Of(unit->GetCard()));
}

void Unit::Subscribe() {
  // The events are raised for whichever unit is concerned, so the handlers compare with m_unit
  // before they act.
  EventTackle::OnRaised.Add(*this, [this](const EventTackle& event) {
    if (event.target == m_unit) m_animator->Tackled(ToFloat(event.angle));
  });
  EventRelocateUnit::OnRaised.Add(*this, [this](const EventRelocateUnit& event) {
    if (event.unit == m_unit) Run(Teleport());
  });
  EventUnitAnimation::OnRaised.Add(*this, [this](const EventUnitAnimation& event) {
    if (event.unit != m_unit) return;
    m_animator->PlayAnimation(event.trigger, ToFloat(event.variantTrigger), ToFloat(event.animDirection),
                              event.animSuccess, event.variantIndex);
  });
}

void Unit::OnFrame() {
  const ZarnUnit* unit = QuantumHelper::FindUnit(m_unit);
  if (!unit || m_transformManager->onFall) return;
  m_animator->UpdateAnimator(*QuantumHelper::CurrentFrame(), *unit);
  // The first call comes after the fall; until then the look controller keeps him looking straight
  // ahead.
  m_lookController->SetPosition(ToWorld(unit->targetLooker.headFacingPosition), false);
  m_lookController->SetQB(unit->unitAnimator.stance == UnitAnimationStance::QB);

  const GameState& state = QuantumHelper::GameData()->currentState;
  const bool hasBall = state.unitHasBall == m_unit;
  const bool isBetweenPlays = state.gamePhase == GamePhase::DeadBall || state.gamePhase == GamePhase::Setup;
  m_outline->SetVisuals(hasBall ? m_ballCarrierOutline : m_normalOutline, kOutlineSeconds);
  m_ballCarrierMark->SetActive(hasBall);
  // During the first half of a teleport forcePosition is false, and the pointer goes, since the
  // model is still fading at the old place.
  m_ballCarrierPointer->SetActive(hasBall && !isBetweenPlays && m_transformManager->forcePosition);
}

// In a scrum the mark on the ground is hidden; this one is not.
void Unit::OnLateFrame() {
  if (!m_ballCarrierPointer->ActiveSelf()) return;
  m_ballCarrierPointer->SetPosition(InFrontOfUnits(m_model->Position()));
  FaceCamera(*m_ballCarrierPointer);
}

// In the next frame the model follows its view, and the shadow goes with it.
void Unit::OnDestroy() {
  // Null if OnStart found no unit and stopped before it made a shadow.
  if (m_shadow) m_shadow->Deactivate();
}

Routine Unit::FallAnimation(float duration) {
  m_transformManager->onFall = true;
  SetShown(m_staminaBar, true);
  EffectManager::Instance()->SpawnLadingEffect(GetObject().Position(), engine::FromEuler({90, 0, 0}));
  co_await CoroutinesUtils::Lerp(duration, 0, 1, [this](float share) {
    const Vec3 ground = GetObject().Position();
    // The view's position is read again at each step, so the model still lands on it if it moves
    // meanwhile.
    m_model->SetPosition({ground.x, engine::SmoothStep(kDropHeight, ground.y, share), ground.z});
    if (m_shadow) m_shadow->SetAlpha(share);
  });
  m_transformManager->onFall = false;
}

// The view moves at once; the model stays behind until nobody can see it jump.
Routine Unit::Teleport() {
  // The first pass, with 0, frees the model from its view, hides the stamina bar and fades him
  // from 1 to 0. The second, with 1, reverses all of it. The shadow's scaling runs beside the
  // awaited fade and takes as long, so the whole takes twice kTeleportFadeSeconds, half a second.
  for (const float alpha : {0.0f, 1.0f}) {
    m_transformManager->forcePosition = alpha > 0;
    SetShown(m_staminaBar, alpha > 0);
    if (m_shadow) Run(m_shadow->ScaleAnimation(kTeleportFadeSeconds, m_shadow->NormalScale() * alpha));
    co_await CoroutinesUtils::Lerp(kTeleportFadeSeconds, 1 - alpha, alpha,
                                   [this](float now) { m_fade->SetAlpha(now); });
  }
}

// Keeps the position interpolation at 0 for a second, then sends the model to the entity's place,
// and only after that turns interpolation on at 0.1.
Routine Unit::FallAnimationSnap() {
  EntityPrefabRoot& root = *GetObject().Get<EntityPrefabRoot>();
  root.interpolatePositionSpeed = 0;
  co_await engine::Seconds{1};
  m_transformManager->forcePosition = false;
  m_transformManager->GotoEntityPos();
  root.interpolatePositionSpeed = 0.1f;
}

}  // namespace Kalvon::ZarnVorda
