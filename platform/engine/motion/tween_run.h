#pragma once
// What moves behind the handles of tween.h. For the engine's own use.

#include <functional>
#include <limits>
#include <memory>
#include <vector>

#include "platform/engine/motion/tween.h"

namespace engine {

// Which of a value's four numbers a tween moves.
constexpr unsigned kX = 1, kY = 2, kAlpha = 8, kAll = 15;

// Something that takes its time: by itself a delayed call, in derived classes a value or a sequence.
class TweenRun {
 public:
  using Actions = std::vector<std::function<void()>>;

  TweenRun(std::weak_ptr<const void> life, float duration) : life(std::move(life)), m_duration(duration) {}
  virtual ~TweenRun() = default;

  std::weak_ptr<const void> life;  // of the target or owner
  double delay = 0;
  int loops = 1;
  Loop loop = Loop::Restart;
  std::function<float(float)> ease;
  bool relative = false, realTime = false, kept = false, playing = true;
  bool isElement = false;  // of a sequence, which moves it
  Actions onBegin, onStep, onEnd;

  double Length() const;  // with delay and all loops
  bool HasEnded() const { return m_phase == Phase::Ended; }
  bool IsGone() const { return m_killed || life.expired() || (HasEnded() && !kept && !isElement); }

  void Advance(double seconds) { MoveTo(m_time + seconds); }
  void MoveTo(double time);  // from its start on; also backwards, below 0 for "not yet"
  void Restart(bool withDelay);
  void Finish();
  virtual void Kill(const std::weak_ptr<const void>* target);    // none: whatever its target
  virtual void Finish(const std::weak_ptr<const void>& target);  // what acts on the target

  // Puts a new run among those that play by themselves.
  static Tween Start(std::shared_ptr<TweenRun> run);

 protected:
  virtual void Begin(bool /*first*/) {}  // begins to move: the first time it reads its start value
  virtual void Show(int /*pass*/, double /*seconds*/) {}
  virtual void End() {}
  virtual void Rewind();              // to where it stood before it began
  float Share(double seconds) const;  // of one pass, eased

  double m_duration;  // of one pass

 private:
  enum class Phase { Waiting, Moving, Ended };
  bool Call(const Actions& actions);  // false when the run was killed, restarted or finished meanwhile

  double m_time = 0;
  Phase m_phase = Phase::Waiting;
  int m_finishedAfter = 0;  // passes of an endless run that was told to finish
  int m_commands = 0;
  bool m_hasBegun = false, m_killed = false;
};

// Where a value stands. Of two tweens that write the same place, the one that began last goes on writing.
struct TweenedPlace {
  enum Property { Position, Turn, Scale, Size, Colour, Alpha, Value };
  const void* owner = nullptr;  // none: nobody else writes there
  Property property = Value;
  bool operator==(const TweenedPlace&) const = default;
};

struct TweenedValue {
  TweenedPlace place;
  Vec4 to{0};
  std::function<Vec4()> read;
  std::function<void(Vec4)> write;
  unsigned parts = 15;  // which numbers of the value it moves, one bit each
  std::function<Vec4(Vec4 from, Vec4 to, float share)> shape = nullptr;  // a straight line
};

class ValueRun : public TweenRun {
 public:
  ValueRun(std::weak_ptr<const void> life, float duration, TweenedValue value)
      : TweenRun(std::move(life), duration), m_value(std::move(value)) {}
  ~ValueRun() override;

 private:
  void Begin(bool first) override;
  void Show(int pass, double seconds) override;
  void End() override;

  TweenedValue m_value;
  Vec4 m_from{0};
  unsigned m_written = 0;  // those of its parts that nobody has taken over
};

// Begins to move with the next tween step, eased by OutQuad.
Tween StartValue(const Lifetime& target, float seconds, TweenedValue value);

class SequenceRun : public TweenRun {
 public:
  explicit SequenceRun(std::weak_ptr<const void> life) : TweenRun(std::move(life), 0) {}

  void Add(double at, std::shared_ptr<TweenRun> run);
  void AddInterval(double seconds);
  void Shift(double seconds);
  double Duration() const { return m_duration; }
  double LastStart() const { return m_lastStart; }
  void Kill(const std::weak_ptr<const void>* target) override;
  void Finish(const std::weak_ptr<const void>& target) override;

 private:
  struct Element {
    double at;
    std::shared_ptr<TweenRun> run;
  };
  void Show(int pass, double seconds) override;
  void Rewind() override;
  void MoveElements(double to);

  std::vector<Element> m_elements;  // by their times
  double m_lastStart = 0;
  double m_position = 0;
  int m_pass = 0;
};

}  // namespace engine
