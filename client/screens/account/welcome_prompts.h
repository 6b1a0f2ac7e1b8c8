#pragma once
// The two moments at which a player who has not secured his account is invited to.

#include "client/app/services/login_popups.h"
#include "client/screens/account/menu_login.h"
#include "client/ui/popups/tutorial_popups.h"

namespace Kalvon::ZarnVorda {

// When he reaches the level that the game data names. Its toggles show what leads into his account already.
class ZarnWelcomeLogin : public ZarnMenuLogin {
  DECLARE_FIELDS();

  void OnSingletonAwake() override;
  Task<> Invite();

  Ref<ZarnUIPopUp> m_popup;
  Ref<Button> m_maybeLaterButton;
  int m_defaultLoginLevel = 2;
};

// While it exists the account panel and the waiting popup, its siblings, lie in front of it.
class ZarnWelcomePopup : public MonoSingleton<ZarnWelcomePopup> {
  DECLARE_FIELDS();

 public:
  void Show();
  void Close();  // and the settings
  bool IsBeingShown() const { return m_closeButton->ActiveAndEnabled(); }
  ZarnLoginPopup& LoginPopup() const { return *m_loginPopup; }

 private:
  void OnSingletonAwake() override;
  void OnSingletonDestroy() override;

  Ref<ZarnLoginPopup> m_loginPopup;
  Ref<ZarnUIPopUp> m_mainPopup;
  Ref<Button> m_closeButton;
  std::vector<std::pair<Ref<Object>, int>> m_formerPlaces;
};

// Wakes the welcome popup once on a device, for a player who has not secured his account: at the first start after the
// one that has seen the first-run tutorial end.
class WelcomePopupOpener : public Component {
  DECLARE_FIELDS();

  void OnWake() override;
  Task<> Invite();

  Ref<ZarnWelcomePopup> m_popup;  // inactive until then
};

}  // namespace Kalvon::ZarnVorda
