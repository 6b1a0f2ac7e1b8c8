#pragma once
// Components that place their children.

#include <optional>
#include <vector>

#include "platform/engine/ui/rect.h"

namespace engine {

struct Padding {
  int left = 0, right = 0, top = 0, bottom = 0;
};
bool FromText(std::string_view text, Padding& value);  // one number for all sides, or all four in the order above
class LayoutElement : public Component, public ILayoutSource {
 public:
  bool ignore = false;
  std::optional<float> minWidth, minHeight, width, height, flexWidth, flexHeight;
  LayoutSize SizeOn(int axis) const override;
};
class LayoutGroup : public Component, public ILayoutSource {
 public:
  Padding padding;
  Vec2 align{0, 0};                            // 0, 0.5, 1 from the left and from the top
  const std::vector<Rect*>& Children() const;  // active, not ignored, in sibling order; collected by pass 1
  virtual void InputHorizontal();
  virtual void InputVertical() = 0;
  virtual void PlaceHorizontal() = 0;
  virtual void PlaceVertical() = 0;
  LayoutSize SizeOn(int axis) const override;
  void MarkDirty();

 protected:
  void Report(int axis, LayoutSize);
  float StartOffset(int axis, float neededWithoutPadding) const;
  static LayoutSize SizeOf(const Rect&, int axis);
  static void Place(Rect&, int axis, float position, float scale);  // leaves the size
  static void Place(Rect&, int axis, float position, float size, float scale);
};
class BoxLayout : public LayoutGroup {
 public:
  float spacing = 0;
  bool expandWidth = true, expandHeight = true, controlWidth = true, controlHeight = true, scaleWidth = false,
       scaleHeight = false;
  virtual void SetChild(Rect&, int axis, float position, float scale);
  virtual void SetChild(Rect&, int axis, float position, float size, float scale);

 protected:
  void Input(int axis, bool vertical);
  void PlaceOn(int axis, bool vertical);
};
class VerticalLayout : public BoxLayout {
 public:
  void InputHorizontal() override, InputVertical() override, PlaceHorizontal() override, PlaceVertical() override;
};
class HorizontalLayout : public BoxLayout {
 public:
  void InputHorizontal() override, InputVertical() override, PlaceHorizontal() override, PlaceVertical() override;
};
class GridLayout : public LayoutGroup {
 public:
  Vec2 cellSize{100, 100}, spacing{0, 0};
  int columns = 0;  // 0: as many as fit
  void InputHorizontal() override, InputVertical() override, PlaceHorizontal() override, PlaceVertical() override;
};
class FitContent : public Component {
 public:
  bool width = false, height = true;
};  // takes the preferred size
class AspectFitter : public Component {
 public:
  float ratio = 1;
};
void RebuildLayoutNow(Rect&);
void MarkLayoutDirty(Rect&);
template <class T, class Data, class Fill>  // a list from data: one copy of row per entry in place of the former ones
void FillList(Object& list, const T& row, const Data& data, Fill fill) {  // row may stand in the list itself, inactive
  DestroyChildren(list, &row.GetObject());
  for (const auto& entry : data) {
    T& copy = Copy(row, list);
    copy.SetActive(true);
    fill(copy, entry);
  }
}

}  // namespace engine
