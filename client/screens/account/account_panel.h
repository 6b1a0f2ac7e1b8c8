#pragma once
// The six screens of the player's account. The panel has no flow of its own: LoginSettingsView drives the first five,
// and the conflict screen serves the sign-in toggles too.
//
//   connect --> register --> code --> (secured)            logged in
//          '--> login -----> code --> conflict

#include "client/app/core/singleton.h"
#include "client/engine.h"

namespace services {
struct ServiceError;
}
namespace Kalvon::SDK {
struct UserProfileData;
}

namespace Kalvon::ZarnVorda {

// What the three buttons of the conflict screen do. One without an action takes no tap.
struct ConflictChoices {
  std::function<Task<>()> yes, linkBack, cancel;
};

class LoginSetting : public MonoSingleton<LoginSetting> {
  DECLARE_FIELDS();

 public:
  enum class Screen { Register, LoggedIn, Login, Conflict, CodeVerification };  // those that have a message

  void Show();  // the logged-in screen for a player who is, else the connect screen
  void Hide() { m_visualRootLoggedIn->SetActive(false); }

  // Cleaning empties the inputs with the first of these, and the messages with the others.
  void ToggleConnectScreen(bool show, bool clean);
  void ToggleLoginScreen(bool show, bool clean);
  void ToggleRegisterScreen(bool show, bool clean);  // hides the connect screen
  void ToggleLoggedInScreen(bool show, bool clean);
  void ToggleCodeVerificationScreen(bool show);  // it opens with an empty input

  void ShowConflictPopup(const SDK::UserProfileData* userProfileData, const ConflictChoices& choices);
  void HideConflictPopup() { m_visualRootConflict->SetActive(false); }

  void SetMessage(Screen screen, std::string_view message);
  void MessageError(const services::ServiceError& error, Screen screen);  // also logs it and ends the waiting
  void MessageInitial();

  // As they are typed.
  std::string GetRegisterEmail() const { return m_emailRegisterInputField->GetText(); }
  std::string GetRegisterUserName() const { return m_userNameRegisterInputField->GetText(); }
  std::string GetLoginEmail() const { return m_emailLoginInputField->GetText(); }
  std::int32_t GetVerificationCode() const;  // -1 for what is no whole number

  // What does not pass is said on that screen.
  bool IsValidEmail(std::string_view email, Screen screen);
  bool IsValidUserName(std::string_view userName, Screen screen);

  Event<> CloseConnectScreenButtonEvent, CloseLoggedinScreenButtonEvent, CloseCodeVerificationScreenButtonEvent,
      CloseLoginScreenButtonEvent, CloseRegisterScreenButtonEvent;
  Event<> ShowConnectScreenButtonEvent, ShowLoginScreenButtonEvent, ShowRegisterScreenButtonEvent;
  Event<> LoginButtonEvent, RegisterButtonEvent, LogoutButtonEvent;
  Event<> ShowCodeVerificationScreenButtonEvent;  // of the verify button

 private:
  void OnSingletonAwake() override;
  void Toggle(Object& screen, bool show, bool clean);
  std::array<Ref<Text>, 5> Messages() const;  // by screen

  Ref<Object> m_visualRootLoggedIn, m_visualRootConnect, m_visualRootCodeVerification, m_visualRootRegister,
      m_visualRootLogin, m_visualRootConflict;
  Ref<engine::TextInput> m_emailRegisterInputField, m_userNameRegisterInputField, m_emailLoginInputField,
      m_verificationCodeInputField;
  Ref<Text> m_messageRegisterText, m_messageLoggedinText, m_messageLoginText, m_messageConflictText,
      m_messageVerificationCodeText;
  Ref<Text> m_idPlayfabText, m_emailText /*shows the alias*/, m_userNameText, m_mailboxText;
  Ref<Text> m_conflictSkillRatingDeviceText, m_conflictAliasDeviceText, m_conflictSkillRatingLoginText,
      m_conflictAliasLoginText;
  Ref<Button> m_conflictYesButton, m_conflictNoButton, m_conflictCancelButton;
  Ref<Button> m_closeConnectButton, m_closeLoggedinButton, m_closeCodeVerificationButton, m_closeLoginButton,
      m_closeRegisterButton, m_loginButton, m_registerButton, m_showLoginScreenButton, m_showRegisterScreenButton,
      m_verifyCodeButton, m_logoutButton;

  std::vector<base::Subscription> m_conflictChoices;
};

}  // namespace Kalvon::ZarnVorda
