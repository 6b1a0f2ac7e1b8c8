#pragma once
// Values that move over time, alone or in a sequence.

#include <functional>
#include <span>
#include <string>
#include <vector>

#include "platform/engine/core/object.h"

namespace engine {

class CanvasGroup;
class Image;
class Text;
class Slider;
class ScrollView;
enum class Ease {
  Linear,
  InSine,
  OutSine,
  InOutSine,
  InQuad,
  OutQuad,
  InOutQuad,
  InCubic,
  OutCubic,
  InOutCubic,
  InExpo,
  OutExpo,
  InOutExpo,
  InBack,
  OutBack,
  InOutBack,
  InElastic,
  OutElastic,
  InOutElastic,
  InBounce,
  OutBounce,
  InOutBounce
};
float Eased(Ease, float t);
enum class Loop { Restart, PingPong };
class Tween {  // a handle; copies name the same tween
 public:
  Tween& Delay(float seconds);
  Tween& SetEase(Ease);
  Tween& SetEase(Curve);
  Tween& Loops(int count, Loop = Loop::Restart);  // -1: for ever
  Tween& Relative(bool = true);
  Tween& RealTime(bool = true);
  Tween& Keep();  // Keep: not forgotten after its end
  Tween& OnBegin(std::function<void()>);
  Tween& OnStep(std::function<void()>);
  Tween& OnEnd(std::function<void()>);  // each adds
  void Play();
  void Pause();
  void Restart(bool withDelay = true);
  void Finish();
  void Kill();  // Finish: end values and OnEnd, now
  bool Exists() const;
  bool Running() const;
};
class Sequence : public Tween {
 public:
  explicit Sequence(
      const Lifetime& owner);  // plays by itself from the next tween step on; Pause() or Keep() first to fill it later
  void Append(Tween);
  void Join(Tween);
  void Insert(float at, Tween);
  void AppendInterval(float);
  void PrependInterval(float);
  void AppendCall(std::function<void()>);
  void InsertCall(float at, std::function<void()>);
};
Tween FadeTo(CanvasGroup&, float alpha, float seconds);
Tween FadeTo(Image&, float, float);
Tween FadeTo(Text&, float, float);
Tween ColourTo(Image&, Colour, float);
Tween ColourTo(Text&, Colour, float);
Tween AnchorTo(Rect&, Vec2, float);
Tween AnchorXTo(Rect&, float, float);
Tween AnchorYTo(Rect&, float, float);
Tween SizeTo(Rect&, Vec2, float);
Tween MoveTo(Object&, Vec3 world, float);
Tween MoveLocalTo(Object&, Vec3, float);
Tween ScaleTo(Object&, Vec3, float);
Tween ScaleXTo(Object&, float, float);
Tween ScaleYTo(Object&, float, float);
enum class Turn { Shortest, Full };
Tween TurnTo(Object&, Vec3 localEuler, float, Turn = Turn::Shortest);
Tween SlideTo(Slider&, float value, float);
Tween ScrollTo(ScrollView&, Vec2 position, float);
Tween AlongPath(Object&, std::vector<Vec3> points,
                float);  // world; per cubic Bézier segment: end, control 1, control 2
Tween PunchPosition(Object&, Vec3, float seconds, int swings = 10, float elasticity = 1);
Tween PunchTurn(Object&, Vec3, float, int = 10, float = 1);
Tween PunchScale(Object&, Vec3, float, int = 10, float = 1);
Tween NumberTo(const Lifetime& owner, float from, float to, float seconds, std::function<void(float)>);
Tween After(const Lifetime& owner, float seconds,
            std::function<void()>);  // scaled; RealTime() for real seconds; never inside the call
void KillTweens(const Lifetime& target);
void FinishTweens(const Lifetime& target);  // no end callbacks; with end callbacks, now

}  // namespace engine
