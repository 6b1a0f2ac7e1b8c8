#pragma once
// Components that are drawn in the world.

#include <functional>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "platform/engine/draw/assets.h"
#include "platform/engine/draw/listed.h"

namespace engine {

class Camera;
class Painter;
struct Shape;

// Base of everything drawn in the world.
class Renderer : public Component, public Listed<Renderer> {
  DECLARE_FIELDS();

 public:
  std::vector<Asset<Material>> materials;  // shared as loaded; none: the normal look
  std::string sortingLayer = "Default";
  int sortingOrder = 0;
  bool castsShadow = true;  // stored only

  Material& OwnMaterial(int index = 0);  // the first call makes a copy for this renderer
  // Values that go before the materials'. Read the block before you write it: everybody who dresses, fades or marks
  // a renderer shares it. -1: of all materials.
  void GetBlock(MaterialBlock& block, int index = -1) const;
  void SetBlock(const MaterialBlock& block, int index = -1);

  // For drawing.
  virtual void Advance(float /*seconds*/) {}                 // once per frame, before anything is drawn
  virtual const Shape* GetShape() const { return nullptr; }  // of a solid body
  virtual void Paint(Painter& /*painter*/, const Camera& /*camera*/) const {}  // of a flat thing
  const MaterialBlock& BlockOf(int index) const;
  const Material* MaterialOf(int index) const;

 private:
  MaterialBlock m_block;
  std::vector<std::optional<MaterialBlock>> m_blocks;  // of single materials
  std::vector<const Material*> m_own;
};

class MeshRenderer : public Renderer {
  DECLARE_FIELDS();

 public:
  std::string shape = "cube";  // see shapes.h
  const Shape* GetShape() const override;

 private:
  mutable std::string m_found;
  mutable const Shape* m_shape = nullptr;
};

class SpriteRenderer : public Renderer {
  DECLARE_FIELDS();

 public:
  Asset<Sprite> sprite;
  Colour colour;
  void Paint(Painter& painter, const Camera& camera) const override;
};

class LineRenderer : public Renderer {
  DECLARE_FIELDS();

 public:
  int PointCount() const { return static_cast<int>(m_points.size()); }
  void SetPointCount(int count) { m_points.resize(static_cast<std::size_t>(std::max(count, 0)), Vec3(0)); }
  void SetPoint(int index, Vec3 point);
  void SetPoints(std::span<const Vec3> points) { m_points.assign(points.begin(), points.end()); }
  bool worldSpace = true;  // otherwise the points are the object's
  float width = 0.1f;
  Colour colour;
  void Paint(Painter& painter, const Camera& camera) const override;

 private:
  std::vector<Vec3> m_points;
};

class TrailRenderer : public Renderer {
  DECLARE_FIELDS();

 public:
  bool emitting = true;
  float lifetime = 0.5f, width = 0.1f;
  Colour colour;
  void ClearTrail() { m_points.clear(); }
  void Advance(float seconds) override;
  void Paint(Painter& painter, const Camera& camera) const override;

 private:
  struct Point {
    Vec3 position;
    float age = 0;
  };
  std::vector<Point> m_points;  // the oldest first
};

class Particles : public Renderer {
  DECLARE_FIELDS();

 public:
  enum class WhenDone { Nothing, Deactivate, Destroy };
  float duration = 1;  // seconds of emitting
  float rate = 10;     // per second
  float lifetime = 1, speed = 1, size = 0.1f;
  float spread = 30;  // degrees from the object's up
  float gravity = 0;
  int burst = 0, maximum = 200;
  bool loop = false, playOnWake = true, fade = true;
  Colour colour;
  Vec2 scale{1, 1};
  Asset<Sprite> sprite;
  WhenDone whenDone = WhenDone::Nothing;

  void Play(bool below = true);
  void StopEmitting(bool below = true);
  bool Alive(bool below = true) const;

  void Advance(float seconds) override;
  void Paint(Painter& painter, const Camera& camera) const override;
  void PaintOnCanvas(Painter& painter, float alpha) const;  // as part of it, 100 of its units for one of ours

 private:
  struct Particle {
    Vec3 position, velocity;
    float age = 0;
  };
  void OnEnable() override;
  void Start() { Play(); }
  void Emit(int count);
  void PaintAll(Painter& painter, Vec3 right, Vec3 up, float unit, float alpha) const;

  std::vector<Particle> m_particles;  // in the world; under a canvas around the object
  float m_time = 0, m_due = 0;
  bool m_emitting = false, m_ran = false;
};

class WorldText : public Renderer {
  DECLARE_FIELDS();

 public:
  std::string text;  // centred on the object, in its x and y
  Colour colour;
  float size = 0.5f;
  bool bold = true;
  void Paint(Painter& painter, const Camera& camera) const override;
};

// A rectangle in the object's x and y that rays can hit.
class AreaCollider : public Component, public Listed<AreaCollider> {
  DECLARE_FIELDS();

 public:
  Vec2 size{1, 1};
};
AreaCollider* CastAgainstColliders(const Ray& ray);  // nearest enabled one

struct Fog {
  bool on = false;
  Colour colour{0.05f, 0.08f, 0.14f, 1};
  float begin = 48, end = 90;
};
Fog& SceneFog();

// For one frame, over everything.
namespace DebugDraw {
void Line(Vec3 from, Vec3 to, Colour colour);
void Ray(Vec3 from, Vec3 way, Colour colour);
void Circle(Vec3 centre, float radius, Colour colour);  // on the ground
void Sphere(Vec3 centre, float radius, Colour colour);
void Box(Vec3 centre, Vec3 size, Colour colour);
}  // namespace DebugDraw

}  // namespace engine
