/*
 * Fills in the texts of the message popups and shows or closes them by switching m_visualRoot on
 * or off. Close buttons are wired in OnStart, and both lead to the virtual Close.
 */
#include "client/ui/popups/plain_popups.h"

#include "client/ui/common/views.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(MessagePopUpElement, UIElement, m_visualRoot, m_closeResponsePopupButton, m_messageText);

void MessagePopUpElement::OnStart() {
  OnTap(m_closeResponsePopupButton, *this, [this] { Close(); });
  m_visualRoot->SetFirst();
}

void MessagePopUpElement::Close() {
  m_visualRoot->SetActive(false);
  UIElement::Close();
}

DEFINE_FIELDS(UIPopUp, MessagePopUpElement, m_title);

void UIPopUp::Show(std::string_view title, std::string_view message) {
  SetMessage(message);
  SetTitle(title);
  m_visualRoot->SetActive(true);
}

DEFINE_FIELDS(UISimplePopUp, MessagePopUpElement, m_closeResponsePopupButtonWithText, m_buttonText);

void UISimplePopUp::OnStart() {
  // The base wires the plain close button, which still serves when no label is given.
  MessagePopUpElement::OnStart();
  OnTap(m_closeResponsePopupButtonWithText, *this, [this] { Close(); });
}

void UISimplePopUp::Show(std::string_view message, std::optional<std::string_view> buttonText) {
  // Without a text, or without a labelled button to put it on, the plain button stays, so one way
  // to close remains.
  const bool labelled = buttonText && m_closeResponsePopupButtonWithText;
  m_closeResponsePopupButton->SetActive(!labelled);
  SetShown(m_closeResponsePopupButtonWithText, labelled);
  if (labelled) SetText(m_buttonText, base::Trim(*buttonText));
  SetMessage(message);
  m_visualRoot->SetActive(true);
}

}  // namespace Kalvon::ZarnVorda
