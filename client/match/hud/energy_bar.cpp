/*
 * Draws a value as a sliding fill, a row of sections for its whole units and a label. SetValue
 * stores the clamped value at once and starts a countdown, and OnFrame moves the fill towards that
 * value until the time runs out. OnIntValueChanged lights the sections, fades in a highlight and
 * renews the label. SetMaxValue destroys sections and highlights and builds them anew, so do not
 * keep references to them across it. The two simpler bars pass their value straight to a slider.
 */
#include "client/match/hud/energy_bar.h"

#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/text.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnSliderBarSection, Component, m_canvasGroup, m_fadeIn, m_fadeOut, OnFadeInCompleted,
              OnFadeOutCompleted, &ZarnSliderBarSection::FadeIn, &ZarnSliderBarSection::FadeOut);

void ZarnSliderBarSection::Fade(bool visible) {
  // A section starts as hidden, so a first FadeOut changes nothing. LightSections can call this
  // for each section without restarting fades.
  if (std::exchange(m_isVisible, visible) == visible) return;
  const Transition& how = visible ? m_fadeIn : m_fadeOut;
  engine::KillTweens(*m_canvasGroup);
  engine::FadeTo(*m_canvasGroup, visible ? 1 : 0, how.duration).SetEase(how.ease).OnEnd([this, visible] {
    (visible ? OnFadeInCompleted : OnFadeOutCompleted).Raise();
  });
  // Without toScale, fromScale is ignored. With both, each step takes the full duration: a fade of
  // 0.2 seconds comes with 0.4 seconds of scaling.
  if (!how.toScale) return;
  engine::Sequence scaling(*this);
  if (how.fromScale) {
    scaling.Append(engine::ScaleTo(GetObject(), Vec3(*how.fromScale, 1), how.duration).SetEase(how.fromEase));
  }
  scaling.Append(engine::ScaleTo(GetObject(), Vec3(*how.toScale, 1), how.duration).SetEase(how.toEase));
}

DEFINE_FIELDS(ZarnSliderBar, BarUI, m_canvasGroup, m_fillBar, m_sectionPrefab, m_highlightPrefab, m_sectionsHolder,
              m_highlightsHolder, m_fullEnergyVFX, m_initValue, m_initMaxValue, m_sliderSmoother, m_autoSetupLabel,
              m_labelFormat, m_subLabelFormat);

void ZarnSliderBar::Init() {
  m_init = true;
  // First, as SetValue clamps to the maximum.
  SetMaxValue(m_initMaxValue);
  SetValue(m_initValue);
}

void ZarnSliderBar::SetValue(float value) {
  const float clamped = std::clamp(value, 0.0f, MaxValue());
  // An unchanged value must not restart the countdown, or one written in each frame would never
  // arrive.
  if (clamped != Value()) m_slideLeft = m_sliderSmoother;
  BarUI::SetValue(clamped);
}

void ZarnSliderBar::SetValueSmooth(float newValue, float duration, engine::Ease ease) {
  engine::NumberTo(*this, Value(), newValue, duration, [this](float value) { SetValue(value); }).SetEase(ease);
}

// A match writes the value in every frame, so the fill follows here and not by a tween for each.
void ZarnSliderBar::OnFrame() {
  SetShown(m_fullEnergyVFX, m_forcedFullManaVFX);
  if (!m_slideLeft) return;
  const float step = engine::Time().step;
  const bool arrives = step >= *m_slideLeft;
  // With 0.1 seconds left and frames of 0.04, the fill takes 40% of the gap, then 0.04 / 0.06 of
  // the rest, then lands on the value itself. The arrival branch also keeps a zero smoothing time
  // out of the division.
  m_fillBar->SetValue(arrives ? Value() : engine::Lerp(m_fillBar->Value(), Value(), step / *m_slideLeft));
  *m_slideLeft -= step;
  if (!arrives) return;
  // Before the event, so that a value set by a listener keeps its new countdown.
  m_slideLeft.reset();
  if (IsFull()) OnCompletedEvent.Raise();
}

void ZarnSliderBar::SetMaxValue(float maxValue) {
  BarUI::SetMaxValue(maxValue);
  m_fillBar->maximum = maxValue;
  Rebuild(m_builtSections, m_sectionPrefab, m_sectionsHolder);
  Rebuild(m_builtHighlights, m_highlightPrefab, m_highlightsHolder);
  LightSections();
  if (m_autoSetupLabel) SetMaxLabelText(GetLabelFormatted(m_subLabelFormat));
}

void ZarnSliderBar::Rebuild(Sections& built, const Ref<ZarnSliderBarSection>& prefab, const Ref<Object>& holder) {
  for (const auto& section : std::exchange(built, {})) engine::Destroy(section->GetObject());
  if (!prefab) return;
  for (int i = 0; i < static_cast<int>(MaxValue()); ++i) {
    built.emplace_back(engine::Copy(*prefab, holder));
    built.back()->SetActive(true);
  }
}

void ZarnSliderBar::LightSections() {
  for (int i = 0; const auto& section : m_builtSections) i++ < m_nValue ? section->FadeIn() : section->FadeOut();
}

void ZarnSliderBar::OnIntValueChanged() {
  LightSections();
  // Only a rise is highlighted, and only its last unit: from 3 to 5 the fifth fades in, not the
  // fourth.
  if (m_nValue > m_nLastValue && m_nValue >= 1 && m_nValue <= std::ssize(m_builtHighlights)) {
    m_builtHighlights[m_nValue - 1]->FadeIn();
  }
  if (m_autoSetupLabel) SetLabel(m_labelFormat, true);
}

void ZarnSliderBar::SetLabel(std::string_view newLabel, bool formatLabel) {
  SetMainLabelText(formatLabel ? GetLabelFormatted(newLabel) : std::string(newLabel));
}

std::string ZarnSliderBar::GetLabelFormatted(std::string_view format) const {
  const std::pair<std::string_view, std::string> values[] = {
      {"[{intval}]", std::to_string(static_cast<int>(Value()))},
      {"[{val}]", fmt::format("{:.7g}", Value())},
      {"[{maxVal}]", std::to_string(static_cast<int>(MaxValue()))},
      {"[{locMax}]", ZarnLoc::GetTranslationOrDefault("Common/manaBarMaxValue")},
      {"[{locStep}]", ZarnLoc::GetTranslationOrDefault("Common/step")},
  };
  // With the default format, 4.7 of 10 reads "4 / 10", as the casts cut off the fraction.
  std::string label(format);
  for (const auto& [placeholder, value] : values) label = base::Replace(label, placeholder, value);
  return label;
}

void ZarnSliderBar::SetForceFullManaVFX(bool forced) {
  m_forcedFullManaVFX = forced;
  if (forced) SetShown(m_fullEnergyVFX, true);
}

DEFINE_FIELDS(ManaSlider, BarUI, slider, offsetValue);

void ManaSlider::OnValueChanged() {
  BarUI::OnValueChanged();
  slider->SetValue(Value() + offsetValue);
}

DEFINE_FIELDS(ZarnAverageEnergyBarUI, BarUI, m_bar);

void ZarnAverageEnergyBarUI::OnValueChanged() {
  BarUI::OnValueChanged();
  m_bar->SetValue(Value());
}

DEFINE_FIELDS(ZarnSliderBarUIElement, UIElement, m_sliderBarOwner);

}  // namespace Kalvon::ZarnVorda
