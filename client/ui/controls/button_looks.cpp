/*
 * Applies the looks of highlighted, pressed and disabled buttons. The highlight classes change
 * only when Highlight is called. ZarnButtonStates follows the pointer through Follow and the
 * button's interactable flag through OnFrame; both lead to UpdateButtonState, which records the
 * state and applies its style.
 */
#include "client/ui/controls/button_looks.h"

#include "client/ui/common/views.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(HighlightButtonGameObjectUI, HighlightButtonUI, m_normal, m_highlight);

void HighlightButtonGameObjectUI::Highlight(bool value) {
  SetShown(m_normal, !value);
  SetShown(m_highlight, value);
}

DEFINE_FIELDS(HighlightButtonImageUI, HighlightButtonUI, m_background, m_normalImage, m_highlightImage, m_canvasGroup,
              m_highlightOpacity, m_fadeOpacity, m_fadeDuration, m_toDisableOnHighlight, m_toEnableOnHighlight);

void HighlightButtonImageUI::Highlight(bool value) {
  if (m_background) m_background->sprite = value ? m_highlightImage : m_normalImage;
  if (m_canvasGroup) engine::FadeTo(*m_canvasGroup, value ? m_highlightOpacity : m_fadeOpacity, m_fadeDuration);
  SetShown(m_toEnableOnHighlight, value);
  SetShown(m_toDisableOnHighlight, !value);
}

DEFINE_FIELDS(ZarnButtonStates, Component, m_button, m_text, m_readButtonState, m_styles);

void ZarnButtonStates::OnWake() {
  if (m_readButtonState) UpdateButtonState(ButtonState::Normal);
}

void ZarnButtonStates::OnFrame() {
  if (!m_readButtonState || !m_button) return;
  const bool looksDisabled = m_currenButtonState == ButtonState::Disabled;
  // Equal flags mean that look and button disagree: usable but drawn as disabled, or unusable but
  // drawn otherwise. A highlighted or pressed look on a usable button is left alone.
  if (m_button->interactable == looksDisabled) {
    UpdateButtonState(looksDisabled ? ButtonState::Normal : ButtonState::Disabled);
  }
}

void ZarnButtonStates::Follow(ButtonState state) {
  // A disabled button ignores the pointer, otherwise hovering would replace its disabled look.
  if (m_readButtonState && m_button && m_button->interactable) UpdateButtonState(state);
}

void ZarnButtonStates::UpdateButtonState(ButtonState buttonState) {
  // Recorded even if no style can be applied, so that OnFrame sees the change as done and does not
  // repeat it in every frame.
  m_currenButtonState = buttonState;
  const ButtonStyle* style = GetStyleByState(buttonState);
  if (!style || !m_text) return;
  if (style->textMaterial) m_text->material = style->textMaterial;
  if (style->sprite && m_button && m_button->GetImage()) m_button->GetImage()->sprite = style->sprite;
}

const ButtonStyle* ZarnButtonStates::GetStyleByState(ButtonState state) const {
  if (!m_styles) return nullptr;
  // The order must match ButtonState, whose value is the index: Pressed is 2 and picks the third
  // entry. The pointers lead into the style asset, which keeps ownership.
  const std::array styles{&m_styles->Normal(), &m_styles->Highlight(), &m_styles->Pressed(), &m_styles->Disabled()};
  return styles.at(static_cast<std::size_t>(state));
}

DEFINE_FIELDS(HighlightButtonUI, Component);

DEFINE_FIELDS(ZarnUIStyle, DataAsset, m_normal, m_highlight, m_pressed, m_disabled);

}  // namespace Kalvon::ZarnVorda
