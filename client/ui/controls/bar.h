#pragma once
// The base of every progress bar: a filled picture that shows a value out of a maximum.

#include <climits>

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class BarUI : public Component {
  DECLARE_FIELDS();

 public:
  virtual float MaxValue() const { return m_maxValue; }
  virtual void SetMaxValue(float maxValue);
  virtual float Value() const { return m_value; }
  virtual void SetValue(float value);
  bool IsFull() const { return m_value == m_maxValue; }
  void ForceFillAmount(float amount) { m_image->fillAmount = amount; }  // leaves the value

  virtual float Width() const { return m_image->GetRect()->Width(); }
  virtual void SetWidth(float width);  // of the fill's parent
  virtual bool IsBarVisible() const { return m_container->ActiveInScene(); }
  virtual void SetIsBarVisible(bool visible) { m_container->SetActive(visible); }
  bool HideOnFull() const { return m_hideOnFull; }
  void SetHideOnFull(bool hide) { m_hideOnFull = hide; }

  void SetMainLabelText(std::string_view text);
  void SetMaxLabelText(std::string_view text);
  void SetColor(Colour colour) { m_image->colour = colour; }
  void SetMainLabelColor(Colour colour, bool paintOutline = false);
  void SetMaxLabelColor(Colour colour, bool paintOutline = false);

  Event<> OnValueChangedEvent, OnMaxValueChangedEvent;

 protected:
  void OnWake() override { InitOnce(); }
  virtual void Init();
  virtual void OnValueChanged();       // redraws; also after a new maximum
  virtual void OnMaxValueChanged();    // for derived classes to call
  virtual void OnIntValueChanged() {}  // m_nLastValue still holds the former whole value
  void InitOnce();

  Ref<Object> m_container;  // left empty: the fill's parent
  Ref<Image> m_image;
  Ref<Text> m_mainLabel, m_maxLabel;
  float m_value = 0, m_maxValue = 10;
  int m_nValue = INT_MIN, m_nLastValue = INT_MIN;
  bool m_hideOnFull = false;
  bool m_init = false;
};

}  // namespace Kalvon::ZarnVorda
