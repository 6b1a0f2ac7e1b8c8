/*
 * Draws the frame and converts points between world and screen. In the Drawing step DrawingModule
 * first advances the renderers, then, if it has graphics, marks a picture as due and draws it at
 * once when it is to be shown; otherwise the picture waits for DrawMissedFrame. Drawing renders
 * the cameras by depth and lays the screen's canvases over them. The Present step shows only what
 * was drawn for showing.
 */
#include "platform/engine/draw/camera.h"

#include <algorithm>
#include <array>
#include <glm/gtc/matrix_transform.hpp>

#include "platform/engine/core/module.h"
#include "platform/engine/draw/view.h"
#include "platform/engine/draw/window.h"

namespace engine {
namespace {

struct Layer {
  std::string_view name;
  int number;
};
// The numbers are bit places in the masks that LayerMask makes: "UI" gives 1 << 5 = 32.
constexpr std::array<Layer, 3> kLayers{{{"Default", 0}, {"UI", 5}, {"Composition", 8}}};

class DrawingModule;
DrawingModule* g_drawing = nullptr;

class DrawingModule : public Module {
 public:
  explicit DrawingModule(const Options& options) : m_drawsEveryFrame(options.drawsEveryFrame) {
    if (options.drawing != Drawing::None) m_graphics = std::make_unique<Graphics>(options.drawing);
    g_drawing = this;
  }
  ~DrawingModule() override { g_drawing = nullptr; }

  void DrawIfDue() {
    // The flag falls before the drawing starts, so a frame is drawn once however often it is asked
    // for.
    if (std::exchange(m_isDue, false)) Draw();
  }

  void Stop() override {
    SetActiveTarget(nullptr);
    SceneFog() = {};
  }

  void Run(FrameStep step) override {
    if (step == FrameStep::Drawing) {
      // By index: what runs out of particles may make or destroy things.
      for (int i = 0; i < Renderer::Count(); ++i) {
        if (Renderer::At(i).ActiveAndEnabled()) Renderer::At(i).Advance(Time().step);
      }
      m_isDue = m_graphics != nullptr;
      m_isShown = m_drawsEveryFrame && !Window::IsMinimised();
      if (m_isShown) DrawIfDue();
      ForgetDebugDrawing();
    } else if (step == FrameStep::Present && m_graphics && m_isShown) {
      m_graphics->Present();
    }
  }

 private:
  void Draw() {
    m_graphics->BeginFrame(Window::Size());
    std::vector<Camera*> cameras = AllLive<Camera>();
    // Stable, so cameras of equal depth keep the order in which AllLive lists them.
    std::ranges::stable_sort(cameras, {}, &Camera::depth);
    for (Camera* camera : cameras) camera->Render();

    // A camera may have drawn into a target of its own, so the screen is chosen again for the
    // canvases.
    m_graphics->DrawInto(*m_graphics->Screen());
    Vec2 size(Window::Size());
    Painter painter;
    // One unit is one pixel, counted from the lower left: in a window of 800 x 600, (400, 300) is
    // the middle.
    painter.Begin({.toScreen = glm::ortho(0.0f, size.x, 0.0f, size.y, -10000.0f, 10000.0f)});
    for (const PaintedCanvas& canvas : ListCanvases(PaintedCanvas::On::Screen)) canvas.paint(painter);
    painter.Flush();
  }

