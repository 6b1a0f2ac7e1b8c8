#pragma once
// A ground over the whole menu, for a screen that plays on it.

#include "client/app/core/singleton.h"

namespace Kalvon::ZarnVorda {

class GameMainCanvas : public MonoSingleton<GameMainCanvas> {
  DECLARE_FIELDS();

 public:
  // Without a background the tween does not exist.
  engine::Tween FadeInBackground(float time, float delay) { return FadeBackground(1, time, delay); }
  engine::Tween FadeOutBackground(float time, float delay) { return FadeBackground(0, time, delay); }

 private:
  engine::Tween FadeBackground(float alpha, float time, float delay);

  Ref<CanvasGroup> m_background;
};

}  // namespace Kalvon::ZarnVorda
