/*
 * Connects the main menu's buttons and pages with the game core for as long as the menu state
 * lasts. The state's tick finds the menu and calls Init, which ties its subscriptions to
 * m_bindings; leaving the state drops these and m_menu together. Notifications from the core pass
 * through UpdateNotifications, where a level-up also starts a refresh of the stores. Both play
 * buttons choose a match type and meet in PlayMatch, where m_lockPlayMatch lets one start run at a
 * time. Code that waits must look at m_menu again afterwards, as the state may have been left
 * meanwhile.
 */
#include "client/app/menu/menu_view.h"

#include "client/app/core/app_core.h"
#include "client/app/menu/info_holder.h"
#include "client/app/menu/match_panel.h"
#include "client/app/menu/navigation_bar.h"
#include "client/app/menu/options_menu.h"
#include "client/app/menu/resources_bar.h"
#include "client/app/menu/ui_manager.h"
#include "client/app/screens/loading_ui.h"
#include "client/app/services/notification_handlers.h"
#include "client/devtools/debug_config.h"
#include "client/match/history/match_history.h"
#include "client/screens/account/support_links.h"
#include "client/screens/cards/deck_builder.h"
#include "client/screens/cards/retired_cards_notice.h"
#include "client/screens/common/popup_queue.h"
#include "client/screens/news/news_controller.h"
#include "client/screens/progress/challenges_screen.h"
#include "client/screens/progress/leaderboard_screen_base.h"
#include "client/screens/social/clan_hub.h"
#include "client/screens/social/friend_notices.h"
#include "client/screens/social/profile_base.h"
#include "client/screens/store/store_list.h"
#include "client/screens/store/store_screen.h"
#include "client/tutorial/tutorial_ui_manager.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/response_popup.h"
#include "game/match/kalvon_game_match.h"
#include "platform/base/main_queue.h"
#include "sdk/analytics/analytics.h"
#include "sdk/commands/deck_commands.h"
#include "sdk/commands/developer_commands.h"
#include "sdk/commands/match_commands.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/core/menu_state.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/liveops/notifications/unseen_badges.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr std::uint64_t kFramesBehindLoadingScreen = 30;

// Developers can switch the two buttons to match types with fixed or highest card levels.
std::string ChosenMatchType(std::string usual, std::string_view kind) {
  // For the kind "Online", 1 gives "fixedCardLevelOnlineTest" and 2 gives
  // "maxCardLevelOnlineTest". An index beyond these gives an empty string and not the usual type.
  switch (UnityDebugConfig::attributes.fields.debugMatchIndex) {
    case 0:
      return usual;
    case 1:
      return fmt::format("fixedCardLevel{}Test", kind);
    case 2:
      return fmt::format("maxCardLevel{}Test", kind);
    default:
      return {};
  }
}

void ChooseTrainingStadium(UnityCore& app) {
  const DebugConfigFields& debug = UnityDebugConfig::attributes.fields;
  if (!debug.useCustomStadiumForTraining) return;
  const auto stadiums = app.MatchScenes().GetStadiums();
  const int index = Whole(debug.stadiumForTraining);
  // An index outside the list leaves OverrideScene as it was.
  if (index >= 0 && index < std::ssize(stadiums)) app.OverrideScene = stadiums[index].second.address;
}

// The hub takes the finder instead for a player without a clan.
void ShowClanPage() {
  if (ClanHubUI* hub = ClanHubUI::Instance()) hub->Show(ClanHubUI::TabTypes::Chat);
}

void ShowUserProfile() {
  if (ProfileInspectBaseUI* profile = ProfileInspectBaseUI::Instance()) profile->Show(*SDK::User::GetInstance());
}

}  // namespace

DeckManagementView::DeckManagementView(SDK::MenuState& state) : m_state(state) {
  // These three belong to the view itself, so they survive leaving the state and work again at the
  // next entry, unlike those that Init makes.
  state.EventTick.Add(*this, [this](float) { Tick(); });
  state.EventOnEnterState.Add(*this, [this] { base::Detach(UpdateSegmentsAndStores()); });
  state.EventOnExitState.Add(*this, [this] { OnExit(); });
}

void DeckManagementView::Tick() {
  UIManager* menu = UIManager::Instance();
  // The menu may appear some ticks after the state is entered, and a reloaded scene brings a new
  // one. Comparing with m_menu runs Init once for each.
  if (menu && menu != m_menu.Get()) Init(*menu);
}

