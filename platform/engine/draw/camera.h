#pragma once
// Cameras, what they draw into, and the rigs that move them.

#include <optional>
#include <string_view>
#include <vector>

#include "platform/engine/draw/assets.h"
#include "platform/engine/draw/listed.h"

namespace engine {

// A picture that is drawn by the graphics card. Transparent black until something is drawn.
class RenderTarget {
 public:
  ~RenderTarget();
  int Width() const { return m_size.x; }
  int Height() const { return m_size.y; }
  Picture Read(std::optional<Area> part = {}) const;  // pixels outside are transparent

 private:
  friend class Graphics;
  friend Asset<RenderTarget> TemporaryTarget(int width, int height, int depthBits);
  friend void DrawQuad(RenderTarget& target, const Texture& texture, Vec2 low, Vec2 high);
  RenderTarget(IVec2 size, bool depth);
  void Use() const;  // what is drawn next goes here
  void CopyTo(unsigned frame) const;

  struct OnCard;
  IVec2 m_size;
  std::unique_ptr<OnCard> m_onCard;  // null when nothing is drawn
};

Asset<RenderTarget> TemporaryTarget(int width, int height, int depthBits = 24);  // goes with its last holder
Asset<RenderTarget> ActiveTarget();
void SetActiveTarget(Asset<RenderTarget> target);  // null: the screen
void DrawMissedFrame();                            // of an engine that draws only the frames that are read
Picture ReadTarget(Area part);                     // of the active target; of the screen only at the end of a frame
void DrawQuad(RenderTarget& target, const Texture& texture, Vec2 low, Vec2 high);  // shares of the target

class Camera : public Component, public Listed<Camera> {
  DECLARE_FIELDS();

 public:
  bool orthographic = false;
  float fieldOfView = 40;      // degrees from bottom to top
  float orthographicSize = 5;  // half the visible height
  float nearPlane = 0.1f, farPlane = 200;
  int depth = 0;  // cameras of a higher one draw later
  std::uint32_t layers = ~0u;
  std::optional<Colour> background = Colour{0.05f, 0.09f, 0.14f, 1};  // none: over what is there
  bool postProcessing = false;                                        // stored only
  Asset<RenderTarget> target;                                         // none: the active target

  float Aspect() const;
  void Render();  // once, now, also while disabled
  Ray ScreenRay(Vec2 pixels) const;
  Vec3 ScreenToWorld(Vec2 pixels, float depth) const;  // the point at that distance in front of the camera
  Vec3 WorldToScreen(Vec3 point) const;                // pixels and the distance

  Mat4 WorldToView() const;          // x right, y up, z forward
  Mat4 WorldToScreenMatrix() const;  // to -1 ... 1
  IVec2 PictureSize() const;
};

Camera* MainCamera();                            // first enabled one tagged "MainCamera"; may be null
int LayerByName(std::string_view name);          // -1 when unknown
std::uint32_t LayerMask(std::string_view name);  // 0 when unknown

// Rigs: places from which a camera looks, and lists of them to be shown one after the other.
class VirtualCamera : public Component {
  DECLARE_FIELDS();

 public:
  float fieldOfView = 40;
  Ref<Object> lookAt;  // turns towards it when set
};

class BlendListCamera : public Component, public Listed<BlendListCamera> {
  DECLARE_FIELDS();

 public:
  struct Shot {
    Ref<VirtualCamera> camera;
    float hold = 0, blend = 0;  // seconds that it stays; that it takes to come
    RECORD(camera, hold, blend)
  };
  std::vector<Shot> shots;
  Ref<Object> lookAt;  // of all shots that have none of their own

 private:
  friend class CameraBrain;
  void OnEnable() override;
  std::uint64_t m_enabledAs = 0;  // counts all enablings: the latest is live
};

// On the camera's own object: places it as the live rig says.
class CameraBrain : public Component, public Listed<CameraBrain> {
  DECLARE_FIELDS();

 public:
  static Ref<BlendListCamera>& Solo();  // live whatever else is enabled, when set

  void Place();  // called once per frame, after the animators

 private:
  Ref<BlendListCamera> m_live;
  std::uint64_t m_liveSince = 0;
  float m_time = 0;
};

// Carries its object along a path.
class DollyCart : public Component {
  DECLARE_FIELDS();

 public:
  std::vector<Vec3> path;
  float position = 0, speed = 0;  // units along the path; per second

 private:
  void OnFrame() override;
};

}  // namespace engine
