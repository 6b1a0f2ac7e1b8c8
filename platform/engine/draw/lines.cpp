// Lines in the world: authored ones, trails and those that help with finding faults. They turn towards the camera.

#include <algorithm>
#include <cmath>
#include <numbers>

#include "platform/engine/core/frame.h"
#include "platform/engine/draw/camera.h"
#include "platform/engine/draw/painter.h"
#include "platform/engine/draw/renderers.h"
#include "platform/engine/draw/view.h"

namespace engine {
namespace {

// In an orthographic picture all lines of sight run the same way; otherwise they start at the
// camera. The length is not 1, so callers normalise what they make from it.
Vec3 WayFrom(const Camera& camera, Vec3 point) {
  return camera.orthographic ? camera.GetObject().Forward() : point - camera.GetObject().Position();
}

// A point in the world with the full width of the band there.
struct LinePoint {
  Vec3 position;
  float width;
  Colour colour;
};

// One band with a shared pair of corners at each bend, so that transparent lines do not overlap themselves.
void PaintLine(Painter& painter, const Camera& camera, std::span<const LinePoint> points,
               const Texture* texture = nullptr) {
  // A single point has no direction, and the division by the number of points less one below needs
  // two.
  if (points.size() < 2) return;
  std::vector<Painter::Corner> corners;
  std::vector<std::uint16_t> triangles;
  for (std::size_t i = 0; i < points.size(); ++i) {
    Vec3 way = WayFrom(camera, points[i].position);
    auto sideOf = [&](std::size_t from, std::size_t to) {
      return Normalised(glm::cross(way, points[to].position - points[from].position));
    };
    // Each side stands at right angles to its stretch and to the line of sight, which turns the
    // band to the camera. At the ends the missing neighbour counts as zero, so the only stretch
    // there decides.
    Vec3 before = i > 0 ? sideOf(i - 1, i) : Vec3(0), after = i + 1 < points.size() ? sideOf(i, i + 1) : Vec3(0);
    Vec3 side = Normalised(before + after);
    // Wider at a bend, but not without end at a sharp one.
    float bend = before == Vec3(0) ? glm::dot(side, after) : glm::dot(side, before);
    // Dividing by the cosine keeps the stretches at full width: at a right angle it is about 0.71,
    // so half a width of 1 becomes 1.41. The limit of 0.4 ends this at 2.5 times.
    side *= points[i].width / 2 / std::max(bend, 0.4f);
    // Counted by points, not by length: with five points the picture's quarters fall on them,
    // however far apart they are.
    float along = static_cast<float>(i) / static_cast<float>(points.size() - 1);
    corners.push_back({points[i].position - side, {along, 0}, points[i].colour});
    corners.push_back({points[i].position + side, {along, 1}, points[i].colour});
    // Indices have 16 bits. Beyond this many corners no more triangles are made, so a very long
    // line breaks off instead of wrapping round to its start.
    if (i == 0 || corners.size() > 65000) continue;
    auto last = static_cast<std::uint16_t>(corners.size() - 1);
    // The last four corners are the lower and upper one of the previous point, then of this one.
    // For the second point, last is 3 and the triangles are 0, 1, 3 and 0, 3, 2.
    for (int back : {3, 2, 0, 3, 0, 1}) triangles.push_back(static_cast<std::uint16_t>(last - back));
  }
  // The points are already the world's, so the plane must not move them again.
  painter.SetPlane(Mat4(1));
  painter.Triangles(texture, corners, triangles);
}

// Along the whole line.
const Texture* PictureOf(const Renderer& renderer) {
  static const int kMain = ShaderValues::IdOf("_MainTex");
  // A texture in the renderer's own block goes before the material's. Null is a valid result: the
  // line is then drawn in its plain colour.
  const Texture* texture = renderer.BlockOf(0).FindTexture(kMain);
  const Material* material = renderer.MaterialOf(0);
  return texture || !material ? texture : material->FindTexture(kMain);
}

struct DebugLine {
  Vec3 from, to;
  Colour colour;
};
// Shared by everything that draws for debugging. Lines gather here until ForgetDebugDrawing;
// painting leaves them in place, so several cameras can show the same ones.
std::vector<DebugLine>& DebugLines() {
  static std::vector<DebugLine> lines;
  return lines;
}

}  // namespace

void LineRenderer::SetPoint(int index, Vec3 point) {
  // An index outside the line is ignored; the number of points does not grow.
  if (index >= 0 && index < PointCount()) m_points[static_cast<std::size_t>(index)] = point;
}

void LineRenderer::Paint(Painter& painter, const Camera& camera) const {
  std::vector<LinePoint> points;
  // Only positions pass through the object's transform. The width is not scaled with it.
  for (Vec3 point : m_points) points.push_back({worldSpace ? point : GetObject().PointToWorld(point), width, colour});
  PaintLine(painter, camera, points, PictureOf(*this));
}

void TrailRenderer::Advance(float seconds) {
  // Ageing comes before adding, so a new point starts at age 0. Dropping those at their lifetime
  // keeps the share left in Paint above zero.
  for (Point& point : m_points) point.age += seconds;
  std::erase_if(m_points, [&](const Point& point) { return point.age >= lifetime; });
  Vec3 here = GetObject().Position();
  // A new point needs 0.02 of movement since the last one. An object at rest adds none while
  // points remain, and its trail runs out.
  if (emitting && (m_points.empty() || glm::distance(m_points.back().position, here) > 0.02f)) {
    m_points.push_back({here, 0});
  }
}

void TrailRenderer::Paint(Painter& painter, const Camera& camera) const {
  std::vector<LinePoint> points;
  for (const Point& point : m_points) {
    // The share of life left narrows and fades the trail towards its old end: at age 1 of 4, width
    // and alpha are at 0.75.
    float rest = 1 - point.age / lifetime;
    points.push_back({point.position, width * rest, {colour.r, colour.g, colour.b, colour.a * rest}});
  }
  PaintLine(painter, camera, points, PictureOf(*this));
}

// --- debug drawing

void DebugDraw::Line(Vec3 from, Vec3 to, Colour colour) { DebugLines().push_back({from, to, colour}); }
void DebugDraw::Ray(Vec3 from, Vec3 way, Colour colour) { Line(from, from + way, colour); }

// The lengths of right and up are the radius. The last of the 32 steps reaches the full turn and
// closes the ring.
static void AddRing(Vec3 centre, Vec3 right, Vec3 up, Colour colour) {
  constexpr int kParts = 32;
  Vec3 last = centre + right;
  for (int i = 1; i <= kParts; ++i) {
    float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / kParts;
    Vec3 next = centre + right * std::cos(angle) + up * std::sin(angle);
    DebugDraw::Line(last, next, colour);
    last = next;
  }
}

void DebugDraw::Circle(Vec3 centre, float radius, Colour colour) {
  AddRing(centre, {radius, 0, 0}, {0, 0, radius}, colour);
}

void DebugDraw::Sphere(Vec3 centre, float radius, Colour colour) {
  AddRing(centre, {radius, 0, 0}, {0, 0, radius}, colour);
  AddRing(centre, {radius, 0, 0}, {0, radius, 0}, colour);
  AddRing(centre, {0, 0, radius}, {0, radius, 0}, colour);
}

void DebugDraw::Box(Vec3 centre, Vec3 size, Colour colour) {
  // Four edges along each axis, twelve in all. For axis 0 and side (-1, 1) the edge runs along x,
  // at the low y and the high z.
  for (int axis = 0; axis < 3; ++axis) {
    int next = (axis + 1) % 3, other = (axis + 2) % 3;
    for (Vec2 side : {Vec2(-1, -1), Vec2(-1, 1), Vec2(1, -1), Vec2(1, 1)}) {
      Vec3 from = centre;
      from[axis] -= size[axis] / 2;
      from[next] += side.x * size[next] / 2;
      from[other] += side.y * size[other] / 2;
      Vec3 way(0);
      way[axis] = size[axis];
      Ray(from, way, colour);
    }
  }
}

void PaintDebugDrawing(Painter& painter, const Camera& camera) {
  for (const DebugLine& line : DebugLines()) {
    // About two pixels wide at every distance.
    auto widthAt = [&](Vec3 point) {
      // The width is measured at the point's own depth: two spots two pixels apart on the screen
      // are taken back into the world, and their distance is the width. Each end gets its own.
      float distance = camera.WorldToScreen(point).z;
      Vec2 middle(camera.PictureSize() / 2);
      return glm::distance(camera.ScreenToWorld(middle, distance), camera.ScreenToWorld(middle + Vec2(0, 2), distance));
    };
    PaintLine(painter, camera,
              std::array{LinePoint{line.from, widthAt(line.from), line.colour},
                         LinePoint{line.to, widthAt(line.to), line.colour}});
  }
}

void ForgetDebugDrawing() { DebugLines().clear(); }

}  // namespace engine
