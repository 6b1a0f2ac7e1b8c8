#pragma once
// Turns the match's events into short-lived things on the field, and makes arrows and shadows for others. Points are
// places on the field: (x, z) of the world.

#include "client/app/core/singleton.h"
#include "client/match/effects/field_markers.h"
#include "client/ui/common/object_pool.h"

namespace Kalvon::ZarnVorda {

class ShadowFollower;
struct EventShowMarkingLink;
struct EventShowWaypoint;
struct EventSpawnBlockEffect;
struct EventToggleDashEffect;
struct EventTogglePassCone;

enum class PreviewArrowPositions { Left, Center, Right };

// A pooled effect, which says when its time is up.
class GameplayVfx : public Component {
  DECLARE_FIELDS();

 public:
  void ShowVfx(std::function<void()> onDestroyVfx);

 private:
  void OnFrame() override;

  float m_visibleTime = 1, m_timer = 0;
  std::function<void()> m_onDestroyVfx;
};

class EffectManager : public MonoSingleton<EffectManager> {
  DECLARE_FIELDS();

 public:
  using Effect = engine::Asset<engine::Template>;

  // A copy that lies flat in the middle of the field: its x and y are the field's.
  Object& InstantiateUIOnField(const Object& prefab);
  template <class T>
  T& InstantiateUIOnField(const T& prefab) {
    return *InstantiateUIOnField(prefab.GetObject()).template Get<T>();
  }

  // The caller owns a plain arrow; an animated one ends itself.
  UIArrow& DrawUIArrow(Vec2 startPosition, Vec2 targetPosition, const UIArrow::Look& look);
  UIArrow& DrawAnimatedUIArrow(Vec2 startPosition, Vec2 targetPosition, const UIArrow::Look& look,
                               const UIArrow::Show& show);
  const Effect& UIArrowPrefab() const { return m_UIArrowPrefab; }

  void DisplayPreviewArrow(PreviewArrowPositions position);
  void HidePreviewArrow();
  void DisplayPassArrow(Vec2 qbPosition, Vec2 targetPosition);
  void DisplayCircleOutline(Vec2 position, float duration);  // there is one circle

  ShadowFollower& InstantiateShadow(Object& shadowCaster);
  ShadowFollower* InstantiateBallShadow(Object& shadowCaster);  // null without the scene's containers
  void SpawnLadingEffect(Vec3 position, engine::Quat rotation);
  Object& SpawnDust(Vec3 position);
  const Effect& GetDust() const { return m_dustEffectPrefab; }

  float previewArrowX = 3, previewArrowLength = 10, previewArrowWidth = 0.2f;
  Vec2 previewArrowHeadSize{0.5f, 1};
  Colour previewArrowColor, passArrowColor{0, 0, 1, 1};
  Colour coneColorLocal{0, 0, 1, 1}, coneColorOpponent{1, 0, 0, 1};

 private:
  void OnSingletonAwake() override;
  void OnSingletonDestroy() override;
  ShadowFollower& MakeShadow(const Effect& prefab, Object& caster);
  void ShowPooled(ZarnObjectPool& pool, Vec3 position, engine::Quat rotation);
  UIArrow::Look PreviewLook(Colour colour) const;

  void SpawnBlockEffect(const EventSpawnBlockEffect& event);
  void ToggleDashEffect(const EventToggleDashEffect& event);
  void ShowMarkingLink(const EventShowMarkingLink& event);
  void TogglePassCone(const EventTogglePassCone& event);
  void ShowWaypoint(const EventShowWaypoint& event);

  Effect m_blockEffectPrefab, m_landingEffectPrefab, m_celebrationEffectPrefab, m_dustEffectPrefab, m_dashEffectPrefab;
  Effect m_markingEffectPrefab, m_coneUIPrefab, m_uICircleOutlinePrefab, m_UIArrowPrefab;
  Effect m_blobShadowPrefab, m_ballBlobShadowPrefab;
  Colour m_waypointArrowColor;
  Vec3 m_shadowOffset{0}, m_shadowRotation{0}, m_shadowsScale{1};
  Ref<Object> m_Field;  // lies flat, and never turns

  std::optional<ZarnObjectPool> m_blockEffectPool, m_landingEffectPool;
  Ref<UIArrow> m_previewArrow;
  Ref<UICircleOutline> m_circleOutline;
};

}  // namespace Kalvon::ZarnVorda
