/*
 * Gathers the window's events into the input of one frame: touches, strokes, pressed keys, pointer
 * and wheel. In each WindowEvents step the module first ages or drops what the last frame left,
 * then reads the events that had to wait, and then the new ones. The free functions answer from
 * that state until the next such step. They go through g_input without a test, so the module must
 * exist before they are called.
 */
#include "platform/engine/input/input.h"

#include <SDL2/SDL_keycode.h>

#include <algorithm>

#include "platform/engine/core/module.h"
#include "platform/engine/draw/window.h"
#include "platform/engine/input/keyboard.h"

namespace engine {
namespace {

Key KeyOf(int code) {
  static constexpr std::pair<int, Key> kOther[] = {
      {SDLK_AC_BACK, Key::Escape}, {SDLK_KP_ENTER, Key::Return}, {SDLK_UP, Key::Up},     {SDLK_DOWN, Key::Down},
      {SDLK_LEFT, Key::Left},      {SDLK_RIGHT, Key::Right},     {SDLK_HOME, Key::Home}, {SDLK_END, Key::End},
  };
  for (const auto& [other, key] : kOther) {
    if (other == code) return key;
  }
  // The twelve keys are consecutive on both sides, so the distance carries over: SDLK_F5 lies 4
  // after SDLK_F1 and becomes 282 + 4 = 286.
  if (code >= SDLK_F1 && code <= SDLK_F12) return static_cast<Key>(static_cast<int>(Key::F1) + code - SDLK_F1);
  // Letters and digits have the same codes on both sides. Other keys keep their number too, so a
  // Key can hold a value that the enum does not name.
  return static_cast<Key>(code);
}

struct InputState {
  // Sorted, with each finger at most once. The binary search in ReadTouch and the look at the
  // front in MouseWentDown rely on it.
  std::vector<Touch> touches;        // by finger
  std::vector<WindowEvent> waiting;  // touches that are one step ahead of the frames
  std::vector<Stroke> strokes;
  std::vector<Key> pressed;
  Vec2 pointer{0}, wheel{0};
  int sleepTimeout = 0;
};

class InputModule;
InputModule* g_input = nullptr;

class InputModule : public Module {
 public:
  InputModule() { g_input = this; }
  ~InputModule() override { g_input = nullptr; }

  void Run(FrameStep step) override {
    if (step != FrameStep::WindowEvents) return;
    state.strokes.clear();
    state.pressed.clear();
    state.wheel = Vec2(0);
    // Ended and Cancelled stand last in TouchPhase, so this comparison finds both; reordering the
    // enum would break it.
    std::erase_if(state.touches, [](const Touch& touch) { return touch.phase >= TouchPhase::Ended; });
    for (Touch& touch : state.touches) touch.phase = TouchPhase::Stationary;

    // Emptied before the reading, because ReadTouch may put events back into it. The older events
    // go first, so that a release never overtakes its press.
    std::vector<WindowEvent> events = std::exchange(state.waiting, {});
    events.insert(events.end(), Window::Events().begin(), Window::Events().end());
    for (const WindowEvent& event : events) Read(event);
  }

  InputState state;

 private:
  void Read(const WindowEvent& event) {
    using Kind = WindowEvent::Kind;
    switch (event.kind) {
      case Kind::Press:
      case Kind::Move:
      case Kind::Release:
      case Kind::Cancel:
        return ReadTouch(event);
      case Kind::Wheel:
        state.wheel += event.position;
        return;
      case Kind::KeyDown:
        state.strokes.push_back(
            {.key = KeyOf(event.key), .shift = event.shift, .control = event.control, .repeated = event.on});
        // A held key repeats as a stroke, for text editing, but does not count as going down
        // again.
        if (!event.on) state.pressed.push_back(KeyOf(event.key));
        return;
      case Kind::Text:
        state.strokes.push_back({.text = event.text});
        return;
      case Kind::Focus:
        if (event.on) return;
        // A touch that began in this same pass has not been seen by a frame yet and simply
        // vanishes. The others show as Cancelled until the next pass removes them.
        std::erase_if(state.touches, [](const Touch& touch) { return touch.phase == TouchPhase::Began; });
        for (Touch& touch : state.touches) touch.phase = TouchPhase::Cancelled;
        state.waiting.clear();
        return;
      default:
        return;
    }
  }