void DeckManagementView::Init(UIManager& menu) {
  m_menu = menu;
  // Replacing the old bindings drops what was subscribed for a former menu; otherwise one event
  // would be handled twice.
  const Bindings& owner = m_bindings.emplace();
  SDK::Core& core = m_state.GetCore();
  core.User()->UserDataReceivedEvent.Add(owner, [this] { UpdateContent(); });
  core.NotificationTracker()->NotificationsUpdatedEvent.Add(owner, [this] { UpdateNotifications(); });

  menu.NavigationBar()->StoreTab().OnClickEvent.Add(owner, [this] { ShopTab(); });
  menu.NavigationBar()->SocialTab().OnClickEvent.Add(owner, ShowClanPage);
  menu.NavigationBar()->GetNavigation()->OnBeginDragEvent.Add(owner, [this] { FillPagesBeside(); });
  OnTap(menu.ResourcesUI()->LevelButton(), owner, ShowUserProfile);
  OnTap(menu.MatchUI()->ProfileBtn(), owner, ShowUserProfile);
  OnTap(menu.ResourcesUI()->PurchaseGoldButton(), owner, [this] { ShopGold(); });
  OnTap(menu.ResourcesUI()->PurchaseGemsButton(), owner, [this] { ShopGold(); });

  // Changes to the deck go to the core as commands. Without a deck screen there is nothing to bind
  // and the rest of the menu still works.
  if (ZarnManageDeckUI* deck = menu.DeckUI()) {
    deck->SetDeckEvent.Add(owner, [this](int index) { m_state.Command<SDK::CommandSetDeck>().Execute(index); });
    deck->SetDeckSlotEvent.Add(owner, [this](int slot, const std::string& card) {
      m_state.Command<SDK::CommandSetDeckSlot>().Execute(slot, card);
    });
  }

  if (MatchesUI* history = MatchesUI::Instance()) history->InitializeReplayCommands(m_state);
  FollowFriendLinks(m_state, owner);
  const ZarnMatchUI& home = *menu.MatchUI();
  OnTap(home.OnlineMatchBtn(), owner, [this] { PlayMatchOnline(); });
  OnTap(home.OfflineMatchBtn(), owner, [this] { PlayMatchLocal(); });
  OnTap(home.CommunityBtn(), owner, [this] { ShowCommunityHub(); });
  OnTap(home.ReplayMatchBtn(), owner, [this] { MatchesUI::Instance()->Show(m_state); });
  OnTap(home.LeaderboardsBtn(), owner, [] { Ref(LeaderboardsUI::Instance())->Show(); });
  if (const ZarnOptionsMenu* options = ZarnOptionsMenu::Instance()) {
    OnTap(options->ChallengesButton(), owner, [] { Ref(ZarnChallengesUI::Instance())->Show(); });
  }
  OnTap(home.SettingsBtn(), owner, [this] { m_state.Command<SDK::CommandSettingsDef>().Execute(); });
  OnTap(home.SupportBtn(), owner, [] { Ref(SupportMenu::Instance())->Show(); });

  UpdateNotifications();  // those that came before the menu
}

void DeckManagementView::OnExit() {
  // Handlers such as ShopTab use m_menu without a check, so they must not outlive it.
  m_bindings.reset();
  m_menu = nullptr;
}

void DeckManagementView::UpdateContent() {
  if (m_menu) m_menu->MatchUI()->UpdateContent();
}

void DeckManagementView::UpdateNotifications() {
  if (!m_menu) return;
  SDK::ShopNotificationProvider& shop = m_state.GetCore().NotificationTracker()->ShopProvider();
  // A player who already has the store open has seen the offer, so it counts as visited at once.
  if (shop.GetNotification() && m_menu->NavigationBar()->StoreTab().IsOn()) shop.SetVisitedToCurrent();
  HandlerNotificationPlayerInstall(*this);
  // A level-up has consequences beyond its notice: OnLevelUp lets ZarnExperienceValue restart its
  // count, and the stores are fetched again for the new level.
  HandlerNotificationPlayerLevelUp(*this, [this](int current, int previous) {
    OnLevelUp.Raise(current, previous);
    base::Detach(UpdateSegmentsAndStores());
  });
  HandlerNotificationPlayerRankUp(*this);
  HandlerNotificationStadiumUnlock(*this);
  HandlerNotificationDeprecatedCards(*this, [](const SDK::DeprecatedCardNotification& retired) {
    if (SunsetCardsItemsUI* notice = SunsetCardsItemsUI::Instance()) notice->Show(retired);
  });
  TitleNewsController* news = TitleNewsController::Instance();
  // Comes last because the handlers above may have queued popups, and the news banner gives way to
  // them.
  if (news && PopupQueue::IsIdle()) base::Detach(news->TryShowHomebanner());
}

void DeckManagementView::ShowCommunityHub() {
  m_state.GetCore().NotificationTracker()->NewsProvider().SetDateToCurrent();
  if (TitleNewsController* news = TitleNewsController::Instance()) news->Show();
}

void DeckManagementView::ShopTab() {
  m_menu->StoreUI()->Show();
  m_state.GetCore().NotificationTracker()->ShopProvider().SetVisitedToCurrent();
}

