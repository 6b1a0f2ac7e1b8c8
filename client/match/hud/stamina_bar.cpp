/*
 * Fades three nested parts on their own: the whole, the stamina bar and the name. Each has a flag
 * and a tween that go through Fade, and the bar's alpha also steers where the name sits. A new
 * value runs one tween that drives fill, flash and swelling together, while HasRoomForLabel
 * compares this name with the visible parts of the other live bars.
 */
#include "client/match/hud/stamina_bar.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(StaminaBar, Component, m_canvasGroup, m_barCanvasGroup, m_labelCanvasGroup, m_label, m_level, m_fill,
              m_barBackground, m_levelBackground, m_labelSoloPosition);

void StaminaBar::OnWake() {
  m_labelInitialPosition = m_labelCanvasGroup->GetRect()->AnchoredPosition();
  // Alpha 0 matches the flags, which start as not shown; Fade relies on that agreement, since it
  // skips a part whose flag already fits.
  m_canvasGroup->alpha = m_barCanvasGroup->alpha = m_labelCanvasGroup->alpha = 0;
}

void StaminaBar::OnLateFrame() {
  // The bar's alpha is the blend: at 0 the name sits at its solo position, at 1 where it was laid
  // out, at 0.5 halfway.
  m_labelCanvasGroup->GetRect()->SetAnchoredPosition(
      engine::Lerp(m_labelSoloPosition, m_labelInitialPosition, m_barCanvasGroup->alpha));
}

void StaminaBar::SetStyle(const ZarnBarStyle& style) {
  const Colour fill = style.FillColor();
  // Moves a channel halfway to 1.5 and caps it at 1: 0.2 becomes 0.85, and 0.5 becomes 1.
  const auto pale = [](float part) { return std::min(1.0f, (part + 1.5f) / 2); };
  m_fillDamageColor = {pale(fill.r), pale(fill.g), pale(fill.b), pale(fill.a)};
  m_fill->colour = m_levelBackground->colour = m_fillInitialColor = fill;
  m_barBackground->colour = style.ContainerColor();
}

void StaminaBar::SetLabel(std::string_view label) {
  m_label->text = label;
  m_labelWidth = m_label->PreferredWidth();
}

void StaminaBar::SetMaxValue(float maxValue) {
  m_value = m_maxValue = maxValue;
  m_fill->fillAmount = 1;
}

void StaminaBar::SetValue(float value) {
  if (value == m_value) return;
  m_change.Kill();
  // m_value takes the new value at once, so Value() does not lag behind the animation. From 100 to
  // 60 of 100, t 0.5 gives a fill of 0.8, the full damage colour and a scale of 1.25.
  m_change = engine::NumberTo(*this, 0, 1, kTime, [this, from = std::exchange(m_value, value)](float t) {
               const float swell = engine::PingPong(t, 0.5f);
               m_fill->colour = engine::Lerp(m_fillInitialColor, m_fillDamageColor, 2 * swell);
               m_barCanvasGroup->GetObject().SetLocalScale(Vec3(1 + swell / 2));
               m_fill->fillAmount = m_maxValue > 0 ? engine::Lerp(from, m_value, t) / m_maxValue : 0;
             }).SetEase(engine::Ease::Linear);
  ShowStaminaIndicator();
}

bool StaminaBar::HasRoomForLabel() const {
  constexpr float kLineHeight = 30, kBarWidth = 70, kBarHeight = 20;  // in the label's own units
  // With a label 60 wide and a bar 70 wide, a hidden name needs 75 units of sideways distance to
  // appear, but a shown one stays down to 65.
  const float gap = m_name.shown ? 0 : 10;                            // or it would flicker at the limit
  // Positions are brought into the label's space, so that the fixed sizes hold whatever its scale
  // or rotation.
  const engine::Mat4 toLabel = glm::inverse(m_label->GetObject().WorldMatrix());
  const auto covers = [&](const Object& thing, float width, float height) {
    const Vec3 apart = glm::abs(Vec3(toLabel * engine::Vec4(thing.Position(), 1)));
    return apart.y < height && apart.x < (m_labelWidth + width) / 2 + gap;
  };
  return std::ranges::none_of(engine::AllLive<StaminaBar>(), [&](const StaminaBar* other) {
    if (other == this || !other->m_whole.shown) return false;
    return (other->m_name.shown && covers(other->m_label->GetObject(), other->m_labelWidth, kLineHeight)) ||
           (other->m_bar.shown && covers(other->m_barCanvasGroup->GetObject(), kBarWidth, kBarHeight));
  });
}

void StaminaBar::Fade(Part& part, CanvasGroup& group, bool show, float time) {
  // A repeated request returns here, so it neither restarts the fade nor changes its time.
  if (std::exchange(part.shown, show) == show) return;
  part.fade.Kill();
  part.fade = engine::FadeTo(group, show ? 1 : 0, time).SetEase(engine::Ease::Linear);
}

DEFINE_FIELDS(ZarnBarStyle, DataAsset, m_containerColor, m_fillColor);

}  // namespace Kalvon::ZarnVorda
