/*
 * Finds the UI objects under a point of the screen, the topmost first. Touched takes the visible
 * sections from the lowest to the highest, and Search walks down the objects of those that accept
 * touches, meeting their planes with the ray through the pixel. Both collect in drawing order, so
 * one reversal at the end is enough. The root canvas decides on the camera; without one, pixels
 * serve directly as world coordinates.
 */
#include "platform/engine/ui/touch.h"

#include <algorithm>
#include <unordered_map>

#include "platform/engine/draw/camera.h"
#include "platform/engine/draw/window.h"
#include "platform/engine/ui/controls.h"
#include "platform/engine/ui/scroll_view.h"
#include "platform/engine/ui/sections.h"

namespace engine {
namespace {

const Camera* CameraOf(const Canvas& root) {
  switch (root.mode) {
    case Canvas::Mode::Overlay:
      return nullptr;
    case Canvas::Mode::Camera:
      return root.camera.Get();
    default:
      return root.camera ? root.camera.Get() : MainCamera();
  }
}

// Collects in the order of drawing, so that the last one lies on top.
class Search {
 public:
  Search(Vec2 pixels, const Section& section, std::vector<TouchedObject>& found)
      : m_section(section), m_camera(CameraOf(*section.root)), m_ray(RayThrough(pixels, m_camera)), m_found(found) {}

  // blocks and viewport are passed by value, so a change holds for the children and not for the
  // siblings. Children are searched even where the parent is missed, since they may reach beyond
  // it.
  void Below(Object& object, bool blocks, const Rect* viewport) {
    if (!object.ActiveSelf()) return;
    if (const Rect* rect = object.GetRect()) {
      const UiParts& parts = rect->Parts();
      if (EndsSection(m_section, parts)) return;
      if (parts.group && parts.group->Enabled() && parts.canvas != m_section.canvas) {
        // A group can switch touches off for what is below it, but not on again.
        blocks &= parts.group->blocksTouches;
      }
      // A miss here rules out the whole branch, such as content scrolled out of view.
      if (viewport == rect && !Holds(*rect)) return;
      if (blocks && Catches(parts) && Holds(*rect)) m_found.push_back({&object, const_cast<Camera*>(m_camera)});
      if (parts.scroll && parts.scroll->Enabled()) {
        viewport = parts.scroll->View();
        // The scroll view may be its own viewport, which the test above could not know yet.
        if (viewport == rect && !Holds(*rect)) return;
      }
    }
    for (int i = 0; i < object.ChildCount(); ++i) Below(*object.Child(i), blocks, viewport);
  }

 private:
  bool Holds(const Rect& rect) const {
    auto point = MeetPlane(m_ray, rect.GetObject());
    return point && rect.Local().Holds(*point);
  }

  static bool Catches(const UiParts& parts) {
    // The first enabled graphic with a yes or no decides; without one it depends on whether
    // something handles the pointer.
    for (const Graphic* graphic : parts.graphics) {
      if (!graphic->Enabled()) continue;
      if (graphic->touches == Graphic::Touches::no) return false;
      if (graphic->touches == Graphic::Touches::yes) return true;
    }
    return parts.HandlesPointer();
  }

  const Section& m_section;
  const Camera* m_camera;
  Ray m_ray;
  std::vector<TouchedObject>& m_found;
};

bool TakesTouches(const Canvas& canvas) {
  if (canvas.mode != Canvas::Mode::World) return true;
  const auto* receiver = canvas.GetObject().Get<TouchReceiver>();
  return receiver && receiver->Enabled();
}

}  // namespace

Ray RayThrough(Vec2 pixels, const Camera* camera) {
  return camera ? camera->ScreenRay(pixels) : Ray{Vec3(pixels, 0), Vec3(0, 0, 1)};
}

std::optional<Vec2> MeetPlane(const Ray& ray, const Object& object) {
  // In the object's own space its plane is z = 0. From (3, 4, -10) along (0.1, 0, 1) the ray meets
  // it at (4, 4).
  Mat4 toLocal = glm::inverse(object.WorldMatrix());
  Vec3 origin(toLocal * Vec4(ray.origin, 1)), direction(toLocal * Vec4(ray.direction, 0));
  if (!(std::abs(direction.z) > 0)) return std::nullopt;  // seen from the side, or of no size
  return Vec2(origin - direction * (origin.z / direction.z));
}

bool HandlesPointer(const Component& component) {
  static std::unordered_map<const ClassInfo*, bool> known;
  // The casts are made for the first component of a class and the answer is kept, so it must
  // depend on the class alone.
  auto [entry, isNew] = known.try_emplace(&component.Class(), false);
  if (isNew) {
    auto has = [&]<class... I>() { return ((dynamic_cast<const I*>(&component) != nullptr) || ...); };
    entry->second = has.operator()<Control, IPointerDown, IPointerUp, IPointerEnter, IPointerExit, IPointerClick,
                                   IPotentialDrag, IBeginDrag, IDrag, IEndDrag>();
  }
  return entry->second;
}

// Null both without a canvas and for a canvas that needs no camera.
const Camera* CameraOf(const Object& object) {
  const Canvas* canvas = object.GetAbove<Canvas>();
  return canvas ? CameraOf(const_cast<Canvas*>(canvas)->Root()) : nullptr;
}

std::vector<Section> SectionsFromBelow() {
  std::vector<Section> sections = VisibleSections();
  // A greater mode value lies lower; then depth, layer and order decide. Equal sections keep their
  // order from VisibleSections.
  std::ranges::stable_sort(sections, {}, [](const Section& section) {
    const Camera* camera = CameraOf(*section.root);
    return std::tuple(-static_cast<int>(section.root->mode), camera ? camera->depth : 0, section.layer, section.order);
  });
  return sections;
}

bool IsInPicture(Vec2 pixels) {
  const Vec2 size(Window::Size());
  return pixels.x >= 0 && pixels.y >= 0 && pixels.x <= size.x && pixels.y <= size.y;
}

std::vector<TouchedObject> Touched(Vec2 pixels) {
  std::vector<TouchedObject> found;
  if (!IsInPicture(pixels)) return found;
  for (const Section& section : SectionsFromBelow()) {
    if (!TakesTouches(*section.root)) continue;
    Search(pixels, section, found).Below(section.canvas->GetObject(), section.blocksTouches, nullptr);
  }
  std::ranges::reverse(found);
  return found;
}

std::vector<Object*> UiUnder(Vec2 pixels) {
  std::vector<Object*> objects;
  for (const TouchedObject& touched : Touched(pixels)) objects.push_back(touched.object);
  return objects;
}

}  // namespace engine
