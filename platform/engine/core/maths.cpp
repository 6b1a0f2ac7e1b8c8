/*
 * Most of what stands here is plain calculation: a result follows from the arguments alone. Two
 * things carry state from call to call: the shared generator behind the random functions, and the
 * speed that SmoothDamp takes by reference and writes back. Turns pass between angles and
 * quaternions through FromEuler and ToEuler, which agree on one order of axes and have to change
 * together. The clamped Lerp forms limit t and then do the same sum as the unclamped ones.
 */
#include "platform/engine/core/maths.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>
#include <numbers>
#include <random>
#include <string>
#include <utility>

#include "platform/base/chance.h"

namespace engine {
namespace {

float Within01(float t) { return std::clamp(t, 0.0f, 1.0f); }

// fmod keeps the sign of its input, so negative remainders are lifted by a full turn: -390 becomes
// -30 and then 330.
float Reduced(float degrees) {
  degrees = std::fmod(degrees, 360.0f);
  return degrees < 0 ? degrees + 360 : degrees;
}

// RandomFloat and RandomInt draw from this one generator, and RandomInCircle does so through
// RandomFloat, so a call to one of them shifts what the others get next.
base::Chance g_chance;

constexpr std::array<std::pair<std::string_view, std::uint32_t>, 16> kColourWords{{{"black", 0x000000FF},
                                                                                   {"white", 0xFFFFFFFF},
                                                                                   {"red", 0xFF0000FF},
                                                                                   {"green", 0x008000FF},
                                                                                   {"lime", 0x00FF00FF},
                                                                                   {"blue", 0x0000FFFF},
                                                                                   {"yellow", 0xFFFF00FF},
                                                                                   {"orange", 0xFFA500FF},
                                                                                   {"purple", 0x800080FF},
                                                                                   {"magenta", 0xFF00FFFF},
                                                                                   {"cyan", 0x00FFFFFF},
                                                                                   {"grey", 0x808080FF},
                                                                                   {"gray", 0x808080FF},
                                                                                   {"silver", 0xC0C0C0FF},
                                                                                   {"brown", 0xA52A2AFF},
                                                                                   {"clear", 0x00000000}}};

// Red sits in the highest byte and alpha in the lowest: 0xFFA500FF gives r 1, g 165/255, b 0, a 1.
Colour FromHex(std::uint32_t rgba) {
  auto part = [&](int shift) { return static_cast<float>(rgba >> shift & 255) / 255; };
  return {part(24), part(16), part(8), part(0)};
}

}  // namespace

bool Area::Holds(Vec2 point) const {
  return point.x >= x && point.y >= y && point.x < x + width && point.y < y + height;
}

// Puts origin + t * direction into dot(p, normal) + distance = 0 and solves for t. With the
// default plane, an origin at height 10 and direction (0, -2, 0), slope is -2 and t is 5. A ray
// nearly parallel to the plane, or one that has it behind or exactly at its origin, meets nothing.
std::optional<float> Plane::Meet(const Ray& ray) const {
  float slope = glm::dot(ray.direction, normal);
  if (std::abs(slope) < 1e-6f) return std::nullopt;
  float t = -(glm::dot(ray.origin, normal) + distance) / slope;
  return t > 0 ? std::optional(t) : std::nullopt;
}

Quat AngleAxis(float degrees, Vec3 axis) { return glm::angleAxis(glm::radians(degrees), Normalised(axis)); }

Quat FromEuler(Vec3 degrees) {
  return AngleAxis(degrees.y, {0, 1, 0}) * AngleAxis(degrees.x, {1, 0, 0}) * AngleAxis(degrees.z, {0, 0, 1});
}

Vec3 ToEuler(Quat q) {
  float sinX = 2 * (q.w * q.x - q.y * q.z);
  // The asin below loses its precision near the poles, and only the combined turn of y and z is
  // defined there. All of it goes into y, and z is reported as 0.
  if (std::abs(sinX) > 0.999999f) {  // looking straight up or down: y and z turn about the same axis
    float y = std::atan2(2 * (q.w * q.y - q.x * q.z), 1 - 2 * (q.y * q.y + q.z * q.z));
    return {sinX > 0 ? 90.0f : 270.0f, Reduced(glm::degrees(y)), 0};
  }
  float y = std::atan2(2 * (q.w * q.y + q.x * q.z), 1 - 2 * (q.x * q.x + q.y * q.y));
  float z = std::atan2(2 * (q.w * q.z + q.x * q.y), 1 - 2 * (q.x * q.x + q.z * q.z));
  return {Reduced(glm::degrees(std::asin(sinX))), Reduced(glm::degrees(y)), Reduced(glm::degrees(z))};
}

Quat LookRotation(Vec3 forward, Vec3 up) {
  Vec3 z = Normalised(forward);
  if (z == Vec3(0)) return {1, 0, 0, 0};
  Vec3 x = Normalised(glm::cross(up, z));
  // Forward and up lie on one line here, so their cross product gives no side. Looking straight up
  // with the default up thus takes x as right and gets (0, 0, -1) as its own up.
  if (x == Vec3(0)) x = {1, 0, 0};
  return glm::normalize(glm::quat_cast(glm::mat3(x, glm::cross(z, x), z)));
}

Quat Blend(Quat from, Quat to, float t) {
  // A quaternion and its negative are the same turn. Flipping one makes the blend take the shorter
  // way and keeps the weighted sum from cancelling out before it is normalised.
  if (glm::dot(from, to) < 0) to = -to;
  return glm::normalize(from * (1 - Within01(t)) + to * Within01(t));
}

float LerpUnclamped(float from, float to, float t) { return from + (to - from) * t; }
Vec3 LerpUnclamped(Vec3 from, Vec3 to, float t) { return from + (to - from) * t; }
float Lerp(float from, float to, float t) { return LerpUnclamped(from, to, Within01(t)); }
Vec2 Lerp(Vec2 from, Vec2 to, float t) { return from + (to - from) * Within01(t); }
Vec3 Lerp(Vec3 from, Vec3 to, float t) { return LerpUnclamped(from, to, Within01(t)); }
Colour Lerp(Colour from, Colour to, float t) {
  return {Lerp(from.r, to.r, t), Lerp(from.g, to.g, t), Lerp(from.b, to.b, t), Lerp(from.a, to.a, t)};
}

float SmoothStep(float from, float to, float t) {
  t = Within01(t);
  return LerpUnclamped(from, to, t * t * (3 - 2 * t));
}

// A spring without overshoot, its exponential written as a quotient that holds for long frames too.
float SmoothDamp(float value, float target, float& speed, float smoothTime, float step) {
  // Leaves speed alone as well. Without this return, a step of 0 with value already at target
  // would reach the overshoot test below and clear the speed.
  if (step <= 0) return value;
  float rate = 2 / std::max(smoothTime, 0.0001f);
  float a = rate * step;
  // Stands in for exp(-a): at a = 1 it gives 1 / 2.715, about 0.368. It stays between 0 and 1 for
  // every positive a.
  float decay = 1 / (1 + a + 0.48f * a * a + 0.235f * a * a * a);
  float change = value - target;
  float moved = (speed + rate * change) * step;
  speed = (speed - rate * moved) * decay;
  float result = target + (change + moved) * decay;
  // True when the result has passed the target from either side, or reached it from above. The
  // speed is cleared too, or the next call would carry the value beyond the target.
  if ((target - value > 0) == (result > target)) {
    result = target;
    speed = 0;
  }
  return result;
}

// A triangle wave with period 2 * length: for length 2, t = 3 gives 1, t = 4 gives 0 and t = 5
// gives 1 again. Negative t mirrors positive t.
float PingPong(float t, float length) {
  if (length <= 0) return 0;
  t = std::fmod(std::abs(t), 2 * length);
  return length - std::abs(t - length);
}

// The tolerance grows with the larger number, 0.001 at 1000, and never falls below 1e-7, so that
// values around zero can still match.
bool Approximately(float a, float b) {
  return std::abs(a - b) <= std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 1e-7f);
}

