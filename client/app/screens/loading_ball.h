#pragma once
// The small spinner that a screen fades in while it waits for the backend.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class LoadingBall : public Component {
  DECLARE_FIELDS();

 public:
  void FadeIn(float time, bool resetAlphaValue);
  void FadeOut(float time);  // and hides both at the end

 private:
  Ref<CanvasGroup> m_canvasGroup;
  Ref<CanvasGroup> m_background;  // dims what lies behind; may be absent
};

}  // namespace Kalvon::ZarnVorda
