#pragma once
// What a component implements to be touched. An event goes to the nearest object, itself or above, that has such a
// component, and there to all of them.

#include <vector>

#include "platform/engine/core/object.h"

namespace engine {

class Camera;

struct PointerEvent {
  int pointer = 0;                               // the finger; the left mouse button is finger 0
  Vec2 position{0}, pressPosition{0}, delta{0};  // pixels from the bottom left; delta since the last frame
  Ref<Object> pressed, dragged;
  Ref<Camera> camera;  // of the pressed canvas; none for an overlay
};

struct IPointerDown {
  virtual void OnPointerDown(const PointerEvent& event) = 0;
};
struct IPointerUp {
  virtual void OnPointerUp(const PointerEvent& event) = 0;
};
struct IPointerEnter {
  virtual void OnPointerEnter(const PointerEvent& event) = 0;
};
struct IPointerExit {
  virtual void OnPointerExit(const PointerEvent& event) = 0;
};
struct IPointerClick {
  virtual void OnPointerClick(const PointerEvent& event) = 0;
};
struct IPotentialDrag {
  virtual void OnPotentialDrag(const PointerEvent& event) = 0;
};
struct IBeginDrag {
  virtual void OnBeginDrag(const PointerEvent& event) = 0;
};
struct IDrag {
  virtual void OnDrag(const PointerEvent& event) = 0;
};
struct IEndDrag {
  virtual void OnEndDrag(const PointerEvent& event) = 0;
};

std::vector<Object*> UiUnder(Vec2 pixels);  // everything that catches touches there, topmost first

// Whether a touch belongs to the user interface and not to the world behind it. It does so to the end of the frame in
// which it closes what it has pressed, as long as it stays where it began on something, and beside the picture.
bool IsOnUi(int finger);

Object* ClickHandlerOf(Object& object);  // itself or the nearest above that handles clicks
Object* SelectedObject();                // last pressed control or text input

}  // namespace engine
