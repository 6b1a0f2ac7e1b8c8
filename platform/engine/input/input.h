#pragma once
// Touches, keys and the screen as they are in this frame.

#include <optional>

#include "platform/engine/core/maths.h"

namespace engine {

enum class TouchPhase { Began, Moved, Stationary, Ended, Cancelled };

struct Touch {
  int finger = 0;    // the left mouse button is finger 0
  Vec2 position{0};  // pixels from the bottom left
  TouchPhase phase = TouchPhase::Began;
};
int TouchCount();
Touch GetTouch(int index);  // in the order of their fingers
std::optional<Touch> TouchOf(int finger);

// Letters and digits have the codes of their small ASCII characters.
enum class Key {
  Backspace = 8,
  Tab = 9,
  Return = 13,
  Escape = 27,
  Digit0 = 48,
  A = 97,
  C = 99,
  V = 118,
  X = 120,
  Delete = 127,
  Up = 273,
  Down = 274,
  Right = 275,
  Left = 276,
  Home = 278,
  End = 279,
  F1 = 282,
  F2 = 283,
  F12 = 293,
};
bool KeyWentDown(Key key);  // during the frame of the press; the phone's back key and Escape are one
bool MouseWentDown();       // the left button, during the frame of the press
Vec2 PointerPosition();     // last known

struct Screen {
  static int Width();
  static int Height();
  static Area SafeArea();

  enum class Orientation { Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight, Auto };
  static Orientation Current();                         // portrait when higher than wide
  static void SetOrientation(Orientation orientation);  // both without effect: a window's user gives it its form
  static void Allow(Orientation orientation, bool allowed);
  static int SleepTimeout();
  static void SetSleepTimeout(int seconds);  // -1: never sleeps
};

}  // namespace engine
