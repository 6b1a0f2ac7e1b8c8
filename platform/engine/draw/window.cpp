/*
 * Owns the SDL window and turns SDL's events into the engine's own. Once a frame the module
 * empties SDL's queue into a waiting list, makes that list the frame's events and acts on size,
 * focus, pause and quit; other modules read the rest from Events. The state is shared by the whole
 * process, and without a window events can still be posted by hand. Positions count from the
 * bottom left of the picture, which may be smaller than the window.
 */
#include "platform/engine/draw/window.h"

#include <SDL2/SDL.h>
#include <fmt/core.h>

#include <algorithm>
#include <optional>
#include <stdexcept>

#include "platform/engine/core/world.h"

namespace engine {
namespace {

constexpr IVec2 kLeastWindow{270, 480}, kUsualSize{540, 960};

struct WindowState {
  IVec2 size{0}, origin{0};
  std::optional<Area> safeArea;
  // Two lists, so that what is posted while events are being handled waits for the next frame and
  // leaves the list being walked alone.
  std::vector<WindowEvent> events{}, posted{};
  std::string clipboard{};
  bool isPaused = false;
  SDL_Window* window = nullptr;
  std::vector<SDL_FingerID> fingers{};  // the place in the list is the finger's number
};

WindowState& State() {
  static WindowState state;
  return state;
}

IVec2 WindowPixels() {
  IVec2 size{0};
  SDL_GL_GetDrawableSize(State().window, &size.x, &size.y);
  return size;
}

// SDL counts from the top left of the window.
Vec2 SharesToPixels(float x, float y) { return Vec2(x, 1 - y) * Vec2(WindowPixels()) - Vec2(State().origin); }

// Its units are not pixels on every display.
Vec2 ToPixels(float x, float y) {
  int width = 1, height = 1;
  SDL_GetWindowSize(State().window, &width, &height);
  // In a window of 400 by 800 units with 800 by 1600 pixels, the mouse at (100, 200) has the
  // shares 0.25 and 0.25 and ends at pixel (200, 1200), counted from below.
  return SharesToPixels(x / static_cast<float>(width), y / static_cast<float>(height));
}

// Sets the origin at once but only returns the size. After a resize Handle stores it later in the
// same step, and positions read in between already use the new origin.
Vec2 PlacePicture() {
  const Area picture = Window::PictureIn(WindowPixels());
  State().origin = Vec2(picture.x, picture.y);
  return {picture.width, picture.height};
}

IVec2 SizeOnDesktop() {
  SDL_Rect desktop{};
  if (SDL_GetDisplayUsableBounds(0, &desktop) != 0) return kUsualSize;
  // Nine tenths of the largest 9 : 16 picture that fits, multiplied before dividing to lose less
  // to rounding. A desktop of 1920 by 1040 gives a height of 1040 * 9 / 10 = 936 and a width of
  // 526.
  const int height = std::min(desktop.h, desktop.w * kUsualSize.y / kUsualSize.x) * 9 / 10;
  return {height * kUsualSize.x / kUsualSize.y, height};
}

// A finger keeps its number until it goes; its place, marked -1, is then given to the next new
// one. With A as 0 and B as 1, A lifts and C becomes 0 while B stays 1. A release still returns
// the number it frees.
int NumberOf(SDL_FingerID finger, bool goes) {
  auto& fingers = State().fingers;
  auto found = std::ranges::find(fingers, finger);
  if (found == fingers.end()) found = std::ranges::find(fingers, SDL_FingerID{-1});
  if (found == fingers.end()) found = fingers.insert(found, finger);
  *found = goes ? SDL_FingerID{-1} : finger;
  return static_cast<int>(found - fingers.begin());
}

void Read(const SDL_Event& event) {
  using Kind = WindowEvent::Kind;
  switch (event.type) {
    case SDL_QUIT:
      return Window::Post({.kind = Kind::Quit});
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      if (event.button.button != SDL_BUTTON_LEFT) return;
      return Window::Post(
          {.kind = event.type == SDL_MOUSEBUTTONDOWN ? Kind::Press : Kind::Release,
           .position = ToPixels(static_cast<float>(event.button.x), static_cast<float>(event.button.y))});
    case SDL_MOUSEMOTION:
      return Window::Post(
          {.kind = Kind::Move,
           .position = ToPixels(static_cast<float>(event.motion.x), static_cast<float>(event.motion.y))});
    case SDL_MOUSEWHEEL:
      return Window::Post({.kind = Kind::Wheel, .position = {event.wheel.preciseX, event.wheel.preciseY}});
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: {
      Kind kind = event.type == SDL_FINGERDOWN ? Kind::Press : event.type == SDL_FINGERUP ? Kind::Release : Kind::Move;
      return Window::Post({.kind = kind,
                           .finger = NumberOf(event.tfinger.fingerId, kind == Kind::Release),
                           .position = SharesToPixels(event.tfinger.x, event.tfinger.y)});
    }
    case SDL_KEYDOWN:
      return Window::Post({.kind = Kind::KeyDown,
                           .key = event.key.keysym.sym,
                           .on = event.key.repeat != 0,
                           .control = (event.key.keysym.mod & KMOD_CTRL) != 0,
                           .shift = (event.key.keysym.mod & KMOD_SHIFT) != 0});
    case SDL_TEXTINPUT:
      return Window::Post({.kind = Kind::Text, .text = event.text.text});
    case SDL_WINDOWEVENT:
      switch (event.window.event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED:
          // Carries no safe area, so Handle drops the former one and the whole picture counts.
          return Window::Post({.kind = Kind::Resize, .position = PlacePicture()});
        case SDL_WINDOWEVENT_FOCUS_GAINED:
        case SDL_WINDOWEVENT_FOCUS_LOST:
          return Window::Post({.kind = Kind::Focus, .on = event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED});
        case SDL_WINDOWEVENT_MINIMIZED:
        case SDL_WINDOWEVENT_RESTORED:  // also when a maximised window becomes small
          // Posts only when the state really changes, so a second event of the same kind does not
          // pause twice.
          if (Window::IsMinimised() == State().isPaused) return;
          State().isPaused = !State().isPaused;
          return Window::Post({.kind = Kind::Pause, .on = State().isPaused});
        default:
          return;
      }
    default:
      return;
  }
}

// What concerns the whole program is done here; the rest is for the modules that come after.
void Handle(const WindowEvent& event) {
  switch (event.kind) {
    case WindowEvent::Kind::Resize:
      State().size = glm::max(IVec2(event.position), IVec2(1));
      State().safeArea = event.safeArea;
      return;
    case WindowEvent::Kind::Focus:
      return World::Get().ForEachLive(false, [&](Component& component) { component.OnAppFocus(event.on); });
    case WindowEvent::Kind::Pause:
      return World::Get().ForEachLive(false, [&](Component& component) { component.OnAppPause(event.on); });
    case WindowEvent::Kind::Quit:
      return Quit();
    default:
      return;
  }
}

class WindowModule : public Module {
 public:
  explicit WindowModule(const Options& options) {
    // Replaces the whole state, so no event, finger or clipboard text of an earlier engine in this
    // process is left.
    State() = {.size = options.size == IVec2(0) ? kUsualSize : options.size, .safeArea = options.safeArea};
    if (options.drawing == Drawing::Window) Open(options);
  }
  ~WindowModule() override {
    if (!State().window) return;
    // The window goes before the subsystem that made it, and the null below tells the other
    // functions that there is none.
    SDL_DestroyWindow(State().window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    State().window = nullptr;
  }

  void Run(FrameStep step) override {
    if (step != FrameStep::WindowEvents) return;
    SDL_Event event;
    while (State().window && SDL_PollEvent(&event)) Read(event);
    // Also empties the list when nothing came, so each event stands for one frame. What was posted
    // by hand before this step comes ahead of what SDL had waiting.
    State().events = std::exchange(State().posted, {});
    for (const WindowEvent& each : State().events) Handle(each);
  }

 private:
  static void Open(const Options& options) {
    // Without these two hints SDL could report one touch or click as both finger and mouse, and a
    // press would arrive twice.
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // two players may share a screen
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
      throw std::runtime_error(fmt::format("There is no display to open a window on: {}", SDL_GetError()));
    }
    // What the library falls back to draws where nobody sees it.
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    if (driver == "offscreen" || driver == "dummy") throw std::runtime_error("There is no display to open a window on");
    // The attributes must be set before the window is created, since SDL picks its format by them.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    const IVec2 size = options.size == IVec2(0) ? SizeOnDesktop() : options.size;
    State().window = SDL_CreateWindow("Zarn Vorda", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y,
                                      SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!State().window) throw std::runtime_error(fmt::format("The window cannot be opened: {}", SDL_GetError()));
    SDL_SetWindowMinimumSize(State().window, kLeastWindow.x, kLeastWindow.y);
    // From here on the size is in pixels: on a display with two pixels to a unit, 540 by 960
    // becomes 1080 by 1920.
    State().size = PlacePicture();
    // SDL may begin with text input on, and typed text should wait for StartTextInput.
    SDL_StopTextInput();
  }
};

const bool s_windowAdded = AddModule(
    0, [](const Options& options) -> std::unique_ptr<Module> { return std::make_unique<WindowModule>(options); });

}  // namespace

namespace Window {

bool IsMinimised() { return State().window && (SDL_GetWindowFlags(State().window) & SDL_WINDOW_MINIMIZED) != 0; }
IVec2 Size() { return State().size; }
IVec2 Origin() { return State().origin; }

Area PictureIn(IVec2 window) {
  // A window of 1000 by 1000 gives a picture of 750 by 1000 at (125, 0); one of 450 by 1200 gives
  // 450 by 1000 at (0, 100).
  const IVec2 size(std::min(window.x, window.y * 3 / 4), std::min(window.y, window.x * 20 / 9));
  const Vec2 origin((window - size) / 2);
  return {origin.x, origin.y, static_cast<float>(size.x), static_cast<float>(size.y)};
}

Area SafeArea() {
  return State().safeArea.value_or(Area{0, 0, static_cast<float>(State().size.x), static_cast<float>(State().size.y)});
}

const std::vector<WindowEvent>& Events() { return State().events; }
void Post(WindowEvent event) { State().posted.push_back(std::move(event)); }

void Raise() {
  if (!State().window) return;
  if (IsMinimised()) SDL_RestoreWindow(State().window);  // which would also make a maximised one small
  SDL_RaiseWindow(State().window);
}

void HoldScreenSaver(bool hold) {
  if (State().window) hold ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}
void StartTextInput() {
  if (State().window) SDL_StartTextInput();
}
void StopTextInput() {
  if (State().window) SDL_StopTextInput();
}

void SetClipboard(const std::string& text) {
  State().clipboard = text;
  if (State().window) SDL_SetClipboardText(text.c_str());
}

void TellFailure(const std::string& title, const std::string& text) {
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), nullptr);
}

std::string Clipboard() {
  if (!State().window) return State().clipboard;
  // SDL hands over memory that its own free must give back; the returned string is copied before
  // that happens.
  std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
  return text ? text.get() : "";
}

SDL_Window* Handle() { return State().window; }

}  // namespace Window
}  // namespace engine