  std::unique_ptr<Graphics> m_graphics;
  bool m_drawsEveryFrame, m_isShown = false, m_isDue = false;
};

// After the window's, and after every module that changes what is drawn.
const bool s_cameraAdded = AddModule(
    1000, [](const Options& options) -> std::unique_ptr<Module> { return std::make_unique<DrawingModule>(options); });

}  // namespace

void DrawMissedFrame() {
  if (g_drawing) g_drawing->DrawIfDue();
}

DEFINE_FIELDS(Camera, Component, orthographic, fieldOfView, orthographicSize, nearPlane, farPlane, depth, layers,
              background, postProcessing);

// Render picks its target in the same order, so the measures fit the picture that is drawn.
IVec2 Camera::PictureSize() const {
  Asset<RenderTarget> into = target ? target : ActiveTarget();
  return into ? IVec2(into->Width(), into->Height()) : Window::Size();
}

float Camera::Aspect() const {
  Vec2 size(PictureSize());
  return size.x / std::max(size.y, 1.0f);
}

// The inverse of the object's pose: first back by its position, then back by its rotation, for
// which the conjugate serves as long as the quaternion has length 1. Scale plays no part.
Mat4 Camera::WorldToView() const {
  const Object& object = GetObject();
  return glm::mat4_cast(glm::conjugate(object.Rotation())) * glm::translate(Mat4(1), -object.Position());
}

Mat4 Camera::WorldToScreenMatrix() const {
  float aspect = Aspect(), half = orthographicSize;
  Mat4 lens = orthographic ? glm::orthoLH_NO(-half * aspect, half * aspect, -half, half, nearPlane, farPlane)
                           : glm::perspectiveLH_NO(glm::radians(fieldOfView), aspect, nearPlane, farPlane);
  return lens * WorldToView();
}

void Camera::Render() {
  Graphics* graphics = Graphics::Get();
  if (!graphics) return;
  Asset<RenderTarget> into = target ? target : ActiveTarget() ? ActiveTarget() : graphics->Screen();
  if (!into) return;
  graphics->Clear(*into, background);
  View(*this).Draw();
}

// --- between the screen and the world

Vec3 Camera::ScreenToWorld(Vec2 pixels, float distance) const {
  // Maps pixels to -1 ... 1: pixel 600 of 800 gives 0.5.
  Vec2 share = pixels / glm::max(Vec2(PictureSize()), Vec2(1)) * 2.0f - 1.0f;
  // Half the visible height at that distance: a field of view of 90 degrees and a distance of 10
  // give tan(45 degrees) * 10 = 10.
  float half = orthographic ? orthographicSize : std::tan(glm::radians(fieldOfView) / 2) * distance;
  Vec3 point(share.x * half * Aspect(), share.y * half, distance);
  return GetObject().Position() + GetObject().Rotation() * point;
}

// Goes through two points of the same pixel, one unit apart in depth, which serves both kinds of
// lens: orthographic rays come out parallel.
Ray Camera::ScreenRay(Vec2 pixels) const {
  Vec3 origin = ScreenToWorld(pixels, nearPlane);
  return {origin, Normalised(ScreenToWorld(pixels, nearPlane + 1) - origin)};
}

Vec3 Camera::WorldToScreen(Vec3 point) const {
  Vec3 seen(WorldToView() * Vec4(point, 1));
  // Behind a perspective camera seen.z is negative, and so is this, which mirrors the point;
  // callers can tell by the z returned.
  float half = orthographic ? orthographicSize : std::tan(glm::radians(fieldOfView) / 2) * seen.z;
  // In the camera's own plane a perspective has no place for the point, and the next line would
  // divide by zero.
  if (half == 0) return {0, 0, seen.z};
  Vec2 share = Vec2(seen.x / Aspect(), seen.y) / half * 0.5f + 0.5f;
  return {share * Vec2(PictureSize()), seen.z};
}

Camera* MainCamera() {
  for (Camera* camera : AllLive<Camera>()) {
    if (camera->GetObject().tag == "MainCamera") return camera;
  }
  return nullptr;
}

int LayerByName(std::string_view name) {
  auto found = std::ranges::find(kLayers, name, &Layer::name);
  return found == kLayers.end() ? -1 : found->number;
}

std::uint32_t LayerMask(std::string_view name) {
  int layer = LayerByName(name);
  return layer < 0 ? 0 : 1u << layer;
}

DEFINE_FIELDS(VirtualCamera, Component, fieldOfView, lookAt);

DEFINE_FIELDS(BlendListCamera, Component, shots, lookAt);

DEFINE_FIELDS(CameraBrain, Component);

DEFINE_FIELDS(DollyCart, Component, path, position, speed);

}  // namespace engine
