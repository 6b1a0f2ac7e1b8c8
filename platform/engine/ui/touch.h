#pragma once
// Where touches meet the user interface. For the engine's own use.

#include <optional>
#include <vector>

#include "platform/engine/core/object.h"
#include "platform/engine/ui/rect.h"

namespace engine {

class Control;

// From the eye through a point of the screen; without a camera into the screen of the overlay canvases.
Ray RayThrough(Vec2 pixels, const Camera* camera);

// Where the ray meets the plane of an object, seen from that object.
std::optional<Vec2> MeetPlane(const Ray& ray, const Object& object);

bool HandlesPointer(const Component& component);  // has one of the interfaces of pointer.h

struct TouchedObject {
  Object* object;
  Camera* camera;
};
std::vector<TouchedObject> Touched(Vec2 pixels);  // all that catch touches, topmost first; none beside the picture
bool IsInPicture(Vec2 pixels);

const Camera* CameraOf(const Object& object);  // of its canvas; null for an overlay

Object* TapHandlerOf(Object& touched);  // itself or the nearest above that a press or a click means something to

// What has come where somebody tapped last takes no tap before he could look at it.
inline constexpr double kLookSeconds = 0.5;
bool FallsThrough(Vec2 pixels, Object& top);

bool IsPressed(const Control& control);

}  // namespace engine
