#pragma once
// Bars drawn by a slider. The first is the energy bar of a match: a fill that moves softly,
// and a section for each whole unit.

#include "client/ui/common/ui_element.h"
#include "client/ui/controls/bar.h"

namespace Kalvon::ZarnVorda {

class ZarnSliderBarSection : public Component {
  DECLARE_FIELDS();

 public:
  void FadeIn() { Fade(true); }
  void FadeOut() { Fade(false); }
  bool IsVisible() const { return m_isVisible; }

  engine::LayoutEvent<> OnFadeInCompleted, OnFadeOutCompleted;

 private:
  // It may scale too, to one size and then to another, each in the time of the fade.
  struct Transition {
    float duration = 0;
    engine::Ease ease = engine::Ease::OutExpo, fromEase = engine::Ease::OutExpo, toEase = engine::Ease::OutExpo;
    std::optional<Vec2> fromScale, toScale;
    RECORD(duration, ease, fromEase, toEase, fromScale, toScale)
  };

  void Fade(bool visible);

  Ref<CanvasGroup> m_canvasGroup;
  Transition m_fadeIn, m_fadeOut;
  bool m_isVisible = false;
};

class ZarnSliderBar : public BarUI {
  DECLARE_FIELDS();

 public:
  void SetValue(float value) override;  // kept within 0 and the maximum
  void SetValueSmooth(float newValue, float duration, engine::Ease ease);
  void SetMaxValue(float maxValue) override;
  bool IsBarVisible() const override { return m_canvasGroup->alpha > 0; }
  void SetIsBarVisible(bool visible) override { m_canvasGroup->alpha = visible ? 1 : 0; }

  void SetAutoSetupLabel(bool automatic) { m_autoSetupLabel = automatic; }
  void SetLabel(std::string_view newLabel, bool formatLabel);
  // Fills [{intval}], [{val}], [{maxVal}], [{locMax}] and [{locStep}].
  std::string GetLabelFormatted(std::string_view format) const;

  bool ForceFullManaVFX() const { return m_forcedFullManaVFX; }
  void SetForceFullManaVFX(bool forced);

  Event<> OnCompletedEvent;  // the fill has arrived at the maximum

 private:
  using Sections = std::vector<Ref<ZarnSliderBarSection>>;

  void Init() override;
  void OnIntValueChanged() override;
  void OnFrame() override;
  void Rebuild(Sections& built, const Ref<ZarnSliderBarSection>& prefab, const Ref<Object>& holder);
  void LightSections();

  Ref<CanvasGroup> m_canvasGroup;
  Ref<engine::Slider> m_fillBar;
  Ref<ZarnSliderBarSection> m_sectionPrefab, m_highlightPrefab;
  Ref<Object> m_sectionsHolder, m_highlightsHolder, m_fullEnergyVFX;
  float m_initValue = 0, m_initMaxValue = 10, m_sliderSmoother = 0.1f;
  bool m_autoSetupLabel = true;
  std::string m_labelFormat = "[{intval}] / [{maxVal}]", m_subLabelFormat = "[{locMax}]: [{maxVal}]";

  Sections m_builtSections, m_builtHighlights;
  std::optional<float> m_slideLeft;  // seconds until the fill has reached the value
  bool m_forcedFullManaVFX = false;
};

class ZarnSliderBarUIElement : public UIElement {
  DECLARE_FIELDS();

 public:
  using UIElement::Highlight;
  void Highlight(bool highlighted) override { m_sliderBarOwner->SetForceFullManaVFX(highlighted); }

 private:
  Ref<ZarnSliderBar> m_sliderBarOwner;
};

class ManaSlider : public BarUI {
  DECLARE_FIELDS();

 public:
  Ref<engine::Slider> slider;
  float offsetValue = 0;

 private:
  void OnValueChanged() override;
};

// The average cost of a deck.
class ZarnAverageEnergyBarUI : public BarUI {
  DECLARE_FIELDS();

  void OnValueChanged() override;

  Ref<engine::Slider> m_bar;
};

}  // namespace Kalvon::ZarnVorda
