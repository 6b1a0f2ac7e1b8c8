/*
 * Works out the sizes and places of interface rectangles, and repeats that only where something
 * changed. UpdateLayoutsBelow lets FindChanged compare a hash of the inputs, and the last size,
 * with what the former pass left in the parts, then runs Rebuild on the rectangles found. Rebuild
 * finishes the horizontal axis before the vertical; on each, Input gathers wishes from the
 * children upwards and PlaceBelow hands out room from the parent downwards. Groups collect their
 * children in InputHorizontal, and the later steps rely on that list.
 */
#include "platform/engine/ui/layout.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "platform/engine/core/module.h"
#include "platform/engine/ui/parts.h"

namespace engine {
namespace {

float& On(Vec2& vector, int axis) { return axis == 0 ? vector.x : vector.y; }
float On(const Vec2& vector, int axis) { return axis == 0 ? vector.x : vector.y; }

// A number that differs, in all likelihood, when one of its parts does.
class Mix {
 public:
  Mix& operator()(std::uint64_t part) {
    // The rotation makes the order count, so two children that swap places change the result.
    m_value = (std::rotl(m_value, 23) ^ part) * 0x9E3779B97F4A7C15u;
    return *this;
  }
  Mix& operator()(float part) { return (*this)(static_cast<std::uint64_t>(std::bit_cast<std::uint32_t>(part))); }
  Mix& operator()(int part) { return (*this)(static_cast<std::uint64_t>(part)); }
  Mix& operator()(Vec2 part) { return (*this)(part.x)(part.y); }
  Mix& operator()(LayoutSize part) { return (*this)(part.minimum)(part.preferred)(part.flexible); }
  std::uint64_t Value() const { return m_value | 1; }  // never 0, which stands for "changed"

