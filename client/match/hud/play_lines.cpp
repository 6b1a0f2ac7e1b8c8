/*
 * Draws a pass as an arc with a straight shadow, and a run as fading sprites with swinging arrows.
 * For the run, m_activate makes repeated calls do nothing, and both directions stop the routines
 * in progress before they start their own.
 */
#include "client/match/hud/play_lines.h"

#include "client/ui/common/timed_routines.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr float kRunFadeTime = 0.25f;

}  // namespace

DEFINE_FIELDS(PassLineUI, Component, m_line, m_shadow, m_shadowYPosition);

void PassLineUI::UpdateLine(float progress) {
  progress = std::clamp(progress, 0.0f, 1.0f);
  const Vec3 from(m_line->start.x, m_shadowYPosition, m_line->start.z);
  const Vec3 to(m_line->end.x, m_shadowYPosition, m_line->end.z);
  // The shadow lies flat at m_shadowYPosition: at progress 0.5, a pass from x 0 to x 10 has a
  // shadow that ends at x 5.
  m_shadow->SetPoints(std::array{from, engine::Lerp(from, to, progress)});
  m_line->UpdateLine(progress);
}

void PassLineUI::SetAlpha(float alpha) {
  Colour colour = m_line->GetColor();
  colour.a = alpha;
  m_shadow->OwnMaterial().SetColour("_Color", {1, 1, 1, alpha});
  m_line->SetColor(colour);
}

DEFINE_FIELDS(PlayTypeRunFeedBackUI, Component, m_sprites, m_arrows);

void PlayTypeRunFeedBackUI::Activate(Colour colour) {
  if (std::exchange(m_activate, true)) return;
  SetActive(true);
  // The caller's alpha becomes the full strength, and the sprites start clear. With 0.8, a share
  // of 0.5 gives 0.4.
  m_initialAlpha = std::exchange(colour.a, 0);
  ChangeColor(colour);
  // This also ends a fade-out still under way, whose last step would switch the object off again.
  StopAll();
  Run(CoroutinesUtils::Lerp(kRunFadeTime, 0, 1, [this](float share) { ChangeAlpha(share); }));
  Run(SwingArrows());
}

void PlayTypeRunFeedBackUI::Deactivate() {
  if (!std::exchange(m_activate, false)) return;
  StopAll();
  Run(CoroutinesUtils::Lerp(
      kRunFadeTime, 1, 0, [this](float share) { ChangeAlpha(share); }, [this] { SetActive(false); }));
}

void PlayTypeRunFeedBackUI::ChangeColor(Colour colour) {
  for (const auto& sprite : m_sprites) sprite->colour = colour;
}

void PlayTypeRunFeedBackUI::ChangeAlpha(float share) {
  for (const auto& sprite : m_sprites) sprite->colour.a = m_initialAlpha * share;
}

Routine PlayTypeRunFeedBackUI::SwingArrows() {
  // Runs until StopAll. t advances at half speed, so the depth goes from 0 to -0.25 and back once
  // a second.
  for (float t = 0;; t += engine::Time().step / 2) {
    for (const Ref<Object>& arrow : m_arrows) {
      arrow->SetLocalPosition(Vec3(Vec2(arrow->LocalPosition()), -engine::PingPong(t, 0.25f)));
    }
    co_await engine::NextFrame{};
  }
}

}  // namespace Kalvon::ZarnVorda
