#pragma once
// Rectangles of the user interface and the canvases that hold them.

#include <array>
#include <string>
#include <string_view>

#include "platform/engine/core/object.h"
#include "platform/engine/draw/sorting.h"

namespace engine {

class Camera;
class ScrollView;
class Rect : public Component {  // on every object with a rectangle, first of its components
 public:
  Vec2 AnchorMin() const, AnchorMax() const, Pivot() const, AnchoredPosition() const, SizeDelta() const,
      OffsetMin() const, OffsetMax() const;
  void SetAnchorMin(Vec2), SetAnchorMax(Vec2), SetPivot(Vec2), SetAnchoredPosition(Vec2), SetSizeDelta(Vec2),
      SetOffsetMin(Vec2), SetOffsetMax(Vec2);
  float Width() const, Height() const;                   // right at once after a change, also of a parent
  std::array<Vec3, 4> WorldCorners() const;              // bottom left, top left, top right, bottom right
  Vec2 ScreenToLocal(Vec2 pixels, const Camera*) const;  // null for an overlay canvas
  bool ShownIn(const ScrollView&) const;                 // active and overlapping the viewport
};
class Canvas : public Component {
 public:
  enum class Mode { Overlay, Camera, World };
  Mode mode = Mode::Overlay;
  Ref<engine::Camera> camera;
  float planeDistance = 10;
  bool overrideSorting = false;
  std::string sortingLayer = "Default";
  int sortingOrder = 0;
  Canvas& Root();
};
class CanvasScaler : public Component {
 public:
  Vec2 reference{1080, 1920};
  float matchHeight = 0;
};
class CanvasGroup : public Component {
 public:
  float alpha = 1;
  bool interactable = true, blocksTouches = true;
};
class TouchReceiver : public Component {};  // lets a world canvas take touches; without effect elsewhere
struct LayoutSize {
  float minimum = 0, preferred = 0, flexible = 0;
};
struct ILayoutSource {
  virtual LayoutSize SizeOn(int axis) const = 0;
};                      // 0 horizontal, 1 vertical
void UpdateCanvases();  // all dirty layouts now

}  // namespace engine
