/*
 * Shares a touch drag between a scrolling list and the menu pages around it. A press subscribes to
 * the pages' begin of drag and holds them still; the following drag events go through DecideFocus
 * until the finger has travelled far enough to show a direction. From then on either the base
 * ScrollView gets the drag, or the pages get the focus back and the list ignores the rest.
 */
#include "client/ui/controls/scroll_rect_extended.h"

#include "client/app/menu/navigation.h"
#include "platform/engine/input/input.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ScrollRectExtended, ScrollView);

void ScrollRectExtended::OnWake() {
  m_navigation = GetObject().GetAbove<Navigation>();
  const auto* handler = GetObject().GetAbove<NavigationHandler>();
  if (!m_navigation && handler) m_navigation = handler->Navigation();
}

// The pages begin their drag first, and must hold still until the direction is known.
void ScrollRectExtended::OnPotentialDrag(const engine::PointerEvent& event) {
  ScrollView::OnPotentialDrag(event);
  if (m_navigation) {
    m_navigationBegins = m_navigation->OnBeginDragEvent.Add([this] { m_navigation->SetIsBeingFocused(false); });
  }
}

// After a mere tap the next drag may begin anywhere else.
void ScrollRectExtended::OnFrame() {
  if (engine::TouchCount() == 0) m_navigationBegins.End();
}

void ScrollRectExtended::OnBeginDrag(const engine::PointerEvent& event) {
  m_initialDragPosition = event.pressPosition;
  m_isBeingFocused = false;
  DecideFocus(event);
}

void ScrollRectExtended::DecideFocus(const engine::PointerEvent& event) {
  if (!m_initialDragPosition) return;
  // The threshold is 2% of the screen on each axis: on 1080 by 1920 that is 21.6 across or 38.4 up
  // or down, whichever is passed first.
  const Vec2 distanceToFocus = Vec2(engine::Screen::Width(), engine::Screen::Height()) * 0.02f;
  const Vec2 travel = glm::abs(event.position - *m_initialDragPosition);
  if (travel.x < distanceToFocus.x && travel.y < distanceToFocus.y) return;
  m_initialDragPosition.reset();
  // Without pages the list takes any drag. Exactly diagonal travel goes to the pages.
  m_isBeingFocused = !m_navigation || (travel.y > travel.x ? vertical : travel.x > travel.y && horizontal);
  if (m_isBeingFocused) return ScrollView::OnBeginDrag(event);
  m_navigationBegins.End();
  m_navigation->SetIsBeingFocused(true);
}

void ScrollRectExtended::OnDrag(const engine::PointerEvent& event) {
  DecideFocus(event);
  if (m_isBeingFocused) ScrollView::OnDrag(event);
}

void ScrollRectExtended::OnEndDrag(const engine::PointerEvent& event) {
  // A fast flick may cross the threshold only here; the list then gets its begin and its end in
  // one call.
  DecideFocus(event);
  if (std::exchange(m_isBeingFocused, false)) ScrollView::OnEndDrag(event);
}

Vec2 ScrollRectExtended::GetChildFocusPosition(const Object& child) const {
  engine::UpdateCanvases();
  return -(View()->LocalPosition() + child.LocalPosition());
}

}  // namespace Kalvon::ZarnVorda
