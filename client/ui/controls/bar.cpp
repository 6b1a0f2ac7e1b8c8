/*
 * Draws a value out of a maximum as the fill of a picture and tells listeners about changes. Both
 * setters end up in OnValueChanged, which sets up, redraws, decides on visibility and then raises
 * its event. SetValue goes on to report a change of the whole part separately.
 */
#include "client/ui/controls/bar.h"

#include "client/ui/common/views.h"

namespace Kalvon::ZarnVorda {
namespace {

void PaintBarLabel(const Ref<Text>& label, Colour colour, bool paintOutline) {
  if (!label) return;
  if (paintOutline) {
    label->outline = colour;
  } else {
    label->colour = colour;
  }
}

}  // namespace

DEFINE_FIELDS(BarUI, Component, m_container, m_image, m_mainLabel, m_maxLabel, m_value, m_maxValue, m_hideOnFull);

void BarUI::InitOnce() {
  if (!m_init) Init();
}

void BarUI::Init() {
  m_init = true;
  if (!m_container && m_image) m_container = m_image->GetObject().Parent();
}

void BarUI::SetMaxValue(float maxValue) {
  m_maxValue = maxValue;
  OnValueChanged();
}

void BarUI::SetValue(float value) {
  m_value = value;
  OnValueChanged();
  // The cast cuts towards zero: going from 2.1 to 2.9 stays at 2 and skips the hook, going on to
  // 3.1 calls it.
  const int whole = static_cast<int>(value);
  if (whole == m_nValue) return;
  m_nValue = whole;
  OnIntValueChanged();
  // Updated after the hook, which can thus compare both values; on its first call it finds INT_MIN
  // here.
  m_nLastValue = whole;
}

void BarUI::OnValueChanged() {
  // A setter may be called before OnWake, and the container used below must be filled in by then.
  InitOnce();
  // 3 of 10 fills 0.3; a maximum of 0 gives an empty bar instead of a division by zero.
  m_image->fillAmount = m_maxValue == 0 ? 0 : m_value / m_maxValue;
  SetIsBarVisible(!(m_hideOnFull && IsFull()));
  OnValueChangedEvent.Raise();
}

void BarUI::OnMaxValueChanged() {
  InitOnce();
  OnMaxValueChangedEvent.Raise();
}

void BarUI::SetWidth(float width) {
  Rect& frame = *m_image->GetObject().Parent()->GetRect();
  frame.SetSizeDelta({width, frame.SizeDelta().y});
}

void BarUI::SetMainLabelText(std::string_view text) { SetText(m_mainLabel, text); }
void BarUI::SetMaxLabelText(std::string_view text) { SetText(m_maxLabel, text); }
void BarUI::SetMainLabelColor(Colour colour, bool paintOutline) { PaintBarLabel(m_mainLabel, colour, paintOutline); }
void BarUI::SetMaxLabelColor(Colour colour, bool paintOutline) { PaintBarLabel(m_maxLabel, colour, paintOutline); }

}  // namespace Kalvon::ZarnVorda
