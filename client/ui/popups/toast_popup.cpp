/*
 * Puts a toast's message in its label and plays the reveal state; the next toast can come once the
 * animator is in its idle state.
 */
#include "client/ui/popups/toast_popup.h"

#include "sdk/liveops/notifications/toaster.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ToastPopupUI, ToastPopupBase, m_message, m_animator, m_revealState, m_idleState);

void ToastPopupUI::ShowToast(const SDK::ToastData& toastData) {
  m_message->text = toastData.message;
  m_animator->Play(m_revealState);
}

DEFINE_FIELDS(ToastPopupBase, Component);

}  // namespace Kalvon::ZarnVorda
