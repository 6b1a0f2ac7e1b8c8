/*
 * Shows one message at a time, in a popup that can be coloured and shown without its close button,
 * or in a plainer one. Show fills the text, turns the root on and keeps the caller's action; the
 * close button leads to Hide, which turns the root off and runs that action. The first popup also
 * takes the focus from a text input and gives it back on Hide.
 */
#include "client/ui/popups/response_popup.h"

#include "client/ui/common/views.h"
#include "platform/engine/ui/text_input.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ResponsePopup, MonoSingleton, m_visualRoot, m_closeResponsePopupButton, m_messageText);

void ResponsePopup::OnStart() {
  OnTap(m_closeResponsePopupButton, *this, [this] { Hide(); });
  m_visualRoot->SetFirst();
}

void ResponsePopup::Show(std::string_view message, std::function<void()> closeAction) {
  // The remembered field changes only when an input has the focus, so a second Show with nothing
  // focused keeps the field of the first.
  if (engine::TextInput* field = engine::FocusedInput()) {
    m_fieldBelow = field;
    field->Unfocus();
  }
  SetMessage(message);
  m_visualRoot->SetActive(true);
  // An empty action replaces the former one too.
  m_closeAction = std::move(closeAction);
}

void ResponsePopup::Hide() {
  m_visualRoot->SetActive(false);
  // Taken out of the member first, so a second Hide does not focus the field again.
  if (const Ref<engine::TextInput> field = std::exchange(m_fieldBelow, nullptr)) field->Focus();
  RunIfSet(m_closeAction);
}

void ResponsePopup::SetMessage(std::string_view message, Colour colour, bool activeButtonClose) {
  m_messageText->text = base::Trim(message);
  m_messageText->colour = colour;
  m_closeResponsePopupButton->SetActive(activeButtonClose);
}

void ResponsePopup::SetMessage(std::string_view message, bool activeButtonClose) {
  SetMessage(message, kNormalColour, activeButtonClose);
}

void TellPlayer(std::string_view message, bool canClose) {
  // The bool picks the Show overload that takes exactly a bool: it shows the message first, then
  // sets it again with the close button on or off. Without a popup the message is dropped.
  if (ResponsePopup* popup = ResponsePopup::Instance()) popup->Show(message, canClose);
}

DEFINE_FIELDS(ZarnResponsePopup, ResponsePopup, m_button);

void ZarnResponsePopup::SetMessage(std::string_view message, Colour colour, bool activeButtonClose) {
  ResponsePopup::SetMessage(message, colour, activeButtonClose);
  SetShown(m_button, activeButtonClose);
}

DEFINE_FIELDS(SimpleOkPopUp, MonoSingleton, m_visualRoot, m_closeResponsePopupButton, m_messageText,
              &SimpleOkPopUp::Dismiss);

void SimpleOkPopUp::OnStart() {
  OnTap(m_closeResponsePopupButton, *this, [this] { Hide(); });
}

void SimpleOkPopUp::Show(std::string_view message, std::function<void()> onClickAction) {
  m_visualRoot->SetEnabled(true);
  m_messageText->text = base::Trim(message);
  m_OnClickAction = std::move(onClickAction);
}

void SimpleOkPopUp::Dismiss() {
  // Cleared first, because Hide would run it.
  m_OnClickAction = nullptr;
  Hide();
}

void SimpleOkPopUp::Hide() {
  m_visualRoot->SetEnabled(false);
  // Emptied before it runs, so an action that calls Show does not lose the new action it sets.
  RunIfSet(std::exchange(m_OnClickAction, nullptr));
}

}  // namespace Kalvon::ZarnVorda
