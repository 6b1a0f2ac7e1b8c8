#pragma once
// What a component implements to be touched.

#include <vector>

#include "platform/engine/core/object.h"

namespace engine {

class Camera;

struct PointerEvent {
  int pointer = 0;
  Vec2 position, pressPosition, delta;
  Ref<Object> pressed, dragged;
  Ref<Camera> camera;
};
struct IPointerDown {
  virtual void OnPointerDown(const PointerEvent&) = 0;
};
struct IPointerUp {
  virtual void OnPointerUp(const PointerEvent&) = 0;
};
struct IPointerEnter {
  virtual void OnPointerEnter(const PointerEvent&) = 0;
};
struct IPointerExit {
  virtual void OnPointerExit(const PointerEvent&) = 0;
};
struct IPointerClick {
  virtual void OnPointerClick(const PointerEvent&) = 0;
};
struct IPotentialDrag {
  virtual void OnPotentialDrag(const PointerEvent&) = 0;
};
struct IBeginDrag {
  virtual void OnBeginDrag(const PointerEvent&) = 0;
};
struct IDrag {
  virtual void OnDrag(const PointerEvent&) = 0;
};
struct IEndDrag {
  virtual void OnEndDrag(const PointerEvent&) = 0;
};
std::vector<Object*> UiUnder(Vec2 pixels);  // everything that catches touches there, topmost first
Object* ClickHandlerOf(Object&);            // itself or nearest above that handles clicks
Object* SelectedObject();                   // last pressed control or text input

}  // namespace engine
