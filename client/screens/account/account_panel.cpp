/*
 * Shows and hides the account screens, checks what is typed into them and puts messages on them.
 * It does not sign in itself: ordinary buttons raise events for others to handle, while the
 * conflict buttons run the choices passed to ShowConflictPopup. Several screens go through Toggle,
 * which can also clear the messages and reread the account's details. Messages are addressed by
 * the Screen value, which picks the label.
 */
#include "client/screens/account/account_panel.h"

#include "client/app/core/app_core.h"
#include "client/screens/account/email_check.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/failures.h"
#include "client/ui/popups/please_wait_popup.h"
#include "platform/base/json_tools.h"
#include "platform/base/utf8.h"
#include "platform/services/services.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(LoginSetting, MonoSingleton, m_visualRootLoggedIn, m_visualRootConnect, m_visualRootCodeVerification,
              m_visualRootRegister, m_visualRootLogin, m_visualRootConflict, m_emailRegisterInputField,
              m_userNameRegisterInputField, m_emailLoginInputField, m_verificationCodeInputField, m_messageRegisterText,
              m_messageLoggedinText, m_messageLoginText, m_messageConflictText, m_messageVerificationCodeText,
              m_idPlayfabText, m_emailText, m_userNameText, m_mailboxText, m_conflictSkillRatingDeviceText,
              m_conflictAliasDeviceText, m_conflictSkillRatingLoginText, m_conflictAliasLoginText, m_conflictYesButton,
              m_conflictNoButton, m_conflictCancelButton, m_closeConnectButton, m_closeLoggedinButton,
              m_closeCodeVerificationButton, m_closeLoginButton, m_closeRegisterButton, m_loginButton, m_registerButton,
              m_showLoginScreenButton, m_showRegisterScreenButton, m_verifyCodeButton, m_logoutButton);

void LoginSetting::OnSingletonAwake() {
  // The conflict buttons are not here, because their actions change with each conflict and are
  // attached in ShowConflictPopup.
  const std::pair<Ref<Button>, const Event<>*> buttons[] = {
      {m_closeConnectButton, &CloseConnectScreenButtonEvent},
      {m_closeLoggedinButton, &CloseLoggedinScreenButtonEvent},
      {m_closeCodeVerificationButton, &CloseCodeVerificationScreenButtonEvent},
      {m_closeLoginButton, &CloseLoginScreenButtonEvent},
      {m_closeRegisterButton, &CloseRegisterScreenButtonEvent},
      {m_loginButton, &LoginButtonEvent},
      {m_registerButton, &RegisterButtonEvent},
      {m_showLoginScreenButton, &ShowLoginScreenButtonEvent},
      {m_showRegisterScreenButton, &ShowRegisterScreenButtonEvent},
      {m_verifyCodeButton, &ShowCodeVerificationScreenButtonEvent},
      {m_logoutButton, &LogoutButtonEvent}};
  // The handler copies the event's pointer, as the table is gone when this method returns.
  for (const auto& button : buttons) OnTap(button.first, *this, [event = button.second] { event->Raise(); });
  MessageInitial();
  m_idPlayfabText->text = m_emailText->text = m_userNameText->text = "";
}

// ---- Screens

void LoginSetting::Show() {
  const SDK::User& user = SDK::SignedInUser();
  Logger::Log("IsPlayfabIdLinkedToDevice {}", base::TextOf(user.IsPlayfabIdLinkedToDevice()));
  Logger::Log("IsLoggedinUsingEmail {}", base::TextOf(user.IsLoggedinUsingEmail()));
  user.IsLoggedinUsingEmail() ? ToggleLoggedInScreen(true, true) : ToggleConnectScreen(true, true);
}

void LoginSetting::ToggleConnectScreen(bool show, bool clean) {
  m_visualRootConnect->SetActive(show);
  // Cleaning means something else here than in Toggle: it empties the typed inputs and leaves
  // messages and account texts alone.
  if (!clean) return;
  for (const auto& input : {m_emailRegisterInputField, m_userNameRegisterInputField, m_emailLoginInputField}) {
    input->SetText("");
  }
}

void LoginSetting::ToggleLoginScreen(bool show, bool clean) { Toggle(*m_visualRootLogin, show, clean); }
void LoginSetting::ToggleLoggedInScreen(bool show, bool clean) { Toggle(*m_visualRootLoggedIn, show, clean); }

void LoginSetting::ToggleRegisterScreen(bool show, bool clean) {
  // Hides the connect screen whether this one opens or closes, so whoever closes it has to show
  // that one again. Without cleaning, what was typed there is kept.
  ToggleConnectScreen(false, false);
  Toggle(*m_visualRootRegister, show, clean);
}

void LoginSetting::ToggleCodeVerificationScreen(bool show) {
  if (show) {
    // A code from an earlier attempt must not be waiting in the field.
    m_verificationCodeInputField->SetText("");
    SetText(m_mailboxText, (UnityCore::Services().Options().stateFolder / "outbox").string());
  }
  // Passing show twice means that cleaning happens on opening; closing leaves the messages as they
  // are.
  Toggle(*m_visualRootCodeVerification, show, show);
}

