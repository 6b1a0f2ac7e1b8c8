#pragma once
// An engine without a player: whoever drives it taps, waits and looks at what a player would see. Tests do that
// through a Harness, people through a Script.
//
// Time passes only in steps, and work on other threads has ended before each. What a player could not do throws.

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/engine/content/content.h"
#include "platform/engine/core/frame.h"
#include "platform/engine/draw/assets.h"
#include "platform/engine/input/input.h"

namespace engine {

class Driver {
 public:
  static constexpr std::int64_t kUsualStart = 1'767'614'400'000;  // a Monday in January, at noon

  // With the shipped data and a profile folder of its own unless named. Offscreen it draws only what is pictured.
  explicit Driver(Options options, std::int64_t utcMilliseconds = kUsualStart);
  ~Driver();
  Driver(const Driver&) = delete;

  void Begin();          // as a program does that runs by itself: the first scene opens
  bool HasQuit() const;  // the program has asked for its end

  // A copy of a template on a canvas, started; its T. Throws when there is none.
  template <class T>
  T& Open(std::string_view address) {
    Object& opened = OpenObject(address);
    T* found = opened.GetBelow<T>(true);
    if (!found) throw std::runtime_error(std::string(address) + " has no such component");
    return *found;
  }
  Object& OpenObject(std::string_view address);

  // What a player sees, by the rules of Sight.
  Object& Find(std::string_view name);
  Object& FindText(std::string_view words);
  bool Sees(std::string_view name);
  bool Shows(std::string_view words);  // as a part of any text

  // One after the other, frames included.
  void Tap(std::string_view name) { Tap(Find(name)); }
  void Tap(Object& object);
  void TapAt(Vec2 pixels);
  void TryTap(std::string_view name) { TapAt(PixelsOf(Find(name))); }  // whatever is there: for what must stay blocked
  void Drag(Vec2 from, Vec2 to, int frames = 10);
  void PressKey(Key key);
  void Type(std::string text);
  Vec2 PixelsOf(const Object& object);  // the middle of what is seen of it

  // These act in the next step.
  void Press(Vec2 at, int finger = 0);
  void Move(Vec2 to, int finger = 0);
  void Release(int finger = 0);
  void Cancel(int finger = 0);

  void Step(double seconds = 1.0 / 60);  // one frame
  void Wait(double seconds);             // many
  void Skip(double seconds);             // the clocks jump, as after the machine's sleep
  bool WaitUntil(std::function<bool()> check, double atMostSeconds = 10);

  Event<> betweenFrames;  // after each of them

  void Focus(bool gained);
  void Pause(bool paused);
  void Resize(IVec2 size, std::optional<Area> safeArea = {});
  void SetUtc(std::int64_t milliseconds);

  // Loads in an order of the driver's choice.
  void HoldLoads(bool hold);
  void FinishLoad(std::string_view address, bool succeed = true);

  // All since the last call. Among the warnings are the pictures and terms that code has asked for in vain.
  std::vector<std::string> TakeErrors();
  std::vector<std::string> TakeWarnings();
  std::vector<std::string> TakeLinks();

  // Both need Drawing::Offscreen.
  Picture Screenshot();
  // A layout by itself, whether or not its code exists: only the engine's components live, a hidden root and empty
  // labels show, and lists have some rows. Its faults are errors in the log.
  Picture Look(std::string_view address, IVec2 size = {1080, 1920});

 protected:
  void End();  // of the engine, so that what it logs on its way out can still be taken

 private:
  void AdvanceClock(double seconds);

  struct State;
  std::unique_ptr<State> m_state;
};

}  // namespace engine
