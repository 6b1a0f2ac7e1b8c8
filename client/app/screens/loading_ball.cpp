/*
 * Fades the spinner and its optional background together, switching both on before they appear and
 * off once they have gone.
 */
#include "client/app/screens/loading_ball.h"

namespace Kalvon::ZarnVorda {

static engine::Tween FadeInstead(CanvasGroup& group, float alpha, float time) {
  // A fade still running would pull the same alpha the other way.
  engine::KillTweens(group);
  return engine::FadeTo(group, alpha, time);
}

DEFINE_FIELDS(LoadingBall, Component, m_canvasGroup, m_background);

void LoadingBall::FadeIn(float time, bool resetAlphaValue) {
  if (resetAlphaValue) m_canvasGroup->alpha = 0;
  for (const Ref<CanvasGroup>& group : {m_canvasGroup, m_background}) {
    if (!group) continue;
    group->SetActive(true);
    FadeInstead(*group, 1, time);
  }
}

void LoadingBall::FadeOut(float time) {
  for (const Ref<CanvasGroup>& group : {m_canvasGroup, m_background}) {
    // The group is captured by value, since the list it comes from is gone when the fade ends.
    if (group) FadeInstead(*group, 0, time).OnEnd([group] { group->SetActive(false); });
  }
}

}  // namespace Kalvon::ZarnVorda
