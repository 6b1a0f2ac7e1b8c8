#pragma once
// Fades of a canvas group.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

// A negative duration means its own. Without a group it does nothing, and no action runs.
class FadeUIElement : public Component {
  DECLARE_FIELDS();

 public:
  struct FadeSetup {
    bool fadeInOnEnable = false, fadeOutOnDisable = false;
  };

  void FadeIn(float initialAlpha = 0, float duration = -1, std::function<void()> onFadeComplete = {});
  void FadeOut(float initialAlpha, float duration = -1, std::function<void()> onFadeComplete = {});
  void FadeOut();  // and then hides its object

  bool FadeInOnEnable() const { return m_fadeInOnEnable; }
  bool FadeOutOnDisable() const { return m_fadeOutOnDisable; }  // a wish to its owner

 private:
  void OnEnable() override;
  void Fade(float from, float to, float duration, std::function<void()> onFadeComplete);

  bool m_fadeInOnEnable = false, m_fadeOutOnDisable = false;
  float m_fadeDuration = 0.2f;
  Ref<CanvasGroup> m_fadeElement;  // left empty: the one on its object
};

class FadeOnStart : public Component {
  DECLARE_FIELDS();

  void OnStart() override;

  float m_from = 0, m_to = 1, m_time = 0.5f;
  engine::Ease m_ease = engine::Ease::Linear;
  Ref<CanvasGroup> m_cg;
};

// Its object is active only while there is something to see.
class FadeImage : public Component {
  DECLARE_FIELDS();

 public:
  void Activate(float fadeInTime);
  void Deactivate(float fadeOutTime);
  void Animate(float fadeInTime, float duration, float fadeOutTime);  // ends one fade-out time before the duration
  void SetAlpha(float alpha) { m_canvasGroup->alpha = alpha; }

 private:
  Routine Fade(float from, float to, float time);
  Routine CDeactivate(float fadeOutTime);
  Routine CAnimate(float fadeInTime, float duration, float fadeOutTime);

  Ref<CanvasGroup> m_canvasGroup;
  engine::RoutineHandle m_fade;
};

// One fade at a time, as a routine of the host: nothing starts while that is inactive.
class CanvasGroupController {
 public:
  CanvasGroupController() = default;
  CanvasGroupController(Ref<CanvasGroup> group, Ref<engine::Component> host) : m_component(group), m_host(host) {}

  CanvasGroup& Component() const { return *m_component; }
  void Toggle(bool enable) { m_component->interactable = m_component->blocksTouches = enable; }
  void LerpAlpha(float alpha, float time, std::function<void()> onFinish = {});

 private:
  Ref<CanvasGroup> m_component;
  Ref<engine::Component> m_host;
  engine::RoutineHandle m_alphaCoroutine;
};

}  // namespace Kalvon::ZarnVorda
