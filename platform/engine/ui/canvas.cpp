/*
 * Fits outermost canvases to the screen or to a camera's view, and splits the tree below them into
 * sections that carry a canvas, its sorting values, an alpha and whether touches are blocked.
 * OutermostCanvases stops at the first canvas on a branch; VisibleSections starts from those and
 * hands the gathered state down by value, so one branch does not affect its neighbour. EndsSection
 * tells where a section stops on the way down, and must agree with FindSections on that.
 */
#include <cmath>
#include <numbers>

#include "platform/engine/draw/camera.h"
#include "platform/engine/input/input.h"
#include "platform/engine/ui/sections.h"

namespace engine {
namespace {

void FindOutermost(Object& object, std::vector<Canvas*>& found) {
  if (!object.ActiveSelf()) return;
  if (const Rect* rect = object.GetRect()) {
    if (Canvas* canvas = rect->Parts().canvas) {
      found.push_back(canvas);
      return;
    }
  }
  for (int i = 0; i < object.ChildCount(); ++i) FindOutermost(*object.Child(i), found);
}

void FindSections(Object& object, Section above, std::vector<Section>& found) {
  if (!object.ActiveSelf()) return;
  if (const Rect* rect = object.GetRect()) {
    const UiParts& parts = rect->Parts();
    // A disabled canvas takes the whole branch with it, nested canvases included.
    if (parts.canvas && !parts.canvas->Enabled()) return;
    // Groups multiply on the way down: 0.5 inside 0.5 leaves 0.25. This stands before the canvas
    // check so that a group on the canvas's own object counts for its section too.
    if (parts.group && parts.group->Enabled()) {
      above.alpha *= parts.group->alpha;
      above.blocksTouches &= parts.group->blocksTouches;
    }
    // A nested canvas that does not override sorting opens no section; its contents stay in the
    // one above.
    if (parts.canvas && (parts.canvas == above.root || parts.canvas->overrideSorting)) {
      above.canvas = parts.canvas;
      above.layer = SortingLayerId(parts.canvas->sortingLayer);
      above.order = parts.canvas->sortingOrder;
      found.push_back(above);
    }
  }
  for (int i = 0; i < object.ChildCount(); ++i) FindSections(*object.Child(i), above, found);
}

}  // namespace

void Canvas::Describe(Fields& fields) {
  Component::Describe(fields);
  fields("mode, camera, planeDistance, overrideSorting, sortingLayer, sortingOrder", mode, camera, planeDistance,
         overrideSorting, sortingLayer, sortingOrder);
}

void Canvas::OnWake() {
  if (!GetRect()) GetObject().Add<Rect>();
  Fit();
}

Canvas& Canvas::Root() {
  Canvas* root = this;
  for (Object* object = GetObject().Parent(); object; object = object->Parent()) {
    const Rect* rect = object->GetRect();
    if (rect && rect->Parts().canvas) root = rect->Parts().canvas;
  }
  return *root;
}

void Canvas::Fit() {
  // A nested canvas keeps the rectangle it was given, and a world canvas its place in the world.
  if (mode == Mode::World || &Root() != this) return;
  const engine::Camera* seen = mode == Mode::Camera ? camera.Get() : nullptr;
  Vec2 screen(Screen::Width(), Screen::Height());
  if (seen && seen->target) screen = Vec2(seen->target->Width(), seen->target->Height());

  float unit = 1;  // pixels
  auto* scaler = GetObject().Get<CanvasScaler>();
  if (scaler && scaler->Enabled()) {
    Vec2 ratio = screen / scaler->reference;
    // With a screen twice as wide as the reference and equally high, the ratios are 2 and 1:
    // matchHeight 0 gives 2, 1 gives 1, 0.5 gives about 1.41, and showsAll takes the smaller, 1.
    unit = scaler->showsAll ? std::min(ratio.x, ratio.y)
                            : std::pow(ratio.x, 1 - scaler->matchHeight) * std::pow(ratio.y, scaler->matchHeight);
  }
  Vec3 centre(screen / 2.0f, 0);
  Quat rotation(1, 0, 0, 0);
  float scale = unit;
  if (seen) {
    const Object& eye = seen->GetObject();
    // The height of what the camera sees at planeDistance. Dividing by 360 halves the angle and
    // turns it into radians: 60 degrees at distance 10 give about 11.5.
    float height = seen->orthographic
                       ? 2 * seen->orthographicSize
                       : 2 * planeDistance * std::tan(seen->fieldOfView * std::numbers::pi_v<float> / 360);
    centre = eye.Position() + eye.Forward() * planeDistance;
    rotation = eye.Rotation();
    // The rectangle is screen.y / unit high, so with this scale it fills the view's height
    // exactly.
    scale = unit * height / screen.y;
  }

  Rect& rect = *GetRect();
  Object& object = GetObject();
  rect.SetAnchorMin(Vec2(0.5f));
  rect.SetAnchorMax(Vec2(0.5f));
  rect.SetPivot(Vec2(0.5f));
  rect.SetSizeDelta(screen / unit);
  // The scale is meant for the world, so that of the parent is divided out; the small bound keeps
  // a parent scaled to 0 from causing a division by zero.
  Vec3 above = object.Parent() ? object.Parent()->WorldScale() : Vec3(1);
  Vec3 local = Vec3(scale) / glm::max(glm::abs(above), Vec3(1e-6f));
  // Only what differs, so that a canvas at rest leaves everything below it as it is.
  if (object.LocalScale() != local) object.SetLocalScale(local);
  if (object.Rotation() != rotation) object.SetRotation(rotation);
  if (object.Position() != centre) object.SetPosition(centre);
}

std::vector<Canvas*> OutermostCanvases() {
  std::vector<Canvas*> found;
  for (Object* object : TopLevelObjects()) FindOutermost(*object, found);
  return found;
}

std::vector<Section> VisibleSections() {
  std::vector<Section> found;
  for (Canvas* canvas : OutermostCanvases()) {
    FindSections(canvas->GetObject(), {.canvas = canvas, .root = canvas, .layer = 0, .order = 0}, found);
  }
  return found;
}

bool EndsSection(const Section& section, const UiParts& parts) {
  // A disabled canvas ends the section as well, since FindSections skips what lies below it.
  return parts.canvas && parts.canvas != section.canvas && (parts.canvas->overrideSorting || !parts.canvas->Enabled());
}

}  // namespace engine
