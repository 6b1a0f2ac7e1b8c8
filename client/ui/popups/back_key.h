#pragma once
// Whoever closes several windows by pressing the back key on and on does not mean to leave the place below them too.

#include "client/engine.h"
#include "platform/engine/input/input.h"

namespace Kalvon::ZarnVorda {

class BackKeyPresses {
 public:
  // To be asked in every frame: whether the key went down, and had not just done so before.
  bool BeginAnew(engine::Key key = engine::Key::Escape) {
    constexpr double kPause = 0.5;
    if (!engine::KeyWentDown(key)) return false;
    const double now = engine::Time().realTime;
    return now - std::exchange(m_last, now) >= kPause;
  }

 private:
  double m_last = 0;
};

}  // namespace Kalvon::ZarnVorda
