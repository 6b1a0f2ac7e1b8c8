/*
 * Gives scroll views buttons that take them to an end, where position 1 is the top and 0 the
 * bottom. ScrollRectContent reports changes among its children, from which ScrollRectHandlers
 * learns whether there is enough content to need buttons at all. ScrollRectHandlers then shows
 * them according to the position and the movement under way. ZarnFastScroll works apart from these
 * two: its arrows appear when the view moves, fade after a delay, and can stop at a highlighted
 * position on the way.
 */
#include "client/ui/controls/scroll_buttons.h"

#include "client/ui/common/timed_routines.h"
#include "client/ui/common/views.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ScrollRectContent, Component);

void ScrollRectContent::OnChildrenChanged() { StartUniqueCoroutine(this, m_routine, InvokeEvent()); }

Routine ScrollRectContent::InvokeEvent() {
  // A frame later the layout has had time to fit the rectangle to its new children, and the
  // listeners read its height.
  co_await engine::NextFrame{};
  OnTransformChildrenChangedEvent.Raise(*GetRect());
}

DEFINE_FIELDS(ScrollRectHandlers, Component, m_bottomBtn, m_topBtn, m_scrollRect, m_goToPositionDuration,
              m_goToPositionCurve);

void ScrollRectHandlers::OnWake() {
  m_scrollRect->moved.Add(*this, [this](Vec2 position) { OnScrollViewChanged(position); });
  OnTap(m_bottomBtn, *this, [this] { MoveToPosition(0); });
  OnTap(m_topBtn, *this, [this] { MoveToPosition(1); });
  if (auto* content = m_scrollRect->GetObject().GetBelow<ScrollRectContent>(true)) {
    // Only the flag changes here; the buttons follow at the next UpdateButtons.
    content->OnTransformChildrenChangedEvent.Add(
        *this, [this](Rect& rect) { m_showButtons = rect.Height() > m_scrollRect->View()->Height(); });
  }
  UpdateButtons(m_lastPosition);
}

void ScrollRectHandlers::OnScrollViewChanged(Vec2 position) {
  // During a ride the buttons stay as MoveToPosition set them, and GoToPosition brings them up to
  // date at the end.
  if (!m_goToPositionRoutine) UpdateButtons(position.y);
  m_lastPosition = position.y;
}

void ScrollRectHandlers::UpdateButtons(float positionY) {
  constexpr float kAtTheEnd = 1e-4f;
  // The button for the present direction is hidden while the other can still turn the ride round:
  // going down from 0.5, only the top one shows. The margin lets a position such as 0.00005 count
  // as the end.
  ShowBottomBtn(m_showButtons && positionY > kAtTheEnd && m_movement != EMovement::Down);
  ShowTopBtn(m_showButtons && positionY < 1 - kAtTheEnd && m_movement != EMovement::Up);
}

void ScrollRectHandlers::ShowBottomBtn(bool show) { SetShown(m_bottomBtn, show); }
void ScrollRectHandlers::ShowTopBtn(bool show) { SetShown(m_topBtn, show); }

void ScrollRectHandlers::MoveToPosition(float position, bool instant) {
  // The former ride and the view's own momentum both have to end first, or they would go on
  // changing the position against the new one.
  Stop(m_goToPositionRoutine);
  m_scrollRect->StopMovement();
  m_movement = EMovement::None;
  if (instant) {
    m_scrollRect->SetVerticalPosition(position);
  } else {
    const float present = m_scrollRect->VerticalPosition();
    // Set before the routine is run, since the routine clears it on arrival. It stays None when
    // the view is already there.
    if (position != present) m_movement = position > present ? EMovement::Up : EMovement::Down;
    m_goToPositionRoutine = Run(GoToPosition(position));
  }
  UpdateButtons(m_scrollRect->VerticalPosition());
}

Routine ScrollRectHandlers::GoToPosition(float targetPosition) {
  const float start = m_scrollRect->VerticalPosition();
  // The time grows before the test, so the first step already moves. With a duration of 0.25 and
  // steps of 0.1 the curve is read at 0.4 and 0.8, then the loop ends. A duration of 0 skips it
  // and so never divides by zero.
  for (float time = 0; (time += engine::Time().step) < m_goToPositionDuration;) {
    m_scrollRect->SetVerticalPosition(
        engine::Lerp(start, targetPosition, m_goToPositionCurve.At(time / m_goToPositionDuration)));
    co_await engine::NextFrame{};
  }
  // Sets the exact target, which the last step of the loop falls short of.
  m_scrollRect->SetVerticalPosition(targetPosition);
  m_movement = EMovement::None;
  UpdateButtons(targetPosition);
}

DEFINE_FIELDS(ZarnFastScroll, Component, m_scrollRect, m_up, m_down, m_topContainer, m_bottomContainer,
              m_fadeButtonsDelay, m_fadeMinValue, m_fadeMaxValue, m_scrollSpeed);

void ZarnFastScroll::OnWake() {
  Enable();
  FadeArrows(true);
}

void ZarnFastScroll::Enable() {
  m_listening = {m_scrollRect->moved.Add([this](Vec2) { ShowArrows(); }), m_up->clicked.Add([this] { GoUp(); }),
                 m_down->clicked.Add([this] { GoDown(); })};
}

void ZarnFastScroll::FadeArrows(bool fade) {
  for (const auto& container : {m_topContainer, m_bottomContainer}) {
    engine::FadeTo(*container, fade ? m_fadeMinValue : m_fadeMaxValue, 0.5f);
  }
  // The arrows take taps only while they are shown.
  m_up->SetEnabled(!fade);
  m_down->SetEnabled(!fade);
}

void ZarnFastScroll::ShowArrows() {
  // Further movement during the delay neither starts another fade nor prolongs the time. The first
  // move after the flag is cleared shows the arrows again.
  if (std::exchange(m_enabledArrows, true)) return;
  FadeArrows(false);
  // The delay is set in milliseconds: 1500 gives 1.5 seconds.
  engine::After(*this, m_fadeButtonsDelay / 1000.0f, [this] {
    FadeArrows(true);
    m_enabledArrows = false;
  }).RealTime();
}

void ZarnFastScroll::GoTowards(float end) {
  constexpr float kAlreadyThere = 1e-4f;  // a position does not read back exactly as it was set
  const float from = m_scrollRect->VerticalPosition();
  // Positive when the highlight lies in the direction of travel. From 0.8 down to 0 with a
  // highlight at 0.3 it is 0.5, so the ride stops at 0.3; the next one starts there, finds nothing
  // ahead and goes on to 0. Upwards from 0.8 it is -0.5 and the target is 1. A highlight of 0
  // counts as none.
  const float highlightAhead = (m_highlightPosition - from) * (end == 1 ? 1 : -1);
  const float target = m_highlightPosition != 0 && highlightAhead > kAlreadyThere ? m_highlightPosition : end;
  m_scrollRect->StopMovement();
  StartUniqueCoroutine(this, m_scroll, CoroutinesUtils::Lerp(m_scrollSpeed, from, target, [this](float position) {
                         m_scrollRect->SetVerticalPosition(position);
                       }));
}

}  // namespace Kalvon::ZarnVorda
