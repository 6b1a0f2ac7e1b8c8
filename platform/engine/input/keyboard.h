#pragma once
// The keyboard as a text input sees it: what was typed and pressed in this frame, in order. For the engine's own use.

#include <string>
#include <vector>

#include "platform/engine/input/input.h"

namespace engine {

struct Stroke {
  Key key{};  // 0 for typed text
  std::string text{};
  bool shift = false, control = false;
  bool repeated = false;  // by a key that is held
};
const std::vector<Stroke>& Strokes();
void SwallowKeys();   // KeyWentDown is false for the rest of the frame
Vec2 WheelNotches();  // of this frame; up and right are positive

}  // namespace engine
