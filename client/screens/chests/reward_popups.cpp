/*
 * Shows one message at a time with a single action, and registers an element for as long as a
 * reward is open. The popup's state is whether its root is active; the element keeps a flag that
 * makes repeated calls to Open or Close harmless.
 */
#include "client/screens/chests/reward_popups.h"

#include "client/screens/cards/card_utils.h"
#include "client/ui/common/views.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(RewardPopupUI, MonoSingleton, mTitle, mContent, mButtonLabel, mImage, mActionButton, mCloseButton,
              mTransformRoot);

void RewardPopupUI::OnSingletonAwake() {
  OnTap(mCloseButton, *this, [this] { Hide(); });
}

void RewardPopupUI::Show(std::string_view title, std::string_view content, std::string_view buttonLabel,
                         std::function<void()> buttonEvent) {
  Show(title, content, "", buttonLabel, std::move(buttonEvent));
}

void RewardPopupUI::Show(std::string_view title, std::string_view content, std::string_view rewardAssetName,
                         std::string_view buttonLabel, std::function<void()> buttonEvent) {
  if (IsBeingShown()) return Logger::LogWarning("RewardPopupUI is already being shown!");
  mTransformRoot->SetActive(true);
  mImage->sprite = CardsUtils::GetChestSprite(rewardAssetName);
  mImage->SetActive(!rewardAssetName.empty());
  mTitle->text = title;
  mContent->text = content;
  mButtonLabel->text = buttonLabel;
  mActionButton->interactable = true;
  m_action = mActionButton->clicked.Add([this, buttonEvent] {
    // Disabled before the event runs, because the event may itself call Hide, which enables the
    // button again.
    mActionButton->interactable = false;
    buttonEvent ? RunIfSet(buttonEvent) : Hide();
  });
}

void RewardPopupUI::Hide() {
  // Ends the subscription of this message, so its event cannot answer a tap on the next one.
  m_action.End();
  mActionButton->interactable = true;
  mTransformRoot->SetActive(false);
}

DEFINE_FIELDS(ZarnRewardsPopUp, UIElement);

void ZarnRewardsPopUp::Open() {
  if (!std::exchange(m_isOpen, true)) UIElement::OnStart();
}

void ZarnRewardsPopUp::Close() {
  // The flag is cleared first and the base is named outright: a virtual call would lead back to
  // Close, find the flag cleared and never reach the base.
  if (std::exchange(m_isOpen, false)) UIElement::OnDestroy();
}

}  // namespace Kalvon::ZarnVorda
