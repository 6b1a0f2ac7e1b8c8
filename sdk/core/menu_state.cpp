/*
 * Sets up the main menu as a state: its commands are added by name at construction, and on entry
 * it subscribes to the results of those that lead elsewhere. Settings open as a child, with the
 * menu still below them as the parent, while a replay that is ready takes the menu's place. The
 * result of joining a clan is only logged, unless a subclass does more.
 */
#include "sdk/core/menu_state.h"

#include "platform/base/logger.h"
#include "sdk/commands/clan_commands.h"
#include "sdk/commands/developer_commands.h"
#include "sdk/commands/replay_commands.h"
#include "sdk/core/game_state_manager.h"
#include "sdk/core/settings_states.h"
#include "sdk/match/match_states.h"

namespace Kalvon::SDK {
namespace {

// In the order in which help lists them.
constexpr std::string_view MenuCommandNames =
    "logindevice loginemail registeremail addpwd linkdeviceforced linkdevice unlinkdevice acceptfriendrequest "
    "removefriend setalias profile alias sr currencies user setavatar paysetalias setcustomdata setdeck "
    "claimdivisionreward divisionleaderboard updatedivision upgradecard setdeckslot printdeck ownedcards "
    "changesession playmatch displaycountries displayanalytics linkfacebook play rejoinmatch openstatchest loadreplay "
    "rreplay playdownloadedreplay request.matches show.matches showchests unlockfreechest loadsnapshot matchtest "
    "logmatchtracker alltests testbots onlinebot replay settings notifications startevent eventdef availableevents "
    "eventprogress claimreward claimitem statprogress unlock.event ccn cn showstats requestlb requestlbnxt "
    "requestlbpvs requestlbf requestlbl requestlbp getlb ruserclan showuserclan createclan deleteclan update.clan "
    "requestclans get.clan.id showclans requestmembersclan showmembersclan quitclan joinclan eventdef show.tags news "
    "homebanner logtextcontent show.card.tags claimachievement achievements statistics log.store log.store.items "
    "purchase.store.item log.unlock.thresholds clan.kick.player test.notification.shop.visited "
    "test.listcompletedsteps daily.challenges extra.daily.challenges daily.statistics claim.daily.challenge "
    "test.user.set.device.profile.info request.player.segments log.player.segments test.homebanner.getnext "
    "compare.stats inboxcount inboxread inboxupdate inboxclear request.status.online remotefailrate "
    "timed.login.status timed.login.claim set.allow.bots get.allow.bots claim.watch.to.earn load.from.file.homebanner "
    "store.seen get.division.announcement claim.item.w2e test.analytic.first_purchase_event "
    "test.analytic.purchase_amount";

}  // namespace

// This has to happen at construction, because OnEnterState already reaches for single commands to
// subscribe to their events.
MenuState::MenuState(Core& core) : CoreState(core) { AddCommands(MenuCommandNames); }

void MenuState::OnEnterState() {
  Command<CommandSettingsDef>().OnExecuted.Add(
      *this, [this] { InitNewChildState(GameStateManager().BuildGameState<SettingsMenuState>()); });
  // OnJoinClan is virtual, so the bound pointer calls the override when the game has put a
  // subclass in place of this state.
  Command<CommandJoinClan>().OnJoinClanResult.Add(*this, std::bind_front(&MenuState::OnJoinClan, this));
  // These four commands report success through the same kind of event, so one handler serves them
  // all. A new way to start a replay can join this list if its event carries a bool.
  for (base::Event<bool>* result :
       {&Command<CommandPlayReplay>().OnPlayCurrentReplayResult, &Command<CommandLoadReplay>().OnLoadReplayResult,
        &Command<CommandPlayDownloadedReplay>().OnResponse, &Command<CommandLoadSnapshot>().OnLoadSnapshotResult}) {
    result->Add(*this, std::bind_front(&MenuState::StartingReplay, this));
  }
}

// The message is logged for success and failure alike.
void MenuState::OnJoinClan(bool, const std::string& message) { base::Logger::Log("{}", message); }

// After a failure the menu simply stays. On success the menu is exited, and as a root without a
// parent it is followed by ReplayState as the new root. The manager keeps the exited menu until no
// instruction runs, so the command that raised the event can still finish in it.
void MenuState::StartingReplay(bool success) {
  if (success) ChangeStateKeepParent(GameStateManager().BuildGameState<ReplayState>());
}

}  // namespace Kalvon::SDK
