/*
 * Fills the conflict screen's texts with the linked sign-in service, and closes the welcome popup
 * after a successful link. The conflict popup asks for the service each time it is enabled and
 * keeps the answer, so that a change of language can redraw the texts without asking again.
 */
#include "client/app/services/login_popups.h"

#include "client/screens/account/provider_connectors.h"
#include "client/screens/account/welcome_prompts.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/engine/services/localization.h"
#include "sdk/core/core.h"
#include "sdk/core/game_state_builder.h"
#include "sdk/core/settings_states.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnLoginConflictPopup, Component, m_conflickMessageTop, m_conflickMessageBottom);

void ZarnLoginConflictPopup::OnStart() {
  engine::Localization::Changed().Add(*this, [this] { OnUpdateLocalization(); });
}

// Asks in the table's order and stops at the first yes: an account linked to both Google and Apple
// shows Google. With no link at all it stays Undefined, and the texts are still written.
Task<> ZarnLoginConflictPopup::GetCurrentLoginService() {
  using Question = Task<bool> (SDK::User::*)();
  static constexpr std::pair<LoginService, Question> kQuestions[] = {
      {LoginService::Facebook, &SDK::User::IsFacebookAccountLinked},
      {LoginService::Google, &SDK::User::IsGooglePlayAccountLinked},
      {LoginService::Apple, &SDK::User::IsAppleAccountLinked}};
  m_currentLoginServcie = LoginService::Undefined;
  for (const auto& question : kQuestions) {
    // Fetched anew in each round, since the user may go away during the wait. In that case the
    // texts are left as they are.
    SDK::User* user = SDK::User::GetInstance();
    if (!user) co_return;
    const bool linked = co_await (user->*question.second)();
    if (!linked) continue;
    m_currentLoginServcie = question.first;
    break;
  }
  OnUpdateLocalization();
}

void ZarnLoginConflictPopup::OnUpdateLocalization() {
  // Google, for instance, gives the term "SettingsMenu/Google".
  const std::string term = fmt::format("SettingsMenu/{}", base::NameOf(m_currentLoginServcie));
  m_conflickMessageTop->text = ZarnLoc::Format("MainMenu/conflict_device", {ZarnLoc::GetTranslationOrDefault(term)});
  m_conflickMessageBottom->text = ZarnLoc::GetTranslationOrDefault("MainMenu/conflict_login");
}

DEFINE_FIELDS(ZarnLoginPopup, PopupUI, m_facebookToggle, m_googleToggle, m_appleToggle, m_kalvonToggle);

void ZarnLoginPopup::OnAuthenticationResult(const AutheticationResult& result) {
  ZarnWelcomePopup* welcome = ZarnWelcomePopup::Instance();
  if (welcome && result.resultCode == ResultCode::Linked) welcome->Close();
}

void ZarnLoginPopup::OnStart() {
  const SDK::Core* core = SDK::Core::Instance();
  if (core) m_settings = core->GameStateBuilder()->BuildGameState<SDK::SettingsMenuState>();
}

}  // namespace Kalvon::ZarnVorda
