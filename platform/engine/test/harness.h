#pragma once
// Drives an engine in a test: taps, waits and looks at what a player would see.
//
//   Harness game;
//   game.Open<ConfirmPopupUI>("popups/ConfirmPopup").Initialized(...);
//   game.Tap("m_okButton");
//   EXPECT_FALSE(game.Shows("Leave?"));
//
// An error in the log that the test does not take fails it. Time passes only in steps, and work on other threads has
// ended before each.

#include <gtest/gtest.h>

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

class Harness {
 public:
  // Without display and sound unless asked; with the shipped data and a profile folder of its own unless named.
  explicit Harness(Options options = {.drawing = Drawing::None, .sound = false});
  ~Harness() {
    for (const std::string& error : End()) ADD_FAILURE() << "In the log: " << error;
  }
  Harness(const Harness&) = delete;

  // A copy of a template on a canvas, started; its T. Throws when there is none.
  template <class T>
  T& Open(std::string_view address) {
    Object& opened = OpenObject(address);
    T* found = opened.GetBelow<T>(true);
    if (!found) throw std::runtime_error(std::string(address) + " has no such component");
    return *found;
  }
  Object& OpenObject(std::string_view address);

  // What a player sees: active objects only. A name may go on with those of children: "Row/m_button".
  Object& Find(std::string_view name);
  bool Shows(std::string_view text);  // as a part of any text

  // One after the other, frames included. A tap on something that lies under something else throws.
  void Tap(std::string_view name) { Tap(Find(name)); }
  void Tap(Object& object);
  void Drag(Vec2 from, Vec2 to, int frames = 10);
  void PressKey(Key key);
  void Type(std::string text);
  Vec2 PixelsOf(const Object& object);  // its middle

  // These act in the next step.
  void Press(Vec2 at, int finger = 0);
  void Move(Vec2 to, int finger = 0);
  void Release(int finger = 0);
  void Cancel(int finger = 0);

  void Step(double seconds = 1.0 / 60);  // one frame
  void Wait(double seconds);             // many
  bool WaitUntil(std::function<bool()> check, double atMostSeconds = 10);

  void Focus(bool gained);
  void Pause(bool paused);
  void Resize(IVec2 size, std::optional<Area> safeArea = {});
  void SetUtc(std::int64_t milliseconds);

  // Loads in an order of the test's choice.
  void HoldLoads(bool hold);
  void FinishLoad(std::string_view address, bool succeed = true);

  std::vector<std::string> TakeErrors();  // both since the last call
  std::vector<std::string> TakeLinks();

  // Both need Drawing::Offscreen.
  Picture Screenshot();
  // A layout by itself, whether or not its code exists: only the engine's components live, a hidden root and empty
  // labels show.
  Picture Look(std::string_view address, IVec2 size = {1080, 1920});

 private:
  std::vector<std::string> End();

  struct State;
  std::shared_ptr<State> m_state;
};

}  // namespace engine
