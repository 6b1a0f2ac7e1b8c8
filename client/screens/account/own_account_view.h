#pragma once
// While the SDK is in its LoginState: leads the player through the account panel. He secures this account with an
// e-mail address, goes to the account of one, or logs out. Closing any screen leaves the state.

#include "client/screens/account/account_panel.h"

namespace Kalvon::SDK {
struct CloudScriptResult;
class LoginState;
enum class ResponseCode : std::int32_t;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

class KalvonIDConnect;

class LoginSettingsView : public base::Lifetime {
 public:
  explicit LoginSettingsView(SDK::LoginState& state);
  ~LoginSettingsView() { EndLifetime(); }

 private:
  using Screen = LoginSetting::Screen;
  enum class KalvonIDProcessEnum { NONE, LOGIN, REGISTER };
  struct KalvonIDProcess {
    KalvonIDProcessEnum process = KalvonIDProcessEnum::NONE;
    std::string email;        // to which the code went
    bool isVerified = false;  // the code for registering it was right
  };

  void OnEnter();
  void OnExit();
  Task<> RunAlone(Task<> (LoginSettingsView::*request)(), Screen screen);

  Task<> OnRequestLogin();
  Task<> OnRequestRegister();
  Task<> OnRequestVerifyValidationCode();
  Task<> OfferEmailAccount();
  Task<> SecureThisAccount();
  Task<> OnLogoutButton();
  // Of the listed refusals the screen shows the server's words, of the others nothing.
  bool IsAccepted(const SDK::CloudScriptResult& result, Screen screen, std::initializer_list<SDK::ResponseCode> told);

  SDK::LoginState& m_state;
  Ref<LoginSetting> m_loginUI;
  std::shared_ptr<KalvonIDConnect> m_connect;
  KalvonIDProcess kalvonIDProcess;
  bool m_requestRuns = false;
};

}  // namespace Kalvon::ZarnVorda
