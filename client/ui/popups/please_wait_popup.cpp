#include "client/ui/popups/please_wait_popup.h"

namespace Kalvon::ZarnVorda {

void PleaseWaitPopup::SetVisible(bool visible) {
  if (PleaseWaitPopup* popup = Instance()) visible ? popup->Show() : popup->Hide();
}

PleaseWaitPopup::Scope::Scope() : m_popup(Instance()) {
  if (!m_popup) return;
  ++m_popup->m_scopes;
  m_popup->Show();
}

// A task also ends with its scene, when the popup is on its way out too and no longer the instance.
void PleaseWaitPopup::Scope::End() {
  PleaseWaitPopup* popup = std::exchange(m_popup, nullptr).Get();
  if (popup && popup == Instance() && --popup->m_scopes == 0) popup->Hide();
}

DEFINE_FIELDS(PleaseWaitPopup, MonoSingleton, m_visualRoot);

}  // namespace Kalvon::ZarnVorda
