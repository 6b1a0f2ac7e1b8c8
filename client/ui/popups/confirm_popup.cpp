/*
 * Shows one question at a time and keeps its action until OK is tapped. Initialized fills in the
 * texts and the action before it shows the popup. Cancel and close only hide it, so the stored
 * action stays, unrun, until the next question replaces it.
 */
#include "client/ui/popups/confirm_popup.h"

#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ConfirmPopupUI, MonoSingleton, m_visualRoot, m_okButton, m_cancelButton, m_closeButton, m_messageText,
              m_titleText);

void ConfirmPopupUI::OnSingletonAwake() {
  OnTap(m_okButton, *this, [this] { OnOk(); });
  OnTap(m_cancelButton, *this, [this] { Hide(); });
  OnTap(m_closeButton, *this, [this] { Hide(); });
}

void ConfirmPopupUI::Initialized(std::function<void()> onOkAction, std::string_view title, std::string_view question) {
  m_okButton->SetActive(true);
  m_cancelButton->SetActive(true);
  m_messageText->text = question;
  m_titleText->text = title;
  m_onOkAction = std::move(onOkAction);
  Show();
}

void ConfirmPopupUI::OnOk() {
  RunIfSet(m_onOkAction);
  Hide();
}

DEFINE_FIELDS(ZarnConfirmPopupUI, ConfirmPopupUI, m_confirmButtonText);

// The button must not keep the words of an earlier question.
void ZarnConfirmPopupUI::Initialized(std::function<void()> onOkAction, std::string_view title,
                                     std::string_view question) {
  Initialized(std::move(onOkAction), title, question, ZarnLoc::GetTranslationOrDefault(ZarnLoc::kOk));
}

void ZarnConfirmPopupUI::Initialized(std::function<void()> onOkAction, std::string_view title,
                                     std::string_view question, std::string_view button) {
  // The qualified name matters: an unqualified call with three arguments would reach the override
  // above, which calls this overload again, without end.
  ConfirmPopupUI::Initialized(std::move(onOkAction), title, question);
  m_confirmButtonText->text = button;
}

}  // namespace Kalvon::ZarnVorda
