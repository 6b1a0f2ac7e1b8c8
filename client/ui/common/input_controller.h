#pragma once
// Turns touches into what screens need: down, up, the drag of one object, and quick swipes.
// Positions are pixels from the bottom left.

#include <map>
#include <set>

#include "client/app/core/singleton.h"
#include "client/engine.h"

namespace engine {
struct Touch;
}

namespace Kalvon::ZarnVorda {

// Flags; a diagonal swipe has two.
enum class ESwipeDirection { None = 0, Left = 2, Right = 4, Top = 8, Bottom = 16 };
constexpr bool HasFlag(ESwipeDirection swipe, ESwipeDirection flag) {
  return (static_cast<int>(swipe) & static_cast<int>(flag)) != 0;
}

// Of a component.
class IDraggable {
 public:
  virtual ~IDraggable() = default;
  virtual void OnBeginDrag(Vec2 inputPosition, int fingerId) = 0;  // again in every frame in which the finger moves
  virtual void OnDrag(Vec2 inputPosition, int fingerId) = 0;
  virtual void OnDrop(Vec2 inputPosition, int fingerId) = 0;  // after OnInputUp
  virtual void OnCancel(int fingerId) = 0;                    // the system took the touch: neither up nor drop follows
};

class InputController : public MonoSingleton<InputController> {
  DECLARE_FIELDS();

 public:
  static constexpr float DRAG_TRESHOLD = 5;           // pixels
  static constexpr float SWIPE_MAX_DURATION = 0.25f;  // seconds
  static constexpr float MIN_SWIPE_DISTANCE = 0.1f;   // of the screen

  Event<Vec2 /*position*/, int /*finger*/> OnInputDown, OnInputUp;
  Event<ESwipeDirection, Vec2 /*start*/, Vec2 /*end*/> OnSwipeEvent;
  void SetDraggable(Ref<IDraggable> draggable) { m_draggable = std::move(draggable); }

  ESwipeDirection GetSwipeDirection(Vec2 endPosition, int fingerId) const;  // none for a finger that is not down
  static int GetFingerId(int pointerID) { return pointerID == -1 ? 0 : pointerID; }
  static bool IsPointerOverUI(int fingerId);
  static Object* GetSelectedUIGameObject();
  static void GetSelectedUIGameObject(int fingerId);  // for developers: logs what lies under the finger

  // Through the main camera.
  static Vec3 GetPointInPlaneFromInputPosition(Vec2 inputPosition, const engine::Plane& plane);
  static Object* GetRayCastHitFromInput(Vec2 inputPosition);  // the first that takes a touch there
  static Vec2 ScreenToPointInRectangle(Vec2 inputPosition, const engine::Canvas& canvas, const Rect& rect);
  static Vec3 ScreenToWorldPoint(Vec2 inputPosition);  // on the near plane
  static Vec3 ScreenToWorldPoint(Vec2 inputPosition, float zPosition);
  static Vec2 WorldToCanvasPosition(Vec3 position);

 private:
  void OnFrame() override;
  void Process(const engine::Touch& touch);
  void DetectSwipe(const engine::Touch& touch);

  float m_swipeTime = 0;  // shared by all fingers
  std::map<int, Vec2> m_startPositions;
  std::set<int> m_dragging;
  Ref<IDraggable> m_draggable;
};

}  // namespace Kalvon::ZarnVorda
