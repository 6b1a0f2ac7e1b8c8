#pragma once
// Components that are drawn in the world.

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "platform/engine/draw/assets.h"

namespace engine {

class Renderer : public Component {
 public:                                   // base of everything drawn in the world
  std::vector<Asset<Material>> materials;  // shared as loaded
  Material& OwnMaterial(int index = 0);    // the first call makes a copy for this renderer
  void GetBlock(MaterialBlock&, int index = -1) const;
  void SetBlock(const MaterialBlock&, int index = -1);  // replaces the content; -1: all
  std::string sortingLayer = "Default";
  int sortingOrder = 0;
  bool castsShadow = true;  // stored only
};
class MeshRenderer : public Renderer {
 public:
  std::string shape = "cube";
};
class SpriteRenderer : public Renderer {
 public:
  Asset<Sprite> sprite;
  Colour colour;
};
class LineRenderer : public Renderer {
 public:
  int PointCount() const;
  void SetPointCount(int);
  void SetPoint(int, Vec3);
  void SetPoints(std::span<const Vec3>);
  bool worldSpace = true;
  float width = 0.1f;
  Colour colour;
};
class TrailRenderer : public Renderer {
 public:
  bool emitting = true;
  float lifetime = 0.5f, width = 0.1f;
  void ClearTrail();
};
class Particles : public Renderer {
 public:
  enum class WhenDone { Nothing, Deactivate, Destroy };
  float duration = 1, rate = 10, lifetime = 1, speed = 1, size = 0.1f, spread = 30, gravity = 0;
  int burst = 0, maximum = 200;
  bool loop = false, playOnWake = true, fade = true;
  Colour colour;
  Vec2 scale{1, 1};
  Asset<Sprite> sprite;
  WhenDone whenDone = WhenDone::Nothing;
  void Play(bool below = true);
  void StopEmitting(bool below = true);
  bool Alive(bool below = true) const;
};
class WorldText : public Renderer {
 public:
  std::string text;
  Colour colour;
  float size = 0.5f;
};
class AreaCollider : public Component {
 public:
  Vec2 size{1, 1};
};                                               // rectangle in the object's x-y plane
AreaCollider* CastAgainstColliders(const Ray&);  // nearest enabled one
struct Fog {
  bool on = false;
  Colour colour{0.05f, 0.08f, 0.14f, 1};
  float begin = 20, end = 60;
};
Fog& SceneFog();
namespace DebugDraw {  // for one frame, over everything
void Line(Vec3, Vec3, Colour), Ray(Vec3 from, Vec3 way, Colour), Circle(Vec3, float radius, Colour),
    Sphere(Vec3, float radius, Colour), Box(Vec3 centre, Vec3 size, Colour);
}

}  // namespace engine
