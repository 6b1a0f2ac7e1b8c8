/*
 * Lays out an arrow from sprites and leads a circle through its life. InitializeArrow stores
 * points and look, and UpdateArrow turns them into places, sizes and colours; OnFrame repeats that
 * only for an arrow with a Show, otherwise the caller must. The circle runs on routines: Activate
 * starts a chain of fading in, waiting, fading out and destroying, while OnFrame changes only its
 * scale.
 */
#include "client/match/effects/field_markers.h"

#include "client/ui/common/timed_routines.h"

namespace Kalvon::ZarnVorda {

// ---- UIArrow

DEFINE_FIELDS(UIArrow, Component, arrowHead, circleHead, arrowBody, circleOutline);

void UIArrow::InitializeArrow() {
  look.color = animatedColor = {};
  UpdateStyle();
}

void UIArrow::InitializeArrow(Vec2 origin, Vec2 target, const Look& newLook, std::optional<Show> show) {
  startPoint = origin;
  endPoint = target;
  look = newLook;
  animatedColor = look.color;
  m_show = show;
  UpdateStyle();
  if (!show) return;
  // Only the painted colour becomes transparent; look.color keeps the full alpha, which OnFrame
  // scales while fading.
  animatedColor.a = 0;
  UpdateArrow(0);
}

void UIArrow::UpdateStyle() {
  arrowHead->SetActive(look.style == ArrowStyle::Arrow);
  circleHead->SetActive(look.style == ArrowStyle::Circle);
}

void UIArrow::UpdateArrow(Vec2 origin, Vec2 target) {
  startPoint = origin;
  endPoint = target;
  UpdateArrow(0.5f);
}

void UIArrow::UpdateArrow(float animationProgress) {
  const bool grows = m_show && m_show->animateArrowLength;
  const Vec3 way((grows ? engine::Lerp(startPoint, endPoint, animationProgress) : endPoint) - startPoint, 0);
  const Vec2 along = engine::Normalised(way);
  // The sprites point along y: a way of (0, 5) gives no turn, (5, 0) gives -90 degrees.
  const float turn = glm::degrees(std::atan2(-way.x, way.y));

  const bool isRound = look.style == ArrowStyle::Circle;
  const float tail = look.showCircleOutline ? look.circleSize / 2 : 0;
  // For a way of 10, a head of length 1 and a circle of size 1, the tail takes 0.5 and the body
  // 8.5. The head is then centred at 9.5 and its tip touches 10. A round head is centred on the
  // end point, so only half of it is taken off.
  const float body = glm::length(way) - look.headSize.y / (isRound ? 2.0f : 1.0f) - tail;

  const auto lay = [&](engine::SpriteRenderer& part, Vec2 place, Vec2 size) {
    part.colour = animatedColor;
    part.GetObject().SetLocalPosition({place, 0});
    part.GetObject().SetLocalScale({size, 1});
    part.GetObject().SetLocalEuler({0, 0, turn});
  };
  circleOutline->SetActive(look.showCircleOutline);
  lay(*circleOutline, startPoint, Vec2(look.circleSize));
  lay(*arrowBody, startPoint + along * (tail + body / 2), {look.bodyWidth, body});
  if (isRound) return lay(*circleHead, endPoint, look.headSize);
  lay(*arrowHead, startPoint + along * (tail + body + look.headSize.y / 2), look.headSize);
}

void UIArrow::OnFrame() {
  if (!m_show) return;
  m_timer += engine::Time().step;
  if (m_timer > m_show->duration) return Destroy(GetObject());
  // Distance in time to the nearer end, so one formula fades both ways. With a duration of 0.5 and
  // a fade of 0.1, alpha is half at 0.05 and again at 0.45.
  const float fromEdge = std::min(m_timer, m_show->duration - m_timer);
  animatedColor.a = look.color.a * (fromEdge < m_show->fadeDuration ? fromEdge / m_show->fadeDuration : 1);
  UpdateArrow(m_timer / m_show->duration);
}

// ---- UICircleOutline

DEFINE_FIELDS(UICircleOutline, Component, m_spriteRenderer);

void UICircleOutline::Activate(Vec2 position, float duration, float fadeDuration, Colour color) {
  StopAll();
  m_onDeactivate = false;
  m_pulse = 0;
  // Taken only once, because OnFrame keeps changing the scale; a second reading in mid-pulse would
  // make a swollen size the new base.
  if (!m_initialScale) m_initialScale = m_spriteRenderer->GetObject().LocalScale();
  GetObject().SetLocalPosition({position, 0});
  m_spriteRenderer->colour = color;
  Run(Show(duration, fadeDuration));
}

void UICircleOutline::Deactivate(float time) {
  if (std::exchange(m_onDeactivate, true)) return;
  StopAll();
  Run(FadeOut(time));
}

void UICircleOutline::OnFrame() {
  if (!m_initialScale) return;
  // Swings between 0.8 and 1.2 of the initial scale, one pulse in about 3.14 seconds.
  m_spriteRenderer->GetObject().SetLocalScale(*m_initialScale * (1 + 0.2f * std::sin(m_pulse)));
  m_pulse += 2 * engine::Time().step;
}

Routine UICircleOutline::Show(float duration, float fadeDuration) {
  co_await Fade(0, 1, fadeDuration);
  co_await engine::Seconds{duration};
  // From here the circle is already leaving, so a call of Deactivate no longer restarts the fade.
  m_onDeactivate = true;
  co_await FadeOut(fadeDuration);
}

Routine UICircleOutline::Fade(float from, float to, float time) {
  return CoroutinesUtils::Lerp(
      time, 0, 1, [this, from, to](float share) { m_spriteRenderer->colour.a = engine::SmoothStep(from, to, share); });
}

Routine UICircleOutline::FadeOut(float time) {
  co_await Fade(1, 0, time);
  Destroy(GetObject());
}

}  // namespace Kalvon::ZarnVorda
