/*
 * Decides which material and which block of values a renderer gives out, and draws sprites and
 * world text through the Painter. A material slot holds a shared asset until OwnMaterial puts a
 * copy in its place, while BlockOf chooses between a slot's block and the common one. A
 * MeshRenderer gives out a Shape instead of painting. CastAgainstColliders and SceneFog stand
 * apart from the renderers: one searches the live colliders, the other holds the one fog.
 */
#include "platform/engine/draw/renderers.h"

#include <algorithm>

#include "platform/engine/core/frame.h"
#include "platform/engine/draw/painter.h"
#include "platform/engine/draw/shapes.h"

namespace engine {

// --- materials and blocks

DEFINE_FIELDS(Renderer, Component, materials, sortingLayer, sortingOrder, castsShadow, m_block, m_blocks);

// m_own remembers which copy was made for each slot. A slot that has since been given another
// asset no longer matches and is copied afresh, so the shared one is not written to; an empty slot
// gets a new Material.
Material& Renderer::OwnMaterial(int index) {
  auto place = static_cast<std::size_t>(std::max(index, 0));
  if (place >= materials.size()) materials.resize(place + 1);
  if (place >= m_own.size()) m_own.resize(place + 1);
  Asset<Material>& material = materials[place];
  if (!material || material.get() != m_own[place]) {
    material = material ? CopyAsset(*material) : std::make_shared<Material>();
    m_own[place] = material.get();
  }
  return *material;
}

const MaterialBlock& Renderer::BlockOf(int index) const {
  auto place = static_cast<std::size_t>(std::max(index, 0));
  // A slot's own block replaces the common one as a whole; the two are not merged.
  return place < m_blocks.size() && m_blocks[place] ? *m_blocks[place] : m_block;
}

void Renderer::GetBlock(MaterialBlock& block, int index) const { block = BlockOf(index); }

void Renderer::SetBlock(const MaterialBlock& block, int index) {
  // A block for all materials also drops those of single slots, which would otherwise go on hiding
  // it.
  if (index < 0) {
    m_block = block;
    m_blocks.clear();
    return;
  }
  auto place = static_cast<std::size_t>(index);
  if (place >= m_blocks.size()) m_blocks.resize(place + 1);
  m_blocks[place] = block;
}

const Material* Renderer::MaterialOf(int index) const {
  auto place = static_cast<std::size_t>(std::max(index, 0));
  return place < materials.size() ? materials[place].get() : nullptr;
}

// --- what they show

DEFINE_FIELDS(MeshRenderer, Renderer, shape);

const Shape* MeshRenderer::GetShape() const {
  // The name is kept even when it is unknown, so the error is logged once per change of name and
  // not at each call.
  if (!m_shape || m_found != shape) {
    m_found = shape;
    m_shape = FindShape(shape);
    if (!m_shape) {
      Log(LogKind::Error, "There is no shape '" + shape + "'", &GetObject());
      m_shape = FindShape("cube");
    }
  }
  return m_shape;
}

DEFINE_FIELDS(SpriteRenderer, Renderer, sprite, colour);

void SpriteRenderer::Paint(Painter& painter, const Camera&) const {
  if (!sprite || sprite->pixelsPerUnit <= 0) return;
  // 200 by 100 pixels at 100 per unit are 2 by 1 units; a pivot of (0.5, 0.5) then puts the lower
  // left corner at (-1, -0.5).
  Vec2 size = Vec2(sprite->part.width, sprite->part.height) / sprite->pixelsPerUnit;
  Vec2 low = -sprite->pivot * size;
  painter.Picture(*sprite, {low.x, low.y, size.x, size.y}, colour);
}

DEFINE_FIELDS(WorldText, Renderer, text, colour, size, bold);

void WorldText::Paint(Painter& painter, const Camera&) const {
  const Font& font = Font::Get(bold);
  float middle = (font.Ascent() - font.Descent()) / 2;
  painter.Line(text, {-font.Measure(text) * size / 2, -middle * size}, size, colour, bold);
}

// --- colliders

AreaCollider* CastAgainstColliders(const Ray& ray) {
  AreaCollider* nearest = nullptr;
  float nearestAt = 0;
  for (AreaCollider* collider : AllLive<AreaCollider>()) {
    const Object& object = collider->GetObject();
    // The way is not normalised in local space, so 'at' counts lengths of the ray's direction
    // whatever the collider's scale, and can be compared between colliders. from.z = -4 and way.z
    // = 2 give at = 2.
    Vec3 from = object.PointToLocal(ray.origin), way = object.PointToLocal(ray.origin + ray.direction) - from;
    if (way.z == 0) continue;
    float at = -from.z / way.z;
    Vec3 hit = from + way * at;
    if (at < 0 || std::abs(hit.x) * 2 > collider->size.x || std::abs(hit.y) * 2 > collider->size.y) continue;
    if (nearest && at >= nearestAt) continue;
    nearest = collider;
    nearestAt = at;
  }
  return nearest;
}

Fog& SceneFog() {
  static Fog fog;
  return fog;
}

DEFINE_FIELDS(LineRenderer, Renderer, worldSpace, width, colour, m_points);

DEFINE_FIELDS(TrailRenderer, Renderer, emitting, lifetime, width, colour);

DEFINE_FIELDS(Particles, Renderer, duration, rate, lifetime, speed, size, spread, gravity, burst, maximum, loop,
              playOnWake, fade, colour, scale, sprite, whenDone, &Particles::Start);

DEFINE_FIELDS(AreaCollider, Component, size);

}  // namespace engine
