#pragma once
// The ball as it is seen: model, trail and shadow. Where it is, BallView decides.

#include "client/engine.h"
#include "platform/engine/draw/renderers.h"
#include "sim/schema/enumerations.h"

namespace Kalvon::ZarnVorda {

class ShadowFollower;

class BallRender : public Component {
  DECLARE_FIELDS();

 public:
  engine::TrailRenderer& Trail() const { return *m_trail; }
  void StartTrail(TransferType transferType, bool wobbly);  // not for a snap; a running trail stays as it is
  void StopTrail(bool clear);
  void SetTrailOffset(float offset);
  const engine::Asset<engine::Material>& GetTrailColor(TransferType transferType) const;

  void EnableKnockDown(bool knockDown);

  float Alpha() const { return m_alpha; }
  void SetAlpha(float alpha);  // ends a fade
  void ChangeAlphaOverTime(float time, float alpha, float delay, std::function<void()> onComplete = {});

 private:
  void OnWake() override;
  void OnLateFrame() override;
  void ApplyAlpha(float alpha);
  Routine Fade(float time, float alpha, float delay, std::function<void()> onComplete);

  Ref<engine::TrailRenderer> m_trail;
  engine::Asset<engine::Material> m_normalTrailColor, m_lobTrailColor, m_hailMaryTrailColor;
  float m_shadowMaxScale = 1, m_shadowMaxHeight = 2;

  Ref<engine::Animator> m_animator;
  Ref<ShadowFollower> m_shadow;
  float m_alpha = 1;
};

}  // namespace Kalvon::ZarnVorda
