#pragma once
// Values that move over time, alone or in a sequence:
//
//   FadeTo(*m_group, 1, 0.3f).Delay(0.1f).SetEase(Ease::OutCubic).OnEnd([this] { Open(); });
//
// A tween plays by itself from the next tween step on, reads its start value when it begins to move,
// and ends silently with its target.

#include <functional>
#include <memory>
#include <vector>

#include "platform/engine/core/object.h"

namespace engine {

class CanvasGroup;
class Image;
class ScrollView;
class Slider;
class Text;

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
float Eased(Ease ease, float t);

enum class Loop { Restart, PingPong };

// A handle; copies name the same tween. Once that has ended it is forgotten, and the handle does nothing any more.
class Tween {
 public:
  Tween() = default;

  Tween& Delay(float seconds);  // once, not per loop
  Tween& SetEase(Ease ease);    // OutQuad unless set; Linear for a sequence
  Tween& SetEase(Curve curve);
  Tween& Loops(int count, Loop loop = Loop::Restart);  // -1: for ever
  Tween& Relative(bool relative = true);               // the end value counts from the start value
  Tween& RealTime(bool realTime = true);
  Tween& Keep();                                 // not forgotten after its end, so that it can be restarted
  Tween& OnBegin(std::function<void()> action);  // each adds
  Tween& OnStep(std::function<void()> action);
  Tween& OnEnd(std::function<void()> action);

  void Play();
  void Pause();
  void Restart(bool withDelay = true);  // from the start value that it read the first time
  void Finish();                        // end values and end actions, now
  void Kill();                          // neither
  bool Exists() const;
  bool Running() const;  // neither paused nor at its end

  friend bool IsOver(const Tween& tween);  // ended or killed: what a routine that awaits it asks

 protected:
  friend class Sequence;
  friend class TweenRun;
  explicit Tween(const std::shared_ptr<class TweenRun>& run) : m_run(run) {}
  std::weak_ptr<TweenRun> m_run;
};

// Tweens and calls at their times in one run. What is added takes the time of the sequence and cannot be played on its
// own any more. A sequence that is filled later than in the frame of its making is paused or kept first.
class Sequence : public Tween {
 public:
  explicit Sequence(const Lifetime& owner);
  void Append(Tween tween);
  void Join(Tween tween);  // where the element added last starts to move
  void Insert(float at, Tween tween);
  void AppendInterval(float seconds);
  void PrependInterval(float seconds);  // shifts everything
  void AppendCall(std::function<void()> action);
  void InsertCall(float at, std::function<void()> action);

 private:
  class SequenceRun* Run() const;
};

Tween FadeTo(CanvasGroup& group, float alpha, float seconds);
Tween FadeTo(Image& image, float alpha, float seconds);
Tween FadeTo(Text& text, float alpha, float seconds);
Tween ColourTo(Image& image, Colour colour, float seconds);
Tween ColourTo(Text& text, Colour colour, float seconds);
Tween AnchorTo(Rect& rect, Vec2 position, float seconds);
Tween AnchorXTo(Rect& rect, float x, float seconds);
Tween AnchorYTo(Rect& rect, float y, float seconds);
Tween SizeTo(Rect& rect, Vec2 size, float seconds);
Tween SlideTo(Slider& slider, float value, float seconds);
Tween ScrollTo(ScrollView& view, Vec2 position, float seconds);

Tween MoveTo(Object& object, Vec3 world, float seconds);
Tween MoveLocalTo(Object& object, Vec3 position, float seconds);
Tween ScaleTo(Object& object, Vec3 scale, float seconds);
Tween ScaleXTo(Object& object, float scale, float seconds);
Tween ScaleYTo(Object& object, float scale, float seconds);
enum class Turn { Shortest, Full };  // the nearest way, or by the angles as given
Tween TurnTo(Object& object, Vec3 localEuler, float seconds, Turn turn = Turn::Shortest);

// Through the world, in cubic Bézier segments of equal time. Each is given as its end and its two control points.
Tween AlongPath(Object& object, std::vector<Vec3> points, float seconds);

// Swings about the present value and comes back to it.
Tween PunchPosition(Object& object, Vec3 strength, float seconds, int swings = 10, float elasticity = 1);
Tween PunchTurn(Object& object, Vec3 strength, float seconds, int swings = 10, float elasticity = 1);
Tween PunchScale(Object& object, Vec3 strength, float seconds, int swings = 10, float elasticity = 1);

Tween NumberTo(const Lifetime& owner, float from, float to, float seconds, std::function<void(float)> show);
Tween After(const Lifetime& owner, float seconds, std::function<void()> action);  // never inside the call

// All tweens and delayed calls of a target or owner, those in sequences included. The rectangle of an object and the
// object are one target.
void KillTweens(const Lifetime& target);
void KillTweens(const Rect& target);
void FinishTweens(const Lifetime& target);
void FinishTweens(const Rect& target);

}  // namespace engine
