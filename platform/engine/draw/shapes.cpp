/*
 * Builds the solid bodies once, at the first call of Shapes, and finds them by name. Each builder
 * collects corners and joins them with AddQuad: flat sides come from AddSide, round bodies from a
 * list of rings that Turned sweeps about the y axis, and torso and ball make their own rows.
 * Builders may leave triangles that are empty or face inwards, since TidyTriangles runs over every
 * shape before the list is handed out. The list does not change afterwards, so pointers into it
 * stay valid.
 */
#include "platform/engine/draw/shapes.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace engine {
namespace {

constexpr float kTurn = 2 * std::numbers::pi_v<float>;

// Two triangles that share the diagonal from bottom left to top right, clockwise if the corners
// are named as seen from outside. Indices have 16 bits, so a shape can't use more than 65536
// corners.
void AddQuad(Shape& shape, int bottomLeft, int topLeft, int topRight, int bottomRight) {
  for (int corner : {bottomLeft, topLeft, topRight, bottomLeft, topRight, bottomRight}) {
    shape.triangles.push_back(static_cast<std::uint16_t>(corner));
  }
}

// A square side, seen from where its normal points to.
void AddSide(Shape& shape, Vec3 centre, Vec3 right, Vec3 up) {
  int first = static_cast<int>(shape.corners.size());
  // With up = (0, 1, 0) and right = (1, 0, 0) this gives (0, 0, -1). Swapping the two would turn
  // the side to face the other way.
  Vec3 normal = glm::cross(up, right);
  for (Vec2 at : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)}) {
    shape.corners.push_back({centre + right * (at.x - 0.5f) + up * (at.y - 0.5f), normal, at});
  }
  AddQuad(shape, first, first + 1, first + 2, first + 3);
}

// Each side brings four corners of its own, 24 in all, so that normals and texture don't run on
// across the edges.
Shape Cube() {
  Shape shape;
  for (int side = 0; side < 4; ++side) {
    Quat turn = AngleAxis(90.0f * static_cast<float>(side), {0, 1, 0});
    AddSide(shape, turn * Vec3(0, 0, -0.5f), turn * Vec3(1, 0, 0), {0, 1, 0});
  }
  AddSide(shape, {0, 0.5f, 0}, {1, 0, 0}, {0, 0, 1});
  AddSide(shape, {0, -0.5f, 0}, {1, 0, 0}, {0, 0, -1});
  return shape;
}

// A single side, seen only from where its normal points: up = (0, 0, 1) faces +y, up = (0, 1, 0)
// faces -z.
Shape Flat(Vec3 up) {
  Shape shape;
  AddSide(shape, Vec3(0), {1, 0, 0}, up);
  return shape;
}

// One ring of a body that is turned about the y axis: the texture runs once round it, its
// middle in front.
struct Ring {
  float y = 0, radius = 0;
  Vec2 slope{1, 0};  // of the normal: outwards, upwards
};

Shape Turned(const std::vector<Ring>& rings, int segments = 20) {
  Shape shape;
  for (std::size_t i = 0; i < rings.size(); ++i) {
    const Ring& ring = rings[i];
    // One corner more than there are segments: the last lies on the first but has texture x = 1
    // instead of 0, without which the whole picture would be squeezed backwards into the last
    // segment.
    for (int segment = 0; segment <= segments; ++segment) {
      float share = static_cast<float>(segment) / static_cast<float>(segments);
      Vec3 out(std::sin(kTurn * share), 0, -std::cos(kTurn * share));
      shape.corners.push_back({out * ring.radius + Vec3(0, ring.y, 0),
                               Normalised(out * ring.slope.x + Vec3(0, ring.slope.y, 0)), Vec2(share, ring.y + 0.5f)});
      if (i == 0 || segment == segments) continue;
      // With 20 segments a ring has 21 corners, so ring 1, segment 0 joins corner 21 to corner 0
      // below it.
      int above = static_cast<int>(i) * (segments + 1) + segment, below = above - segments - 1;
      AddQuad(shape, below, above, above + 1, below + 1);
    }
  }
  return shape;
}

// Half a sphere's rings, from the pole below to the equator, or the other way round above it.
void AddDome(std::vector<Ring>& rings, float centre, float radius, float height, bool above, int steps) {
  for (int i = 0; i <= steps; ++i) {
    // With 4 steps the lower half runs from -90 to 0 degrees in steps of 22.5, the upper one from
    // 0 to 90. Both go upwards, the order in which Turned joins rings.
    float angle = kTurn / 4 * static_cast<float>(above ? i : i - steps) / static_cast<float>(steps);
    // In the slope height and radius change places, which makes it the normal of an ellipse; for a
    // sphere it is simply the way out.
    rings.push_back({centre + height * std::sin(angle),
                     radius * std::cos(angle),
                     {std::cos(angle) * height, std::sin(angle) * radius}});
  }
}

