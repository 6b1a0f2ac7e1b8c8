/*
 * Runs what changes over time: the Tweens module owns the runs and advances them in its frame
 * step, while Tween handles hold weak pointers to them. TweenRun::MoveTo is the core: it places a
 * run at a time and calls Begin, Show and End. ValueRun uses these to read and write a value, and
 * SequenceRun's Show moves its elements through their own MoveTo. The writers list lets a newer
 * value take over from an older one at the same place. Commands raise m_commands, by which code
 * that is calling actions notices that it has to stop.
 */
#include "platform/engine/motion/tween.h"

#include <algorithm>
#include <cmath>

#include "platform/engine/core/module.h"
#include "platform/engine/motion/tween_run.h"

namespace engine {
namespace {

// Times this close are one: frame times are sums of floats.
constexpr double kSameTime = 1e-5;

bool IsSame(const std::weak_ptr<const void>& a, const std::weak_ptr<const void>& b) {
  // Compares the owners, not the pointers, which still works after the object has gone.
  return !a.owner_before(b) && !b.owner_before(a);
}

// All that plays by itself, in the order in which it was made.
class Tweens : public Module {
 public:
  Tweens() { s_tweens = this; }
  ~Tweens() override {
    // The runs must go while s_tweens is still set, since ~ValueRun takes itself out of writers
    // through Find. Runs that outlive the module find null and leave the list alone.
    runs.clear();
    s_tweens = nullptr;
  }
  static Tweens& Get() {
    if (!s_tweens) throw std::logic_error("Tweens need a running engine");
    return *s_tweens;
  }
  static Tweens* Find() { return s_tweens; }

  void Run(FrameStep step) override {
    if (step != FrameStep::Tweens) return;
    std::size_t count = runs.size();  // what starts meanwhile plays from the next frame on
    for (std::size_t i = 0; i < count; ++i) {
      // The copy keeps the run alive and the index stays valid when an action starts a tween and
      // the vector grows.
      std::shared_ptr<TweenRun> run = runs[i];
      float passed = run->realTime ? Time().realStep : Time().step;
      if (run->playing && !run->isElement && !run->IsGone() && passed > 0) run->Advance(static_cast<double>(passed));
    }
    // Elements leave this list here and are from then on kept and moved by their sequence.
    std::erase_if(runs, [](const auto& run) { return run->isElement || run->IsGone(); });
  }

  // Every run as it stood; actions may start others.
  template <class F>
  void ForEach(F&& call) {
    std::size_t count = runs.size();
    for (std::size_t i = 0; i < count; ++i) {
      std::shared_ptr<TweenRun> run = runs[i];
      if (!run->isElement && !run->IsGone()) call(*run);
    }
  }

  std::vector<std::shared_ptr<TweenRun>> runs;
  std::vector<ValueRun*> writers;  // values that are moving

