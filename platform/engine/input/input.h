#pragma once
// Touches, keys and the screen as they are in this frame.

#include "platform/engine/core/maths.h"

namespace engine {

enum class TouchPhase { Began, Moved, Stationary, Ended, Cancelled };
struct Touch {
  int finger = 0;
  Vec2 position;
  TouchPhase phase = TouchPhase::Began;
};  // pixels from the bottom left
int TouchCount();
Touch GetTouch(int index);
enum class Key { Escape = 27, Digit0 = 48, Return = 13, Backspace = 8, F1 = 282, F2 = 283, F12 = 293 };
bool KeyWentDown(Key);
bool MouseWentDown();    // true during the frame of the press; the Android back key and Escape are one
Vec2 PointerPosition();  // last known
struct Screen {
  static int Width(), Height();
  static Area SafeArea();
  enum class Orientation { Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight, Auto };
  static Orientation Current();
  static void SetOrientation(Orientation);
  static void Allow(Orientation, bool);  // stored only
  static int SleepTimeout();
  static void SetSleepTimeout(int seconds);  // -1: never sleeps
};

}  // namespace engine
