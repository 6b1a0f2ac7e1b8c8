#pragma once
// Bars that say how many of how many: "3/5".

#include "client/ui/controls/bar.h"

namespace Kalvon::ZarnVorda {

class ZarnBarUI : public BarUI {
  DECLARE_FIELDS();

 public:
  void UpdateBarValue(int v);
  void UpdateLabel(int v);

 protected:
  void OnStart() override;

  std::string m_separator = "/";
};

class BarFragment : public Component {
  DECLARE_FIELDS();

 public:
  void FillImmediately() { Set(1); }
  void SetEmpty() { Set(0); }  // a highlight stays
  engine::Tween FillAndHighlight(float duration, engine::Ease ease);
  void Highlight();

 private:
  void OnWake() override { SetEmpty(); }
  void Set(float amount) { m_canvasGroup->alpha = m_fill->fillAmount = amount; }

  Ref<Image> m_fill;
  Ref<CanvasGroup> m_canvasGroup;
  Ref<Object> m_highlight;
};

// One fragment for each unit, and at least two. They fill one after the other.
class ZarnFragmentBar : public Component {
  DECLARE_FIELDS();

 public:
  void Setup(int maxValue);                 // once
  void SetValue(int value, bool useDelay);  // a lower one at once
  void SetValueImmediately(int value);

 private:
  void CreateBarFragment(const BarFragment& fragment);
  void IncreaseValue(float delay);
  void UpdateLabel();

  Ref<BarFragment> m_startFragment, m_middleFragment, m_endFragment;
  float m_barFillDuration = 0.5f, m_barFillDelay = 2;
  engine::Ease m_barEase = engine::Ease::OutExpo;
  Ref<Object> m_barContainer;
  Ref<Text> m_label;
  std::string m_separator = "/";

  std::vector<Ref<BarFragment>> m_fragments;
  int m_currentValue = 0, m_desiredValue = 0, m_maxValue = 0;
  engine::Tween m_filling;
};

}  // namespace Kalvon::ZarnVorda
