/*
 * Flashes an overlay by moving its alpha and scale together, and rests it at alpha 0 and scale 1.
 */
#include "client/screens/common/stadium_render_item.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(GameStadiumRenderItem, Component, m_overlayImage, m_animScale, m_animFade, m_animTime, m_animEase);

// Jumps to the peak first, so that the way back starts there whatever was shown before.
void GameStadiumRenderItem::FadeOutAndScaleOverlay() {
  SetOverlay(m_animFade, m_animScale);
  Animate(0, 1);
}

void GameStadiumRenderItem::Animate(float alpha, float scale) {
  if (!m_overlayImage) return;
  FadeTo(*m_overlayImage, alpha, m_animTime).SetEase(m_animEase);
  // Both tweens last m_animTime, so one end handler serves for both. It also clears the overlay
  // after a fade-in.
  ScaleTo(m_overlayImage->GetObject(), Vec3(scale), m_animTime).SetEase(m_animEase).OnEnd([this] { SetOverlay(0, 1); });
}

void GameStadiumRenderItem::SetOverlay(float alpha, float scale) {
  if (!m_overlayImage) return;
  m_overlayImage->colour.a = alpha;
  m_overlayImage->GetObject().SetLocalScale(Vec3(scale));
}

}  // namespace Kalvon::ZarnVorda
