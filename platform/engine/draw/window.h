#pragma once
// The window, or what stands in for it without a display, and what happened to it. Touches, keys and typed text are
// handed on to the input module as they come.

#include <optional>
#include <string>
#include <vector>

#include "platform/engine/core/maths.h"

struct SDL_Window;

namespace engine {

struct WindowEvent {
  enum class Kind { Press, Move, Release, Cancel, Wheel, KeyDown, Text, Resize, Focus, Pause, Quit };
  Kind kind = Kind::Press;
  int finger = 0;                       // the left mouse button is finger 0
  Vec2 position{0};                     // pixels from the bottom left; Wheel: notches; Resize: the new size
  int key = 0;                          // KeyDown: a value of Key, or an SDL key code
  bool on = false;                      // Focus: gained; Pause: minimised; KeyDown: repeats itself while held
  bool control = false, shift = false;  // KeyDown: held meanwhile
  std::string text{};                   // Text: what was typed, UTF-8
  std::optional<Area> safeArea{};       // Resize
};

namespace Window {

bool IsMinimised();
IVec2 Size();     // of the picture, in pixels
IVec2 Origin();   // of the picture in the window
Area SafeArea();  // the whole window unless the options name another

// The picture in a window of some size: upright, between 9 : 20 and 3 : 4, and in the middle between black bars.
Area PictureIn(IVec2 window);

// Everything that has happened since the last frame, in order. It stands from the frame's first step on, for modules
// that come after the window's (order 0).
const std::vector<WindowEvent>& Events();

void Post(WindowEvent event);  // arrives with the next frame's events; tests put theirs in here

void Raise();  // also when it is minimised

void HoldScreenSaver(bool hold);
void StartTextInput();  // typed text arrives only between these two
void StopTextInput();
void SetClipboard(const std::string& text);
std::string Clipboard();

SDL_Window* Handle();  // for drawing; null without a window

// In a small one of the system's own, until the player closes it: for a program that cannot open its window.
void TellFailure(const std::string& title, const std::string& text);

}  // namespace Window
}  // namespace engine
