/*
 * Draws the ball: its trail, its shadow and how solid it looks. BallView moves the model and calls
 * in here, while OnLateFrame fits the shadow to the height the model has by then. The mesh parts
 * and the shadow share m_alpha, so a fade takes both along. The trail is switched on and off by
 * itself and does not follow that alpha.
 */
#include "client/match/effects/ball_render.h"

#include "client/match/effects/effect_manager.h"
#include "client/match/units/followers.h"
#include "client/ui/common/timed_routines.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(BallRender, Component, m_trail, m_normalTrailColor, m_lobTrailColor, m_hailMaryTrailColor,
              m_shadowMaxScale, m_shadowMaxHeight);

void BallRender::OnWake() {
  m_animator = GetObject().GetBelow<engine::Animator>();
  // Without an EffectManager there is no shadow, and OnLateFrame then has nothing to do.
  if (auto* effects = EffectManager::Instance()) m_shadow = effects->InstantiateBallShadow(GetObject());
}

// The higher the ball, the smaller and fainter its shadow.
void BallRender::OnLateFrame() {
  if (!m_shadow) return;
  // A share of m_shadowMaxHeight. With 2 there and the ball at 1 it is 0.5, which gives the shadow
  // 0.625 of the ball's alpha.
  const float height = GetObject().Position().y / m_shadowMaxHeight;
  m_shadow->GetObject().SetLocalScale(Vec3(1.5f, 1, 1) * engine::Lerp(m_shadowMaxScale, 0.2f, height));
  m_shadow->SetAlpha(m_alpha * engine::Lerp(1.0f, 0.25f, height));
}

void BallRender::StartTrail(TransferType transferType, bool wobbly) {
  // A trail that is still emitting keeps its material, so StopTrail has to come first when a new
  // throw needs another.
  if (transferType == TransferType::Snap || m_trail->emitting) return;
  m_trail->materials = {GetTrailColor(transferType)};
  if (m_animator) m_animator->SetBool("Wobbly", wobbly);
  m_trail->ClearTrail();
  m_trail->emitting = true;
}

void BallRender::StopTrail(bool clear) {
  if (clear) m_trail->ClearTrail();
  m_trail->emitting = false;
}

void BallRender::SetTrailOffset(float offset) { m_trail->GetObject().SetLocalPosition({0, 0, offset}); }

const engine::Asset<engine::Material>& BallRender::GetTrailColor(TransferType transferType) const {
  switch (transferType) {
    case TransferType::None:
    case TransferType::Kick:
    case TransferType::PassOutOfBounds:
    case TransferType::PassLob:
      return m_lobTrailColor;
    case TransferType::PassHailMary:
      return m_hailMaryTrailColor;
    default:
      return m_normalTrailColor;
  }
}

void BallRender::EnableKnockDown(bool knockDown) {
  if (m_animator) m_animator->SetBool("knockDown", knockDown);
}

void BallRender::SetAlpha(float alpha) {
  // A fade still running would write over this value at its next step. Its onComplete is dropped
  // with it.
  StopAll();
  ApplyAlpha(alpha);
}

// Fade comes here and not to SetAlpha, which would stop the very routine that is calling.
void BallRender::ApplyAlpha(float alpha) {
  m_alpha = alpha;
  for (engine::MeshRenderer* part : GetObject().GetAllBelow<engine::MeshRenderer>()) SetRendererAlpha(*part, alpha);
}

void BallRender::ChangeAlphaOverTime(float time, float alpha, float delay, std::function<void()> onComplete) {
  StopAll();
  Run(Fade(time, alpha, delay, std::move(onComplete)));
}

Routine BallRender::Fade(float time, float alpha, float delay, std::function<void()> onComplete) {
  co_await engine::Seconds{delay};
  co_await CoroutinesUtils::Lerp(time, m_alpha, alpha, [this](float now) { ApplyAlpha(now); });
  if (onComplete) onComplete();
}

}  // namespace Kalvon::ZarnVorda