Shape Sphere(int segments, int steps) {
  std::vector<Ring> rings;
  // Both halves bring the equator, and the quads between these two equal rings have no area;
  // TidyTriangles drops them.
  AddDome(rings, 0, 0.5f, 0.5f, false, steps);
  AddDome(rings, 0, 0.5f, 0.5f, true, steps);
  return Turned(rings, segments);
}

// Its ends are round for a limb about twice as long as it is wide.
Shape Capsule(int segments, int steps) {
  std::vector<Ring> rings;
  // Here the two equators lie at -0.25 and 0.25, so the quads between them form the straight wall.
  // The domes add 0.25 at each end, for a height of 1.
  AddDome(rings, -0.25f, 0.5f, 0.25f, false, steps);
  AddDome(rings, 0.25f, 0.5f, 0.25f, true, steps);
  return Turned(rings, segments);
}

Shape Cylinder(int segments) {
  // The rims appear twice, once with the normal of the cap and once with that of the wall, which
  // keeps the edge sharp. The rings of radius 0 close the caps.
  return Turned({{-0.5f, 0, {0, -1}},
                 {-0.5f, 0.5f, {0, -1}},
                 {-0.5f, 0.5f},
                 {0.5f, 0.5f},
                 {0.5f, 0.5f, {0, 1}},
                 {0.5f, 0, {0, 1}}},
                segments);
}

Shape Cone() {
  return Turned({{-0.5f, 0, {0, -1}}, {-0.5f, 0.5f, {0, -1}}, {-0.5f, 0.5f, {1, 0.5f}}, {0.5f, 0, {1, 0.5f}}});
}

// A player's upper body: narrow at the belt, wide and rounded over the shoulder pads.
Shape Torso(int segments) {
  struct Section {
    float y, width, depth;
  };
  // Widths and depths are measured from the middle, so 0.5 makes the shoulders 1 wide. The first
  // and last sections shrink to a point and close the body.
  constexpr std::array<Section, 9> kSections{{{-0.5f, 0.0f, 0.0f},
                                              {-0.49f, 0.28f, 0.36f},
                                              {-0.4f, 0.31f, 0.4f},
                                              {-0.1f, 0.36f, 0.44f},
                                              {0.15f, 0.45f, 0.48f},
                                              {0.3f, 0.5f, 0.5f},
                                              {0.42f, 0.46f, 0.46f},
                                              {0.49f, 0.32f, 0.34f},
                                              {0.5f, 0.0f, 0.0f}}};
  Shape shape;
  for (int i = 0; i < static_cast<int>(kSections.size()); ++i) {
    const Section& section = kSections[static_cast<std::size_t>(i)];
    const Section& below = kSections[static_cast<std::size_t>(std::max(i - 1, 0))];
    const Section& above = kSections[static_cast<std::size_t>(std::min(i + 1, static_cast<int>(kSections.size()) - 1))];
    for (int half = 0; half < 2; ++half) {  // front, back: each has its own picture, so corners between them are double
      for (int segment = 0; segment <= segments / 2; ++segment) {
        float share = static_cast<float>(segment) / static_cast<float>(segments / 2);
        float angle = kTurn / 2 * (share + static_cast<float>(half));
        // Flatter than an ellipse in front and behind.
        float x = std::cos(angle), z = std::sin(angle);
        // At 45 degrees this is about 1.12, which moves the corner from 0.71 to 0.79 on both axes;
        // on the axes it is 1.
        float round = std::pow(std::pow(std::abs(x), 3.0f) + std::pow(std::abs(z), 3.0f), -1.0f / 3);
        Vec3 out(x * round, 0, z * round);
        // How much the body narrows from the section below to the one above, and so how far the
        // normal tips upwards. At y = 0.49 it is 0.46 over a height of 0.08, almost straight up.
        // At the ends the section itself stands in for the missing neighbour.
        float lean = (below.width + below.depth - above.width - above.depth) / 2;
        shape.corners.push_back({{out.x * section.width, section.y, out.z * section.depth},
                                 Normalised(Vec3(x, 0, z) * (above.y - below.y) + Vec3(0, lean, 0)),
                                 {(share + static_cast<float>(half)) / 2, section.y + 0.5f}});
        if (i == 0 || segment == segments / 2) continue;
        // Each half has segments / 2 + 1 corners, so this count needs an even number of segments.
        // With 20 a row has 22 corners, and the back half starts at 11.
        int row = segments + 2;
        int here = i * row + half * (segments / 2 + 1) + segment;
        AddQuad(shape, here - row, here, here + 1, here - row + 1);
      }
    }
  }
  return shape;
}

