#pragma once
// Small components through which steps reach a screen. Those that only layouts name stand in the .cpp.

#include "client/app/content/addressable_asset.h"
#include "client/engine.h"
#include "client/ui/common/ui_element.h"
#include "client/ui/controls/buttons.h"

namespace Kalvon::ZarnVorda {

class ZarnSliderBar;

// How far the player has come, and what he will get.
class ZarnTutorialProgressWindow : public UIElement {
 public:
  static constexpr char kTitleAsArgCommandDisable[] = "DISABLE";

  void Describe(engine::Fields& fields) override;

  // With the title above it fades out, after as many milliseconds as the subtitle says, and reports that.
  void Build(const std::string& title, const std::string& subTitle, float percentage, const std::string& label,
             const std::string& reward);
  using UIElement::Highlight;
  void Highlight(bool highlighted) override;

 private:
  void OnStart() override;
  void FadeOutAfter(float seconds);

  Ref<CanvasGroup> m_root;
  Ref<Text> m_title, m_subTitle;
  Ref<ZarnSliderBar> m_slider;
  Ref<Image> m_rewardIcon;
  Ref<Object> m_completedVFX;  // plays when it is switched on
  std::string m_tutorialProgressDisableEvent = "TutorialProgressCompleted";
  int m_highlightedSortingOrder = 1;
  Ref<engine::Canvas> m_canvas;
  AddressableAsset<Sprite> m_chestSprite;
  static const bool s_known;
};

// Beside a button that a step presses for the player, or a group that it locks.
class ZarnTutorialButtonClicker : public UIElement {
  DECLARE_FIELDS();

 public:
  void Click();
  void SetInterative(bool interactable);
  using UIElement::Enable;
  void Enable(const std::string& component, bool enable) override;  // a child's number, name or path
};

// For developers: several taps end the running tutorial.
class SkipTutorialButton : public MultipleClickButton {
  DECLARE_FIELDS();

 public:
  static inline bool TutorialWasSkipped = false;

 private:
  void OnStart() override;
  void OnFrame() override;
  void InvokeAction() override;

  std::vector<Ref<Object>> m_objectsToDestroyOnSkip;
};

}  // namespace Kalvon::ZarnVorda
