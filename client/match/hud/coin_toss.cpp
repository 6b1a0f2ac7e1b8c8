/*
 * Shows a toss in code or through an animator. FlipCoin scales the coin up from the 0 that
 * OnEnable sets, throws it, waits, scales it down and switches it off before calling onFinish. The
 * shadow follows the coin's scale, but during the throw its height.
 */
#include "client/match/hud/coin_toss.h"

#include "client/ui/common/timed_routines.h"
#include "client/ui/common/views.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(CoinUI, Component, m_rotateCurve, m_positionCurve, m_shadow, m_landingParticles);

void CoinUI::OnEnable() {
  // Kept from the first time only, since FlipCoin leaves the coin at scale 0 and a later enabling
  // would store that.
  if (!m_initialScale) m_initialScale = GetObject().LocalScale();
  Scale(0);
  SetShown(m_shadow, true);
}

void CoinUI::Scale(float share) {
  GetObject().SetLocalScale(*m_initialScale * share);
  ScaleShadow(share);
}

void CoinUI::ScaleShadow(float scaleFactor) {
  if (m_shadow) m_shadow->SetLocalScale(Vec3(scaleFactor));
}

Routine CoinUI::FlipCoin(bool showFace, std::function<void()> onFinish) {
  const std::function<void(float)> scale = [this](float share) { Scale(share); };
  co_await CoroutinesUtils::Lerp(0.5f, 0, 1, scale);
  co_await CoroutinesUtils::Delay(0.5f);
  // 8 turns end as they began; half a turn more, 3060 degrees, ends on the other side.
  co_await Throw(showFace ? 8 * 360 : 8.5f * 360);
  co_await CoroutinesUtils::Delay(1.2f);
  co_await CoroutinesUtils::Lerp(0.25f, 1, 0, scale);
  SetShown(m_shadow, false);
  SetActive(false);
  RunIfSet(onFinish);
}

Routine CoinUI::Throw(float objectiveAngle) {
  constexpr float kTime = 2, kHeight = 14;
  return CoroutinesUtils::Lerp(kTime, 0, 1, [this, objectiveAngle, landed = false](float t) mutable {
    const float height = m_positionCurve.At(t);
    const Vec3 place = GetObject().Position();
    GetObject().SetPosition({place.x, kHeight * height, place.z});
    GetObject().SetLocalEuler({objectiveAngle * m_rotateCurve.At(t) + 90, 0, 0});
    // Full size on the ground, half at a height share of 0.25, gone from 0.5 up.
    ScaleShadow(std::clamp(1 - 2 * height, 0.0f, 1.0f));
    if (t > 0.95f && !std::exchange(landed, true) && m_landingParticles) m_landingParticles->Play();
  });
}

DEFINE_FIELDS(CoinToss, Component, m_tossTrigger, m_headTrigger, m_tailTrigger);

void CoinToss::Trigger(const std::string& name) {
  if (auto* animator = GetObject().Get<engine::Animator>()) animator->SetTrigger(name);
}

}  // namespace Kalvon::ZarnVorda
