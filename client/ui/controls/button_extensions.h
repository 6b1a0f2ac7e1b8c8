#pragma once
// The feel of a button: it gives way under the finger, swells at the click, and sounds.

#include "client/engine.h"
#include "client/ui/sound/sound_manager.h"

namespace Kalvon::ZarnVorda {

class ButtonExtensions : public Component,
                         public engine::IPointerDown,
                         public engine::IPointerUp,
                         public engine::IPointerEnter,
                         public engine::IPointerExit,
                         public engine::IPointerClick {
  DECLARE_FIELDS();

 public:
  enum class AnimationMode { Scale, Curve };

  bool IsInteractable() const;
  Text* MainText() const { return m_mainText.Get(); }

  engine::LayoutEvent<> onClick;  // also when the button's own click has just made it not interactable

  void OnPointerDown(const engine::PointerEvent&) override;
  void OnPointerUp(const engine::PointerEvent&) override;
  void OnPointerEnter(const engine::PointerEvent&) override;
  void OnPointerExit(const engine::PointerEvent&) override;
  void OnPointerClick(const engine::PointerEvent&) override;

 private:
  void OnWake() override;
  void OnDisable() override;
  void SetScaleFactor(float factor);
  void Animate(float scale, float seconds, const engine::Curve& curve);
  Routine ScaleTo(float scale, float seconds);
  Routine PlayCurve(const engine::Curve& curve);
  Routine ClickAnimation();

  Ref<Object> m_visuals;
  Ref<Text> m_mainText;
  WWiseManager::UiSounds m_eventAudioName = WWiseManager::UiSounds::UINavButton;
  bool m_animate = true, m_animateOnNotInteractable = false;
  AnimationMode m_animMode = AnimationMode::Scale;
  float m_minScale = 0.95f, m_maxScale = 1.1f;
  engine::Curve m_onClickAnimation, m_onTouchDownAnimation, m_onTouchUpAnimation;  // scale factor over seconds

  float m_visualsScaleFactor = 1;
  Vec3 m_visualsInitialScale{1};
  bool m_onClickAction = false;  // the click animation runs
  bool m_wasInteractable = false, m_onPointerWasDown = false;
};

// Once in the game: the tap sound of all controls that have no ButtonExtensions to name one.
class DefaultTapSound : public Component {
  DECLARE_FIELDS();

  void OnFrame() override;

  WWiseManager::UiSounds m_sound = WWiseManager::UiSounds::UINavButton;
  std::optional<Vec2> m_pressedAt;
};

}  // namespace Kalvon::ZarnVorda
