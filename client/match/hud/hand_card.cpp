/*
 * Keeps the two places of a card, fills its texts, switches its button and passes a touch on to
 * the callback. Setup must come first: before it both places are zero and a touch is dropped.
 */
#include "client/match/hud/hand_card.h"

#include "client/ui/common/input_controller.h"
#include "client/ui/common/views.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(CardUI, UIElement, m_image, m_label, m_manaCost, m_higlightVisual);

void CardUI::Setup(Vec3 selectedOffset, Clicked onCardClicked) {
  m_onCardClicked = std::move(onCardClicked);
  m_originalPosition = GetObject().LocalPosition();
  m_selectedPosition = m_originalPosition + selectedOffset;
  // Read once, because BringToFront later changes the order of the siblings and the index would no
  // longer tell the place in the hand.
  m_index = GetObject().SiblingIndex();
}

void CardUI::SetPosition(bool isSelected) {
  GetObject().SetLocalPosition(isSelected ? m_selectedPosition : m_originalPosition);
}

bool CardUI::IsInteractable() const {
  const Button* button = GetObject().Get<Button>();
  // A card without a button counts as not interactable, so it reports no touches.
  return button && button->interactable;
}

void CardUI::SetLabel(std::string_view label) { SetText(m_label, label); }

void CardUI::SetManaCost(int cost) { SetText(m_manaCost, std::to_string(cost)); }

void CardUI::Enable(bool enabled) {
  if (Button* button = GetObject().Get<Button>()) button->interactable = enabled;
}

void CardUI::Highlight(bool highlighted) { SetShown(m_higlightVisual, highlighted); }

void CardUI::OnPointerDown(const engine::PointerEvent& event) {
  if (m_onCardClicked && IsInteractable()) m_onCardClicked(*this, InputController::GetFingerId(event.pointer));
}

}  // namespace Kalvon::ZarnVorda
