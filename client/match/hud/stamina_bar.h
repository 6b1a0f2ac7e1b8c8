#pragma once
// What floats over a unit: its stamina, its name and its card's level. Bar and name come and go by themselves.

#include "client/engine.h"
#include "platform/engine/draw/listed.h"

namespace Kalvon::ZarnVorda {

class ZarnBarStyle : public engine::DataAsset {
  DECLARE_FIELDS();

 public:
  Colour ContainerColor() const { return m_containerColor; }
  Colour FillColor() const { return m_fillColor; }

 private:
  Colour m_containerColor, m_fillColor;
};

class StaminaBar : public Component, public engine::Listed<StaminaBar> {
  DECLARE_FIELDS();

 public:
  void SetStyle(const ZarnBarStyle& style);
  void SetLabel(std::string_view label);
  void SetLevel(int level) { m_level->text = std::to_string(level); }

  void SetMaxValue(float maxValue);  // and fills it
  float Value() const { return m_value; }
  void SetValue(float value);  // a change flashes, and brings the bar into sight

  void Show(float time) { Fade(m_whole, *m_canvasGroup, true, time); }
  void Hide() { Fade(m_whole, *m_canvasGroup, false, kTime); }
  void ShowStaminaIndicator() { Fade(m_bar, *m_barCanvasGroup, true, kTime); }
  void HideStaminaIndicator(float time) { Fade(m_bar, *m_barCanvasGroup, false, time); }
  void ShowLabel() { Fade(m_name, *m_labelCanvasGroup, true, 0.15f); }
  void HideLabel(float time) { Fade(m_name, *m_labelCanvasGroup, false, time); }
  bool HasRoomForLabel() const;  // it would cover no name and no bar of another

 private:
  static constexpr float kTime = 0.33f;

  struct Part {
    bool shown = false;
    engine::Tween fade;
  };

  void OnWake() override;
  void OnLateFrame() override;
  static void Fade(Part& part, CanvasGroup& group, bool show, float time);

  Ref<CanvasGroup> m_canvasGroup, m_barCanvasGroup, m_labelCanvasGroup;
  Ref<Text> m_label, m_level;
  Ref<Image> m_fill, m_barBackground, m_levelBackground;
  Vec2 m_labelSoloPosition{0};  // of the name while there is no bar

  Vec2 m_labelInitialPosition{0};
  float m_labelWidth = 0;
  float m_value = 0, m_maxValue = 0;
  Colour m_fillInitialColor, m_fillDamageColor;
  Part m_whole, m_bar, m_name;
  engine::Tween m_change;
};

}  // namespace Kalvon::ZarnVorda
