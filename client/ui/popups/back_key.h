#pragma once
// Whoever closes several windows by pressing the back key on and on does not mean to leave the place below them too.

#include "client/engine.h"
#include "platform/engine/input/keyboard.h"

namespace Kalvon::ZarnVorda {

// Also when a text field has taken the key.
inline bool WasStruck(engine::Key key) {
  return std::ranges::any_of(engine::Strokes(),
                             [key](const auto& stroke) { return stroke.key == key && !stroke.repeated; });
}

class BackKeyPresses {
 public:
  // To be asked in every frame: whether the key went down, and had not just done so before.
  bool BeginAnew(engine::Key key = engine::Key::Escape) {
    constexpr double kPause = 0.5;
    if (!WasStruck(key)) return false;
    const double now = engine::Time().realTime;
    return now - std::exchange(m_last, now) >= kPause && engine::KeyWentDown(key);
  }

 private:
  double m_last = engine::Time().realTime;  // perhaps to leave the screen before
};

}  // namespace Kalvon::ZarnVorda
