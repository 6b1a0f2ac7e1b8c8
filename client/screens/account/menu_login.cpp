/*
 * Wires and lights the main menu's sign-in toggles, at once if the menu component exists and again
 * whenever one is created, until the menu state exits.
 */
#include "client/screens/account/menu_login.h"

#include "sdk/core/menu_state.h"

namespace Kalvon::ZarnVorda {

ZarnMenuLoginView::ZarnMenuLoginView(SDK::MenuState& state) {
  auto wire = [](ZarnMenuLogin& menuLogin) {
    SetupLoginButtons(menuLogin);
    base::Detach(CheckConnectProviderState(menuLogin));
  };
  if (ZarnMenuLogin* menuLogin = ZarnMenuLogin::Instance()) wire(*menuLogin);
  ZarnMenuLogin::EventCreated.Add(*this, wire);
  state.EventOnExitState.Add(*this, [this] { EndLifetime(); });
}

DEFINE_FIELDS(ZarnMenuLogin, MonoSingleton, m_facebookToggle, m_googleToggle, m_appleToggle, m_kalvonToggle);

}  // namespace Kalvon::ZarnVorda
