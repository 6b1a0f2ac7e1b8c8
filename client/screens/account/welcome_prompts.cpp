/*
 * Decides when to invite a player without a secured account to sign in. One invitation hangs on a
 * level-up, the other on a start after the first-run tutorial. Both first ask whether the account
 * is secured and then put their popup into PopupQueue, which calls them back to show it.
 * ZarnWelcomePopup also rearranges its sibling popups while it exists.
 */
#include "client/screens/account/welcome_prompts.h"

#include "client/app/core/app_core.h"
#include "client/app/core/device_settings.h"
#include "client/app/menu/menu_setting.h"
#include "client/app/menu/menu_view.h"
#include "client/screens/account/account_panel.h"
#include "client/screens/common/popup_queue.h"
#include "client/tutorial/tutorial_utils.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/please_wait_popup.h"
#include "platform/base/json_tools.h"
#include "platform/engine/services/device.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/tutorial/tutorial_manager.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnWelcomeLogin, ZarnMenuLogin, m_popup, m_maybeLaterButton, m_defaultLoginLevel);

void ZarnWelcomeLogin::OnSingletonAwake() {
  const SDK::Core* core = SDK::Core::Instance();
  if (!core) return;
  int loginLevel = 0;
  // Without a usable level nothing is bound, so this invitation is never made.
  if (!base::TryGetInt(core->GameData()->general.sourceData, "loginLevelRequest", loginLevel,
                       base::EOnNotFound::Warning, m_defaultLoginLevel)) {
    return;
  }
  OnTap(m_maybeLaterButton, *this, [this] { m_popup->Close(); });
  DeckManagementView::OnLevelUp.Add(*this, [this, loginLevel](int currentLevel, int previousLevel) {
    // True when the level is crossed, even if levels are skipped. With a login level of 5, going
    // from 4 to 6 invites, while going from 5 to 6 doesn't, as 5 was reached before.
    if (previousLevel < loginLevel && loginLevel <= currentLevel) base::Detach(Invite());
  });
}

Task<> ZarnWelcomeLogin::Invite() {
  const bool secured = co_await SDK::SignedInUser().HasSecuredAccount();
  if (secured) co_return;
  // The provider state is checked when the popup is about to show, not when it is queued, so time
  // spent in the queue doesn't make the toggles stale.
  auto show = [this] {
    base::Detach(CheckConnectProviderState(this));
    m_popup->Show();
  };
  PopupQueue::Add(PopupQueue::Kind::Welcome, *this, show, [this] { return m_maybeLaterButton->ActiveAndEnabled(); });
}

DEFINE_FIELDS(ZarnWelcomePopup, MonoSingleton, m_loginPopup, m_mainPopup, m_closeButton);

void ZarnWelcomePopup::OnSingletonAwake() {
  for (const Component* popup :
       std::initializer_list<Component*>{LoginSetting::Instance(), PleaseWaitPopup::Instance()}) {
    if (popup) m_formerPlaces.emplace_back(popup->GetObject(), popup->GetObject().SiblingIndex());
  }
  // Moving starts after all places have been noted. Moving one popup to the end shifts the
  // siblings behind it, and a place read after that would be wrong.
  for (const auto& [popup, place] : m_formerPlaces) popup->SetLast();
  OnTap(m_closeButton, *this, [this] { Close(); });
}

// Puts the popups back at the noted places and passes over those that are gone by now.
void ZarnWelcomePopup::OnSingletonDestroy() {
  for (const auto& [popup, place] : m_formerPlaces) {
    if (popup) popup->SetSiblingIndex(place);
  }
}

void ZarnWelcomePopup::Show() {
  SetActive(true);
  m_mainPopup->Show();
  m_loginPopup->Show();
}

// It is shown once, so it goes for good and the others get their places back.
void ZarnWelcomePopup::Close() {
  m_mainPopup->Close();
  if (MenuSetting* settings = MenuSetting::Instance()) settings->Hide();
  // Comes last, as the lines before it still use the popup's own members.
  Destroy(GetObject());
}

DEFINE_FIELDS(WelcomePopupOpener, Component, m_popup);

void WelcomePopupOpener::OnWake() {
  static constexpr char kFirstRunEndedKey[] = "FirstRunEnded";
  const SDK::Core* core = SDK::Core::Instance();
  if (!core) return;
  // The end of the tutorial just sets the key. It is tested below when the component wakes, so a
  // tutorial that ends later in the same run brings no invitation until a later wake.
  core->TutorialManager()->OnTutorialFinished.Add(*this, [](const std::string& tutorial) {
    if (TutorialUtils::IsFTUETutorialID(tutorial)) engine::Settings::SetInt(kFirstRunEndedKey, 1);
  });
  // The presence of the key counts, not its value.
  const bool isDue = engine::Settings::Has(kFirstRunEndedKey) && !ZarnPlayerPrefs::CanSkipWelcomeLogin();
  // Once the main menu has been loaded in this run, waking again doesn't invite.
  if (isDue && !UnityCore::Instance()->MainMenuLoadedOnce()) base::Detach(Invite());
}

Task<> WelcomePopupOpener::Invite() {
  const bool secured = co_await SDK::SignedInUser().HasSecuredAccount();
  if (secured) co_return;
  auto show = [this] {
    // Set when the popup really shows. An invitation that never gets its turn in the queue
    // therefore remains due at the next start.
    ZarnPlayerPrefs::SetCanSkipWelcomeLogin(true);
    m_popup->Show();
  };
  PopupQueue::Add(PopupQueue::Kind::Welcome, *this, show, [this] { return m_popup && m_popup->IsBeingShown(); });
}

}  // namespace Kalvon::ZarnVorda
