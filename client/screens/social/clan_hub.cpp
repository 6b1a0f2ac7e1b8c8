/*
 * Opens the clan page on a tab that suits the player's membership and keeps its tab buttons in
 * step with it. A request for a tab, from a toggle or from another screen, passes a feature lock
 * in Show, then ShowClanHub corrects it with FittingTab and selects it. The numeric value of
 * TabTypes ties the buttons to the tab views. The game's version replaces the lock and passes clan
 * notifications on to the inspect and profile screens, which in turn may open this page again.
 */
#include "client/screens/social/clan_hub.h"

#include "client/app/core/app_core.h"
#include "client/app/services/notification_handlers.h"
#include "client/screens/common/feature_lock.h"
#include "client/screens/social/clan_chat.h"
#include "client/screens/social/clan_members.h"
#include "client/screens/social/clan_screen.h"
#include "client/screens/social/profile_base.h"
#include "client/screens/social/social_tools.h"
#include "client/ui/common/views.h"
#include "client/ui/controls/tab_button.h"
#include "client/ui/popups/response_popup.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/core/core.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/social/clan.h"
#include "sdk/social/social_notifications.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

// Otherwise he would find himself without his clan and not know why.
void TellOfLostClan(const SDK::ClanNotification& notification) {
  using enum SDK::ClanNotification::TypeNotification;
  // Two kinds are told to the player, a deleted clan and a removal from it; a notification of
  // another kind ends here without a message.
  const bool isDeleted = notification.kind == GROUP_DELETED;
  if (!isDeleted && notification.kind != KICKED_FROM_CLAN) return;
  TellPlayer(ZarnLoc::Format(isDeleted ? "Social/clan_deleted" : "Social/clan_kicked",
                             {SocialTools::InMarkup(notification.groupName)}));
}

// Both versions of the page ask about this one feature: the plain one by its name through
// CheckFeatureLock, the game's through ZarnUnlockThresholds.
constexpr auto kLeaguesFeature = UnityCore::UnlockThesholdsFeature::Leagues;

// Swaps a tab that contradicts the membership for the nearest useful one. A member who asks for
// Create gets Chat, and a player without a clan who asks for MembersList gets Finder. Loading
// passes unchanged in both cases.
ClanHubUI::TabTypes FittingTab(ClanHubUI::TabTypes asked, bool hasClan) {
  using enum ClanHubUI::TabTypes;
  if (hasClan) return asked == Finder || asked == Create ? Chat : asked;
  return asked == Chat || asked == MembersList || asked == Admin ? Finder : asked;
}

}  // namespace

DEFINE_FIELDS(ClanHubUI, MonoSingleton, container, tabsHandler, m_clanChatController, clansFindTabButton,
              clansCreateTabButton, clansChatTabButton, clanMembersTabButton, clansEditTabButton, loadingTabButton);

// The order must stay that of TabTypes: OnSingletonAwake turns a position here into a tab, and
// ShowClanHub uses a tab as a position here.
std::array<Ref<engine::Toggle>, 6> ClanHubUI::TabButtons() const {
  return {clansFindTabButton,   clansCreateTabButton, clansChatTabButton,
          clanMembersTabButton, clansEditTabButton,   loadingTabButton};
}

void ClanHubUI::OnSingletonAwake() {
  SDK::RunningCore().OnJoinClanRequest.Add(
      *this, [this](bool result, const std::string& message) { OnJoinClanRequest(result, message); });
  for (int tab = 0; const Ref<engine::Toggle>& button : TabButtons()) {
    // The capture is evaluated as each lambda is made, so each keeps its own tab: the first button
    // gets 0, Finder, and the sixth gets 5, Loading. Counting here, ahead of the null check, keeps
    // the later buttons right when one is absent.
    auto open = [this, type = static_cast<TabTypes>(tab++)](bool on) {
      // A toggle also reports being switched off, which must not open its tab.
      if (on) Show(type);
    };
    if (button) button->changed.Add(*this, open);
  }
}

void ClanHubUI::Show(TabTypes tabType) {
  if (CheckFeatureLock(base::NameOf(kLeaguesFeature))) ShowClanHub(tabType);
}