 private:
  std::uint64_t m_value = 1;
};

template <class T>
bool IsOn(const T* part) {
  return part && part->Enabled();
}

bool TakesPart(const Object& child) {
  const Rect* rect = child.GetRect();
  if (!rect || !child.ActiveSelf()) return false;
  const LayoutElement* element = rect->Parts().element;
  // A disabled element is treated as if there were none, so its ignore has no effect.
  return !IsOn(element) || !element->ignore;
}

template <class F>
void ForEachInLayout(const Object& object, F&& visit) {
  for (int i = 0; i < object.ChildCount(); ++i) {
    const Object& child = *object.Child(i);
    if (TakesPart(child)) visit(*child.GetRect());
  }
}

LayoutSize Wish(const UiParts& parts, int axis) {
  LayoutSize size;
  for (const UiParts::Source& each : parts.sources) {
    if (!each.component->Enabled()) continue;
    LayoutSize wish = each.source->SizeOn(axis);
    // Several sources on one object compete, and the largest wish wins for each number.
    size.minimum = std::max(size.minimum, wish.minimum);
    size.preferred = std::max(size.preferred, wish.preferred);
    size.flexible = std::max(size.flexible, wish.flexible);
  }
  if (IsOn(parts.element)) {
    const LayoutElement& set = *parts.element;
    // What the element sets replaces the sources' wish even when smaller: 50 beats a text's 80.
    // The preferred size is then raised to the minimum, so a minimum of 60 makes it 60.
    size.minimum = (axis == 0 ? set.minWidth : set.minHeight).value_or(size.minimum);
    size.preferred = (axis == 0 ? set.width : set.height).value_or(size.preferred);
    size.flexible = (axis == 0 ? set.flexWidth : set.flexHeight).value_or(size.flexible);
  }
  size.preferred = std::max(size.preferred, size.minimum);
  return size;
}

bool Fits(const UiParts& parts, int axis) {
  return IsOn(parts.fit) && (axis == 0 ? parts.fit->width : parts.fit->height);
}

float FittingSize(const UiParts& parts, int axis) {
  // The limit exists for the width alone, and 0 means none: a wish of 500 with widest 300 gives
  // 300.
  float wish = Wish(parts, axis).preferred, widest = axis == 0 ? parts.fit->widest : 0;
  return widest > 0 ? std::min(wish, widest) : wish;
}

void SetSize(Rect& rect, int axis, float size) {
  Vec2 delta = rect.SizeDelta();
  // The delta is what the size has beyond the stretch of the anchors, so the difference is added:
  // a size of 200 with delta -20 gets delta 30 to become 250.
  On(delta, axis) += size - On(rect.Size(), axis);
  rect.SetSizeDelta(delta);
}

void CoverParent(Rect& rect, float ratio) {
  const Object* parent = rect.GetObject().Parent();
  const Rect* above = parent ? parent->GetRect() : nullptr;
  if (!above || ratio <= 0) return;
  Vec2 size = above->Size();
  // The smallest size of this ratio that leaves nothing of the parent uncovered: 400 by 300 with
  // ratio 2 gives 600 by 300.
  size = size.x > size.y * ratio ? Vec2(size.x, size.x / ratio) : Vec2(size.y * ratio, size.y);
  rect.SetAnchorMin(Vec2(0.5f));
  rect.SetAnchorMax(Vec2(0.5f));
  // Makes up for the pivot, so the rectangle is centred wherever the pivot lies.
  rect.SetAnchoredPosition((rect.Pivot() - 0.5f) * size);
  rect.SetSizeDelta(size);
}

// --- the passes

std::uint64_t InputsOf(const UiParts& parts, int axis) {
  // The rectangle's own size is left out, as FindChanged compares it separately and treats such a
  // change more cheaply.
  Mix mix;
  if (IsOn(parts.layout)) mix(parts.layout->InputsOn(axis));
  if (Fits(parts, axis)) mix(FittingSize(parts, axis));
  return mix.Value();
}

void Input(Rect& rect, int axis) {
  Object& object = rect.GetObject();
  for (int i = 0; i < object.ChildCount(); ++i) {
    Object& child = *object.Child(i);
    if (child.ActiveSelf() && child.GetRect()) Input(*child.GetRect(), axis);
  }
  const UiParts& parts = rect.Parts();
  if (IsOn(parts.layout)) {
    Guarded(&object, [&] { axis == 0 ? parts.layout->InputHorizontal() : parts.layout->InputVertical(); });
  }
  // Stored after the children and the layout have had their turn, so that it describes the wishes
  // this pass works with.
  parts.inputs[static_cast<std::size_t>(axis)] = InputsOf(parts, axis);
}

void PlaceBelow(Rect& rect, int axis) {
  Object& object = rect.GetObject();
  const UiParts& parts = rect.Parts();
  // The order matters: the rectangle gets its own size first, then places its children in it, and
  // these go on with the sizes they were given.
  if (IsOn(parts.aspect)) CoverParent(rect, parts.aspect->ratio);
  if (Fits(parts, axis)) SetSize(rect, axis, FittingSize(parts, axis));
  if (IsOn(parts.layout)) {
    Guarded(&object, [&] { axis == 0 ? parts.layout->PlaceHorizontal() : parts.layout->PlaceVertical(); });
  }
  for (int i = 0; i < object.ChildCount(); ++i) {
    Object& child = *object.Child(i);
    if (child.ActiveSelf() && child.GetRect()) PlaceBelow(*child.GetRect(), axis);
  }
  // Both axes are settled only now; stored earlier, the size would look changed in the next
  // search.
  if (axis == 1) parts.size = rect.Size();
}

void Rebuild(Rect& rect) {
  // Heights can depend on widths, as in a grid whose columns follow from its width, so the
  // vertical wishes are asked for after the widths are in place.
  for (int axis : {0, 1}) {
    Input(rect, axis);
    PlaceBelow(rect, axis);
  }
}

// Lists the layouts that must run: the outermost one around changed contents; only the layout itself when it merely has
// another size, since nothing above it depends on that.
void FindChanged(Object& object, Rect* root, std::vector<Rect*>& changed) {
  Rect* rect = object.GetRect();
  bool arranges = false;
  if (rect) {
    const UiParts& parts = rect->Parts();
    if (IsOn(parts.aspect)) CoverParent(*rect, parts.aspect->ratio);
    arranges = IsOn(parts.layout);
    if (arranges || IsOn(parts.fit)) {
      if (!root) root = rect;
      auto add = [&](Rect* one) {
        // Changes below one root often follow directly on each other, and the root is then listed
        // once.
        if (changed.empty() || changed.back() != one) changed.push_back(one);
      };
      if (InputsOf(parts, 0) != parts.inputs[0] || InputsOf(parts, 1) != parts.inputs[1]) {
        // Changed wishes may alter the sizes further up, so the outermost layout of the chain runs
        // again.
        add(root);
      } else if (arranges && parts.size != rect->Size()) {
        add(rect);
      }
    }
  }
  for (int i = 0; i < object.ChildCount(); ++i) {
    Object& child = *object.Child(i);
    // The chain goes on only through a layout that arranges this child. Below an ignored child, or
    // a rectangle that merely fits its content, a new root begins.
    if (child.ActiveSelf()) FindChanged(child, arranges && TakesPart(child) ? root : nullptr, changed);
  }
}

}  // namespace

void UpdateLayoutsBelow(Object& object) {
  // A layout may change what another one outside of it depends on; all come to rest after a few rounds.
  constexpr int kRounds = 4;
  // The bound keeps two layouts that go on changing each other from looping forever; what is left
  // is found by the next call.
  for (int round = 0; round < kRounds; ++round) {
    std::vector<Rect*> changed;
    FindChanged(object, nullptr, changed);
    if (changed.empty()) return;
    for (Rect* rect : changed) Rebuild(*rect);
  }
}

void RebuildLayoutNow(Rect& rect) { Rebuild(rect); }

void MarkLayoutDirty(Rect& rect) {
  // Zero equals no stored hash, so the next search sees a change. The parent is marked as well,
  // because its layout may place this rectangle.
  rect.Parts().inputs = {};
  const Object* parent = rect.GetObject().Parent();
  if (parent && parent->GetRect()) parent->GetRect()->Parts().inputs = {};
}

bool FromText(std::string_view text, Padding& value) {
  auto numbers = ReadNumbers(text);
  if (!numbers || (numbers->size() != 1 && numbers->size() != 4)) return false;
  // A single number serves for the four sides, and fractions are cut off, so 7.9 gives 7. On a
  // failure the value stays as it was.
  auto side = [&](std::size_t index) { return static_cast<int>((*numbers)[numbers->size() == 1 ? 0 : index]); };
  value = {side(0), side(1), side(2), side(3)};
  return true;
}

// --- groups

DEFINE_FIELDS(LayoutGroup, Component, padding, align);

void LayoutGroup::InputHorizontal() {
  // Gathered anew in each horizontal step and used by the vertical one as well. An override must
  // call this before it looks at Children().
  m_children.clear();
  ForEachInLayout(GetObject(), [&](Rect& child) { m_children.push_back(&child); });
}

std::uint64_t LayoutGroup::InputsOn(int axis) const {
  Mix mix;
  // The sum together with the first side catches padding that moves from one side to the other
  // without changing the total.
  mix(PaddingOn(axis))(axis == 0 ? padding.left : padding.top)(On(align, axis));
  ForEachInLayout(GetObject(),
                  [&](const Rect& child) { mix(std::bit_cast<std::uint64_t>(&child))(SizeOf(child, axis)); });
  return mix.Value();
}

void LayoutGroup::MarkDirty() { MarkLayoutDirty(*GetRect()); }

float LayoutGroup::PaddingOn(int axis) const {
  return static_cast<float>(axis == 0 ? padding.left + padding.right : padding.top + padding.bottom);
}

float LayoutGroup::StartOffset(int axis, float neededWithoutPadding) const {
  // With a size of 300, padding of 10 on both sides and 180 needed, 100 is left over; an alignment
  // of 0.5 starts at 10 + 50 = 60. If room is lacking the surplus is negative, and an alignment
  // above 0 moves the start back.
  float surplus = On(GetRect()->Size(), axis) - PaddingOn(axis) - neededWithoutPadding;
  return static_cast<float>(axis == 0 ? padding.left : padding.top) + surplus * On(align, axis);
}

LayoutSize LayoutGroup::SizeOf(const Rect& child, int axis) { return Wish(child.Parts(), axis); }

void LayoutGroup::Place(Rect& child, int axis, float position, float scale) {
  Place(child, axis, position, On(child.Size(), axis), scale);
}

void LayoutGroup::Place(Rect& child, int axis, float position, float size, float scale) {
  // Read before the anchors move, since that can change the size, and the other axis has to keep
  // its own.
  Vec2 whole = child.Size();
  child.SetAnchorMin({0, 1});
  child.SetAnchorMax({0, 1});
  On(whole, axis) = size;
  child.SetSizeDelta(whole);
  Vec2 at = child.AnchoredPosition();
  // Positions count from the top left corner, and y grows upwards, hence the minus. A child 40
  // high at position 20 with its pivot in the middle ends up at -40.
  On(at, axis) =
      axis == 0 ? position + size * child.Pivot().x * scale : -position - size * (1 - child.Pivot().y) * scale;
  child.SetAnchoredPosition(at);
}

// --- box

DEFINE_FIELDS(BoxLayout, LayoutGroup, spacing, expandWidth, expandHeight, controlWidth, controlHeight, scaleWidth,
              scaleHeight);

LayoutSize BoxLayout::ChildSize(const Rect& child, int axis) const {
  LayoutSize size;
  if (Controls(axis)) {
    size = SizeOf(child, axis);
  } else {
    // A child that fits its content is asked for its wish, because its size is not set until the
    // placing and may still be the former one here.
    size.preferred = Fits(child.Parts(), axis) ? SizeOf(child, axis).preferred : On(child.SizeDelta(), axis);
    size.minimum = size.preferred;
  }
  // Expanding gives a child at least one share of the spare room, even if it asked for none.
  if (Expands(axis)) size.flexible = std::max(size.flexible, 1.0f);
  return size;
}

std::uint64_t BoxLayout::InputsOn(int axis) const {
  Mix mix;
  mix(LayoutGroup::InputsOn(axis))(spacing)(Expands(axis))(Controls(axis))(Scales(axis));
  // Controlled, unscaled children are fully covered by the wishes in the base hash. Otherwise
  // their own sizes or scales matter too.
  if (Controls(axis) && !Scales(axis)) return mix.Value();
  ForEachInLayout(GetObject(),
                  [&](const Rect& child) { mix(ChildSize(child, axis))(child.GetObject().LocalScale()[axis]); });
  return mix.Value();
}

void BoxLayout::Input(int axis, bool vertical) {
  // True on the axis along which the children follow one another, where sizes add up; across it
  // the largest child decides.
  bool along = vertical == (axis == 1);
  float margins = PaddingOn(axis);
  LayoutSize total{margins, margins, 0};
  for (const Rect* child : Children()) {
    LayoutSize size = ChildSize(*child, axis);
    float scale = Scales(axis) ? child->GetObject().LocalScale()[axis] : 1;
    size = {size.minimum * scale, size.preferred * scale, size.flexible * scale};
    if (along) {
      total.minimum += size.minimum + spacing;
      total.preferred += size.preferred + spacing;
      total.flexible += size.flexible;
    } else {
      total.minimum = std::max(total.minimum, size.minimum + margins);
      total.preferred = std::max(total.preferred, size.preferred + margins);
      total.flexible = std::max(total.flexible, size.flexible);
    }
  }
  // The loop added a gap after each child, and the last has none. Three children of 50 with
  // spacing 10 and margins of 20 in total need 20 + 150 + 20 = 190.
  if (along && !Children().empty()) {
    total.minimum -= spacing;
    total.preferred -= spacing;
  }
  total.preferred = std::max(total.preferred, total.minimum);
  Report(axis, total);
}

void BoxLayout::PlaceOn(int axis, bool vertical) {
  float size = On(GetRect()->Size(), axis), alignment = On(align, axis), inner = size - PaddingOn(axis);
  auto scaleOf = [&](const Rect& child) { return Scales(axis) ? child.GetObject().LocalScale()[axis] : 1.0f; };
  auto place = [&](Rect& child, float start, float room, float scale) {
    // A controlled child takes the whole room. Any other keeps its size and is aligned within it.
    if (Controls(axis)) return SetChild(child, axis, start, room, scale);
    SetChild(child, axis, start + (room - On(child.SizeDelta(), axis)) * alignment, scale);
  };

  if (vertical != (axis == 1)) {
    for (Rect* child : Children()) {
      LayoutSize wish = ChildSize(*child, axis);
      float scale = scaleOf(*child);
      float most = std::max(wish.flexible > 0 ? size : wish.preferred, wish.minimum);
      // With 180 inside, a child that prefers 100 gets 100, and a flexible one 180. A minimum
      // above the inner size wins, and the child then sticks out.
      float room = std::clamp(inner, wish.minimum, most);
      place(*child, StartOffset(axis, room * scale), room, scale);
    }
    return;
  }

  LayoutSize total = SizeOn(axis);
  float position = static_cast<float>(axis == 0 ? padding.left : padding.top), growth = 0,
        surplus = size - total.preferred;
  if (surplus > 0) {
    if (total.flexible > 0) {
      // Spare room is split by shares: 100 left over for children with 1 and 3 gives 25 and 75. If
      // none is flexible, the whole row is moved by the alignment instead.
      growth = surplus / total.flexible;
    } else {
      position = StartOffset(axis, total.preferred - PaddingOn(axis));
    }
  }
  float range = total.preferred - total.minimum;
  // When room is short the children shrink alike: a total minimum of 100 and preferred 200 in 150
  // give 0.5, halfway for each. Below the minimum it stays 0, so they keep their minimum.
  float blend = range == 0 ? 0 : std::clamp((size - total.minimum) / range, 0.0f, 1.0f);
  for (Rect* child : Children()) {
    LayoutSize wish = ChildSize(*child, axis);
    float scale = scaleOf(*child);
    float room = wish.minimum + (wish.preferred - wish.minimum) * blend + wish.flexible * growth;
    place(*child, position, room, scale);
    position += room * scale + spacing;
  }
}

void BoxLayout::SetChild(Rect& child, int axis, float position, float scale) { Place(child, axis, position, scale); }
void BoxLayout::SetChild(Rect& child, int axis, float position, float size, float scale) {
  Place(child, axis, position, size, scale);
}

DEFINE_FIELDS(VerticalLayout, BoxLayout);

void VerticalLayout::InputHorizontal() {
  LayoutGroup::InputHorizontal();
  Input(0, true);
}

DEFINE_FIELDS(HorizontalLayout, BoxLayout);

void HorizontalLayout::InputHorizontal() {
  LayoutGroup::InputHorizontal();
  Input(0, false);
}

// --- grid

DEFINE_FIELDS(GridLayout, LayoutGroup, cellSize, spacing, columns);

int GridLayout::Columns() const {
  if (columns > 0) return columns;
  float cell = std::max(1.0f, cellSize.x + spacing.x);
  // A row has one gap fewer than cells, so a gap is added to the width: 320 inside with cells of
  // 100 and spacing 10 gives 330 / 110 = 3. The small extra keeps a rounding error from making
  // that 2, and there is at least one column.
  return std::max(1, static_cast<int>((GetRect()->Width() - PaddingOn(0) + spacing.x + 0.001f) / cell));
}

std::uint64_t GridLayout::InputsOn(int axis) const {
  return Mix()(LayoutGroup::InputsOn(axis))(cellSize)(spacing)(columns).Value();
}

void GridLayout::InputHorizontal() {
  LayoutGroup::InputHorizontal();
  auto width = [&](int count) {
    return PaddingOn(0) + static_cast<float>(count) * (cellSize.x + spacing.x) - spacing.x;
  };
  // Without a fixed number the grid can shrink to one column, but prefers as many as fit its
  // present width.
  Report(0, {width(columns > 0 ? columns : 1), width(Columns()), 0});
}

void GridLayout::InputVertical() {
  // Rounds up, so 7 cells in 3 columns take 3 rows. Without children the negative gap below is cut
  // to 0.
  int count = static_cast<int>(Children().size()), rows = (count + Columns() - 1) / Columns();
  float height = PaddingOn(1) + std::max(0.0f, static_cast<float>(rows) * (cellSize.y + spacing.y) - spacing.y);
  Report(1, {height, height, 0});
}

void GridLayout::PlaceOn(int axis) {
  int count = static_cast<int>(Children().size()), perRow = Columns();
  // A row that is not full counts its real cells, so that few children are still aligned as a
  // block.
  int used = axis == 0 ? std::min(count, perRow) : (count + perRow - 1) / perRow;
  float step = On(cellSize + spacing, axis);
  float start = StartOffset(axis, static_cast<float>(used) * step - On(spacing, axis));
  for (int i = 0; i < count; ++i) {
    // Cells fill row by row: with 3 in a row, the fifth (i = 4) stands in column 1 and row 1,
    // counted from 0.
    int place = axis == 0 ? i % perRow : i / perRow;
    Place(*Children()[static_cast<std::size_t>(i)], axis, start + static_cast<float>(place) * step, On(cellSize, axis),
          1);
  }
}

DEFINE_FIELDS(LayoutElement, Component, ignore, minWidth, minHeight, width, height, flexWidth, flexHeight);

DEFINE_FIELDS(FitContent, Component, width, height, widest);

DEFINE_FIELDS(AspectFitter, Component, ratio);

}  // namespace engine
