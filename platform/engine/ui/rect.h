#pragma once
// Rectangles of the user interface and the canvases that hold them.

#include <array>
#include <memory>
#include <string>

#include "platform/engine/core/fields.h"
#include "platform/engine/draw/sorting.h"

namespace engine {

class Camera;
class ScrollView;
struct UiParts;

// Where an object of the user interface is, and how large: a distance from anchors in its parent. First component of
// every object that has one.
class Rect final : public Component, public IPlacement {
  DECLARE_FIELDS();

 public:
  Rect();
  ~Rect() override;

  Vec2 AnchorMin() const { return m_anchorMin; }  // 0 to 1 of the parent, from its lower left corner
  Vec2 AnchorMax() const { return m_anchorMax; }
  Vec2 Pivot() const { return m_pivot; }
  Vec2 AnchoredPosition() const { return m_anchoredPosition; }  // of the pivot, from the anchors
  Vec2 SizeDelta() const { return m_sizeDelta; }                // size beyond the distance of the anchors
  Vec2 OffsetMin() const { return m_anchoredPosition - m_sizeDelta * m_pivot; }
  Vec2 OffsetMax() const { return OffsetMin() + m_sizeDelta; }

  // Everything else that is stored stays. One offset leaves the other where it is.
  void SetAnchorMin(Vec2 anchor) { Set(m_anchorMin, anchor); }
  void SetAnchorMax(Vec2 anchor) { Set(m_anchorMax, anchor); }
  void SetPivot(Vec2 pivot) { Set(m_pivot, pivot); }
  void SetAnchoredPosition(Vec2 position) { Set(m_anchoredPosition, position); }
  void SetSizeDelta(Vec2 size) { Set(m_sizeDelta, size); }
  void SetOffsetMin(Vec2 offset);
  void SetOffsetMax(Vec2 offset);

  // Right at once after a change, also of a parent.
  Vec2 Size() const;
  float Width() const { return Size().x; }
  float Height() const { return Size().y; }
  Area Local() const;                                           // the rectangle as seen from its own pivot
  std::array<Vec3, 4> WorldCorners() const;                     // bottom left, top left, top right, bottom right
  Vec2 ScreenToLocal(Vec2 pixels, const Camera* camera) const;  // no camera for an overlay canvas
  bool ShownIn(const ScrollView& view) const;                   // active and overlapping the viewport

  Rect* AsRect() override { return this; }
  Vec3 LocalPosition() const override;
  void SetLocalPosition(Vec3 position) override;

  const UiParts& Parts() const;

 private:
  void Set(Vec2& member, Vec2 value);
  Vec2 ParentSize() const;
  Vec2 AnchorPoint() const;  // from which the anchored position counts, as seen from the parent's pivot

  Vec2 m_anchorMin{0.5f}, m_anchorMax{0.5f}, m_pivot{0.5f}, m_anchoredPosition{0}, m_sizeDelta{100};
  float m_depth = 0;
  mutable std::unique_ptr<UiParts> m_parts;
};

class Canvas : public Component {
 public:
  void Describe(Fields& fields) override;

  enum class Mode {
    Overlay,  // over everything, in pixels
    Camera,   // fills the view of its camera, at a distance
    World,    // where its object is
  };
  Mode mode = Mode::Overlay;
  Ref<engine::Camera> camera;
  float planeDistance = 10;
  bool overrideSorting = false;  // an inner canvas is drawn in its place unless it has a sorting of its own
  std::string sortingLayer = "Default";
  int sortingOrder = 0;

  Canvas& Root();
  void Fit();  // brings its rectangle in line with the screen and the camera; done in every frame

 private:
  void OnWake() override;
  static const bool s_known;
};

// How many units an outermost canvas measures, whatever the screen's pixels.
class CanvasScaler : public Component {
  DECLARE_FIELDS();

 public:
  Vec2 reference{1080, 1920};
  float matchHeight = 0;  // 0: as wide as the reference, 1: as high
  bool showsAll = false;  // instead: whichever leaves the whole reference on the screen
};

// For everything below it.
class CanvasGroup : public Component {
  DECLARE_FIELDS();

 public:
  float alpha = 1;
  bool interactable = true, blocksTouches = true;
};

// Lets a world canvas take touches; without effect elsewhere.
class TouchReceiver : public Component {
  DECLARE_FIELDS();
};

struct LayoutSize {
  float minimum = 0, preferred = 0, flexible = 0;
  bool operator==(const LayoutSize&) const = default;
};

// What can tell how large it wants to be.
struct ILayoutSource {
  virtual ~ILayoutSource() = default;
  virtual LayoutSize SizeOn(int axis) const = 0;  // 0 horizontal, 1 vertical
};

void UpdateCanvases();  // all layouts that changed, now

}  // namespace engine
