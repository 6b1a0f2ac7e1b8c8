/*
 * Moves and paints small squares that fly out of an object, in the world or on a canvas. Play
 * starts a run with a burst, Advance ages the particles, adds new ones at the steady rate and ends
 * the run. Emit decides in which space a particle lives, and the paint methods must set the
 * matching plane: the world's in Paint, the object's own in PaintOnCanvas.
 */
#include <algorithm>
#include <cmath>
#include <numbers>

#include "platform/engine/core/frame.h"
#include "platform/engine/draw/camera.h"
#include "platform/engine/draw/painter.h"
#include "platform/engine/draw/renderers.h"

namespace engine {
namespace {

constexpr float kCanvasUnits = 100;  // of a canvas, for one of the world

// A way within the given angle of y, all of them alike.
Vec3 WayAround(float degrees) {
  // Equal steps of y cut bands of equal area from a sphere, so an even y spreads the ways evenly,
  // where an even angle would crowd them round the axis. With 90 degrees low is 0, which gives a
  // half sphere.
  float low = std::cos(glm::radians(std::clamp(degrees, 0.0f, 180.0f)));
  float y = RandomFloat(low, 1), turn = RandomFloat(0, 2 * std::numbers::pi_v<float>);
  float flat = std::sqrt(std::max(0.0f, 1 - y * y));
  return {flat * std::cos(turn), y, flat * std::sin(turn)};
}

template <class F>
void ForEachBelow(const Particles& particles, bool below, F&& call) {
  if (!below) return call(const_cast<Particles&>(particles));
  for (Particles* each : particles.GetObject().GetAllBelow<Particles>(true)) call(*each);
}

}  // namespace

void Particles::OnEnable() {
  m_particles.clear();
  m_emitting = m_ran = false;
  if (playOnWake) Play(false);
}

void Particles::Play(bool below) {
  ForEachBelow(*this, below, [](Particles& each) {
    each.m_time = each.m_due = 0;
    each.m_emitting = each.m_ran = true;
    each.Emit(each.burst);
  });
}

void Particles::StopEmitting(bool below) {
  ForEachBelow(*this, below, [](Particles& each) { each.m_emitting = false; });
}

bool Particles::Alive(bool below) const {
  bool alive = false;
  ForEachBelow(*this, below, [&](const Particles& each) {
    alive |= each.ActiveAndEnabled() && (each.m_emitting || !each.m_particles.empty());
  });
  return alive;
}

void Particles::Emit(int count) {
  bool onCanvas = GetObject().IsOnCanvas();
  // Once maximum is reached, the rest of the count is dropped, not kept for later.
  for (; count > 0 && static_cast<int>(m_particles.size()) < maximum; --count) {
    Vec3 way = WayAround(spread) * speed;
    if (onCanvas) {
      m_particles.push_back({Vec3(0), Vec3(way.x, way.y, 0), 0});
    } else {
      m_particles.push_back({GetObject().Position(), GetObject().Rotation() * way, 0});
    }
  }
}

void Particles::Advance(float seconds) {
  for (Particle& each : m_particles) {
    each.age += seconds;
    each.velocity.y -= gravity * seconds;
    each.position += each.velocity * seconds;
  }
  std::erase_if(m_particles, [&](const Particle& each) { return each.age >= lifetime; });

  if (m_emitting) {
    // Without loop only the time left in the run counts: with duration 1, m_time 0.9 and a step of
    // 0.25, a rate of 20 adds about 2 and not 5. The fraction stays in m_due, or a low rate at
    // short steps would never release anything.
    m_due += rate * std::min(seconds, std::max(0.0f, loop ? seconds : duration - m_time));
    m_time += seconds;
    int due = static_cast<int>(m_due);
    m_due -= static_cast<float>(due);
    Emit(due);
    if (m_time >= duration) {
      m_emitting = loop;
      m_time = 0;
      if (loop) Emit(burst);
    }
  }
  // The run is over only when the last particle has gone too. Clearing m_ran makes whenDone act
  // once for each Play.
  if (!m_ran || m_emitting || !m_particles.empty()) return;
  m_ran = false;
  if (whenDone == WhenDone::Deactivate) SetActive(false);
  if (whenDone == WhenDone::Destroy) Destroy(GetObject());
}

void Particles::PaintAll(Painter& painter, Vec3 right, Vec3 up, float unit, float alpha) const {
  static constexpr std::array<std::uint16_t, 6> kSquare{0, 1, 2, 0, 2, 3};
  Area part = sprite ? sprite->part : Area{0, 0, 1, 1};
  Vec2 whole = sprite && sprite->texture ? Vec2(sprite->texture->Width(), sprite->texture->Height()) : Vec2(1);
  // Pixels become shares of the texture: a part 32 wide at x 64 of a texture 128 wide runs from
  // 0.5 to 0.75.
  Vec2 low = Vec2(part.x, part.y) / whole, high = low + Vec2(part.width, part.height) / whole;
  for (const Particle& each : m_particles) {
    Colour tint = colour;
    tint.a *= alpha * (fade ? 1 - each.age / lifetime : 1);
    Vec3 centre = each.position * unit, across = right * size * unit / 2.0f, along = up * size * unit / 2.0f;
    painter.Triangles(sprite ? sprite->texture.get() : nullptr,
                      std::array<Painter::Corner, 4>{{{centre - across - along, low, tint},
                                                      {centre - across + along, {low.x, high.y}, tint},
                                                      {centre + across + along, high, tint},
                                                      {centre + across - along, {high.x, low.y}, tint}}},
                      kSquare);
  }
}

void Particles::Paint(Painter& painter, const Camera& camera) const {
  painter.SetPlane(Mat4(1));
  PaintAll(painter, camera.GetObject().Right(), camera.GetObject().Up(), 1, 1);
}

void Particles::PaintOnCanvas(Painter& painter, float alpha) const {
  Look look = Look::Of(MaterialOf(0));
  painter.SetLook(look);
  painter.SetPlane(GetObject().WorldMatrix());
  PaintAll(painter, {scale.x, 0, 0}, {0, scale.y, 0}, kCanvasUnits, alpha);
}

}  // namespace engine
