#pragma once
// Vectors, turns, colours and curves. Left-handed space: x right, y up, z forward.

#include <cstdint>
#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <optional>
#include <string_view>
#include <vector>

#include "platform/base/event.h"
#include "platform/base/task.h"

namespace engine {

using base::Event;
using base::Lifetime;
using base::Subscription;
using base::Task;
using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using IVec2 = glm::ivec2;
using Quat = glm::quat;
using Mat4 = glm::mat4;

struct Colour {
  float r = 1, g = 1, b = 1, a = 1;
  bool operator==(const Colour&) const = default;
};

struct Area {
  float x = 0, y = 0, width = 0, height = 0;
  bool Holds(Vec2 point) const;  // the left and the lower edge are inside
  bool operator==(const Area&) const = default;
};

struct Ray {
  Vec3 origin, direction;
};

struct Plane {
  Vec3 normal{0, 1, 0};
  float distance = 0;
  std::optional<float> Meet(const Ray& ray) const;  // distance along the ray, in lengths of its direction
};

Quat FromEuler(Vec3 degrees);  // z, then x, then y
Vec3 ToEuler(Quat rotation);   // degrees, 0 to 360
Quat AngleAxis(float degrees, Vec3 axis);
Quat LookRotation(Vec3 forward, Vec3 up = {0, 1, 0});
Quat Blend(Quat from, Quat to, float t);  // normalised linear, t within 0 to 1

float Lerp(float from, float to, float t);  // t is kept within 0 to 1; LerpUnclamped takes it as it is
Vec2 Lerp(Vec2 from, Vec2 to, float t);
Vec3 Lerp(Vec3 from, Vec3 to, float t);
Colour Lerp(Colour from, Colour to, float t);
float LerpUnclamped(float from, float to, float t);
Vec3 LerpUnclamped(Vec3 from, Vec3 to, float t);
float SmoothStep(float from, float to, float t);
float SmoothDamp(float value, float target, float& speed, float smoothTime, float step);
float PingPong(float t, float length);
bool Approximately(float a, float b);
int RoundHalfToEven(double value);
float AngleBetween(Vec3 a, Vec3 b);  // unsigned, degrees
Vec3 Normalised(Vec3 v);             // zero stays zero

// "#RGB", "#RRGGBB", "#RRGGBBAA", with or without "#", or a colour word.
std::optional<Colour> ParseColour(std::string_view text);

// For effects only; the match draws its own numbers.
float RandomFloat(float low, float high);
int RandomInt(int low, int below);
Vec2 RandomInCircle();

class Curve {
 public:
  struct Key {
    float time = 0, value = 0;
    float in = 0, out = 0;  // tangents
  };
  std::vector<Key> keys;  // before the first and after the last their values hold

  float At(float time) const;
  float Length() const;     // time of the last key; 0 without keys
  float LastValue() const;  // 0 without keys
};

}  // namespace engine