 private:
  static inline Tweens* s_tweens = nullptr;
};

const bool s_tweenAdded =
    AddModule(100, [](const Options&) -> std::unique_ptr<Module> { return std::make_unique<Tweens>(); });

}  // namespace

// --- anything that takes time

Tween TweenRun::Start(std::shared_ptr<TweenRun> run) {
  // The handle is made first, because run is moved into the list on the next line.
  Tween tween(run);
  Tweens::Get().runs.push_back(std::move(run));
  return tween;
}

double TweenRun::Length() const {
  if (m_duration <= 0) return delay;
  // A delay of 0.5, a duration of 1 and 3 loops give 3.5. m_finishedAfter puts an end to an
  // endless run, and 0 loops count as one.
  int passes = m_finishedAfter ? m_finishedAfter : loops;
  return passes < 0 ? std::numeric_limits<double>::infinity() : delay + m_duration * std::max(1, passes);
}

float TweenRun::Share(double seconds) const {
  float share = m_duration <= 0 ? 1 : static_cast<float>(std::clamp(seconds / m_duration, 0.0, 1.0));
  // Time is clamped before the ease, not after, so the result may go below 0 or above 1.
  return ease ? ease(share) : share;
}

bool TweenRun::Call(const Actions& actions) {
  int commands = m_commands;
  // Stops as soon as an action commands this run or its owner goes; false tells the caller to
  // touch nothing more. The action is copied because it may add others to the same list while it
  // runs.
  for (std::size_t i = 0; i < actions.size() && m_commands == commands && !life.expired(); ++i) {
    Guarded(nullptr, [action = actions[i]] { action(); });
  }
  return m_commands == commands && !life.expired();
}

void TweenRun::MoveTo(double time) {
  if (m_killed || life.expired()) return;
  double length = Length();
  // Anything beyond the end, or within kSameTime before it, becomes exactly the end, so the
  // comparisons with length and delay below can be exact.
  if (time > length - kSameTime) time = length;
  if (std::abs(time - delay) < kSameTime) time = delay;
  m_time = time;

  if (time < delay) {
    // Going back before the delay restores the start once; while the run is waiting nothing is
    // written.
    if (std::exchange(m_phase, Phase::Waiting) != Phase::Waiting) Rewind();
    return;
  }
  // Without this, a sequence that moves past its finished elements would run their onEnd again.
  if (m_phase == Phase::Ended && time == length) return;
  if (m_phase != Phase::Moving) {
    bool wasWaiting = m_phase == Phase::Waiting;
    m_phase = Phase::Moving;
    // Begin hears only once that it is the first time, so a restarted run keeps its original start
    // value. onBegin runs when coming from the wait, not when stepping back from the end.
    Begin(!std::exchange(m_hasBegun, true));
    if (wasWaiting && !Call(onBegin)) return;
  }

  double moved = time - delay;
  int pass = m_duration <= 0 ? 0 : static_cast<int>(std::min(moved / m_duration, 1e9));
  // At the very end the division yields the pass after the last: 3 passes of 1 second give 3,
  // which is corrected to 2, with seconds = 1.
  if (time == length && m_duration > 0) pass = static_cast<int>(std::lround((length - delay) / m_duration)) - 1;
  double seconds = moved - pass * m_duration;
  int commands = m_commands;
  // With PingPong odd passes run backwards: 1.25 seconds into passes of 1 second shows 0.75.
  Show(pass, loop == Loop::PingPong && pass % 2 ? m_duration - seconds : seconds);
  if (m_commands != commands || life.expired() || !Call(onStep) || time != length) return;
  // The phase changes before onEnd, so an action there already finds the run ended and can restart
  // it.
  m_phase = Phase::Ended;
  End();
  Call(onEnd);
}

void TweenRun::Rewind() {
  Begin(false);
  Show(0, 0);
  End();
}

void TweenRun::Restart(bool withDelay) {
  ++m_commands;
  // A delay is never negative, so -1 lies before every start and puts the start value back.
  MoveTo(-1);
  m_finishedAfter = 0;
  m_time = withDelay ? 0 : delay;
  playing = true;
}

void TweenRun::Finish() {
  ++m_commands;
  // An endless run ends with its current pass: at 2.5 seconds with passes of 1 second it ends
  // after 3.
  if (loops < 0 && m_duration > 0) m_finishedAfter = 1 + static_cast<int>(std::max(0.0, m_time - delay) / m_duration);
  MoveTo(Length());
}

void TweenRun::Kill(const std::weak_ptr<const void>* target) {
  // Null means without condition. A killed run leaves its value where it is and does not call
  // onEnd.
  if (target && !IsSame(life, *target)) return;
  ++m_commands;
  m_killed = true;
  End();
}

void TweenRun::Finish(const std::weak_ptr<const void>& target) {
  if (!IsSame(life, target)) return;
  Finish();
  // The sequence still holds the element and would move it again; once killed, MoveTo ignores it.
  if (isElement) Kill(nullptr);
}

// --- values

ValueRun::~ValueRun() { End(); }

void ValueRun::Begin(bool first) {
  if (first) {
    // The start value is read when the delay is over, not when the tween is made, so it includes
    // what other tweens did until then.
    m_from = m_value.read();
    if (relative) m_value.to += m_from;
  }
  // Takes out an older entry first, so that this run is not listed twice.
  End();
  auto& writers = Tweens::Get().writers;
  for (ValueRun* other : writers) {
    // The older run loses only the shared parts: a new X scale leaves Y and Z to a running
    // ScaleTo. A run that has lost all its parts writes nothing, but its time and actions go on.
    if (m_value.place.owner && other->m_value.place == m_value.place) other->m_written &= ~m_value.parts;
  }
  m_written = m_value.parts;
  writers.push_back(this);
}

void ValueRun::End() {
  if (Tweens* tweens = Tweens::Find()) std::erase(tweens->writers, this);
}

void ValueRun::Show(int, double seconds) {
  if (!m_written) return;
  float share = Share(seconds);
  const Vec4& to = m_value.to;
  // At a share of 1 the goal is taken as it is, free of rounding; an ease above 1 overshoots it.
  Vec4 value = m_value.shape ? m_value.shape(m_from, to, share) : share == 1 ? to : m_from + (to - m_from) * share;
  if (m_written != kAll) {
    Vec4 now = m_value.read();
    for (int i = 0; i < 4; ++i) {
      // Bit i of the mask stands for component i. Those not owned are read just before writing, so
      // the work of other tweens on them is kept.
      if (!(m_written >> i & 1)) value[i] = now[i];
    }
  }
  m_value.write(value);
}

Tween StartValue(const Lifetime& target, float seconds, TweenedValue value) {
  Tween tween = TweenRun::Start(std::make_shared<ValueRun>(target.Token(), seconds, std::move(value)));
  return tween.SetEase(Ease::OutQuad);
}

// --- sequences

void SequenceRun::Add(double at, std::shared_ptr<TweenRun> run) {
  if (run->loops < 0) {
    Log(LogKind::Error, "A tween without end cannot be part of a sequence; it plays once");
    run->loops = 1;
  }
  run->isElement = true;
  // Join uses this start, which includes the delay. The length is taken now, so delay and loops
  // have to be set before the tween is added, or the sequence does not grow with them.
  m_lastStart = at + run->delay;
  m_duration = std::max(m_duration, at + run->Length());
  // upper_bound places equal starts behind those already there, so elements keep the order in
  // which they were added.
  auto place = std::ranges::upper_bound(m_elements, at, {}, &Element::at);
  m_elements.insert(place, {at, std::move(run)});
}

void SequenceRun::AddInterval(double seconds) {
  // A tween joined after an interval starts together with that interval.
  m_lastStart = m_duration;
  m_duration += seconds;
}

void SequenceRun::Shift(double seconds) {
  for (Element& element : m_elements) element.at += seconds;
  m_lastStart += seconds;
  m_duration += seconds;
}

void SequenceRun::Show(int pass, double seconds) {
  bool back = loop == Loop::PingPong;
  // From pass 0 to pass 5, only 3 and 4 are played through before 5 is shown.
  m_pass = std::max(m_pass, pass - 2);  // what is shorter than a frame is not played more often than can be seen
  for (int passed = m_pass; passed < pass; ++passed) {
    // Completes a skipped pass at the edge where it ends, which is 0 for one that runs backwards.
    // Rewind resets m_pass, hence the separate counter.
    MoveElements(back && passed % 2 ? 0 : m_duration);
    if (!back) Rewind();
  }
  m_pass = pass;
  // An ease may overshoot, but a sequence has no state outside its length, so the share is
  // clamped.
  MoveElements(m_duration * static_cast<double>(std::clamp(Share(seconds), 0.0f, 1.0f)));
}

// The first elements write last, so that everything stands as it stood before.
void SequenceRun::Rewind() {
  for (std::size_t i = m_elements.size(); i-- > 0;) m_elements[i].run->MoveTo(-1);
  m_position = 0;
  m_pass = 0;
}

// Goes from edge to edge of the elements, so that in a long frame too each finds what those before it have left.
void SequenceRun::MoveElements(double to) {
  if (to < m_position) {
    m_position = to;
    for (std::size_t i = m_elements.size(); i-- > 0;) m_elements[i].run->MoveTo(to - m_elements[i].at);
    return;
  }
  double from = m_position;
  do {
    double next = to;
    for (const Element& element : m_elements) {
      // If one move ends at 1 and the next begins there, a frame from 0.9 to 1.2 stops at 1 first,
      // so the second reads the finished position of the first. The loop body runs even when from
      // equals to, which lets elements at the very start begin.
      for (double edge : {element.at + element.run->delay, element.at + element.run->Length()}) {
        if (edge > from + kSameTime && edge < next) next = edge;
      }
    }
    m_position = from = next;
    for (std::size_t i = 0; i < m_elements.size() && !IsGone() && m_position == next; ++i) {
      // A copy, because an action may insert elements while this one is moving.
      Element element = m_elements[i];
      if (next > element.at - kSameTime) element.run->MoveTo(next - element.at);
    }
    if (m_position != next) return;  // an action has moved the sequence
  } while (from < to && !IsGone());
}

void SequenceRun::Kill(const std::weak_ptr<const void>* target) {
  TweenRun::Kill(target);
  // Elements can belong to other owners than the sequence, so each one compares the target itself.
  for (std::size_t i = 0; i < m_elements.size(); ++i) m_elements[i].run->Kill(target);
}

void SequenceRun::Finish(const std::weak_ptr<const void>& target) {
  TweenRun::Finish(target);
  // If the sequence was not itself the target, only matching elements are finished, and it plays
  // on without them.
  if (!HasEnded()) {
    for (std::size_t i = 0; i < m_elements.size(); ++i) m_elements[i].run->Finish(target);
  }
}

// --- handles

namespace {

template <class F>
Tween& Change(Tween& tween, const std::weak_ptr<TweenRun>& run, F&& change) {
  // Does nothing once the run is gone, so settings can be chained on any handle. Unlike Command it
  // also reaches elements.
  if (auto found = run.lock()) change(*found);
  return tween;
}

// Elements of a sequence take no orders of their own.
template <class F>
void Command(const std::weak_ptr<TweenRun>& run, F&& command) {
  // The locked pointer keeps the run alive until the command is done, even if an action drops it
  // from the list.
  auto found = run.lock();
  if (found && !found->isElement && !found->IsGone()) command(*found);
}

}  // namespace

Tween& Tween::Delay(float seconds) {
  return Change(*this, m_run, [&](TweenRun& run) { run.delay = std::max(0.0, static_cast<double>(seconds)); });
}
Tween& Tween::SetEase(Ease ease) {
  return Change(*this, m_run, [&](TweenRun& run) { run.ease = [ease](float t) { return Eased(ease, t); }; });
}
Tween& Tween::SetEase(Curve curve) {
  return Change(*this, m_run, [&](TweenRun& run) {
    // The curve is stretched over the whole tween: with a length of 2, a share of 0.5 reads it at
    // 1.
    run.ease = [curve = std::move(curve)](float t) { return curve.At(t * curve.Length()); };
  });
}
Tween& Tween::Loops(int count, Loop loop) {
  return Change(*this, m_run, [&](TweenRun& run) {
    run.loops = count;
    run.loop = loop;
  });
}
Tween& Tween::Relative(bool relative) {
  return Change(*this, m_run, [&](TweenRun& run) { run.relative = relative; });
}
Tween& Tween::RealTime(bool realTime) {
  return Change(*this, m_run, [&](TweenRun& run) { run.realTime = realTime; });
}
Tween& Tween::Keep() {
  return Change(*this, m_run, [](TweenRun& run) { run.kept = true; });
}
Tween& Tween::OnBegin(std::function<void()> action) {
  return Change(*this, m_run, [&](TweenRun& run) { run.onBegin.push_back(std::move(action)); });
}
Tween& Tween::OnStep(std::function<void()> action) {
  return Change(*this, m_run, [&](TweenRun& run) { run.onStep.push_back(std::move(action)); });
}
Tween& Tween::OnEnd(std::function<void()> action) {
  return Change(*this, m_run, [&](TweenRun& run) { run.onEnd.push_back(std::move(action)); });
}

void Tween::Play() {
  Command(m_run, [](TweenRun& run) { run.playing = true; });
}
void Tween::Pause() {
  Command(m_run, [](TweenRun& run) { run.playing = false; });
}
void Tween::Restart(bool withDelay) {
  Command(m_run, [&](TweenRun& run) { run.Restart(withDelay); });
}
void Tween::Finish() {
  Command(m_run, [](TweenRun& run) { run.Finish(); });
}
void Tween::Kill() {
  Command(m_run, [](TweenRun& run) { run.Kill(nullptr); });
}
bool Tween::Exists() const {
  auto run = m_run.lock();
  return run && !run->IsGone();
}
bool Tween::Running() const {
  auto run = m_run.lock();
  return run && !run->IsGone() && run->playing && !run->HasEnded();
}
bool IsOver(const Tween& tween) {
  auto run = tween.m_run.lock();
  // A paused run is not over, though Running is false for it; a handle whose run has vanished
  // counts as over.
  return !run || run->IsGone() || run->HasEnded();
}

Sequence::Sequence(const Lifetime& owner) : Tween(TweenRun::Start(std::make_shared<SequenceRun>(owner.Token()))) {}

// The cast relies on the constructor having put a SequenceRun behind the handle. The raw pointer
// owns nothing and is valid only while the engine's list or an enclosing sequence holds the run.
SequenceRun* Sequence::Run() const { return static_cast<SequenceRun*>(m_run.lock().get()); }

void Sequence::Append(Tween tween) {
  if (SequenceRun* run = Run()) Insert(static_cast<float>(run->Duration()), std::move(tween));
}
void Sequence::Join(Tween tween) {
  if (SequenceRun* run = Run()) Insert(static_cast<float>(run->LastStart()), std::move(tween));
}
void Sequence::Insert(float at, Tween tween) {
  SequenceRun* run = Run();
  auto element = tween.m_run.lock();
  if (run && element) run->Add(static_cast<double>(at), std::move(element));
}
void Sequence::AppendInterval(float seconds) {
  if (SequenceRun* run = Run()) run->AddInterval(static_cast<double>(seconds));
}
void Sequence::PrependInterval(float seconds) {
  if (SequenceRun* run = Run()) run->Shift(static_cast<double>(seconds));
}
void Sequence::AppendCall(std::function<void()> action) {
  if (SequenceRun* run = Run()) InsertCall(static_cast<float>(run->Duration()), std::move(action));
}
void Sequence::InsertCall(float at, std::function<void()> action) {
  SequenceRun* run = Run();
  if (!run) return;
  // The call is a run of no length with the owner of the sequence. It skips TweenRun::Start, so it
  // is never in the engine's list and only the sequence moves it.
  auto call = std::make_shared<TweenRun>(run->life, 0.0f);
  call->onEnd.push_back(std::move(action));
  run->Add(static_cast<double>(at), std::move(call));
}

void KillTweens(const Lifetime& target) {
  std::weak_ptr<const void> life = target.Token();
  if (Tweens* tweens = Tweens::Find()) tweens->ForEach([&](TweenRun& run) { run.Kill(&life); });
}

void FinishTweens(const Lifetime& target) {
  std::weak_ptr<const void> life = target.Token();
  // Elements are not visited directly; their sequence passes the order on. Actions may start new
  // tweens, which this round leaves out.
  if (Tweens* tweens = Tweens::Find()) tweens->ForEach([&](TweenRun& run) { run.Finish(life); });
}

}  // namespace engine
