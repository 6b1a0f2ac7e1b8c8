/*
 * Fades the background to a target alpha after a delay, as the one step behind both public fades.
 */
#include "client/app/menu/main_canvas.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(GameMainCanvas, MonoSingleton, m_background);

engine::Tween GameMainCanvas::FadeBackground(float alpha, float time, float delay) {
  return m_background ? FadeTo(*m_background, alpha, time).Delay(delay) : engine::Tween();
}

}  // namespace Kalvon::ZarnVorda
