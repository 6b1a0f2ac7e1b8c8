// The small views around the loading screen. Only layouts name them.

#include "client/app/core/app_core.h"

namespace Kalvon::ZarnVorda {

class SplashUI : public Component {
  FIELDS(SplashUI, Component, m_duration);

  void OnStart() override {
    // Only the object is switched off; it isn't destroyed, so references to it hold after the
    // splash has gone.
    engine::After(*this, m_duration, [this] { SetActive(false); });
  }

  float m_duration = 0;
};

class SplashScreenUI : public Component {
  FIELDS(SplashScreenUI, Component, m_playButton, &SplashScreenUI::LoadMainMenu);

  void OnStart() override {
    m_playButton->clicked.Add(*this, [this] { LoadMainMenu(); });
  }
  // Detached: the click returns at once, and nothing here waits for the scene to load.
  void LoadMainMenu() { base::Detach(UnityCore::Instance()->LoadMainMenuScene()); }

  Ref<Button> m_playButton;
};

// Pulses the pieces below it, one after the other, for ever.
class ZarnLoadingAnimation : public Component {
  FIELDS(ZarnLoadingAnimation, Component, m_pulseScale, m_pulseDuration, m_pulseEase);

  void OnWake() override {
    engine::Sequence pulses(*this);
    for (Rect* piece : GetObject().GetAllBelow<Rect>()) {
      // The search can return this component's own rect too. Pulsing that would scale all the
      // pieces together.
      if (piece == GetRect()) continue;
      Object& object = piece->GetObject();
      pulses.Append(engine::ScaleTo(object, m_pulseScale, m_pulseDuration).SetEase(m_pulseEase));
      // The scale to return to is read while the sequence is being built, before any piece has
      // grown. With the defaults a piece takes 0.05 up and 0.05 down, so five pieces make a round
      // of 0.5.
      pulses.Append(engine::ScaleTo(object, object.LocalScale(), m_pulseDuration));
    }
    pulses.Loops(-1).RealTime();
  }

  Vec3 m_pulseScale{1.5f};
  float m_pulseDuration = 0.05f;
  engine::Ease m_pulseEase = engine::Ease::OutQuad;
};

}  // namespace Kalvon::ZarnVorda
