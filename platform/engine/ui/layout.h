#pragma once
// Components that place their children.

#include <optional>
#include <vector>

#include "platform/engine/ui/rect.h"

namespace engine {

struct Padding {
  int left = 0, right = 0, top = 0, bottom = 0;
  bool operator==(const Padding&) const = default;
};
bool FromText(std::string_view text, Padding& value);  // one number for all sides, or all four in the order above

// Sizes that win over what the content asks for.
class LayoutElement : public Component {
  DECLARE_FIELDS();

 public:
  bool ignore = false;  // takes no part in its parent's layout
  std::optional<float> minWidth, minHeight, width, height, flexWidth, flexHeight;
};

// A layout runs in four passes: sizes from the leaves up, then places from the root down, first horizontally, then
// vertically, so that a height may follow from a width.
class LayoutGroup : public Component, public ILayoutSource {
  DECLARE_FIELDS();

 public:
  Padding padding;
  Vec2 align{0, 0};  // 0, 0.5, 1 from the left and from the top

  const std::vector<Rect*>& Children() const { return m_children; }  // active, not ignored; collected by the first pass
  virtual void InputHorizontal();
  virtual void InputVertical() = 0;
  virtual void PlaceHorizontal() = 0;
  virtual void PlaceVertical() = 0;
  LayoutSize SizeOn(int axis) const override { return m_reported[axis]; }
  void MarkDirty();  // for what a derived class reads besides its fields and children

  // What the passes of an axis depend on, as one number: the layout runs again when it changes.
  virtual std::uint64_t InputsOn(int axis) const;

 protected:
  void Report(int axis, LayoutSize size) { m_reported[axis] = size; }
  float PaddingOn(int axis) const;
  float StartOffset(int axis, float neededWithoutPadding) const;
  static LayoutSize SizeOf(const Rect& child, int axis);
  static void Place(Rect& child, int axis, float position, float scale);  // leaves the size
  static void Place(Rect& child, int axis, float position, float size, float scale);

 private:
  std::vector<Rect*> m_children;
  LayoutSize m_reported[2];
};

// One after the other, in a column or in a line.
class BoxLayout : public LayoutGroup {
  DECLARE_FIELDS();

 public:
  float spacing = 0;
  bool expandWidth = true, expandHeight = true;    // children share the free room
  bool controlWidth = true, controlHeight = true;  // children get the size that they ask for; otherwise keep theirs
  bool scaleWidth = false, scaleHeight = false;    // children take room by their scale

  // Every placement goes through these; a list that moves its rows softly overrides them.
  virtual void SetChild(Rect& child, int axis, float position, float scale);
  virtual void SetChild(Rect& child, int axis, float position, float size, float scale);

  std::uint64_t InputsOn(int axis) const override;

 protected:
  void Input(int axis, bool vertical);
  void PlaceOn(int axis, bool vertical);

 private:
  bool Expands(int axis) const { return axis == 0 ? expandWidth : expandHeight; }
  bool Controls(int axis) const { return axis == 0 ? controlWidth : controlHeight; }
  bool Scales(int axis) const { return axis == 0 ? scaleWidth : scaleHeight; }
  LayoutSize ChildSize(const Rect& child, int axis) const;
};

class VerticalLayout : public BoxLayout {
  DECLARE_FIELDS();

 public:
  void InputHorizontal() override;
  void InputVertical() override { Input(1, true); }
  void PlaceHorizontal() override { PlaceOn(0, true); }
  void PlaceVertical() override { PlaceOn(1, true); }
};

class HorizontalLayout : public BoxLayout {
  DECLARE_FIELDS();

 public:
  void InputHorizontal() override;
  void InputVertical() override { Input(1, false); }
  void PlaceHorizontal() override { PlaceOn(0, false); }
  void PlaceVertical() override { PlaceOn(1, false); }
};

// Row by row from the top left, in cells of one size.
class GridLayout : public LayoutGroup {
  DECLARE_FIELDS();

 public:
  Vec2 cellSize{100, 100}, spacing{0, 0};
  int columns = 0;  // 0: as many as fit

  void InputHorizontal() override;
  void InputVertical() override;
  void PlaceHorizontal() override { PlaceOn(0); }
  void PlaceVertical() override { PlaceOn(1); }
  std::uint64_t InputsOn(int axis) const override;

 private:
  int Columns() const;
  void PlaceOn(int axis);
};

// Gives its own rectangle the size that its content prefers.
class FitContent : public Component {
  DECLARE_FIELDS();

 public:
  bool width = false, height = true;
  float widest = 0;  // longer texts wrap; 0: as wide as they are
};

// Covers the parent with a rectangle of fixed proportions.
class AspectFitter : public Component {
  DECLARE_FIELDS();

 public:
  float ratio = 1;  // width by height
};

void RebuildLayoutNow(Rect& rect);  // also of an inactive container
void MarkLayoutDirty(Rect& rect);
void UpdateLayoutsBelow(Object& object);  // those that have changed

// For the content of a scroll view that has the children "Spinner" and "Empty"; each does nothing without them.
void ShowListLoading(Object& list);
void ShowListFilled(Object& list, bool isEmpty);

// A list from data: one copy of row per entry in place of the former ones. row may stand in the list itself, inactive.
template <class T, class Data, class Fill>
void FillList(Object& list, const T& row, const Data& data, Fill fill) {
  DestroyChildren(list, &row.GetObject());
  bool isEmpty = true;
  for (const auto& entry : data) {
    isEmpty = false;
    T& copy = Copy(row, list);
    copy.SetActive(true);
    fill(copy, entry);
  }
  ShowListFilled(list, isEmpty);
}

}  // namespace engine
