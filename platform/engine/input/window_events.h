#pragma once
// What the window tells the engine, or a test in its place. All of it takes effect at the start of the next frame, in
// the order in which it came. For the engine's own use.

#include <optional>
#include <string>
#include <vector>

#include "platform/engine/input/input.h"

namespace engine {

// Modules that read the window's events run before this order, so that their news count in the same frame.
constexpr int kInputOrder = 100;

struct KeyModifiers {
  bool shift = false, control = false;
};

namespace WindowEvents {
void Resized(IVec2 pixels, std::optional<Area> safeArea = {});  // without one the whole window is safe
void Focused(bool gained);                                      // a loss cancels all touches
void Paused(bool paused);                                       // minimised, restored
void KeyDown(Key key, KeyModifiers modifiers = {}, bool repeated = false);
void Typed(std::string text);
void Touched(int finger, TouchPhase phase, Vec2 position);  // the left mouse button is finger 0
void PointerMoved(Vec2 position);                           // a mouse without a pressed button
void Wheel(Vec2 notches);                                   // up and right are positive; at the last known position
}  // namespace WindowEvents

// One pressed key or a piece of typed text, for what has the keyboard's focus.
struct Stroke {
  Key key{};
  std::string text;  // typed; then key is 0
  KeyModifiers modifiers;
};
const std::vector<Stroke>& Strokes();  // of this frame, in order
void SwallowKeys();                    // KeyWentDown is false for the rest of the frame
Vec2 WheelNotches();                   // of this frame
bool WantsTextInput();                 // a text input has the focus: the window lets the system's keyboard appear
void SetWantsTextInput(bool wants);

}  // namespace engine
