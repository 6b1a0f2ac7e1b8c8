#pragma once
// The picture of a stadium on Home. It flashes when the stadium road opens and closes.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class GameStadiumRenderItem : public Component {
  DECLARE_FIELDS();

 public:
  void FadeInAndScaleOverlay() { Animate(m_animFade, m_animScale); }
  void FadeOutAndScaleOverlay();

 private:
  void OnWake() override { SetOverlay(0, 1); }
  void Animate(float alpha, float scale);
  void SetOverlay(float alpha, float scale);

  Ref<Image> m_overlayImage;
  float m_animScale = 1.1f, m_animFade = 0.9f, m_animTime = 0.15f;
  engine::Ease m_animEase = engine::Ease::OutExpo;
};

}  // namespace Kalvon::ZarnVorda
