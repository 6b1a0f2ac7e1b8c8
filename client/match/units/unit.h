#pragma once
// The view of a football player: it dresses his model, lets it drop onto the field, and from then on tells it what he
// plays, where he looks and whether he has the ball.

#include "client/engine.h"
#include "client/match/looks/team_style.h"
#include "client/match/units/followers.h"
#include "client/match/units/unit_outline.h"
#include "client/match/units/unit_view_animator.h"
#include "platform/simulation/entity.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

class EntityPrefabRoot;
class UnitLookController;

class Unit : public Component {
  DECLARE_FIELDS();

 public:
  static constexpr float kTeleportFadeSeconds = 0.25f;  // to vanish, and again to come back at another place

  static Unit* Of(EntityRef unit);  // null without a view

  Object* Model() const { return m_model.Get(); }
  ZarnUnitTransformManager* TransformManager() const { return m_transformManager.Get(); }
  Object* BallPivot() const { return m_ballPivot.Get(); }  // these two are null until the view has started
  Object* StaminaBarRefPoint() const { return m_staminaBarPoint.Get(); }
  Object* SearchChild(std::string_view name) const;

  Component* StaminaBar() const { return m_staminaBar.Get(); }
  void SetStaminaBar(Component* bar) { m_staminaBar = bar; }

  Routine FallAnimationSnap();

 private:
  void OnStart() override;
  void OnFrame() override;
  void OnLateFrame() override;
  void OnDestroy() override;
  void Subscribe();
  Routine FallAnimation(float duration);
  Routine Teleport();

  std::string m_ballPivotName, m_staminaBarRefPoint = "Base_Hips";
  Ref<Object> m_model;
  Ref<TeamStyleUpdater> m_styleUpdater;
  Ref<ZarnUnitTransformManager> m_transformManager;
  Ref<UnitOutline> m_outline;
  UnitOutline::VisualConfig m_normalOutline, m_ballCarrierOutline;
  Ref<Object> m_ballCarrierMark, m_ballCarrierPointer;
  engine::Asset<ZarnArchetypeAnimator> m_animators;
  engine::Asset<engine::Template> m_deploymentArchetypeIconPrefab;

  EntityRefOf<ZarnUnit> m_unit{};
  Ref<UnitViewAnimator> m_animator;
  Ref<UnitLookController> m_lookController;
  Ref<ZarnUnitFade> m_fade;
  Ref<ShadowFollower> m_shadow;
  Ref<Object> m_ballPivot, m_staminaBarPoint;
  Ref<Component> m_staminaBar;
};

}  // namespace Kalvon::ZarnVorda
