/*
 * Shows a card's copies against what the next level takes. Each change of value leads to the
 * virtual ShowCopies, so a derived bar redraws in its own way; the richer bar also lights up once
 * there are enough copies, unless it is marked as being at the highest level.
 */
#include "client/screens/cards/copies_bar.h"

#include "client/ui/common/views.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(CardsBarUI, BarUI);

void CardsBarUI::Init() {
  BarUI::Init();
  OnValueChangedEvent.Add(*this, [this] { ShowCopies(); });
}

void CardsBarUI::ShowCopies() {
  SetMainLabelText(fmt::format("{}", m_value));
  SetMaxLabelText(fmt::format("{}", m_maxValue));
  SetMaxLabelColor(m_value >= m_maxValue ? Colour{0, 1, 0, 1} : Colour{1, 0, 0, 1});
}

void CardsBarUI::SetAsMaxLevel() {
  SetMaxLabelColor({0, 0, 1, 1});
  SetMaxLabelText("Max Level");
}

DEFINE_FIELDS(ZarnCardsBarUI, CardsBarUI, m_anim, m_shineBar, m_slider, m_fill, m_arrow, m_normalBar, m_normalArrow,
              m_highlightBar, m_highlighBar, m_upgradeLabel, m_useSlider);

void ZarnCardsBarUI::ShowCopies() {
  // The slider follows the fill of the base bar's image.
  SetSlideValue(m_image->fillAmount);
  SetMainLabelText(fmt::format("{} /{}", m_value, m_maxValue));
  LightUp(UpgradeAvailable());
}

void ZarnCardsBarUI::LightUp(bool full) {
  if (m_fill) m_fill->sprite = full ? m_highlightBar : m_normalBar;
  if (m_arrow) m_arrow->sprite = full ? m_highlighBar : m_normalArrow;
  if (m_anim) m_anim->enable = full;
  if (!m_upgradeLabel) return;
  m_upgradeLabel->SetActive(full);
  SetShown(m_shineBar, full);
}

void ZarnCardsBarUI::SetSlideValue(float value) {
  if (m_useSlider && m_slider) m_slider->SetValue(value);
}

void ZarnCardsBarUI::SetAsMaxLevel() {
  // A cell may call this before the bar has been set up.
  InitOnce();
  m_atMaxLevel = true;
  LightUp(false);  // the cell may have shown another card
  SetMainLabelText("MAX");
  ForceFillAmount(1);
  SetSlideValue(1);
  SetShown(m_arrow, false);
  SetIsBarVisible(true);
}

void ZarnCardsBarUI::SetAsNormalLevel() {
  InitOnce();
  m_atMaxLevel = false;
  SetShown(m_arrow, true);
  ShowCopies();
}

void ZarnCardsBarUI::SetAsMaxLevelUpgrade() {
  // Cleared before the value changes, because the redraw asks UpgradeAvailable, which is false
  // while the mark is set.
  m_atMaxLevel = false;
  SetValue(100);
}

void ZarnCardsBarUI::ResetLocalPosition() {
  InitOnce();
  // The place is remembered at the first call, so that call has to come before anything moves the
  // container.
  if (!m_beginLocalPosition) m_beginLocalPosition = Vec2(m_container->LocalPosition());
  m_container->SetLocalPosition(Vec3(*m_beginLocalPosition, 0));
}

}  // namespace Kalvon::ZarnVorda
