#pragma once
// Drives an engine in a test: taps, waits and looks at what a player would see.

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/engine/content/content.h"
#include "platform/engine/core/frame.h"
#include "platform/engine/draw/assets.h"
#include "platform/engine/input/input.h"

namespace engine {

class Harness {  // an engine in a test, without display and sound unless asked, with a profile folder of its own
 public:
  explicit Harness(Options = {.drawing = Drawing::None, .sound = false});
  ~Harness();  // an error or exception in the log that TakeErrors did not take fails the test
  template <class T>
  T& Open(std::string_view address);  // a copy of a template on a canvas, started; its T
  Object& Find(std::string_view name);
  bool Shows(std::string_view text);  // what a player sees, so active objects only
  void Tap(std::string_view name);
  void Tap(Object&);
  void Drag(Vec2 from, Vec2 to, int frames = 10);
  void PressKey(Key);
  void Type(std::string text);
  void Press(Vec2, int finger = 0);
  void Move(Vec2, int finger = 0);
  void Release(int finger = 0);
  void Cancel(int finger = 0);  // act in the next Step
  void Step(double seconds = 1.0 / 60);
  void Wait(double seconds);
  bool WaitUntil(std::function<bool()>, double atMostSeconds = 10);  // one frame; many
  void Focus(bool);
  void Pause(bool);
  void Resize(IVec2, std::optional<Area> safeArea = {});
  void SetUtc(std::int64_t milliseconds);
  void HoldLoads(bool);
  void FinishLoad(std::string_view address, bool succeed = true);  // loads in an order of the test's choice
  Picture Screenshot();
  std::vector<std::string> TakeErrors(), TakeLinks();  // since the last call
  Picture Look(std::string_view address,
               IVec2 size = {
                   1080, 1920});  // a layout by itself: only engine components live, hidden roots and empty labels show
};

}  // namespace engine
