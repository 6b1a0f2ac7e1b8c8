/*
 * Fills and shows a dialog with one or two buttons, written once as a template for both dialog
 * classes. Show stores the actions and texts before it turns on the background and the visuals.
 * The buttons are wired once, at awake, and look up the stored actions at the time of the tap.
 */
#include "client/ui/popups/dialog.h"

#include "client/ui/common/views.h"

namespace Kalvon::ZarnVorda {

template <class Self>
void DialogOf<Self>::Describe(engine::Fields& fields) {
  MonoSingleton<Self>::Describe(fields);
  fields(
      "m_visuals, m_leftButton, m_rightButton, m_closeButton, m_title, m_description, m_leftButtonLabel, "
      "m_rightButtonLabel",
      m_visuals, m_leftButton, m_rightButton, m_closeButton, m_title, m_description, m_leftButtonLabel,
      m_rightButtonLabel);
}

template <class Self>
void DialogOf<Self>::OnSingletonAwake() {
  for (const Ref<Button>& button : {m_leftButton, m_rightButton, m_closeButton}) {
    // Hiding is added before the actions, so that, with taps handled in that order, an action can
    // open the next dialog without having it closed again.
    OnTap(button, *this, [this] { Hide(); });
  }
  OnTap(m_leftButton, *this, [this] { RunIfSet(m_leftAction); });
  OnTap(m_rightButton, *this, [this] { RunIfSet(m_rightAction); });
  Hide();
}

template <class Self>
void DialogOf<Self>::Show(std::string_view title, std::string_view description, std::string_view leftButtonLabel,
                          std::string_view rightButtonLabel, std::function<void()> leftButtonAction,
                          std::function<void()> rightButtonAction) {
  m_leftAction = std::move(leftButtonAction);
  m_rightAction = std::move(rightButtonAction);
  m_description->text = description;
  m_title->text = title;
  m_leftButtonLabel->text = leftButtonLabel;
  m_rightButtonLabel->text = rightButtonLabel;
  m_leftButton->SetActive(true);
  m_rightButton->SetActive(true);
  Background().SetActive(true);
  m_visuals->SetActive(true);
}

template <class Self>
void DialogOf<Self>::Show(std::string_view title, std::string_view description, std::string_view buttonLabel,
                          std::function<void()> buttonAction) {
  Show(title, description, buttonLabel, "", std::move(buttonAction), nullptr);
  // Must follow the full Show, which turns both buttons on.
  m_rightButton->SetActive(false);
}

template <class Self>
void DialogOf<Self>::Hide() {
  m_visuals->SetActive(false);
  Background().SetActive(false);
}

// The template's bodies stand in this file, so each dialog class needs a line here to be linked.
template class DialogOf<DialogUI>;
template class DialogOf<ZarnDialogUI>;

DEFINE_FIELDS(ZarnDialogUI, DialogOf<ZarnDialogUI>, m_fadeBackground);

void ZarnDialogUI::OnSingletonAwake() {
  DialogOf::OnSingletonAwake();
  // Closes the dialog without running either action.
  m_fadeBackground->OnPointerUpAction.Add(*this, [this] { Hide(); });
}

DEFINE_FIELDS(DialogUI, DialogOf<DialogUI>, m_background);

}  // namespace Kalvon::ZarnVorda
