#include "client/ui/popups/toast_popup.h"

#include "sdk/liveops/notifications/toaster.h"

namespace Kalvon::ZarnVorda {

void ToastPopupUI::ShowToast(const SDK::ToastData& toastData) {
  m_message->text = toastData.message;
  m_animator->Play(m_revealState);
}

}  // namespace Kalvon::ZarnVorda