void ClanHubUI::ShowClanHub(TabTypes tabType) {
  const bool hasClan = SDK::SignedInUser().HasClan();
  UpdateTabButtons(hasClan);
  const int tab = static_cast<int>(FittingTab(tabType, hasClan));
  container->Show();
  tabsHandler->SelectTab(tab);
  const auto buttons = TabButtons();
  // Marks the button without raising its changed event, which would call Show for the same tab
  // again.
  if (tab >= 0 && tab < std::ssize(buttons) && buttons[tab]) buttons[tab]->SetWithoutNotify(true);
}

void ClanHubUI::Hide() {
  tabsHandler->CloseAllTabs();
  container->Hide();
}

bool ClanHubUI::IsBeingShown() const { return container->IsBeingShown(); }

void ClanHubUI::UpdateView() {
  const SDK::User& user = SDK::SignedInUser();
  UpdateTabButtons(user.HasClan());
  m_clanChatController->Show();
  // The list is looked up below the tabs at the time of the call, and there may be none.
  auto* openList = tabsHandler->GetObject().GetBelow<ClanMembersUIController>();
  if (openList && user.HasClan()) base::Detach(openList->ShowMembersAsync(user.Clan()));
}

void ClanHubUI::UpdateTabButtons(bool userHasClan) {
  clansFindTabButton->SetActive(!userHasClan);
  clansCreateTabButton->SetActive(!userHasClan);
  clansChatTabButton->SetActive(userHasClan);
  clanMembersTabButton->SetActive(userHasClan);
  // HasClan comes first so that Clan() is not dereferenced for a player without one.
  SetShown(clansEditTabButton, userHasClan && SDK::SignedInUser().Clan()->IsAdmin());
}

void ClanHubUI::DisconnectFromClanChat() { m_clanChatController->Disconnect(); }

void ClanHubUI::OnJoinClanRequest(bool result, const std::string& message) {
  SocialTools::ShowSimplePopUp(result ? "Clan joined successfully!" : message);
}

// ---- The game's

DEFINE_FIELDS(ZarnClanHubUI, ClanHubUI, m_socialRoot, m_lockView);

void ZarnClanHubUI::OnStart() {
  SDK::RunningCore().NotificationTracker()->NotificationsUpdatedEvent.Add(*this, [this] { UpdateClanNotification(); });
  UpdateClanNotification();  // one that came during a match
}

void ZarnClanHubUI::Show(TabTypes tabType) {
  const bool isOpen = ZarnUnlockThresholds::IsUnlocked(kLeaguesFeature);
  m_socialRoot->SetActive(isOpen);
  // While the inspect screen is loading, whatever tab was asked for becomes Loading, which
  // FittingTab lets through with or without a clan.
  if (isOpen) ShowClanHub(ZarnClanInspectUI::IsLoading ? TabTypes::Loading : tabType);
  m_lockView->Show(kLeaguesFeature);
}

void ZarnClanHubUI::OnJoinClanRequest(bool result, const std::string& message) {
  Logger::Log("{}: {}", result ? "True" : "False", message);
  // A refusal is logged here and changes nothing on the page.
  if (!result) return;
  ClanInspectBaseUI* card = ClanInspectBaseUI::Instance();
  if (card && card->IsBeingShown()) card->Hide();  // it would go on offering to join
  if (IsBeingShown()) Show(TabTypes::Chat);        // an invitation, accepted over the open page
}

// Clearing one updates the tracker, which brings on the next.
void ZarnClanHubUI::UpdateClanNotification() {
  // The screens react first and the message comes last, because ClanInspectUI ends a departure
  // with SocialTools::HideResponse, which could take down a message shown before it.
  HandlerNotificationClanNotification(*this, [](const SDK::ClanNotification& notification) {
    if (ClanInspectBaseUI* inspect = ClanInspectBaseUI::Instance()) inspect->UpdatedView(notification);
    if (ProfileInspectBaseUI* profile = ProfileInspectBaseUI::Instance()) profile->UpdatedView(notification);
    if (notification.showMessagePopup) TellOfLostClan(notification);
  });
}

DEFINE_FIELDS(ZarnSocialLoadingTab, Component, m_containerCanvas, &ZarnSocialLoadingTab::OnShow,
              &ZarnSocialLoadingTab::OnHide);

void ZarnSocialLoadingTab::ChangeInputState(bool state) {
  // One value sets both properties: OnShow passes false, so the page neither reacts nor catches
  // touches, and OnHide passes true to restore both.
  if (m_containerCanvas) m_containerCanvas->interactable = m_containerCanvas->blocksTouches = state;
}

}  // namespace Kalvon::ZarnVorda