// A drag brings them into view before their tabs are on.
void DeckManagementView::FillPagesBeside() {
  const int page = m_menu->NavigationBar()->GetNavigation()->Index();
  // Pages are numbered like MainMenuTab, from 0 for Store. On Main, page 2, the neighbours are
  // Deck and Social, so only the clan page is filled; on Deck, page 1, it is the store.
  const auto isBeside = [page](MainMenuTab tab) { return std::abs(static_cast<int>(tab) - page) == 1; };
  if (isBeside(MainMenuTab::Store) && !m_menu->StoreUI()->IsActive()) m_menu->StoreUI()->Show();
  const ClanHubUI* hub = ClanHubUI::Instance();
  if (isBeside(MainMenuTab::Social) && hub && !hub->IsBeingShown()) ShowClanPage();
}

void DeckManagementView::ShopGold() { m_menu->StoreUI()->OpenAtBottom(); }

Task<> DeckManagementView::UpdateSegmentsAndStores() {
  // A level-up can ask for a refresh while the one from entering the state still runs; the second
  // request is dropped.
  if (m_updatingStores || !StoreUpdater::HasInstance()) co_return;
  m_updatingStores = true;
  // Resets the flag on every way out, also after an exception, or no later refresh would ever
  // start.
  base::OnExit done([this] { m_updatingStores = false; });
  // The fetch runs on its own, and the loop below learns of its end from IsLoading.
  base::Detach(StoreUpdater::Instance()->GetStoresAsync(true));
  while (StoreUpdater::IsLoading()) co_await base::MainQueue::Delay(100);
  try {
    // The player may have left the menu during the wait, which makes m_menu null. A store that is
    // not open is left alone.
    if (m_menu && m_menu->StoreUI()->IsActive()) m_menu->StoreUI()->PopulateStoreUI()->FillItems();
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Failed to update segments and stores!");
  }
}

// ---- Into a match

void DeckManagementView::PlayMatchOnline() {
  UnityCore& app = *UnityCore::Instance();
  // Only online play asks about maintenance; training goes ahead without this check.
  if (app.IsCloseToBeginMaintenanceMode(true)) return app.MaintenanceModeShow();
  const ZarnTutorialUIManager* tutorial = ZarnTutorialUIManager::Instance();
  const bool overridden = tutorial && tutorial->OverrideMatchType;
  // A type set by the tutorial wins over the debug switch, which is then not consulted.
  base::Detach(PressPlay(overridden ? tutorial->MatchType : ChosenMatchType("ladderOnline", "Online"), "play_button"));
}

void DeckManagementView::PlayMatchLocal() {
  const ZarnDebugConfig* config = ZarnConfig::Config();
  // An empty id in the configuration counts as none, and the state's default is used. The debug
  // switch can still replace either.
  const bool configured = config && !config->localTrainingMatchTypeId.empty();
  const std::string training = configured ? config->localTrainingMatchTypeId : m_state.DefaultMatchType();
  ChooseTrainingStadium(*UnityCore::Instance());
  base::Detach(PressPlay(ChosenMatchType(training, "Local"), "training_button"));
}

Task<> DeckManagementView::PressPlay(std::string matchTypeID, std::string accessType) {
  co_await PlayMatch(matchTypeID);
  SDK::Analytics::SendMenuNavEvent(accessType, "play_scene");  // also of a press that came too soon
}

Task<> DeckManagementView::PlayMatch(std::string matchTypeID) {
  // A second press during the wait below would otherwise start the match twice.
  if (m_lockPlayMatch) co_return;
  const SDK::MatchSetup* setup = m_state.GetCore().GameData()->matches.GetMatchSetup(matchTypeID);
  if (!setup) co_return;  // the look-up has logged it

  // An online match goes straight to the command; the other modes first put up the loading cover
  // and wait behind it.
  const bool behindLoadingScreen = setup->mode != SDK::MatchMode::Online;
  if (!behindLoadingScreen && m_state.GetCore().Config().offlineMode) {
    co_return TellPlayer(UnityCore::GetTranslationOrDefault("Start/offlineMatch"));
  }
  // Taken only after the checks, so a refused press leaves the lock open. The guard in the next
  // line frees it however the coroutine ends.
  m_lockPlayMatch = true;
  base::OnExit release([this] { m_lockPlayMatch = false; });
  std::optional<LoadingCover> cover;
  if (behindLoadingScreen) {
    cover.emplace();
    // Counted in engine frames and not in time: a wait that begins at frame 100 ends at frame 130.
    const std::uint64_t due = engine::Time().frame + kFramesBehindLoadingScreen;
    while (engine::Time().frame < due) co_await base::MainQueue::NextFrame();
    // The state was left during the wait, so no match is started; cover and lock are released as
    // the coroutine ends.
    if (!m_menu) co_return;
  }
  // Cover and lock are locals of this coroutine, so both last until the command has returned.
  m_state.Command<SDK::CommandPlayMatch>().Execute(matchTypeID);
}

}  // namespace Kalvon::ZarnVorda