// Pointed at both ends, which lie on z; leather with two white stripes and the laces on top.
Shape Ball() {
  constexpr int kRings = 24, kSegments = 18;
  constexpr Vec3 kLeather(0.55f, 0.26f, 0.12f), kWhite(0.96f, 0.95f, 0.92f);
  Shape shape;
  for (int ring = 0; ring <= kRings; ++ring) {
    float along = static_cast<float>(ring) / kRings * 2 - 1;
    // Rounding could make the difference slightly negative, and pow would then give no number.
    // Halfway to a tip, at along = 0.5, the radius is about 0.25.
    float radius = 0.31f * std::pow(std::max(0.0f, 1 - along * along), 0.75f);
    // Catches two neighbouring rings at each end, those where along is about 0.58 and 0.67 either
    // way.
    bool stripe = std::abs(std::abs(along) - 0.62f) < 0.06f;
    for (int segment = 0; segment <= kSegments; ++segment) {
      float share = static_cast<float>(segment) / kSegments, angle = kTurn * (share + 0.25f);
      Vec3 out(std::cos(angle), std::sin(angle), 0);
      bool lace = (segment == 0 || segment == kSegments) && std::abs(along) < 0.3f;
      shape.corners.push_back({out * radius + Vec3(0, 0, along / 2),
                               Normalised(out + Vec3(0, 0, along)),
                               {share, (along + 1) / 2},
                               stripe || lace ? kWhite : kLeather});
      if (ring == 0 || segment == kSegments) continue;
      int here = ring * (kSegments + 1) + segment, before = here - kSegments - 1;
      // These quads run the other way round than those of Turned and face inwards, until
      // TidyTriangles swaps two corners of each triangle.
      AddQuad(shape, before, here, here + 1, before + 1);
    }
  }
  return shape;
}

// Must keep the order in which Shapes lists its bodies, because a name's position here is the
// index there.
constexpr std::array<std::string_view, 9> kNames{"cube",  "sphere", "capsule", "cylinder", "cone",
                                                 "plane", "quad",   "torso",   "ball"};

std::size_t NumberOfShape(std::string_view name) {
  // An unknown name gives kNames.size(), which FindShape tests for.
  return static_cast<std::size_t>(std::ranges::find(kNames, name) - kNames.begin());
}

// Whatever way a body was put together: its triangles are seen clockwise from outside, and each has an area.
void TidyTriangles(Shape& shape) {
  std::vector<std::uint16_t> tidy;
  for (std::size_t i = 0; i < shape.triangles.size(); i += 3) {
    std::array triangle{shape.triangles[i], shape.triangles[i + 1], shape.triangles[i + 2]};
    const auto &a = shape.corners[triangle[0]], &b = shape.corners[triangle[1]], &c = shape.corners[triangle[2]];
    Vec3 face = glm::cross(b.position - a.position, c.position - a.position);
    // The length is twice the triangle's area. Poles and doubled rings leave triangles without
    // any, which have no direction to compare with the normals.
    if (glm::length(face) < 1e-6f) continue;
    if (glm::dot(face, a.normal + b.normal + c.normal) < 0) std::swap(triangle[1], triangle[2]);
    tidy.insert(tidy.end(), triangle.begin(), triangle.end());
  }
  shape.triangles = std::move(tidy);
}

}  // namespace

const std::vector<Shape>& Shapes() {
  static const std::vector<Shape> shapes = [] {
    std::vector<Shape> made{Cube(),          Sphere(16, 4),   Capsule(10, 3), Cylinder(16), Cone(),
                            Flat({0, 0, 1}), Flat({0, 1, 0}), Torso(20),      Ball()};
    const std::array<std::pair<std::string_view, Shape>, 4> coarse{
        {{"sphere", Sphere(7, 2)}, {"capsule", Capsule(5, 1)}, {"cylinder", Cylinder(5)}, {"torso", Torso(8)}}};
    // The loop below keeps pointers to elements while it appends more. Without the room set aside
    // here, the vector could move and leave them dangling.
    made.reserve(made.size() + coarse.size());
    for (const auto& [name, shape] : coarse) made[NumberOfShape(name)].coarse = &made.emplace_back(shape);
    // Runs after the coarse shapes are appended, so that they are numbered and tidied too: the
    // torso is 7, its coarse form 12.
    for (std::size_t i = 0; i < made.size(); ++i) {
      made[i].number = static_cast<int>(i);
      TidyTriangles(made[i]);
    }
    return made;
  }();
  return shapes;
}

const Shape* FindShape(std::string_view name) {
  const std::size_t number = NumberOfShape(name);
  // Only the named shapes can be found; coarse ones are reached through their 'coarse' pointer.
  return number < kNames.size() ? &Shapes()[number] : nullptr;
}

}  // namespace engine
