#pragma once
// Two views of the sign-in screens. What their buttons do is the settings view's.

#include "client/screens/account/login_provider.h"
#include "client/ui/popups/popup_ui.h"

namespace Kalvon::SDK {
class CoreState;
}

namespace Kalvon::ZarnVorda {

enum class LoginService { Facebook, Google, Apple, Undefined };

// Names the service that the present account is linked to; on the conflict screen that is the other account.
class ZarnLoginConflictPopup : public Component {
  DECLARE_FIELDS();

  void OnStart() override;
  void OnEnable() override { base::Detach(GetCurrentLoginService()); }
  Task<> GetCurrentLoginService();
  void OnUpdateLocalization();

  Ref<Text> m_conflickMessageTop, m_conflickMessageBottom;
  LoginService m_currentLoginServcie = LoginService::Undefined;
};

// The four ways of signing in, on the welcome popup.
class ZarnLoginPopup : public PopupUI, public ILoginProvider {
  DECLARE_FIELDS();

 public:
  void OnAuthenticationResult(const AutheticationResult& result) override;  // a link closes the welcome popup

 private:
  void OnStart() override;

  std::shared_ptr<SDK::CoreState> m_settings;  // never entered: it is its view that works the toggles
};

}  // namespace Kalvon::ZarnVorda
