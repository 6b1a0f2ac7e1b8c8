#pragma once
// The message that goes with a reward, and the element by which the tutorial knows that a reward is on the screen.

#include "client/app/core/singleton.h"
#include "client/ui/common/ui_element.h"

namespace Kalvon::ZarnVorda {

class RewardPopupUI : public MonoSingleton<RewardPopupUI> {
  DECLARE_FIELDS();

 public:
  // Texts, not terms. With an event the popup stays, its button disabled, until the caller hides it. While it is shown
  // a second call is only a warning.
  void Show(std::string_view title, std::string_view content, std::string_view buttonLabel,
            std::function<void()> buttonEvent);
  void Show(std::string_view title, std::string_view content, std::string_view rewardAssetName,
            std::string_view buttonLabel, std::function<void()> buttonEvent);  // with the picture of that chest
  void Hide();
  bool IsBeingShown() const { return mTransformRoot->ActiveSelf(); }

 private:
  void OnSingletonAwake() override;

  Ref<Text> mTitle, mContent, mButtonLabel;
  Ref<Image> mImage;
  Ref<Button> mActionButton, mCloseButton;
  Ref<Object> mTransformRoot;
  base::Subscription m_action;
};

// Registered only from Open to Close.
class ZarnRewardsPopUp : public UIElement {
  DECLARE_FIELDS();

 public:
  void Open();
  void Close() override;

 private:
  void OnStart() override {}
  void OnDestroy() override { Close(); }

  bool m_isOpen = false;
};

}  // namespace Kalvon::ZarnVorda
