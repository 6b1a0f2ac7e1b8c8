/*
 * Computes easing curves: each family is given once as a start curve from 0 to 1, and Eased
 * derives the ending and two-sided forms by mirroring it.
 */
#include <array>
#include <cmath>
#include <numbers>

#include "platform/engine/motion/tween.h"

namespace engine {
namespace {

constexpr float kPi = std::numbers::pi_v<float>;

float Bounced(float u) {
  struct Arc {
    float until, top, base;
  };
  constexpr std::array<Arc, 4> arcs{{{1, 0, 0}, {2, 1.5f, 0.75f}, {2.5f, 2.25f, 0.9375f}, {10, 2.625f, 0.984375f}}};
  for (const Arc& arc : arcs) {
    // For u = 0.5 the scaled value 1.375 picks the second arc; v is about -0.045 and the result
    // about 0.766.
    if (u * 2.75f >= arc.until) continue;
    float v = u - arc.top / 2.75f;
    return 7.5625f * v * v + arc.base;
  }
  return 1;
}

// How each family starts; the ends are mirrored.
constexpr std::array<float (*)(float), 7> kFamilies{
    [](float t) { return 1 - std::cos(kPi * t / 2); },
    [](float t) { return t * t; },
    [](float t) { return t * t * t; },
    [](float t) { return t <= 0 ? 0 : std::exp2(10 * t - 10); },
    [](float t) { return t * t * (2.70158f * t - 1.70158f); },
    [](float t) {
      float u = 1 - t;
      return t <= 0 || t >= 1 ? t : -std::exp2(-10 * u) * std::sin((u - 0.075f) * 2 * kPi / 0.3f);
    },
    [](float t) { return 1 - Bounced(1 - t); },
};

}  // namespace

float Eased(Ease ease, float t) {
  if (ease == Ease::Linear) return t;
  // The enumerators after Linear must come in threes, in the order of kFamilies: index 4 means
  // family 1, t * t, mirrored into 1 - (1 - t) * (1 - t).
  int index = static_cast<int>(ease) - 1;
  auto in = kFamilies[static_cast<std::size_t>(index / 3)];
  switch (index % 3) {
    case 0:
      return in(t);
    case 1:
      return 1 - in(1 - t);
    default:
      return t <= 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
  }
}

}  // namespace engine