  // A finger that comes and goes within one frame is still seen to do both: what follows a beginning or an end waits.
  void ReadTouch(const WindowEvent& event) {
    using Kind = WindowEvent::Kind;
    auto touch = std::ranges::lower_bound(state.touches, event.finger, {}, &Touch::finger);
    bool isDown = touch != state.touches.end() && touch->finger == event.finger;
    bool isAhead = isDown && (touch->phase == TouchPhase::Began || touch->phase >= TouchPhase::Ended);
    isAhead |= std::ranges::any_of(state.waiting, [&](auto& each) { return each.finger == event.finger; });
    // Press, release and press of one finger in a single frame take three: the first shows Began,
    // the second Ended, and the third Began again, since the old touch must be removed first.
    if (isAhead) {
      state.waiting.push_back(event);
      return;
    }
    if (event.kind == Kind::Press || event.kind == Kind::Move) state.pointer = event.position;
    if (event.kind == Kind::Press && !isDown) {
      // The place that the search found keeps the list sorted.
      state.touches.insert(touch, {event.finger, event.position, TouchPhase::Began});
    } else if (event.kind == Kind::Move && isDown) {
      if (touch->position != event.position) touch->phase = TouchPhase::Moved;
      touch->position = event.position;
    } else if (isDown) {
      touch->phase = event.kind == Kind::Cancel ? TouchPhase::Cancelled : TouchPhase::Ended;
    }
  }
};

const bool s_inputAdded =
    AddModule(10, [](const Options&) -> std::unique_ptr<Module> { return std::make_unique<InputModule>(); });

}  // namespace

int TouchCount() { return static_cast<int>(g_input->state.touches.size()); }
// An index outside the list throws, a negative one too, as it turns into a huge unsigned number.
Touch GetTouch(int index) { return g_input->state.touches.at(static_cast<std::size_t>(index)); }

std::optional<Touch> TouchOf(int finger) {
  const auto& touches = g_input->state.touches;
  const auto found = std::ranges::find(touches, finger, &Touch::finger);
  return found == touches.end() ? std::nullopt : std::optional(*found);
}

bool KeyWentDown(Key key) { return std::ranges::count(g_input->state.pressed, key) > 0; }
bool MouseWentDown() {
  const auto& touches = g_input->state.touches;
  return !touches.empty() && touches.front().finger == 0 && touches.front().phase == TouchPhase::Began;
}
Vec2 PointerPosition() { return g_input->state.pointer; }

const std::vector<Stroke>& Strokes() { return g_input->state.strokes; }
void SwallowKeys() { g_input->state.pressed.clear(); }
Vec2 WheelNotches() { return g_input->state.wheel; }

int Screen::Width() { return Window::Size().x; }
int Screen::Height() { return Window::Size().y; }
Area Screen::SafeArea() { return Window::SafeArea(); }

Screen::Orientation Screen::Current() {
  // A square window counts as landscape.
  return Height() > Width() ? Orientation::Portrait : Orientation::LandscapeLeft;
}
// A window has the form that its user gives it.
void Screen::SetOrientation(Orientation) {}
void Screen::Allow(Orientation, bool) {}

int Screen::SleepTimeout() { return g_input->state.sleepTimeout; }
void Screen::SetSleepTimeout(int seconds) {
  g_input->state.sleepTimeout = seconds;
  // Only -1 holds the screen saver off; other values are merely remembered.
  Window::HoldScreenSaver(seconds == -1);
}

}  // namespace engine
