#pragma once
// Cameras, what they draw into, and the rigs that move them.

#include <optional>
#include <string_view>
#include <vector>

#include "platform/engine/draw/assets.h"

namespace engine {

class RenderTarget {
 public:
  int Width() const, Height() const;
  Picture Read(std::optional<Area> part = {}) const;
};
Asset<RenderTarget> TemporaryTarget(int width, int height, int depthBits = 24);  // goes with its last holder
Asset<RenderTarget> ActiveTarget();
void SetActiveTarget(Asset<RenderTarget>);  // null: the screen
Picture ReadTarget(Area part);              // of the active target; of the screen only at the end of a frame
void DrawQuad(RenderTarget&, const Texture&, Vec2 low, Vec2 high);  // fractions of the target, alpha-blended
class Camera : public Component {
 public:
  bool orthographic = false;
  float fieldOfView = 40, orthographicSize = 5, nearPlane = 0.1f, farPlane = 200;
  int depth = 0;
  std::uint32_t layers = ~0u;
  std::optional<Colour> background = Colour{0.05f, 0.09f, 0.14f, 1};
  bool postProcessing = false;  // stored only
  Asset<RenderTarget> target;
  float Aspect() const;
  void Render();  // once, now, also while disabled
  Ray ScreenRay(Vec2 pixels) const;
  Vec3 ScreenToWorld(Vec2 pixels, float depth) const;
  Vec3 WorldToScreen(Vec3) const;
};
Camera* MainCamera();  // first enabled one tagged "MainCamera"; may be null
int LayerByName(std::string_view);
std::uint32_t LayerMask(std::string_view name);  // -1 and 0 when unknown
class VirtualCamera : public Component {
 public:
  float fieldOfView = 40;
  Ref<Object> lookAt;
};
class BlendListCamera : public Component {
 public:
  struct Shot {
    Ref<VirtualCamera> camera;
    float hold = 0, blend = 0;
    void Describe(Fields&);
  };
  std::vector<Shot> shots;
  Ref<Object> lookAt;
};
class CameraBrain : public Component {
 public:
  static Ref<BlendListCamera>& Solo();
};  // on the camera's own object
class DollyCart : public Component {
 public:
  std::vector<Vec3> path;
  float position = 0, speed = 0;
};

}  // namespace engine
