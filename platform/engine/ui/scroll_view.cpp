/*
 * Moves a content behind a viewport by finger, wheel or code, and lets it glide on and spring
 * back. Each way measures with On() how much of the content is hidden before the viewport begins,
 * then corrects that through Shift(), which changes the content's anchored position. A drag counts
 * from where it began, while OnLateFrame() measures the speed that carries the content on after
 * release. The same late step then updates the bar and raises moved if the position differs from
 * the last frame's.
 */
#include "platform/engine/ui/scroll_view.h"

#include <algorithm>
#include <cmath>

#include "platform/engine/core/frame.h"
#include "platform/engine/ui/layout.h"

namespace engine {
namespace {

constexpr float kWheelStep = 120;    // units a notch
constexpr float kSlowing = 0.135f;   // what is left of the speed after a second
constexpr float kReturnTime = 0.1f;  // from beyond an end
constexpr float kRestingSpeed = 1;
constexpr float kNoRange = 0.01f;

// The further beyond an end, the less the content follows the finger.
float Stretched(float over, float size) {
  if (size <= 0) return 0;
  float pulled = std::abs(over);
  // Comes ever closer to the size without reaching it: with a size of 600, pulling 100 beyond the
  // end shows about 50.
  return std::copysign((1 - 1 / (pulled * 0.55f / size + 1)) * size, over);
}

}  // namespace

DEFINE_FIELDS(ScrollView, Component, content, viewport, horizontal, vertical, inertia, elastic, moved);

const Rect* ScrollView::View() const { return viewport ? viewport.Get() : GetRect(); }

// Lengths along an axis as seen from the viewport, from the left and from the top.
ScrollView::Extent ScrollView::On(int axis) const {
  const Rect* view = View();
  // All zero means no range and no excess, so callers have nothing to move.
  if (!content || !view) return {};
  Area frame = view->Local();
  Vec2 low(std::numeric_limits<float>::max()), high(std::numeric_limits<float>::lowest());
  Mat4 toView = glm::inverse(view->GetObject().WorldMatrix());
  for (Vec3 corner : content->WorldCorners()) {
    Vec2 local(toView * Vec4(corner, 1));
    low = glm::min(low, local);
    high = glm::max(high, local);
  }
  if (axis == 0) return {frame.width, high.x - low.x, frame.x - low.x};
  return {frame.height, high.y - low.y, high.y - frame.y - frame.height};
}

// With content 1000 and view 600, hidden may be 0 to 400: 450 gives 50, and -30 gives -30. Content
// that fits may only stand at 0.
float ScrollView::Extent::Excess() const { return hidden - std::clamp(hidden, 0.0f, std::max(0.0f, content - view)); }

Vec2 ScrollView::Position() const {
  auto share = [&](int axis) {
    Extent extent = On(axis);
    float range = extent.content - extent.view;
    return range <= kNoRange ? 0 : extent.hidden / range;
  };
  return {share(0), 1 - share(1)};
}

void ScrollView::SetPosition(Vec2 position) {
  SetOn(0, position.x);
  SetOn(1, position.y);
}

void ScrollView::SetOn(int axis, float position) {
  UpdateLayoutsBelow(GetObject());  // rows that were added just now count
  Extent extent = On(axis);
  float range = extent.content - extent.view;
  if (range <= kNoRange) return;
  // With a range of 400, a vertical position of 0.25 means 300 hidden above; only the difference
  // from now is moved.
  Shift(axis, (axis == 0 ? position : 1 - position) * range - extent.hidden);
}

// Hides so much more of the content's beginning.
void ScrollView::Shift(int axis, float distance) {
  if (!content || distance == 0) return;
  Vec2 at = content->AnchoredPosition();
  // More is hidden on the left when the content goes left, and at the top when it goes up.
  axis == 0 ? at.x -= distance : at.y += distance;
  content->SetAnchoredPosition(at);
}

void ScrollView::KeepWithinContent() {
  UpdateLayoutsBelow(GetObject());
  for (int axis : {0, 1}) {
    if (Moves(axis) && !m_dragging) Shift(axis, -On(axis).Excess());
  }
}

bool ScrollView::Wheel(Vec2 notches) {
  StopMovement();
  bool scrolls = false;
  for (int axis : {0, 1}) {
    if (!Moves(axis)) continue;
    // A plain wheel also moves what only goes sideways.
    float turned = axis == 0 ? (vertical ? notches.x : notches.x - notches.y) : -notches.y;
    Extent extent = On(axis);
    float range = std::max(0.0f, extent.content - extent.view);
    // The wheel stops at the ends, also when elastic: at 350 of 400 hidden, a notch of 120 moves
    // only 50.
    Shift(axis, std::clamp(extent.hidden + turned * kWheelStep, 0.0f, range) - extent.hidden);
    scrolls |= range > kNoRange;
  }
  return scrolls;
}

// --- the finger

void ScrollView::OnPotentialDrag(const PointerEvent&) { StopMovement(); }

void ScrollView::OnBeginDrag(const PointerEvent& event) {
  if (!content || !View()) return;
  m_dragging = true;
  m_dragStart = View()->ScreenToLocal(event.position, event.camera.Get());
  m_hiddenAtStart = {On(0).hidden, On(1).hidden};
}

void ScrollView::OnDrag(const PointerEvent& event) {
  // OnDisable() ends a drag, so it starts again from this event. The qualified call passes by
  // overrides in derived classes.
  if (!m_dragging) ScrollView::OnBeginDrag(event);  // it was gone for a moment, as a list is that is filled anew
  if (!m_dragging || !content || !View()) return;
  Vec2 moved = View()->ScreenToLocal(event.position, event.camera.Get()) - m_dragStart;
  for (int axis : {0, 1}) {
    if (!Moves(axis)) continue;
    Extent extent = On(axis);
    float now = extent.hidden;
    extent.hidden = m_hiddenAtStart[axis] + (axis == 0 ? -moved.x : moved.y);
    float over = extent.Excess();
    // First back to the nearest end, then the stretched part beyond it. With content 1000 and view
    // 600, a finger asking for 500 hidden gets about 450, or 400 when not elastic.
    Shift(axis, extent.hidden - over + (elastic ? Stretched(over, extent.view) : 0) - now);
  }
}

void ScrollView::OnEndDrag(const PointerEvent&) { m_dragging = false; }

// --- on its own

void ScrollView::OnDisable() {
  m_dragging = false;
  StopMovement();
}

void ScrollView::OnLateFrame() {
  float step = Time().realStep;
  if (content && View() && step > 0) {
    for (int axis : {0, 1}) {
      if (Moves(axis)) Advance(axis, step);
    }
    m_lastPlace = content->AnchoredPosition();
  }
  UpdateBar();
  Vec2 position = Position();
  // The first frame has nothing to compare with and raises nothing.
  bool isNew = m_lastPosition && glm::distance(*m_lastPosition, position) > 1e-5f;
  m_lastPosition = position;
  if (isNew) moved.Raise(position);
}

void ScrollView::Advance(int axis, float step) {
  float& speed = velocity[axis];
  if (m_dragging) {
    float now = (content->AnchoredPosition()[axis] - m_lastPlace.value_or(content->AnchoredPosition())[axis]) / step;
    // Smoothed over frames: at 60 a second, the speed goes a sixth of the way to the newest
    // measurement.
    speed = Lerp(speed, now, step * 10);
    return;
  }
  Extent extent = On(axis);
  float over = extent.Excess(), towardsEnd = axis == 0 ? -1 : 1;  // a rising place hides the top, but shows the left
  // Content that has become shorter since the last measurement jumps to its end instead of
  // springing there. The exchange also stores the new length for the next call.
  const bool hasShrunk = extent.content < std::exchange(m_lastLength[axis], extent.content) - kNoRange;
  if (over != 0) {
    if (elastic && !hasShrunk) {
      float hiding = speed * towardsEnd;
      float target = extent.hidden - over;
      Shift(axis, SmoothDamp(extent.hidden, target, hiding, kReturnTime, step) - extent.hidden);
      speed = std::abs(hiding) < kRestingSpeed ? 0 : hiding * towardsEnd;
      // Measured again, because the Shift() above has already moved the content.
      if (speed == 0) Shift(axis, target - On(axis).hidden);
    } else {
      Shift(axis, -over);
      speed = 0;
    }
    return;
  }
  if (!inertia || speed == 0) {
    speed = 0;
    return;
  }
  // The power makes the slowing independent of the frame rate: 1000 units a second become 135
  // after one second, in however many steps.
  speed *= std::pow(kSlowing, step);
  if (std::abs(speed) < kRestingSpeed) speed = 0;
  Shift(axis, speed * step * towardsEnd);
}

// --- as a list

static ScrollView* ShowListState(Object& list, bool isLoading, bool isEmpty) {
  ScrollView* view = list.GetAbove<ScrollView>();
  // A list that merely lies somewhere inside a scroll view, without being its content, changes
  // nothing there.
  if (!view || view->content.Get() != list.GetRect()) return nullptr;
  if (Object* spinner = view->GetObject().Child("Spinner")) spinner->SetActive(isLoading);
  if (Object* empty = view->GetObject().Child("Empty")) empty->SetActive(isEmpty);
  return view;
}

void ShowListLoading(Object& list) { ShowListState(list, true, false); }

void ShowListFilled(Object& list, bool isEmpty) {
  if (ScrollView* view = ShowListState(list, false, isEmpty)) view->KeepWithinContent();
}

// The child "Bar" shows which part is seen.
void ScrollView::UpdateBar() {
  Object* bar = GetObject().Child("Bar");
  Rect* rect = bar ? bar->GetRect() : nullptr;
  if (!rect) return;
  int axis = vertical ? 1 : 0;
  Extent extent = On(axis);
  bool needed = extent.content > extent.view + kNoRange;
  bar->SetActive(needed);
  if (!needed) return;
  // With content 1000, view 250 and hidden 500, the bar spans 0.5 to 0.75 from the top, so its
  // vertical anchors are 0.25 and 0.5. Beyond an end the clamps shorten it.
  float from = std::clamp(extent.hidden / extent.content, 0.0f, 1.0f);
  float to = std::clamp((extent.hidden + extent.view) / extent.content, 0.0f, 1.0f);
  Vec2 low = rect->AnchorMin(), high = rect->AnchorMax();
  low[axis] = axis == 0 ? from : 1 - to;
  high[axis] = axis == 0 ? to : 1 - from;
  rect->SetAnchorMin(low);
  rect->SetAnchorMax(high);
}

}  // namespace engine
