/*
 * Builds the ready-made tweens for objects, numbers and delayed calls. The small helpers pack a
 * TweenedValue: the place it occupies, the goal, and how to read and write it. The public
 * functions add a shape where a straight line from start to goal is not enough, and hand the value
 * to StartValue, which starts it with an OutQuad ease. The lambdas hold plain references to the
 * object, so the run must be tied to that object's lifetime, as is done here by passing it as the
 * target.
 */
#include <algorithm>
#include <cmath>
#include <numbers>

#include "platform/engine/motion/tween_run.h"

namespace engine {
namespace {

TweenedValue WorldPosition(Object& object, Vec3 to) {
  return {{&object, TweenedPlace::Position},
          Vec4(to, 0),
          [&object] { return Vec4(object.Position(), 0); },
          [&object](Vec4 value) { object.SetPosition(Vec3(value)); }};
}

TweenedValue Local(Object& object, Vec3 to) {
  // World and local moves share one place, so that starting either takes the position over from
  // the other.
  return {{&object, TweenedPlace::Position},
          Vec4(to, 0),
          [&object] { return Vec4(object.LocalPosition(), 0); },
          [&object](Vec4 value) { object.SetLocalPosition(Vec3(value)); }};
}

TweenedValue Scale(Object& object, Vec3 to, unsigned parts = kAll) {
  return {{&object, TweenedPlace::Scale},
          Vec4(to, 0),
          [&object] { return Vec4(object.LocalScale(), 0); },
          [&object](Vec4 value) { object.SetLocalScale(Vec3(value)); },
          parts};
}

TweenedValue Angles(Object& object, Vec3 to) {
  return {{&object, TweenedPlace::Turn},
          Vec4(to, 0),
          [&object] { return Vec4(object.LocalEuler(), 0); },
          [&object](Vec4 value) { object.SetLocalEuler(Vec3(value)); }};
}

Tween Punch(Object& object, TweenedValue value, float seconds, int swings, float elasticity) {
  // The goal serves as the strength here, copied before value is moved. With 4 swings, a share of
  // 0.125 gives 0.875 of the strength and 0.375 gives -0.625 of it times elasticity, so an
  // elasticity of 0 keeps the motion on one side.
  value.shape = [strength = value.to, swings, elasticity](Vec4 from, Vec4, float share) {
    if (share >= 1) return from;
    float swing = std::sin(std::numbers::pi_v<float> * static_cast<float>(swings) * share) * (1 - share);
    return from + strength * (swing < 0 ? swing * elasticity : swing);
  };
  // The shape needs the plain share of time for its rhythm, so the default ease is replaced.
  return StartValue(object, seconds, std::move(value)).SetEase(Ease::Linear);
}

}  // namespace

Tween MoveTo(Object& object, Vec3 world, float seconds) {
  return StartValue(object, seconds, WorldPosition(object, world));
}
Tween MoveLocalTo(Object& object, Vec3 position, float seconds) {
  return StartValue(object, seconds, Local(object, position));
}
Tween ScaleTo(Object& object, Vec3 scale, float seconds) { return StartValue(object, seconds, Scale(object, scale)); }
Tween ScaleXTo(Object& object, float scale, float seconds) {
  // The number fills all three axes, but only the part named by the mask is written; X and Y can
  // therefore be scaled by two tweens at once.
  return StartValue(object, seconds, Scale(object, Vec3(scale), kX));
}
Tween ScaleYTo(Object& object, float scale, float seconds) {
  return StartValue(object, seconds, Scale(object, Vec3(scale), kY));
}

Tween TurnTo(Object& object, Vec3 localEuler, float seconds, Turn turn) {
  TweenedValue value = Angles(object, localEuler);
  if (turn == Turn::Shortest) {
    value.shape = [](Vec4 from, Vec4 to, float share) {
      if (share == 1) return to;
      Vec4 way = to - from;
      // From 350 to 10 the difference of -340 becomes 20, so the turn runs up towards 370. At a
      // share of 1 the goal is returned as it was given, here 10.
      for (int i = 0; i < 3; ++i) way[i] = std::remainder(way[i], 360.0f);
      return from + way * share;
    };
  }
  return StartValue(object, seconds, std::move(value));
}

Tween AlongPath(Object& object, std::vector<Vec3> points, float seconds) {
  TweenedValue value = WorldPosition(object, {});
  value.shape = [points = std::move(points)](Vec4 from, Vec4, float share) {
    // Points come in threes: the end of a segment, then its two control points. Incomplete groups
    // at the end are ignored.
    auto count = points.size() / 3;
    if (count == 0) return from;
    float place = share * static_cast<float>(count);
    // With two segments a share of 0.75 gives place 1.5, so segment 1 at t = 0.5. The limits keep
    // the index valid at a share of 1 and when an ease overshoots; t then leaves the range 0 to 1
    // and the curve is extended.
    std::size_t segment = std::min(static_cast<std::size_t>(std::max(0.0f, place)), count - 1);
    float t = place - static_cast<float>(segment), s = 1 - t;
    const Vec3* given = &points[segment * 3];
    // The first segment starts where the object stood when the tween began, later ones at the end
    // point of the group before.
    Vec3 start = segment == 0 ? Vec3(from) : given[-3];
    return Vec4(start * (s * s * s) + given[1] * (3 * s * s * t) + given[2] * (3 * s * t * t) + given[0] * (t * t * t),
                0);
  };
  return StartValue(object, seconds, std::move(value));
}

Tween PunchPosition(Object& object, Vec3 strength, float seconds, int swings, float elasticity) {
  return Punch(object, Local(object, strength), seconds, swings, elasticity);
}
Tween PunchTurn(Object& object, Vec3 strength, float seconds, int swings, float elasticity) {
  return Punch(object, Angles(object, strength), seconds, swings, elasticity);
}
Tween PunchScale(Object& object, Vec3 strength, float seconds, int swings, float elasticity) {
  return Punch(object, Scale(object, strength), seconds, swings, elasticity);
}

Tween NumberTo(const Lifetime& owner, float from, float to, float seconds, std::function<void(float)> show) {
  return StartValue(
      owner, seconds,
      {{}, Vec4(to), [from] { return Vec4(from); }, [show = std::move(show)](Vec4 value) { show(value.x); }});
}

Tween After(const Lifetime& owner, float seconds, std::function<void()> action) {
  // A run without duration ends as soon as its delay is over. Even with 0 seconds the action does
  // not run inside this call.
  return TweenRun::Start(std::make_shared<TweenRun>(owner.Token(), 0.0f)).Delay(seconds).OnEnd(std::move(action));
}

}  // namespace engine
