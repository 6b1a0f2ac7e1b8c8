/*
 * Adds two layouts to those of the engine: a vertical list whose rows slide, and a grid whose
 * cells are fitted to its rectangle. The list lets the engine place each child at its final
 * values, then puts the former ones back and eases from there. Its record of known children tells
 * it which row is new and need not slide. The grid works out its cell size before each placing
 * pass and leaves the rest to the engine.
 */
#include "client/ui/controls/layouts.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnAnimateVerticalLayout, VerticalLayout, m_ease, m_duration, m_useAnimation);

void ZarnAnimateVerticalLayout::OnWake() {
  // The rows present from the beginning are recorded as known, so none of them is taken for a new
  // one later.
  for (int i = 0; i < GetObject().ChildCount(); ++i) AddElement(*GetObject().Child(i));
}

void ZarnAnimateVerticalLayout::OnChildrenChanged() {
  // Forgets the rows that were destroyed. A row that was only moved elsewhere stays known and does
  // not count as new on its return.
  std::erase(m_itemsInList, Ref<Object>());
  std::erase_if(m_motions, [](const auto& motion) { return !motion.second.tween.Exists(); });
  m_newElement = nullptr;
  // Stops at the first unknown child, so each call marks at most one as new.
  for (int i = 0; i < GetObject().ChildCount() && !m_newElement; ++i) {
    const Ref<Object> child = GetObject().Child(i);
    if (std::ranges::count(m_itemsInList, child) > 0) continue;
    m_itemsInList.push_back(child);
    m_newElement = child;
  }
}

void ZarnAnimateVerticalLayout::SetChild(Rect& child, int axis, float position, float scale) {
  // Read before Place, which overwrites it with the final value.
  const float formerY = child.AnchoredPosition().y;
  Place(child, axis, position, scale);
  if (axis == 1) Slide(child, formerY);
}

void ZarnAnimateVerticalLayout::SetChild(Rect& child, int axis, float position, float size, float scale) {
  const float formerY = child.AnchoredPosition().y, formerSize = child.SizeDelta()[axis];
  Place(child, axis, position, size, scale);
  Ease(child, axis == 0 ? Measure::Width : Measure::Height, m_useAnimation, formerSize, size,
       [&child, axis](float value) {
         Vec2 delta = child.SizeDelta();
         delta[axis] = value;
         child.SetSizeDelta(delta);
       });
  if (axis == 1) Slide(child, formerY);
}

void ZarnAnimateVerticalLayout::Slide(Rect& child, float from) {
  // A new row has no former place worth sliding from. Its size is still eased, as that call does
  // not look at m_newElement.
  Ease(child, Measure::Place, m_useAnimation && m_newElement.Get() != &child.GetObject(), from,
       child.AnchoredPosition().y, [&child](float y) {
         child.SetAnchoredPosition({child.AnchoredPosition().x, y});
       });
}

// The child has its new value; this takes it back and moves it there. The motion itself makes the layout run again,
// which must not start it anew.
void ZarnAnimateVerticalLayout::Ease(Rect& child, Measure measure, bool animate, float from, float to,
                                     std::function<void(float)> set) {
  Motion& motion = m_motions[{&child, measure}];
  // Say a row is on its way from 0 to -100 and has reached -40. The layout has just put it at
  // -100; the target is the same, so it goes back to -40 and the running tween carries on. A
  // target of -150 would instead kill that tween and start another from -40.
  if (animate && motion.tween.Exists() && motion.target == to) return set(from);
  motion.tween.Kill();
  if (!animate) return;
  set(from);
  if (from != to) motion = {to, engine::NumberTo(child, from, to, m_duration, std::move(set)).SetEase(m_ease)};
  // The rows and axes of one pass share a single timer, which counts from the first of them.
  if (std::exchange(m_listeningAnimationEvent, true)) return;
  engine::After(*this, m_duration, [this] {
    m_listeningAnimationEvent = false;
    OnAnimationCompleteEvent.Raise();
  });
}

DEFINE_FIELDS(FixedGridLayoutGroup, GridLayout, m_columns, m_rows);

void FixedGridLayoutGroup::OnWake() {
  // A column count that is already set wins over m_columns, and a negative m_columns counts as 0.
  if (columns == 0) columns = std::max(m_columns, 0);
}

void FixedGridLayoutGroup::PlaceHorizontal() {
  UpdateCellSize();
  GridLayout::PlaceHorizontal();
}

void FixedGridLayoutGroup::PlaceVertical() {
  UpdateCellSize();
  GridLayout::PlaceVertical();
}

void FixedGridLayoutGroup::UpdateCellSize() {
  for (auto [axis, count] : {std::pair(0, m_columns), {1, m_rows}}) {
    // Three columns have two gaps: a width of 340 with 20 of padding and a spacing of 10 leaves
    // 300, so each cell is 100 wide.
    if (count > 0) cellSize[axis] = (GetRect()->Size()[axis] - PaddingOn(axis) - spacing[axis] * (count - 1)) / count;
  }
}

}  // namespace Kalvon::ZarnVorda