void LoginSetting::Toggle(Object& screen, bool show, bool clean) {
  screen.SetActive(show);
  if (auto* firstInput = screen.GetBelow<engine::TextInput>()) firstInput->Focus();
  if (!clean) return;
  // Resets more than the screen being toggled: the messages of all five screens go, and the
  // account texts are read again, so they follow a change of account.
  MessageInitial();
  const SDK::User& user = SDK::SignedInUser();
  m_idPlayfabText->text = user.PlayFabId();
  m_emailText->text = user.Alias();
  m_userNameText->text = user.CurrentPlayFabUsername();
}

// The profile is read during this call and the pointer is not kept, so the caller may pass the
// address of a local. Null leaves the other account's texts blank.
void LoginSetting::ShowConflictPopup(const SDK::UserProfileData* userProfileData, const ConflictChoices& choices) {
  MessageInitial();
  const SDK::User* user = SDK::User::GetInstance();
  m_conflictSkillRatingDeviceText->text = user ? std::to_string(user->SkillRating()) : "";
  m_conflictAliasDeviceText->text = user ? user->Alias() : "";
  m_conflictSkillRatingLoginText->text = userProfileData ? std::to_string(userProfileData->skillRating) : "";
  m_conflictAliasLoginText->text = userProfileData ? userProfileData->infoAliasData.alias : "";

  // Lets go of the handlers from an earlier conflict, or a tap would run the old choice along with
  // the new one.
  m_conflictChoices.clear();
  auto offer = [this](Button& button, const std::function<Task<>()>& choice) {
    // A choice that was not given leaves its button visible but dead.
    button.interactable = choice != nullptr;
    // The handler holds its own copy of the choice, since choices may be gone by the time of the
    // tap. Nobody awaits a tap, so the task runs detached.
    if (choice) m_conflictChoices.push_back(button.clicked.Add([choice] { base::Detach(choice()); }));
  };
  offer(*m_conflictYesButton, choices.yes);
  offer(*m_conflictNoButton, choices.linkBack);
  offer(*m_conflictCancelButton, choices.cancel);

  m_visualRootConnect->SetActive(false);
  m_visualRootConflict->SetActive(true);
}

// ---- Messages and inputs

std::array<Ref<Text>, 5> LoginSetting::Messages() const {
  // The order has to match the values of Screen, which SetMessage uses as the index.
  return {m_messageRegisterText, m_messageLoggedinText, m_messageLoginText, m_messageConflictText,
          m_messageVerificationCodeText};
}

// Return has taken the focus from the form; a message gives it back, so that the player can type on.
void LoginSetting::SetMessage(Screen screen, std::string_view message) {
  const Ref<Text> label = Messages()[static_cast<std::size_t>(screen)];
  // An empty message clears the label and, by the return below, leaves the focus where it is.
  SetText(label, message.empty() ? "" : TextOfFailure(message));
  if (!label || message.empty()) return;
  // Finds the input through the label's parent, so a label has to sit beside or above its form's
  // inputs.
  if (auto* firstInput = label->GetObject().Parent()->GetBelow<engine::TextInput>()) firstInput->Focus();
}

void LoginSetting::MessageError(const services::ServiceError& error, Screen screen) {
  SetMessage(screen, error.message);
  // The log gets the raw message, while the player sees what TextOfFailure makes of it.
  Logger::LogError("{}", error.message);
  // The popup is taken away here, so that the message can be seen and the form used again.
  PleaseWaitPopup::SetVisible(false);
}

void LoginSetting::MessageInitial() {
  for (const Ref<Text>& message : Messages()) SetText(message, "");
}

std::int32_t LoginSetting::GetVerificationCode() const {
  // Input that cannot be read as a number comes back as -1.
  return base::IntOf(m_verificationCodeInputField->GetText()).value_or(-1);
}

bool LoginSetting::IsValidEmail(std::string_view email, Screen screen) {
  const bool isValid = IsEmailAddress(email);
  // A valid address leaves an older message standing.
  if (!isValid) SetMessage(screen, "Email is not valid");
  return isValid;
}

bool LoginSetting::IsValidUserName(std::string_view userName, Screen screen) {
  constexpr int kShortest = 3, kLongest = 25;
  // Counted in UTF-16 units, not in visible characters: an emoji outside the basic plane counts as
  // 2, so with one letter it reaches the minimum of 3.
  const int length = base::Utf16Units(userName);
  const bool isValid = length >= kShortest && length <= kLongest;
  if (isValid) return true;
  SetMessage(screen, "Username is not valid");
  // Has to follow SetMessage, which gives the focus to the form's first input; this moves it to
  // the name.
  m_userNameRegisterInputField->Focus();
  return false;
}

}  // namespace Kalvon::ZarnVorda
