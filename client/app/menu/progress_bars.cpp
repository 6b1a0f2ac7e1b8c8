/*
 * Drives two kinds of bar labelled with value and maximum. One fills a single image by the share
 * reached. The other builds a row of fragments and fills them in turn, each finished tween
 * starting the next until the desired value is reached. Its Setup has to come first, since until
 * then the maximum is 0 and values are clamped to 0.
 */
#include "client/app/menu/progress_bars.h"

#include "client/ui/common/views.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnBarUI, BarUI, m_separator);

void ZarnBarUI::OnStart() {
  if (m_image) m_image->kind = Image::Kind::Filled;
}

void ZarnBarUI::UpdateBarValue(int v) {
  // The cast keeps the fraction: 3 of 5 gives 0.6, where integer division would give 0. A maximum
  // of 0 leaves the bar empty.
  ForceFillAmount(m_maxValue > 0 ? static_cast<float>(v) / m_maxValue : 0);
  UpdateLabel(v);
}

void ZarnBarUI::UpdateLabel(int v) { SetMainLabelText(fmt::format("{}{}{}", v, m_separator, m_maxValue)); }

DEFINE_FIELDS(BarFragment, Component, m_fill, m_canvasGroup, m_highlight);

engine::Tween BarFragment::FillAndHighlight(float duration, engine::Ease ease) {
  // SetEmpty has zeroed the alpha along with the fill, so without this the fill would run unseen.
  m_canvasGroup->alpha = 1;
  return NumberTo(*this, m_fill->fillAmount, 1, duration, [this](float amount) { m_fill->fillAmount = amount; })
      .SetEase(ease)
      .OnEnd([this] { Highlight(); });
}

void BarFragment::Highlight() { SetShown(m_highlight, true); }

DEFINE_FIELDS(ZarnFragmentBar, Component, m_startFragment, m_middleFragment, m_endFragment, m_barFillDuration,
              m_barFillDelay, m_barEase, m_barContainer, m_label, m_separator);

// A maximum of 5 gives a start, three middles and an end. A maximum of 1 or 0 still gives a start
// and an end.
void ZarnFragmentBar::Setup(int maxValue) {
  m_maxValue = std::max(maxValue, 0);
  CreateBarFragment(*m_startFragment);
  while (std::ssize(m_fragments) < m_maxValue - 1) CreateBarFragment(*m_middleFragment);
  CreateBarFragment(*m_endFragment);
  UpdateLabel();
}

void ZarnFragmentBar::CreateBarFragment(const BarFragment& fragment) {
  m_fragments.push_back(engine::Copy(fragment, m_barContainer));
  m_fragments.back()->SetActive(true);
}

void ZarnFragmentBar::SetValue(int value, bool useDelay) {
  m_desiredValue = std::clamp(value, 0, m_maxValue);
  if (m_desiredValue < m_currentValue) return SetValueImmediately(value);
  // A running fill is left alone, because it reads the desired value when it ends and goes on from
  // there. Raising the goal from 4 to 5 halfway only makes the chain longer.
  if (m_desiredValue > m_currentValue && !m_filling.Running()) IncreaseValue(useDelay ? m_barFillDelay : 0);
}

void ZarnFragmentBar::IncreaseValue(float delay) {
  // The fragment counts as reached when its fill begins, while the label follows at its end.
  m_filling = m_fragments[m_currentValue++]->FillAndHighlight(m_barFillDuration, m_barEase);
  m_filling.Delay(delay).OnEnd([self = Ref(this)] {
    if (!self) return;
    self->UpdateLabel();
    if (self->m_desiredValue > self->m_currentValue) self->IncreaseValue(0);
  });
}

void ZarnFragmentBar::SetValueImmediately(int value) {
  // Stopped first, or the old fill would go on writing to its fragment after the values below are
  // set.
  m_filling.Kill();
  m_currentValue = m_desiredValue = std::clamp(value, 0, m_maxValue);
  UpdateLabel();
  for (int i = 0; i < std::ssize(m_fragments); ++i) {
    i < m_currentValue ? m_fragments[i]->FillImmediately() : m_fragments[i]->SetEmpty();
  }
}

void ZarnFragmentBar::UpdateLabel() {
  m_label->GetObject().SetLast();
  m_label->text = fmt::format("{}{}{}", m_currentValue, m_separator, m_maxValue);
}

}  // namespace Kalvon::ZarnVorda
