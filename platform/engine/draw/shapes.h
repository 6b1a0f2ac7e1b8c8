#pragma once
// The solid bodies that MeshRenderer draws, all of size 1 around their origin. For the engine's own use.

#include <cstdint>
#include <string_view>
#include <vector>

#include "platform/engine/core/maths.h"

namespace engine {

struct Shape {
  struct Corner {
    Vec3 position, normal;
    Vec2 place;     // in the texture
    Vec3 paint{1};  // colour that the body brings itself
  };
  std::vector<Corner> corners;
  std::vector<std::uint16_t> triangles;  // clockwise, seen from outside
  int number = 0;                        // its place in the list of shapes
  const Shape* coarse = nullptr;         // the same with few corners, for one that is tiny on the screen
};

// cube, sphere, capsule, cylinder, cone; plane (x and z) and quad (x and y); torso, whose texture has the front on its
// left half and the back on its right one; ball. Null when unknown.
const Shape* FindShape(std::string_view name);
const std::vector<Shape>& Shapes();

}  // namespace engine
