#pragma once
// A title that fades in, plays its entrance and leaves again. It stands beside its animator,
// whose clips tell it when they end.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class CelebrationBannerVFX : public Component {
  DECLARE_FIELDS();

 public:
  // An action that is left out is the one given last.
  void Show(std::string_view titleKey, std::function<void()> onShowComplete = {}, bool forceAutoHideAfterShow = true,
            std::function<void()> onHideComplete = {});
  void Hide(std::function<void()> onComplete = {});

  void OnShowAnimationFinish();
  void OnHideAnimationFinish();  // also closes it at once

  std::function<void()> OnShowFinish, OnHideFinish;

 private:
  Ref<CanvasGroup> m_root;
  std::vector<Ref<Text>> m_title;
  float m_fadeInDuration = 0.2f, m_autoHideOnShowDelay = 2;
  Ref<engine::Animator> m_animatorController;
  bool m_autoHideOnShowFinish = true;
};

// Gives a canvas a sorting layer of its own, by the layer's number.
class OverrideSortingLayer : public Component {
  DECLARE_FIELDS();

  void OnStart() override { Run(Override()); }
  Routine Override();

  Ref<engine::Canvas> m_canvas;
  int m_sortingLayerId = 0;
  bool m_delayOneFrame = false;
};

}  // namespace Kalvon::ZarnVorda