// A half goes to the even neighbour: 2.5 gives 2, 3.5 gives 4. For -2.5 the floor is -3, which is
// odd, so it goes up to -2.
int RoundHalfToEven(double value) {
  double whole = std::floor(value), rest = value - whole;
  bool up = rest > 0.5 || (rest == 0.5 && std::fmod(whole, 2) != 0);
  return static_cast<int>(whole) + (up ? 1 : 0);
}

Vec3 Normalised(Vec3 v) {
  float length = glm::length(v);
  return length > 1e-6f ? v / length : Vec3(0);
}

float AngleBetween(Vec3 a, Vec3 b) {
  // Rounding can push the dot product slightly past 1, where acos gives NaN, hence the clamp. A
  // zero vector has dot product 0 with anything and so yields 90 degrees.
  return glm::degrees(std::acos(std::clamp(glm::dot(Normalised(a), Normalised(b)), -1.0f, 1.0f)));
}

// Words are matched first and exactly, in lower case. "#F80" has its digits doubled to FF8800 and
// then gets the opaque alpha FF.
std::optional<Colour> ParseColour(std::string_view text) {
  for (auto [word, rgba] : kColourWords) {
    if (text == word) return FromHex(rgba);
  }
  if (text.starts_with('#')) text.remove_prefix(1);
  std::string digits;
  if (text.size() == 3) {
    for (char c : text) digits.append(2, c);
  } else {
    digits = text;
  }
  if (digits.size() == 6) digits += "FF";
  std::uint32_t rgba = 0;
  auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), rgba, 16);
  // from_chars stops at the first character that is no hex digit, so the end is compared too;
  // otherwise "12345G78" would pass as 12345.
  if (digits.size() != 8 || error != std::errc{} || end != digits.data() + 8) return std::nullopt;
  return FromHex(rgba);
}

float RandomFloat(float low, float high) {
  return std::uniform_real_distribution<float>(std::min(low, high), std::max(low, high))(g_chance);
}

int RandomInt(int low, int below) {
  return below <= low ? low : std::uniform_int_distribution<int>(low, below - 1)(g_chance);
}

Vec2 RandomInCircle() {
  // The root spreads points evenly over the area. The inner half of the radius covers a quarter of
  // the disc, and sqrt(0.25) is 0.5.
  float angle = RandomFloat(0, 2 * std::numbers::pi_v<float>), radius = std::sqrt(RandomFloat(0, 1));
  return {radius * std::cos(angle), radius * std::sin(angle)};
}

float Curve::At(float time) const {
  if (keys.empty()) return 0;
  if (time <= keys.front().time) return keys.front().value;
  if (time >= keys.back().time) return keys.back().value;
  // Keys must be sorted by time. The two returns above ensure that next is neither the first key
  // nor the end, and a.time <= time < b.time keeps span above zero even when keys share a time.
  auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
  const Key &a = next[-1], &b = *next;
  float span = b.time - a.time, t = (time - a.time) / span, t2 = t * t, t3 = t2 * t;
  // Cubic Hermite form. Tangents are slopes per unit of time, so span scales them to the segment.
  // Between values 0 and 10 with flat tangents, the middle gives 5.
  return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * span * a.out + (3 * t2 - 2 * t3) * b.value +
         (t3 - t2) * span * b.in;
}

float Curve::Length() const { return keys.empty() ? 0 : keys.back().time; }
float Curve::LastValue() const { return keys.empty() ? 0 : keys.back().value; }

}  // namespace engine
